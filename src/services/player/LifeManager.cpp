#include "services/player/LifeManager.h"

#include "data/Log.h"
#include "runtime/Runtime.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/player/HeartRebalanceConfigVO.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;
using TimeFormat::timestamp;

constexpr rt::Logger AUDIT = rt::getLogger("audit.earn");

constexpr rt::Milliseconds SHORTEST_WINDOW = 300'000;
constexpr rt::Milliseconds DAY = 86'400'000;
const DeviceMoments WAITS{"com.fernlight.match.controller.LifeManager",
                          {{"lastReplenishTimestamp", When::Done},
                           {"_video_ad_timestamp", When::Done},
                           {"_infinite_*", When::Noted}}};
// Also saved in the player's state, so that unlimited hearts that were bought survive a reinstall.
constexpr std::string_view WINDOW_ENDS = "unlimitedHeartsUntil";
constexpr int MOST_HEARTS = 1'000'000;  // keeps sums from overflowing
constexpr int LONGEST_TICK = 5;         // seconds; a longer pause means that the machine has slept

}  // namespace

LifeManager& Singleton::lifeManager() {
    return service<LifeManager>();
}

void LifeManager::build() {
    EventDispatcher::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
}

void LifeManager::ending() {
    _handle.persist();
}

void LifeManager::init(int maxNumLife, int /*maxNumLifeReward*/, int replenishSeconds) {
    _maxNumLife = extendedCap().value_or(maxNumLife);
    _replenishTime = std::max(shorterRefill().value_or(replenishSeconds), 1);
    _userLostALife = false;
    const bool isFirstInit = !std::exchange(_inited, true);
    creditTimeSinceLastRefill(_maxNumLife);
    save();
    takeWindowFromPlayer();
    if (!isFirstInit) return;

    on(bus(), NotificationType::DEACTIVATE, [this] {
        if (!_deactivateTimestamp) _deactivateTimestamp = timestamp();
        stopTimer();
    });
    on(bus(), NotificationType::ACTIVATE, [this] {
        if (const auto pause = std::exchange(_deactivateTimestamp, std::nullopt)) catchUpSince(*pause);
    });
    on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { onSubscriptionChanged(); });
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { takeWindowFromPlayer(); });
    on(Singleton::gameCommandDispatcher(), GameCommandEvent{"setLife"}, [this] { onSetLife(); });
}

void LifeManager::initFromConfig() {
    BootstrapConfig::getGameConfig();  // updates Singleton::gameConfig() if the configuration has changed
    const GameConfig& game = Singleton::gameConfig();
    init(game.MAX_LIFE, game.MAX_LIFE_REWARD, game.LIFE_REPLENISH_TIME);
}

// ---- spending and giving ----

int LifeManager::numLife() {
    return infiniteActive() ? _maxNumLife : _numLife;
}

void LifeManager::setNumLife(int count) {
    count = std::clamp(count, 0, MOST_HEARTS);
    if (std::exchange(_numLife, count) != count) onSetLife();
}

void LifeManager::onSetLife() {
    save();
    if (_timer.active() && !canSpawnMoreLife()) restartTimer();
    startTimer();
    send(CHANGE, false);
}

void LifeManager::spendALife() {
    const bool costsNone = infiniteActive() && hasSpare();
    _spareInPlay = hasSpare() && !costsNone;
    if (costsNone) return;
    if (isLifeAtMax()) _lastReplenishTimestamp = timestamp();
    change(_numLife, std::max(_numLife - 1, 0));
    startTimer();
}

void LifeManager::addALife(int amount) {
    if (infiniteActive() || !canSpawnMoreLife()) return;
    setNumLife(int(std::min<std::int64_t>(_maxNumLife, _numLife + std::abs(std::int64_t(amount)))));
}

void LifeManager::addBeyondTheCap(int amount) {
    const int held = std::max(numLife(), _numLife);  // while hearts are unlimited, numLife() is the cap
    setNumLife(held + std::clamp(amount, 0, MOST_HEARTS));
}

