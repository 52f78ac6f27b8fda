#include "features/events/popups/RewardScreenEffect.h"

#include "features/events/EventDef.h"
#include "features/events/EventKind.h"
#include "features/rewards/RewardElement.h"
#include "runtime/Runtime.h"
#include "runtime/display/FrameClip.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "services/assets/AssetManager.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/RewardNotifications.h"
#include "services/sound/SoundIds.h"
#include "services/sound/SoundNotification.h"
#include "ui/effects/particles/ParticleEffects.h"

#include <numbers>

namespace game {
namespace {

using rt::Property;
namespace ease = rt::ease;

constexpr float CHEST_SCALE = 1.7f;
constexpr double LID_OPENS = 1.3;

rt::Size stageSize() {
    return rt::runtime().stage().size();
}

void sound(rt::Name name, double delay) {
    bus().send(SoundNotification::MESSAGE, {name.text(), delay});
}

bool isLastGoal(const EventDef& event, std::string_view goalId) {
    return !event.getGoals().empty() && event.getGoals().back().id == goalId;
}

}  // namespace

RewardScreenEffect& RewardScreenEffect::instance() {
    return Singleton::service<RewardScreenEffect>();
}

rt::DisplayObject* RewardScreenEffect::darken() {
    return instance()._darken.get();
}

void RewardScreenEffect::executeRewardOverlay(std::string_view key, double durationScaleFactor) {
    RewardScreenEffect& self = instance();
    if (self._scene) return;
    self._factor = durationScaleFactor;
    if (key == GAS_CHEST_GOLD) self.gasRewardChestGold();
    if (key == GAS_CHEST_WOOD) self.gasRewardChestWooden();
    if (key == EVENT_COMPLETE) self.eventComplete();
}

void RewardScreenEffect::startReward(const EventDef& event, std::string_view goalID, const EventGoalDef* goal,
                                     double durationScaleFactor) {
    if (goal) goalID = goal->id;
    if (goalID == "COMPLETE")
        return event.kind().isForTeams() ? void() : executeRewardOverlay(EVENT_COMPLETE, durationScaleFactor);
    if (!goal) goal = event.getGoal(goalID);
    instance().reveal(goal ? goal->rewards : Rewards(), isLastGoal(event, goalID), durationScaleFactor);
}

void RewardScreenEffect::reveal(const Rewards& rewards, bool isLastGoal, double durationScaleFactor) {
    executeRewardOverlay(isLastGoal ? GAS_CHEST_GOLD : GAS_CHEST_WOOD, durationScaleFactor);
    bus().send(NotificationType::EVENT_ANIMATION_IN_PROCESS, true);
    loadPicturesOf(rewards, [rewards, factor = _factor] {
        rt::make<RewardScreenOverlay>(rewards, factor)->displayPopUp();
    });
}

// ---- the effects, which are shown above the open popups ----

void RewardScreenEffect::dim(double holdSeconds) {
    constexpr float ANY_WINDOW = 20'000;
    const float before = _darken ? _darken.get()->alpha() : 0;
    _dimming.end();
    _darken.with([](rt::DisplayObject& earlier) { earlier.dispose(); });

    rt::runtime().stage().addChild(rt::PopupLayer::current());
    auto& quad = rt::PopupLayer::current().add<rt::Quad>(ANY_WINDOW, ANY_WINDOW, 0);
    quad.setAlpha(before);
    _darken = quad;
    _dimming.tween(quad, scaled(0.3)).alpha(0.7f);
    _dimming.tween(quad, scaled(0.3)).alpha(0).delay(scaled(0.3 + holdSeconds));
    _dimming.after(scaled(0.6 + holdSeconds),
                   [this] { _darken.with([](rt::DisplayObject& over) { over.dispose(); }); });
}

rt::Container& RewardScreenEffect::addScene(double seconds) {
    auto& scene = rt::PopupLayer::current().add<rt::Container>();
    scene.setTouchable(false);
    _scene = scene;
    after(scaled(seconds), [shown = _scene] { shown.with([](rt::Container& over) { over.dispose(); }); });
    return scene;
}

void RewardScreenEffect::runChest(const std::string& art) {
    dim(5.3);
    AssetManager& assets = Singleton::assetManager();
    rt::Container& chest = addScene(2.2);
    chest.setName(art);
    chest.add<rt::Image>(assets.getTexture(art + "Bottom"));
    auto& lid = chest.add<rt::FrameClip>(assets.getTextures(art + "Top"), 24);
    lid.setLoop(false);
    chest.add<rt::Image>(assets.getTexture(art + "Lock"));
    chest.alignPivot();
    chest.setScale(CHEST_SCALE);

    const float height = chest.height();
    const rt::Point middle = rt::Rect::of(stageSize()).center();
    chest.setPosition(middle.x, stageSize().height + height / 2);
    tween(chest, scaled(0.5)).y(middle.y);
    after(scaled(0.5), [this] { _scene.with([this](rt::Container& risen) { shake(risen); }); });
    tween(chest, scaled(0.4))
        .scale(CHEST_SCALE * 1.1f, CHEST_SCALE * 0.9f)
        .y(middle.y + 0.1f * height)
        .delay(scaled(0.7));
    tween(chest, scaled(0.2))
        .scale(CHEST_SCALE * 1.1f * 0.9f, CHEST_SCALE * 0.9f * 1.2f)
        .y(middle.y - 0.2f * height)
        .ease(ease::QuadIn)
        .delay(scaled(1.1));
    after(scaled(LID_OPENS), [lid = rt::Weak(lid)] { lid.with([](rt::FrameClip& clip) { clip.play(); }); });
    tween(chest, scaled(0.5)).y(middle.y - 0.1f * height).ease(ease::BounceOut).delay(scaled(LID_OPENS));
    tween(chest, scaled(0.4)).alpha(0).delay(scaled(1.8));
    sound(SoundIds::SOUND_WORLD_TRANSITION_CLOUDS, 0);
    sound(SoundIds::SOUND_STAR_LEVELCOMPLETE_SPARKLE, scaled(LID_OPENS));
}

// Moves the pivot, not the position, so that other tweens can run at the same time.
void RewardScreenEffect::shake(rt::DisplayObject& chest) {
    constexpr double STEP = 0.04, STRENGTH = 15 / CHEST_SCALE;
    const int steps = std::max(int(std::ceil(scaled(0.5) / STEP)), 1);
    every(
        STEP,
        [chest = rt::Weak(chest), rest = chest.pivot(), steps, left = steps]() mutable {
            const double reach = STRENGTH * --left / steps;
            rt::Random& random = rt::runtime().random();
            const rt::Point offset{float(random.between(-1.0, 1.0) * reach),
                                   float(random.between(-1.0, 1.0) * reach)};
            chest.with([&](rt::DisplayObject& shaken) { shaken.setPivot(rest + offset); });
        },
        steps);
}

void RewardScreenEffect::eventComplete() {
    dim(6.3);
    rt::Container& scene = addScene(6);
    auto& field = scene.add<ParticleField>();
    field.run(ParticleField::POPUP);
    Singleton::particleEffects().confettiEffect(field);

    auto& words = scene.add<UIBuilderUIElement>(rt::Name("EventComplete"), "event_complete_effect");
    words.alignPivot();
    words.setPosition(rt::Rect::of(stageSize()).center());
    rt::DisplayObject *glow = words.find("glow"), *title = words.find("title");
    if (!glow || !title) return;
    for (rt::DisplayObject* part : {glow, title}) {
        part->setScale(0.1f);
        part->setAlpha(0);
    }
    tween(*glow, scaled(1)).scale(1.5f).alpha(1).delay(scaled(0.3));
    tween(*glow, scaled(5))
        .by(Property::Rotation, -2 * std::numbers::pi_v<float>)
        .ease(ease::Linear)
        .endless()
        .delay(scaled(0.3));
    tween(*title, scaled(0.3)).scale(1).alpha(1).delay(scaled(1.3));
    tween(scene, scaled(0.3)).alpha(0).delay(scaled(5.7));
    sound(SoundIds::SOUND_STAR_LEVELCOMPLETE_SPARKLE, scaled(1.3));
}

// ---- the rewards above the chest ----

RewardScreenOverlay::RewardScreenOverlay(Rewards rewards, double durationScaleFactor)
    : UIBuilderPopup(NAME, "reward_overlay_popup"), _rewards(std::move(rewards)),
      _factor(durationScaleFactor) {
    _tweenMotion = NoTween;
}

void RewardScreenOverlay::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("layoutGroup", _layoutGroup);
}

