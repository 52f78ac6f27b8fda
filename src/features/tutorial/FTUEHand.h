#pragma once
#include "runtime/display/FrameClip.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// A hand that taps, for popups that teach without a tutorial. Its origin is its middle.
class FTUEHand : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "FTUEHand";
    FTUEHand() : UIBuilderUIElement(NAME, "FTUEHandElement") {}

    void play() { _clip->play(); }
    void stop() { _clip->stop(); }
    // Taps to the right of the target's pivot, at a distance of `shareOfWidth` times the target's width.
    void follow(rt::DisplayObject& target, float shareOfWidth);

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Container* _placeHolder = nullptr;
    rt::FrameClip* _clip = nullptr;
};

}  // namespace game
