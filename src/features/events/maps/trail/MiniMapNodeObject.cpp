#include "features/events/maps/trail/MiniMapNodeObject.h"

#include "features/events/EventManager.h"
#include "features/events/maps/EventMapPopup.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/maps/MinimapEventPopups.h"
#include "features/events/popups/KeyPopups.h"
#include "features/rewards/RewardElement.h"
#include "features/social/avatars/AvatarsManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/Stage.h"
#include "services/assets/AssetManager.h"
#include "services/bus/EventNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

struct Icon {
    std::string_view mode, armature, postfix;  // an empty armature matches any
};
constexpr Icon ICONS[] = {{"boss_battle", "bossOstrich", "ostrich"},
                          {"boss_battle", "bossVossberg", "vossberg"},
                          {"boss_battle", "bossReaper", "death"},
                          {"boss_battle", "", "tebbin"},
                          {"clear_tiles", "", "clear"},
                          {"krzd", "", "krzd"},
                          {"collect_target", "quillon", "quillon"},
                          {"collect_target", "", "target"},
                          {"dig", "", "dig"},
                          {"path", "", "path"}};

void announceAnimation(bool runs) {
    bus().send(NotificationType::EVENT_ANIMATION_IN_PROCESS, runs);
}

}  // namespace

MiniMapNodeObject::MiniMapNodeObject(const EventDef& event, Look look, int index)
    : UIBuilderUIElement(NAME, "event_node", Scaling::ToParent), _event(event), _index(index),
      _goalIndex(index + event.minimap->rerunOffset(event.progress())), _look(look) {}

std::string MiniMapNodeObject::iconOf(const LevelDef* level, Look look) {
    const auto icon = std::ranges::find_if(ICONS, [level](const Icon& it) {
        return level && it.mode == level->mode &&
               (it.armature.empty() || it.armature == level->firstArmature());
    });
    return std::string("node_")
        .append(icon == std::end(ICONS) ? "order" : icon->postfix)
        .append(look == Look::Locked ? "_locked" : "");
}

const EventGoalDef& MiniMapNodeObject::goal() const {
    return _event.getGoals()[std::size_t(_goalIndex)];
}

void MiniMapNodeObject::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("containerButton", _containerButton);
    b.need("rewardContainerButton", _rewardContainerButton);
    b.need("rewardIcon", _rewardIcon);
    b.need("rewardAmount", _rewardAmount);
    b.need("rewardPos", _rewardPos);
    b.need("nodeUnlocked", _nodeUnlocked);
    b.need("nodeLocked", _nodeLocked);
    b.need("nodeCompleted", _nodeCompleted);
    b.need("nodeImage", _nodeImage);
    b.need("nodeBanner", _nodeBanner);
    b.need("nodeNumber", _nodeNumber);
    b.need("playerPin", _playerPin);
    b.need("nodeOverLayer", _nodeOverLayer);
    b.need("effectsPivot", _effectsPivot);
    b.need("scoreCounter", _scoreCounter);
    for (int number = 1; rt::Container * &place : _keyHolePos)
        b.need(std::string("keyHolePos").append(std::to_string(number++)), place);
}

void MiniMapNodeObject::build() {
    UIBuilderUIElement::build();
    setName(std::string("node").append(std::to_string(_index)));
    _sprite->setScale(1.1f);
    auto& particles = _sprite->add<ParticleField>();
    particles.run(ParticleField::POPUP);
    _effects = rt::make<MiniMapNodeEffects>(*_sprite, particles, *_event.minimap);

    show(_look);
    showPlayer();
    _scoreCounter->setVisible(false);
    _nodeNumber->setText(std::to_string(_index + 1));
    if (!_event.minimap->nodeCovering.empty()) {
        _covering = &_nodeOverLayer->add<rt::Image>(texture(_event.minimap->nodeCovering));
        _covering->setName("covering");
        _covering->alignPivot();
    }
    showReward();
    tap(_containerButton, [this] { onPlay(); });
}

// The pin above the current node shows the player's avatar.
void MiniMapNodeObject::showPlayer() {
    const std::string pin = "trail_pin_" + Singleton::avatarsManager().selectedId();
    if (Singleton::assetManager().hasTexture(pin))
        _playerPin->setTexture(texture(pin), rt::Image::Fit::KeepSize);
}

