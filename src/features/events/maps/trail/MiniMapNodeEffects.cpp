#include "features/events/maps/trail/MiniMapNodeEffects.h"

#include "features/events/maps/EventMiniMapDef.h"
#include "features/events/popups/RewardScreenEffect.h"
#include "runtime/display/FrameClip.h"
#include "services/assets/AssetManager.h"
#include "services/bus/EventNotifications.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

constexpr rt::Name SUDS[] = {
    "dirtynode_sudslight_01",    "dirtynode_sudslight_02",    "dirtynode_dirt_01",  "dirtynode_suds_01",
    "dirtynode_lightbubbles_01", "dirtynode_lightbubbles_02", "dirtynode_water_02", "dirtynode_drop_01"};
constexpr rt::Name CLIPPINGS[] = {"node_reveal_chopR", "node_reveal_chopL", "node_reveal_grass"};

// The delay before a node's animation: longer while a prize covers the map.
double rewardWait() {
    const rt::DisplayObject* dimming = RewardScreenEffect::darken();
    return dimming && dimming->alpha() > 0 ? 5 : 0.5;
}

rt::Image& addPicture(rt::Container& parent, const std::string& name) {
    auto& picture = parent.add<rt::Image>(Singleton::assetManager().getTexture(name));
    picture.alignPivot();
    picture.setTouchable(false);
    return picture;
}

}  // namespace

MiniMapNodeEffects::MiniMapNodeEffects(rt::Container& mapSection, ParticleField& field,
                                       const EventMiniMapDef& map)
    : _mapSection(mapSection),
      _particleField(field), _grass{map.grassCovering01, map.grassCovering02, map.grassCovering03} {}

void MiniMapNodeEffects::cleanNode(rt::Point at, rt::Image& covering, const std::string& nodeCleanItem) {
    constexpr double STROKE = 0.3, SCRUBBING = 10 * STROKE;
    constexpr float REACH = 60;
    const double wait = rewardWait();
    rt::Image& item = addPicture(_mapSection, nodeCleanItem);
    item.setPosition(at);
    item.setAlpha(0);
    tween(item, wait).alpha(1);
    tween(item, STROKE)
        .position({at.x + REACH, at.y + REACH})
        .ease(rt::ease::SineInOut)
        .repeat(9)
        .yoyo()
        .delay(wait);
    tween(covering, SCRUBBING).alpha(0).delay(wait);
    tween(item, 0.5).alpha(0).delay(wait + SCRUBBING);

    after(wait, [this, at] { Singleton::particleEffects().activatePresetEffects(_particleField, at, SUDS); });
    after(wait + SCRUBBING, [this, at] {
        Singleton::particleEffects().deactivatePresetEffects(_particleField, SUDS);
        Singleton::particleEffects().activatePresetEffects(_particleField, at, {"dirtynode_sparkle_01"});
    });
    after(wait + SCRUBBING + 1, [this, at] { addNodeCheck(at); });
}

void MiniMapNodeEffects::cutGrass(rt::Point at, rt::Image& covering, rt::Container& overLayer) {
    covering.setVisible(false);
    for (double delay = 0.5; const std::string& layer : _grass)
        if (!layer.empty()) tween(addPicture(overLayer, layer), 0.5).alpha(0).delay(delay += 0.5);
    after(0.5, [this] {
        const float home = _particleField.x();
        tween(_particleField, 1.5).from(rt::Property::X, home - 65).x(home + 25);
    });
    after(0.85,
          [this, at] { Singleton::particleEffects().activatePresetEffects(_particleField, at, CLIPPINGS); });
    after(2.5, [this] { Singleton::particleEffects().deactivatePresetEffects(_particleField, CLIPPINGS); });
}

void MiniMapNodeEffects::applyCoveringAgain(rt::Image* covering) {
    _checkMC.with([](rt::DisplayObject& check) { check.dispose(); });
    if (covering) tween(*covering, 3).alpha(1).delay(rewardWait());
}

void MiniMapNodeEffects::addNodeCheck(rt::Point at) {
    auto& check = _mapSection.add<rt::FrameClip>(Singleton::assetManager().getTextures("eventCheck_"), 24);
    check.setName("check");
    check.setTouchable(false);
    check.alignPivot();
    check.setPosition(at);
    check.setScale(1.3f);
    check.setLoop(false);
    check.play();
    _checkMC = check;
    bus().send(NotificationType::EVENT_ANIMATION_IN_PROCESS, false);
}

void MiniMapNodeEffects::nodeWiggle(rt::DisplayObject& node) {
    wiggleAnim = every(5, [this, wiggling = rt::Weak(node)] {
        wiggling.with([this](rt::DisplayObject& it) {
            tween(it, 0.15).scale(it.scaleX() / 1.1f, it.scaleY() * 1.1f).repeat(3).yoyo();
        });
    });
}

}  // namespace game
