// Every name on the app-wide notification bus, with the type of what it carries.
//
//     Singleton::notificationDispatcher().send(NotificationType::EXIT_GAME);
//     on(Singleton::notificationDispatcher(), NotificationType::NETWORK_STATUS_CHANGED, [this](bool online) {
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
constexpr rt::Message<rt::Value> DTS_RESPONSE_RECEIVED{"dts_response_received"};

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

// Board, pieces and level modes
constexpr rt::Message<rt::Value> TAP{"tap"};
constexpr rt::Message<rt::Value> SWAP{"swap"};
constexpr rt::Message<rt::Value> SWAP_BACK{"swapBack"};
constexpr rt::Message<rt::Value> BLOCKS_MATCH{"blocksMatch"};
constexpr rt::Message<rt::Value> BLOCKS_LAND{"blocksLand"};
constexpr rt::Message<rt::Value> BLOCKS_FALL{"blocksFall"};
constexpr rt::Message<rt::Value> COUNT_EXPLOTION{"countExplotion"};
constexpr rt::Message<rt::Value> SHUFFLE_ANIMATION_COMPLETE{"shuffleAnimationComplete"};
constexpr rt::Message<rt::Value> BONUS_DETONATOR_ANIMATION_COMPLETE{"bonus_detonator_animation_complete"};
constexpr rt::Message<rt::Value> CREATE_MATCH_BONUS_FROM_MOVE{"createMatchBonusFromMove"};
constexpr rt::Message<rt::Value> GAME_VIEW_PARTICLE_RESET{"gameViewParticleReset"};
constexpr rt::Message<rt::Value> LEMUR{"lemur"};
constexpr rt::Message<rt::Value> BOSS_NON_PANIC{"bossNonPanic"};
constexpr rt::Message<rt::Value> CUSTOMER_COMPLETED{"customerCompleted"};
constexpr rt::Message<rt::Value> SNAIL_HEAD_PART_DESTROYED{"snailHeadPartDestroyed"};
constexpr rt::Message<rt::Value> SNAIL_BODY_PART_DESTROYED{"snailBodyPartDestroyed"};
constexpr rt::Message<rt::Value> GAME_MODE_BOSS_ATTACK{"gameModeBossAttack"};
constexpr rt::Message<rt::Value> GAME_MODE_BOSS_START{"gameModeBossStart"};
constexpr rt::Message<rt::Value> UPDATE_BOSS_VIEW{"updateBossView"};
constexpr rt::Message<rt::Value> OBJECT_ADDED{"objectAdded"};
constexpr rt::Message<rt::Value> MATCH_TOKEN{"matchToken"};
constexpr rt::Message<rt::Value> EDITOR_RIGHT_CLICK{"editorRightClick"};
constexpr rt::Message<rt::Value> EDITOR_UPDATE_ALL_TRANS_MACHINES{"editorUpdateAllTransMachines"};

// Boosters
constexpr rt::Message<rt::Value> BOOSTER{"booster"};
constexpr rt::Message<rt::Value> BOOSTER_START{"booster_start"};
constexpr rt::Message<rt::Value> BOOSTER_ANIMATION_START{"booster_animation_start"};
constexpr rt::Message<rt::Value> CANCEL_BOOSTER{"cancel_booster"};
constexpr rt::Message<std::string> BOOSTER_USED{"booster_used"};  // the booster's type
constexpr rt::Message<rt::Value> BOOSTER_CANCELLED{"booster_cancelled"};
constexpr rt::Message<rt::Value> BUY_PREGAME_BOOSTER{"buyPregameBooster"};
constexpr rt::Message<rt::Value> BOOSTER_NO_SHADOW{"boosterNoShadow"};
constexpr rt::Message<rt::Value> BOOSTER_ENABLE_SHADOW{"boosterEnableShadow"};
constexpr rt::Message<rt::Value> BOOSTERS_CHANGE{"boostersChange"};
constexpr rt::Message<rt::Value> BOOSTER_PARTICLES{"boosterParticles"};
constexpr rt::Message<rt::Value> COMPLETE_BOOSTERS{"completeBoosters"};
constexpr rt::Message<rt::Value> UPDATE_UNLIMITED_INVENTORY_TIME{"updateUnlimitedInventoryTime"};
constexpr rt::Message<rt::Value> UPDATE_UNLIMITED_PRE_LEVEL_TIME{"updateUnlimitedPreLevelTime"};
constexpr rt::Message<rt::Value> REMOVE_UNLIMITED_INVENTORY_UI{"removeUnlimitedInventoryUI"};
constexpr rt::Message<rt::Value> REMOVE_UNLIMITED_PRE_LEVEL_UI{"removeUnlimitedPreLevelUI"};
constexpr rt::Message<rt::Value> UPDATE_UNLIMITED_DELTA{"updateUnlimitedDelta"};
constexpr rt::Message<rt::Value> TOGGLE_UNLIMITED_PRE_LEVEL_BOOSTER{"toggleUnlimitedPreLevelBooster"};
constexpr rt::Message<rt::Value> INCREMENT_BOOSTER{"incrementBooster"};
constexpr rt::Message<rt::Value> BOOSTER_SELECTED{"boosterSelected"};
constexpr rt::Message<rt::Value> BOOSTER_UNSELECTED{"boosterUnselected"};
constexpr rt::Message<rt::Value> CURRENT_BOOSTER_CHANGE{"current_booster_change"};

