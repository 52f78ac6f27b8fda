// Tokens as prizes. Each season has a balance of its own.
#include "features/rewards/Reward.h"
#include "features/rewards/Rewards.h"
#include "features/story/Narrative.h"

namespace game {
namespace {

class SeasonalTokenReward : public CurrencyReward {
public:
    SeasonalTokenReward(RewardDef def, std::string_view origin)
        : CurrencyReward(ofThisSeason(std::move(def)), origin) {
        _typeVariant = Rewarder::REWARD_SEASONAL_TOKEN;
    }

private:
    static RewardDef ofThisSeason(RewardDef def) {
        const std::string suffix = "_" + Singleton::seasonalNarrativeManager().seasonalPrefix();
        if (!def.name.ends_with(suffix)) def.name += suffix;
        return def;
    }
};

const RewardClasses::Entry ENTRY{Rewarder::REWARD_SEASONAL_TOKEN, makeReward<SeasonalTokenReward>};

}  // namespace

}  // namespace game
