// Each kind of reward has one file, in the folder of its feature. That file registers how the type is granted
// and, if need be, when it is valid for a player:
//
//     const RewardClasses::Entry ENTRY{Rewarder::REWARD_AVATAR, makeReward<AvatarReward>};
//     const RewardRules::Entry RULE{Rewarder::REWARD_AVATAR, {.holds = lacksAvatar}};
#pragma once
#include "data/ClassRegistry.h"
#include "data/NamedRecords.h"
#include "features/rewards/RewardDef.h"
#include "runtime/clock/TimeSource.h"

#include <memory>

namespace game {

// Created for one claim. Its constructor changes no state, but may choose a replacement.
class Reward {
public:
    Reward(RewardDef def, std::string_view origin)
        : _def(std::move(def)), _origin(std::string(origin) + "_reward") {}
    virtual ~Reward() = default;

    virtual bool canBeAwarded() const { return true; }
    const std::optional<RewardDef>& replacement() const { return _replacement; }  // claimed instead, if set
    virtual rt::Milliseconds timeLeft() const { return 0; }                       // of a timed reward
    void award();
    const RewardDef& def() const { return _def; }  // after the claim: what was really given

protected:
    virtual int userValue() const;  // how much of this reward the player has, for the audit log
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

// Checks that run before a reward is offered or granted. They do not change the player's state.
struct RewardRule {
    // Can the player have the reward? If not, they get its replacement or nothing. May reduce the amount.
    bool (*holds)(RewardDef&, rt::Milliseconds now) = nullptr;
    std::string_view otherwise;                       // default replacement list
    int (*room)(const RewardDef&) = nullptr;          // how many fit; the rest is replaced
    std::string_view art;                             // the reward is not given without this texture
    Rewards (*contents)(const RewardDef&) = nullptr;  // of a pack: the rewards that are granted instead

    // Everything that `holds` and `room` depend on, as a text: when it changes, earlier results are outdated.
    std::string (*state)() = nullptr;
    // How many rewards of this type the player has. Needed if `holds` refuses rewards that the player already
    // has. A new reward does not outdate earlier results at once, but when prizes are next shown: see
    // RewardChecker::refreshMask.
    std::optional<int> (*won)() = nullptr;
};

using RewardRules = rt::NamedRecords<RewardRule>;

// How much of this reward the player has won in a heist, but not received yet; see heist/HeistBagReward.cpp.
double inTheBounty(const RewardDef&);

// Adds to the currency that the reward names.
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

}  // namespace game
