// Live events, leaderboards, team and map events.
#pragma once
#include "services/bus/NotificationType.h"

namespace game {
struct AboutEvent;
struct EventLevel;
}  // namespace game

namespace game::NotificationType {

constexpr rt::Message<AboutEvent> EVENT_EXPIRED{"eventExpired"};
constexpr rt::Message<bool> EVENT_ANIMATION_IN_PROCESS{"eventAnimationInProcess"};
constexpr rt::Message<> EVENT_SPECIAL_FLOW{"eventSpecialFlow"};
constexpr rt::Message<std::string> FEATURED_EVENT_PANEL_PRESSED{"featuredEventPanelPressed"};
constexpr rt::Message<> ALL_EVENT_REWARDS_CLAIMED_IN_POST_GAME{"allEventRewardsClaimedInPostGame"};
constexpr rt::Message<EventLevel> DTE_LEVEL_START{"dteLevelStart"};
constexpr rt::Message<EventLevel> DTE_LEVEL_WON{"dteLevelWon"};
constexpr rt::Message<> UPDATE_DIZZYOFF_BUTTON{"updateDizzyoffButton"};
constexpr rt::Message<> TVT_ROUND_END{"tvtRoundEnd"};
constexpr rt::Message<> TVT_ROUND_ENDED{"tvtRoundEnded"};
constexpr rt::Message<> EVENT_RESET_NODES{"tvtResetNodes"};
constexpr rt::Message<> WEEKEND_LEAGUE_ROUND_FINISHED{"weekendLeagueRoundFinished"};
constexpr rt::Message<> MINIMAP_PLAYLEVELPOPUP_CLOSED{"minimapPlaylevelpopupCLosed"};
constexpr rt::Message<> SET_MINIMAP_SCROLL_POSITION{"setMinimapScrollPosition"};
constexpr rt::Message<> DISPOSE_MINIMAP_DISPLAY{"disposeMiniMapDisplay"};
constexpr rt::Message<> STUN_ENEMY{"stunEnemy"};
constexpr rt::Message<int> CAPTURE_ENEMY{"captureEnemy"};
constexpr rt::Message<> RESET_ENEMY_PROGRESS_BAR{"resetEnemyProgressBar"};
constexpr rt::Message<> TERRITORY_ROUND_END{"territoryRoundEnd"};
constexpr rt::Message<> ALL_NODES_COMPLETED{"allNodesCompleted"};
constexpr rt::Message<> REMOVE_RACE_BADGE{"badgeRemoveRaceEvent"};

}  // namespace game::NotificationType
