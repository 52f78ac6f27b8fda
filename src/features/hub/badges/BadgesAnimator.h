#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A token with an amount that appears beside a badge, flies onto it and bursts into stars.
class BadgeFloatingParticles : public UIBuilderUIElement {
public:
    BadgeFloatingParticles(std::string_view imageName, int amount)
        : UIBuilderUIElement("BadgeFloatingParticles", "badge_floating_particles", Scaling::ToParent),
          _imageName(imageName), _gain(amount) {}

    void animate(int direction);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void explode();

    std::string _imageName;
    int _gain;
    rt::Container* _mainContainer = nullptr;
    rt::Image *_burst = nullptr, *_iconImage = nullptr;
    rt::TextField* _amount = nullptr;
};

// Plays all effects of one badge, which owns it. The objects that it moves are parts of that badge. `side` is
// 1 in the left column and -1 in the right.
class BadgesAnimator : public rt::Object {
public:
    // A wiggle has `repeatLoop` rounds. Each round is `shakes` shakes, then a pause.
    struct Wiggle {
        double duration;  // one shake takes duration / repeatLoop seconds
        float rotation = 1;
        int shakes = 3, repeatLoop = 1;
        double pauseTime = 3.5;
    };

    explicit BadgesAnimator(ContainerButton& badge) : _badge(badge) {}

    void inAnimation(rt::DisplayObject& root, int side);
    void outAnimation(int side, rt::Action callback);
    void starBurstAnimation(rt::DisplayObject& starBurst);
    void glowAnimation(rt::DisplayObject& glow);
    void hurryAnimation(rt::DisplayObject& redTimer, bool wiggleEnabled);
    void wiggle(rt::DisplayObject&, const Wiggle&);
    void specialParticles(rt::Container& specialBackBurst, rt::Container& specialParticlesAnim);
    void floatingParticles(int side, rt::Container&, std::string_view imageName, int amount);

    void stopBadgeAnimation();
    void dispose();  // stops all effects for good

private:
    void glowOnce();

    ContainerButton& _badge;
    std::vector<rt::Weak<BadgeFloatingParticles>> _floatingParticles;
    bool _leaving = false, _disposed = false;
    rt::Scope _hurry{*this};
};

}  // namespace game
