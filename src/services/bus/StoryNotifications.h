// Narrative and seasons.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> NARRATIVE_START{"narrativeStart"};
constexpr rt::Message<rt::Value> NARRATIVE_UPDATE{"narrativeUpdate"};
constexpr rt::Message<> NARRATIVE_FORCE_CLOSE{"narrativeForceClose"};
constexpr rt::Message<bool> NARRATIVE_CHANGE_STATE{"narrativeChangeState"};
constexpr rt::Message<> RESUME_NARRATIVE{"resumeNarrative"};
constexpr rt::Message<> NARRATIVE_ASSETS_LOADED{"narrativeAssetsLoaded"};
constexpr rt::Message<rt::Value> NARRATIVE_LAST_SEASON_OPENED{"narrativeLastSeasonOpened"};
constexpr rt::Message<std::string> NARRATIVE_SEASON_SCREEN_CHANGE_TAB{"narrativeSeasonScreenChangeTab"};
constexpr rt::Message<> NARRATIVE_SEASON_SCREEN_OPEN_SPECIAL{"narrativeSeasonScreenOpenSpecial"};
constexpr rt::Message<> NARRATIVE_SEASON_SCREEN_COVER_EXIT{"narrativeSeasonCoverExit"};
constexpr rt::Message<> NARRATIVE_SEASON_CLAIM{"narrativeSeasonClaim"};
constexpr rt::Message<> UPDATE_NARRATIVE_SEASON_POPUP{"updateNarrativeSeasonPopup"};
constexpr rt::Message<> CLOSE_NARRATIVE_TV_POPUP{"closeNarrativeTvPopup"};
constexpr rt::Message<> SHOW_NARRATIVE_LOADING_POPUP{"showNarrativeLoadingPopup"};
constexpr rt::Message<int> NOT_ENOUGH_PEARLS{"notEnoughPearls"};
constexpr rt::Message<int> NOT_ENOUGH_SEASONAL_TOKENS{"notEnoughSeasonalTokens"};
constexpr rt::Message<> SEASONAL_TOKENS_UPDATED{"seasonalTokensUpdated"};
constexpr rt::Message<> SEASONAL_TEMPORAL_TOKENS_UPDATED{"seasonalTemporalTokensUpdated"};
constexpr rt::Message<> NARRATIVE_FTUE_CLOSE_POPUP{"narrativeFTUEClosePopup"};
constexpr rt::Message<> NARRATIVE_FTUE_SET_UP{"narrativeFTUESetUp"};
constexpr rt::Message<> NARRATIVE_FTUE_SET_DOWN{"narrativeFTUESetDown"};
constexpr rt::Message<> NARRATIVE_FTUE_NUX_STEP_1{"narrativeFTUENUXStep1"};
constexpr rt::Message<> NARRATIVE_FTUE_NUX_STEP_2{"narrativeFTUENUXStep2"};
constexpr rt::Message<> NARRATIVE_FTUE_FORCE_LOAD{"narrativeFTUEForceLoad"};
constexpr rt::Message<> NARRATIVE_FTUE_STEP_1{"narrativeFTUEStep1"};
constexpr rt::Message<> NARRATIVE_FTUE_STEP_1_5{"narrativeFTUEStep1_5"};
constexpr rt::Message<> NARRATIVE_FTUE_STEP_2{"narrativeFTUEStep2"};
constexpr rt::Message<> NARRATIVE_FTUE_STEP_3{"narrativeFTUEStep3"};
constexpr rt::Message<> NARRATIVE_SEASONAL_FTUE_CLOSE_POPUP{"narrativeSeasonalFTUEClosePopup"};

}  // namespace game::NotificationType
