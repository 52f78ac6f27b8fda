#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

#include <array>

namespace game {

// Welcomes a new member of the Pier Club, with the first four perks.
class SubscriptionPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "SubscriptionPopup";
    explicit SubscriptionPopup(CurrencyStoreObject item)
        : UIBuilderPopup(NAME, "VIP_post_purchase_popup", BackKey::Closes), _item(std::move(item)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Container* panelFor(const AbstractStoreObject::Content& perk);
    void runLights();

    CurrencyStoreObject _item;
    std::array<rt::Container*, 4> _prizes{};
    rt::Container *_containerTruck = nullptr, *_containerVipBox = nullptr, *_containerMoreLives = nullptr,
                  *_containerFasterLives = nullptr, *_headerFrame = nullptr;
    rt::TextField *_heartTextAmount = nullptr, *_heartTextAmountFaster = nullptr,
                  *_preHeartTextAmountFaster = nullptr, *_livesTextAmount = nullptr,
                  *_fasterRateAmount = nullptr;
    ContainerButton *_btn_close = nullptr, *_continueButton = nullptr;
};

}  // namespace game