void LifeManager::addALifeFromBoard() {
    if (infiniteActive()) return;
    if (std::exchange(_spareInPlay, false) || canSpawnMoreLife()) change(_numLife, _numLife + 1);
    restAtCap();
}

void LifeManager::addALifeFromVideo() {
    if (infiniteActive()) return;
    if (canSpawnMoreLife()) {
        if (_videoAdTimeStamp == NEVER) _videoAdTimeStamp = timestamp();
        change(_numLife, _numLife + 1);
        if (!_timer.active()) restartTimer();
        _timeToSpawn = _replenishTime;
        restAtCap();
    }
    send(CHANGE, false);
}

// ---- the refill ----

void LifeManager::startTimer() {
    if (!_inited || _timer.active() || !(infiniteActive() || canSpawnMoreLife())) return;
    _lastTick = timestamp();
    _timer = everyMs(1000, [this] { onTimerUpdate(); });
}

// While hearts are unlimited, the timer keeps running, because their countdown is on screen.
void LifeManager::restAtCap() {
    if (!infiniteActive() && !canSpawnMoreLife()) stopTimer();
}

void LifeManager::restartTimer() {
    _timeToSpawn = _replenishTime;
    change(_lastReplenishTimestamp, timestamp());
    restAtCap();
}

void LifeManager::setInPlay(bool inPlay) {
    _inPlay = inPlay;
    if (!inPlay) startTimer();
}

void LifeManager::onTimerUpdate() {
    const Seconds lastTick = std::exchange(_lastTick, timestamp());
    if (_lastTick - lastTick > LONGEST_TICK) return catchUpSince(lastTick);
    restAtCap();
    if (canSpawnMoreLife() && --_timeToSpawn <= 0) {
        incrementLifeWithTimer(1);
        send(CHANGE, true);
    }
    send(CHANGE, false);
}

void LifeManager::incrementLifeWithTimer(int amount) {
    const bool stopsShort = _inPlay && _numLife + amount >= _maxNumLife;
    _numLife = stopsShort ? _maxNumLife - 1 : _numLife + amount;
    if (!stopsShort) send(LIFE_CHANGED_ON_TIMER, _numLife);
    restartTimer();
    if (stopsShort && !infiniteActive()) stopTimer();
}

void LifeManager::creditTimeSinceLastRefill(int countingUpTo) {
    const Seconds elapsed = std::max<Seconds>(timestamp() - _lastReplenishTimestamp, 0);
    if (const Seconds earned = elapsed / _replenishTime; earned > 0 && canSpawnMoreLife()) {
        _numLife = int(std::min<Seconds>(_numLife + earned, _maxNumLife));
        change(_lastReplenishTimestamp, timestamp() - elapsed % _replenishTime);
    }
    _timeToSpawn = _replenishTime - (_numLife < countingUpTo ? int(elapsed % _replenishTime) : 0);
    restAtCap();
    startTimer();
}

void LifeManager::catchUpSince(Seconds pause) {
    const Seconds counted = std::max<Seconds>(timestamp() - pause + _replenishTime - _timeToSpawn, 0);
    const Seconds earned = std::min<Seconds>(counted / _replenishTime, _maxNumLife - _numLife);
    if (earned > 0) {
        incrementLifeWithTimer(int(earned));
        change(_lastReplenishTimestamp, timestamp() - counted % _replenishTime);
    }
    if (counted > 0) _timeToSpawn = _replenishTime - (canSpawnMoreLife() ? int(counted % _replenishTime) : 0);
    restAtCap();
    if (infiniteActive() || !_inPlay || _numLife + 1 < _maxNumLife) startTimer();
    send(CHANGE, earned > 0);
}

void LifeManager::setReplenishTime(int seconds) {
    _replenishTime = std::max(seconds, 1);
    creditTimeSinceLastRefill(std::max(_maxNumLife, extendedCap().value_or(0)));
}

