#pragma once
#include "runtime/display/Container.h"

namespace rt {
class TextField;
}

namespace game {

class GameMainScreen;
class MenuBar;
class ParticleTestControl;

// For developers, at the top of a level: a menu that ends it any way they like, the score and how much of the
// goal is met, and how long a subscription still runs.
class LevelDevTools : public rt::Container {
public:
    explicit LevelDevTools(GameMainScreen& screen) : _screen(screen) {}

    void addMenu();  // once the board has started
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
