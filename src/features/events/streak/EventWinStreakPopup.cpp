#include "features/events/streak/EventWinStreakPopup.h"

#include "data/StringUtil.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/streak/EventWinStreakUpgradePopup.h"
#include "features/rewards/RewardElement.h"
#include "features/store/SubscriptionManager.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/ThemeManager.h"
#include "services/device/CrashUploader.h"
#include "services/sound/Sounds.h"
#include "ui/ContainerButton.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using rt::StringUtil::numbered;

constexpr double DELAY = 1.5, DURATION = 0.3;
constexpr float DIMMED = 0.2f;
constexpr std::size_t MOST_REWARDS = 6;

const PopupClasses::Entry ENTRY{
    EventWinStreakPopup::NAME, [](const PopupContext& context) -> rt::Ref<BaseUIBuilderPopup> {
        const EventDef* event = EventPopup::eventOf(context);
        return event ? rt::make<EventWinStreakPopup>(*event, context.subject) : nullptr;
    }};

std::string layoutOf(const EventDef& event, std::string_view result) {
    const EventPopupDef own = event.getPopup("winstreak").value_or(EventPopupDef{});
    const std::string& layout = result.empty() ? own.layout : own.nonevent_layout;
    return layout.empty() ? "turbo_event_progress_popup" : layout;
}

}  // namespace

EventWinStreakPopup::EventWinStreakPopup(const EventDef& event, std::string_view result)
    : EventPopup(NAME, layoutOf(event, result), event, BackKey::Closes),
      _streak(event.winstreak.value_or(EventWinStreakDef())), _result(result) {
    if (_streak.goals.size() > STEPS) _streak.goals.resize(STEPS);
}

float EventWinStreakPopup::fillOf(const EventWinStreakDef& streak, double wins) {
    double lastAmount = 0, lastMark = 0;
    for (std::size_t i = 0; i < std::min(streak.goals.size(), streak.positions.size()); ++i) {
        const double amount = streak.goals[i].amount, mark = streak.positions[i];
        if (lastAmount <= wins && wins < amount)
            return float(std::lerp(lastMark, mark, (wins - lastAmount) / (amount - lastAmount)));
        lastAmount = amount;
        lastMark = mark;
    }
    return float(lastMark);
}

void EventWinStreakPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    for (std::size_t step = 0; step < STEPS; ++step) {
        b.need(numbered("wins", step), _wins[step]);
        b.need(numbered("prize", step), _prizes[step]);
        b.need(numbered("truck", step), _trucks[step]);
    }
    b.need("winAmount", _winAmount);
    b.maybe("flame", _flame);
    b.need("fillbar", _fillbar);
    b.need("fillbarGlow", _fillbarGlow);
    b.maybe("playBtn", _playBtn);
    b.maybe("playText", _playText);
    b.maybe("warning", _warning);
    b.maybe("helpButton", _helpButton);
    b.maybe("button_close", _button_close);
}

void EventWinStreakPopup::init() {
    const UserEventProgressVO progress = _event.progress();
    UserEventProgressVO::edit(_event.id, [](auto& made) { made.previousProgress = made.currentProgress; });
    EventPopup::init();
    addParticleField();
    for (ContainerButton* exit : {_playBtn, _button_close}) tap(exit, [this] { closePopUp(); });
    tap(_helpButton, [this] { showHelp(); });
    if (_helpButton) _helpButton->setVisible(_result.empty());

    for (std::size_t step = 0; step < STEPS; ++step) {
        const EventGoalDef goal = step < _streak.goals.size() ? _streak.goals[step] : EventGoalDef();
        _wins[step]->setText(goal.amount < 0 ? "" : std::to_string(goal.amount));
        setMultiplePrizes(*_prizes[step], goal.rewards);
    }
    _meter = _fillbar->localBounds();
    _upgrade = checkForUpgrade();
    _completed = _streak.goalsReachedBy(progress.currentProgress - 1) - 1;
    showWins(progress.currentProgress);
    showFill(fillOf(_streak, progress.currentProgress));
    if (_result == EventWinStreakDef::WIN) playWin(progress.previousProgress, progress.currentProgress);
    if (_result == EventWinStreakDef::LOSE) playLoss(progress.count);

    applyVIPChanges(Singleton::subscriptionManager().isSubscriptionActive());
    on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this](bool active) { applyVIPChanges(active); });
    exitWhenItExpires();
}

