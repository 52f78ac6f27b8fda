#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/clock/TimeSource.h"
#include "services/gs/state/Persistence.h"

namespace game {

class HeistManager;
class HeistStateManager;

// Saves the open run, so that it continues after a restart. The getters return its current state.
class HeistPersistable : public rt::Object, private Persistable {
public:
    HeistPersistable(HeistManager& manager, HeistStateManager& run) : _heist(manager), _run(run) {}

    void recoverFeatureState();  // loads the saved run; must come before any save
    void saveFeatureState();

    std::string stateId() const { return write().stateId; }  // empty: no run is open
    int doorPicked() const { return write().doorPicked; }

    bool shouldShowWinPopup() const { return _shouldShowWinPopup; }  // a won bounty is not paid yet
    void setShouldShowWinPopup(bool owed);

    // HeistManager sets this to the current time every second, so a save contains the time when it was made.
    rt::Milliseconds lastTimeSaved = 0;

    struct Record {
        std::string stateId;
        int currentFloor = 0;
        int doorPicked = -1;
        Rewards currentBounty;
        bool shouldShowWinPopup = false;
        rt::Milliseconds lastTimeSaved = 0;
        static const rt::FieldList& fields();
    };

private:
    void takeFromPlayer();
    Record write() const;
    std::string_view defaultKey() const override {
        return "com.fernlight.match.features.heist.HeistPersistable";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return rt::writeRecord(write()); }

    HeistManager& _heist;
    HeistStateManager& _run;
    bool _shouldShowWinPopup = false;
    PersistenceHandle _handle;
};

}  // namespace game
