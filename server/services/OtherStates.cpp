// Requests of protocol 1 and of games on a web page. This game sends neither, as its file GSDescriptorLive
// says version 2 and no platform.
#include "data/DataUtils.h"
#include "server/services/Copies.h"

namespace server {
namespace {

constexpr Table JOURNALS{"journals"};  // {v: the number of operations, s: the state object}
constexpr Table STORES{"stores"};

// ---- protocol 1 ----

// Absent if the request does not fit the stored state.
Value stateAfter(const Value& stored, const Value& request) {
    const Value& before = request["s"].isObject() ? request["s"] : stored["s"];
    if (!request["s"].isObject() && stored["v"] != request["v"]) return {};
    try {
        return rt::DataUtils::applyDelta(before, request["sd"]);
    } catch (const rt::DataError&) {
        return {};
    }
}

// Returns the delta for the response; absent if the operation fails.
Value runSocialOperation(Call& call) {
    const std::string name = call.text("an");
    if (name == "_ss") return call.socialId().empty() ? Value() : Value::array();
    if (name == "_sd") {
        call.connect("");
        return Value::array({Value::array({"social"})});
    }
    const std::string network = call.params["ap"]["n"].toString(), id = call.params["ap"]["i"].toString();
    if (name != "_sc" || network.empty() || id.empty() ||
        !call.connect((network == "facebook" ? "fb" : network) + id))
        return {};
    const Value social = Value::object({{"connected", true}, {"network", network}, {"networkId", id}});
    return Value::array({Value::array({"social", social})});
}

const Request JOURNAL("stu", [](Call& call) {
    const Value state = stateAfter(call[JOURNALS].get(call.player()), call.params);
    const Value delta = runSocialOperation(call);
    Value reply = Value::object({{"s", true}}).set("ad", delta);
    if (!state.isObject()) return reply.set("cmd", "get");
    const std::int64_t version =
        std::int64_t(call.params["v"].toInt()) + call.params["sn"].toInt() + delta.isArray();
    call[JOURNALS].put(call.player(),
                       Value::object({{"v", version}, {"s", rt::DataUtils::applyDelta(state, delta)}}));
    if (state["u"].isObject()) call[STATES].put(call.player(), state["u"]);
    return reply;
});

// ---- the web page ----

Value storedOr(Call& call, Table table, const Value& first) {
    if (const Value stored = call[table].get(call.player()); stored.isObject()) return stored;
    if (!first.isObject()) throw Rejection{400, "a first state must be an object"};
    call[table].put(call.player(), first);
    return first;
}

const Request BOOTSTRAP("sbs", [](Call& call) {
    const std::string agent = Call::aliasOf(call.player());
    Value reply = Value::object({{"s", true}});
    if (call.params.has("s2")) {
        const Value state = storedOr(call, STATES, call.params["s2"]["0"]);
        reply.set("s2", Value::object({{"a", agent}, {"v", versionOfCopy(state)}, {"u", state}}));
    }
    if (call.params.has("s1")) {
        const Value journal =
            storedOr(call, JOURNALS, Value::object({{"v", 1}}).set("s", call.params["s1"]["0"]));
        reply.set("s1", Value().set("v", journal["v"]).set("d", journal["s"]));
    }
    if (call.params.has("p")) {
        const Value store = storedOr(call, STORES, Value::object());
        reply.set("p", Value::object({{"a", agent}, {"v", versionOfCopy(store)}, {"d", store}}));
    }
    return reply;
});

const Request STORE("rsc", [](Call& call) {
    return Value::object().set("v", updateCopy(call, STORES, call.params["v"], call.params["d"]));
});

}  // namespace
}  // namespace server
