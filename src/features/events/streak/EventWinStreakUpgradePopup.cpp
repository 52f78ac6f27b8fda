#include "features/events/streak/EventWinStreakUpgradePopup.h"

#include "features/rewards/RewardElement.h"
#include "features/store/SubscriptionManager.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/FrameClip.h"
#include "runtime/touch/Touch.h"
#include "services/assets/AssetManager.h"
#include "services/config/ThemeManager.h"
#include "services/sound/Sounds.h"
#include "ui/ContainerButton.h"
#include "ui/effects/armatures/SkelrigElement.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

constexpr double DOOR_SECONDS = 1.5, SCROLL_SECONDS = 2;

const PopupClasses::Entry ENTRY{EventWinStreakUpgradePopup::NAME,
                                EventPopup::named<EventWinStreakUpgradePopup>};

// The animation runs at 15 frames a second; TICKS holds each picture's number of frames, by tier.
std::vector<rt::Texture> framesOf(const std::string& prefix, std::size_t tier) {
    static const std::vector<std::size_t> TICKS[] = {
        {1, 1}, {2, 2, 2}, {1, 1, 1, 1, 1, 1, 5, 1, 1, 1, 1, 1, 5}};
    const std::vector<rt::Texture> drawn = Singleton::assetManager().getTextures(prefix);
    std::vector<rt::Texture> frames;
    for (std::size_t i = 0; i < std::min(drawn.size(), TICKS[tier].size()); ++i)
        frames.insert(frames.end(), TICKS[tier][i], drawn[i]);
    return frames;
}

}  // namespace

void EventWinStreakUpgradePopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    for (int tier = 0; rt::Image * &truck : _trucks)
        b.need(std::string("truck").append(std::to_string(tier++)), truck);
    b.need("panel", _panel);
    b.need("playBtn", _playBtn);
    b.need("garageDoor", _garageDoor);
    b.need("topContainer", _top.panel);
    b.need("rewardTopContainer", _top.list);
    b.need("earnedContainer", _bottom.panel);
    b.need("rewardBottomContainer", _bottom.list);
}

void EventWinStreakUpgradePopup::init() {
    EventPopup::init();
    tap(_playBtn, [this] { closePopUp(); });
    for (rt::Image* truck : _trucks) truck->setVisible(false);
    const EventWinStreakDef streak = _event.winstreak.value_or(EventWinStreakDef());
    if (const auto reached = std::size_t(streak.goalsReachedBy(_event.progress().currentProgress))) {
        showRewards(streak, streak.goals[reached - 1].rewards);
        showTruck(streak, std::min(reached, _trucks.size()) - 1);
    }

    ParticleEffects& effects = Singleton::particleEffects();
    auto& behind = _sprite->addChildAt(rt::make<ParticleField>(), 0);
    behind.run(ParticleField::POPUP);
    _rays = effects.createPresetEffects(behind, _garageDoor->boundsIn(behind).center(),
                                        {"transformer_ray_01", "transformer_ray_02", "transformer_ray_03"});
    const rt::Rect door = _garageDoor->boundsIn(addParticleField());
    effects.executePresetEffects(*_particleField, {door.center().x, door.bottom()},
                                 {"transformer_steam_right_01", "transformer_steam_left_01"});
}

void EventWinStreakUpgradePopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventPopup::onDisplayPopUpTweenComplete(std::move(shown));
    playSound(Sounds::SOUND_WINSTREAK_GARAGE_UPGRADE);
    ParticleEffects::removePresetEffects(std::exchange(_rays, {}));
    const rt::Point middle = _garageDoor->boundsIn(*_particleField).center();
    tween(*_garageDoor, DOOR_SECONDS).y(174).scaleY(0.47f).ease(rt::ease::SineInOut).then([this, middle] {
        Singleton::particleEffects().activatePresetEffects(
            *_particleField, middle,
            {"transformer_sparkle_01", "transformer_sparkle_02", "transformer_sparkle_03"});
    });
}

