// Which screen is shown
//
// The player sees one of two screens, the hub or a level. Popups are not screens; they lie above both. To
// change the screen, a feature sends a message: MatchStarter handles "startGame", which opens the level, and
// UIManager handles "exitGame" and "nextLevel", which both lead home. A screen is built anew each time it is
// shown, and the previous one is destroyed.
#pragma once
#include "runtime/core/Object.h"
#include "services/ScreenID.h"

namespace rt {
class Container;
}

namespace game {

class RootScreen;
class ScreenShake;
struct NextLevelDef;

class UIManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UIManager";

    void init(rt::Container&);  // shows the first screen

    RootScreen* rootScreen() const;           // none until the player has left the title screen
    std::string_view activeScreenID() const;  // empty until the player has left the title screen
    void clearActiveScreen();
    void resetMainScreen();  // builds the hub anew

    void shakeScreen(double magnitude, double seconds);  // the magnitude is a share of the stage's width

private:
    void build() override;
    void exit();
    void onNextLevel(const NextLevelDef&);
    void exitToNextLevel();

    rt::Weak<RootScreen> _rootScreen;
    rt::Ref<ScreenShake> _shake;
};

}  // namespace game