// Store, purchases, currencies, CRM and ads
constexpr rt::Message<rt::Value> PURCHASE_SUCCESS{"purchaseSuccess"};
constexpr rt::Message<rt::Value> STORE_BUY{"storeBuy"};
constexpr rt::Message<rt::Value> CURRENCY_PURCHASE_COMPLETED{"currencyPurchaseCompleted"};
constexpr rt::Message<rt::Value> PURCHASE_SUCCESS_POPUP_CLOSE{"purchaseSuccessPopupClose"};
constexpr rt::Message<rt::Value> CURRENCY_UPDATED{"currencyUpdated"};  // {oldValue, newValue, type}
constexpr rt::Message<bool> SUBSCRIPTION_STATE_CHANGED{"subscriptionStateChanged"};
constexpr rt::Message<rt::Value> URANIUM_PURCHASED{"uraniumPurchased"};
constexpr rt::Message<rt::Value> ZIVUZODEDU_PURCHASE_SUCCESS{"zivuzodeduPurchaseComplete"};
constexpr rt::Message<rt::Value> STORE_COIN_SCROLL_TO_OBJECT{"storeCoinScrollToObject"};
constexpr rt::Message<rt::Value> STORE_URANIUM_SCROLL_TO_OBJECT{"storeUraniumScrollToObject"};
constexpr rt::Message<rt::Value> NEW_STORE_ELEMENT_PRESSED{"newStoreElementPressed"};
constexpr rt::Message<rt::Value> STORE_TIMED_ITEM_STATE_CHANGE{"storeTimedItemStateChange"};
constexpr rt::Message<rt::Value> STORE_SCREEN_TAB_CHANGE{"storeScreenTabChange"};
constexpr rt::Message<rt::Value> STORE_SCREEN_TAB_OPEN{"storeScreenTabOpen"};
constexpr rt::Message<rt::Value> STORE_POPUP_OPEN{"storePopupOpen"};  // {minValue}
constexpr rt::Message<rt::Value> STORE_POPUP_CLOSED{"storePopupClosed"};
constexpr rt::Message<rt::Value> DEBUG_STORE_TEXT_UPDATED{"debugStoreTextUpdated"};
constexpr rt::Message<rt::Value> REFRESH_TRUCK{"refresh_truck"};
constexpr rt::Message<rt::Value> CLOSE_CRM_POPUP{"closeCRMPopup"};
constexpr rt::Message<rt::Value> CLOSE_CRM_SALE_POPUP{"closeCRMSalePopup"};
constexpr rt::Message<rt::Value> REFRESH_CRM_SALE_BADGE{"refresh_crm_sale_badge"};
constexpr rt::Message<rt::Value> CRM_DISPATCHER{"crm_dispatcher"};
constexpr rt::Message<> CHECK_CRM_POPUPS{"checkCRMPopups"};
constexpr rt::Message<rt::Value> CRM_MAP_LOADED{"CRMMapLoaded"};
constexpr rt::Message<rt::Value> CRM_SET_POPUP_POINT{"CRMSetPopupPoint"};
constexpr rt::Message<rt::Value> SHOW_CRM_POPUP{"showCRMPopup"};
constexpr rt::Message<rt::Value> REWARD_VIDEO_AVAILABILITY_CHANGED{"rewardedVideoAvailabilityChanged"};
constexpr rt::Message<rt::Value> REWARD_VIDEO_SUCCESS{"rewardVideoSuccess"};
constexpr rt::Message<rt::Value> REWARD_VIDEO_FAIL{"rewardVideoFail"};
constexpr rt::Message<rt::Value> CHECK_AD_IMPRESSIONS{"checkAdImpressions"};
constexpr rt::Message<rt::Value> UPDATE_AD_TIME_CAP{"updateAdTimeCap"};

