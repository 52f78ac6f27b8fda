// Heist bags as rewards, and `inTheBounty`, which counts what was won in a heist but not paid yet.
#include "features/heist/HeistManager.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewarder.h"

namespace game {
namespace {

using HeistBagReward = CurrencyReward;

bool heistRuns(RewardDef&, rt::Milliseconds) {
    return Singleton::heistManager().isHeistActive();
}

std::string whetherAHeistRuns() {
    return std::to_string(Singleton::heistManager().isHeistActive());
}

const RewardClasses::Entry ENTRY{Rewarder::REWARD_HEIST_BAG, makeReward<HeistBagReward>};
const RewardRules::Entry RULE{Rewarder::REWARD_HEIST_BAG, {.holds = heistRuns, .state = whetherAHeistRuns}};

}  // namespace

double inTheBounty(const RewardDef& reward) {
    return Singleton::heistManager().openBounty(reward.name);
}

}  // namespace game