// The group places a cell for each reward, and the reward moves within its cell.
void RewardScreenOverlay::init() {
    constexpr float CELL = 190;
    UIBuilderPopup::init();
    _layoutGroup->setArrangement(
        {.kind = rt::Arrangement::Flow, .hAlign = rt::HAlign::Center, .vAlign = rt::VAlign::Center});
    const float cellSize = _rewards.size() == 4 ? 0.78f * CELL : CELL;  // four fit into one row
    for (const RewardDef& reward : _rewards) {
        auto& cell = _layoutGroup->add<rt::Group>();
        cell.setSize(cellSize, cellSize);
        auto& element = cell.add<RewardElement>(reward);
        if (element.glow) element.glow->setVisible(false);
        element.scaleToWidth(cellSize * 0.9f);
        element.alignPivot();
        element.setPosition(cellSize / 2, cellSize / 2);
        element.setAlpha(0);
        floatUp(element, _stillShown++);
        reward.type == Rewarder::REWARD_COMPONENT ? dropIntoItsRow(element, reward.name) : fadeAway(element);
    }
    if (rt::DisplayObject* burst = _sprite->find("burst")) {
        tween(*burst, 0.5 * _factor).alpha(1).delay((LID_OPENS + 0.4) * _factor);
        tween(*burst, 0.3 * _factor).alpha(0).delay(5 * _factor);
    }
    Singleton::particleEffects().executePresetEffects(
        addParticleField(), {320, 500},
        {"reward_sparks", "reward_confetti_red", "reward_confetti_yellow", "reward_confetti_blue"},
        LID_OPENS * _factor);
    after(6.1 * _factor, [this] { closePopUp(nullptr, NoTween); });
}

