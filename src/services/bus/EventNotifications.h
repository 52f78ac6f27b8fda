// Live events, leaderboards, team and map events.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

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
constexpr rt::Message<> REMOVE_RACE_BADGE{"badgeRemoveRaceEvent"};

}  // namespace game::NotificationType