bool EventWinStreakPopup::checkForUpgrade() const {
    return std::ranges::any_of(Singleton::eventManager().getEventsWithUnclaimedRewards(),
                               [this](const EventDef& event) { return event.type == _event.type; });
}

void EventWinStreakPopup::setMultiplePrizes(rt::Container& prize, const Rewards& rewards) {
    for (const char* mark : {"text_complete", "check_icon"})
        if (rt::DisplayObject* child = prize.find(mark)) child->setVisible(false);
    if (rewards.size() > MOST_REWARDS)
        Singleton::crashUploader().uploadErrorCustomText(
            "more rewards in event than can be displayed, pls fix");

    const std::size_t count = std::min(rewards.size(), MOST_REWARDS);
    auto& bundles = part<rt::Container>(prize, "container_rewardbundles");
    for (const auto& bundle : std::vector(bundles.children()))
        if (bundle->name() != numbered("bundle", count)) bundle->dispose();
    for (std::size_t i = 0; i < count; ++i) {
        const RewardDef& reward = rewards[i];
        const bool isMoves = !reward.isTimed() && reward.name == "plus_extra_moves";
        RewardElement::showIcon(part<rt::Image>(bundles, numbered("image", i)),
                                isMoves ? "add_moves_booster_icon_1" : reward.asset);
        part<rt::TextField>(bundles, numbered("amount", i)).setText(amountText(reward));
    }
}

void EventWinStreakPopup::applyVIPChanges(bool active) {
    if (_streak.vipTrucks.empty()) return;
    const bool isVip = active && Singleton::themeManager().validateThemeCondition("truck");
    const std::vector<std::string>& pictures = isVip ? _streak.vipParticleTrucks : _streak.particleTrucks;
    for (std::size_t step = 0; step < STEPS && step + 1 < pictures.size(); ++step)
        if (auto* truck = dynamic_cast<rt::Image*>(&_trucks[step]->childAt(0)))
            RewardElement::showIcon(*truck, pictures[step + 1]);
}

// ---- the meter ----

// Without any wins, the popup explains what a win would bring.
void EventWinStreakPopup::showWins(double wins) {
    const std::string_view words = wins == 0   ? "turbo_charged_none"
                                   : wins == 1 ? "turbo_charged_win"
                                               : "turbo_charged_wins";
    _winAmount->setText(rt::numberToText(wins).append(" ").append(localized(words)));
    // "0 wins" is shown only after a loss. In a new event it would confuse players who have just won levels.
    const bool isToldOf = wins > 0 || _result == EventWinStreakDef::LOSE;
    _winAmount->setVisible(isToldOf);
    if (_flame) {
        _flame->setVisible(isToldOf);
        _flame->setAlpha(wins > 0 ? 1 : DIMMED);
    }
    if (_warning) _warning->setText(localized(wins > 0 ? "event_streak_warning" : "event_streak_first"));
}

void EventWinStreakPopup::showFill(float fill) {
    _fill = fill;
    const float line = _meter.bottom() - _meter.height * fill;
    _fillbar->setClipRect(rt::Rect{_meter.x, line, _meter.width, _meter.bottom() - line});
    _fillbarGlow->setY(_fillbar->y() + line);
    _fillbarGlow->setScaleX(0.63f + 0.36f * fill);
    _fillbarGlow->setVisible(fill > 0);
    for (std::size_t step = 0; step < STEPS; ++step) {
        const bool isReached = step < _streak.positions.size() && fill >= _streak.positions[step] - 0.001;
        if (rt::DisplayObject* mark = _sprite->find(numbered("reached", step))) mark->setVisible(isReached);
        if (rt::DisplayObject* mark = _sprite->find(numbered("locked", step))) mark->setVisible(!isReached);
    }
}