// Returns the seconds until the player has all hearts, or 0 if none is missing. During a level that has cost
// a heart, it also returns 0: the last missing heart grows back only after the level, and nobody knows when
// the level will end. But when the game is quitting, the level ends at once, so the time is known.
int LifeManager::timeToFullReSpawn() const {
    const bool waitsForALevel = _inPlay && !rt::runtime().quitting();
    if (_timeToSpawn == 0 || !canSpawnMoreLife() || waitsForALevel) return 0;
    return (_maxNumLife - _numLife - 1) * _replenishTime + _timeToSpawn;
}

// When a subscription ends, the player loses the hearts that were possible only with its higher cap.
void LifeManager::onSubscriptionChanged() {
    const GameConfig& game = Singleton::gameConfig();
    if (!extendedCap() && _maxNumLife > game.MAX_LIFE && numLife() > game.MAX_LIFE)
        setNumLife(game.MAX_LIFE + std::max(_numLife - _maxNumLife, 0));
    _maxNumLife = extendedCap().value_or(game.MAX_LIFE);
    setReplenishTime(shorterRefill().value_or(game.LIFE_REPLENISH_TIME));
    onSetLife();
}

// ---- unlimited hearts ----

bool LifeManager::infiniteActive() {
    if (!_infinite_purchased) return false;
    if (rt::now() < _infinite_expires_at) return true;
    if (!_inited) return false;  // the cap is not known yet
    _numLife = std::max(_numLife, _maxNumLife);
    _timeToSpawn = _replenishTime;
    set_infinite_purchased(false);
    stopTimer();
    return false;
}

void LifeManager::infiniteStart(rt::Milliseconds end) {
    set_infinite_expires_at(infiniteActive() ? std::max(end, _infinite_expires_at) : end);
    set_infinite_purchased(true);
    startTimer();
    send(CHANGE, false);
}

void LifeManager::set_infinite_expires_at(rt::Milliseconds time) {
    change(_infinite_expires_at, time);
    Singleton::user().set({WINDOW_ENDS}, time);
}

// Restores unlimited hearts from the player's state. They may have been bought before a reinstall, or may
// have ended too early because the clock was ahead.
void LifeManager::takeWindowFromPlayer() {
    const rt::Milliseconds end = Singleton::user().get({WINDOW_ENDS}).toInt64();
    if (end > rt::now() && (!_infinite_purchased || end > _infinite_expires_at)) infiniteStart(end);
}

// Reports an error if the unlimited hearts will end within five minutes even with this reward, because no
// reward should be that short.
void LifeManager::addInfiniteTime(rt::Milliseconds duration) {
    AUDIT.info("UL Reward claimed %s", TimeFormat::formatUnlimitedLivesReward(duration).c_str());
    const rt::Milliseconds end = (infiniteActive() ? _infinite_expires_at : rt::now()) + duration;
    if (end - rt::now() < SHORTEST_WINDOW)
        Singleton::crashUploader().uploadErrorCustomText(
            "Unlimited Lives reward is smaller than expected: " + std::to_string(duration) + " ms");
    infiniteStart(end);
}

int LifeManager::timeLeftForInfiniteSeconds() const {
    return _infinite_purchased ? int((_infinite_expires_at - rt::now()) / 1000) : 0;
}

bool LifeManager::isHappyHour() const {
    const auto features = BootstrapConfig::getFeaturesConfig();
    return features->ul_happy_hour_start <= double(rt::now()) &&
           double(rt::now() + SHORTEST_WINDOW) < features->ul_happy_hour_expiration;
}

void LifeManager::startHappyHour() {
    if (isHappyHour())
        infiniteStart(Value(BootstrapConfig::getFeaturesConfig()->ul_happy_hour_expiration).toInt64());
}

