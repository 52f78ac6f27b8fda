// What the popups before a level do alike, the older and the newer.
#pragma once
#include "runtime/core/Object.h"
#include "services/bus/StartGameDef.h"

namespace game {

class BaseUIBuilderPopup;
struct PopupContext;

namespace Pregame {

constexpr std::string_view VIDEO_ZONE = "PregameBooster";

// For a name that no class bears, the newer popup.
rt::Ref<BaseUIBuilderPopup> makePopup(std::string_view popupClass, const LevelDef&,
                                      const RequestStartGameDef&);
RequestStartGameDef requestOf(const PopupContext&);
bool isOnLevelScreen();
bool offersVideoBooster(int levelId, const std::vector<std::string>& boosters);
void onPlayCallback(const StartGameDef&);          // the level's vignette if it is due, then "startGame"
void onPlayVignetteCallback(const StartGameDef&);  // its last step: the start itself
void announceCancel();

}  // namespace Pregame
}  // namespace game
