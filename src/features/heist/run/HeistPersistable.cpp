#include "features/heist/run/HeistPersistable.h"

#include "features/heist/HeistManager.h"
#include "services/gs/GS.h"

namespace game {

using State = HeistStateManager::State;

void HeistPersistable::recoverFeatureState() {
    _handle = Singleton::gs().persistence().registerObject(*this);
    saveFeatureState();
}

void HeistPersistable::saveFeatureState() {
    if (_handle.key().empty()) return;  // not before it has been read
    Singleton::gs().persistence().persist(*this);
    Singleton::gs().saveSoon();
}

void HeistPersistable::setShouldShowWinPopup(bool owed) {
    _shouldShowWinPopup = owed;
    saveFeatureState();
}

// A reward is in the bounty while its door still opens. The run that comes back has climbed already, or,
// after the last floor, is won.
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
