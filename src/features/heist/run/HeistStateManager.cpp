#include "features/heist/run/HeistStateManager.h"

#include "features/heist/HeistManager.h"
#include "features/heist/HeistRecord.h"
#include "features/heist/run/HeistKeepPlayingUtil.h"
#include "features/store/PurchaseFlowManager.h"
#include "runtime/Runtime.h"
#include "services/bus/HeistNotifications.h"
#include "services/gs/GS.h"
#include "services/player/User.h"

namespace game {

using namespace NotificationType;
using namespace UserData;
using State = HeistStateManager::State;

namespace {

constexpr struct {
    State state;
    rt::Message<> message;
} STATES[] = {{State::PickADoor, HEIST_SET_PICK_A_DOOR_STATE},
              {State::GoldenVault, HEIST_SET_GOLDEN_STATE_STATE},
              {State::PostKeepPlaying, HEIST_SET_POST_KEEP_PLAYING_STATE},
              {State::Win, HEIST_SET_WIN_STATE},
              {State::KeepPlaying, HEIST_SET_KEEP_PLAYING_STATE}};

}  // namespace

std::string_view HeistStateManager::stateId(State state) {
    for (const auto& each : STATES)
        if (each.state == state) return each.message.name;
    return {};
}

void HeistStateManager::build() {
    Object::build();
    _record = rt::make<HeistPersistable>(_heist, *this);
}

void HeistStateManager::enter(State state) {
    _state = state;
    _record->saveFeatureState();
    for (const auto& each : STATES)
        if (each.state == state) bus().send(each.message);
}

// ---- a floor ----

void HeistStateManager::begin() {
    _doorPicked = -1;
    enterFloor();
}

void HeistStateManager::enterFloor() {
    const bool golden = _heist.isGoldenVault();
    drawFloorRewards();
    if (golden) _heist.autoPlay = false;
    enter(golden ? State::GoldenVault : State::PickADoor);
    if (golden) bus().send(HEIST_UPDATE_AUTOPLAY_BUTTON);
    bus().send(HEIST_VOSSBERG_CHANCE_UPDATED, golden);
}

// Draws a reward for each door except the one with the trap. If the pool has too few rows, some are repeated.
void HeistStateManager::drawFloorRewards() {
    const bool golden = _heist.isGoldenVault();
    const int count = std::max(_heist.heistConfigVO()->maxDoors - (golden ? 0 : 1), 1);
    std::vector<int> drawn;
    _heist.floorRewards.clear();
    for (int i = 0; i < count; ++i) {
        auto reward = _heist.getDoorReward(golden, true, false, &drawn, true);
        if (!reward) reward = _heist.getDoorReward(golden, true, false, nullptr, true);
        _heist.floorRewards.push_back(reward.value_or(rewardNamed("coins", 10)));
    }
    _heist.loadOnDemandAssets();
}

bool HeistStateManager::awaitsPick() const {
    return _state == State::PickADoor || _state == State::GoldenVault || _state == State::PostKeepPlaying;
}

bool HeistStateManager::canPick(int door) const {
    return awaitsPick() && door >= 0 && door < DOORS && door != _doorPicked;
}

std::optional<RewardDef> HeistStateManager::pick(int door) {
    rt::require(canPick(door), "A door was picked that cannot be");
    if (_heist.floorRewards.empty()) drawFloorRewards();  // after a restart, as the rewards are not saved
    const int nailedUp = std::exchange(_doorPicked, door);
    const auto reward = _heist.getDoorReward(_state != State::PickADoor, _heist.isAvoidVossberg());
    bus().send(HEIST_BLOCK_BOUNCE);
    if (reward) {
        _heist.addRewardToBounty(*reward);
        decideOtherDoors(nailedUp);
    } else {
        _heist.autoPlay = false;
    }
    enter(reward ? State::Win : State::KeepPlaying);
    return reward;
}

void HeistStateManager::decideOtherDoors(int nailedUp) {
    _otherDoors.clear();
    for (int door = 0; door < DOORS; ++door)
        if (door != _doorPicked && door != nailedUp) _otherDoors.push_back({door, std::nullopt});
    rt::runtime().random().shuffle(_otherDoors);
    const Rewards& rewards = _heist.floorRewards;
    for (std::size_t i = 0; i < _otherDoors.size() && i + 1 < rewards.size(); ++i)
        _otherDoors[i].reward = rewards[i + 1];
}

// ---- after the trap ----

std::optional<AbstractStoreObject> HeistStateManager::offer() const {
    auto item = HeistKeepPlayingUtil::getStoreItem();
    return item && item->amount > 0 ? item : std::nullopt;
}

void HeistStateManager::keepPlaying(const AbstractStoreObject& shown, rt::Function<void(bool paid)> answer) {
    if (_state != State::KeepPlaying || _isPaying) return answer ? answer(false) : void();
    _isPaying = true;
    Singleton::gs().saveSoon();  // one save must hold both the payment and the new state
    auto settle = [this, price = shown.price(), answer = std::move(answer)](bool paid) mutable {
        _isPaying = false;
        if (paid) onPaid(price);
        if (answer) answer(paid);
    };
    Singleton::purchaseFlowManager().buy(shown, guarded(std::move(settle)));
}

void HeistStateManager::onPaid(int price) {
    const auto config = _heist.heistConfigVO();
    const bool payer = Singleton::user().isPayer();
    const int tiers = int((payer ? config->keepPlayingTiersPayer : config->keepPlayingTiers).size());
    StateMapper record = heistRecord();
    record.set(DM_KEEP_PLAYING_TIER, std::min(record.get(DM_KEEP_PLAYING_TIER).toInt() + 1, tiers - 1));
    record.increment(DM_KEEP_PLAYING_COUNT);
    record.increment(DM_SPEND, price);
    _heist.autoPlay = false;
    bus().send(HEIST_KEEP_PLAYING_BUTTON_PRESSED);
    enter(State::PostKeepPlaying);
    bus().send(HEIST_VOSSBERG_CHANCE_UPDATED, true);
}

// ---- continuing and leaving ----

bool HeistStateManager::goOn() {
    rt::require(_state == State::Win, "The heist goes on from a floor that is not won");
    if (_heist.isOnLastFloor()) {
        _heist.winPopupShouldBeShown(true);
        _heist.finishHeist(false);
        return false;
    }
    _heist.advanceFloor();
    begin();
    return true;
}

void HeistStateManager::giveUp() {
    if (_state == State::KeepPlaying) _heist.finishHeist(true);
}

void HeistStateManager::leaveWithLoot() {
    if (!awaitsPick()) return;
    _heist.winPopupShouldBeShown(true);
    _heist.finishHeist(false);
    _heist.setCurrentFloorLevel(_heist.getCurrentFloorLevel() - 1);
}

void HeistStateManager::end() {
    _doorPicked = -1;
    enter(State::None);
}

void HeistStateManager::recover(const HeistPersistable::Record& record) {
    if (record.shouldShowWinPopup) return;
    for (const auto& each : STATES)
        if (record.stateId == std::string_view(each.message.name)) _state = each.state;
    if (_state == State::PickADoor || _state == State::GoldenVault)  // golden floors may have changed
        _state = _heist.isGoldenVault() ? State::GoldenVault : State::PickADoor;
    if (_state == State::KeepPlaying || _state == State::PostKeepPlaying)
        _doorPicked = std::clamp(record.doorPicked, 0, DOORS - 1);
    if (_state == State::Win) _heist.settleWonRun();
}

}  // namespace game
