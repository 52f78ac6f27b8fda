#include "features/level/boosters/UnlimitedBoosterManager.h"

#include "features/collections/CollectibleManager.h"
#include "features/rewards/Rewards.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr rt::Milliseconds TIME_RATE = 1000;

const DeviceMoments HOURS{"com.fernlight.match.controller.UnlimitedBoosterManager", {{"*", When::Noted}}};

}  // namespace

UnlimitedBoosterManager& Singleton::unlimitedBoosterManager() {
    return service<UnlimitedBoosterManager>();
}

void UnlimitedBoosterManager::injectDependencies(ServicesManager&) {
    _activated = boosterConfig()->unlimited_boosters.active;
    _levelGate = boosterConfig()->unlimited_boosters.level_gate;
    _registration = Singleton::gs().persistence().registerObject(*this);
    if (!_activated) updateUserCollection();
    takeFromPlayer();

    on(bus(), NotificationType::ACTIVATE, [this] { onActivate(); });
    on(bus(), NotificationType::DEACTIVATE, [this] { _timer.cancel(); });
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { takeFromPlayer(); });
    once(bus(), NotificationType::UPDATE_UNLIMITED_DELTA, [] {
        bus().send(NotificationType::GS_CONFIG_CHANGE);
        Singleton::collectibleManager().init();
    });
}

Config<UnlimitedBoosterConfigVO> UnlimitedBoosterManager::boosterConfig() const {
    return UnlimitedBoosterConfigVO::get();
}

bool UnlimitedBoosterManager::levelGatePassed() const {
    return _activated && Singleton::user().unlockedLevelId() >= _levelGate;
}

bool UnlimitedBoosterConfigVO::levelGatePassed() {
    return Singleton::unlimitedBoosterManager().levelGatePassed();
}

// ---- giving time ----

std::optional<UnlimitedBoosterConfigVO::Booster> UnlimitedBoosterManager::kindNamed(Text name) const {
    const Config<UnlimitedBoosterConfigVO> config = boosterConfig();
    for (const auto& [rewardName, kind] : config->unlimited_boosters.type)
        if (name == rewardName || name == kind.name) return kind;
    return std::nullopt;
}

void UnlimitedBoosterManager::grant(Text name, rt::Milliseconds duration) {
    const auto kind = kindNamed(name);
    if (!kind) return;
    const bool runs = isActive(kind->name);
    const rt::Milliseconds from = runs ? *getTime(kind->name) : rt::now();
    const rt::Milliseconds latest = kind->cap > 0 ? rt::now() + rt::Milliseconds(kind->cap) : from + duration;
    const rt::Milliseconds until = std::max(from, std::min(from + duration, latest));

    if (!checkProperty(kind->name)) setActiveBooster(kind->name, {kind->name, rt::now(), until});
    runs ? addTime(kind->name, until) : setActive(kind->name, until);
    startTimer();
    updateUserCollection();
}

void UnlimitedBoosterManager::CRMUnlimitedGift(Text rewardName, rt::Milliseconds amount) {
    const RewardDef gift = parseGSReward(rt::Value::object({{"name", rewardName}, {"amount", amount}}));
    Singleton::rewardGeneralSystem().claimRewards({gift}, "CRM", Tracking::Off);
}

void UnlimitedBoosterManager::setActive(Text boosterName, rt::Milliseconds until) {
    UnlimitedBooster& booster = recordOf(boosterName);
    booster.activated = true;
    addToBoosterArray(booster);
    addTime(boosterName, until);
}

void UnlimitedBoosterManager::addTime(Text boosterName, rt::Milliseconds until) {
    UnlimitedBooster& booster = recordOf(boosterName);
    booster.expirationTime = until;
    booster.calculateInternalTime();
    save();
}

// ---- the records ----

UnlimitedBooster& UnlimitedBoosterManager::recordOf(Text boosterName) {
    const auto found = _activeBoosters.find(boosterName);
    rt::require(found != _activeBoosters.end(), "that booster never was unlimited");
    return found->second;
}

