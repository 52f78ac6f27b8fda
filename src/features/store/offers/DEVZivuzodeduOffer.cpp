#include "features/store/offers/DEVZivuzodeduOffer.h"

#include "features/promotions/CriteriaManager.h"
#include "runtime/navigation/Header.h"
#include "services/ScreenID.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

DEVZivuzodeduOffer::DEVZivuzodeduOffer()
    : FormPopup("Zivuzodedu Offer", {0.9f * LayoutUtils::stageWidth(), 0.8f * LayoutUtils::stageHeight()},
                240) {}

void DEVZivuzodeduOffer::build() {
    FormPopup::build();
    setName("DEVZivuzodeduOffer");
    addButton("Close", [this] { removePopUp(); });

    const auto& offers = Singleton::criteriaManager().criteriaObjects()[std::string(CriteriaTypes::OFFERS)];
    const auto offer = offers.find(CriteriaTypes::ZIVUZODEDU);
    auto& enabled = addField<rt::ToggleSwitch>("Feature Enabled: ");
    enabled.setSelected(offer != offers.end() && offer->second.active);
    enabled.setTouchable(false);
    form().add<rt::Header>("CRITERIAS").setWidth(formWidth());
    if (offer == offers.end()) return;

    const float fontSize = ScreenID::active() == ScreenID::GAME_MAIN_SCREEN ? 24 : 32;
    for (const auto& [color, text] : offer->second.devToolShowCriteriasWithDescription()) {
        const auto line = PlumageUIUtil::textField({0, 0, formWidth(), fontSize}, text, color, fontSize);
        line->setAutoSize(rt::TextField::AutoSize::Vertical);
        form().addChild(line);
    }
}

}  // namespace game
