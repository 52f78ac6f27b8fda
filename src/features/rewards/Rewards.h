// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <string>
#include <vector>

namespace game {

struct RewardDef {
    std::string type, name, asset;
    double amount = 0;
    std::string replacement;
};

// As "RewardsConfig" describes it; a name that it does not know gives an empty reward.
RewardDef rewardNamed(std::string_view name, double amount);
RewardDef parseGSReward(const rt::Value& written);  // {name or type, amount}

// Grants currencies, boosters and hearts as they are: no reward is ever replaced by another.
class RewardGeneralSystem : public rt::Object {
public:
    static constexpr rt::Name NAME = "RewardGeneralSystem";

    // Without the empty ones, and with those of one name added up.
    std::vector<RewardDef> validateRewardFromRewards(const std::vector<RewardDef>&) const;
    void claimRewards(const std::vector<RewardDef>&, std::string_view source);
    void showPopup(const std::vector<RewardDef>&);  // queues one popup for each
};

}  // namespace game
