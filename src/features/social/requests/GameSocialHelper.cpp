#include "features/social/requests/GameSocialHelper.h"

#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/requests/GSInboxHelper.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/analytics/Logging.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/SocialNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

namespace game {

using rt::Value;
using Ids = GameSocialHelper::Ids;

namespace {

FacebookManager& facebook() {
    return FacebookManager::instance();
}

Friends& friends() {
    return SocialDataManager::instance().friends();
}

Value socialRequestData(std::string_view type) {
    return BootstrapConfig::getConfig(ConfigsNames::SOCIAL_REQUEST_CONFIG)[type];
}

void answer(const GameSocialHelper::Callback& callback, const Value& with = nullptr) {
    if (callback) callback(with);
}

}  // namespace

GameSocialHelper& Singleton::gameSocialHelper() {
    return service<GameSocialHelper>();
}

void GameSocialHelper::injectDependencies(ServicesManager&) {
    _user = &Singleton::user();
    _texts = &Singleton::textManager();
}

// ---- friends who may get a request now ----

bool GameSocialHelper::canUseChannel(Text type, const std::string& friendId, std::int64_t seconds) {
    if (type.empty() || std::ranges::count(instance().pendingRequestRecipients(type), friendId) > 0)
        return false;
    const std::int64_t last = instance()._user->lastSocialChannelTimestamps().at({type, friendId}).toInt64();
    const std::int64_t pause = seconds == 0 ? GameConfig::REQUEST_SEND_INTERVAL : seconds;
    return last == 0 || TimeFormat::timestamp() - last >= pause;
}

bool GameSocialHelper::canSendLifeRequest(const std::string& friendId) {
    return canUseChannel(RQ_TYPE_LIFE, friendId);
}

bool GameSocialHelper::canSendRequestLifeRequest(const std::string& friendId) {
    return canUseChannel(RQ_TYPE_REQUEST_LIFE, friendId);
}

bool GameSocialHelper::hasFriendsToSend() {
    return std::ranges::any_of(friends().friendIdsWithApp(), canSendLifeRequest);
}

bool GameSocialHelper::hasFriendsToAsk() {
    return std::ranges::any_of(friends().friendIdsWithApp(), canSendRequestLifeRequest);
}

Ids GameSocialHelper::requestExcludedFriends(Text type) {
    Ids excluded;
    const Value stamps = instance()._user->lastSocialChannelTimestamps()[type];
    for (const auto& [id, time] : stamps.members())
        if (TimeFormat::timestamp() - time.toInt64() < GameConfig::REQUEST_SEND_INTERVAL)
            excluded.push_back(id);
    if (type != RQ_TYPE_INVITE) return excluded;
    for (const std::string& id : friends().friendIdsWithApp())
        if (std::ranges::count(excluded, id) == 0) excluded.push_back(id);
    return excluded;
}

const Ids& GameSocialHelper::pendingRequestRecipients(Text type) const {
    static const Ids NOBODY;
    const auto found = _pendingRequestRecipients.find(type);
    return found != _pendingRequestRecipients.end() ? found->second : NOBODY;
}

// ---- hearts ----

void GameSocialHelper::sendLife(const Ids& users, Callback success, Callback failure) {
    if (!Singleton::socialInterface().isFacebookConnected())
        return sendThroughTheInbox(RQ_TYPE_LIFE, users, success, failure);
    sendGameRequest(RQ_TYPE_LIFE, users, {.sendGift = true},
                    guarded([this, success = std::move(success)](const Value& result) {
                        publishAction(OG_GIVE_LIFE);
                        answer(success, result);
                    }),
                    std::move(failure));
}

void GameSocialHelper::requestLife(const Ids& users, Callback success, Callback failure) {
    if (!Singleton::socialInterface().isFacebookConnected())
        return sendThroughTheInbox(RQ_TYPE_REQUEST_LIFE, users, success, failure);
    sendGameRequest(RQ_TYPE_REQUEST_LIFE, users, {}, std::move(success), std::move(failure));
}

void GameSocialHelper::sendThroughTheInbox(Text type, const Ids& users, const Callback& success,
                                           const Callback& failure) {
    if (users.empty()) return answer(failure);
    GSInboxHelper::instance().send(
        users, type, sendMessageSubject(type), Value::object({{"type", type}}),
        guarded([this, type, users, success, failure](bool delivered) {
            if (!delivered) {
                Logging::logToKibana({type == RQ_TYPE_LIFE ? "GSInboxHelper.send life FAIL"
                                                           : "GSInboxHelper.send requestLife FAILED"});
                return answer(failure);
            }
            _user->markSocialChannelTimestamp(type, users, TimeFormat::timestamp());
            if (type == RQ_TYPE_LIFE)
                Singleton::trackingManager().socialSendGift(type, users, joined(users));
            else
                Singleton::trackingManager().socialAskGift(type, users, {});
            answer(success);
        }));
}

// ---- the network's dialog ----

void GameSocialHelper::sendInvite(const Ids& users, Callback success, Callback failure) {
    sendGameRequest(RQ_TYPE_INVITE, users, {}, std::move(success), std::move(failure));
}

void GameSocialHelper::sendBooster(const Ids& users, Callback success, Callback failure) {
    sendGameRequest(RQ_TYPE_BOOSTER, users, {}, std::move(success), std::move(failure));
}

bool GameSocialHelper::isReady(const Callback& failure) const {
    if (Singleton::networkAvailable() && facebook().connected()) {
        if (facebook().isSessionValid() || facebook().isLoggedIn()) return true;
        facebook().showReconnectPopup();
    }
    answer(failure);
    return false;
}

void GameSocialHelper::sendGameRequest(Text type, Ids users, const AdditionalParams& extras, Callback success,
                                       Callback failure) {
    if (users.size() > MAX_FACEBOOK_REQUESTS) users.resize(MAX_FACEBOOK_REQUESTS);
    if (!isReady(failure)) return;
    if (!socialRequestData(type).isObject()) return answer(failure);

    const std::string key(type);
    Ids& pending = _pendingRequestRecipients[key];
    pending.insert(pending.end(), users.begin(), users.end());
    const Value request = requestFor(type, users, extras);

    const Callback fail = guarded([this, key, failure](const Value& error) {
        _pendingRequestRecipients.erase(key);
        bus().send(NotificationType::FB_REQUEST_NOT_SENT, Value::object({{"type", key}}));
        answer(failure, error);
    });
    facebook().sendRequest(request, guarded([this, key, request, extras, success, fail](const Value& result) {
                               if (!result["to"].isArray() || result["to"].empty()) return fail(nullptr);
                               onRequestSent(key, request, extras, result);
                               answer(success, result);
                           }),
                           fail);
}

Value GameSocialHelper::requestFor(Text type, const Ids& users, const AdditionalParams& extras) const {
    const Value entry = socialRequestData(type);
    const BuildConfig& build = Singleton::buildConfig();

    Value data = Value::object({{"type", type}});
    for (const auto& [key, value] : extras.data.members()) data.set(key, value);
    Value request =
        Value::object({{"message", sendMessageSubject(type)}, {"data", data}, {"frictionless", "true"}});
    if (build.MOBILE_BUILD)
        request.set("action_type", entry["action_type"]).set("object_id", entry["object_id"]);
    if (!extras.exclude_ids.empty() && !build.ALLOW_UNLIMITED_REQUESTS) {
        const Value excluded = rt::writeRecord(extras.exclude_ids);
        request.set("exclude_ids", build.MOBILE_BUILD ? Value(rt::toJson(excluded)) : excluded);
    }
    if (!users.empty()) request.set("to", joined(users));
    return request;
}

void GameSocialHelper::onRequestSent(Text type, const Value& request, const AdditionalParams& extras,
                                     const Value& result) {
    _pendingRequestRecipients.erase(std::string(type));
    const Ids recipients = rt::readRecord<Ids>(result["to"]);
    _user->markSocialChannelTimestamp(type, recipients, TimeFormat::timestamp());
    const std::string requestId = result["request"].toString();
    if (extras.sendGift)
        Singleton::trackingManager().socialSendGift(type, recipients, requestId);
    else
        Singleton::trackingManager().socialAskGift(type, recipients, requestId);
    bus().send(NotificationType::FB_REQUEST_SENT, Value::object({{"type", type}, {"users", result["to"]}}));
    if (std::ranges::count(ALLOWED_RQ_TYPES, type) > 0)
        GSInboxHelper::instance().send(recipients, type, request["message"].text(), request["data"]);
}

std::string GameSocialHelper::sendMessageSubject(Text type) const {
    const Value entry = socialRequestData(type);
    if (!entry.isObject()) return std::string("Unknown message type: ").append(type);
    return rt::StringUtil::cleanSpecialChars(SocialDataManager::instance().me().profile().firstName)
        .append(" ")
        .append(_texts->getText(entry["message"].text()));
}

}  // namespace game
