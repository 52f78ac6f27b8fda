// What players see of each other, and the other identities that they have linked to their social ids.
#include "server/services/Profiles.h"

#include "data/formats/Json.h"

namespace server {

// Only the network's ids, which are numbers, get the prefix "fb". If an alias got it too, a player could take
// another player's place by connecting as "fb" and that alias.
std::string playerWithId(Call& call, const std::string& id) {
    const bool isOfNetwork = id.find_first_not_of("0123456789") == id.npos;
    return call.playerKnownAs(isOfNetwork ? std::string(NETWORK) + id : id);
}

namespace {

constexpr Table MAPPINGS{"mappings"};  // owner: a social id; key: the linked id

constexpr int NO_SUCH_IDENTIFIER = 2, NOT_CONNECTED = 5;

Value profileOf(Call& call, const std::string& player) {
    const Value profile = call[PROFILES].get(player);
    return profile.isObject() ? profile : Value::object();
}

auto changing(std::string parts) {
    return [parts](Call& call) {
        Value profile = profileOf(call, call.player());
        if (parts.find('n') != parts.npos) profile.set("n", call.text("n", Call::NAME));
        if (parts.find('i') != parts.npos) profile.set("i", call.text("i"));
        if (parts.find('d') != parts.npos)
            profile.set("d", call.params["d"].isObject() ? call.params["d"] : Value());
        if (rt::toJson(profile["d"]).size() > Call::TEXT)
            throw Rejection{413, "the profile's data is too large"};
        call[PROFILES].put(call.player(), profile);
        return profile;
    };
}

const Operation REFRESH("id.refresh", [](Call& call) { return profileOf(call, call.player()); });
const Operation SET_NAME("id.name", changing("n"));
const Operation SET_IMAGE("id.image", changing("i"));
const Operation SET_DATA("id.data", changing("d"));
const Operation SET_ALL("id.setDisplay", changing("nid"));

const Operation DISPLAY("id.display", [](Call& call) {
    Value profiles = Value::object();
    for (const Value& id : call.list("ids"))
        if (const std::string player = call.playerKnownAs(id.text()); !player.empty())
            profiles.set(id.text(), profileOf(call, player));
    return Value::object({{"d", profiles}});
});

// ---- linked identities ----

std::string connectedId(Call& call) {
    const std::string id = call.socialId();
    if (id.empty()) throw Refusal{NOT_CONNECTED, "not socially connected"};
    return id;
}

const Operation GET_MAPPINGS("idmapper.get", [](Call& call) {
    Value byId = Value::object();
    for (const Value& id : call.list("ids"))
        if (!call.playerKnownAs(id.text()).empty()) byId.set(id.text(), call[MAPPINGS].all(id.text()));
    return byId;
});

const Operation ADD_MAPPING("idmapper.add", [](Call& call) {
    const std::string own = connectedId(call), other = call.text("to");
    if (call.playerKnownAs(other) != call.player())
        throw Refusal{NO_SUCH_IDENTIFIER, "the player has no such identifier"};
    call[MAPPINGS].put(own, other, true);
    call[MAPPINGS].keepLatest(own, Call::LIST);
    return call[MAPPINGS].all(own);
});

const Operation DELETE_MAPPING("idmapper.del", [](Call& call) {
    const std::string own = connectedId(call);
    call[MAPPINGS].erase(own, call.text("to"));
    return call[MAPPINGS].all(own);
});

}  // namespace
}  // namespace server
