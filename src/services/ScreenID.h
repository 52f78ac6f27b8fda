#pragma once
#include <string_view>

namespace game::ScreenID {

// Screens for players
constexpr std::string_view MAIN_MAP_SCREEN = "mainMapScreen";    // the hub
constexpr std::string_view GAME_MAIN_SCREEN = "gameMainScreen";  // a level

// Screens for developers: the tab screen and the pages in it
constexpr std::string_view TAB_SCREEN = "tabScreen";
constexpr std::string_view SETTING_SCREEN = "settingScreen";
constexpr std::string_view MAP_MAIN_SCREEN = "mapMainScreen";  // the list of levels
constexpr std::string_view CONFIGS_SCREEN = "configsScreen";
constexpr std::string_view MAP_EDITOR_SCREEN = "editorScreen";
constexpr std::string_view EXPLORE_SUB_SCREEN = "adventureSubScreen";
constexpr std::string_view EXPLORE_MAIN_SCREEN = "adventureMainScreen";
constexpr std::string_view FELLOW_MAIN_SCREEN = "fellowMainScreen";
constexpr std::string_view MAP_TEST_SCREEN = "mapTestScreen";

// The current screen. Empty until the player has left the title screen; see
// features/navigation/UIManager.cpp.
std::string_view active();

}  // namespace game::ScreenID
