#include "features/notifications/NotificationsManager.h"

#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "features/notifications/LocalNotificationDef.h"
#include "features/rewards/Rewards.h"
#include "runtime/Runtime.h"
#include "services/BuildConfig.h"
#include "services/bus/SocialNotifications.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/bridge/TryNative.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

using Def = OriginalLocalNotificationDef;
using rt::Milliseconds, rt::Value;

constexpr std::string_view DEFAULT_RESTRICTIONS = "default_restrictions";
constexpr Milliseconds DAY = 86'400'000;
constexpr int PUSH_GIFT_COINS = 50;

Value parsed(const Value& json) {
    try {
        return json.isText() ? rt::parseJson(json.text()) : json;
    } catch (const rt::LoadError&) {
        return {};
    }
}

std::vector<Def> readEntries(const Value& document) {
    std::vector<Def> entries;
    for (const auto& [key, entry] : document.members())
        if (entry["active"].toInt()) entries.push_back(rt::readRecord<Def>(entry));
    std::ranges::stable_sort(
        entries, {}, [](const Def& def) { return def.priority.value_or(std::numeric_limits<int>::max()); });
    return entries;
}

// The time until this type's Reminder fires, if it does.
std::optional<Milliseconds> waitFor(const LocalNotificationDef& kind) {
    const Reminder reminder = Reminder::forType(kind);
    const Milliseconds time =
        reminder.requirement->validateRequirement() ? reminder.scheduler->scheduleTime() : 0;
    return time ? std::optional(time - rt::now()) : std::nullopt;
}

// None if there is no reason for a reminder.
std::optional<Milliseconds> delayOf(const Def& def) {
    const auto afterOwnDelay = [&](std::optional<Milliseconds> wait) {
        return wait ? std::optional(*wait + def.schedule_time) : wait;
    };
    if (def.type == LocalNotificationDef::LIFE) return afterOwnDelay(waitFor({.type = def.type}));
    if (def.type == LocalNotificationDef::MYSTERY_BOX) {
        for (const Milliseconds ready : freeBoxTimes())
            if (ready > rt::now()) return afterOwnDelay(ready - rt::now());
        return std::nullopt;
    }
    if (def.id == LocalNotificationDef::TERRITORY_END || def.id == LocalNotificationDef::TERRITORY_START)
        return waitFor({.type = def.id,
                        .eventType = "ETT",
                        .roundEndMaxLimit = def.roundEndMaxLimit,
                        .roundEndMinLimit = def.roundEndMinLimit});
    return def.schedule_time;
}

void handOver(const Def& def) {
    Value payload = Value::object({{"fireDate", rt::now() + def.schedule_time},
                                   {"alertBody", Singleton::textManager().getText(def.text)}});
    if (def.reward["type"].toBool() && def.reward["amount"].toBool())
        payload
            .set("userInfo",
                 Value::object({{"rewardType", def.reward["type"]}, {"amount", def.reward["amount"]}}))
            .set("reward", def.reward["type"]);
    if (!tryNative([&] { Singleton::vantorMobile().scheduleLocalNotification(payload); })) return;
    Singleton::user().incrementNotificationVolume(def.id);
}

void putIntoInbox(const std::string& id, const Value& gift) {
    const std::string body = Singleton::textManager().getText("notif_reward_body", gift["amount"].toInt(),
                                                              gift["giftType"].toString());
    Singleton::user().addMessage(Value::object({{"id", id},
                                                {"giftId", "0"},
                                                {"giftType", gift["giftType"]},
                                                {"data", Value().set("amount", gift["amount"])},
                                                {"sender", 0},
                                                {"type", "notification"},
                                                {"body", body}}));
    bus().send(NotificationType::NEW_LETTER);
}

}  // namespace

NotificationsManager& Singleton::notificationsManager() {
    return service<NotificationsManager>();
}

const rt::FieldList& Def::fields() {
    static const rt::FieldList list{{"id", &Def::id},
                                    {"numericId", &Def::numericId},
                                    {"priority", &Def::priority},
                                    {"active", &Def::active},
                                    {"type", &Def::type},
                                    {"text", &Def::text},
                                    {"schedule_time", &Def::schedule_time},
                                    {"level", &Def::level},
                                    {"reward", &Def::reward},
                                    {"volume", &Def::volume},
                                    {"restrictions", &Def::restrictions},
                                    {"roundEndMaxLimit", &Def::roundEndMaxLimit},
                                    {"roundEndMinLimit", &Def::roundEndMinLimit}};
    return list;
}

// Already loads the saved record here, because a notification may be opened during the title screen.
void NotificationsManager::coreInit() {
    if (std::exchange(_coreInited, true)) return;
    _handle = Singleton::gs().persistence().registerObject(*this);
    VantorMobileWrapper& device = Singleton::vantorMobile();
    on(device, NotificationEvent::LOCAL_NOTIFICATION, [this](const Value& n) { onLocalNotification(n); });
    on(device, NotificationEvent::REMOTE_NOTIFICATION, [this](const Value& n) { onRemoteNotification(n); });
}

