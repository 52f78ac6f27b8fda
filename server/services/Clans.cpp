// Clans
//
// A clan is {v, d}: its version, and the document that data/ClanRules.h describes, in which players are named
// by their aliases. Each operation asks the rules and changes the document. `Clan::save` then compares it
// with the old one and notifies all players concerned: the members get the difference as a delta, and players
// who have joined, left, been invited or banned get an event of their own.
//
// An event that still waits for a game is replaced by the next of its kind, so that a busy clan never pushes
// out other events. The game then notices that versions are missing, and fetches the clan.
#include "server/services/Clans.h"

#include "data/ClanRules.h"
#include "data/DataUtils.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "server/services/Profiles.h"

#include <algorithm>

namespace server {
namespace {

using rt::ClanRefusal, rt::ClanRules;
namespace Rank = rt::Rank;
namespace JoinPermission = rt::JoinPermission;

constexpr Table CLANS{"clans"};     // key: the clan's id
constexpr Table CLAN_OF{"clanOf"};  // owner: the player; value: the clan's id
// owner: the player; key: a clan that invited or banned them, or that they asked to join
constexpr Table CLAN_TIES{"clanTies"};

constexpr std::size_t MOST_PLAYERS = 50, MOST_FOUND = 20, LARGEST_DATA = 10'000;
constexpr int DEEPEST_DATA = 8;  // the data is sent back, and clients refuse replies that nest too deep
constexpr Milliseconds LONGEST_BAN = 10 * 365 * 86'400'000LL;

void demand(ClanRefusal refusal) {
    if (refusal != ClanRefusal::NONE) throw Refusal{int(refusal), "the clan's rules forbid it"};
}

// Any object that a caller wants to store, unless it is too large or nests too deep.
Value ownData(const Value& given, std::size_t largest = Call::TEXT) {
    if (!given.isObject() || given.empty()) return {};
    if (rt::toJson(given).size() > largest || rt::DataUtils::depthOf(given) > DEEPEST_DATA)
        throw Rejection{413, "the data is too large"};
    return given;
}

void tell(Call& call, const std::string& user, std::string_view type, const Value& data) {
    const std::string player = call.playerKnownAs(user);
    const Value waiting = call[PUSHED].all(player);
    for (const auto& [key, event] : waiting.members())
        if (event["t"] == type) call[PUSHED].erase(player, key);
    call.push(player, type, data);
}

class Clan {
public:
    explicit Clan(Call& call)
        : Clan(call, call.text("id", Call::NAME), call[CLANS].get("", call.text("id"))) {
        if (!_record.isObject()) demand(ClanRefusal::NOT_FOUND);
    }
    static Clan begin(Call& call) {
        return {call, std::string("clan").append(std::to_string(call.newId())), {}};
    }

    ClanRules rules() const { return {d, self, call.now}; }

    // The player whom the request names, possibly by a social id.
    std::string other() const {
        const std::string player = playerWithId(call, call.text("player"));
        if (player.empty()) demand(ClanRefusal::INVALID_ID);
        return Call::aliasOf(player);
    }

    void admit(const std::string& user, int rank) {
        if (d["players"].size() >= MOST_PLAYERS) demand(ClanRefusal::CLAN_FULL);
        if (call[CLAN_OF].get(call.playerKnownAs(user)).isText()) demand(ClanRefusal::ALREADY_IN_CLAN);
        const Value asked = d["pending"][user]["data"];
        d.remove({"pending", user});
        d.remove({"banned", user});
        const Value given = ownData(call.params["data"]);
        d.set({"players", user}, Value::object({{"rank", rank}, {"joinedAt", call.now}})
                                     .set("data", given.isObject() ? given : asked));
    }
    void await(const std::string& user, std::string_view since) {
        if (!d["pending"].has(user) && d["pending"].size() >= Call::LIST) demand(ClanRefusal::CLAN_FULL);
        d.set({"pending", user, since}, call.now);
        if (const Value data = ownData(call.params["data"]); data.isObject())
            d.set({"pending", user, "data"}, data);
    }
    void describe(Value fields);
    void save(Notice, const std::string& concerning);

