#include "features/heist/HeistManager.h"

#include "features/heist/HeistRecord.h"
#include "features/heist/doors/RewardSystem.h"
#include "features/rewards/Rewards.h"
#include "runtime/clock/TimeSource.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/HeistNotifications.h"
#include "services/bus/QuestNotifications.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"

namespace game {

using namespace NotificationType;
using namespace UserData;

namespace {

constexpr rt::Milliseconds TICK = 1000;
constexpr std::string_view BAG = "heist_bag";

}  // namespace

HeistManager& Singleton::heistManager() {
    return service<HeistManager>();
}

void HeistManager::injectDependencies(ServicesManager&) {
    _events = rt::make<HeistEvents>();
    _specialMoments = rt::make<HeistSpecialMoments>();
    if (heistConfigVO()->rewardSystem == HeistConfigVO::REWARD_SYSTEM_FIXED)
        _rewardSystem = rt::make<FixedRewardSystem>(*this);
    else
        _rewardSystem = rt::make<RandomRewardSystem>(*this);
    _totalTime = heistRecord().get(DM_TOTAL_TIME).toInt64();
    _run = rt::make<HeistStateManager>(*this);
    _run->heistPersistable().recoverFeatureState();

    on(bus(), DEACTIVATE, [this] { _timer.end(), keepTime(); });
    on(bus(), ACTIVATE, [this] { startTimer(); });
    on(bus(), EXITING, [this] { keepTime(); });
    startTimer();
}

IRewardSystem& HeistManager::rewardSystem() const {
    return *_rewardSystem;
}

bool HeistManager::isHeistActive() const {
    const auto config = heistConfigVO();
    return config->active && Singleton::user().unlockedLevelId() >= config->levelGate;
}

// ---- the free run, and the time ----

// Never longer than the full wait, even if the clock was wrong when the last free run was taken.
double HeistManager::freeHeistTimeLeft() const {
    return double(std::min(freeHeistTime() - rt::now(), heistConfigVO()->freeHeistResetTime)) / 1000;
}

rt::Milliseconds HeistManager::freeHeistTime() const {
    return heistRecord().get(DM_FREE_EQUIPMENT_TIME).toInt64();
}

void HeistManager::startTimer() {
    _timer.end();
    _timer.everyMs(TICK, [this] {
        _run->heistPersistable().lastTimeSaved = rt::now();
        _totalTime += TICK;
    });
}

void HeistManager::keepTime() {
    StateMapper record = heistRecord();
    record.set(DM_HEIST_LAST_SAVED_TIME, rt::now());
    record.set(DM_TOTAL_TIME, _totalTime);
    _run->heistPersistable().lastTimeSaved = rt::now();
    _run->heistPersistable().saveFeatureState();
}

// ---- a run ----

bool HeistManager::startHeist() {
    if (_run->isOpen()) return true;
    if (isWinPopupOwed()) awardBounty();

    const auto config = heistConfigVO();
    const bool isFree = isFreeEquipmentAvailable();
    User& user = Singleton::user();
    if (!isFree && user.getCurrencyBalance(BAG) < config->entryEquipmentCost) return false;
    Singleton::gs().saveSoon();  // one save must hold both the payment and the new run
    Singleton::trackingManager().heistStart(isFree);

    if (isFree) {
        heistRecord().set(DM_FREE_EQUIPMENT_TIME, rt::now() + config->freeHeistResetTime);
        keepTime();
    } else if (!user.spendCurrency(config->entryEquipmentCost, BAG)) {
        return false;
    }
    openTheBooks();
    _run->begin();
    user.recordPopupShownTime("HeistFTUE");  // so that home does not introduce the heist any more
    bus().send(NotificationType::QUEST_STEP, {"Heist", "plays"});
    return true;
}

void HeistManager::finishHeist(bool lose) {
    if (!_run->isOpen()) return;
    closeTheBooks(lose);
    Singleton::soundManager().stopMusic();
    const auto stinger =
        lose ? Sounds::SOUND_HEIST_STINGER_LOSE_POPUP : Sounds::SOUND_HEIST_STINGER_WIN_POPUP;
    SoundNotification::play(stinger);
}

void HeistManager::openTheBooks() {
    StateMapper record = heistRecord();
    for (const Key counter : {DM_TOTAL_TIME, DM_SPEND, DM_KEEP_PLAYING_TIER, DM_KEEP_PLAYING_COUNT})
        record.set(counter, 0);
    record.set(DM_START_TIME, rt::now());
    record.set(DM_FILTERS, heistConfigVO()->filters);
    record.set(DM_LAST_ASSETS_LOADED,
               rt::Value::object({{"skin", skinScene()}, {"armaturesSkins", rt::writeRecord(armatures())}}));
    _totalTime = 0;
    setCurrentFloorLevel(1);
    _bounty.clear();
}

void HeistManager::closeTheBooks(bool lose) {
    StateMapper record = heistRecord();
    Singleton::gs().saveSoon();
    Singleton::trackingManager().heistProgress(rt::Value::object({{"lose", lose},
                                                                  {"floor", getCurrentFloorLevel()},
                                                                  {"maxFloor", heistConfigVO()->maxVaults},
                                                                  {"totalTime", _totalTime},
                                                                  {"coinsSpend", record.get(DM_SPEND)}}));
    autoPlay = false;
    record.set(DM_PREVIOUS_CURRENT_SCORE, getCurrentFloorLevel());
    record.set(DM_LOSE_LAST, lose);
    record.set(DM_FILTERS, rt::Value::object());
    record.set(DM_LAST_ASSETS_LOADED, rt::Value::object());
    _run->end();
    bus().send(HEIST_SET_END_STATE);
}

void HeistManager::settleWonRun() {
    winPopupShouldBeShown(true);
    closeTheBooks(false);
}

bool HeistManager::lostLastVault() const {
    return heistRecord().get(DM_LOSE_LAST).toBool();
}

int HeistManager::previousHeistLostInVault() const {
    return heistRecord().get(DM_PREVIOUS_CURRENT_SCORE).toInt();
}

double HeistManager::animationSpeedUp() const {
    return autoPlay ? heistConfigVO()->animationSpeedUp : 1;
}

// ---- floors ----

int HeistManager::getCurrentFloorLevel() const {
    const int floor = heistRecord().get(DM_CURRENT_FLOOR).toInt();
    return floor < 1 || floor > heistConfigVO()->maxVaults ? 1 : floor;
}

void HeistManager::setCurrentFloorLevel(int floor) {
    if (floor >= 1 && floor <= heistConfigVO()->maxVaults) heistRecord().set(DM_CURRENT_FLOOR, floor);
}

void HeistManager::advanceFloor() {
    setCurrentFloorLevel(getCurrentFloorLevel() + 1);
    unloadNotWonCollectibles();
    bus().send(NotificationType::QUEST_STEP, {"Heist", "vault"});
}

bool HeistManager::isOnLastFloor() const {
    return getCurrentFloorLevel() == heistConfigVO()->maxVaults;
}

bool HeistManager::isGoldenVault() const {
    return _events->isGoldenVault(currentEventIndex(), getCurrentFloorLevel());
}

bool HeistManager::isNextVaultGoldenVault() const {
    return _events->isGoldenVault(currentEventIndex(), getCurrentFloorLevel() + 1);
}

bool HeistManager::isAvoidVossberg() const {
    return std::ranges::count(heistConfigVO()->avoidVossberg, getCurrentFloorLevel()) > 0;
}

// ---- the loot ----

std::optional<RewardDef> HeistManager::getDoorReward(bool goldenVault, bool avoidVossberg, bool forceVossberg,
                                                     std::vector<int>* excludeRewards,
                                                     bool calculateNewReward) const {
    const auto found = _rewardSystem->getDoorReward(goldenVault, avoidVossberg, forceVossberg, excludeRewards,
                                                    calculateNewReward);
    if (!found) return std::nullopt;
    RewardDef reward{found->type, found->name, found->asset, found->amount};
    reward.rarity = found->rarity;
    return reward;
}

double HeistManager::openBounty(Text rewardName) const {
    if (!_run->isOpen() && !isWinPopupOwed()) return 0;
    const auto found = std::ranges::find(_bounty, rewardName, &RewardDef::name);
    return found == _bounty.end() ? 0 : found->amount;
}

void HeistManager::addRewardToBounty(const RewardDef& reward) {
    lastReward = reward.name;
    const auto same = std::ranges::find_if(
        _bounty, [&](const RewardDef& won) { return won.name == reward.name && won.type == reward.type; });
    same == _bounty.end() ? void(_bounty.push_back(reward)) : void(same->amount += reward.amount);
}

rt::Value HeistManager::getBountyData() const {
    return rt::writeRecord(_bounty);
}

void HeistManager::setBountyData(const Rewards& rewards) {
    _bounty.insert(_bounty.end(), rewards.begin(), rewards.end());
    bus().send(HEIST_BOUNTY_UPDATED);
}

Rewards HeistManager::awardBounty() {
    if (!isWinPopupOwed()) return {};
    Singleton::gs().saveSoon();  // one save must hold both the loot and the mark that it was paid
    const Rewards won = std::exchange(_bounty, {});
    winPopupShouldBeShown(false);
    return Singleton::rewardGeneralSystem().claimRewards(won, "Heist", Tracking::On);
}

// ---- seasons ----

std::string HeistManager::getSeasonalKey() const {
    const std::string season = getSeasonIndex();
    return season.empty() ? "" : std::string(HEIST_SEASON_SUFFIX) + season;
}

std::vector<std::string> HeistManager::getCurrentEventFeaturedRewards() const {
    return _events->getFeaturedRewards(currentEventIndex());
}

bool HeistManager::lastSeasonCoverViewed() const {
    return heistRecord().get(DM_LAST_HEIST_SEASON_COVER_VIEWED).toInt() == currentEventIndex();
}

}  // namespace game
