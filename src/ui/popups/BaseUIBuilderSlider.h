#pragma once
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

// A banner that closes after two seconds or at a tap anywhere, and leaves to the right. A subclass chooses
// its entrance by setting _tweenMotion in `init`.
class BaseUIBuilderSlider : public BaseUIBuilderPopup {
public:
    static constexpr double DISPLAY_TIME = 2;

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

protected:
    BaseUIBuilderSlider(rt::Name popupName, std::string_view layoutName)
        : BaseUIBuilderPopup(popupName, layoutName) {}

    void postInit() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;
    virtual void onCountDownComplete() { closePopUp(); }

private:
    rt::Handle _countdown;
};

}  // namespace game
