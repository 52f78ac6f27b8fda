#include "features/social/network/MockSocialLibrary.h"

#include "features/social/FacebookManager.h"
#include "features/social/network/SocialAnswers.h"
#include "services/ServicesManager.h"
#include "services/device/social/Facebook.h"

namespace game {
namespace {

using rt::Value;
using Callback = ISocialLibrary::Callback;

struct Person {
    std::int64_t id;
    std::string_view name;
};
// content/server/townsfolk.json has their levels. Pimble is listed twice, as may happen in a real list.
constexpr Person FRIENDS[] = {{70001, "Pimble"}, {70002, "Zelvin"},   {70003, "Pellum"},  {70004, "Fennick"},
                              {70005, "Krzd"},   {70006, "Grumwald"}, {70007, "Odalind"}, {70001, "Pimble"},
                              {70008, "Marrin"}, {70009, "Quillon"},  {70010, "Tockwin"}};

Value ownProfile() {
    return Value::object({{"id", "70010"}, {"first_name", "Tockwin"}, {"last_name", "Goat"}});
}

void answer(const Value& given, const Callback& success, const Callback& failure) {
    if (given.has("error")) return SocialAnswers::give(failure, given["error"]);
    if (given.has("data")) return SocialAnswers::give(success, given["data"]);
    SocialAnswers::give(failure, "Unknown Error");
}

void succeed(const Value& data, const Callback& success) {
    answer(Value().set("data", data), success, {});
}

void refuse(const char* operation, const Callback& failure) {
    answer(Value::object({{"error", std::string("Unimplemented: ").append(operation)}}), {}, failure);
}

}  // namespace

ISocialLibrary& MockSocialLibrary::instance() {
    return Singleton::service<MockSocialLibrary>();
}

void MockSocialLibrary::init(std::function<void(Started)>) {
    if (!std::exchange(appId, "12345").empty()) return;
    on(*this, SessionEvent::LOGIN, [] { FacebookManager::instance().onLogin(); });
    on(*this, SessionEvent::LOGIN_CANCELED, [] { FacebookManager::instance().onLoginCanceled(); });
    on(*this, SessionEvent::LOGIN_FAILED, [] { FacebookManager::instance().onLoginFailed(); });
    on(*this, SessionEvent::LOGOUT, [] { FacebookManager::instance().onLogout(); });
}

void MockSocialLibrary::login() {
    send(SessionEvent::LOGIN);
}

void MockSocialLibrary::requestNewPublishPermissions(const Names& permissions, Callback success, Callback) {
    succeed(rt::writeRecord(permissions), success);
}

void MockSocialLibrary::requestNewReadPermissions(const Names& permissions, Callback success, Callback) {
    succeed(rt::writeRecord(permissions), success);
}

void MockSocialLibrary::getPermissions(Callback success, Callback) {
    SocialAnswers::give(success, {});
}

void MockSocialLibrary::getRequests(Callback success, Callback failure) {
    answer({}, success, failure);
}

void MockSocialLibrary::getRequest(Text, Callback success, Callback failure) {
    answer({}, success, failure);
}

void MockSocialLibrary::deleteRequest(Text, Callback success, Callback failure) {
    answer({}, success, failure);
}

void MockSocialLibrary::getUser(const Names&, Callback success, Callback) {
    user = ownProfile();
    succeed(user, success);
}

void MockSocialLibrary::getFriends(Callback success, Callback) {
    Value friends = Value::array();
    for (const Person& person : FRIENDS)
        friends.add(Value::object({{"id", person.id}, {"name", person.name}, {"installed", true}}));
    succeed(friends, success);
}

void MockSocialLibrary::getUsersInfo(const Names&, Callback success, Callback) {
    succeed(ownProfile(), success);
}

void MockSocialLibrary::getFriendsWithApp(Callback, Callback failure) {
    refuse("getFriendsWithApp", failure);
}

void MockSocialLibrary::sendRequest(Value params, Callback success, Callback) {
    succeed(Value().set("to", Value::array({params["to"]})), success);
}

void MockSocialLibrary::publishFeed(Value, Callback, Callback failure) {
    refuse("publishFeed", failure);
}

void MockSocialLibrary::publishAction(Text, const Value&, Callback, Callback failure) {
    refuse("publishAction", failure);
}

void MockSocialLibrary::shareAction(Text, const Value&, Callback, Callback failure) {
    refuse("shareAction", failure);
}

void MockSocialLibrary::purchaseItem(const Value&, Callback, Callback failure) {
    refuse("purchaseItem", failure);
}

}  // namespace game