void UnlimitedBoosterManager::setActiveBooster(Text boosterName, const UnlimitedBooster& booster) {
    _activeBoosters[std::string(boosterName)] = booster;
}

void UnlimitedBoosterManager::addToBoosterArray(const UnlimitedBooster& booster) {
    if (!std::ranges::count(_boosters, booster.name)) _boosters.push_back(booster.name);
}

void UnlimitedBoosterManager::replaceBoosterArray(const UnlimitedBooster& booster) {
    if (std::ranges::count(_boosters, booster.name)) setActiveBooster(booster.name, booster);
}

bool UnlimitedBoosterManager::isActive(Text boosterName) const {
    const auto found = _activeBoosters.find(boosterName);
    return found != _activeBoosters.end() && found->second.activated &&
           found->second.expirationTime > rt::now();
}

std::optional<rt::Milliseconds> UnlimitedBoosterManager::getTime(Text boosterName) const {
    const auto found = _activeBoosters.find(boosterName);
    return found == _activeBoosters.end() ? std::nullopt : std::optional(found->second.expirationTime);
}

// ---- counting down ----

void UnlimitedBoosterManager::startTimer() {
    if (!_timer.active()) _timer = everyMs(TIME_RATE, [this] { announceTimes(); });
}

void UnlimitedBoosterManager::onActivate() {
    announceTimes();
    if (!_boosters.empty()) startTimer();
}

void UnlimitedBoosterManager::announceTimes() {
    for (const std::string& name : std::vector(_boosters)) {
        UnlimitedBooster& booster = recordOf(name);
        booster.calculateInternalTime();
        if (booster.internalTimer <= 0) {
            runOut(booster);
        } else {
            UnlimitedBoosterView::updateInventoryInfiniteBoosterTime(booster);
            UnlimitedBoosterView::updatePreLevelInfiniteBoosterTime(booster);
        }
    }
    if (_boosters.empty()) _timer.cancel();
}

void UnlimitedBoosterManager::runOut(UnlimitedBooster& booster) {
    booster.activated = false;
    removeFromBoosterArray(booster);
    updateUserCollection();
    UnlimitedBoosterView::removeInfiniteBoosterFromInventory(booster.name);
    UnlimitedBoosterView::removeInfiniteBoosterFromPreLevel(booster.name);
}

// ---- saving ----

// recover() calls this even before the object is registered. There is no key yet then, so nothing is saved.
void UnlimitedBoosterManager::save() {
    if (!_registration.key().empty()) _registration.persist();
}

void UnlimitedBoosterManager::updateUserCollection() {
    save();
    Singleton::user().updateInfiniteBoosters(savedFormsOver(rt::Value::object()));
}

rt::Value UnlimitedBoosterManager::savedFormsOver(rt::Value others) const {
    for (const auto& [name, booster] : _activeBoosters) others.set(name, booster.convertToObject());
    return others;
}

rt::Value UnlimitedBoosterManager::persist(Text) {
    return savedFormsOver(_dormant);
}

// The player's own record may come from the backend, and have more time left than this device has saved.
void UnlimitedBoosterManager::takeFromPlayer() {
    rt::Value longer = Singleton::user().unlimitedBoosters();
    for (const auto& [name, booster] : _activeBoosters)
        if (longer[name]["boosterExpirationTime"].toInt64() <= booster.expirationTime) longer.remove(name);
    if (_activated && !longer.empty()) recover({}, 0, longer);
}

void UnlimitedBoosterManager::recover(Text, int, const rt::Value& blob) {
    if (!_activated) {
        _dormant = blob;
        return;
    }
    for (const auto& [name, saved] : blob.members()) {
        const rt::Milliseconds until =
            std::max<rt::Milliseconds>(saved["boosterExpirationTime"].toInt64(), 0);
        const UnlimitedBooster booster(name, rt::now(), until, until > rt::now());
        setActiveBooster(name, booster);
        if (!booster.activated) continue;
        addToBoosterArray(booster);
        startTimer();
    }
    updateUserCollection();
}

}  // namespace game
