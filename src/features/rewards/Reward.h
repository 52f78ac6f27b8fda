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
    const std::optional<RewardDef>& replacement() const { return _replacement; }  // to be claimed instead
    virtual rt::Milliseconds timeLeft() const { return 0; }  // of what is given for a time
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
    // Else its replacement is taken, or none. It may cut the amount to the room that is left.
    bool (*holds)(RewardDef&, rt::Milliseconds now) = nullptr;
    std::string_view otherwise;                       // the list of replacements for a prize that names none
    int (*room)(const RewardDef&) = nullptr;          // for how many; each of the rest brings what that gives
    std::string_view art;                             // a texture without which it is not given
    Rewards (*contents)(const RewardDef&) = nullptr;  // of a pack: they are granted in its place

    // What `holds` depends on. When that changes, whoever keeps an earlier answer asks again; but what the
    // player has won counts only when the popups that show it are through. None: as before.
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
