// Which screen is shown
//
// The player sees one of two screens, the hub or a level. Popups are not screens; they lie above both. No
// other code shows a screen directly: "startGame" reaches RootScreen through MatchStarter, while
// "exitGame" and "nextLevel" are handled here and lead home. A screen is built anew each time it is shown,
// and the previous one is destroyed.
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
