#pragma once
#include "ui/UIBuilderUIElement.h"

namespace rt {
class Armature;
}

namespace game {

// A button during the celebration of a win: one tap makes the rest of it run faster.
class SpeedKingElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "SpeedKingElement";
    explicit SpeedKingElement(rt::Armature* armature = nullptr, rt::Action clicked = nullptr);

    void setArmature(rt::Armature*);
    void stop();  // restores the usual speed; called when the element ends, too

private:
    void bind(rt::Binder&) override;
    void build() override;
    void ending() override;
    void place();
    void speedUp();

    struct Pace {
        double animationSpeed, explodeDelay;
        float moveFailThreshold;
    };
    static Pace pace();
    static void setPace(const Pace&);

    rt::Weak<rt::Armature> _armature;
    rt::Action _clicked;
    std::optional<Pace> _usualPace;  // set while the celebration runs faster
    rt::Handle _extraTime;
    ContainerButton* _button = nullptr;
    rt::DisplayObject* _board = nullptr;
};

}  // namespace game
