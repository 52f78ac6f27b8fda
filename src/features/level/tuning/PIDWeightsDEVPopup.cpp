#include "features/level/tuning/PIDWeightsDEVPopup.h"

#include "ui/developer/PlumageUIUtil.h"

namespace game {

using namespace PlumageUIUtil;

void PIDWeightsDEVPopup::build() {
    BasePopupDev::build();
    setName("PIDWeightsDEVPopup");
    auto& list = addChild(scrollContainerWithVerticalLayout());
    list.setWidth(width());
    list.setHeight(height());
    for (const auto& [key, value] : _pidValues.members()) {
        std::string line = std::string(key).append(": ");
        if (key == "serverCall")
            line += value.toString();
        else
            line.append("\n - Original: ")
                .append(value["original"].toString())
                .append("\n - Change: ")
                .append(value["change"].toString());
        labelWithText(line, &list);
    }
    buttonWithLabelAndCallback(
        scope(), "Close", [this] { removePopUp(); }, &list);
}

}  // namespace game
