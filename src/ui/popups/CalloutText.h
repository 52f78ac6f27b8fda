#pragma once
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

// One big picture that pops in and out in the middle of the stage. It has no layout and is never queued.
class CalloutText : public BaseUIBuilderPopup {
public:
    static constexpr rt::Name NAME = "CalloutText";

    explicit CalloutText(rt::Texture, double duration = 0.5, double delay = 0,
                         Modality = Modality::LetsTouchesThrough);

    double repeatDelay = 0.1;  // how long it stays at its full size
    void setTexture(rt::Texture texture) { _texture = std::move(texture); }
    // The content replaces the texture.
    void setContent(rt::Ref<rt::DisplayObject> content) { _content = std::move(content); }

    void pushToQueue(rt::Action shown = nullptr, TweenMotion = nullptr, OverlayFactory = nullptr) override;
    void showAfter(double delaySeconds, rt::Action shown = nullptr);

private:
    void init() override {}
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void animate();

    rt::Texture _texture;
    rt::Ref<rt::DisplayObject> _content;
    double _duration, _delay;
};

}  // namespace game
