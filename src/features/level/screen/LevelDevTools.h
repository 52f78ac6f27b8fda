#pragma once
#include "runtime/display/Container.h"

namespace rt {
class TextField;
}

namespace game {

class GameMainScreen;
class MenuBar;
class ParticleTestControl;

// For developers, at the top of a level: a menu with every way to end it, the score and the progress of the
// goals, and the time left of a subscription.
class LevelDevTools : public rt::Container {
public:
    explicit LevelDevTools(GameMainScreen& screen) : _screen(screen) {}

    void addMenu();  // call this when the board has started
    void update();

private:
    void build() override;
    void addWins(MenuBar&);
    void addCheats(MenuBar&);
    void addWaysOut(MenuBar&);
    void showParticles();
    void addSubscriptionExpiry();

    GameMainScreen& _screen;
    rt::Ref<ParticleTestControl> _particles;
    rt::TextField *_scoreText = nullptr, *_expiryText = nullptr;
};

}  // namespace game
