#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Offers hearts once more to a player who has none left and is leaving the level.
class HeartBackOfferPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeartBackOfferPopup";
    explicit HeartBackOfferPopup(AbstractStoreObject item)
        : UIBuilderPopup(NAME, "life_back_popup", BackKey::ClosesOnceRead), _item(std::move(item)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onBuy();

    AbstractStoreObject _item;
    rt::TextField *_buttonLivesText = nullptr, *_buyAmount = nullptr;
    ContainerButton *_buyButton = nullptr, *_closeButton = nullptr;
};

}  // namespace game
