// The requests that the game's client posts to gs/<game>/<request>, and the envelope around all of them.
#include "data/DataUtils.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "server/services/Contest.h"

namespace server {
namespace {

constexpr Table TUNED{"tuned"};  // key: a document's name
constexpr Table ROSTER{"roster"};
constexpr int LOG_ROWS_KEPT = 5000;  // of each player: some months

// ---- configuration ----

const ConfigPart PACKED("2 packed", [](Call& call) { return call.content.document("config"); });

struct Configuration {
    Value parts;
    int version;
};

int versionOf(const Value& config) {
    const std::string digest = rt::md5(rt::toJson(config, rt::JsonLayout::Compact, rt::KeyOrder::Sorted));
    return std::max(int(std::stoul(digest.substr(0, 8), nullptr, 16) >> 1), 1);
}

Value bothChanges(Value earlier, const Value& later);

// Null stands for an element that stays as it is.
Value bothLists(Value earlier, const Value& later) {
    for (std::size_t i = 0; i < later.size(); ++i) {
        if (later[i].isNull()) continue;
        const Value both = bothChanges(earlier[i], later[i]);
        earlier.setElement(i, both.isAbsent() ? nullptr : both);
    }
    while (!earlier.empty() && earlier[earlier.size() - 1].isNull()) earlier.truncate(earlier.size() - 1);
    return earlier;
}

// Does what both changes do, one after the other. Null takes an earlier change back, and {} changes nothing.
// The result is absent if nothing is left to change.
Value bothChanges(Value earlier, const Value& later) {
    if (later.isNull()) return {};
    if (later.empty()) return later.isObject() ? earlier : later;

    constexpr std::string_view REPLACED = "__tuning";  // the game then ignores all other members
    if (earlier.has(REPLACED) && !later.has(REPLACED))
        earlier.set(REPLACED, bothChanges(earlier[REPLACED], later));
    else if (later.isArray())
        earlier = bothLists(earlier, later);
    else
        for (const auto& [key, change] : later.members())
            earlier.set(key,
                        key == REPLACED && !change.isNull() ? change : bothChanges(earlier[key], change));
    const bool isEmptied = earlier.empty() && (earlier.isObject() || earlier.isArray());
    return isEmptied ? Value() : earlier;
}

// The games know contests from the server's lists. A change in EventsConfigLive, even of the end alone, would
// count as another event with the same id, and hide the contest.
Value withoutContests(Call& call, Value change) {
    const Value groups = change["events"];
    for (const auto& [group, entries] : groups.members())
        for (const auto& [id, entry] : entries.members())
            if (Contest::find(call, "versus", id) || Contest::find(call, "boards", id))
                change = bothChanges(change, Value::object().set({"events", group, id}, nullptr));
    return change;
}

// The changes that the command `config` has made, by document. Earlier versions also stored null, and changes
// of contests.
Value changesByHand(Call& call) {
    const Value stored = call[TUNED].all("");
    Value changes = Value::object();
    for (const auto& [document, change] : stored.members())
        changes.set(document, withoutContests(call, bothChanges({}, change)));
    return changes;
}

// If two parts set the same value, the one with the lower number wins, and changes made by hand win over all.
// The configuration is the same for all players, and events begin and end on a full minute, so it is computed
// once a minute.
const Configuration& configuration(Call& call) {
    constexpr Milliseconds MINUTE = 60'000;
    const Value byHand = changesByHand(call);
    const std::string key = std::to_string(call.now / MINUTE) + rt::toJson(byHand);
    return call.content.derived<Configuration>("configuration", key, [&] {
        Value config = Value::object();
        for (const std::string_view part : ConfigParts::names())
            config = rt::DataUtils::mergeData(ConfigParts::run(part, call), config);
        config = bothChanges(config, byHand);
        return Configuration{config, versionOf(config)};
    });
}

// Sends the whole configuration with each response, until the client has acknowledged its current version.
Value configurationNews(Call& call, const Value& said) {
    if (said["cmd"] == "ign") return {};
    if (said.isObject()) call.remember("config", said["cmd"] == "sfc" ? -1 : said["a"].toInt());
    const int held = call.profileOf(call.player())["config"].toInt();
    const auto& [config, version] = configuration(call);
    if (held != version && (held != 0 || !config.empty()))
        return Value::object({{"c", config}, {"v", version}});
    return said.isObject() ? Value::object({{"a", held}}) : Value();
}

// ---- the other parts of the envelope ----

Value information(Call& call, const Value& said) {
    if (!said["force"].toBool()) return {};
    const Value data = Value::object({{"clientId", call.clientId()},
                                      {"alias", Call::aliasOf(call.player())},
                                      {"cohort", Value::object()},
                                      {"installTs", call.profileOf(call.player())["installTs"]}});
    return Value::object({{"d", data}, {"v", 1}});
}

// Stores only the fields below: the client's member "arbitrary" may contain an access token.
void noteClient(Call& call, const Value& said) {
    if (!said.isObject()) return;
    Value client = Value::object({{"seen", call.now / 1000}});
    for (const auto& [block, field] :
         {std::pair{"version", "app"}, {"device", "platform"}, {"locale", "gameLocale"}})
        client.set(field, upTo(Call::NAME, said[block][field].text()));
    call[ROSTER].put("", Call::aliasOf(call.player()), client);
}

Value pushedEvents(Call& call, const Value& said) {
    Value waiting;
    const Value events = call[PUSHED].all(call.player());
    for (const auto& [key, event] : events.members()) {
        if (event["s"].toInt64() <= said["a"].toInt64())
            call[PUSHED].erase(call.player(), key);
        else
            waiting.add(event);
    }
    return Value::object().set("q", waiting);
}

// If there is a gap between the previous batch and this one, lines were lost. We ask the client to send them
// again, but only once, since it may no longer have them.
//
// A line that arrives twice has the same number and time, so it is kept once. The number alone would not be
// enough: a game that was installed again, knew this server by another address, or has an older save, starts
// again at a lower number, and its lines would replace earlier ones.
Value keepLog(Call& call, const Value& said) {
    if (!said.isObject()) return {};
    const std::string alias = Call::aliasOf(call.player());
    std::int64_t sequence = std::uint32_t(said["s"].toInt64());
    Value kept = call.profileOf(call.player())["log"];
    if (sequence > kept["next"].toInt64() && !kept.has("sentBack")) {
        call.remember("log", kept.set("sentBack", true));
        return Value::object({{"s", kept["next"].toInt64()}});
    }
    for (const Value& entry : said["e"].elements().first(std::min(said["e"].elements().size(), Call::LIST))) {
        const std::int64_t time = entry["t"].toInt64();
        const Value row = Value::object({{"t", time},
                                         {"l", entry["l"].toInt()},
                                         {"n", upTo(Call::TEXT, entry["n"].text())},
                                         {"f", upTo(Call::TEXT, entry["f"].text())}});
        call[LOG].put(alias, std::to_string(sequence++) + "-" + std::to_string(time), row);
    }
    // Finding the oldest lines means counting them all, so this is only done once every few hundred lines of
    // a player.
    constexpr int BETWEEN_COUNTS = LOG_ROWS_KEPT / 10;
    if (sequence / BETWEEN_COUNTS != kept["next"].toInt64() / BETWEEN_COUNTS)
        call[LOG].keepLatest(alias, LOG_ROWS_KEPT);
    call.remember("log", Value::object({{"next", sequence}}));
    return Value::object({{"s", sequence}});
}

// The result is never empty, because the client would then repeat its own envelope for ever.
Value envelopeFor(Call& call, const Value& said) {
    noteClient(call, said["h"]);
    return Value()
        .set("i", information(call, said["i"]))
        .set("e", pushedEvents(call, said["e"]))
        .set("c", configurationNews(call, said["c"]))
        .set("l", keepLog(call, said["l"]));
}

// ---- requests ----

const Route DOOR("POST", "gs/*/*", [](Call& call) {
    const auto* request = Requests::find(call.pathParts[1]);
    if (!request) throw Rejection{404, "unknown request"};
    const std::string client = call.clientId();
    const Value body = call.params = call.bodyAsJson();

    Value reply = (*request)(call);
    Response response = Response::json(reply.set("_", envelopeFor(call, body["_"])));
    response.headers["X-GS-ClientId"] = client;
    return response;
});

const Request NOTHING("nop", [](Call&) { return Value::object(); });

const Request OPERATION("aOp", [](Call& call) {
    const auto* operation = Operations::find(call.params["n"].text());
    if (!operation) return Value::object({{"s", false}, {"m", "unknown operation"}});
    call.params = call.params["p"];
    const Value result = call.attempt(*operation);
    return Value::object({{"s", true}, {"r", call.beside.set("r", result)}});
});

// ---- commands ----

const Command LIST_PLAYERS("players", [](Call& call, Words) {
    return rt::toJson(call[ROSTER].ofAll(), rt::JsonLayout::Pretty);
});

const Command SHOW_LOG("log", [](Call& call, Words) { return lineByLine(call[LOG].ofAll()); });

void requireDocument(Call& call, const std::string& name) {
    const Value& documents = call.content.document("documents");
    const bool isKnown = std::ranges::count(documents.elements(), Value(name)) > 0 ||
                         call.content.document("config").has(name) || documents.isNothing();
    if (!isKnown) throw std::invalid_argument("no game has a document " + name + "; see content/config");
}

void requireLanguages(const Value& texts) {
    for (const auto& [key, text] : texts.members())
        if (!text.isObject() && !text.isNull())
            throw std::invalid_argument(R"(a text is given per language: {")" + key +
                                        R"(": {"en-US": "..."}})");
}