    Value toValue() const { return Value::object({{"id", id}, {"v", _record["v"]}, {"d", seenBy(d, self)}}); }
    // Players outside a clan do not see its internal data, nor which other players wait or are banned.
    static Value seenBy(Value d, const std::string& user) {
        if (d["players"].has(user)) return d;
        for (const char* list : {"pending", "banned"})
            d.set(list, Value::object().set(user, Value(d[list][user])));
        return d.set("data", Value::object());
    }

    Call& call;
    const std::string id, self;
    Value d;

private:
    Clan(Call& call, std::string id, Value record)
        : call(call), id(std::move(id)), self(Call::aliasOf(call.player())), d(record["d"]),
          _record(std::move(record)) {}

    void tie(const std::string& user);

    Value _record;  // as stored
};

void Clan::describe(Value fields) {
    constexpr std::pair<const char*, std::size_t> TEXTS[] = {
        {"name", Call::NAME},     {"image", Call::TEXT},   {"motto", Call::TEXT}, {"description", Call::TEXT},
        {"language", Call::NAME}, {"country", Call::NAME}, {"region", Call::NAME}};
    const Value request = std::exchange(call.params, fields);
    for (const auto& [field, longest] : TEXTS)
        if (fields.has(field)) d.set(field, call.text(field, longest));
    call.params = request;
    if (rt::StringUtil::trim(d["name"].text()).empty()) demand(ClanRefusal::INVALID_ID);
    if (fields.has("visibility")) d.set("visibility", fields["visibility"].toInt());
    if (fields.has("joinPermission"))
        d.set("joinPermission", std::clamp<int>(fields["joinPermission"].toInt(), JoinPermission::PUBLIC,
                                                JoinPermission::PRIVATE));
}

void Clan::save(Notice notice, const std::string& concerning) {
    const Value before = _record["d"];
    const bool isOver = d["players"].empty();
    d = isOver ? Value::object() : d.set("updatedBy", self);
    const Value delta = rt::DataUtils::getDelta(before, d);
    _record = Value::object({{"v", _record["v"].toInt64() + 1}, {"d", d}});
    if (isOver) {
        call[CLANS].erase("", id);
        for (const Table ours : {CHAT, GIFTS}) call[ours].keepLatest(id, 0);
    } else {
        call[CLANS].put("", id, _record);
        if (notice != Notice::NONE) sayInChat(call, id, notice, concerning);
    }

    for (const auto& [user, player] : before["players"].members()) {
        if (d["players"].has(user)) continue;
        call[CLAN_OF].erase(call.playerKnownAs(user));
        tell(call, user, "VANTOR_CLAN_DISCONNECT", Value::object({{"id", id}}));
    }
    for (const auto& [user, player] : d["players"].members()) {
        const Value event = Value::object({{"id", id}, {"v", _record["v"]}});
        if (before["players"].has(user)) {
            tell(call, user, "VANTOR_CLAN_CHANGE", Value(event).set("d", delta));
        } else {
            call[CLAN_OF].put(call.playerKnownAs(user), id);
            tell(call, user, "VANTOR_CLAN_CONNECT", Value(event).set("d", d));
        }
    }
    for (const char* list : {"pending", "banned"}) {
        for (const auto& [user, record] : d[list].members())
            if (before[list][user] != record) tie(user);
        for (const auto& [user, record] : before[list].members())
            if (!d[list].has(user)) tie(user);
    }
}

void Clan::tie(const std::string& user) {
    const std::string player = call.playerKnownAs(user);
    if (d["pending"].has(user) || d["banned"].has(user))
        call[CLAN_TIES].put(player, id, true);
    else
        call[CLAN_TIES].erase(player, id);
    call[CLAN_TIES].keepLatest(player, Call::LIST);
    tell(call, user, "VANTOR_CLAN_USER_CHANGE", Value::object());
}

// ---- founding and finding ----

// If "clan.create" or "clan.search" is refused, the game expects the error beside the result. All other
// operations return the error as their result.
struct Inquiry : Operation {
    Inquiry(std::string_view name, Value (*answer)(Call&))
        : Operation(name, [answer](Call& call) {
              const Value result = call.attempt(answer);
              if (!result.has("error")) return result;
              call.beside = result;
              return Value();
          }) {}
};

const Inquiry CREATE("clan.create", [](Call& call) -> Value {
    Clan clan = Clan::begin(call);
    const Value fields = std::exchange(call.params, {})["data"];
    clan.d = Value::object(
        {{"createdBy", clan.self}, {"createdAt", call.now}, {"joinPermission", int(JoinPermission::PUBLIC)}});
    clan.describe(fields);
    clan.d.set("data", ownData(fields["data"], LARGEST_DATA));
    clan.admit(clan.self, Rank::LEADER);
    clan.save(Notice::CREATE, clan.self);
    return clan.toValue();
});

// "filters" has pairs [field, value]: the clan's field must equal the value or, if both are texts, contain
// it. "ordering" has fields, the most important first; a "-" before a field reverses its order. If a clan's
// "visibility" is not 0, only its members find it.
const Inquiry SEARCH("clan.search", [](Call& call) -> Value {
    const std::string self = Call::aliasOf(call.player());
    const auto filters = call.list("filters"), ordering = call.list("ordering");
    const auto matches = [&](const Value& d) {
        return std::ranges::all_of(filters, [&](const Value& filter) {
            const Value& held = d[filter[0].text()];
            return held == filter[1] || (held.isText() && filter[1].isText() &&
                                         held.text().find(filter[1].text()) != std::string::npos);
        });
    };
    const auto isBefore = [&](const Value& a, const Value& b) {
        for (const Value& order : ordering) {
            const bool turned = order.text().starts_with('-');
            const std::string_view field = order.text().substr(turned);
            const Value &first = (turned ? b : a)["d"][field], &second = (turned ? a : b)["d"][field];
            if (first == second) continue;
            const bool areTexts = first.isText() || second.isText();
            return areTexts ? first.text() < second.text() : first.toDouble() < second.toDouble();
        }
        return false;
    };

    std::vector<Value> found;
    const Value clans = call[CLANS].all("");
    for (const auto& [id, record] : clans.members()) {
        const Value d = Clan::seenBy(record["d"], self);
        if ((d["visibility"].toInt() == 0 || d["players"].has(self)) && matches(d))
            found.push_back(Value::object({{"id", id}, {"v", record["v"]}, {"d", d}}));
    }
    std::ranges::stable_sort(found, isBefore);
    const std::size_t from = std::size_t(std::max(call.params["offset"].toInt(), 0));
    const std::size_t size =
        std::size_t(std::clamp(call.params["size"].toInt(MOST_FOUND), 0, int(MOST_FOUND)));
    Value page = Value::array();
    for (std::size_t i = from; i < std::min(found.size(), from + size); ++i) page.add(found[i]);
    return Value::object({{"clans", page}});
});

const Operation FETCH("clan.fetch", [](Call& call) {
    const Value clan = Clan(call).toValue();
    return call.params["v"] == clan["v"] ? Value(clan).set("d", Value::array()) : clan;
});

const Operation USER("clan.user", [](Call& call) {
    const std::string self = Call::aliasOf(call.player());
    Value user = Value::object({{"userId", self}});
    for (const char* list : {"bans", "invites", "requests"}) user.set(list, Value::object());
    if (const Value own = call[CLAN_OF].get(call.player()); own.isText())
        user.set("clanId", own).set("clan", call[CLANS].get("", own.text()));

    const Value ties = call[CLAN_TIES].all(call.player());
    for (const auto& [id, tie] : ties.members()) {
        const Value d = call[CLANS].get("", id)["d"];
        const auto put = [&, &id = id](std::string_view list, const Value& record) {
            user.set({list, id}, Value(record).set("name", d["name"]));
        };
        const Value &waiting = d["pending"][self], &ban = d["banned"][self];
        if (waiting.has("invitedAt")) put("invites", waiting);
        if (waiting.has("requestedAt")) put("requests", waiting);
        if (ban["bannedTo"].toInt64() > call.now) put("bans", ban);
    }
    return user;
});

// ---- what players do in a clan ----

struct News {
    Notice notice = Notice::NONE;
    std::string concerning;
};

struct Deed : Operation {
    Deed(std::string_view name, News (*deed)(Clan&))
        : Operation(name, [deed](Call& call) {
              Clan clan(call);
              const News news = deed(clan);
              clan.save(news.notice, news.concerning);
              return Value::object();
          }) {}
};

const Deed JOIN("clan.join", [](Clan& clan) -> News {
    const bool isOpen = clan.d["joinPermission"] != int(JoinPermission::PROTECTED);
    const bool isWelcome = isOpen || clan.rules().isInvited(clan.self);
    demand(clan.rules().join());
    if (isWelcome)
        clan.admit(clan.self, Rank::RECRUIT);
    else
        clan.await(clan.self, "requestedAt");
    return {isWelcome ? Notice::JOIN : Notice::REQUEST, clan.self};
});

const Deed LEAVE("clan.leave", [](Clan& clan) -> News {
    demand(clan.rules().leave());
    clan.d.remove({"players", clan.self});
    return {Notice::LEAVE, clan.self};
});

const Deed ACCEPT("clan.accept", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().accept(other));
    clan.admit(other, Rank::RECRUIT);
    return {Notice::ACCEPT, other};
});

