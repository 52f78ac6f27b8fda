#include "services/player/ServerTimeManager.h"

#include "runtime/clock/TimeSource.h"
#include "services/bus/QuestNotifications.h"
#include "services/gs/GS.h"
#include "services/gs/net/ClassFactory.h"
#include "services/player/OpName.h"
#include "services/player/TimerManager.h"
#include "services/player/User.h"

namespace game {
namespace {

using rt::Value;

constexpr std::int64_t END_OF_TIME = 253'402'300'800;  // the year 10000, in seconds
constexpr rt::Milliseconds MOST_DRIFT = 120'000;

// Answers in the server's place while the debug flag LOCAL_ASYNC_OPS is set. The answer contains no time.
struct CheckDailyLoginOp : gs::AsyncOp {
    Value execute(const Value& params) override { return Value().set("answer", params); }
};
const gs::OpClasses<gs::AsyncOp>::Entry LOCAL_OPERATION{"com.fernlight.match.gs.ops.CheckDailyLoginOp",
                                                        [] { return std::make_unique<CheckDailyLoginOp>(); }};

}  // namespace

ServerTimeManager& Singleton::serverTimeManager() {
    return service<ServerTimeManager>();
}

void ServerTimeManager::injectDependencies(ServicesManager&) {
    const auto poll = [this] {
        if (Singleton::gs().isInitialized()) pollServerTime(Limit::Ignore);
    };
    on(bus(), NotificationType::ACTIVATE, poll);
    on(bus(), NotificationType::NETWORK_STATUS_CHANGED, poll);
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, poll);  // the clock may have been corrected
}

std::optional<rt::Milliseconds> ServerTimeManager::timestamp() {
    if (const rt::Milliseconds wished = Singleton::user().getDebugValue("serverTime").toInt64(); wished > 0)
        _serverTime = wished;
    return _serverTime;
}

rt::Milliseconds ServerTimeManager::estimatedNow() {
    const rt::Milliseconds known = timestamp().value_or(NO_TIME);
    return known > 1 ? known + getTime() - _lastCheck.value_or(getTime()) : getTime();
}

void ServerTimeManager::pollServerTime(Limit limit, rt::Action whenAnswered) {
    _pending = std::move(whenAnswered);
    if (limit == Limit::Ignore || !_lastCheck || getTime() - *_lastCheck > POLL_DELAY)
        Singleton::gs().asyncOp(std::string(OpName::CHECK_DAILY_LOGIN), {},
                                guarded([this](const Value& answer) { onAnswer(answer); }));
    bus().send(NotificationType::SERVER_TIME_OBTAINED);
}

void ServerTimeManager::onAnswer(const Value& answer) {
    const std::int64_t seconds = answer["r"]["current_timestamp"].toInt64();
    const bool hasTime = seconds > 0 && seconds < END_OF_TIME;
    _lastCheck = hasTime ? std::optional(getTime()) : std::nullopt;
    _serverTime = hasTime ? seconds * 1000 : NO_TIME;
    const rt::Action pending = std::exchange(_pending, nullptr);
    if (hasTime) {
        bus().send(NotificationType::SERVER_TIME_UPDATED);
        if (!isTimeValid()) bus().send(NotificationType::TIME_CHEATED);
    }
    if (pending) pending();
}

bool ServerTimeManager::isTimeValid() const {
    if (!_serverTime || getTime() < lastSavedTime()) return false;
    return !_lastCheck || std::abs(*_lastCheck - *_serverTime) <= MOST_DRIFT;
}

rt::Milliseconds ServerTimeManager::lastSavedTime() const {
    return Singleton::timerManager().getTime();
}

rt::Milliseconds ServerTimeManager::getTime() const {
    return rt::now();
}

}  // namespace game
