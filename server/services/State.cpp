// The copy of a player's state. The device's own state is the valid one, so nothing is sent back unless the
// device has none.
#include "data/DataUtils.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "server/services/Copies.h"

namespace server {

std::string versionOfCopy(const Value& document) {
    return rt::md5(rt::toJson(document, rt::JsonLayout::Compact, rt::KeyOrder::Sorted));
}

Value updateCopy(Call& call, Table table, const Value& version, const Value& update) {
    // Reading a large copy would delay the saves of others. Its device sends everything instead, and waits.
    if (!update.isObject() && call[table].sizeOf(call.player()) > LARGEST_QUICK_COPY) return {};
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

// Replaces the player's client ids with the alias: the operator may pass the text on, and a client id gives
// access to the player's copy.
std::string withoutClientIds(Call& call, const std::string& player, std::string text) {
    const std::string alias = Call::aliasOf(player);
    const Value clientIds = call[CLIENT_IDS].ofAll();
    for (const auto& [id, owner] : clientIds.members())
        if (owner == player) text = rt::StringUtil::replaceAll(text, id.substr(0, id.find('/')), alias);
    return rt::StringUtil::replaceAll(text, player, alias);
}

const Command SHOW("state", [](Call& call, Words words) {
    if (words.size() != 1) throw std::invalid_argument("usage: state PLAYER");
    const std::string player = call.playerNamed(words[0]);
    return withoutClientIds(call, player, rt::toJson(call[STATES].get(player), rt::JsonLayout::Pretty));
});

}  // namespace
}  // namespace server
