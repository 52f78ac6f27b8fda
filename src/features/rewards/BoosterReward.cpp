// Boosters as prizes. If the player's stock is full, they get coins instead; a bought booster always fits.
#include "board/boosters/BoosterType.h"
#include "data/Log.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewards.h"
#include "services/GameConfig.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr std::string_view FULL_POCKET = "full_pocket";

int roomInThePocket(const RewardDef& boosters) {
    const int held = Singleton::user().getBooster(boosters.type, boosters.name);
    return GameConfig::MAX_BOOSTERS - held - int(inTheBounty(boosters));
}

std::string whatIsInThePockets() {
    std::string counts;
    for (const rt::Value& pockets : {Singleton::user().gameBoosters(), Singleton::user().pregameBoosters()})
        for (const auto& [name, held] : pockets.members())
            if (held.toInt() > 0) counts.append(name).append(std::to_string(held.toInt()));
    return counts;
}

class BoosterReward : public Reward {
public:
    using Reward::Reward;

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

// The `state` of the first rule covers both types of boosters.
const RewardRules::Entry RULES[] = {
    {Rewarder::REWARD_BOOSTER,
     {.otherwise = FULL_POCKET, .room = roomInThePocket, .state = whatIsInThePockets}},
    {Rewarder::REWARD_PREGAME_BOOSTER, {.otherwise = FULL_POCKET, .room = roomInThePocket}}};

}  // namespace
}  // namespace game
