#include "features/heist/play/HeistStage.h"

#include "features/heist/HeistManager.h"
#include "features/heist/play/HeistDoorPickerElement.h"
#include "features/heist/popups/HeistEndPopup.h"
#include "runtime/Runtime.h"
#include "services/bus/HeistNotifications.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using namespace NotificationType;
using State = HeistStateManager::State;

namespace {

constexpr double REVEAL_DELAY = 1, FLIGHT_SECONDS = 1, FADE_SECONDS = 0.5;
constexpr float FLIGHT_RISE = 150, FLIGHT_SCALE = 0.25f;

}  // namespace

HeistStage::HeistStage(HeistManager& heist, const rt::DisplayObject& rewardPosition)
    : _heist(heist), _run(heist.heistStateManager()), _rewardPosition(rewardPosition) {}

void HeistStage::build() {
    Container::build();
    _wall = &add<HeistDoorPickerElement>(_heist);
    tap(&_wall->keepPlayingButton(), [this] { pay(); });
    tap(&_wall->keepPlayingLeaveButton(), [] { NamedPopups::display("HeistAreYouSureLosePopup"); });
}

// Like Object::after, but faster during autoplay.
void HeistStage::after(double seconds, rt::Action then) {
    _step.after(seconds * _heist.animationSpeedUp(), std::move(then));
}

void HeistStage::begin() {
    if (!_run.isOpen()) return;
    if (_run.currentState() == State::Win) return goOn();
    openFloor();
}

// ---- a floor ----

void HeistStage::openFloor() {
    _step.end();
    _wall->turnOffRedLight();
    const int trapDoor = _run.doorPicked();
    trapDoor < 0 ? _wall->clearDoors() : _wall->redLightOverSelectedDoor(trapDoor);
    if (trapDoor >= 0) _wall->setDoorInOpenState(trapDoor);
    _step.once(*_wall, HeistDoorPickerElement::VAULT_DOOR_OPEN, [this] {
        switch (_run.currentState()) {
        case State::KeepPlaying: _wall->turnOnRedLight(); return showOffer();
        case State::PostKeepPlaying: return nailUp();
        default: letPick();
        }
    });
    _wall->openVaultDoor();
}

void HeistStage::letPick() {
    _letsPick = true;
    for (HeistDoor* door : _wall->doorList()) {
        door->doorButton().extraData = "heistDoor";
        _taps.tap(&door->doorButton(), [this, id = door->doorId()] {
            if (!_heist.autoPlay) pick(id);
        });
    }
    if (_heist.autoPlay) chooseRandomDoor();
}

void HeistStage::chooseRandomDoor() {
    if (!_letsPick) return;
    std::vector<int> doors;
    for (int door = 0; door < HeistDoorPickerElement::DOORS; ++door)
        if (_run.canPick(door)) doors.push_back(door);
    if (!doors.empty()) pick(doors[rt::runtime().random().below(int(doors.size()))]);
}

void HeistStage::pick(int door) {
    if (!_run.canPick(door)) return;
    _letsPick = false;
    _taps.end();
    const std::optional<RewardDef> reward = _run.pick(door);
    _wall->setPickedDoor(door);
    _wall->doorPicked()->addReward(reward);
    if (!reward) return springTrap();

    _step.once(*_wall->doorPicked(), HeistDoor::DOOR_OPEN, [this] { celebrate(); });
    _wall->doorPicked()->animationDoorGreenOpen();
    SoundNotification::play(_heist.isGoldenVault() ? SoundIds::SOUND_HEIST_GOLDEN_VAULT_REWARD
                                                   : SoundIds::SOUND_HEIST_DOOR_REWARD_REVEALED);
    after(REVEAL_DELAY, [this] { revealOtherDoors(); });
}

void HeistStage::celebrate() {
    _wall->burst(_wall->doorPicked()->doorButton(), {"heist_reward_burst", "heist_reward_light"});
}

