#include "features/heist/play/HeistDoorPickerElement.h"

#include "features/heist/HeistManager.h"
#include "features/heist/play/HeistArmatureTypes.h"
#include "services/sound/SoundIds.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

namespace {

namespace animations = SkeletonAnimationName;

constexpr double ALARM_SECONDS = 1, OFFER_SECONDS = 0.25;

}  // namespace

HeistDoorPickerElement::HeistDoorPickerElement(const HeistManager& heist)
    : UIBuilderUIElement(NAME, heist.layoutOf("doorPicker", "heist_door_picker"), Scaling::ToParent),
      _heist(heist) {}

void HeistDoorPickerElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("vaultDoor", _vaultDoor);
    b.need("redLight", _redLight);
    for (int i = 0; i < DOORS; ++i) b.need("doorContainer" + std::to_string(i), _doorContainers[i]);
    b.need("vossbergArmatureHolder", _vossbergArmatureHolder);
    b.need("keepPlayingContainer", _keepPlayingContainer);
    b.need("keepPlayingBackground", _keepPlayingBackground);
    b.need("keepPlayingButton", _keepPlayingButton);
    b.need("keepPlayingLeaveButton", _keepPlayingLeaveButton);
    b.need("keepPlayingAmount", _keepPlayingAmount);
}

void HeistDoorPickerElement::build() {
    UIBuilderUIElement::build();
    for (int i = 0; i < DOORS; ++i) {
        _doorList[i] = &_doorContainers[i]->add<HeistDoor>(_heist, i);
        _doorList[i]->alignPivot();
    }
    _plainVault = &addArmature(*_vaultDoor, HeistArmatureTypes::VAULT_DOOR);
    _goldenVault = &addArmature(*_vaultDoor, HeistArmatureTypes::VAULT_DOOR_GOLD);
    for (rt::Armature* vault : {_plainVault, _goldenVault})
        vault->gotoAndStop(animations::ANIMATION_HEIST_DOOR_KNOB_ROLL);
    _vossberg = &addArmature(*_vossbergArmatureHolder, HeistArmatureTypes::KEEP_PLAYING);
    on(*_vossberg, rt::ANIMATION_FRAME_EVENT, [](const rt::Name& sound) { playSound(sound); });
    _keepPlayingContainer->setVisible(false);
    changeToCorrectSkin(_heist.isGoldenVault());

    rt::Container& layers = *_keepPlayingContainer->parent();
    _particles = &layers.addChildAt(rt::make<ParticleField>(), layers.indexOf(*_keepPlayingContainer));
    _particles->run(ParticleField::POPUP);
}

rt::Armature& HeistDoorPickerElement::addArmature(rt::Container& holder, std::string_view role) const {
    return holder.addChild(makeHeistArmature(_heist, role));
}

void HeistDoorPickerElement::burst(const rt::DisplayObject& at, std::initializer_list<rt::Name> particles) {
    Singleton::particleEffects().executePresetEffects(*_particles, at.localTo(*_particles, at.pivot()),
                                                      particles);
}

// ---- the large door ----

void HeistDoorPickerElement::changeToCorrectSkin(bool golden) {
    _isGolden = golden;
    _vault = golden ? _goldenVault : _plainVault;
    _plainVault->setVisible(!golden);
    _goldenVault->setVisible(golden);
}

void HeistDoorPickerElement::startVault(rt::Name animation, rt::Action then) {
    _vaultMoves = true;
    _vaultDoor->setVisible(true);
    send(VAULT_DOOR_ANIMATION_START);
    playVault(animation, std::move(then));
}

void HeistDoorPickerElement::playVault(rt::Name animation, rt::Action then) {
    _vaultMotion.end();
    _vault->setTimeScale(1 / _heist.animationSpeedUp());
    _vault->gotoAndPlay(animation);
    _vaultMotion.once(*_vault, rt::COMPLETE, std::move(then));
}

