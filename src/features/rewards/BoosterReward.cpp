// Boosters as prizes. If the pocket has no room for all that one holds, coins stand in for each of them:
// whoever shows the prize names one thing, and that is what comes. What is bought has no limit.
#include "board/boosters/BoosterType.h"
#include "data/Log.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewards.h"
#include "services/GameConfig.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr std::string_view FULL_POCKET = "full_pocket";

bool fitsInThePocket(RewardDef& boosters, rt::Milliseconds) {
    const int held = Singleton::user().getBooster(boosters.type, boosters.name);
    const double wanted = std::max(boosters.amount, 1.0);  // a gift without an amount is one
    return held + inTheBounty(boosters) + wanted <= GameConfig::MAX_BOOSTERS;
}

std::string whatIsInThePockets() {
    std::string counts;
    for (const rt::Value& pockets : {Singleton::user().gameBoosters(), Singleton::user().pregameBoosters()})
        for (const auto& [name, held] : pockets.members())
            if (held.toInt() > 0) counts.append(name).append(std::to_string(held.toInt()));
    return counts;
}

// The last free places may have gone since the prize was drawn, to another one of the same claim.
class BoosterReward : public Reward {
public:
    BoosterReward(RewardDef def, std::string_view origin) : Reward(std::move(def), origin) {
        if (!fitsInThePocket(_def, rt::now()))
            _replacement = Singleton::rewardGeneralSystem().validateRewardFromRewardDef(_def);
    }

private:
    bool canBeAwarded() const override {
        if (!BoosterType::getBoosterType(_def.name).empty()) return true;
        rt::getLogger("Rewards").warn("%s: there is no booster \"%s\"", _origin.c_str(), _def.name.c_str());
        return false;
    }
    int userValue() const override { return Singleton::user().getBooster(_def.type, _def.name); }
    void awardToUser() override { Singleton::user().adjustBooster(_def.type, _def.name, _def.wholeAmount()); }
};

const RewardClasses::Entry ENTRIES[] = {{Rewarder::REWARD_BOOSTER, makeReward<BoosterReward>},
                                        {Rewarder::REWARD_PREGAME_BOOSTER, makeReward<BoosterReward>}};

const RewardRules::Entry RULES[] = {
    {Rewarder::REWARD_BOOSTER,
     {.holds = fitsInThePocket,
      .otherwise = FULL_POCKET,
      .otherwiseForEach = true,
      .state = whatIsInThePockets}},  // of both kinds
    {Rewarder::REWARD_PREGAME_BOOSTER,
     {.holds = fitsInThePocket, .otherwise = FULL_POCKET, .otherwiseForEach = true}}};

}  // namespace
}  // namespace game
