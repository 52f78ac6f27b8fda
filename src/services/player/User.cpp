#include "services/player/User.h"

#include "data/Log.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/player/UserCleanUp.h"
#include "services/player/UserData.h"
#include "services/texts/TimeFormat.h"

namespace game {
namespace {

using rt::Value;
using namespace UserData;

constexpr rt::Logger LOG = rt::getLogger("User");

std::string featurePath(std::string_view feature, std::string_view member) {
    return std::string("features.").append(feature).append(".").append(member);
}

std::string eventIntroduction(std::string_view eventType, int number) {
    return "FTUE_" + std::string(eventType) + "_" + std::to_string(number);
}

}  // namespace

User& Singleton::user() {
    return service<User>();
}

void User::setup() {
    if (_inited) return;
    on(Singleton::gs(), GS::STATE_CHANGE, [] {
        LOG.debug("[User] GSStateEvent Changed event dispatched.");
        bus().send(rt::CHANGE);
    });
    on(Singleton::gs(), GSStateEvent::RECOVERED,
       [this](const GSStateEvent& offer) { onStateRecovered(offer.recoveredState); });
    once(Singleton::gs(), GS::STORAGE_FAILURE, [] {
        Singleton::crashUploader().uploadErrorCustomText(
            "Flushing the local record failed; the device may be low on disk memory\n" +
            Singleton::gs().storageError());
    });
    UserCleanUp::cleanUnusedProperties(*this);

    getOrSetDefault(MAX_UNLOCKED_LEVEL_ID, 1);
    validateUserState(unlockedLevelId());
    if (get(INSTALL_TIMESTAMP).isAbsent()) {
        Singleton::trackingManager().firstLoginBonus(Singleton::gameConfig().INITIAL_COINS);
        set(INSTALL_TIMESTAMP, TimeFormat::timestamp());
    }
    if (getFeatureData(F_DIORAMA, DM_PENDING_REWARDS).isBool())
        setFeatureData(F_DIORAMA, DM_PENDING_REWARDS, Value::array());
    setFeatureData(F_NUX, DM_SALE_SEEN_ON_SESSION, false);

    on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { subscriptionStateChanged(); });
    on(bus(), NotificationType::FACEBOOK_CONNECTION, [this] { subscriptionStateChanged(); });
    _inited = true;
}

// Saves the player's furthest level for the help desk, outside the state, which the backend may replace.
void User::validateUserState(int unlockedLevel) {
    Singleton::gs().persist("localData", 0, Value::object({{"UNLOCKED_LEVEL_ID", unlockedLevel}}));
}

void User::subscriptionStateChanged() {
    SubscriptionMapper.set(VIP_STATUS, hasSubscription() ? VIP_STATUS_ACTIVE : VIP_STATUS_INACTIVE);
}

void User::setEarned(const Path& path, Value value) {
    set(path, std::move(value));
    Singleton::gs().saveSoon();
}

Value User::getFeatureData(Text feature, Text member) const {
    return get(featurePath(feature, member), nullptr);
}

Value User::setFeatureData(Text feature, Text member, Value value, SpecificChanges changes) {
    if (changes == SpecificChanges::Apply) applySpecificFeatureChanges(feature, member);
    set(featurePath(feature, member), std::move(value));

    // Sent after the write, because the new count may unlock avatars.
    if (changes == SpecificChanges::Apply && feature == F_AVATARS &&
        (member == DM_PURCHASED || member == DM_SPEND))
        bus().send(NotificationType::CHECK_FOR_UNLOCKED_AVATARS);
    return getFeatureData(feature, member);
}

// Removes earlier sales, because only the latest one is kept.
void User::applySpecificFeatureChanges(Text feature, Text member) {
    if (feature == F_LAST_OFFER_WITH_SAME_DISCOUNT && member.find(DM_SALES) != member.npos)
        setFeatureData(feature, member.substr(0, member.rfind('.')), Value::array());
}

std::string User::composeFeatureDataMember(std::initializer_list<Text> parts) {
    std::string member;
    for (const Text& part : parts) member.append(&part == parts.begin() ? "" : ".").append(part);
    return member;
}

void User::setAvatarData(int amount, Text storeType, Text dataType) {
    if (!avatarsEnabled()) return;
    Value counts = getFeatureData(F_AVATARS, storeType);
    counts.set(dataType, std::int64_t(counts[dataType].toInt()) + std::abs(std::int64_t(amount)));
    setFeatureData(F_AVATARS, storeType, counts, SpecificChanges::Apply);
}

// ---- events and quests ----

void User::wipeEventProgress() {
    resetLootPoolProgress();
    eventsMapper.clear();
}

void User::updateEventQuests(const Value& records) {
    if (!records.isNothing()) set(EVENT_QUESTS, records);
}

Value User::getExternalQuestsSave() const {
    return getFeatureData(F_EXTERNAL_QUESTS, DM_QUESTS);
}

void User::saveExternalQuests(const Value& records) {
    if (!records.isNothing()) setFeatureData(F_EXTERNAL_QUESTS, DM_QUESTS, records);
}

