#pragma once
#include "runtime/display/FrameClip.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// An animated picture; its layout defines the animation.
class FrameReel : public UIBuilderUIElement {
public:
    void play() { _placeHolder->play(); }
    void stop() { _placeHolder->stop(); }

protected:
    explicit FrameReel(std::string_view layout)
        : UIBuilderUIElement("FrameReel", layout, Scaling::ToParent) {}
    void bind(rt::Binder& b) override {
        UIBuilderUIElement::bind(b);
        b.need("placeHolder", _placeHolder);
    }

private:
    rt::FrameClip* _placeHolder = nullptr;
};

struct LightingFrameReel : FrameReel {  // lightning beside the sale's badge
    LightingFrameReel() : FrameReel("lighting") {}
};

struct LockFrameReel : FrameReel {
    LockFrameReel() : FrameReel("padlock") {}
};

}  // namespace game
