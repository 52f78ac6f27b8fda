#include "features/social/inbox/SocialMessageStorage.h"

#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "services/ServicesManager.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"
#include "services/gs/net/ClassFactory.h"
#include "services/gs/social/Inbox.h"
#include "services/player/StateMapper.h"
#include "services/texts/TimeFormat.h"

namespace game {

using rt::Value;

namespace {

// Answers in the server's place while the debug flag LOCAL_ASYNC_OPS is set. The answer is a copy of the
// request's parameters.
struct RetrieveInboxMessagesOp : gs::AsyncOp {
    Value execute(const Value& params) override { return Value().set("answer", params); }
};
const gs::OpClasses<gs::AsyncOp>::Entry LOCAL_OPERATION{
    "com.fernlight.match.gs.asyncop.RetrieveInboxMessagesOp",
    [] { return std::make_unique<RetrieveInboxMessagesOp>(); }};

gs::Inbox& serverInbox() {
    return Singleton::gs().inbox();
}

// Id -> time of acceptance, in the player's state.
StateMapper accepted() {
    return StateMapper("acceptedLetters");
}

bool wasAccepted(std::string_view id) {
    return !accepted().get({id}).isNothing();
}

void noteAsAccepted(std::string_view id) {
    constexpr std::size_t MOST = 200;  // the server lists at most a hundred letters
    accepted().set({id}, TimeFormat::timestamp());
    const Value noted = accepted().getRootObject();
    if (noted.size() <= MOST) return;
    const auto earlier = [](const auto& a, const auto& b) { return a.value.toInt64() < b.value.toInt64(); };
    accepted().set({std::ranges::min_element(noted.members(), earlier)->key}, {});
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
    for (const Value& id : blob["accepted"].elements()) noteAsAccepted(id.text());  // older saves
}

Value SocialMessageStorage::persist(std::string_view) {
    return Value::object({{"requests", _requests}});
}

bool SocialMessageStorage::remove(std::string_view id) {
    if (!_requests.remove(id) || wasAccepted(id)) return false;
    noteAsAccepted(id);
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

// Deletes the network's copies of friends' requests. The same requests reach the game through our server.
void SocialMessageStorage::clearNetworkRequests() {
    FacebookManager::instance().getRequests([](const Value& requests) {
        std::vector<std::string> ids;
        for (const Value& request : requests.elements()) ids.push_back(request["id"].toString());
        if (!ids.empty()) FacebookManager::instance().deleteRequests(ids);
    });
}

void SocialMessageStorage::take(const Value& messages) {
    std::vector<std::string> done;
    for (const Value& message : messages.elements()) {
        store(message);
        if (const std::string id = message["id"].toString(); wasAccepted(id)) done.push_back(id);
    }
    if (done.empty()) return Singleton::gs().persistence().persist(*this);
    _handle.persist(guarded([done](bool isOnDisk) {
        if (isOnDisk && Singleton::gs().isInitialized()) serverInbox().del(done);
    }));
}

void SocialMessageStorage::store(Value message) {
    const std::string id = message["id"].toString();
    if (id.empty()) return;
    if (message["type"] == "adminGift")
        message.set({"data", "type"}, message["data"]["subType"])
            .set({"data", "amount"}, message["data"]["quantity"]);
    if (!wasAccepted(id) && std::ranges::count(ALLOWED_TYPES, message["data"]["type"].text()) > 0)
        _requests.set(id, message);
    else
        _requests.remove(id);
}

}  // namespace game
