// A kind of reward lives in one file, with its feature. There it registers for its type how it is granted,
// and when it makes sense for a player, if that is not always:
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

// Made for one claim. Making it changes nothing: it may only resolve into a replacement, or refuse.
class Reward {
public:
    Reward(RewardDef def, std::string_view origin)
        : _def(std::move(def)), _origin(std::string(origin) + "_reward") {}
    virtual ~Reward() = default;

    virtual bool canBeAwarded() const { return true; }
    const std::optional<RewardDef>& replacement() const { return _replacement; }  // claimed instead, if set
    virtual rt::Milliseconds timeLeft() const { return 0; }                       // of a timed reward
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

// What is looked at before a reward is offered or granted. Looking changes nothing.
struct RewardRule {
    // Whether the player can have it; if not, they get its replacement or nothing. It may reduce the amount.
    bool (*holds)(RewardDef&, rt::Milliseconds now) = nullptr;
    std::string_view otherwise;               // replacement list for a prize that names none
    int (*room)(const RewardDef&) = nullptr;  // how many there is room for; each of the rest is replaced
    std::string_view art;                     // a texture without which it is not given
    Rewards (*contents)(const RewardDef&) = nullptr;  // of a pack: what is granted in its place

    // What `holds` depends on: when this text changes, earlier answers are out of date. What the player has
    // won counts only once the popups that show it have closed.
    std::string (*state)() = nullptr;
    std::optional<int> (*won)() = nullptr;
};

using RewardRules = rt::NamedRecords<RewardRule>;

// What a heist has won of it, but not paid yet; see heist/HeistBagReward.cpp.
double inTheBounty(const RewardDef&);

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

}  // namespace game
