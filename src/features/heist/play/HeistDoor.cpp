#include "features/heist/play/HeistDoor.h"

#include "features/heist/HeistManager.h"
#include "features/heist/play/HeistArmatureTypes.h"
#include "features/heist/popups/HeistBounty.h"
#include "services/sound/SoundIds.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

#include <numbers>

namespace game {

namespace {

namespace animations = SkeletonAnimationName;

constexpr double REVEAL_SECONDS = 0.25, GLOW_TURN_SECONDS = 4;
constexpr float PICKED_REWARD_SCALE = 1.5f, PICKED_TRAP_SCALE = 1.15f;

// The skeleton may contain a different pair of door leaves for each door. Shows only the pair of this door.
void showLeavesOf(rt::Armature& door, int doorId) {
    const auto leaf = [&door](const char* side, int variant) {
        return door.getBone(rt::Name::of(side + std::to_string(variant)));
    };
    int variants = 0;
    while (leaf("leaf_left_", variants)) ++variants;
    for (int variant = 0; variant < variants; ++variant)
        for (const char* side : {"leaf_left_", "leaf_right_"})
            if (rt::Bone* bone = leaf(side, variant)) bone->setVisible(variant == doorId % variants);
}

}  // namespace

HeistDoor::HeistDoor(const HeistManager& heist, int doorId)
    : UIBuilderUIElement(NAME, heist.layoutOf("heistDoor", "heist_door_element"), Scaling::ToParent),
      _heist(heist), _doorId(doorId) {}

void HeistDoor::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("doorButton", _doorButton);
    b.need("lightBackground", _lightBackground);
    b.need("greenLight", _greenLight);
    b.need("redLight", _redLight);
    b.need("rewardPlaceHolder", _rewardPlaceHolder);
}

void HeistDoor::build() {
    UIBuilderUIElement::build();
    _plainDoor = &addArmature(HeistArmatureTypes::IN_DOOR_VAULT);
    _goldenDoor = &addArmature(HeistArmatureTypes::IN_DOOR_VAULT_GOLD);
    _planks = &addArmature(HeistArmatureTypes::WOOD_ANIMATION);
    showLeavesOf(*_plainDoor, _doorId);
    _planks->setVisible(false);
    changeToCorrectSkin(_heist.isGoldenVault());
    turnOffLights();
    animationDoorCloseIdle();
}

rt::Armature& HeistDoor::addArmature(std::string_view role) {
    return _doorButton->addChild(makeHeistArmature(_heist, role));
}

// ---- opening and closing ----

void HeistDoor::changeToCorrectSkin(bool golden) {
    _door = golden ? _goldenDoor : _plainDoor;
    _plainDoor->setVisible(!golden);
    _goldenDoor->setVisible(golden);
    _lightBackground->setTexture(texture(golden ? "heist_light_gold_background" : "heist_light_background"));
}

void HeistDoor::play(rt::Name animation, rt::Action then) {
    _motion.end();
    _door->setTimeScale(1 / _heist.animationSpeedUp());
    _door->gotoAndPlay(animation);
    if (then) _motion.once(*_door, rt::COMPLETE, std::move(then));
}

void HeistDoor::animationDoorGreenOpen() {
    open(animations::ANIMATION_HEIST_DOOR_GREEN_OPENING, animations::ANIMATION_HEIST_DOOR_GREEN_IDLE);
}

void HeistDoor::animationDoorRedOpen() {
    open(animations::ANIMATION_HEIST_DOOR_RED_OPENING, animations::ANIMATION_HEIST_DOOR_RED_IDLE);
}

void HeistDoor::open(rt::Name opening, rt::Name idle) {
    play(opening, [this, idle] { stayOpen(idle); });
}

void HeistDoor::stayOpen(rt::Name idle) {
    play(idle, nullptr);
    _state = State::Open;
    if (!_heist.autoPlay) playSound(SoundIds::SOUND_HEIST_DOOR_OPENING);
    showReward();
    send(DOOR_OPEN);
}

void HeistDoor::animationDoorCloseIdle() {
    play(animations::ANIMATION_HEIST_INNER_DOOR_CLOSED, nullptr);
    _state = State::Closed;
    send(DOOR_CLOSE);
}

void HeistDoor::setDoorInOpenState() {
    addReward(std::nullopt);
    stayOpen(animations::ANIMATION_HEIST_DOOR_RED_IDLE);
}

void HeistDoor::clearDoorAnimation() {
    _planks->setVisible(false);
    isPicked = false;
    removeReward();
    turnOffLights();
    animationDoorCloseIdle();
}

