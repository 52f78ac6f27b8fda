// What a win is worth
//
// A level is worth three stars if it is first won on the first attempt, two on the second and one after that,
// and those stars choose a multiplier for all that the win pays. The attempt of the first win is recorded
// once and decides the level's stars for good. A replay pays nothing, because its attempt is not the recorded
// one. Level 1 is the exception: each of its wins pays like a first win on the first attempt. All of this is
// saved in the player's profile.
#pragma once
#include "features/rewards/FirstTryWinConfigVO.h"
#include "features/rewards/Rewards.h"

namespace game {

struct LevelDef;

class FirstTryWinManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "FirstTryWinManager";

    bool enabled() const;  // for all levels, once the player has unlocked "minLevel"
    bool enabledOnLevel(int /*level*/) const { return enabled(); }
    bool isValidFlow(const LevelDef&) const;  // a plain level of the main map
    bool paysStars(const LevelDef&) const;    // a plain level of the main map, or one beyond its end

    int getLevelAttempt(int levelId) const;     // how often the level was started
    int getFirstWinAttempt(int levelId) const;  // 0: not won yet
    bool wasWonBefore(int levelId) const;       // by an attempt before the latest one
    void setFirstWinAttempt(int levelId, int attempt);
    // On which attempt the level was first won; if it never was, the attempts so far plus `attemptOffset`.
    int getLevelAttemptFinalValue(int levelId, int attemptOffset = 0) const;

    static int getStarsByWinAttempt(int winAttempt);
    int getRewardMultiplierByStars(int stars) const;
    int getRewardMultiplier(int levelId) const;  // by its attempts so far, not by its first win

    std::vector<RewardDef> getExtraRewards(int multiplier) const;
    void claimExtraRewards(const LevelDef&, bool isEoC);  // call after setFirstWinAttempt

    int getStarsCurrency() const;
    int getFTUELevel() const { return firstTryWinConfig()->ftueLevel; }
    Config<FirstTryWinConfigVO> firstTryWinConfig() const { return FirstTryWinConfigVO::get(); }
    rt::Value getRewardsConfig() const;

private:
    bool paysExtraRewards(const LevelDef&, bool isEoC) const;
    // Whether the level belongs to the party after the last level; see events/endless/EocFlowManager.cpp.
    static bool isOfTheParty(const LevelDef&);
};

}  // namespace game