void MiniMapNodeObject::show(Look look) {
    _look = look;
    _nodeLocked->setVisible(look == Look::Locked);
    _nodeUnlocked->setVisible(look == Look::Playable);
    _nodeCompleted->setVisible(look == Look::Completed);
    _containerButton->setTouchable(look == Look::Playable);
    _nodeImage->setVisible(look != Look::Completed);
    _nodeImage->setTexture(texture(iconOf(BootstrapConfig::getLevelDictionary().find(goal().level), look)),
                           rt::Image::Fit::KeepSize);
}

void MiniMapNodeObject::showReward() {
    const Rewards& rewards = goal().rewards;
    const bool isOwed = !rewards.empty() && !_event.progress().hasClaimed(goal().id);
    _rewardContainerButton->setVisible(isOwed);
    _rewardContainerButton->setTouchable(isOwed && rewards.size() > 1);
    if (rewards.size() > 1) {
        _rewardIcon->setTexture(texture("reward_chest_2"), rt::Image::Fit::KeepSize);
        _rewardIcon->alignPivot();
        _rewardIcon->setPosition(_rewardPos->position());
        if (isOwed)
            tap(_rewardContainerButton,
                [this] { rt::make<EventRewardInfoPopup>(_event, _goalIndex)->pushToQueue(); });
    } else if (isOwed) {
        const RewardDef& reward = rewards.front();
        RewardElement::showIcon(*_rewardIcon, reward.asset);
        _rewardAmount->setText(amountText(reward));
    }
}

void MiniMapNodeObject::onPlay() {
    if (!lacksAHeartFor(_event, guarded([this] { onPlay(); })))
        Singleton::eventManager().mapFlowOf(_event).playLevel(_goalIndex);
}

void MiniMapNodeObject::alreadyComplete() {
    show(Look::Completed);
    _rewardContainerButton->setVisible(false);
    if (_covering) _covering->setVisible(false);
    _effects->addNodeCheck(_effectsPivot->position());
}

void MiniMapNodeObject::toggleLocked() {
    show(Look::Locked);
    _rewardContainerButton->setVisible(false);
}

void MiniMapNodeObject::returnCovering() {
    toggleLocked();
    if (_index == 0) show(Look::Playable);
    if (_covering) {
        _covering->setVisible(true);
        _covering->setAlpha(0);
    }
    _effects->applyCoveringAgain(_covering);
}

void MiniMapNodeObject::turnRound() {
    for (rt::DisplayObject* side :
         std::initializer_list<rt::DisplayObject*>{_rewardContainerButton, _scoreCounter})
        side->setX(2 * _containerButton->x() - side->x());
}

// ---- mud ----

void MiniMapCleanableNode::toggleComplete() {
    announceAnimation(true);
    show(Look::Completed);
    _rewardContainerButton->setVisible(false);
    _effects->cleanNode(_effectsPivot->position(), *_covering, _event.minimap->nodeCleanItem);
}

// ---- grass ----

void MiniMapCounterNode::build() {
    MiniMapNodeObject::build();
    const Rewards& rewards = goal().rewards;
    _scoreCounter->setVisible(true);
    _rewardAmount->setVisible(false);
    if (auto* score = _scoreCounter->find<rt::TextField>("scoreText"); score && !rewards.empty())
        score->setText(rt::numberToText(rewards.front().amount));

    const auto isAPrize = [](const RewardDef& it) { return it.type != Rewarder::REWARD_TEAM_VS_TEAM_POINTS; };
    _rewardContainerButton->setVisible(
        std::ranges::any_of(rewards, isAPrize) &&
        std::ranges::count(_event.progress().noRepetableClaimedGoals, goal().id) == 0);
    if (!_rewardContainerButton->visible())  // the points move to the empty side
        _scoreCounter->setX(2 * _containerButton->x() - _scoreCounter->x());
    _rewardContainerButton->setTouchable(BootstrapConfig::getFeaturesConfig()->touchableRewardBubbles);
    if (_covering) _covering->setVisible(isLocked());
}

void MiniMapCounterNode::alreadyComplete() {
    MiniMapNodeObject::alreadyComplete();
    _scoreCounter->setVisible(false);
}

void MiniMapCounterNode::toggleComplete() {
    show(Look::Completed);
    _scoreCounter->setVisible(false);
    after(0.5, [this] { _effects->addNodeCheck(_effectsPivot->position()); });
}

void MiniMapCounterNode::cutGrass() {
    if (_covering) _effects->cutGrass(_effectsPivot->position(), *_covering, *_nodeOverLayer);
}

// ---- gates ----