// ---- first times ----

bool User::dioramaTutorialShown() const {
    return getFeatureData(F_DIORAMA, DM_TUTORIAL_SHOWN).toBool();
}

void User::setDioramaTutorialShown(bool shown) {
    setFeatureData(F_DIORAMA, DM_TUTORIAL_SHOWN, shown);
}

bool User::narrativeTutorialShown() const {
    return getFeatureData(F_NARRATIVE, DM_TUTORIAL_SHOWN).toBool();
}

void User::setNarrativeTutorialShown(bool shown) {
    setFeatureData(F_NARRATIVE, DM_TUTORIAL_SHOWN, shown);
}

bool User::narrativeFTUEShown() const {
    return getFeatureData(F_NARRATIVE, DM_FTUE_SHOWN).toBool();
}

void User::setNarrativeFTUEShown(bool shown) {
    setFeatureData(F_NARRATIVE, DM_FTUE_SHOWN, shown);
}

bool User::questFTUEShown() const {
    return getFeatureData(F_QUEST, DM_FTUE_SHOWN).toBool();
}

void User::setQuestFTUEShown(bool shown) {
    setFeatureData(F_QUEST, DM_FTUE_SHOWN, shown);
}

bool User::storeFTUEShown() const {
    return getFeatureData(F_STORE, DM_FTUE_SHOWN).toBool();
}

void User::setStoreFTUEShown(bool shown) {
    setFeatureData(F_STORE, DM_FTUE_SHOWN, shown);
}

bool User::getEventFTUESeen(Text eventType, int number) const {
    return getFeatureData(eventType, eventIntroduction(eventType, number)).toBool();
}

void User::setEventFTUESeen(Text eventType, int number) {
    setFeatureData(eventType, eventIntroduction(eventType, number), true);
}

bool User::adjustOneTimeEvent(Text key) {
    if (get({"adjust", key}).toBool()) return false;
    set({"adjust", key}, true);
    return true;
}

bool User::devMenusEnabled() const {
    return devMenus() || Singleton::buildConfig().LEVEL_MAP_DEV_MODE_BUTTON;
}

bool User::ftueCompleted() const {
    return unlockedLevelId() > GameConfig::LAST_FTUE_LEVEL || get(FTUE_COMPLETED).toBool();
}

void User::recordPopupShownTime(Text popupName, std::optional<Seconds> time) {
    set({join(POPUP_SHOW_PREFIX, popupName)}, time.value_or(TimeFormat::timestamp()));
}

// ---- friends ----

void User::markSocialChannelTimestamp(Text type, std::span<const std::string> friends, Seconds timestamp) {
    Value channels = lastSocialChannelTimestamps();
    if (!friends.empty()) {
        const Value before = channels[type];
        for (const auto& [friendId, time] : before.members())
            if (time.toInt64() <= timestamp - GameConfig::REQUEST_SEND_INTERVAL)
                channels.remove({type, friendId});
        for (const std::string& friendId : friends) channels.set({type, friendId}, timestamp);
    }
    set(SOCIAL_CHANNEL_TIMESTAMPS, channels);
}

void User::recover(Text, int, const Value& blob) {
    _messages = Value::object();
    for (const auto& [id, message] : blob["messages"].members()) _messages.set(id, message);
}

// ---- collections and their boxes ----

// Older versions saved stickers in "collections", which is now for components and collectibles. Moves them to
// the album's record, once.
void User::migrateCollectionToStickers() {
    const Value collected = _collectionsMapper.getRootObject();
    if (collected.empty() || getFeatureData(F_STICKERS, "collectionsMoved").toBool()) return;
    setFeatureData(F_STICKERS, "collectionsMoved", true);
    Value stickers = getFeatureData(F_STICKERS, DM_STICKERS);
    for (const auto& [id, time] : collected.members()) {
        if (stickers.has(id)) continue;
        stickers.set(id, Value::object({{"unlockedAt", time}, {"isPlaced", true}, {"duplicatedAmount", 1}}));
    }
    setFeatureData(F_STICKERS, DM_STICKERS, stickers);
    _collectionsMapper.clear();
}

int User::getCurrentBoxId(int storePosition) const {
    return _boxStoreMapper.get(join("boxId", std::to_string(storePosition))).toInt();
}

void User::setCurrentBoxId(int storePosition, int boxId) {
    _boxStoreMapper.set(join("boxId", std::to_string(storePosition)), boxId);
}

Value User::getUniqueBoxRewards(Text boxId) const {
    return _boxStoreMapper.get({"uniqueRewards", boxId}, Value::array());
}

void User::addUniqueBoxRewards(Text boxId, Text rewardId) {
    _boxStoreMapper.set({"uniqueRewards", boxId}, getUniqueBoxRewards(boxId).add(rewardId));
}

int User::getStickerPackPurchases(Text packId) const {
    return _boxStoreMapper.get({"stickerPackPurchases", packId}).toInt();
}

void User::setStickerPackPurchases(Text packId, int count) {
    _boxStoreMapper.set({"stickerPackPurchases", packId}, count);
}

}  // namespace game
