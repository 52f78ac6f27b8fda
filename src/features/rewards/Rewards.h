// How a prize reaches the player
//
// A prize is a RewardDef, plain data. RewardGeneralSystem first asks whether it still makes sense for this
// player and else takes what its replacement list offers; Rewarder then hands it to the Reward class that is
// registered for its type, which changes the player's state. Popups come last and only show:
//
//     RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
//     if (const auto granted = rewards.claim("diorama/pier", prize, Rewarder::SRC_DIORAMA_COMPLETE))
//         rewards.showPopup(*granted);
//
// All that changes within one turn of the loop is saved together. So a claim and its mark reach the disk as
// one, and closing the game during a popup neither loses a prize nor pays it again. In the background, where
// every change is written at once, this holds from `saveSoon` on: it is called before the first change.
#pragma once
#include "features/rewards/RewardDef.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "features/rewards/Rewarder.h"
