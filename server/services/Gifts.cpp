// Gifts within a clan: a player asks for something, another gives it, and the one who asked accepts it.
//
// Accepting it again returns the same gift, since the first response may have been lost. The game pays each
// gift's id once.
#include "data/formats/Json.h"
#include "server/services/Clans.h"

namespace server {
namespace {

constexpr int NOT_IN_GROUP = 1, TOO_MANY = 2, TOO_LARGE = 3;
constexpr int MOST_REQUESTS = 5;  // of a player in one clan

std::string groupOf(Call& call) {
    const std::string group = call.text("gid", Call::NAME);
    if (!isInClan(call, group)) throw Refusal{NOT_IN_GROUP, "the player is not in that group"};
    return group;
}

// A gift is {id, type, p: details, from: who asked for it, by: who gave it, acceptedAt}.
const Operation REQUEST("gift.request", [](Call& call) {
    const std::string group = groupOf(call), self = Call::aliasOf(call.player());
    const Value wanted =
        Value::object({{"type", call.text("type", Call::NAME)}, {"p", call.params["p"]}, {"from", self}});
    if (rt::toJson(wanted["p"]).size() > Call::TEXT) throw Refusal{TOO_LARGE, "too much is asked for"};

    int count = 0;
    std::string oldestAccepted;
    const Value gifts = call[GIFTS].all(group);
    for (const auto& [id, gift] : gifts.members()) {
        if (gift["from"] != self) continue;
        if (Value(gift).set("id", {}) == wanted) return Value::object({{"rid", id}});  // a repeated request
        if (gift.has("acceptedAt") && oldestAccepted.empty()) oldestAccepted = id;
        ++count;
    }
    if (count >= MOST_REQUESTS && oldestAccepted.empty())
        throw Refusal{TOO_MANY, "too many requests are open"};
    if (count >= MOST_REQUESTS) call[GIFTS].erase(group, oldestAccepted);
    const std::string id = std::to_string(call.newId());
    call[GIFTS].put(group, id, Value(wanted).set("id", id));
    return Value::object({{"rid", id}});
});

const Operation FULFILL("gift.fulfill", [](Call& call) {
    const std::string group = groupOf(call), id = call.text("rid", Call::NAME);
    const std::string self = Call::aliasOf(call.player());
    Value gift = call[GIFTS].get(group, id);
    if (!gift.isObject() || gift["from"] == self) return Value::object({{"s", false}});
    if (!gift.has("by")) call[GIFTS].put(group, id, gift.set("by", self));
    return Value::object({{"s", gift["by"] == self}});
});

const Operation ACCEPT("gift.accept", [](Call& call) {
    const std::string group = groupOf(call), id = call.text("rid", Call::NAME);
    Value gift = call[GIFTS].get(group, id);
    if (gift["from"] != Call::aliasOf(call.player()) || !gift.has("by")) return Value::object({{"s", false}});
    if (!gift.has("acceptedAt")) call[GIFTS].put(group, id, gift.set("acceptedAt", call.now));
    return Value::object({{"s", true}, {"a", gift}});
});

const Operation LIST("gift.list", [](Call& call) {
    Value listed = Value::array();
    const Value gifts = call[GIFTS].all(groupOf(call));
    for (const auto& [id, gift] : gifts.members()) listed.add(gift);
    return Value::object({{"i", listed}});
});

}  // namespace
}  // namespace server
