// How a prize reaches the player
//
// A prize is a RewardDef, plain data. RewardGeneralSystem first chooses what this player can get: an entry of
// the prize's replacement list if it has one, or else the prize itself. Rewarder then passes the choice to
// the Reward class that is registered for its type, which changes the player's state. Popups come last and
// only show the result:
//
//     RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
//     if (const auto granted = rewards.claim("diorama/pier", prize, Rewarder::SRC_DIORAMA_COMPLETE))
//         rewards.showPopup(*granted);
//
// A claim first calls `saveSoon`, so that all later changes in this turn of the loop are saved together. The
// prize and the record of its claim reach the disk as one, and closing the game during a popup neither loses
// a prize nor pays it again. If your code changes anything before the claim, it must call `saveSoon` first.
#pragma once
#include "features/rewards/RewardDef.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "features/rewards/Rewarder.h"
