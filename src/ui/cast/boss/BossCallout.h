#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A word that flashes over a boss battle: it fades in, holds, fades out and closes itself.
class BossCallout : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "BossCallout";
    static constexpr double APPEAR_DURATION = 0.1;

    struct Content {
        std::string layout;
        double dispDuration, fadeDuration;
        std::vector<std::string> numberKeys;  // digit textures, lowest digit first
        std::string text;

        double seconds() const { return APPEAR_DURATION + dispDuration + fadeDuration; }
    };

    explicit BossCallout(Content);

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0); }
    void showNumber();

    Content _content;
    std::array<rt::Image*, 2> _numbers{};
    rt::Image *_plus1 = nullptr, *_plus10 = nullptr;
    rt::TextField* _text = nullptr;
};

}  // namespace game
