// The copy of a player's state. The device is right: nothing goes back to it, unless it has nothing.
#include "data/DataUtils.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "server/services/Copies.h"

namespace server {

std::string versionOfCopy(const Value& document) {
    return rt::md5(rt::toJson(document, rt::JsonLayout::Compact, rt::KeyOrder::Sorted));
}

Value updateCopy(Call& call, Table table, const Value& version, const Value& update) {
    Value copy = update.isObject() ? update : call[table].get(call.player());
    if (!update.isObject()) {
        if (!copy.isObject() || version.text() != versionOfCopy(copy)) return {};
        if (update.empty()) return version;
        try {
            rt::DataUtils::applyDeltaInPlace(copy, update);
        } catch (const rt::DataError&) {
            return {};
        }
    }
    call[table].put(call.player(), copy);
    return versionOfCopy(copy);
}

namespace {

const Request RECOVER("srcv", [](Call& call) {
    return Value::object({{"s", true}}).set("u", call[STATES].get(call.player()));
});

Value updateState(Call& call) {
    return Value::object({{"s", true}, {"sc", call.connect(call.text("s"))}})
        .set("v", updateCopy(call, STATES, call.params["v"], call.params["u"]));
}

const Request FROM_A_DEVICE("dsu", updateState);
const Request FROM_THE_WEB("wsu", updateState);

const Command SHOW("state", [](Call& call, Words words) {
    if (words.size() != 1) throw std::invalid_argument("usage: state PLAYER");
    return rt::toJson(call[STATES].get(call.playerKnownAs(words[0])), rt::JsonLayout::Pretty);
});

}  // namespace
}  // namespace server
