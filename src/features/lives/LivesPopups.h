#pragma once
#include "features/store/AbstractStoreObject.h"
#include "features/store/CountersAbove.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

void openLivesPopup();  // what a tap on the top bar's heart shows

// What the two popups that sell hearts share: the row of hearts, the wait for the next one, the refill, and
// the heart that flies out of its button.
class LivesShopPopup : public UIBuilderPopup {
public:
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void pointAtTheRefill();  // when the counter above this popup is tapped

protected:
    LivesShopPopup(rt::Name popupName, std::string layoutName);

    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;
    // The offer: all missing hearts for the price of one. OutOfLivesPopUp may replace the price.
    static AbstractStoreObject refill();
    void flyHeart(int hearts, const rt::DisplayObject& buttonHeart, rt::Action closed);

    CountersAbove _topBar;
    rt::DisplayObject* _refillButton = nullptr;
    bool _isBusy = false;  // hearts are being bought or earned here: their arrival must not close it
    rt::Scope _listening{*this};

private:
    void showHearts();
};

}  // namespace game
