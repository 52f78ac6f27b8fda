#pragma once
#include "board/definitions/LevelDef.h"
#include "runtime/navigation/ScreenNavigator.h"

namespace game {

// Holds the hub, the level screen or the developers' tabs, and chooses which of them comes first.
class RootScreen : public rt::Screen {
public:
    std::string_view activeScreenID() const;
    rt::ScreenNavigator& navigator() { return *_navigator; }

    const LevelDef& lastLevel() const { return _lastLevel; }  // the last level that was started

    void startGame(const LevelDef&, bool replay = false);  // a level screen that is already open is kept
    void nextLevel();                                      // requests the next level; does nothing at home
    void showMainMapScreen();
    void showDevMapScreen();
    void showMapEditorScreen() { showDevMapScreen(); }
    void invalidateActiveScreen();
    void clearActiveScreen() { _navigator->clearScreen(); }

private:
    // Each is defined with its screen: hub/MainMapScreen.cpp, level/screen/GameMainScreen.cpp and
    // app/developer/TabScreen.cpp.
    static rt::Ref<rt::DisplayObject> makeHub();
    static rt::Ref<rt::DisplayObject> makeLevelScreen(const LevelDef&);
    static bool startOnTheLevelScreen(const LevelDef&, bool replay);  // false if that screen is not open
    static rt::Ref<rt::DisplayObject> makeTabScreen();

    void initialize() override;
    void addScreens();
    void showFirstScreen();
    void show(std::string_view screenID);

    rt::ScreenNavigator* _navigator = nullptr;
    LevelDef _lastLevel;
};

}  // namespace game
