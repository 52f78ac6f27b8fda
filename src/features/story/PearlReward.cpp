// Pearls, the story's currency, as prizes.
#include "features/rewards/Reward.h"
#include "features/rewards/Rewarder.h"
#include "features/story/Narrative.h"

namespace game {
namespace {

using PearlReward = CurrencyReward;

bool storyPaysPearls(RewardDef&, rt::Milliseconds) {
    return Singleton::narrativeManager().shouldClaimPearls();
}

const RewardClasses::Entry ENTRY{Rewarder::REWARD_PEARLS, makeReward<PearlReward>};
const RewardRules::Entry RULE{Rewarder::REWARD_PEARLS, {.holds = storyPaysPearls}};

}  // namespace
}  // namespace game
