// Coins for Vessa's savings jar as a prize. The player gets only as many as still fit into the jar.
#include "features/promotions/CriteriaManager.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewards.h"
#include "features/store/PiggyBankManager.h"
#include "services/bus/SocialNotifications.h"

namespace game {
namespace {

class VessaCoinsReward : public CurrencyReward {
public:
    VessaCoinsReward(RewardDef def, std::string_view origin)
        : CurrencyReward(std::move(def), origin), _fits(Singleton::piggyBankManager().canBeRewarded(_def)) {}

private:
    bool canBeAwarded() const override { return _fits && CurrencyReward::canBeAwarded(); }
    void awardToUser() override {
        CurrencyReward::awardToUser();
        Singleton::piggyBankManager().setLastScore();
        bus().send(NotificationType::UPDATED_VESSA_BADGE);
    }

    bool _fits;
};

const RewardClasses::Entry ENTRY{Rewarder::REWARD_VESSA_COINS, makeReward<VessaCoinsReward>};

std::string whetherCampaignsRun() {
    return std::to_string(Singleton::criteriaManager().active());
}

bool fitsInTheJar(RewardDef& savings, rt::Milliseconds) {
    const PiggyBankManager& jar = Singleton::piggyBankManager();
    return Singleton::criteriaManager().active() && jar.enabled() && jar.canBeRewarded(savings);
}

const RewardRules::Entry RULE{Rewarder::REWARD_VESSA_COINS,
                              {.holds = fitsInTheJar, .state = whetherCampaignsRun}};

}  // namespace
}  // namespace game
