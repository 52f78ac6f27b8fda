// Avatars can be won as prizes, and bought in the store.
#include "features/rewards/LootTable.h"
#include "features/rewards/Reward.h"
#include "features/rewards/RewardReplacementManager.h"
#include "features/rewards/Rewards.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/StoreGoods.h"
#include "features/store/StoreManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {
namespace {

AvatarsManager& avatars() {
    return Singleton::service<AvatarsManager>();
}

class AvatarReward : public Reward {
public:
    using Reward::Reward;

private:
    int userValue() const override {
        return Singleton::user()
            .getFeatureData(UserData::F_AVATARS, UserData::DM_AVATAR_LIST)[_def.name]
            .toBool();
    }
    void awardToUser() override { avatars().claimAvatarReward(_def.name); }
};

bool lacksAvatar(RewardDef& reward, rt::Milliseconds) {
    return avatars().enabled() && inTheBounty(reward) == 0 && avatars().canUnlock(reward.name);
}

std::string whetherAvatarsAreOn() {
    return std::to_string(avatars().enabled());
}

std::optional<int> unlockedAvatars() {
    return avatars().enabled() ? std::optional(avatars().unlockedCount()) : std::nullopt;
}

const RewardClasses::Entry ENTRY{Rewarder::REWARD_AVATAR, makeReward<AvatarReward>};

const RewardRules::Entry RULE{Rewarder::REWARD_AVATAR,
                              {.holds = lacksAvatar, .state = whetherAvatarsAreOn, .won = unlockedAvatars}};

RewardDef avatarInAList(std::string_view id) {
    return {"avatar", std::string(id), avatars().getAvatarAssetIdFromAvatarIdString(id)};
}

const ReplacementNames::Entry IN_A_LIST{"avatar", avatarInAList};

void sell(const AbstractStoreObject& item) {
    avatars().claimAvatarReward(item.name, AvatarsManager::Bought::Yes);
}

bool canBeSold(const AbstractStoreObject& item) {
    return avatars().canUnlock(item.name);
}

const StoreGoods::Entry FOR_SALE{StoreManager::AVATAR, {sell, canBeSold}};

}  // namespace

std::optional<RewardDef> avatarNamed(std::string_view word) {
    const auto config = AvatarsConfigVO::get();
    const AvatarDef* avatar = config->find(word);
    if (!avatar) return std::nullopt;
    if (AvatarsManager::isUnlocked(*avatar) ||
        !BootstrapConfig::getFeaturesConfig()->avatarFeature["enabled"].toBool())
        return RewardDef();
    return RewardDef{std::string(Rewarder::REWARD_AVATAR), std::string(word), avatar->avatarAsset};
}

bool User::avatarsEnabled() {
    return avatars().enabled();
}

}  // namespace game