const Deed INVITE("clan.invite", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().invite(other));
    clan.await(other, "invitedAt");
    return {Notice::INVITE, other};
});

// A player who had also asked to join still waits for a decision.
const Deed UNINVITE("clan.uninvite", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().uninvite(other));
    clan.d.remove({"pending", other, "invitedAt"});
    if (!clan.d["pending"][other].has("requestedAt")) clan.d.remove({"pending", other});
    return {Notice::UNINVITE, other};
});

const Deed DECLINE("clan.decline", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().decline(other));
    clan.d.remove({"pending", other});
    return {Notice::REJECT, other};
});

int rankIn(const Clan& clan) {
    const Value& rank = clan.call.params["rank"];
    if (!rank.isNumber() || rank.toInt() < Rank::LEADER || rank.toInt() > Rank::RECRUIT)
        demand(ClanRefusal::NOT_ALLOWED);
    return rank.toInt();
}

const Deed PROMOTE("clan.promote", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().promote(other, rankIn(clan)));
    clan.d.set({"players", other, "rank"}, rankIn(clan));
    return {Notice::PROMOTE, other};
});

const Deed DEMOTE("clan.demote", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().demote(other, rankIn(clan)));
    clan.d.set({"players", other, "rank"}, rankIn(clan));
    return {Notice::DEMOTE, other};
});