void HeistDoor::barricadeDoorAnimation() {
    hideReward();
    play(animations::ANIMATION_HEIST_DOOR_RED_CLOSING, [this] {
        removeReward();
        animationDoorCloseIdle();
        _planks->setVisible(true);
        _planks->gotoAndPlay(animations::ANIMATION_HEIST_WOOD_PLANK_POOF);
        if (!_heist.autoPlay) playSound(SoundIds::SOUND_HEIST_DOOR_SEALED);
        _state = State::Barricaded;
        send(DOOR_BARRICADE);
    });
}

void HeistDoor::turnOffLights() {
    _greenLight->setVisible(false);
    _redLight->setVisible(false);
}

void HeistDoor::turnOnGreenLight() {
    _greenLight->setVisible(true);
    _redLight->setVisible(false);
}

void HeistDoor::turnOnRedLight() {
    _greenLight->setVisible(false);
    _redLight->setVisible(true);
}

// ---- what is behind the door ----

void HeistDoor::addReward(const std::optional<RewardDef>& reward) {
    removeReward();
    if (reward) {
        const auto element = makeReward(*reward);
        _reward = element.get();
        _rewardName = reward->name;
        placeBehind(element);
        turnOnGreenLight();
    } else {
        _rewardName = VOSSBERG_REWARD;
        placeBehind(makeTrap());
        turnOnRedLight();
    }
}

void HeistDoor::placeBehind(rt::Ref<rt::DisplayObject> display) {
    _rewardElement = display;
    display->setPosition(_rewardPlaceHolder->bounds().center());
    display->setTouchable(false);
    _doorButton->addChildAt(std::move(display), _doorButton->indexOf(*_rewardPlaceHolder));
}

rt::Ref<RewardElement> HeistDoor::makeReward(const RewardDef& reward) {
    RewardElement::Options options = HeistBounty::optionsFor(reward, "heist_reward_door_element");
    if (reward.name == "coins" || reward.name == "plus_extra_moves") options.fixedScale = 0.85f;
    auto element = rt::make<RewardElement>(reward, std::move(options));
    element->alignPivot();
    element->scaleToWidth(_rewardPlaceHolder->width());
    if (element->glow) {
        element->glow->setVisible(false);
        _behind.tween(*element->glow, GLOW_TURN_SECONDS)
            .by(rt::Property::Rotation, 2 * std::numbers::pi_v<float>)
            .ease(rt::ease::Linear)
            .endless();
    }
    return element;
}

// Vossberg's animation starts at once, even while the door is still opening.
rt::Ref<rt::Armature> HeistDoor::makeTrap() {
    auto trap = makeHeistArmature(_heist, HeistArmatureTypes::IN_DOOR_VAULT_LOSE);
    trap->gotoAndPlay(animations::ANIMATION_HEIST_IN_DOOR_VOSSBERG_TRIGGER);
    _behind.once(*trap, rt::COMPLETE, [this, trap = trap.get()] {
        trap->gotoAndPlay(animations::ANIMATION_HEIST_IN_DOOR_VOSSBERG_STATIC);
        send(VOSSBERG_SHOWED);
    });
    return trap;
}

void HeistDoor::removeReward() {
    _behind.end();
    _reward = nullptr;
    _rewardName.clear();
    std::exchange(_rewardElement, nullptr).with([](rt::DisplayObject& display) { display.dispose(); });
}

double HeistDoor::quickly() const {
    return REVEAL_SECONDS * _heist.animationSpeedUp();
}

void HeistDoor::showReward() {
    rt::DisplayObject* display = _rewardElement.get();
    if (!display) return;
    float growth = 1;
    if (isPicked) growth = _reward ? PICKED_REWARD_SCALE : PICKED_TRAP_SCALE;
    if (_reward) {
        _reward->setAlpha(0.5f);
        if (_reward->glow) _reward->glow->setVisible(isPicked);
    }
    _doorButton->setChildIndex(*display, _doorButton->indexOf(*_planks));
    _behind.tween(*display, quickly()).alpha(1).scale(display->scale() * growth).ease(rt::ease::BackOut);
}

// Moves the reward behind the door leaves, which are about to close.
void HeistDoor::hideReward() {
    rt::DisplayObject* display = _rewardElement.get();
    if (!display) return;
    _doorButton->setChildIndex(*display, _doorButton->indexOf(*_rewardPlaceHolder));
    _behind.tween(*display, quickly()).scale(display->scale() / (isPicked ? PICKED_REWARD_SCALE : 1));
}

}  // namespace game
