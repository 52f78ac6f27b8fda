#pragma once
#include "features/store/AbstractStoreObject.h"
#include "features/store/CountersAbove.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class GameView;

// Offers, for coins, a wave that hits the whole board.
class LastResortPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "LastResortPopup";

    struct Offer {
        rt::Value extraData;  // its "storeObjectId" names the item for sale
        rt::Action declined;
        rt::Action blownUp;
        bool isFirstTime = false;  // also shows the card that explains the wave
    };

    static bool offer(GameView&, Offer);  // false if the store does not sell the wave

    LastResortPopup(GameView&, Offer, AbstractStoreObject);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void onExit() override;
    void onExitCallback() override;
    void onBuy();

    rt::Weak<GameView> _view;
    Offer _offer;
    AbstractStoreObject _item;
    CountersAbove _topBar;
    rt::TextField* _purchaseText = nullptr;
    ContainerButton *_buyButton = nullptr, *_closeButton = nullptr, *_helpButton = nullptr;
};

}  // namespace game
