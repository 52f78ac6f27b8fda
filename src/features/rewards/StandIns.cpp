// The getters of this folder's stand-ins. A real service takes its getter into its own file.
#include "features/rewards/ExtraRewardManager.h"
#include "features/rewards/Rewards.h"
#include "services/ServicesManager.h"

namespace game {

ExtraRewardManager& Singleton::extraRewardManager() {
    return service<ExtraRewardManager>();
}

RewardGeneralSystem& Singleton::rewardGeneralSystem() {
    return service<RewardGeneralSystem>();
}

}  // namespace game
