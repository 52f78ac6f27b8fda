// Avatars as prizes.
#include "features/rewards/Reward.h"
#include "features/rewards/Rewards.h"
#include "features/social/avatars/AvatarsManager.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {
namespace {

class AvatarReward : public Reward {
public:
    using Reward::Reward;

private:
    int userValue() const override {
        return Singleton::user()
            .getFeatureData(UserData::F_AVATARS, UserData::DM_AVATAR_LIST)[_def.name]
            .toBool();
    }
    void awardToUser() override { Singleton::service<AvatarsManager>().claimAvatarReward(_def.name); }
};

const RewardClasses::Entry ENTRY{Rewarder::REWARD_AVATAR, makeReward<AvatarReward>};

}  // namespace

bool User::avatarsEnabled() {
    return Singleton::service<AvatarsManager>().enabled();
}

}  // namespace game
