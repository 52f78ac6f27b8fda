// Messages that wait for a player
//
// Players send each other hearts and ask for them; any other gift comes from the server's operator, with the
// command `gift`. The sender is always the caller, never a player whom the request names.
//
// Ten of the townsfolk, the neighbours, are friends of every player who is connected to the friends' network.
// Each day two of them send a heart, and one asks for a heart, in turns. A player who sends a neighbour a
// heart, or asks them for one, gets a heart within the hour.
#include "server/services/Calendar.h"
#include "server/services/Copies.h"
#include "server/services/Profiles.h"

#include <array>

namespace server {
namespace {

constexpr Table INBOX{"inbox"};  // owner: the recipient; key: the message's id
constexpr Table SENT{"sent"};    // owner: the sender; key: the kind and the recipient; value: when

constexpr std::string_view HEART = "life", WISH = "request_life";
constexpr int NOT_FOR_PLAYERS = 1;

constexpr Milliseconds MINUTE = 60'000, HOUR = 60 * MINUTE;
// A game allows one heart a day for each friend. A second one that comes sooner is a repeated request.
constexpr Milliseconds REPETITION = 20 * HOUR;

std::string idOf(Call& call) {
    const std::string socialId = call.socialId();
    if (socialId.starts_with(NETWORK)) return socialId.substr(NETWORK.size());
    return socialId.empty() ? Call::aliasOf(call.player()) : socialId;
}

Value neighbourWith(Call& call, const std::string& id) {
    for (const Value& neighbour : call.content.document("townsfolk")["friends"].elements())
        if (neighbour["id"] == id) return neighbour;
    return {};
}

bool isNeighbour(Call& call, const std::string& id) {
    return neighbourWith(call, id).isObject();
}

void put(Call& call, const std::string& recipient, Value message) {
    const std::string id = std::to_string(call.newId());
    call[INBOX].put(recipient, id, message.set("id", id).set("at", call.now));
}

bool isGift(const Value& message) {
    return message["type"] == "adminGift";
}

// Returns false if the letter must not be sent. An inbox holds at most Call::LIST / 2 letters from neighbours
// and as many from players; gifts have no limit. Without these limits an inbox could grow for ever, because
// players with full hearts need not claim their letters. At the limit, a neighbour's letter is not sent, but
// a player's letter replaces the oldest one from a player. The recipient can still claim the replaced letter
// if their game has already fetched it.
bool makeRoom(Call& call, const std::string& recipient, const std::string& fromId) {
    const bool fromNeighbour = isNeighbour(call, fromId);
    const Value inbox = call[INBOX].all(recipient);
    std::vector<std::string> alike;
    for (const auto& [id, message] : inbox.members())
        if (!isGift(message) && isNeighbour(call, message["fromId"].toString()) == fromNeighbour)
            alike.push_back(id);
    if (alike.size() < Call::LIST / 2) return true;
    if (!fromNeighbour) call[INBOX].erase(recipient, alike.front());
    return !fromNeighbour;
}

void putFromPlayer(Call& call, const std::string& recipient, std::string_view type, const std::string& fromId,
                   const std::string& subject, Milliseconds due = 0) {
    if (!makeRoom(call, recipient, fromId)) return;
    Value message = Value::object({{"type", type},
                                   {"fromId", fromId},
                                   {"subject", subject},
                                   {"data", Value::object({{"type", type}})}});
    put(call, recipient, due > 0 ? message.set("due", due) : message);
}

const Operation SEND("_sm", [](Call& call) {
    const std::string type = call.text("type", Call::NAME), subject = call.text("subject");
    if (type != HEART && type != WISH) throw Refusal{NOT_FOR_PLAYERS, "players cannot send that"};
    for (const Value& target : call.list("target")) {
        const std::string id = target.toString(), key = type + " " + id;
        const Value last = call[SENT].get(call.player(), key);
        if (last.isNumber() && call.now - last.toInt64() < REPETITION) continue;

        const std::string recipient = playerWithId(call, id);
        if (isNeighbour(call, id))
            putFromPlayer(call, call.player(), HEART, id, "", call.now + (5 + call.newId() % 50) * MINUTE);
        else if (!recipient.empty() && recipient != call.player())
            putFromPlayer(call, recipient, type, idOf(call), subject);
        else
            continue;
        call[SENT].put(call.player(), key, call.now);
    }
    return Value::object();
});

void letNeighboursWrite(Call& call) {
    const auto neighbours = call.content.document("townsfolk")["friends"].elements();
    const int today = Calendar::dayNumberAt(call.content, call.now);
    if (neighbours.empty() || !call.socialId().starts_with(NETWORK) ||
        call.profileOf(call.player())["heartsOn"] == today)
        return;
    call.remember("heartsOn", today);
    constexpr std::array TODAY{HEART, HEART, WISH};
    for (std::size_t i = 0; i < TODAY.size(); ++i)
        putFromPlayer(
            call, call.player(), TODAY[i],
            neighbours[(std::size_t(today) * TODAY.size() + i) % neighbours.size()]["id"].toString(), "");
}

const Operation LIST("_rm", [](Call& call) {
    letNeighboursWrite(call);
    const Value inbox = call[INBOX].all(call.player());
    std::vector<Value> waiting;
    for (const auto& [id, message] : inbox.members()) waiting.push_back(message);
    std::ranges::stable_partition(waiting, isGift);  // so that gifts come before the hearts
    Value messages = Value::array();
    int skip = std::max(call.params["offset"].toInt(), 0);
    const int most = std::min(call.params["max"].toInt(), int(Call::LIST));
    for (const Value& message : waiting) {
        if (message["due"].toInt64() > call.now || skip-- > 0) continue;
        if (int(messages.size()) >= most) break;
        Value letter = message;
        for (const char* ofTheMail : {"at", "due"}) letter.remove(ofTheMail);
        messages.add(letter);
        if (call.params["clear"].toBool()) call[INBOX].erase(call.player(), message["id"].toString());
    }
    return Value::object({{"messages", messages}});
});

const Operation DELETE("_dm", [](Call& call) {
    for (const Value& id : call.list("ids")) call[INBOX].erase(call.player(), id.toString());
    return Value::object();
});

// ---- the history of a letter ----

// A neighbour's name, or a player's alias. The command `letters` prints both this and the id, because the
// games' logs name players by id.
std::string nameOf(Call& call, const std::string& id) {
    const std::string player = playerWithId(call, id);
    return neighbourWith(call, id)["name"].toString(player.empty() ? id : Call::aliasOf(player));
}

const Command SHOW("letters", [](Call& call, Words words) {
    if (words.size() != 1) throw std::invalid_argument("usage: letters PLAYER");
    const std::string player = call.playerNamed(words[0]);
    const Value inbox = call[INBOX].all(player), sent = call[SENT].all(player);
    const Value taken =
        call[STATES].get(player)["acceptedLetters"];  // the game deletes these when it next reads the inbox
    Value rows;
    for (const auto& [id, letter] : inbox.members()) {
        const std::string from = letter["fromId"].toString();
        Value row =
            Value::object({{"t", letter["at"]}, {"type", letter["type"]}, {"from", nameOf(call, from)}});
        if (isGift(letter)) row.set("gift", letter["data"]);
        rows.set((taken.has(id) ? "taken/" : "waits/") + id, row.set("id", from).set("due", letter["due"]));
    }
    for (const auto& [key, time] : sent.members()) {
        const std::size_t space = key.find(' ');
        const std::string to = key.substr(space + 1);
        rows.set("sent/" + key,
                 Value::object(
                     {{"t", time}, {"type", key.substr(0, space)}, {"to", nameOf(call, to)}, {"id", to}}));
    }
    return lineByLine(rows);
});

// ---- gifts ----

// Boosters that the levels take from the player's stock. Others could never be used.
using Names = std::span<const std::string_view>;
constexpr std::string_view IN_A_LEVEL[] = {"single_block_breaker", "row_breaker", "column_breaker"},
                           BEFORE_A_LEVEL[] = {"rainbow", "rainbow_double", "butterfly", "x_breaker",
                                               "plus_extra_moves"},
                           FOR_A_TIME[] = {"rainbow", "rainbow_double", "plus_extra_moves"};

constexpr struct {
    std::string_view type;
    Names boosters = {};
} GIFTS[] = {{"coins"},
             {"uranium"},
             {"life"},
             {"unlimited_lives"},
             {"booster", IN_A_LEVEL},
             {"pregame_booster", BEFORE_A_LEVEL},
             {"unlimited_booster", FOR_A_TIME},
             {"autoaccept_coins"},
             {"autoaccept_set_coins"}};

constexpr const char* USAGE = R"(usage: gift PLAYER KIND AMOUNT [BOOSTER]
  coins, uranium (gems)
  booster, pregame_booster with a BOOSTER for use in a level or before it, such as rainbow
  life is one heart, whatever the amount
  unlimited_lives, and unlimited_booster with a BOOSTER: the amount is a time in ms
  autoaccept_coins adds or (below 0) takes coins, autoaccept_set_coins sets them, both without a tap)";

const Command GIVE("gift", [](Call& call, Words words) {
    if (words.size() < 3) throw std::invalid_argument(USAGE);
    const auto* gift =
        std::ranges::find(GIFTS, std::string_view(words[1]), &std::decay_t<decltype(*GIFTS)>::type);
    if (gift == std::end(GIFTS) || words.size() > 4) throw std::invalid_argument(USAGE);
    const bool hasName = words.size() == 4;
    if (hasName ? !std::ranges::count(gift->boosters, words[3]) : !gift->boosters.empty()) {
        std::string known;
        for (const std::string_view name : gift->boosters) known.append(" ").append(name);
        throw std::invalid_argument(known.empty() ? USAGE : words[1] + " takes one of:" + known);
    }
    const int amount = Value(words[2]).toInt();
    if (std::to_string(amount) != words[2] || (amount < 1 && !gift->type.starts_with("autoaccept_")))
        throw std::invalid_argument("the amount must be a whole number above 0");

    Value data = Value::object({{"subType", gift->type}, {"quantity", amount}, {"isFree", true}});
    if (hasName) data.set("booster_type", gift->type).set("booster_name", words[3]);
    put(call, call.playerNamed(words[0]),
        Value::object({{"type", "adminGift"}, {"fromId", "admin"}, {"subject", ""}, {"data", data}}));
    return "The player finds it when the game next looks into the inbox.";
});

}  // namespace
}  // namespace server