// Rewards
constexpr rt::Message<rt::Value> CLAIM_REWARD{"claimReward"};
constexpr rt::Message<rt::Value> REWARD_CALCULATED{"rewardsCalculated"};
constexpr rt::Message<rt::Value> CALCULATE_PURCHASABLE_EXTRA_REWARD{"calculatePurchasableExtraReward"};
constexpr rt::Message<rt::Value> CALCULATE_ADVERTISEMENT_EXTRA_REWARD{"calculateAdvertisementExtraReward"};
constexpr rt::Message<rt::Value> START_BOUNCE_REWARDS{"startBounceRewards"};
constexpr rt::Message<rt::Value> REWARDS_BOUNCE_FINISH{"rewardsBounceFinish"};
constexpr rt::Message<rt::Value> REWARD_ANIMATION_FINISHED{"rewardAnimationFinished"};
constexpr rt::Message<rt::Value> CLOSE_REWARD_POPUP{"closeRewardPopup"};

// Tutorial, first-time flows and overlay commands
constexpr rt::Message<rt::Value> START_TUTORIAL{"startTutorial"};
constexpr rt::Message<rt::Value> TUTORIAL_START{"tutorialStart"};
constexpr rt::Message<rt::Value> TUTORIAL_NEXT_STEP{"tutorialNextStep"};
constexpr rt::Message<rt::Value> TUTORIAL_STEP_COMPLETE{"tutorialStepComplete"};
constexpr rt::Message<> TUTORIAL_COMPLETE{"tutorialComplete"};
constexpr rt::Message<rt::Value> TUTORIAL_SKIP{"tutorialSkip"};
constexpr rt::Message<rt::Value> DEACTIVATE_TUTORIAL{"deactivateTutorial"};
constexpr rt::Message<rt::Value> TUTORIAL_LEVEL_COMPLETE{"tutorialLevelComplete"};
constexpr rt::Message<rt::Value> MAP_TUTORIAL_LEVEL_COMPLETE{"mapTutorialLevelComplete"};
constexpr rt::Message<rt::Value> FINAL_TUTORIAL_COMPLETE{"finalTutorialComplete"};
constexpr rt::Message<rt::Value> FTUE_COMPLETE{"ftueComplete"};
constexpr rt::Message<rt::Value> TUTORIAL_PREVENT_INPUT{"tutorialPreventInput"};
constexpr rt::Message<rt::Value> TUTORIAL_ALLOW_INPUT{"tutorialAllowInput"};
constexpr rt::Message<rt::Value> TUTORIAL_ALLOW_SETTINGS{"tutorialAllowSettings"};
constexpr rt::Message<rt::Value> TUTORIAL_DISALLOW_SETTINGS{"tutorialDisallowSettings"};
constexpr rt::Message<rt::Value> PREGAME_PLAY_BUTTON{"pregamePlayButton"};
constexpr rt::Message<rt::Value> TUTORIAL_SHOW_URANIUM{"tutorialShowUranium"};
constexpr rt::Message<rt::Value> TUTORIAL_STOP_URANIUM{"tutorialStopUranium"};
constexpr rt::Message<rt::Value> TUTORIAL_PLAY_VIGNETTE{"tutorialPlayVignette"};
constexpr rt::Message<rt::Value> TUTORIAL_AWARD_BOOSTER{"tutorialAwardBooster"};
constexpr rt::Message<rt::Value> TUTORIAL_AWARD_BOOSTER_CLOSED{"tutorialAwardBoosterClosed"};
constexpr rt::Message<rt::Value> TUTORIAL_ADD_PGB{"tutorialAddPGB"};
constexpr rt::Message<rt::Value> WIGGLE{"wiggle"};
constexpr rt::Message<rt::Value> BLOCK_TOP_HUD{"blockTopHud"};
constexpr rt::Message<rt::Value> SHOW_OVERLAY{"showOverlay"};
constexpr rt::Message<rt::Value> HIDE_OVERLAY{"hideOverlay"};
constexpr rt::Message<rt::Value> ADD_HOLE{"addHole"};
constexpr rt::Message<rt::Value> ADD_FORCED_HINT{"addForcedHint"};
constexpr rt::Message<rt::Value> REMOVE_FORCED_HINT{"removeForcedHint"};
constexpr rt::Message<rt::Value> ANIMATE_ARROW{"animateArrow"};
constexpr rt::Message<rt::Value> SHOW_NARRATION{"showNarration"};
constexpr rt::Message<rt::Value> HIDE_NARRATION{"hideNarration"};
constexpr rt::Message<rt::Value> ADD_BALLOON{"addBalloon"};
constexpr rt::Message<rt::Value> REMOVE_BALLOON{"removeBalloon"};
constexpr rt::Message<rt::Value> ADD_CHARACTER{"addCharacter"};
constexpr rt::Message<rt::Value> REMOVE_CHARACTER{"removeCharacter"};
constexpr rt::Message<rt::Value> ADD_ARROW{"addArrow"};
constexpr rt::Message<rt::Value> REMOVE_ARROW{"removeArrow"};
constexpr rt::Message<rt::Value> ADD_BUTTON{"addButton"};
constexpr rt::Message<rt::Value> REMOVE_BUTTON{"removeButton"};
constexpr rt::Message<rt::Value> PULSE_SPEECH_BUBBLE{"pulseSpeechBubble"};
constexpr rt::Message<rt::Value> STOP_PULSE_SPEECH_BUBBLE{"stopPulseSpeechBubble"};
constexpr rt::Message<rt::Value> PULSE_PIECE{"pulsePiece"};
constexpr rt::Message<rt::Value> STOP_PULSE_PIECE{"stopPulsePiece"};
constexpr rt::Message<rt::Value> PULSE_DISPLAY_OBJECTS{"pulseDisplayObjects"};
constexpr rt::Message<rt::Value> STOP_PULSE_DISPLAY_OBJECTS{"stopPulseDisplayObjects"};
constexpr rt::Message<rt::Value> FTUE_POPUP_BUTTON_TRIGGERED{"ftuePopupButtonTriggered"};
constexpr rt::Message<rt::Value> FTUE_POPUP_EXIT_TRIGGERED{"ftuePopupExitTriggered"};
constexpr rt::Message<rt::Value> CHECK_FTUE_POPUP{"checkFTUEPopup"};
constexpr rt::Message<rt::Value> STORE_FTUE_ACTIVE{"storeFtueActive"};
constexpr rt::Message<rt::Value> STORE_FTUE_COMPLETED{"storeFtueCompleted"};
constexpr rt::Message<rt::Value> STORE_FTUE_DELAY{"storeFtueDelay"};
constexpr rt::Message<rt::Value> FTUE_STORE_SCREEN_TAB_OPEN{"ftueStoreScreenTabOpen"};
constexpr rt::Message<rt::Value> TRANS_MACHINE_FIRE_MOLECULE_FTUE{"transMachineFireMoleculeFTUE"};
constexpr rt::Message<rt::Value> DISPATCH_EVENT{"dispatchEvent"};
constexpr rt::Message<rt::Value> PLAY_SOUND{"playSound"};

