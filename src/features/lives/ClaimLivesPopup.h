#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

class BaseUIBuilderPopup;
class ParticleField;

// The heart that was just bought. It grows out of the button, glows, rises and bursts; two seconds later it
// closes the popup that sold it, if that is still open, and removes itself. Its position is its middle.
class ClaimLivesPopup : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "ClaimLivesPopup";
    static constexpr float HEART_WIDTH = 340;

    ClaimLivesPopup(int lives, rt::Action closeCallback, BaseUIBuilderPopup& parentPopup);

    void animate(rt::Point centre, rt::Action arrived);  // calls `arrived` when the heart bursts

private:
    void bind(rt::Binder&) override;
    void build() override;
    void ending() override;
    void glow();
    void burst();
    void leave();

    int _lives;
    rt::Action _closeCallback, _arrived;
    rt::Weak<BaseUIBuilderPopup> _parentPopup;
    rt::Weak<ParticleField> _field;  // separate from the popup's particles, because the popup may close first
    rt::TextField* _heart_number = nullptr;
    rt::Image* _heart_claim_art = nullptr;
    rt::Container* _heartSprite = nullptr;
};

}  // namespace game
