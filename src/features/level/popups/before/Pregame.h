// What the older and the newer popups before a level share.
#pragma once
#include "runtime/core/Object.h"
#include "services/bus/StartGameDef.h"

namespace game {

class BaseUIBuilderPopup;
struct PopupContext;

namespace Pregame {

constexpr std::string_view VIDEO_ZONE = "PregameBooster";

// An unknown class name gives the newer popup.
rt::Ref<BaseUIBuilderPopup> makePopup(std::string_view popupClass, const LevelDef&,
                                      const RequestStartGameDef&);
RequestStartGameDef requestOf(const PopupContext&);
bool isOnLevelScreen();
bool offersVideoBooster(int levelId, const std::vector<std::string>& boosters);
void onPlayCallback(const StartGameDef&);          // the level's vignette if it is due, then "startGame"
void onPlayVignetteCallback(const StartGameDef&);  // called after the vignette, if any: sends "startGame"
void announceCancel();

}  // namespace Pregame
}  // namespace game
