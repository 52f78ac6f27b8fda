#pragma once
#include "runtime/core/Object.h"

namespace game {

class GameMainScreen;

// Helps the level screen during one attempt: opens the settings when the board allows it, praises long
// cascades, and starts the fanfare.
class GameMainScreenController : public rt::Object {
public:
    explicit GameMainScreenController(GameMainScreen& screen) : _screen(screen) {}

private:
    void build() override;
    void prepareCallouts();
    void onSettingsTrigger();
    void onBackPressed();
    void callOutCascade(int depth);

    GameMainScreen& _screen;
    bool _won = false;
};

}  // namespace game
