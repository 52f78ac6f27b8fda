// Board, pieces and level modes.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<> TAP{"tap"};
constexpr rt::Message<> SWAP{"swap"};
constexpr rt::Message<> SWAP_BACK{"swapBack"};
constexpr rt::Message<int> BLOCKS_MATCH{"blocksMatch"};
constexpr rt::Message<> BLOCKS_LAND{"blocksLand"};
constexpr rt::Message<> BLOCKS_FALL{"blocksFall"};
constexpr rt::Message<rt::Value> COUNT_EXPLOTION{"countExplotion"};
constexpr rt::Message<> SHUFFLE_ANIMATION_COMPLETE{"shuffleAnimationComplete"};
constexpr rt::Message<> BONUS_DETONATOR_ANIMATION_COMPLETE{"bonus_detonator_animation_complete"};
constexpr rt::Message<rt::Value> CREATE_MATCH_BONUS_FROM_MOVE{"createMatchBonusFromMove"};
constexpr rt::Message<> GAME_VIEW_PARTICLE_RESET{"gameViewParticleReset"};
constexpr rt::Message<rt::Value> LEMUR{"lemur"};
constexpr rt::Message<> BOSS_NON_PANIC{"bossNonPanic"};
constexpr rt::Message<rt::Value> CUSTOMER_COMPLETED{"customerCompleted"};
constexpr rt::Message<> SNAIL_HEAD_PART_DESTROYED{"snailHeadPartDestroyed"};
constexpr rt::Message<> SNAIL_BODY_PART_DESTROYED{"snailBodyPartDestroyed"};
constexpr rt::Message<> GAME_MODE_BOSS_ATTACK{"gameModeBossAttack"};
constexpr rt::Message<> GAME_MODE_BOSS_START{"gameModeBossStart"};
constexpr rt::Message<> BOSS_SUPPRESS_CALLOUT{"boss_suppressCallout"};  // no BossCallout during the tutorial
constexpr rt::Message<> UPDATE_BOSS_VIEW{"updateBossView"};
constexpr rt::Message<rt::Value> OBJECT_ADDED{"objectAdded"};
constexpr rt::Message<int> MATCH_TOKEN{"matchToken"};
constexpr rt::Message<> EDITOR_RIGHT_CLICK{"editorRightClick"};
constexpr rt::Message<rt::Value> EDITOR_UPDATE_ALL_TRANS_MACHINES{"editorUpdateAllTransMachines"};

}  // namespace game::NotificationType
