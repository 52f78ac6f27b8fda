#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// An invisible button over the whole screen that skips the celebration of a win, and a line that explains it.
class SkipButtonPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "SkipButtonPopup";
    explicit SkipButtonPopup(rt::Action skip)
        : UIBuilderPopup(NAME, "skip_button_element"), _skip(std::move(skip)) {}

    void dismiss();

private:
    void bind(rt::Binder&) override;
    void init() override;
    void centerPopup() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return makeOverlay(0); }

    rt::Action _skip;
    ContainerButton* _skipButton = nullptr;
    rt::TextField* _skipText = nullptr;
};

}  // namespace game
