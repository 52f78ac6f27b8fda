// Campaigns: what the server offers a player, and when
//
// campaigns.json has "campaigns" by id, "triggers" and "codes"; popups.json has the campaigns' popups, by
// name. A campaign is sent as it is written, except for these members:
//
//     "popup"      the name of its popup, which is sent in the player's language; without it, the campaign is
//                  not sent
//     "unasked"    true if the popup opens by itself. After one such popup, the others wait for a day
//     "timer"      a name that several campaigns may share: their "runTime" starts when the player first sees
//                  one of them
//
// The game chooses among the campaigns. It reports which ones it has shown, and which ones the player has
// accepted. The server counts both, so the counts are also valid on the player's next device. A report that
// arrives twice has the same time, and is counted once.
#include "server/services/Campaigns.h"

#include "data/StringUtil.h"
#include "server/services/Copies.h"

namespace server {

Value popupIn(const std::string& language, Value popup) {
    Value assets = Value::array();
    for (Value asset : popup["assets"].elements()) {
        if (const Value texts = asset["text"]; texts.isObject())
            asset.set("text", texts[texts.has(language) ? language : "en-US"]);
        assets.add(asset);
    }
    return assets.empty() ? popup : popup.set("assets", assets);
}

namespace {

// owner: the player; key: a campaign. {total: times shown, seen: when last, completes: times accepted,
// completed: when last}
constexpr Table CAMPAIGNS{"campaigns"};
constexpr Table TIMERS{"campaignTimers"};  // owner: the player; key: a timer; value: when it began
constexpr Milliseconds DAY = 86'400'000;

const Value& written(Call& call, std::string_view id) {
    return call.content.document("campaigns")["campaigns"][id];
}

// {total: {id: n}, cooldowns: {id: time}, completes: {id: n}}
Value countsOf(Call& call, const std::string& player) {
    Value counts = Value::object();
    for (const char* name : {"total", "cooldowns", "completes"}) counts.set(name, Value::object());
    const Value records = call[CAMPAIGNS].all(player);
    for (const auto& [id, record] : records.members()) {
        counts.set({"total", id}, record["total"]);
        counts.set({"cooldowns", id}, record["seen"]);
        counts.set({"completes", id}, record["completes"]);
    }
    return counts;
}

Value conditionsOf(Call& call, const std::string& id, const Value& campaign) {
    Value conditions = campaign["clientLimitations"];
    if (!campaign["unasked"].toBool()) return conditions;
    const Value all = call.content.document("campaigns")["campaigns"];
    for (const auto& [other, rival] : all.members())
        if (rival["unasked"].toBool() && other != id)
            conditions.add("(cooldowns." + other + " > currentTime - " + std::to_string(DAY) + ") == false");
    return conditions;
}

Value offered(Call& call, const std::string& player, const std::string& id) {
    Value campaign = written(call, id);
    const Value& popup = call.content.document("popups")[campaign["popup"].text()];
    if (!popup.isObject()) return {};
    const auto language = call.request.query.find("l");
    campaign.set("popup", popupIn(language == call.request.query.end() ? "" : language->second, popup))
        .set("clientLimitations", conditionsOf(call, id, campaign));
    if (const Value began = call[TIMERS].get(player, campaign["timer"].text()); !began.isNothing())
        campaign.set("ts", began.toInt64() + campaign["runTime"].toInt64()).remove("runTime");
    if (campaign["unasked"].toBool() && !campaign.has("cooldown")) campaign.set("cooldown", DAY);
    campaign.remove("unasked");
    campaign.remove("timer");
    return campaign;
}

const Route CHECK{"GET", "crm/v2/*/*/check", [](Call& call) {
                      const std::string player = call.playerInPath(1);
                      const Value document = call.content.document("campaigns");
                      Value campaigns = Value::object();
                      for (const auto& [id, campaign] : document["campaigns"].members())
                          campaigns.set(id, offered(call, player, id));
                      const Value& triggers = document["triggers"];
                      return Response::json(
                          Value::object({{"user", countsOf(call, player)},
                                         {"events", campaigns},
                                         {"triggers", triggers.isObject() ? triggers : Value::object()}}));
                  }};

// Ignores a report whose time is not later than that of the previous report: it has arrived twice.
template <class Change> auto counting(const char* lastTime, Change change) {
    return [=](Call& call) {
        const std::string player = call.playerInPath(1);
        call.params = call.bodyAsJson();
        const std::string id = call.text("id", Call::NAME);
        Value record = call[CAMPAIGNS].get(player, id);
        const Milliseconds time = call.params["ts"].toInt64(call.now);
        if (written(call, id).isObject() && time > record[lastTime].toInt64()) {
            change(call, player, id, record.set(lastTime, time));
            call[CAMPAIGNS].put(player, id, record);
        }
        return Response::json(Value::object());
    };
}

const Route SEEN{
    "POST", "crm/v2/*/*/seen",
    counting("seen", [](Call& call, const std::string& player, const std::string& id, Value& record) {
        record.set("total", record["total"].toInt() + 1);
        const std::string timer = written(call, id)["timer"].toString();
        if (!timer.empty() && call[TIMERS].get(player, timer).isNothing())
            call[TIMERS].put(player, timer, record["seen"]);
    })};

const Route COMPLETED{"POST", "crm/v2/*/*/completed",
                      counting("completed", [](Call&, const std::string&, const std::string&, Value& record) {
                          record.set("completes", record["completes"].toInt() + 1);
                      })};

// A game that got no response may ask again days later, and gets the same response. The game grants each code
// once. But after a reinstall it does not know that yet; its copy here does.
const Operation REDEEM("promocode.redeem", [](Call& call) {
    std::string code(rt::StringUtil::trim(call.text("code", Call::NAME)));
    for (char& letter : code)
        if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';

    const Value& gift = call.content.document("campaigns")["codes"][code];
    const Value claims = call[STATES].get(call.player())["claims"];
    const bool isGood = gift.isObject() && !claims.has("promoCode/" + code);
    return Value::object({{"success_state", isGood ? "success" : "err_invalid"},
                          {"code", code},
                          {"group", isGood ? gift["group"] : nullptr},
                          {"items", isGood ? gift["items"] : Value::array()}});
});

}  // namespace
}  // namespace server
