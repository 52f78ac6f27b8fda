#include "services/player/User.h"

#include "data/Log.h"
#include "features/store/SubscriptionManager.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/texts/TimeFormat.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("User");

std::string featurePath(std::string_view feature, std::string_view member) {
    return std::string("features.").append(feature).append(".").append(member);
}

}  // namespace

User& Singleton::user() {
    return service<User>();
}

void User::setup() {
    if (_inited) return;
    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    on(Singleton::gs(), GS::STATE_CHANGE, [] {
        LOG.debug("[User] GSStateEvent Changed event dispatched.");
        Singleton::notificationDispatcher().send(rt::CHANGE);
    });
    once(Singleton::gs(), GS::STORAGE_FAILURE, [] {
        Singleton::crashUploader().uploadErrorCustomText(
            "Flushing the local record failed; the device may be low on disk memory");
    });
    cleanUnusedProperties();

    getOrSetDefault("maxLevel", 1);
    validateUserState(unlockedLevelId());
    if (get("statsInstallTimestamp").isAbsent()) {
        Singleton::trackingManager().firstLoginBonus(Singleton::gameConfig().INITIAL_COINS);
        set("statsInstallTimestamp", TimeFormat::timestamp());
    }
    if (getFeatureData("Diorama", "pendingRewards").isBool())
        setFeatureData("Diorama", "pendingRewards", Value::array());
    setFeatureData("NUX", "saleSeenOnSession", false);

    on(bus, NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { subscriptionStateChanged(); });
    on(bus, NotificationType::FACEBOOK_CONNECTION, [this] { subscriptionStateChanged(); });
    _inited = true;
}

// What earlier versions left behind, and requests to friends that no longer hold another one back.
void User::cleanUnusedProperties() {
    set("hasPaid", {});
    set("levels", levelsMapper.getRootObject());

    const Value channels = get("lastSocialChannelTimestamps");
    const Seconds expired = TimeFormat::timestamp() - GameConfig::REQUEST_SEND_INTERVAL;
    for (const auto& [channel, friends] : channels.members())
        for (const auto& [friendId, time] : friends.members())
            if (time.toInt64() <= expired) set({"lastSocialChannelTimestamps", channel, friendId}, {});
}

// For the help desk, apart from the state, which the backend may replace.
void User::validateUserState(int unlockedLevel) {
    Singleton::gs().persist("localData", 0, Value::object({{"UNLOCKED_LEVEL_ID", unlockedLevel}}));
}

void User::subscriptionStateChanged() {
    const bool active = Singleton::subscriptionManager().isSubscriptionActive();
    SubscriptionMapper.set("VIP_Status", active ? "active" : "inactive");
}

void User::setEarned(const Path& path, Value value) {
    set(path, std::move(value));
    Singleton::gs().saveSoon();
}

Value User::getFeatureData(Text feature, Text member) const {
    return get(featurePath(feature, member), nullptr);
}

void User::setFeatureData(Text feature, Text member, Value value) {
    set(featurePath(feature, member), std::move(value));
}

bool User::devMenusEnabled() const {
    return devMenus() || Singleton::buildConfig().LEVEL_MAP_DEV_MODE_BUTTON;
}

bool User::ftueCompleted() const {
    return unlockedLevelId() > GameConfig::LAST_FTUE_LEVEL || get("ftueCompleted").toBool();
}

void User::recordPopupShownTime(Text popupName, std::optional<Seconds> time) {
    set({join("statsPopupsShown", popupName)}, time.value_or(TimeFormat::timestamp()));
}

}  // namespace game
