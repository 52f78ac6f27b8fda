// Boosters that are free for some time, as prizes and for sale.
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewarder.h"
#include "features/store/StoreGoods.h"
#include "features/store/StoreManager.h"
#include "services/analytics/Logging.h"

namespace game {
namespace {

// The reward's amount is a time in milliseconds.
class UnlimitedBoosterReward : public Reward {
public:
    using Reward::Reward;

    bool canBeAwarded() const override {
        if (Singleton::unlimitedBoosterManager().kindNamed(_def.name)) return true;
        Logging::logToKibana({"Unlimited Booster not found: " + _def.name});
        return false;
    }

private:
    int userValue() const override { return 0; }
    rt::Milliseconds timeLeft() const override {
        const UnlimitedBoosterManager& boosters = Singleton::unlimitedBoosterManager();
        const auto kind = boosters.kindNamed(_def.name);
        return kind && boosters.isActive(kind->name) ? *boosters.getTime(kind->name) - rt::now() : 0;
    }
    void awardToUser() override {
        Singleton::unlimitedBoosterManager().grant(_def.name, rt::Milliseconds(_def.amount));
    }
};

const RewardClasses::Entry ENTRY{Rewarder::REWARD_UNLIMITED_BOOSTER, makeReward<UnlimitedBoosterReward>};

void sell(const AbstractStoreObject& item) {
    Singleton::unlimitedBoosterManager().CRMUnlimitedGift(item.name, item.amount);
}

const StoreGoods::Entry FOR_SALE{StoreManager::UNLIMITED_BOOSTERS, {sell}};

}  // namespace
}  // namespace game