void RewardScreenOverlay::floatUp(rt::DisplayObject& element, int position) {
    const double start = (LID_OPENS + 0.2 * position) * _factor;
    const float y = element.y();
    tween(element, 0.5 * _factor).alpha(1).scale(element.scale() * 1.25f).y(y - 100).delay(start);
    tween(element, _factor).y(y - 40).ease(ease::SineInOut).yoyo().endless().delay(start + 0.5 * _factor);
}

void RewardScreenOverlay::fadeAway(rt::DisplayObject& element) {
    tween(element, 0.3 * _factor).alpha(0).delay(5 * _factor);
    after(5.3 * _factor, [this, element = rt::Weak(element)] {
        element.with([](rt::DisplayObject& faded) { faded.dispose(); });
        onRewardLeft();
    });
}

void RewardScreenOverlay::dropIntoItsRow(rt::DisplayObject& element, std::string_view component) {
    const rt::Rect frame = _sprite->localBounds();
    rt::DisplayObject& row = addRowOf(component);
    row.alignPivot(0.5f, 1);
    if (row.width() > 0) row.setScale(0.8f * frame.width / row.width());
    row.setPosition(frame.width / 2, frame.height - 50);
    tween(row, _factor).from(Property::Alpha, 0);
    tween(row, 0.5 * _factor).alpha(0).by(Property::Y, 50).delay(4 * _factor);
    after(5.2 * _factor,
          [row = rt::Weak(row)] { row.with([](rt::DisplayObject& left) { left.dispose(); }); });

    after(2.5 * _factor, [this, element = rt::Weak(element)] {
        element.with([this](rt::DisplayObject& dropping) {
            rt::stopTweens(dropping);
            tween(dropping, _factor).position(_sprite->localTo(*dropping.parent(), {250, 1000})).alpha(0);
        });
        onRewardLeft();
    });
}

// After the last reward, this popup is invisible and lets touches through.
void RewardScreenOverlay::onRewardLeft() {
    if (--_stillShown <= 0) {
        setTouchable(false);
        if (rt::DisplayObject* overlay = rt::PopupLayer::current().overlayOf(*this))
            overlay->setTouchable(false);
    }
    bus().send(NotificationType::EVENT_ANIMATION_IN_PROCESS, false);
}

// The event's map waits for the end of the animation, so this reports it even if there were no rewards, or if
// the popup was closed early.
void RewardScreenOverlay::onExitCallback() {
    if (_stillShown > 0 || _rewards.empty()) onRewardLeft();
    UIBuilderPopup::onExitCallback();
    bus().send(NotificationType::CLOSE_REWARD_POPUP);
}

}  // namespace game