void MiniMapUnlockableNode::build() {
    MiniMapNodeObject::build();
    _nodeBanner->setVisible(false);
    _nodeNumber->setVisible(false);
    _keysAmount = goal().currencyAmount;
    if (_keysAmount == 1) _holes = {_keyHolePos[0]};
    if (_keysAmount == 2) _holes = {_keyHolePos[3], _keyHolePos[4]};
    if (_keysAmount == 3) _holes = {_keyHolePos[0], _keyHolePos[1], _keyHolePos[2]};
    for (rt::Container* hole : _holes)
        hole->add<rt::Image>(texture(_event.minimap->unlockHoleImage)).alignPivot();
    _effects->nodeWiggle(*_nodeUnlocked);
    on(bus(), NotificationType::ACTIVATE, [this] {
        if (_lock == Lock::Turning) openLock();
    });
}

void MiniMapUnlockableNode::alreadyComplete() {
    MiniMapNodeObject::alreadyComplete();
    for (rt::Container* hole : _holes) hole->setVisible(false);
}

void MiniMapUnlockableNode::onPlay() {
    if (lacksAHeartFor(_event, guarded([this] { onPlay(); }))) return;
    if (_lock == Lock::Open) return finish();
    if (_lock != Lock::Shut) return;
    const int held = Singleton::user().getKeyTotalAmount(_event.id);
    if (held < _keysAmount) return rt::make<BuyKeysPopup>(_event, _keys.counter)->displayPopUp();

    announceAnimation(true);
    _lock = Lock::Turning;
    if (_keys.counter) _keys.counter->setText(std::to_string(held - _keysAmount));
    if (_holes.empty() || !_keys.position) return openLock();
    for (std::size_t i = 0; i < _holes.size(); ++i)
        _turning.after(0.3 * double(i), [this, i] { flyKey(*_holes[i]); });
}

void MiniMapUnlockableNode::flyKey(rt::Container& hole) {
    constexpr double FLIGHT = 2;
    constexpr float TILT = -0.9424777960769379f;
    rt::Stage& stage = rt::runtime().stage();
    const rt::Rect target = hole.boundsIn(stage);
    auto& key = stage.add<rt::Image>(texture(_event.minimap->nodeKeyImage));
    key.setName("flyingKey");
    key.setTouchable(false);
    key.alignPivot();
    key.setScale(target.width / key.width());
    key.setPosition(stage.globalToLocal(_keys.position->localToGlobal()));
    _flyingKeys.emplace_back(key);
    _turning.tween(key, FLIGHT).y(target.center().y).rotation(TILT).ease(rt::ease::BackOut);
    _turning.tween(key, FLIGHT).x(target.center().x).ease(rt::ease::BackIn);
    _turning.after(FLIGHT, [this, arrived = rt::Weak(key), place = &hole] {
        arrived.with([](rt::Image& it) { it.dispose(); });
        turnKey(*place);
    });
}

void MiniMapUnlockableNode::turnKey(rt::Container& hole) {
    hole.removeChildren();
    auto& clip =
        hole.add<rt::FrameClip>(Singleton::assetManager().getTextures(_event.minimap->unlockAnimation), 12);
    clip.alignPivot();
    clip.setLoop(false);
    clip.play();
    playSound("hm_sfx_map_level_unlocked");
    _turning.after(clip.seconds(), [this, place = &hole] {
        place->removeChildren();
        _effects->wiggleAnim.cancel();
        if (--_keysAmount == 0) openLock();
    });
}

void MiniMapUnlockableNode::removeKeys() {
    for (const auto& key : std::exchange(_flyingKeys, {}))
        key.with([](rt::DisplayObject& it) { it.dispose(); });
}

void MiniMapUnlockableNode::openLock() {
    constexpr double FADE = 0.3;
    _lock = Lock::Opening;
    _turning.end();
    removeKeys();
    for (rt::Container* hole : _holes) hole->setVisible(false);
    if (_covering) tween(*_covering, FADE).alpha(0);
    after(FADE, [this] { finish(); });
}

// The level only starts if the map's flow still runs: while the keys were flying, the player may have closed
// the map with the back key.
void MiniMapUnlockableNode::finish() {
    _lock = Lock::Open;
    announceAnimation(false);
    EventManager& events = Singleton::eventManager();
    if (const EventDef* walked = events.flowEvent(); walked && walked->id == _event.id)
        events.mapFlowOf(_event).playLevel();
}

}  // namespace game
