// The trading board. Players offer items, and others claim them. A player whose item was claimed may take a
// prize each day.
//
// A repeated request for a claim or a prize gets the same response as before: the first one may have been
// lost. The game pays each item, and each day's prize, once.
#include "server/services/Profiles.h"

#include <algorithm>

namespace server {
namespace {

constexpr Table TRADES{"trades"};    // key: the item's id; {itemTypeId, player, claims: {alias: when}}
constexpr Table TRADERS{"traders"};  // owner: the player; {day, claims: on that day, lastClaimedPrizeDate}

enum Error { NO_SUCH_ITEM = 1, NOT_THEIRS, TOO_MANY, OWN_ITEM, ALL_GONE, ENOUGH_FOR_TODAY, NO_PRIZE };

constexpr int MOST_POSTS = 5, MOST_ITEMS = 1000, MOST_SHOWN = 20;
constexpr int MAX_DAILY_CLAIMS = 5, MAX_ITEM_CLAIMS = 3;
constexpr Milliseconds DAY = 86'400'000;

bool isGone(const Value& item) {
    return int(item["claims"].size()) >= MAX_ITEM_CLAIMS;
}

class Trader {
public:
    explicit Trader(Call& call)
        : call(call), self(Call::aliasOf(call.player())), id(call.text("itemId", Call::NAME)),
          items(call[TRADES].all("")), item(items[id]), record(call[TRADERS].get(call.player())) {
        if (record["day"] != today()) record.set("day", today()).set("claims", 0);
    }

    Milliseconds today() const { return call.now / DAY * DAY; }
    bool owns(const Value& one) const { return one["player"] == call.player(); }
    int posts() const {
        return int(
            std::ranges::count_if(items.members(), [this](const auto& one) { return owns(one.value); }));
    }
    void keepItem() { call[TRADES].put("", id, item); }
    void keepRecord() { call[TRADERS].put(call.player(), record); }

    Value answer() {
        items = call[TRADES].all("");
        return Value::object({{"success", true},
                              {"postCount", posts()},
                              {"lastClaimedPrizeDate", record["lastClaimedPrizeDate"].toInt64()},
                              {"claimableItems", MAX_DAILY_CLAIMS - record["claims"].toInt()},
                              {"nextClaimableItemsReset", today() + DAY},
                              {"maxDailyClaims", MAX_DAILY_CLAIMS},
                              {"maxItemClaims", MAX_ITEM_CLAIMS}});
    }

    Call& call;
    const std::string self, id;
    Value items, item, record;
};

const Operation PUT("trading.putItem", [](Call& call) {
    Trader trader(call);
    if (trader.item.isObject() && !trader.owns(trader.item)) throw Refusal{NOT_THEIRS, "that id is taken"};
    if (trader.item.isObject()) return trader.answer();
    if (trader.posts() >= MOST_POSTS) throw Refusal{TOO_MANY, "too many items are up"};
    trader.item = Value::object({{"itemTypeId", call.text("itemTypeId", Call::NAME)},
                                 {"player", call.player()},
                                 {"claims", Value::object()}});
    trader.keepItem();
    call[TRADES].keepLatest("", MOST_ITEMS);
    return trader.answer();
});

const Operation CANCEL("trading.cancelItem", [](Call& call) {
    Trader trader(call);
    if (trader.item.isObject() && !trader.owns(trader.item)) throw Refusal{NOT_THEIRS, "that is not theirs"};
    call[TRADES].erase("", trader.id);
    return trader.answer();
});

const Operation CLAIM("trading.claimItem", [](Call& call) {
    Trader trader(call);
    if (!trader.item.isObject()) throw Refusal{NO_SUCH_ITEM, "there is no such item"};
    if (trader.owns(trader.item)) throw Refusal{OWN_ITEM, "that is their own"};
    if (trader.item["claims"].has(trader.self)) return trader.answer();
    if (isGone(trader.item)) throw Refusal{ALL_GONE, "others were quicker"};
    const int claims = trader.record["claims"].toInt();
    if (claims >= MAX_DAILY_CLAIMS) throw Refusal{ENOUGH_FOR_TODAY, "that is enough for today"};
    trader.item.set({"claims", trader.self}, call.now);
    trader.keepItem();
    trader.record.set("claims", claims + 1);
    trader.keepRecord();
    return trader.answer();
});

const Operation CLAIM_PRIZE("trading.claimPrize", [](Call& call) {
    Trader trader(call);
    const Milliseconds last = trader.record["lastClaimedPrizeDate"].toInt64();
    if (last == trader.today()) return trader.answer();
    const bool hasTraded = std::ranges::any_of(trader.items.members(), [&](const Value::Member& one) {
        return trader.owns(one.value) && !one.value["claims"].empty();
    });
    if (!hasTraded) throw Refusal{NO_PRIZE, "nobody has claimed anything of theirs"};
    trader.record.set("lastClaimedPrizeDate", trader.today());
    trader.keepRecord();
    return trader.answer();
});

const Operation COUNT("trading.getPostCount", [](Call& call) { return Trader(call).answer(); });

// "missedClaimsItems" are friends' items that are gone, because other players have claimed them.
const Operation ITEMS("trading.getItems", [](Call& call) {
    Trader trader(call);
    std::vector<std::string> friends;
    for (const Value& id : call.list("friends")) friends.push_back(playerWithId(call, id.toString()));

    Value friendItems = Value::object(), randomItems = Value::object(), missed = Value::object();
    for (const auto& [id, item] : trader.items.members()) {
        if (trader.owns(item) || item["claims"].has(trader.self)) continue;
        const bool isFriends = std::ranges::count(friends, item["player"].toString()) > 0;
        Value& list = !isFriends ? randomItems : isGone(item) ? missed : friendItems;
        if (int(list.size()) >= MOST_SHOWN || (!isFriends && isGone(item))) continue;
        list.set(id, Value::object({{"itemTypeId", item["itemTypeId"]},
                                    {"owner", Call::aliasOf(item["player"].text())},
                                    {"claims", item["claims"].size()}}));
    }
    return trader.answer()
        .set("friendItems", friendItems)
        .set("randomItems", randomItems)
        .set("missedClaimsItems", missed);
});

}  // namespace
}  // namespace server