void NotificationsManager::init() {
    if (!_coreInited) return;
    const Value document = BootstrapConfig::getConfig(ConfigsNames::ORIGINAL_LOCAL_NOTIFICATION_CONFIG);
    _restrictionDefaults = document[DEFAULT_RESTRICTIONS];
    _localNotificationData = readEntries(document);
    _inited = true;
    onAppActivate();
    on(bus(), NotificationType::EXITING, [this] { onAppDeactivate(); });

    for (const Value gifts = _gifts; const auto& [id, gift] : gifts.members()) {
        if (Singleton::rewardGeneralSystem().isClaimed(id))
            _gifts.remove(id);
        else
            putIntoInbox(id, gift);
    }
}

// Only phones have notifications to cancel: the web page plans none.
void NotificationsManager::onAppActivate() {
    _planned.clear();
    if (_inited && Singleton::buildConfig().MOBILE_BUILD)
        tryNative([] { Singleton::vantorMobile().cancelAllLocalNotifications(); });
}

void NotificationsManager::onAppDeactivate() {
    if (_inited && Singleton::buildConfig().MOBILE_BUILD) processNotifications();
}

void NotificationsManager::setDisabled(bool disabled) {
    if (std::exchange(_disabled, disabled) == disabled) return;
    if (_handle.ok()) _handle.persist();
    send(NOTIFICATIONS_CHANGED);
}

void NotificationsManager::recover(std::string_view, int, const Value& blob) {
    _disabled = blob["notifsDisabled"].toBool();
    _gifts = blob["gifts"];
}

Value NotificationsManager::persist(std::string_view) {
    return Value::object({{"notifsDisabled", _disabled}}).set("gifts", _gifts);
}

// ---- planning ----

// Also runs when a game in the background is closed: then it adds only what is not planned yet.
void NotificationsManager::processNotifications() {
    if (_disabled) return;
    const User& user = Singleton::user();
    for (const Def& entry : _localNotificationData) {
        Def def = entry;
        if (_planned.contains(&entry) || user.unlockedLevelId() < def.level ||
            (def.volume && user.getNotificationVolume(def.id) >= def.volume))
            continue;
        const std::optional<Milliseconds> delay = delayOf(def);
        if (!delay) continue;
        def.schedule_time = *delay;
        if (isRestricted(def)) continue;
        handOver(def);
        _planned[&entry] = *delay;
    }
}

bool NotificationsManager::isRestricted(const Def& def) const {
    const auto rule = [&](std::string_view key) {
        return (def.restrictions.has(key) ? def.restrictions : _restrictionDefaults)[key];
    };
    const Milliseconds gap = rule(Def::TIME_BETWEEN).toInt64();
    if (std::ranges::any_of(
            _planned, [&](const auto& other) { return std::abs(def.schedule_time - other.second) < gap; }))
        return true;

    if (rule(Def::MAX_TIME).isNothing() || rule(Def::MIN_TIME).isNothing()) return false;
    const Milliseconds sinceMidnight = rt::now() + def.schedule_time - rt::runtime().time().localMidnight();
    return sinceMidnight > rule(Def::MAX_TIME).toInt64() &&
           sinceMidnight < DAY + rule(Def::MIN_TIME).toInt64();
}

// ---- gifts ----

// Accepts only gifts of the configured notifications.
void NotificationsManager::onLocalNotification(const Value& notification) {
    const Value gift = notification["userInfo"].empty() ? parsed(notification["data"])["userInfo"]
                                                        : notification["userInfo"];
    if (gift["eventTypeId"].toBool()) _source = gift["eventTypeId"].toString();

    const auto carriesIt = [&](const Def& def) {
        return def.reward["type"] == gift["rewardType"] && def.reward["amount"] == gift["amount"];
    };
    const std::vector<Def> entries =
        readEntries(BootstrapConfig::getConfig(ConfigsNames::ORIGINAL_LOCAL_NOTIFICATION_CONFIG));
    if (!gift["amount"].toBool() || std::ranges::none_of(entries, carriesIt)) return;
    receiveGift("notification_" + notification["fireDate"].toString(std::to_string(rt::now())),
                gift["rewardType"].toString(), gift["amount"].toInt());
}

// The gift's id. A notification that is delivered twice has the same id both times, so the player gets its
// gift once. If notifications have no id, equal ones bring one gift a day.
static std::string idOf(const Value& notification) {
    constexpr Milliseconds A_DAY = 86'400'000;
    for (const std::string_view name : {"id", "google.message_id", "gcm.message_id"})
        if (notification[name].toBool()) return notification[name].toString();
    return std::to_string(rt::now() / A_DAY) + "_" + rt::md5(rt::toJson(notification));
}

void NotificationsManager::onRemoteNotification(const Value& notification) {
    const Value& alert = notification["aps"]["alert"]["data"];
    const Value data =
        parsed(!alert.isNothing() ? alert : notification[notification.has("userInfo") ? "userInfo" : "data"]);
    if (data["typeid"].toString() == REWARD_TYPE_ID || data["type"].toString() == REWARD_TYPE_ID)
        receiveGift("push_" + idOf(notification), "coins", PUSH_GIFT_COINS);
}

void NotificationsManager::receiveGift(const std::string& id, const std::string& giftType, int amount) {
    if (Singleton::rewardGeneralSystem().isClaimed(id)) return;
    _gifts.set(id, Value::object({{"giftType", giftType}, {"amount", amount}}));
    _handle.persist();
    putIntoInbox(id, _gifts[id]);
}

}  // namespace game
