#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Counts down how long the hearts stay unlimited.
class InfiniteLivesPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "InfiniteLivesPopup";
    InfiniteLivesPopup() : UIBuilderPopup(NAME, "infinite_lives_layout", BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showTimeLeft();

    ContainerButton* _okButton = nullptr;
    rt::TextField *_body = nullptr, *_timer = nullptr;
};

}  // namespace game