void requireNoContest(Call& call, const Value& change) {
    if (withoutContests(call, change) != change)
        throw std::invalid_argument(
            "a contest cannot be changed or ended like this: whoever takes part plays it as announced. "
            "To keep others out, remove its row from content/server/calendar.json");
}

// An empty change takes all earlier ones back, even if the document no longer exists.
const Command TUNE("config", [](Call& call, Words words) -> std::string {
    const Value earlier = changesByHand(call);
    if (words.empty()) return rt::toJson(earlier, rt::JsonLayout::Pretty);
    const auto delta = words.size() == 2 ? rt::tryParseJson(words[1]) : std::nullopt;
    if (!delta || !delta->isObject())
        throw std::invalid_argument("usage: config DOCUMENT JSON; {} takes it back");
    Value changes;
    if (!delta->empty()) {
        requireDocument(call, words[0]);
        if (words[0] == "TextConfig") requireLanguages(*delta);
        requireNoContest(call, bothChanges({}, *delta));
        changes = bothChanges(earlier[words[0]], *delta);
    }
    if (changes.isAbsent())
        call[TUNED].erase("", words[0]);
    else
        call[TUNED].put("", words[0], changes);
    return changes == earlier[words[0]] ? "Nothing changes. `config` lists the current changes."
                                        : "Each game gets it with its next request.";
});

const Command PUSH("push", [](Call& call, Words words) {
    const auto data = words.size() == 3 ? rt::tryParseJson(words[2]) : std::nullopt;
    if (!data) throw std::invalid_argument("usage: push PLAYER TYPE JSON");
    const std::string player = call.playerNamed(words[0]);
    call.push(player, words[1], *data);
    return "The game gets it with its next request.";
});

}  // namespace

std::string lineByLine(const Value& rows) {
    std::string lines = "{";
    for (const auto& [key, row] : rows.members())
        lines.append(lines.size() > 1 ? ",\n" : "\n")
            .append(rt::toJson(Value(key)))
            .append(": ")
            .append(rt::toJson(row));
    return lines.append("\n}");
}

}  // namespace server
