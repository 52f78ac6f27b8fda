// Tutorial, first-time flows and overlay commands.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> START_TUTORIAL{"startTutorial"};
constexpr rt::Message<> TUTORIAL_START{"tutorialStart"};
constexpr rt::Message<> TUTORIAL_NEXT_STEP{"tutorialNextStep"};
constexpr rt::Message<> TUTORIAL_STEP_COMPLETE{"tutorialStepComplete"};
constexpr rt::Message<> TUTORIAL_COMPLETE{"tutorialComplete"};
constexpr rt::Message<> TUTORIAL_SKIP{"tutorialSkip"};
constexpr rt::Message<> DEACTIVATE_TUTORIAL{"deactivateTutorial"};
constexpr rt::Message<rt::Value> TUTORIAL_LEVEL_COMPLETE{"tutorialLevelComplete"};
constexpr rt::Message<rt::Value> MAP_TUTORIAL_LEVEL_COMPLETE{"mapTutorialLevelComplete"};
constexpr rt::Message<> FINAL_TUTORIAL_COMPLETE{"finalTutorialComplete"};
constexpr rt::Message<> FTUE_COMPLETE{"ftueComplete"};
constexpr rt::Message<> TUTORIAL_PREVENT_INPUT{"tutorialPreventInput"};
constexpr rt::Message<> TUTORIAL_ALLOW_INPUT{"tutorialAllowInput"};
constexpr rt::Message<> TUTORIAL_ALLOW_SETTINGS{"tutorialAllowSettings"};
constexpr rt::Message<> TUTORIAL_DISALLOW_SETTINGS{"tutorialDisallowSettings"};
constexpr rt::Message<> PREGAME_PLAY_BUTTON{"pregamePlayButton"};
constexpr rt::Message<> TUTORIAL_SHOW_URANIUM{"tutorialShowUranium"};
constexpr rt::Message<> TUTORIAL_STOP_URANIUM{"tutorialStopUranium"};
constexpr rt::Message<rt::Value> TUTORIAL_PLAY_VIGNETTE{"tutorialPlayVignette"};
constexpr rt::Message<rt::Value> TUTORIAL_AWARD_BOOSTER{"tutorialAwardBooster"};
constexpr rt::Message<> TUTORIAL_AWARD_BOOSTER_CLOSED{"tutorialAwardBoosterClosed"};
constexpr rt::Message<rt::Value> TUTORIAL_ADD_PGB{"tutorialAddPGB"};
constexpr rt::Message<rt::Value> WIGGLE{"wiggle"};
constexpr rt::Message<rt::Value> BLOCK_TOP_HUD{"blockTopHud"};
constexpr rt::Message<> SHOW_OVERLAY{"showOverlay"};
constexpr rt::Message<> HIDE_OVERLAY{"hideOverlay"};
constexpr rt::Message<> ADD_HOLE{"addHole"};
constexpr rt::Message<rt::Value> ADD_FORCED_HINT{"addForcedHint"};
constexpr rt::Message<> REMOVE_FORCED_HINT{"removeForcedHint"};
constexpr rt::Message<> ANIMATE_ARROW{"animateArrow"};
constexpr rt::Message<> SHOW_NARRATION{"showNarration"};
constexpr rt::Message<> HIDE_NARRATION{"hideNarration"};
constexpr rt::Message<> ADD_BALLOON{"addBalloon"};
constexpr rt::Message<> REMOVE_BALLOON{"removeBalloon"};
constexpr rt::Message<> ADD_CHARACTER{"addCharacter"};
constexpr rt::Message<> REMOVE_CHARACTER{"removeCharacter"};
constexpr rt::Message<> ADD_ARROW{"addArrow"};
constexpr rt::Message<> REMOVE_ARROW{"removeArrow"};
constexpr rt::Message<> ADD_BUTTON{"addButton"};
constexpr rt::Message<> REMOVE_BUTTON{"removeButton"};
constexpr rt::Message<rt::Value> PULSE_SPEECH_BUBBLE{"pulseSpeechBubble"};
constexpr rt::Message<> STOP_PULSE_SPEECH_BUBBLE{"stopPulseSpeechBubble"};
constexpr rt::Message<rt::Value> PULSE_PIECE{"pulsePiece"};
constexpr rt::Message<rt::Value> STOP_PULSE_PIECE{"stopPulsePiece"};
constexpr rt::Message<rt::Value> PULSE_DISPLAY_OBJECTS{"pulseDisplayObjects"};
constexpr rt::Message<rt::Value> STOP_PULSE_DISPLAY_OBJECTS{"stopPulseDisplayObjects"};
constexpr rt::Message<> FTUE_POPUP_BUTTON_TRIGGERED{"ftuePopupButtonTriggered"};
constexpr rt::Message<> FTUE_POPUP_EXIT_TRIGGERED{"ftuePopupExitTriggered"};
constexpr rt::Message<> CHECK_FTUE_POPUP{"checkFTUEPopup"};
constexpr rt::Message<rt::Value> STORE_FTUE_ACTIVE{"storeFtueActive"};
constexpr rt::Message<> STORE_FTUE_COMPLETED{"storeFtueCompleted"};
constexpr rt::Message<> STORE_FTUE_DELAY{"storeFtueDelay"};
constexpr rt::Message<std::string> FTUE_STORE_SCREEN_TAB_OPEN{"ftueStoreScreenTabOpen"};
constexpr rt::Message<rt::Value> TRANS_MACHINE_FIRE_MOLECULE_FTUE{"transMachineFireMoleculeFTUE"};
constexpr rt::Message<> DISPATCH_EVENT{"dispatchEvent"};
constexpr rt::Message<> PLAY_SOUND{"playSound"};

}  // namespace game::NotificationType
