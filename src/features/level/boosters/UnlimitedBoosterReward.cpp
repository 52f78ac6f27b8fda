#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewarder.h"
#include "services/analytics/Logging.h"

namespace game {
namespace {

// Its amount is a time in milliseconds.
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
    void awardToUser() override {
        Singleton::unlimitedBoosterManager().grant(_def.name, rt::Milliseconds(_def.amount));
    }
};

const RewardClasses::Entry ENTRY{Rewarder::REWARD_UNLIMITED_BOOSTER, makeReward<UnlimitedBoosterReward>};

}  // namespace
}  // namespace game
