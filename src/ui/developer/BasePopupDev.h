#pragma once
#include "runtime/controls/Control.h"

namespace game {

// A developer's popup: plain controls, built in code, on top of everything else. It ignores the popups'
// queue and plays no sound. Make a new one each time. Its controls are created in `build`. It is 400 by 400
// unless a subclass changes that.
class BasePopupDev : public rt::Control {
public:
    static constexpr double TWEEN_DURATION_SECONDS = 0.25;

    struct Motion {
        rt::Point start, end;  // positions of the top left corner
        double durationSeconds = TWEEN_DURATION_SECONDS;
    };
    using MotionFunction = Motion (*)(const BasePopupDev&);
    static Motion TweenInFromRight(const BasePopupDev&);
    static Motion TweenOutToLeft(const BasePopupDev&);
    static Motion TweenInFromBottom(const BasePopupDev&);
    static Motion TweenOutToBottom(const BasePopupDev&);
    static rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha();

    // These two slide the popup in and out, and send "pauseGame" and "resumeGame".
    virtual void displayPopUp(rt::Action shown = nullptr, MotionFunction = TweenInFromRight);
    virtual void closePopUp(rt::Action closed = nullptr, MotionFunction = TweenOutToLeft);
    // Shows it at once, centred, without a slide.
    void addPopUp();
    void removePopUp() { removeFromParent(); }
    static bool removeTopmost();  // for the back key; false if no developer's popup is on top

    virtual void initData(const rt::Value& /*record*/) {}
    rt::DisplayObject* backgroundSkin() const { return _backgroundSkin.get(); }
    void setBackgroundSkin(rt::Ref<rt::DisplayObject>);

protected:
    explicit BasePopupDev(rt::Size size = {400, 400}) : _size(size) {}

    void build() override;
    void arrange(rt::Size) override;
    virtual void onResize();

private:
    void slide(const Motion&, rt::Action then);
    void center();

    rt::Size _size;
    rt::Ref<rt::DisplayObject> _backgroundSkin;
    rt::Scope _sliding{*this};
};

}  // namespace game
