#include "features/store/offers/DEVZivuzodeduOffer.h"

#include "features/navigation/UIManager.h"
#include "features/promotions/CriteriaManager.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {

void DEVZivuzodeduOffer::build() {
    using namespace PlumageUIUtil;
    BasePopupDev::build();
    const rt::Size room{width() - 2 * GAP, height() - 2 * GAP};
    auto& list = addChild(scrollContainerWithVerticalLayout());
    list.setPosition(GAP, GAP);
    list.setSize(room.width, room.height);
    buttonWithLabelAndCallback(
        scope(), "Close", [this] { closePopUp(); }, &list);

    const auto& offers = Singleton::criteriaManager().criteriaObjects()[std::string(CriteriaTypes::OFFERS)];
    const auto offer = offers.find(CriteriaTypes::ZIVUZODEDU);
    auto& row = list.content().addChild(scrollContainerWithHorizontalLayout());
    row.setTouchable(false);
    labelWithText("Feature Enabled: ", &row);
    createAndAddToggleSwitch(
        scope(), offer != offers.end() && offer->second.active, [](bool) {}, &row);
    labelWithText("CRITERIAS", &list);
    if (offer == offers.end()) return;

    const float fontSize = Singleton::uiManager().activeScreenID() == ScreenID::GAME_MAIN_SCREEN ? 24 : 32;
    for (const auto& [color, text] : offer->second.devToolShowCriteriasWithDescription()) {
        const auto line = textField({0, 0, room.width, fontSize}, text, color, fontSize);
        line->setAutoSize(rt::TextField::AutoSize::Vertical);
        list.content().addChild(line);
    }
}

}  // namespace game
