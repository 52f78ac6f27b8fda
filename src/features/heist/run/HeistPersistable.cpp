#include "features/heist/run/HeistPersistable.h"

#include "features/heist/HeistManager.h"
#include "features/heist/HeistRecord.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateRecovery.h"

namespace game {

using State = HeistStateManager::State;

namespace {

// The run is saved on the device, and also in the player's state, so that a new device can continue it.
constexpr std::string_view RUN = "run";

// Keeps the run that is open on this device, or else the one in the backend's copy.
rt::Value merge(const StateRecovery::Copies& copies) {
    rt::Value merged = copies.own[RUN].isNothing() && copies.offered.isObject() ? copies.offered : copies.own;
    return merged.set("amount", StateRecovery::earned(copies["amount"]))
        .set("freeEquipmentTime", StateRecovery::further(copies["freeEquipmentTime"]))
        .set("hints", StateRecovery::further(copies["hints"]));
}

const StateRecovery::Rule HEIST{"features.Heist", merge};
const SavedMembers MEMBERS{"features.Heist",
                           {{"*", Take::ByRule},
                            {"freeEquipmentTime", Take::ByRule, When::Due},
                            {"heistLastSavedTime", Take::ByRule, When::Noted},
                            {"hints", Take::ByRule, When::Noted},
                            {"run.lastTimeSaved", Take::ByRule, When::Noted},
                            {"startTime", Take::ByRule, When::Noted}}};
const DeviceMoments HERE{"com.fernlight.match.features.heist.HeistPersistable",
                         {{"lastTimeSaved", When::Noted}}};

}  // namespace

void HeistPersistable::recoverFeatureState() {
    _handle = Singleton::gs().persistence().registerObject(*this);
    takeFromPlayer();
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { takeFromPlayer(); });
}

void HeistPersistable::takeFromPlayer() {
    const rt::Value run = heistRecord().get({RUN});
    if (run.isObject() && stateId().empty() && !_shouldShowWinPopup) recover({}, 0, run);
    saveFeatureState();
}

void HeistPersistable::saveFeatureState() {
    if (_handle.key().empty()) return;  // the saved run was not loaded yet
    const Record record = write();
    const bool isOver = record.stateId.empty() && !record.shouldShowWinPopup;
    heistRecord().set({RUN}, isOver ? rt::Value() : rt::writeRecord(record));
    Singleton::gs().persistence().persist(*this);
    Singleton::gs().saveSoon();
}

void HeistPersistable::setShouldShowWinPopup(bool owed) {
    _shouldShowWinPopup = owed;
    saveFeatureState();
}

// In the state Win, the bounty already holds the floor's reward. So the run is saved as if it had reached the
// next floor. On the last floor it is saved as Win.
HeistPersistable::Record HeistPersistable::write() const {
    Record record{.doorPicked = _run.doorPicked(),
                  .currentBounty = _heist.currentBounty(),
                  .shouldShowWinPopup = _shouldShowWinPopup,
                  .lastTimeSaved = lastTimeSaved};
    State state = _run.currentState();
    if (state == State::None) return record;
    record.currentFloor = _heist.getCurrentFloorLevel();
    if (state == State::Win && !_heist.isOnLastFloor()) {
        state = _heist.isNextVaultGoldenVault() ? State::GoldenVault : State::PickADoor;
        record.doorPicked = -1;
        ++record.currentFloor;
    }
    record.stateId = HeistStateManager::stateId(state);
    return record;
}

void HeistPersistable::recover(std::string_view, int, const rt::Value& blob) {
    const auto record = rt::readRecord<Record>(blob);
    _shouldShowWinPopup = record.shouldShowWinPopup;
    lastTimeSaved = record.lastTimeSaved;
    _heist.clearBounty();
    _heist.setBountyData(record.currentBounty);
    _heist.setCurrentFloorLevel(record.currentFloor);
    _run.recover(record);
}

const rt::FieldList& HeistPersistable::Record::fields() {
    static const rt::FieldList list{{"stateId", &Record::stateId},
                                    {"currentFloor", &Record::currentFloor},
                                    {"doorPicked", &Record::doorPicked},
                                    {"currentBounty", &Record::currentBounty},
                                    {"shouldShowWinPopup", &Record::shouldShowWinPopup},
                                    {"lastTimeSaved", &Record::lastTimeSaved}};
    return list;
}

}  // namespace game