void EventWinStreakUpgradePopup::showTruck(const EventWinStreakDef& streak, std::size_t tier) {
    rt::Image& picture = *_trucks[tier];
    const rt::Rect place = picture.bounds();
    const auto artOf = [tier](const std::vector<std::string>& names) {
        return tier + 1 < names.size() ? names[tier + 1] : std::string();
    };
    if (!streak.mcTrucks.empty()) {
        if (artOf(streak.mcTrucks).empty()) return;
        auto& clip = picture.parent()->add<rt::FrameClip>(framesOf(artOf(streak.mcTrucks), tier), 15.f);
        clip.alignPivot();
        clip.setScale(place.height / std::max(clip.height(), 1.f));
        clip.setPosition(place.center());
        clip.play();
    } else if (!streak.dbTrucks.empty()) {
        if (artOf(streak.dbTrucks).empty()) return;
        auto& rig =
            picture.parent()->add<SkelrigElement>(_event.truckArmature, nullptr, SkelrigElement::Load::Yes);
        rig.seekAndPlay(rt::Name::of(artOf(streak.dbTrucks)));
        if (rig.width() > 0) rig.setScale(place.width / rig.width());
    } else {
        picture.setVisible(true);
        if (!artOf(streak.vipParticleTrucks).empty() &&
            Singleton::subscriptionManager().isSubscriptionActive() &&
            Singleton::themeManager().validateThemeCondition("truck"))
            RewardElement::showIcon(picture, artOf(streak.vipParticleTrucks));
    }
}

void EventWinStreakUpgradePopup::showRewards(const EventWinStreakDef& streak, const Rewards& rewards) {
    Rewards inTheLevel, earned;
    std::ranges::partition_copy(rewards, std::back_inserter(inTheLevel), std::back_inserter(earned),
                                [&streak](const RewardDef& reward) {
                                    return streak.inGameRewards.has(reward.name) &&
                                           reward.type != Rewarder::REWARD_UNLIMITED_BOOSTER;
                                });
    fillRow(_top, _bottom, inTheLevel);
    fillRow(_bottom, _top, earned);
}

void EventWinStreakUpgradePopup::fillRow(Row& row, Row& other, const Rewards& rewards) {
    const bool isTop = &row == &_top;
    if (rewards.empty()) return leaveOut(*row.panel, *other.panel);
    row.list->setOptions({.vertical = false, .elasticEdges = false, .scrollBar = false});
    for (const RewardDef& reward : rewards) {
        row.list->content().add<RewardElement>(
            reward, RewardElement::Options{.layout = RewardElement::PLAIN_LAYOUT,
                                           .fixedAmount = reward.isTimed() ? amountText(reward) : "",
                                           .inGameReward = isTop});
    }
    scrollToAndFro(row.list, isTop ? 2 : 2.5, true);
    _autoScroll.on(*row.list, rt::TOUCH, [this] { _autoScroll.end(); });
}

// Removes a row, makes the popup shorter by its height, and keeps the popup in the middle of the screen.
void EventWinStreakUpgradePopup::leaveOut(rt::Container& row, rt::Container& other) {
    const float height = std::abs(other.y() - row.y());
    row.setVisible(false);
    other.setY(std::min(row.y(), other.y()));
    _playBtn->setY(_playBtn->y() - height);
    _panel->setHeight(_panel->height() - height);  // the upper edge does not move
    _panel->parent()->setY(_panel->parent()->y() + height / 2);
}

void EventWinStreakUpgradePopup::scrollToAndFro(rt::Weak<rt::ScrollContainer> list, double delay,
                                                bool toTheRight) {
    _autoScroll.after(delay, [this, list, toTheRight] {
        list.get()->scrollTo(toTheRight ? list.get()->maxScrollPosition() : rt::Point(), SCROLL_SECONDS);
        scrollToAndFro(list, 2 * SCROLL_SECONDS, !toTheRight);
    });
}

}  // namespace game
