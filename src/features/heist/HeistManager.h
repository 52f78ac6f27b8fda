// STAND-IN
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Object.h"

namespace game {

// The cellar stays locked.
class HeistManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "HeistManager";

    bool isHeistActive() const { return active; }
    double freeHeistTimeLeft() const { return secondsToFreeRun; }
    std::int64_t freeHeistNotificationCap() const { return 7'200'000; }  // milliseconds
    int getCurrentFloorLevel() const { return floor; }
    bool isFreeEquipmentAvailable() const { return secondsToFreeRun <= 0; }
    std::string heistSkin() const { return "cellar"; }
    bool isSkinAvailable() const { return true; }
    bool hasSavedRun() const { return false; }
    bool areHeistAssetsLoaded() const { return assetsLoaded; }
    void enqueueAssets() {}
    bool showSeasonCoverOnMap() const { return false; }
    bool lastSeasonCoverViewed() const { return coverViewed; }
    int currentEventIndex() const { return 0; }
    Rewards getCurrentEventFeaturedComponentRewards() const { return {}; }
    const Rewards& currentBounty() const { return bounty; }

    bool hasShownSpecialMomentPopup = false;  // in this run

    // For a test.
    bool shouldShowWinPopup = false, isSpecialMomentRunning = false;
    Rewards bounty;
    int floor = 0;
    bool active = false, assetsLoaded = true, coverViewed = true;
    double secondsToFreeRun = 0;
};

}  // namespace game