void EventWinStreakPopup::moveMeter(float from, float to) {
    showFill(from);
    tween(DURATION).count(from, to, [this](double fill) { showFill(float(fill)); }).delay(DELAY);
}

void EventWinStreakPopup::lightOnly(int step) {
    for (int i = 0; rt::Container * prize : _prizes) prize->setAlpha(i++ == step ? 1 : DIMMED);
}

void EventWinStreakPopup::burstAt(int step, std::vector<rt::Name> presets, std::string_view sound) {
    after(DELAY + DURATION, [this, step, presets = std::move(presets), sound] {
        if (!sound.empty()) playSound(sound);
        Singleton::particleEffects().executePresetEffects(
            *_particleField, _prizes[std::size_t(step)]->localTo(*_particleField), presets);
    });
}

// Since the streak was last shown, the player may have won several levels on the map of another event.
void EventWinStreakPopup::playWin(double winsShown, double wins) {
    const int reached = _streak.goalsReachedBy(wins) - 1;
    _completed = _streak.goalsReachedBy(winsShown) - 1;
    _upgrade = reached > _completed;
    moveMeter(_completed >= 0 ? fillOf(_streak, winsShown) : 0, fillOf(_streak, wins));
    after(DELAY, [] { playSound(Sounds::SOUND_WINSTREAK_METER_UP); });
    if (!_upgrade) return;

    if (_playText) _playText->setText(localized("event_streak_upgrade"));  // the button leads to the upgrade
    lightOnly(_completed);
    if (_completed >= 0) tween(*_prizes[std::size_t(_completed)], DURATION).alpha(DIMMED).delay(DELAY);
    tween(*_prizes[std::size_t(reached)], DURATION).alpha(1).delay(DELAY + DURATION);
    burstAt(reached,
            {"mt_level_sparks_burst_02", "mt_level_sharp_spack_Y", "mt_level_smoke_explode_DK",
             "mt_level_smoke_explode_YO", "mt_level_rays_spack", "mt_level_radial_01", "mt_level_radial_02",
             "mt_level_starBurst"},
            _completed < 0 ? std::string_view(Sounds::SOUND_WINSTREAK_METER_UPGRADE_EXPLOSION) : "");
}

void EventWinStreakPopup::playLoss(double winsLost) {
    _completed = _streak.goalsReachedBy(winsLost) - 1;
    showWins(0);
    moveMeter(_completed >= 0 ? fillOf(_streak, winsLost) : 0, 0);
    playSound(Sounds::SOUND_WINSTREAK_METER_DOWN);
    if (_completed < 0) return;

    if (_warning) _warning->setText(localized("event_streak_lost"));
    tween(*_prizes[std::size_t(_completed)], DURATION).alpha(DIMMED).delay(DELAY);
    burstAt(_completed,
            {"mt_level_smokeTrailUp_DK", "mt_level_smokeTrailUp_YO", "mt_level_sparks_burst_02",
             "mt_level_sharp_spack_Y", "mt_level_smoke_explode_DK", "mt_level_smoke_explode_YO",
             "mt_level_mushroom_DK", "mt_level_mushroom_YO"},
            Sounds::SOUND_WINSTREAK_METER_DOWNGRADE_EXPLOSION);
}

// ---- opening and closing ----

void EventWinStreakPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventPopup::onDisplayPopUpTweenComplete(std::move(shown));
    const std::string chest = numbered("event_prize", _completed + 1);
    if (!_result.empty() || !_upgrade || !_sprite->find(chest)) return;
    playLayoutTweens(chest);
    buttonEvent(chest, [this] { closePopUp(); });
}

void EventWinStreakPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    const bool opensTheGarage = _result == EventWinStreakDef::WIN && std::exchange(_upgrade, false) &&
                                _event.kind().stake == EventKind::Streak && !hasExpired();
    if (opensTheGarage && !FLPopUpManager::hasPopupInQueue(EventWinStreakUpgradePopup::NAME))
        rt::make<EventWinStreakUpgradePopup>(_event)->insertFirstInQueue();
    EventPopup::closePopUp(std::move(closed), std::move(motion));
}

}  // namespace game
