#include "features/level/tuning/PIDWeightsDEVPopup.h"

namespace game {

void PIDWeightsDEVPopup::build() {
    FormPopup::build();
    setName("PIDWeightsDEVPopup");
    for (const auto& [key, value] : _pidValues.members()) {
        std::string line = std::string(key).append(": ");
        if (key == "serverCall")
            line += value.toString();
        else
            line.append("\n - Original: ")
                .append(value["original"].toString())
                .append("\n - Change: ")
                .append(value["change"].toString());
        addText(line);
    }
    addButton("Close", [this] { removePopUp(); });
}

}  // namespace game
