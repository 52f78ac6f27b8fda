// The names of the messages on the app's bus, with the type of their data. The messages of each feature are
// in a header of their own beside this one.
//
//     bus().send(NotificationType::EXIT_GAME);
//     on(bus(), NotificationType::NETWORK_STATUS_CHANGED, [this](bool online) {
//
// Tutorials and the console refer to a message by its text, such as "exitGame". So never change such a text,
// even a misspelt one.
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

#include <string>

namespace game {

struct LevelLost;
struct LevelWon;
struct MovesOffer;
struct NewLevel;
struct NextLevelDef;
struct OutOfLife;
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
constexpr rt::Message<> DLC_REFRESH{"dlcRefresh"};
constexpr rt::Message<bool> APP_BACKGROUND_STATUS{"appBackgroundStatus"};  // true in the background
constexpr rt::Message<> GS_INITED{"gsInited"};
constexpr rt::Message<> GS_CONFIG_CHANGE{"gsConfigChange"};
constexpr rt::Message<> CONFIG_CHANGE{"configChange"};
constexpr rt::Message<bool> NETWORK_STATUS_CHANGED{"networkStatusChanged"};  // true when online
constexpr rt::Message<> ANDROID_BACK_PRESSED{"androidBackPressed"};
constexpr rt::Message<> FORCE_PAUSE{"forcePauseGame"};
constexpr rt::Message<> KEY_PRESSED{"keyPressed"};
constexpr rt::Message<> APP_INIT_END{"appInitEnd"};
constexpr rt::Message<rt::Value> APP_VERSION_CHANGED{"appVersionChanged"};
constexpr rt::Message<> PLAY_BUTTON_ADDED{"PlayButtonAdded"};
constexpr rt::Message<bool> LOADING_SCREEN_ACTIVE{"loadingScreenActive"};
constexpr rt::Message<> LOADING_GAME_SCREEN_ADDED_TO_SCREEN{"loadingGameScreenAddedToScreen"};
constexpr rt::Message<> ASSETS_LOADING_COMPLETE{"assets_loading_complete"};
constexpr rt::Message<> CHECK_FOR_THEME_ASSETS{"checkForThemeAssets"};
constexpr rt::Message<> THEME_ASSETS_LOADED{"themeAssetsLoaded"};
constexpr rt::Message<> SERVER_TIME_UPDATED{"serverTimeUpdated"};
constexpr rt::Message<> SERVER_TIME_OBTAINED{"serverTimeObtained"};
constexpr rt::Message<> STATE_RECOVER_COMPLETED{"stateRecoverCompleted"};
constexpr rt::Message<rt::Value> CONSECUTIVE_DAY_SESSION{"consecutiveDaySession"};  // {days}
constexpr rt::Message<> DEEP_LINK_EXECUTE{"deepLinkExecute"};

// Screens, main map and HUD
constexpr rt::Message<> MAP_LOADING{"mapLoading"};
constexpr rt::Message<> MAP_LOADED{"mapLoaded"};
constexpr rt::Message<> MAP_PAN_TO{"mapPanTo"};
constexpr rt::Message<> MAP_TRANSITION_COMPLETE{"mapTrasitionComplete"};
constexpr rt::Message<> SHOW_OLD_MAP_SCREEN{"removethisnotificationlater"};
constexpr rt::Message<> MAP_READY{"mapReady"};
constexpr rt::Message<> PRE_MAP_READY{"preMapReady"};
constexpr rt::Message<> BACK_TO_MAP{"backToMap"};
constexpr rt::Message<> MAP_ACTIVATED{"mapActivated"};
constexpr rt::Message<> SCREEN_INVALIDATED{"screenInvalidated"};
constexpr rt::Message<> LOAD_OVERLAY_COMPLETED{"loadOverlayCompleted"};
constexpr rt::Message<> SHOW_MAIN_MAP_SCREEN{"showMainMapScreen"};
constexpr rt::Message<std::string> CHANGE_CURRENT_SCREEN{"changeCurrentScreen"};  // the page of home to show
constexpr rt::Message<> START_SCROLLING_SCREEN{"startScrollingScreen"};
constexpr rt::Message<std::string> END_SCROLLING_SCREEN{"endScrollingScreen"};
constexpr rt::Message<rt::Value> NEW_SCREEN_READY{"newScreenReady"};
constexpr rt::Message<bool> MAIN_SCREEN_TOUCHABLE{"mainScreenTouchable"};
constexpr rt::Message<> SCREEN_BLOCK{"screenBlock"};
constexpr rt::Message<> SCREEN_UNBLOCK{"screenUnBlock"};
constexpr rt::Message<> DISABLE_MAIN_MAP_BUTTONS{"disableMainMapButtons"};
constexpr rt::Message<> ENABLE_MAIN_MAP_BUTTONS{"enableMainMapButtons"};
constexpr rt::Message<> ENABLE_STARS_BUTTON_HELP{"enableStarsButtonHelp"};
constexpr rt::Message<> BACK{"back"};
constexpr rt::Message<> TOASTER_HIDE{"toasterHide"};
constexpr rt::Message<> BOTTOM_HUD_TOUCHABLE{"bottomHudTouchable"};
constexpr rt::Message<> BOTTOM_HUD_UNTOUCHABLE{"bottomHudUnTouchable"};
constexpr rt::Message<> BOTTOM_HUD_TURN_OFF_BUTTONS{"bottomHUDTurnOffButtons"};
constexpr rt::Message<> BOTTOM_HUD_CLEAR_NOTIFICATIONS{"bottomHudClearNotifications"};
constexpr rt::Message<> BOTTOM_HUD_SHOW{"bottomHudShow"};
constexpr rt::Message<> BOTTOM_HUD_HIDE{"bottomHudHide"};
constexpr rt::Message<> BOTTOM_HUD_POPUP_HIDE_PANELS{"bottomHudPopupHidePanels"};
constexpr rt::Message<> BOTTOM_HUD_POPUP_CLOSE_REQUEST{"bottomHudPopupCloseRequest"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_POPUP_CLOSE{"bottomHudPopupClose"};
constexpr rt::Message<rt::Value> BOTTOM_HUD_POPUP_TRACK_BUTTON{"bottomHudPopupTrackButton"};

// Popups, slideouts and loading popups
constexpr rt::Message<> DISPLAY_POPUP{"displayPopup"};
constexpr rt::Message<> CLOSE_POPUP{"closePopup"};
constexpr rt::Message<> CLOSE_POPUPS{"closePopups"};
constexpr rt::Message<> FORCE_CLOSE_POPUPS{"force_close_popups"};
constexpr rt::Message<> POPUP_QUEUE_EMPTY{"popupQueueEmpty"};
constexpr rt::Message<> DISPLAY_SLIDEOUT{"displaySlideout"};
constexpr rt::Message<> DISPLAY_MAIL_SLIDEOUT{"displayMailSlideout"};
constexpr rt::Message<> DISPLAY_SETTINGS_SLIDEOUT{"displaySettingsSlideout"};
constexpr rt::Message<> SLIDEOUT_CLOSED{"slideoutClosed"};
constexpr rt::Message<> RELOAD_EVENTS_SLIDEOUT{"reloadEventsSlideout"};
constexpr rt::Message<> HIDE_SLIDEOUT{"hideSlideout"};
constexpr rt::Message<> SLIDEOUT_ANOTHER_TAB_SELECTED{"slideoutAnotherTabSelected"};
constexpr rt::Message<> SLIDEOUT_CLOSING{"slideoutClosing"};
constexpr rt::Message<> SHOW_SLIDEOUT{"showSlideout"};
constexpr rt::Message<> SHOW_LOADING_POPUP{"showLoadingPopup"};
constexpr rt::Message<> HIDE_LOADING_POPUP{"hideLoadingPopup"};
constexpr rt::Message<> PUSH_NOTE_POPUP_CLOSE{"pushNotePopupClose"};

// Level start, play and end
constexpr rt::Message<RequestStartGameDef> REQUEST_START_GAME{"requestStartGame"};
constexpr rt::Message<> START_PREGAME_POPUP{"startPregamePopup"};
constexpr rt::Message<> CANCEL_PREGAME{"cancelPreGame"};
constexpr rt::Message<> LEVEL_LOADING{"levelLoading"};
constexpr rt::Message<> LEVEL_LOADED{"levelLoaded"};
constexpr rt::Message<StartGameDef> START_GAME{"startGame"};
constexpr rt::Message<> START_GAME_MUSIC{"startGameMusic"};
constexpr rt::Message<> START_GAME_SLIDER_END{"startGameSliderEnd"};
constexpr rt::Message<> START_GAME_SLIDER_END_CALLBACK{"startGameSliderEndCallback"};
constexpr rt::Message<OutOfLife> OUT_OF_LIFE{"outOfLife"};
constexpr rt::Message<> SET_LIFE{"setLife"};
constexpr rt::Message<> INVALIDATE_HEARTS{"invalidate_hearts"};
constexpr rt::Message<> CONTINUE_OR_FAIL{"continueOrFailGame"};
constexpr rt::Message<> PLUS_EXTRA_MOVES{"plusExtraMoves"};
constexpr rt::Message<MovesOffer> KEEP_PLAYING{"keepPlaying"};
constexpr rt::Message<> CONTINUED{"continued"};
constexpr rt::Message<rt::Value> SHOW_PLUS_EXTRA_MOVES_EFFECT{"showPlusExtraMovesEffect"};
constexpr rt::Message<std::string> GAME_STATE_CHANGED{"gameStateChanged"};
constexpr rt::Message<> PAUSE_GAME{"pauseGame"};
constexpr rt::Message<> RESUME_GAME{"resumeGame"};
constexpr rt::Message<> PLAY_FANFARE{"playFanfare"};
constexpr rt::Message<> END_GAME_BONUS_COMPLETE{"endGameBonusComplete"};
constexpr rt::Message<> END_GAME_ANIMATION_COMPLETE{"endGameAnimationComplete"};
constexpr rt::Message<> END_LEVEL{"endLevel"};
constexpr rt::Message<LevelWon> COMPLETE_GAME{"completeGame"};
constexpr rt::Message<> BEFORE_FAIL_GAME{"beforeFailGame"};
constexpr rt::Message<LevelLost> FAIL_GAME{"failGame"};
constexpr rt::Message<ReplayGameDef> REPLAY_GAME{"replayGame"};
constexpr rt::Message<> EXIT_GAME{"exitGame"};
constexpr rt::Message<NextLevelDef> NEXT_LEVEL{"nextLevel"};
constexpr rt::Message<NewLevel> UNLOCK_LEVEL{"unlockLevel"};
constexpr rt::Message<NewLevel> USER_LEVEL_UP{"userLevelUp"};
constexpr rt::Message<NewLevel> EPISODE_UNLOCKED{"episodeUnlocked"};
constexpr rt::Message<int> FIRST_TRY_WIN_RESET{"firstTryWinReset"};
constexpr rt::Message<int> REWARD_MULTIPLIER_UPDATE{"rewardMultiplierUpdate"};
constexpr rt::Message<> START_BADGE_ANIMATION{"startBadgeAnimation"};

}  // namespace game::NotificationType
