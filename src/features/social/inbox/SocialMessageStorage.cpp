#include "features/social/inbox/SocialMessageStorage.h"

#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "services/ServicesManager.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"
#include "services/gs/net/ClassFactory.h"
#include "services/gs/social/Inbox.h"

namespace game {

using rt::Value;

namespace {

// What answers in the server's place when a developer runs its operations on the device.
struct RetrieveInboxMessagesOp : gs::AsyncOp {
    Value execute(const Value& params) override { return Value().set("answer", params); }
};
const gs::OpClasses<gs::AsyncOp>::Entry LOCAL_OPERATION{
    "com.fernlight.match.gs.asyncop.RetrieveInboxMessagesOp",
    [] { return std::make_unique<RetrieveInboxMessagesOp>(); }};

gs::Inbox& serverInbox() {
    return Singleton::gs().services().get<gs::Inbox>();
}

}  // namespace

SocialMessageStorage& SocialMessageStorage::instance() {
    return Singleton::service<SocialMessageStorage>();
}

void SocialMessageStorage::build() {
    EventDispatcher::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
}

void SocialMessageStorage::recover(std::string_view, int, const Value& blob) {
    _requests = blob["requests"].isObject() ? blob["requests"] : Value::object();
    _accepted = rt::readRecord<std::vector<std::string>>(blob["accepted"]);
}

Value SocialMessageStorage::persist(std::string_view) {
    return Value::object({{"requests", _requests}, {"accepted", rt::writeRecord(_accepted)}});
}

bool SocialMessageStorage::remove(std::string_view id) {
    if (!_requests.remove(id)) return false;
    _accepted.emplace_back(id);
    if (_accepted.size() > MOST_NOTED) _accepted.erase(_accepted.begin());
    Singleton::gs().persistence().persist(*this);
    return true;
}

void SocialMessageStorage::populate() {
    if (Singleton::socialInterface().isFacebookConnected()) clearNetworkRequests();
    serverInbox().list(guarded([this](const Value& messages) {
        if (messages.isArray()) take(messages);
        send(rt::COMPLETE);
    }));
}

// The network keeps copies of the wishes that reach us through our own server.
void SocialMessageStorage::clearNetworkRequests() {
    FacebookManager::instance().getRequests([](const Value& requests) {
        std::vector<std::string> ids;
        for (const Value& request : requests.elements()) ids.push_back(request["id"].toString());
        if (!ids.empty()) FacebookManager::instance().deleteRequests(ids);
    });
}

void SocialMessageStorage::take(const Value& messages) {
    std::vector<std::string> listed;
    for (const Value& message : messages.elements()) {
        listed.push_back(message["id"].toString());
        store(message);
    }
    if (listed.empty()) return Singleton::gs().persistence().persist(*this);
    _handle.persist(guarded([listed](bool isOnDisk) {
        if (isOnDisk && Singleton::gs().isInitialized()) serverInbox().del(listed);
    }));
}

void SocialMessageStorage::store(Value message) {
    const std::string id = message["id"].toString();
    if (id.empty() || std::ranges::count(_accepted, id) > 0) return;
    if (message["type"] == "adminGift")
        message.set({"data", "type"}, message["data"]["subType"])
            .set({"data", "amount"}, message["data"]["quantity"]);
    if (std::ranges::count(ALLOWED_TYPES, message["data"]["type"].text()) > 0)
        _requests.set(id, message);
    else
        _requests.remove(id);
}

}  // namespace game
