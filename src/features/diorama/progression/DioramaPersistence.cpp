#include "features/diorama/progression/DioramaPersistence.h"

#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"

namespace game {
namespace {

using rt::Value;
using namespace DioramaRecord;

constexpr std::string_view LATEST = "latestDiorama", CHEST_TIER = "lastChestTier";

const DeviceMoments HERE{"com.fernlight.match.features.diorama.persistence.DioramaProgressionPersistence",
                         {{"*", When::Noted}}};

int stars() {
    return Singleton::user().getCurrencyBalance("stars");
}

void setStars(int amount) {
    Singleton::user().setFeatureData("FirstTryWin", "stars", std::max(amount, 0));
    Singleton::gs().saveSoon();
}

Value mapOrEmpty(const Value& saved) {
    return saved.isObject() ? saved : Value::object();
}

}  // namespace

void DioramaDeviceRecord::registerRecord() {
    _handle = Singleton::gs().persistence().registerObject(*this);
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] {
        readFeatureData();
        save();
    });
}

void DioramaDeviceRecord::save() {
    Singleton::gs().persistence().persist(*this);
    Singleton::gs().saveSoon();
}

// ---- the progress ----

DioramaProgressionPersistence& DioramaProgressionPersistence::getInstance() {
    auto& instance = Singleton::service<DioramaProgressionPersistence>();
    // The backend may have replaced the player's state since the hub was last built.
    if (get(LAST_SAVED_TIME).toInt64() != instance._record[LAST_SAVED_TIME].toInt64())
        instance.readFeatureData();
    return instance;
}

std::string_view DioramaProgressionPersistence::defaultKey() const {
    return "com.fernlight.match.features.diorama.persistence.DioramaProgressionPersistence";
}

void DioramaProgressionPersistence::build() {
    // In a save of the older, timed town (timed/), the pending rewards have already been paid.
    if (get(LAST_SAVED_TIME).toInt64() == 0 && !get(FTUE_SHOWN).isNothing()) setPendingRewards({});

    registerRecord();
    if (!_record.isObject()) return readFeatureData();
    setDioramas(getDioramas());
    setStickers(getStickers());
    if (getLatestDioramaAvailable() == 0)
        setLatestDioramaAvailable(DioramaProgressionSettings::get().maxSnapshotAvailable);
}

void DioramaProgressionPersistence::recover(std::string_view, int, const Value& blob) {
    const rt::Milliseconds lastSaved = get(LAST_SAVED_TIME).toInt64();
    const bool hasBeenHome = blob[DIORAMAS].isObject();  // false in a save from before the first visit
    if (hasBeenHome && lastSaved != 0 && blob[LAST_SAVED_TIME].toInt64(lastSaved) >= lastSaved)
        _record = blob;
    else
        readFeatureData();
}

void DioramaProgressionPersistence::readFeatureData() {
    _record = Value::object({{"latestDioramaAvailable", get(LATEST)}});
    for (const std::string_view member : {DIORAMAS, STICKERS, CURRENT, LAST_SAVED_TIME})
        _record.set(member, get(member));
}

// Always moves the timestamp forward, even if the device's clock was set back.
void DioramaProgressionPersistence::stamp() {
    const rt::Milliseconds time = std::max(rt::now(), get(LAST_SAVED_TIME).toInt64() + 1);
    _record.set(LAST_SAVED_TIME, time);
    set(LAST_SAVED_TIME, time);
    save();
}

Value DioramaProgressionPersistence::getDioramas() const {
    return mapOrEmpty(_record[DIORAMAS]);
}

void DioramaProgressionPersistence::setDioramas(const Value& byId) {
    if (byId.isNothing()) return;
    _record.set(DIORAMAS, byId);
    set(DIORAMAS, byId);
    stamp();
}

Value DioramaProgressionPersistence::getStickers() const {
    return mapOrEmpty(_record[STICKERS]);
}

void DioramaProgressionPersistence::setStickers(const Value& byId) {
    if (byId.isNothing()) return;
    _record.set(STICKERS, byId);
    set(STICKERS, byId);
    stamp();
}

void DioramaProgressionPersistence::setCurrentDiorama(int dioramaId) {
    _record.set(CURRENT, dioramaId);
    set(CURRENT, dioramaId);
}

int DioramaProgressionPersistence::getUserStars() const {
    return stars();
}

void DioramaProgressionPersistence::setUserStars(int amount) {
    setStars(amount);
}

void DioramaProgressionPersistence::setLatestDioramaAvailable(int dioramaId) {
    _record.set("latestDioramaAvailable", dioramaId);
    set(LATEST, dioramaId);
    save();
}

// ---- the chest ----

DioramaChestPersistence& DioramaChestPersistence::getInstance() {
    return Singleton::service<DioramaChestPersistence>();
}

std::string_view DioramaChestPersistence::defaultKey() const {
    return "com.fernlight.match.features.diorama.persistence.DioramaChestPersistence";
}

void DioramaChestPersistence::build() {
    registerRecord();
    setLastChestTier(getLastChestTier());
}

void DioramaChestPersistence::readFeatureData() {
    _record = getLastChestTier();
}

int DioramaChestPersistence::getLastChestTier() const {
    return std::max(get(CHEST_TIER).toInt(), 1);
}

void DioramaChestPersistence::setLastChestTier(int tier) {
    if (_record == Value(tier) && get(CHEST_TIER) == Value(tier)) return;
    _record = tier;
    set(CHEST_TIER, tier);
    save();
}

int DioramaChestPersistence::getUserStars() const {
    return stars();
}

void DioramaChestPersistence::setUserStars(int amount) {
    setStars(amount);
    save();
}

// ---- the tutorial ----

DioramaTutorialPersistence& DioramaTutorialPersistence::getInstance() {
    return Singleton::service<DioramaTutorialPersistence>();
}

std::string_view DioramaTutorialPersistence::defaultKey() const {
    return "com.fernlight.match.features.diorama.persistence.DioramaTutorialPersistence";
}

void DioramaTutorialPersistence::build() {
    registerRecord();
    if (_record.isObject() && get("userType").isNothing()) return;
    readFeatureData();
    save();
}

// Takes over what the player's devices share. "dlcTutorialSeen" is not shared, and keeps its value.
void DioramaTutorialPersistence::readFeatureData() {
    _record = Value::object({{"userType", get("userType")},
                             {"currentTutorialStep", get("currentTutorialStep")},
                             {"dlcTutorialSeen", getDLCTutorialSeen()}});
}

void DioramaTutorialPersistence::setMirrored(std::string_view member, std::string_view text) {
    set(member, text);
    _record.set(member, text);
    save();
}

void DioramaTutorialPersistence::setTutorialStep(std::string_view step) {
    set(TUTORIAL_SHOWN, true);  // the introduction of the first-try stars waits for this
    setMirrored("currentTutorialStep", step);
}

void DioramaTutorialPersistence::setDLCTutorialSeen(bool seen) {
    if (seen == getDLCTutorialSeen()) return;
    _record.set("dlcTutorialSeen", seen);
    save();
}

}  // namespace game