void HeistStage::revealOtherDoors() {
    const auto& others = _run.otherDoors();
    if (others.empty()) return flyReward();
    _step.once(*_wall->doorList()[others.front().door], HeistDoor::DOOR_OPEN, [this] { flyReward(); });
    for (const auto& [id, reward] : others) {
        HeistDoor& door = *_wall->doorList()[id];
        door.addReward(reward);
        reward ? door.animationDoorGreenOpen() : door.animationDoorRedOpen();
    }
}

void HeistStage::flyReward() {
    rt::DisplayObject* reward = _wall->doorPicked() ? _wall->doorPicked()->rewardElement() : nullptr;
    if (!reward) return closeFloor();
    adoptInPlace(*reward);
    if (!_heist.autoPlay) SoundNotification::play(SoundIds::SOUND_HEIST_REWARD_TRAVELING_PANEL);
    const rt::Point from = reward->position(), to = _rewardPosition.localTo(*this);
    _step.tween(*reward, FLIGHT_SECONDS * _heist.animationSpeedUp())
        .along(rt::Path::soft({from, {from.x, from.y - FLIGHT_RISE}, to}))
        .scale(reward->scale() * FLIGHT_SCALE)
        .ease(rt::ease::Linear)
        .then([this, reward = rt::Weak(*reward)] {
            reward.with([this](rt::DisplayObject& landed) { putIntoLoot(landed); });
            closeFloor();
        });
}

void HeistStage::putIntoLoot(rt::DisplayObject& reward) {
    _wall->burst(_rewardPosition, {"heist_loot_burst"});
    tween(reward, FADE_SECONDS * _heist.animationSpeedUp()).alpha(0).then([landed = rt::Weak(reward)] {
        landed.with([](rt::DisplayObject& gone) { gone.dispose(); });
    });
}

void HeistStage::closeFloor() {
    bus().send(HEIST_BOUNTY_UPDATED);
    if (_heist.isOnLastFloor()) return goOn();
    const bool golden = _heist.isNextVaultGoldenVault();
    _wall->changeToCorrectSkin(golden);
    _step.once(*_wall, HeistDoorPickerElement::VAULT_DOOR_CLOSE, [this, golden] {
        for (HeistDoor* door : _wall->doorList()) door->changeToCorrectSkin(golden);
        goOn();
    });
    _wall->closeVaultDoor();
}

void HeistStage::goOn() {
    if (!_run.goOn()) return showHeistEnd();
    send(NEXT_FLOOR);
    openFloor();
}

// ---- the trap ----

void HeistStage::springTrap() {
    HeistDoor& door = *_wall->doorPicked();
    _wall->turnOnRedLight();
    _step.once(door, HeistDoor::DOOR_OPEN,
               [this] { _wall->burst(_wall->doorPicked()->doorButton(), {"heist_trap_burst"}); });
    _step.once(door, HeistDoor::VOSSBERG_SHOWED, [this] { after(0.5, [this] { showOffer(); }); });
    door.animationDoorRedOpen();
    SoundNotification::play(SoundIds::SOUND_HEIST_VOSSBERG_APPEARS_QUICK);
}

void HeistStage::showOffer() {
    _offer = _run.offer();
    _wall->showOffer(_offer ? std::optional(_offer->price()) : std::nullopt);
    bus().send(HEIST_TOP_BAR, true);
    SoundNotification::play(SoundIds::SOUND_HEIST_KEEP_PLAYING_POPUP);
}

void HeistStage::pay() {
    _wall->keepPlayingButton().setEnabled(false);
    _run.keepPlaying(*_offer, guarded([this](bool paid) {
        if (!paid) return _wall->keepPlayingButton().setEnabled(true);
        bus().send(HEIST_TOP_BAR, false);
        _wall->keepPlayingLeaveButton().setEnabled(false);
        _step.once(*_wall, HeistDoorPickerElement::VOSSBERG_HIT_COMPLETE, [this] {
            _wall->turnOffRedLight();
            _wall->hideOffer();
            nailUp();
        });
        _wall->vossbergAnimationHit();
    }));
}

void HeistStage::nailUp() {
    HeistDoor& trap = *_wall->doorPicked();
    trap.turnOnRedLight();
    _step.once(trap, HeistDoor::DOOR_BARRICADE, [this] { letPick(); });
    trap.barricadeDoorAnimation();
}

}  // namespace game