const Deed KICK("clan.kick", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().kick(other));
    clan.d.remove({"players", other});
    return {Notice::KICK, other};
});

// Bans a player for a number of milliseconds. If the list gets too long, its oldest entry is removed.
const Deed BAN("clan.ban", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().ban(other));
    clan.d.remove({"players", other});
    clan.d.remove({"pending", other});
    const auto length = std::clamp<Milliseconds>(clan.call.params["duration"].toInt64(), 0, LONGEST_BAN);
    clan.d.set(
        {"banned", other},
        Value::object({{"bannedTo", clan.call.now + length}}).set("data", ownData(clan.call.params["data"])));
    if (clan.d["banned"].size() > Call::LIST)
        clan.d.remove({"banned", std::string(clan.d["banned"].members().front().key)});
    return {Notice::BAN, other};
});

const Deed UNBAN("clan.unban", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().unban(other));
    clan.d.remove({"banned", other});
    return {Notice::UNBAN, other};
});

const Deed UPDATE_PLAYER("clan.updatePlayer", [](Clan& clan) -> News {
    const std::string other = clan.other();
    demand(clan.rules().update(other));
    clan.d.set({"players", other, "data"}, ownData(clan.call.params["data"]));
    return {};
});

const Deed UPDATE_DATA("clan.updateData", [](Clan& clan) -> News {
    demand(clan.rules().updateData());
    Value data = clan.d["data"].isObject() ? clan.d["data"] : Value::object();
    try {
        rt::DataUtils::applyDeltaInPlace(data, clan.call.params["delta"]);
    } catch (const rt::DataError& error) {
        throw Rejection{400, error.what()};
    }
    clan.d.set("data", ownData(data, LARGEST_DATA));
    return {};
});

const Deed UPDATE_CLAN("clan.updateClan", [](Clan& clan) -> News {
    const Value fields = clan.call.params["data"];
    demand(clan.rules().change(fields));
    clan.describe(fields);
    return {};
});

}  // namespace

bool isInClan(Call& call, const std::string& clan) {
    return !clan.empty() && call[CLAN_OF].get(call.player()) == clan;
}

}  // namespace server
