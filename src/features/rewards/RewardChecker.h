#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

#include <map>

namespace game {

class AssetManager;

// Whether a reward makes sense for this player now: asks the rule of its type (Reward.h). One without a rule
// always does.
class RewardChecker : public rt::Object {
public:
    void init();
    void setAssetManager(AssetManager& assets) { _assets = &assets; }

    bool isValidReward(RewardDef&, rt::Milliseconds time) const;  // may cut the amount

    std::string cacheMask() const;
    void refreshMask();  // only now do new avatars and collectibles count

private:
    AssetManager* _assets = nullptr;
    bool _inited = false;
    std::map<std::string_view, int> _won;  // by type, as of the last refresh
    int _collectiblesEarnTemp = 0, _collectiblesEarn = 0;
};

}  // namespace game
