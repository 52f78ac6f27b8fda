// Tokens as prizes, and in the top bar. Each season has a balance of its own.
#include "features/pages/bars/TopElementCounters.h"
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

int TopElementCurrency::seasonalTokens() {
    return Singleton::seasonalNarrativeManager().getSeasonalTokensAmount();
}

std::string TopElementCurrency::seasonalSkin() {
    return std::string(Singleton::seasonalNarrativeManager().getSeasonalSkin());
}

}  // namespace game
