#pragma once
#include "features/rewards/Rewards.h"

// The video after a won level. Its reward is drawn only once, so the reward that is shown is the one that is
// paid, even if the popup that offered it has closed by then.
namespace game::BonusVideo {

constexpr std::string_view ZONE = "PostGameBonus";

std::optional<RewardDef> drawReward();  // if there is none, do not offer the video
void play(const RewardDef&, rt::Action watched, rt::Action rewardSeen = nullptr);

}  // namespace game::BonusVideo