bool LifeManager::infiniteAvailableForFirstPurchase() const {
    const auto features = BootstrapConfig::getFeaturesConfig();
    if (isHappyHour() || !features->ul_first_purchase_enabled) return false;
    User& user = Singleton::user();
    return rt::now() <= user.getInstallTimestamp() * 1000 + features->ul_first_purchase_timeframe * DAY &&
           user.unlockedLevelId() >= features->ul_first_purchase_level_req &&
           _infinite_purchased_at <= NEVER && !user.isPayer();
}

bool LifeManager::infiniteAvailableForPurchaseBonus(double skuValue) const {
    const auto features = BootstrapConfig::getFeaturesConfig();
    if (isHappyHour() || !features->ul_purchase_bonus_enabled) return false;
    const bool isCoolingDown =
        _infinite_purchased_at > NEVER &&
        rt::now() < _infinite_purchased_at + features->ul_purchase_bonus_cooldown * DAY;
    return !isCoolingDown && skuValue >= features->ul_purchase_bonus_min_value;
}

void LifeManager::onCurrencyPurchaseComplete(const CurrencyPurchase& outcome) {
    if (!outcome.success) return;
    const auto rebalance = HeartRebalanceConfigVO::get();
    const double usualEnd = double(rt::now()) + BootstrapConfig::getFeaturesConfig()->ul_bonus_ms;
    const bool hasItsOwnEnd = rebalance->enabled && rebalance->maxAmount > 0;
    infiniteStart(Value(hasItsOwnEnd ? rebalance->maxAmount : usualEnd).toInt64());
}

// ---- texts ----

std::string LifeManager::timeToSpawnFormatted() const {
    if (!canSpawnMoreLife()) return Singleton::textManager().getText("full");
    return TimeFormat::formatTimeAbvSimplified(_timeToSpawn);
}

std::string LifeManager::timeLeftForInfinite() const {
    return _infinite_purchased ? TimeFormat::formatTimeAbvSimplified(timeLeftForInfiniteSeconds()) : "--:--";
}

std::string LifeManager::desc() {
    using rt::StringUtil::replace;
    if (infiniteActive() && _timer.active())
        return replace("Infinite life. %v0 seconds left", timeLeftForInfiniteSeconds());
    return replace(_timer.active() ? "%v0 Life %v1 seconds left" : "%v0 Life", _numLife, _timeToSpawn);
}

// ---- the saved record ----

void LifeManager::save() {
    Singleton::gs().persistence().persist(*this);
}

Value LifeManager::persist(std::string_view) {
    return Value::object({{"numLife", _numLife},
                          {"lastReplenishTimestamp", _lastReplenishTimestamp},
                          {"_infinite_expires_at", _infinite_expires_at ? _infinite_expires_at : NEVER},
                          {"_infinite_purchased", _infinite_purchased},
                          {"_infinite_purchased_at", _infinite_purchased_at ? _infinite_purchased_at : NEVER},
                          {"_video_ad_timestamp", _videoAdTimeStamp}});
}

void LifeManager::recover(std::string_view, int, const Value& blob) {
    constexpr std::int64_t FAR_FUTURE = 1LL << 50;
    const auto moment = [&](std::string_view key) {
        return std::clamp<std::int64_t>(blob[key].toInt64(), NEVER, FAR_FUTURE);
    };
    _numLife = std::clamp(blob["numLife"].toInt(), 0, MOST_HEARTS);
    _lastReplenishTimestamp = moment("lastReplenishTimestamp");
    _videoAdTimeStamp = moment("_video_ad_timestamp");
    _infinite_purchased = blob["_infinite_purchased"].toBool();

    const bool hasBothTimes =
        blob["_infinite_expires_at"].isNumber() && blob["_infinite_purchased_at"].isNumber();
    _infinite_expires_at = hasBothTimes ? moment("_infinite_expires_at") : NEVER;
    _infinite_purchased_at = hasBothTimes ? moment("_infinite_purchased_at") : NEVER;
}

}  // namespace game
