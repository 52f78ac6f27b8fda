// STAND-IN
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Object.h"

namespace game {

struct LevelDef;

// The piggy bank is off.
class PiggyBankManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PiggyBankManager";
    int getScoreByLevel(const LevelDef&) const { return coinsPerLevel; }
    bool enabled() const { return coinsPerLevel > 0; }
    bool vessaDLCAvailable() const { return false; }
    void onLevelWin(const LevelDef&) {}
    bool canBeRewarded(RewardDef& savings) const {
        return (savings.amount = std::min<double>(savings.amount, room)) > 0;
    }
    int totalScore() const { return room; }
    void setLastScore() {}

    int coinsPerLevel = 0, room = 0;  // for a test
};

}  // namespace game
