// Heist bags as rewards. Also counts the loot of an open run as owned, so that it is not won again elsewhere.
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
