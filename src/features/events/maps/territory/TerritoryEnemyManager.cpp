#include "features/events/maps/territory/TerritoryEnemyManager.h"

#include "data/MathUtil.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "runtime/Runtime.h"
#include "services/assets/AssetManager.h"
#include "services/bus/EventNotifications.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "ui/ProgressBar.h"

namespace game {
namespace {

using namespace NotificationType;
using Progress = UserEventProgressVO;
using Rules = EventTerritoryDef;

const DeviceMoments LATELY{"com.fernlight.match.controller.TerritoryEnemyManager",
                           {{"offlineTime", When::Noted}}};
constexpr std::string_view ROCKING_ICON = "nubbley_stun_asset";

rt::Image* iconOf(const rt::Weak<ProgressBar>& bar) {
    return bar ? bar.get()->find<rt::Image>("_finalBarIcon") : nullptr;
}

}  // namespace

void TerritoryEnemyManager::build() {
    Object::build();
    _registration = Singleton::gs().persistence().registerObject(*this);
}

const EventDef* TerritoryEnemyManager::market() const {
    const EventDef* event = Singleton::eventManager().getEvent(_eventId);
    return event && event->territory && !event->expired ? event : nullptr;
}

// ---- a round ----

void TerritoryEnemyManager::init() {
    if (!market()) return;
    const Progress progress = market()->progress();
    _trucksAcquired += Rules::countOwnedBy(progress, Rules::OWNER_RIVAL);
    _roundOver = progress.claimedGoals.size() == market()->getGoals().size();
    if (_roundOver) return;
    startTimer();
    save();
    _listening.end();
    _listening.on(bus(), ACTIVATE, [this] { onActivate(); });
    _listening.on(bus(), DEACTIVATE, [this] { onDeactivate(); });
    _listening.on(bus(), STUN_ENEMY, [this] { onStun(); });
    _listening.on(bus(), ALL_NODES_COMPLETED, [this] { endRound(); });
}

void TerritoryEnemyManager::dispose() {
    endRound();
}

void TerritoryEnemyManager::endRound() {
    _timer.cancel();
    _listening.end();
    _roundOver = true;
    _timesStunned = 0;
    resetValues();
    save();
}

void TerritoryEnemyManager::resetValues() {
    _offlineTime = _currentTime = _stunTime = 0;
    _cachedNode = rt::Value::object();
}

// ---- the clock ----

void TerritoryEnemyManager::startTimer() {
    _timer.cancel();
    _timer = everyMs(timeRate, [this] { onTimer(); });
}

void TerritoryEnemyManager::onTimer() {
    if (!market()) {
        _timer.cancel();
        return _listening.end();
    }
    if (_stunTime > 0) {
        _stunTime = std::max(_stunTime - timeRate, 0.0);
        if (_stunTime == 0) save();
        return updateProgressBar();
    }
    _currentTime += timeRate;
    updateProgressBar();
    if (const double cycle = market()->territory->onlineCaptureTime; !(cycle > 0) || _currentTime < cycle)
        return;
    _currentTime = 0;
    if (_progressBar) bus().send(RESET_ENEMY_PROGRESS_BAR);
    onlineCapture();
    save();
}

void TerritoryEnemyManager::onStun() {
    if (!market()) return;
    _stunTime += market()->territory->stunDuration;
    ++_timesStunned;
    save();
}

void TerritoryEnemyManager::onDeactivate() {
    if (!_timer.active()) return;
    _timer.cancel();
    save();
}

void TerritoryEnemyManager::onActivate() {
    if (_timer.active()) return;
    catchUp();
    startTimer();
    save();
}

// Subtracts the time spent stunned from the player's absence: a stunned rival captures nothing.
void TerritoryEnemyManager::catchUp() {
    if (_offlineTime == 0) return;
    const double satOut = std::clamp(EventClock::now() - _offlineTime, 0.0, std::max(_stunTime, 0.0));
    _stunTime -= satOut;
    _offlineTime += satOut;
    if (_stunTime <= 0) checkOfflineCapture();
}

// ---- captures ----

void TerritoryEnemyManager::checkOfflineCapture() {
    const double now = EventClock::now(), since = std::exchange(_offlineTime, now);
    if (!market() || since == 0 || !(market()->territory->offlineCaptureTime > 0)) return;
    double owed = std::max(now - since, 0.0) / market()->territory->offlineCaptureTime;
    if (owed < 1) _currentTime += market()->territory->onlineCaptureTime * owed;
    while (owed >= 1 && capture()) --owed;
}

void TerritoryEnemyManager::onlineCapture() {
    capture();
}

bool TerritoryEnemyManager::capture() {
    Progress progress = Progress::of(_eventId);
    const std::optional<std::size_t> index = getTerritoryNode(progress);
    if (!index) return false;
    rt::Value& node = progress.territoryNodes[*index];
    if (node["owner"] == Rules::OWNER_YOU) --progress.count;
    node.set("owner", Rules::OWNER_RIVAL);
    if (const auto level = market()->territory->getLevelForEnemy(*market(), progress))
        node.set("level", *level);
    progress.save();
    _cachedNode = node;
    ++_trucksAcquired;
    bus().send(CAPTURE_ENEMY, int(*index));
    return true;
}

bool TerritoryEnemyManager::isAtItsCap(const Progress& progress) const {
    return !market() || 100 * Rules::countOwnedBy(progress, Rules::OWNER_RIVAL) >=
                            market()->territory->maxControlPercentage * std::ssize(progress.territoryNodes);
}

// Never chooses the node just won, or the one that the player is playing. With weights, an empty node is
// twice as likely as one of the player's.
std::optional<std::size_t> TerritoryEnemyManager::getTerritoryNode(const Progress& progress) const {
    if (isAtItsCap(progress)) return {};
    const std::string_view method = market()->territory->enemyTruckSelection;
    const int played = Singleton::user().currentLevelId();
    const auto weightOf = [method, played](const rt::Value& node) {
        if (node["owner"] == Rules::OWNER_RIVAL || node["recentlyClaimed"].toBool() ||
            node["level"] == played)
            return 0;
        return method == WEIGHT_SELECTION ? node["owner"].toInt() : int(method == RANDOM_SELECTION);
    };
    return rt::MathUtil::rouletteSelectFromArray(rt::runtime().random(), progress.territoryNodes, weightOf);
}

// ---- the rival's bar ----

void TerritoryEnemyManager::setProgressBar(ProgressBar& bar) {
    _progressBar = bar;
    _iconShown.clear();
    updateProgressBar();
}

void TerritoryEnemyManager::updateProgressBar() {
    if (!_progressBar || !market()) return;
    const double cycle = market()->territory->onlineCaptureTime;
    const bool works = cycle > 0 && !isAtItsCap(market()->progress());
    _progressBar.get()->setPercentProgress(works ? _currentTime * 100 / cycle : 0);

    rt::Image* icon = iconOf(_progressBar);
    const auto looks = market()->popups["progressBar"]["images"].elements();
    if (!icon || looks.size() < 2) return;
    const rt::Value& look = looks[_stunTime > 0];
    const auto scale = float(look["scale"].toDouble());
    const bool wasRocking = rt::isTweening(*icon);
    // Leaves an unchanged icon alone: its texture may already be freed while the popup closes for a level.
    if (std::exchange(_iconShown, look["image"].toString()) != look["image"].text()) {
        icon->setTexture(Singleton::assetManager().getTexture(look["image"].text()));
        icon->setScale(-scale, scale);
    }
    if (_stunTime > 0 && look["image"].text() == ROCKING_ICON && !wasRocking) rockIcon(0.1f);
}

void TerritoryEnemyManager::rockIcon(float angle) {
    rt::Image* icon = iconOf(_progressBar);
    if (!icon) return;
    if (_stunTime <= 0) return void(tween(*icon, 0.5).rotation(0).ease(rt::ease::Linear));
    tween(*icon, 1).rotation(angle).ease(rt::ease::Linear).then([this, angle] { rockIcon(-angle); });
}

// ---- saving ----

// Also saves the current time: if the game crashes, the player's absence begins with the last save.
void TerritoryEnemyManager::save() {
    if (!_roundOver) _offlineTime = EventClock::now();
    if (!_registration.key().empty()) _registration.persist();
}

rt::Value TerritoryEnemyManager::persist(std::string_view) {
    return rt::Value::object({{"offlineTime", _offlineTime},
                              {"currentTime", _currentTime},
                              {"stunTime", _stunTime},
                              {"cachedNode", _cachedNode}});
}

void TerritoryEnemyManager::recover(std::string_view, int, const rt::Value& blob) {
    _offlineTime = blob["offlineTime"].toDouble();
    _currentTime = blob["currentTime"].toDouble();
    _stunTime = blob["stunTime"].toDouble();
    _cachedNode = blob["cachedNode"];
    catchUp();
}

}  // namespace game