void HeistDoorPickerElement::endVault(bool isOpen) {
    _vaultMoves = false;
    _vaultDoor->setVisible(!isOpen);
    _vaultDoor->setTouchable(!isOpen);
    send(isOpen ? VAULT_DOOR_OPEN : VAULT_DOOR_CLOSE);
}

void HeistDoorPickerElement::openVaultDoor() {
    if (_vaultMoves) return;
    startVault(animations::ANIMATION_HEIST_DOOR_KNOB_ROLL, [this] {
        playSound(SoundIds::SOUND_HEIST_VAULT_OPENING);
        _isGolden ? burst(*_vaultDoor, {"heist_gold_light", "heist_gold_burst"})
                  : burst(*_vaultDoor, {"heist_vault_dust"});
        playVault(animations::ANIMATION_HEIST_DOOR_OPEN, [this] { endVault(true); });
    });
}

void HeistDoorPickerElement::closeVaultDoor() {
    if (_vaultMoves) return;
    startVault(animations::ANIMATION_HEIST_DOOR_CLOSED, [this] {
        if (!_heist.autoPlay)
            playSound(_isGolden ? SoundIds::SOUND_HEIST_GOLDEN_VAULT : SoundIds::SOUND_HEIST_VAULT_TURNING);
        burst(*_vaultDoor, {_isGolden ? rt::Name("heist_gold_burst") : rt::Name("heist_vault_dust")});
        playVault(animations::ANIMATION_HEIST_DOOR_KNOB_ROLL, [this] { endVault(false); });
    });
}

// ---- the four doors ----

void HeistDoorPickerElement::setPickedDoor(int id) {
    _doorPicked = _doorList[id];
    for (HeistDoor* door : _doorList) door->isPicked = door == _doorPicked;
}

void HeistDoorPickerElement::clearDoors() {
    _doorPicked = nullptr;
    for (HeistDoor* door : _doorList) door->clearDoorAnimation();
}

void HeistDoorPickerElement::redLightOverSelectedDoor(int id) {
    clearDoors();
    setPickedDoor(id);
    _doorPicked->turnOnRedLight();
}

// ---- the alarm, and Vossberg ----

void HeistDoorPickerElement::turnOnRedLight() {
    _alarm.end();
    _redLight->setAlpha(0);
    _alarm.tween(*_redLight, ALARM_SECONDS).alpha(1).ease(rt::ease::Linear).endless().yoyo();
}

void HeistDoorPickerElement::turnOffRedLight() {
    _alarm.end();
    _redLight->setAlpha(0);
}

void HeistDoorPickerElement::showOffer(std::optional<int> price) {
    vossbergAnimationIdle();
    _keepPlayingAmount->setText(price ? std::to_string(*price) : "");
    _keepPlayingButton->setEnabled(price.has_value());
    _keepPlayingLeaveButton->setEnabled(true);
    _keepPlayingContainer->setVisible(true);
    _keepPlayingContainer->setTouchable(true);
    _keepPlayingContainer->setAlpha(0.5f);
    _keepPlayingContainer->setScale(0);
    tween(*_keepPlayingContainer, OFFER_SECONDS).alpha(1).scale(1);
}

void HeistDoorPickerElement::hideOffer() {
    _keepPlayingContainer->setTouchable(false);
    tween(*_keepPlayingContainer, OFFER_SECONDS).alpha(0).scale(0.6f).then([this] {
        _keepPlayingContainer->setVisible(false);
    });
}

void HeistDoorPickerElement::vossbergAnimationIdle() {
    _vossberg->gotoAndPlay(animations::ANIMATION_HEIST_VOSSBERG_POPUP_IDLE);
}

void HeistDoorPickerElement::vossbergAnimationHit() {
    _vossberg->gotoAndPlay(animations::ANIMATION_HEIST_VOSSBERG_POPUP_HIT);
    once(*_vossberg, rt::COMPLETE, [this] { send(VOSSBERG_HIT_COMPLETE); });
}

}  // namespace game
