#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

namespace game {

class AssetManager;

// Whether a reward makes sense for this player now. A type without a rule always does.
class RewardChecker : public rt::Object {
public:
    void init();
    void setAssetManager(AssetManager& assets) { _assets = &assets; }

    bool isValidReward(RewardDef&, rt::Milliseconds time) const;  // cuts savings to the room in the jar

    std::string cacheMask() const;
    void refreshMask();  // only now do new avatars and collectibles count

private:
    bool fitsInTheJar(RewardDef&) const;

    AssetManager* _assets = nullptr;
    bool _inited = false;
    std::string _avatarCountMask;
    int _collectiblesEarnTemp = 0, _collectiblesEarn = 0;
};

}  // namespace game
