// A kind of reward lives with its feature, and registers for its type:
//
//     static const RewardClasses::Entry ENTRY{Rewarder::REWARD_AVATAR, makeReward<AvatarReward>};
#pragma once
#include "data/ClassRegistry.h"
#include "features/rewards/RewardDef.h"

#include <memory>

namespace game {

// Made for one claim. Making it changes nothing: it may only resolve into a replacement, or refuse.
class Reward {
public:
    Reward(RewardDef def, std::string_view origin)
        : _def(std::move(def)), _origin(std::string(origin) + "_reward") {}
    virtual ~Reward() = default;

    virtual bool canBeAwarded() const { return true; }
    const std::optional<RewardDef>& replacement() const { return _replacement; }  // to be claimed instead
    void award();
    const RewardDef& def() const { return _def; }  // afterwards: what was really given

protected:
    virtual int userValue() const;  // how much of it the player holds, for the audit line
    virtual void awardToUser();
    void auditByName() { _earnType = "earned-" + _def.name; }

    RewardDef _def;
    std::string _origin;
    std::optional<RewardDef> _replacement;

private:
    std::string _earnType = "earnedItem";
};

using RewardClasses = rt::ClassRegistry<std::unique_ptr<Reward>(const RewardDef&, std::string_view origin)>;

template <class T> std::unique_ptr<Reward> makeReward(const RewardDef& def, std::string_view origin) {
    return std::make_unique<T>(def, origin);
}

// Adds to the balance of the reward's name.
class CurrencyReward : public Reward {
public:
    CurrencyReward(RewardDef def, std::string_view origin) : Reward(std::move(def), origin) { auditByName(); }
    bool canBeAwarded() const override;

protected:
    int userValue() const override;
    void awardToUser() override;

    std::string_view _typeVariant;
};

using StarReward = CurrencyReward;
using PearlReward = CurrencyReward;
using HeistBagReward = CurrencyReward;

}  // namespace game
