#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

#include <map>

namespace game {

class AssetManager;

// Checks whether a reward is valid for this player now, with the rule of its type (Reward.h). A type without
// a rule is always valid.
class RewardChecker : public rt::Object {
public:
    void init();
    void setAssetManager(AssetManager& assets) { _assets = &assets; }

    bool isValidReward(RewardDef&, rt::Milliseconds time) const;  // may reduce the amount

    std::string cacheMask() const;  // when this text changes, earlier results of isValidReward are outdated
    void refreshMask();             // updates cacheMask for avatars and collectibles won since the last call

private:
    AssetManager* _assets = nullptr;
    bool _inited = false;
    std::map<std::string_view, int> _won;  // by type, at the last refresh
    int _collectiblesEarnTemp = 0, _collectiblesEarn = 0;
};

}  // namespace game
