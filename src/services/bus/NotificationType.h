// The names on the app-wide notification bus, with the type of what each carries. Those of one feature are
// in a header of their own beside this one.
//
//     bus().send(NotificationType::EXIT_GAME);
//     on(bus(), NotificationType::NETWORK_STATUS_CHANGED, [this](bool online) {
//
// Tutorials and the console send and await these names as text, so a value never changes, misspelt or not.
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

#include <string>

namespace game {

struct NextLevelDef;
struct ReplayGameDef;
struct RequestStartGameDef;
struct StartGameDef;

}  // namespace game

namespace game::NotificationType {

// Application, system and backend
constexpr rt::Message<> ACTIVATE{"activate"};
constexpr rt::Message<> DEACTIVATE{"deactivate"};
constexpr rt::Message<> EXITING{"exiting"};
constexpr rt::Message<> STAGE_RESIZED{"stageResized"};
constexpr rt::Message<rt::Value> DLC_REFRESH{"dlcRefresh"};
constexpr rt::Message<bool> APP_BACKGROUND_STATUS{"appBackgroundStatus"};  // true in the background
constexpr rt::Message<> GS_INITED{"gsInited"};
constexpr rt::Message<> GS_CONFIG_CHANGE{"gsConfigChange"};
constexpr rt::Message<> CONFIG_CHANGE{"configChange"};
constexpr rt::Message<bool> NETWORK_STATUS_CHANGED{"networkStatusChanged"};  // true when online
constexpr rt::Message<> ANDROID_BACK_PRESSED{"androidBackPressed"};
constexpr rt::Message<> FORCE_PAUSE{"forcePauseGame"};
constexpr rt::Message<rt::Value> KEY_PRESSED{"keyPressed"};
constexpr rt::Message<> APP_INIT_END{"appInitEnd"};
constexpr rt::Message<rt::Value> APP_VERSION_CHANGED{"appVersionChanged"};
constexpr rt::Message<> PLAY_BUTTON_ADDED{"PlayButtonAdded"};
constexpr rt::Message<bool> LOADING_SCREEN_ACTIVE{"loadingScreenActive"};
constexpr rt::Message<> LOADING_GAME_SCREEN_ADDED_TO_SCREEN{"loadingGameScreenAddedToScreen"};
constexpr rt::Message<> ASSETS_LOADING_COMPLETE{"assets_loading_complete"};
constexpr rt::Message<> CHECK_FOR_THEME_ASSETS{"checkForThemeAssets"};
constexpr rt::Message<> THEME_ASSETS_LOADED{"themeAssetsLoaded"};
constexpr rt::Message<> SERVER_TIME_UPDATED{"serverTimeUpdated"};
constexpr rt::Message<rt::Value> SERVER_TIME_OBTAINED{"serverTimeObtained"};
constexpr rt::Message<> STATE_RECOVER_COMPLETED{"stateRecoverCompleted"};
constexpr rt::Message<rt::Value> CONSECUTIVE_DAY_SESSION{"consecutiveDaySession"};  // {days}
constexpr rt::Message<> DEEP_LINK_EXECUTE{"deepLinkExecute"};

// Screens, main map and HUD
constexpr rt::Message<rt::Value> MAP_LOADING{"mapLoading"};
constexpr rt::Message<rt::Value> MAP_LOADED{"mapLoaded"};
constexpr rt::Message<rt::Value> MAP_PAN_TO{"mapPanTo"};
constexpr rt::Message<> MAP_TRANSITION_COMPLETE{"mapTrasitionComplete"};
constexpr rt::Message<> SHOW_OLD_MAP_SCREEN{"removethisnotificationlater"};
constexpr rt::Message<> MAP_READY{"mapReady"};
constexpr rt::Message<rt::Value> PRE_MAP_READY{"preMapReady"};
constexpr rt::Message<> BACK_TO_MAP{"backToMap"};
constexpr rt::Message<> MAP_ACTIVATED{"mapActivated"};
constexpr rt::Message<rt::Value> SCREEN_INVALIDATED{"screenInvalidated"};
constexpr rt::Message<rt::Value> LOAD_OVERLAY_COMPLETED{"loadOverlayCompleted"};
constexpr rt::Message<> SHOW_MAIN_MAP_SCREEN{"showMainMapScreen"};
constexpr rt::Message<std::string> CHANGE_CURRENT_SCREEN{"changeCurrentScreen"};  // the hub's page
constexpr rt::Message<rt::Value> START_SCROLLING_SCREEN{"startScrollingScreen"};
constexpr rt::Message<rt::Value> END_SCROLLING_SCREEN{"endScrollingScreen"};
constexpr rt::Message<rt::Value> NEW_SCREEN_READY{"newScreenReady"};
constexpr rt::Message<rt::Value> MAIN_SCREEN_TOUCHABLE{"mainScreenTouchable"};
constexpr rt::Message<rt::Value> SCREEN_BLOCK{"screenBlock"};
constexpr rt::Message<rt::Value> SCREEN_UNBLOCK{"screenUnBlock"};
constexpr rt::Message<rt::Value> DISABLE_MAIN_MAP_BUTTONS{"disableMainMapButtons"};
constexpr rt::Message<rt::Value> ENABLE_MAIN_MAP_BUTTONS{"enableMainMapButtons"};
constexpr rt::Message<rt::Value> ENABLE_STARS_BUTTON_HELP{"enableStarsButtonHelp"};
constexpr rt::Message<rt::Value> BACK{"back"};
constexpr rt::Message<rt::Value> TOASTER_HIDE{"toasterHide"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_TOUCHABLE{"bottomHudTouchable"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_UNTOUCHABLE{"bottomHudUnTouchable"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_TURN_OFF_BUTTONS{"bottomHUDTurnOffButtons"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_CLEAR_NOTIFICATIONS{"bottomHudClearNotifications"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_SHOW{"bottomHudShow"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_HIDE{"bottomHudHide"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_POPUP_HIDE_PANELS{"bottomHudPopupHidePanels"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_POPUP_CLOSE_REQUEST{"bottomHudPopupCloseRequest"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_POPUP_CLOSE{"bottomHudPopupClose"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_POPUP_TRACK_BUTTON{"bottomHudPopupTrackButton"};

// Popups, slideouts and loading popups
constexpr rt::Message<rt::Value> DISPLAY_POPUP{"displayPopup"};
constexpr rt::Message<> CLOSE_POPUP{"closePopup"};
constexpr rt::Message<rt::Value> CLOSE_POPUPS{"closePopups"};
constexpr rt::Message<> FORCE_CLOSE_POPUPS{"force_close_popups"};
constexpr rt::Message<> POPUP_QUEUE_EMPTY{"popupQueueEmpty"};
constexpr rt::Message<rt::Value> DISPLAY_SLIDEOUT{"displaySlideout"};
constexpr rt::Message<rt::Value> DISPLAY_MAIL_SLIDEOUT{"displayMailSlideout"};
constexpr rt::Message<rt::Value> DISPLAY_SETTINGS_SLIDEOUT{"displaySettingsSlideout"};
constexpr rt::Message<rt::Value> SLIDEOUT_CLOSED{"slideoutClosed"};
constexpr rt::Message<rt::Value> RELOAD_EVENTS_SLIDEOUT{"reloadEventsSlideout"};
constexpr rt::Message<rt::Value> HIDE_SLIDEOUT{"hideSlideout"};
constexpr rt::Message<rt::Value> SLIDEOUT_ANOTHER_TAB_SELECTED{"slideoutAnotherTabSelected"};
constexpr rt::Message<rt::Value> SLIDEOUT_CLOSING{"slideoutClosing"};
constexpr rt::Message<rt::Value> SHOW_SLIDEOUT{"showSlideout"};
constexpr rt::Message<> SHOW_LOADING_POPUP{"showLoadingPopup"};
constexpr rt::Message<> HIDE_LOADING_POPUP{"hideLoadingPopup"};
constexpr rt::Message<rt::Value> PUSH_NOTE_POPUP_CLOSE{"pushNotePopupClose"};

// Level start, play and end
constexpr rt::Message<RequestStartGameDef> REQUEST_START_GAME{"requestStartGame"};
constexpr rt::Message<> START_PREGAME_POPUP{"startPregamePopup"};
constexpr rt::Message<> CANCEL_PREGAME{"cancelPreGame"};
constexpr rt::Message<rt::Value> LEVEL_LOADING{"levelLoading"};
constexpr rt::Message<> LEVEL_LOADED{"levelLoaded"};
constexpr rt::Message<StartGameDef> START_GAME{"startGame"};
constexpr rt::Message<rt::Value> START_GAME_MUSIC{"startGameMusic"};
constexpr rt::Message<rt::Value> START_GAME_SLIDER_END{"startGameSliderEnd"};
constexpr rt::Message<rt::Value> START_GAME_SLIDER_END_CALLBACK{"startGameSliderEndCallback"};
constexpr rt::Message<rt::Value> OUT_OF_LIFE{"outOfLife"};  // {minimap}
constexpr rt::Message<rt::Value> SET_LIFE{"setLife"};
constexpr rt::Message<rt::Value> INVALIDATE_HEARTS{"invalidate_hearts"};
constexpr rt::Message<rt::Value> CONTINUE_OR_FAIL{"continueOrFailGame"};
constexpr rt::Message<rt::Value> PLUS_EXTRA_MOVES{"plusExtraMoves"};
constexpr rt::Message<rt::Value> KEEP_PLAYING{"keepPlaying"};  // {extraMoves, boosters}
constexpr rt::Message<rt::Value> CONTINUED{"continued"};
constexpr rt::Message<rt::Value> SHOW_PLUS_EXTRA_MOVES_EFFECT{"showPlusExtraMovesEffect"};
constexpr rt::Message<std::string> GAME_STATE_CHANGED{"gameStateChanged"};
constexpr rt::Message<rt::Value> PAUSE_GAME{"pauseGame"};
constexpr rt::Message<rt::Value> RESUME_GAME{"resumeGame"};
constexpr rt::Message<> PLAY_FANFARE{"playFanfare"};
constexpr rt::Message<> END_GAME_BONUS_COMPLETE{"endGameBonusComplete"};
constexpr rt::Message<rt::Value> END_GAME_ANIMATION_COMPLETE{"endGameAnimationComplete"};
constexpr rt::Message<> END_LEVEL{"endLevel"};
constexpr rt::Message<rt::Value> COMPLETE_GAME{"completeGame"};  // {levelId, firstTryWinMultiplier}
constexpr rt::Message<> BEFORE_FAIL_GAME{"beforeFailGame"};
constexpr rt::Message<rt::Value> FAIL_GAME{"failGame"};  // {type}
constexpr rt::Message<ReplayGameDef> REPLAY_GAME{"replayGame"};
constexpr rt::Message<> EXIT_GAME{"exitGame"};
constexpr rt::Message<NextLevelDef> NEXT_LEVEL{"nextLevel"};
constexpr rt::Message<rt::Value> UNLOCK_LEVEL{"unlockLevel"};          // {newLevel}
constexpr rt::Message<rt::Value> USER_LEVEL_UP{"userLevelUp"};         // {newLevel}
constexpr rt::Message<rt::Value> EPISODE_UNLOCKED{"episodeUnlocked"};  // {newLevel}
constexpr rt::Message<rt::Value> FIRST_TRY_WIN_RESET{"firstTryWinReset"};
constexpr rt::Message<rt::Value> REWARD_MULTIPLIER_UPDATE{"rewardMultiplierUpdate"};
constexpr rt::Message<rt::Value> START_BADGE_ANIMATION{"startBadgeAnimation"};

}  // namespace game::NotificationType
