#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/controls/Press.h"
#include "runtime/display/Container.h"

namespace game {

// The button of nearly every screen: its children are its face, which shrinks under the finger. A click
// bubbles TRIGGERED, which the sound service hears on the stage. While a screen scrolls sideways, buttons
// ignore touches.
class ContainerButton : public rt::Container {
public:
    static constexpr float MAX_DRAG_DIST = rt::Press::MAX_DRAG_DIST;

    float scaleWhenDown = 0.9f, scaleWhenOver = 1;
    float alphaWhenDown = 1, alphaWhenDisabled = 0.5f;
    bool useHandCursor = true;
    bool useTracking = true;  // reports clicks to the analytics; false if the popup does so
    std::string extraData;    // "heistDoor" silences the click, because that door has a sound

    // For buttons that spend or throw something away. If a finger comes down just after the button appears,
    // the button ignores it: the player meant to touch what was there before.
    void setDeliberate();
    bool isReady() const;  // false while a deliberate button still ignores touches

    rt::ButtonState state() const { return _press.state; }
    void setState(rt::ButtonState);
    bool enabled() const { return state() != rt::ButtonState::Disabled; }
    void setEnabled(bool);

    bool showsHandCursor() const override { return useHandCursor && enabled(); }

    float contentsScale() const { return _contentsScale; }
    float contentsAlpha() const;

protected:
    void build() override;
    void draw(rt::Painter&, const rt::Matrix& toScreen, rt::Look) override;

private:
    void onTouch(const rt::Touch&);
    void watch();
    void click();
    void showState();
    std::string_view screenName() const;

    rt::Press _press;
    float _contentsScale = 1;
    bool _screenScrolling = false;
    rt::Handle _pressing;

    struct Rest {
        rt::Point place;
        bool isOnTop = false;
        rt::Milliseconds readyAt = 0;
    };
    std::optional<Rest> _rest;  // set for a deliberate button only
    bool _ignoresFinger = false;
};

}  // namespace game