// Install-attribution milestones
constexpr rt::Message<rt::Value> ADX_SIGNUP{"ADXSignup"};
constexpr rt::Message<rt::Value> ADX_SIGNUP2{"ADXSignup2"};
constexpr rt::Message<rt::Value> ENTRANCE{"AdjustEntrance"};
constexpr rt::Message<rt::Value> SOCIAL{"AdjustSocial"};

// Narrative and seasons
constexpr rt::Message<rt::Value> NARRATIVE_START{"narrativeStart"};
constexpr rt::Message<rt::Value> NARRATIVE_UPDATE{"narrativeUpdate"};
constexpr rt::Message<rt::Value> NARRATIVE_FORCE_CLOSE{"narrativeForceClose"};
constexpr rt::Message<rt::Value> NARRATIVE_CHANGE_STATE{"narrativeChangeState"};
constexpr rt::Message<rt::Value> RESUME_NARRATIVE{"resumeNarrative"};
constexpr rt::Message<rt::Value> NARRATIVE_ASSETS_LOADED{"narrativeAssetsLoaded"};
constexpr rt::Message<rt::Value> NARRATIVE_LAST_SEASON_OPENED{"narrativeLastSeasonOpened"};
constexpr rt::Message<rt::Value> NARRATIVE_SEASON_SCREEN_CHANGE_TAB{"narrativeSeasonScreenChangeTab"};
constexpr rt::Message<rt::Value> NARRATIVE_SEASON_SCREEN_OPEN_SPECIAL{"narrativeSeasonScreenOpenSpecial"};
constexpr rt::Message<rt::Value> NARRATIVE_SEASON_SCREEN_COVER_EXIT{"narrativeSeasonCoverExit"};
constexpr rt::Message<rt::Value> NARRATIVE_SEASON_CLAIM{"narrativeSeasonClaim"};
constexpr rt::Message<rt::Value> UPDATE_NARRATIVE_SEASON_POPUP{"updateNarrativeSeasonPopup"};
constexpr rt::Message<rt::Value> CLOSE_NARRATIVE_TV_POPUP{"closeNarrativeTvPopup"};
constexpr rt::Message<rt::Value> SHOW_NARRATIVE_LOADING_POPUP{"showNarrativeLoadingPopup"};
constexpr rt::Message<rt::Value> NOT_ENOUGH_PEARLS{"notEnoughPearls"};
constexpr rt::Message<rt::Value> NOT_ENOUGH_SEASONAL_TOKENS{"notEnoughSeasonalTokens"};
constexpr rt::Message<rt::Value> SEASONAL_TOKENS_UPDATED{"seasonalTokensUpdated"};
constexpr rt::Message<rt::Value> SEASONAL_TEMPORAL_TOKENS_UPDATED{"seasonalTemporalTokensUpdated"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_CLOSE_POPUP{"narrativeFTUEClosePopup"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_SET_UP{"narrativeFTUESetUp"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_SET_DOWN{"narrativeFTUESetDown"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_NUX_STEP_1{"narrativeFTUENUXStep1"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_NUX_STEP_2{"narrativeFTUENUXStep2"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_FORCE_LOAD{"narrativeFTUEForceLoad"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_STEP_1{"narrativeFTUEStep1"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_STEP_1_5{"narrativeFTUEStep1_5"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_STEP_2{"narrativeFTUEStep2"};
constexpr rt::Message<rt::Value> NARRATIVE_FTUE_STEP_3{"narrativeFTUEStep3"};
constexpr rt::Message<rt::Value> NARRATIVE_SEASONAL_FTUE_CLOSE_POPUP{"narrativeSeasonalFTUEClosePopup"};

// Quests, daily login and daily wheel
constexpr rt::Message<rt::Value> QUEST_CLAIMED{"questClaimed"};
constexpr rt::Message<rt::Value> QUEST_CLAIMED_TRIGGER{"questClaimedTrigger"};
constexpr rt::Message<rt::Value> QUESTS_UPDATED{"questsUpdated"};
constexpr rt::Message<rt::Value> QUEST_RESTART{"questRestart"};
constexpr rt::Message<rt::Value> REFRESH_QUESTS{"refreshQuests"};
constexpr rt::Message<rt::Value> SHOW_QUESTS{"showQuests"};
constexpr rt::Message<rt::Value> QUEST_FTUE_COMPLETED{"questFTUECompleted"};
constexpr rt::Message<> GENERIC_QUEST_MANAGER_CREATED{"genericQuestManagerCreated"};
constexpr rt::Message<rt::Value> DAILY_LOGIN_CLAIMED{"dailyLoginClaimed"};
constexpr rt::Message<rt::Value> DAILY_LOGIN_CLAIM_EXPIRATION{"dailyLoginClaimExpiration"};
constexpr rt::Message<rt::Value> DAILY_LOGIN_SKIP_EXPIRATION{"dailyLoginSkipExpiration"};
constexpr rt::Message<rt::Value> SHOW_DAILY_LOGIN_POPUP{"showDailyLoginPopup"};
constexpr rt::Message<rt::Value> SHOW_DAILY_BONUS_POPUP{"showDailyBonusPopup"};
constexpr rt::Message<rt::Value> DAILY_WHEEL_CLAIMED{"dailyWheelClaimed"};

// Live events, leaderboards, team and map events
constexpr rt::Message<rt::Value> EVENT_EXPIRED{"eventExpired"};  // {id}
constexpr rt::Message<rt::Value> EVENT_ANIMATION_IN_PROCESS{"eventAnimationInProcess"};
constexpr rt::Message<rt::Value> EVENT_SPECIAL_FLOW{"eventSpecialFlow"};
constexpr rt::Message<rt::Value> FEATURED_EVENT_PANEL_PRESSED{"featuredEventPanelPressed"};
constexpr rt::Message<rt::Value> ALL_EVENT_REWARDS_CLAIMED_IN_POST_GAME{"allEventRewardsClaimedInPostGame"};
constexpr rt::Message<rt::Value> DTE_LEVEL_START{"dteLevelStart"};
constexpr rt::Message<rt::Value> DTE_LEVEL_WON{"dteLevelWon"};
constexpr rt::Message<rt::Value> UPDATE_DIZZYOFF_BUTTON{"updateDizzyoffButton"};
constexpr rt::Message<rt::Value> TVT_ROUND_END{"tvtRoundEnd"};
constexpr rt::Message<rt::Value> TVT_ROUND_ENDED{"tvtRoundEnded"};
constexpr rt::Message<rt::Value> EVENT_RESET_NODES{"tvtResetNodes"};
constexpr rt::Message<rt::Value> WEEKEND_LEAGUE_ROUND_FINISHED{"weekendLeagueRoundFinished"};
constexpr rt::Message<rt::Value> MINIMAP_PLAYLEVELPOPUP_CLOSED{"minimapPlaylevelpopupCLosed"};
constexpr rt::Message<rt::Value> SET_MINIMAP_SCROLL_POSITION{"setMinimapScrollPosition"};
constexpr rt::Message<rt::Value> DISPOSE_MINIMAP_DISPLAY{"disposeMiniMapDisplay"};
constexpr rt::Message<rt::Value> STUN_ENEMY{"stunEnemy"};
constexpr rt::Message<rt::Value> CAPTURE_ENEMY{"captureEnemy"};
constexpr rt::Message<rt::Value> RESET_ENEMY_PROGRESS_BAR{"resetEnemyProgressBar"};
constexpr rt::Message<rt::Value> TERRITORY_ROUND_END{"territoryRoundEnd"};
constexpr rt::Message<rt::Value> ALL_NODES_COMPLETED{"allNodesCompleted"};

// Heist
constexpr rt::Message<rt::Value> HEIST_SET_PICK_A_DOOR_STATE{"heistSetPickADoorState"};
constexpr rt::Message<rt::Value> HEIST_SET_WIN_STATE{"heistSetWinState"};
constexpr rt::Message<rt::Value> HEIST_SET_KEEP_PLAYING_STATE{"heistSetKeepPlayingState"};
constexpr rt::Message<rt::Value> HEIST_SET_POST_KEEP_PLAYING_STATE{"heistSetPostKeepPlayingState"};
constexpr rt::Message<rt::Value> HEIST_SET_GOLDEN_STATE_STATE{"heistSetGoldenStateState"};
constexpr rt::Message<rt::Value> HEIST_SET_END_STATE{"heistSetEndState"};
constexpr rt::Message<rt::Value> HEIST_BLOCK_BOUNCE{"heistBlockBounce"};
constexpr rt::Message<rt::Value> HEIST_KEEP_PLAYING_BUTTON_PRESSED{"heistKeepPlayingButtonPressed"};
constexpr rt::Message<rt::Value> HEIST_BOUNTY_UPDATED{"heistBountyUpdated"};
constexpr rt::Message<rt::Value> HEIST_VOSSBERG_CHANCE_UPDATED{"heistVossbergChanceUpdated"};
constexpr rt::Message<rt::Value> HEIST_UPDATE_AUTOPLAY_BUTTON{"heistUpdateAutoplayButton"};
constexpr rt::Message<rt::Value> HEIST_PLAY_POPUP_SHOW{"heistPlayPopupShow"};
constexpr rt::Message<rt::Value> HEIST_TOP_BAR{"heistTopBar"};

// Collections and mystery boxes
constexpr rt::Message<rt::Value> NEW_COLLECTIBLE{"newCollectible"};
constexpr rt::Message<rt::Value> COMPONENT_RECEIVED{"componentReceived"};
constexpr rt::Message<rt::Value> COLLECTION_LOADED{"collectionLoaded"};
constexpr rt::Message<rt::Value> REFRESH_COLLECTIONS{"refreshCollections"};
constexpr rt::Message<rt::Value> SHOW_COLLECTIONS{"showCollections"};
constexpr rt::Message<rt::Value> SHOW_HIDE_COLLECTIONS_CATEGORY_LIST{"showHideCollectionsCategoryList"};
constexpr rt::Message<rt::Value> ADD_COLLECTION_LIST{"addCollectionList"};
constexpr rt::Message<rt::Value> NEW_GROUP_OBTAINED{"newGroupObtained"};
constexpr rt::Message<rt::Value> GROUP_UPDATED{"groupUpdated"};
constexpr rt::Message<rt::Value> GROUP_CLAIM_REWARD{"groupClaimReward"};
constexpr rt::Message<rt::Value> REWARDS_CLAIM_CONFIRMATION{"rewardsClaimConfirmation"};
constexpr rt::Message<rt::Value> ON_URANIUM_BOX_BOUGHT{"onUraniumBoxBought"};

// Sticker album
constexpr rt::Message<rt::Value> STICKER_UNLOCKED{"stickerUnlocked"};
constexpr rt::Message<rt::Value> STICKER_PLACED{"stickerPlaced"};
constexpr rt::Message<rt::Value> STICKER_HOLO_CONVERTED{"stickerHoloConverted"};
constexpr rt::Message<rt::Value> STICKER_PAGE_SWAP{"stickerPageSwap"};
constexpr rt::Message<rt::Value> STICKER_PACK_BOUGHT{"stickerPackBought"};
constexpr rt::Message<rt::Value> REFRESH_STICKERS{"refreshStickers"};
constexpr rt::Message<rt::Value> EXPAND_STICKER_FILTER_BAR{"expandFilterBar"};
constexpr rt::Message<rt::Value> SHOW_ALBUM_FTUE_POPUP{"showAlbumFTUEPopup"};
constexpr rt::Message<rt::Value> GIVE_ALBUM_FTUE_REWARD{"giveAlbumFTUEReward"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP1{"albumFTUEStep1"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP2{"albumFTUEStep2"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP3{"albumFTUEStep3"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP4{"albumFTUEStep4"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_5_FORCED{"albumFTUEStep5Forced"};
constexpr rt::Message<rt::Value> ALBUM_FTUE_STEP6{"albumFTUEStep6"};

// Diorama and home-screen badges
constexpr rt::Message<rt::Value> DIORAMA_NEW_ID{"dioramaNewId"};
constexpr rt::Message<rt::Value> DIORAMA_TIME_UP{"dioramaTimeUp"};
constexpr rt::Message<rt::Value> DIORAMA_COMPLETED{"dioramaCompleted"};
constexpr rt::Message<rt::Value> DIORAMA_PURCHASE_COMPLETE{"dioramaPurchaseComplete"};
constexpr rt::Message<rt::Value> DIORAMA_UNLOCK_STICKER{"dioramaUnlockSticker"};
constexpr rt::Message<rt::Value> DIORAMA_UNLOCK_STICKER_ANIMATION_START{"dioramaUnlockStickerAnimationStart"};
constexpr rt::Message<rt::Value> DIORAMA_STICKER_ANIMATION_START{"dioramaStickerAnimationStart"};
constexpr rt::Message<rt::Value> DIORAMA_STICKER_RESET{"dioramaStickerReset"};
constexpr rt::Message<rt::Value> DIORAMA_ANIMATION_COMPLETE{"dioramaAnimationComplete"};
constexpr rt::Message<rt::Value> DIORAMA_PRE_ANIMATION_COMPLETE{"dioramaPreAnimationComplete"};
constexpr rt::Message<rt::Value> STAR_ANIMATION_COMPLETE{"starAnimationComplete"};
constexpr rt::Message<rt::Value> DIORAMA_SCREEN_FLOW_UPDATE{"dioramaScreenFlowUpdate"};
constexpr rt::Message<rt::Value> DIORAMA_SCREEN_FLOW_ENDED{"dioramaScreenFlowEnded"};
constexpr rt::Message<rt::Value> DIORAMA_TOOLS_ON{"dioramaToolsOn"};
constexpr rt::Message<rt::Value> DIORAMA_TOOLS_OFF{"dioramaToolsOff"};
constexpr rt::Message<rt::Value> DIORAMA_TOOL_STARS{"dioramaStarsTool"};
constexpr rt::Message<rt::Value> BADGES_ANIMATION_COMPLETE{"badgesAnimationComplete"};
constexpr rt::Message<rt::Value> BADGE_REMOVE{"badgeRemove"};
constexpr rt::Message<rt::Value> BADGE_UPDATE_NOTIFICATION_MARK{"badgeUpdateNotificationMark"};
constexpr rt::Message<rt::Value> NEW_NOTIFICATION_SNAPSHOT_ELEMENT{"newNotificationSnapshotElement"};
constexpr rt::Message<rt::Value> SNAPSHOT_SCROLL_LOCK{"snapshotScrollLock"};
constexpr rt::Message<rt::Value> SNAPSHOT_SCROLL_UNLOCK{"snapshotScrollUnlock"};
constexpr rt::Message<rt::Value> SNAPSHOT_UI_SHOW{"snapshotUIShow"};

// Social, avatars and sign-in
constexpr rt::Message<rt::Value> FACEBOOK_CONNECTION{"startFacebookConnection"};
constexpr rt::Message<rt::Value> CONNECT_TO_FACEBOOK{"connectToFacebook"};
constexpr rt::Message<rt::Value> FB_CONNECT_POPUP_CLOSE{"fbConnectPopupClose"};
constexpr rt::Message<rt::Value> FB_REQUEST_SENT{"fbRequestSent"};
constexpr rt::Message<rt::Value> FB_REQUEST_NOT_SENT{"fbRequestNotSent"};
constexpr rt::Message<rt::Value> NOTIFICATIONS_CHANGED{"notifications_changed"};
constexpr rt::Message<rt::Value> SOCIAL_SCREEN_UPDATE{"socialScreenUpdate"};
constexpr rt::Message<rt::Value> SOCIAL_SCREEN_TAB_UPDATE{"socialScreenTabUpdate"};
constexpr rt::Message<rt::Value> SELECTED_AVATAR_CHANGED{"selectedAvatarChanged"};
constexpr rt::Message<rt::Value> AVATAR_UNLOCKED{"avatar_unlocked"};
constexpr rt::Message<rt::Value> AVATAR_FTUE_AVATAR_CREATED{"avatarFTUEAvatarCreated"};
constexpr rt::Message<rt::Value> AVATAR_FTUE_AVATAR_SELECTED{"avatarFTUEAvatarSelected"};
constexpr rt::Message<rt::Value> CHECK_FOR_UNLOCKED_AVATARS{"checkForUnlockedAvatars"};
constexpr rt::Message<rt::Value> UPDATED_VESSA_BADGE{"updateVessaBadge"};
constexpr rt::Message<rt::Value> SIWA_LOGIN_SUCCESS{"siwaLoginSuccess"};
constexpr rt::Message<rt::Value> SIWA_LOGIN_FAIL{"siwaLoginFail"};
constexpr rt::Message<rt::Value> SIWA_LOGOUT{"siwaLogout"};
constexpr rt::Message<rt::Value> SIWA_REVOKED{"siwaRevoked"};

}  // namespace game::NotificationType
