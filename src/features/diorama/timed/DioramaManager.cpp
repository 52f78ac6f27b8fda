#include "features/diorama/timed/DioramaManager.h"

#include "features/diorama/timed/StickersPack.h"
#include "features/rewards/Reward.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/LocalPersist.h"
#include "services/player/SavedMembers.h"

#include <algorithm>

namespace game {
namespace {

using namespace DioramaRecord;
using namespace NotificationType;
using rt::Value;

constexpr int FIRST_DOWNLOADED_DIORAMA = 4;  // earlier dioramas come with the game

const DeviceMoments SCENES{"com.fernlight.match.controller.DioramaUnlockedPersistence", {{"*", When::Noted}}};

class StickerReward : public Reward {
public:
    StickerReward(RewardDef def, std::string_view origin) : Reward(std::move(def), origin) { auditByName(); }

private:
    int userValue() const override {
        return Singleton::dioramaManager().getUnlockedStickers().has(_def.name);
    }
    void awardToUser() override { Singleton::dioramaManager().unlockSticker(_def.name); }
};

const RewardClasses::Entry ENTRY{Rewarder::REWARD_STICKER, makeReward<StickerReward>};

}  // namespace

DioramaUnlockedPersistence::DioramaUnlockedPersistence() {
    _handle = Singleton::gs().persistence().registerObject(*this);
}

void DioramaUnlockedPersistence::persistUnlockedDioramas(const Value& dioramas) {
    _dioramas = dioramas;
    Singleton::gs().persistence().persist(*this);
}

void DioramaUnlockedPersistence::recover(std::string_view, int, const Value& blob) {
    _dioramas = get(DIORAMAS);
    // Ignores this device's copy if the star form saved last, or if the player's record has no dioramas.
    if (get(LAST_SAVED_TIME).toInt64() != 0 || !_dioramas.isObject()) return;
    for (const auto& [id, entry] : blob.members()) {
        for (const auto& [key, value] : entry.members())
            if (!_dioramas[id].has(key)) _dioramas.set({id, key}, value);
    }
    set(DIORAMAS, _dioramas);
}

DioramaManager& Singleton::dioramaManager() {
    return service<DioramaManager>();
}

DioramaManager::DioramaManager() = default;
DioramaManager::~DioramaManager() = default;

void DioramaManager::injectDependencies(ServicesManager&) {
    if (DioramaProgressionSettings::get().enabled) return;
    _persistence.emplace();
    takeOverFromStarForm();
    const bool isNew = !getUnlockedDioramas().isObject();
    readDioramas();
    if (isNew || !currentDiorama()) {
        clearAllUnlockedStickers();
        clearAllUnlockedDioramas();
        setFtueShown(false);
        if (const DioramaDef* first = getDioramaById(1)) unlockDiorama(*first);
        setCurrentDioramaId(1);
    }
    applyTimetable(States::Stay);
    on(bus(), STATE_RECOVER_COMPLETED, [this] { onStateReplaced(); });
}

// Grants the rewards that the star form left pending. Those of the timed form have already been granted.
void DioramaManager::takeOverFromStarForm() {
    if (get(LAST_SAVED_TIME).toInt64() != 0) {
        const Rewards owed = pendingRewards();
        setPendingRewards({});
        Singleton::rewardGeneralSystem().claimRewards(owed, Rewarder::SRC_DIORAMA_COMPLETE);
        if (get(FTUE_SHOWN).isNothing()) setFtueShown(false);
    }
    set(LAST_SAVED_TIME, 0);
}

void DioramaManager::readDioramas() {
    const Config<DioramaConfigVO> config = DioramaConfigVO::get();
    for (const DioramaDef& configured : config->dioramas) {
        DioramaDef& def = _dioramas.emplace_back(configured);
        if (def.startTime < 0)
            def.startTime = getUnlockedDioramas()[std::to_string(def.id)]["startTime"].toInt64(-1);
        def.state = rt::make<DioramaState>(def);
        def.state->init();
        _allStickersIds.insert(_allStickersIds.end(), def.stickers.begin(), def.stickers.end());
    }
}

void DioramaManager::applyTimetable(States states) {
    const Value cheat = Singleton::localPersist().localData().dioramas;
    if (cheat.empty()) return;
    const rt::Milliseconds length = cheat["dioramaActiveTime"].toInt64() * 60'000;
    for (DioramaDef& def : _dioramas) {
        if (def.id < FIRST_DOWNLOADED_DIORAMA) continue;
        def.changeActiveTime(length);
        def.changeStartTime(cheat["startTime"].toInt64() + (def.id - FIRST_DOWNLOADED_DIORAMA) * length);
        if (states == States::Reset) def.state->resetState();
    }
}

void DioramaManager::onStateReplaced() {
    takeOverFromStarForm();
    for (DioramaDef& def : _dioramas) def.state->init();
    setPendingRewards({});
    getStickersPackRewardsPool().rollRewards();
}

// ---- dioramas ----

std::vector<DioramaDef*> DioramaManager::getDioramas(Among among) {
    std::vector<DioramaDef*> found;
    for (DioramaDef& def : _dioramas)
        if (among == Among::All || (def.enabled && def.startTime <= rt::now())) found.push_back(&def);
    return found;
}

DioramaDef* DioramaManager::getDioramaById(int id) {
    const auto found = std::ranges::find(_dioramas, id, &DioramaDef::id);
    return found == _dioramas.end() ? nullptr : &*found;
}

int DioramaManager::currentDioramaId() {
    const int saved = get(CURRENT).toInt();
    return getDioramaById(saved) ? saved : 1;
}

void DioramaManager::setCurrentDioramaId(int id) {
    if (std::ranges::count(getDioramas(Among::Active), id, &DioramaDef::id)) {
        set(CURRENT, id);
        Singleton::trackingManager().dioramaStart(*getDioramaById(id));
        getStickersPackRewardsPool().rollRewards();
    }
    bus().send(DIORAMA_NEW_ID);
}

DioramaDef* DioramaManager::nextDiorama(Among among) {
    for (DioramaDef* def : getDioramas(among))
        if (def->id > currentDioramaId() && def->enabled && !isDioramaComplete(*def) &&
            isDioramaDownloaded(*def))
            return def;
    return nullptr;
}

bool DioramaManager::isDioramaDownloaded(const DioramaDef& def) {
    if (def.id < FIRST_DOWNLOADED_DIORAMA || _dioramasDownloaded.contains(def.id)) return true;
    return def.isDownloaded() && _dioramasDownloaded.insert(def.id).second;
}

bool DioramaManager::isDioramaComplete(const DioramaDef& def, Judged judged) const {
    if (judged == Judged::OnlyStickers) return def.state->hasAllStickers();
    return def.state->currentState() != DioramaState::DIORAMA_STATE_INCOMPLETE;
}

bool DioramaManager::isDioramaClaimed(const DioramaDef& def) const {
    return getUnlockedDioramas()[std::to_string(def.id)]["claimedAt"].toInt64() != 0;
}

void DioramaManager::unlockDiorama(const DioramaDef& def) {
    const std::string key = std::to_string(def.id);
    if (!getUnlockedDioramas()[key].has("unlockedAt"))
        set(DIORAMAS, getUnlockedDioramas().set({key, "unlockedAt"}, rt::now()));
}

Rewards DioramaManager::claimDioramaRewards(const DioramaDef& def) {
    const std::string key = std::to_string(def.id);
    Value dioramas = getUnlockedDioramas();
    if (!dioramas.has(key) || isDioramaClaimed(def)) return {};

    // Keeps the start time; without it the countdown would never run again after a restart.
    Value entry = Value::object({{"claimedAt", rt::now()}});
    entry.set("unlockedAt", dioramas[key]["unlockedAt"]).set("startTime", dioramas[key]["startTime"]);
    set(DIORAMAS, dioramas.set(key, entry));
    if (_persistence) _persistence->persistUnlockedDioramas(dioramas);

    Rewards granted;
    if (!wasPaid(def.id))
        granted = Singleton::rewardGeneralSystem().claimRewards(def.getRewards(), Rewarder::SRC_DIORAMA);
    setPaid(def.id);
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    bus().send(NEW_NOTIFICATION_SNAPSHOT_ELEMENT);
    return granted;
}

void DioramaManager::markDioramaAsSeen(int dioramaId) {
    const std::string key = std::to_string(dioramaId);
    if (getUnlockedDioramas().has(key)) set(DIORAMAS, getUnlockedDioramas().set({key, "seen"}, true));
}

// ---- stickers ----

Value DioramaManager::getUnlockedStickers() const {
    const Value saved = get(STICKERS);
    return saved.isObject() ? saved : Value::object();
}

DioramaManager::Ids DioramaManager::getUnclaimedStickers(const DioramaDef& def) const {
    Ids ids = def.stickers;
    std::erase_if(ids, [owned = getUnlockedStickers()](const std::string& id) { return owned.has(id); });
    return ids;
}

DioramaManager::Ids DioramaManager::getUnShowedStickers(const DioramaDef& def) const {
    Ids ids = def.stickers;
    std::erase_if(ids, [owned = getUnlockedStickers()](const std::string& id) {
        return !owned.has(id) || owned[id]["unlockAnimation"].toBool();
    });
    return ids;
}

void DioramaManager::unlockSticker(std::string_view stickerId) {
    if (!std::ranges::count(_allStickersIds, stickerId) || getUnlockedStickers().has(stickerId)) return;
    set(STICKERS, getUnlockedStickers().set({stickerId, "claimedAt"}, rt::now()));
}

void DioramaManager::unlockStickers(const Ids& ids) {
    for (const std::string& id : ids) unlockSticker(id);
}

void DioramaManager::markStickerAsPlaced(std::string_view stickerId) {
    Value stickers = getUnlockedStickers();
    if (!stickers.has(stickerId) || stickers[stickerId]["unlockAnimation"].toBool()) return;
    set(STICKERS, stickers.set({stickerId, "unlockAnimation"}, true));
    bus().send(DIORAMA_UNLOCK_STICKER, std::string(stickerId));
}

void DioramaManager::lockSticker(std::string_view stickerId) {
    set(STICKERS, getUnlockedStickers().set(stickerId, Value()));
}

// ---- the pack ----

bool DioramaManager::isMysteryPack() {
    const DioramaDef* current = currentDiorama();
    return current && (isDioramaComplete(*current, Judged::OnlyStickers) || isDioramaComplete(*current));
}

StickersPack& DioramaManager::getStickersPack() {
    if (!_stickersPack) _stickersPack = std::make_unique<StickersPack>(*this);
    return *_stickersPack;
}

StickersPackRewardsPool& DioramaManager::getStickersPackRewardsPool() {
    if (!_stickersPackRewardsPool)
        _stickersPackRewardsPool = std::make_unique<StickersPackRewardsPool>(*this);
    return *_stickersPackRewardsPool;
}

void DioramaManager::resetAllDioramaProgress() {
    clearAllUnlockedDioramas();
    clearAllUnlockedStickers();
    forgetPayments();
    if (_persistence) _persistence->persistUnlockedDioramas(Value::object());
    for (DioramaDef& def : _dioramas) def.state->resetDioramaState();
    bus().send(DIORAMA_STICKER_RESET);
    setCurrentDioramaId(1);
}

}  // namespace game
