#include "features/quests/DailyLoginManager.h"

#include "features/quests/DailyBonusManager.h"
#include "features/quests/daily/WheelPopups.h"
#include "features/rewards/Rewards.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"

#include <algorithm>

namespace game {
namespace {

using namespace NotificationType;
using rt::Value;

constexpr std::string_view WHEEL = "wheel";  // the type of a day's reward

}  // namespace

// ---- the strategies ----

void BaseCalendarStrategy::resetDailyLogin() {
    _manager.currentDay = 1;
    _manager.lastTimeRewardClaimed = 0;
}

bool BaseCalendarStrategy::canShowMapBadge(double time) const {
    return _manager.lastTimeRewardClaimed + _config.minTimeAward < time;
}

void BaseCalendarStrategy::advanceTime() {
    _manager.lastTimeRewardClaimed = rt::now();
    ++_manager.currentDay;
}

void AggressiveCalendarStrategy::checkElapsedTime(double time) {
    if (_manager.currentDay != 1 && _manager.lastTimeRewardClaimed + 2 * _config.minTimeAward < time)
        bus().send(DAILY_LOGIN_CLAIM_EXPIRATION);
}

// ---- the calendar ----

DailyLoginManager& Singleton::dailyLoginManager() {
    return service<DailyLoginManager>();
}

void DailyLoginManager::injectDependencies(ServicesManager&) {
    _config = getDailyLoginCalendarConfig();
    swapStrategy(DailyLoginCalendarVO::STRATEGY_CHILL);
    swapStrategy(_config->strategy);
    on(bus(), DAILY_LOGIN_CLAIMED, [this] { advanceTime(); });
    on(bus(), STATE_RECOVER_COMPLETED, [this] { load(); });
    on(Singleton::gameCommandDispatcher(), GameCommandEvent{"dailyLogin"}, [this] { onVisit(); });
    load();
}

void DailyLoginManager::swapStrategy(int strategyType) {
    if (strategyType == DailyLoginCalendarVO::STRATEGY_CHILL)
        _strategy = std::make_unique<BaseCalendarStrategy>(*this, *_config);
    if (strategyType == DailyLoginCalendarVO::STRATEGY_AGGRESSIVE)
        _strategy = std::make_unique<AggressiveCalendarStrategy>(*this, *_config);
}

const CalendarDef* DailyLoginManager::currentCalendar() const {
    const auto found = _config->calendars.find(currentCalendarId);
    return found == _config->calendars.end() ? nullptr : &found->second;
}

bool DailyLoginManager::canShowMapBadge(double time) const {
    return enabled() && _config->minLevel < Singleton::user().unlockedLevelId() &&
           _strategy->canShowMapBadge(time) && Singleton::serverTimeManager().isTimeValid() &&
           Singleton::networkAvailable();
}

void DailyLoginManager::onVisit() {
    if (!canShowMapBadge(rt::now())) return;
    bool hasLapsed = false;
    rt::Scope listening{*this};
    listening.on(bus(), DAILY_LOGIN_CLAIM_EXPIRATION, [lapsed = &hasLapsed] { *lapsed = true; });
    checkElapsedTime(rt::now());
    if (!hasLapsed) claimReward();
}

void DailyLoginManager::claimReward() {
    const CalendarDef* calendar = currentCalendar();
    if (!calendar) return;
    const std::optional<RewardDef>& prize = calendar->days[std::size_t(currentDay - 1)].rewardDef;
    if (prize && prize->type == WHEEL) return openWheel();

    Singleton::gs().saveSoon();  // the day and its prize reach the disk together
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    if (prize) rewards.showPopup(rewards.claimRewards({*prize}, Rewarder::SRC_DAILY_CALENDAR));
    bus().send(DAILY_LOGIN_CLAIMED);
}

// Pretends that the previous prize was claimed a day ago. So players who have paid for a missed day, but
// close the game before the spin, need not pay again.
void DailyLoginManager::openWheel() {
    if (_wheel) return;
    lastTimeRewardClaimed = std::fmax(lastTimeRewardClaimed, rt::now() - _config->minTimeAward - 1);
    save();
    const auto wheel = rt::make<SpinWheelPopup>(Singleton::dailyBonusManager());
    _wheel = wheel;
    once(*wheel, WheelPopup::PAID, [] { bus().send(DAILY_LOGIN_CLAIMED); });
    wheel->displayPopUp();
}

void DailyLoginManager::advanceTime() {
    _strategy->advanceTime();
    if (const CalendarDef* calendar = currentCalendar();
        calendar && currentDay > std::ssize(calendar->days)) {
        const std::vector<int>& ids = _config->calendarIds;
        const auto next = std::ranges::find(ids, currentCalendarId);
        currentCalendarId = next == ids.end() || next + 1 == ids.end() ? ids.front() : next[1];
        currentDay = 1;
    }
    save();
}

void DailyLoginManager::resetDailyLogin() {
    _strategy->resetDailyLogin();
    save();
}

// The calendars may have changed since the save.
void DailyLoginManager::load() {
    const Value saved = Singleton::user().dailyLoginMapper();
    const int first = _config->calendarIds.empty() ? 0 : _config->calendarIds.front();
    currentCalendarId = saved["currentCalendarId"].toInt(first);
    currentDay = saved["currentDay"].toInt(1);
    lastTimeRewardClaimed = saved["lastTimeRewardClaimed"].toDouble();
    if (!currentCalendar()) currentCalendarId = first;
    if (!currentCalendar() || currentDay < 1 || currentDay > std::ssize(currentCalendar()->days))
        currentDay = 1;
}

void DailyLoginManager::save() const {
    Singleton::user().setDailyLoginMapper(Value::object({{"currentCalendarId", currentCalendarId},
                                                         {"currentDay", currentDay},
                                                         {"lastTimeRewardClaimed", lastTimeRewardClaimed}}));
}

}  // namespace game
