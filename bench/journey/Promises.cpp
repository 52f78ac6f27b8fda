#include "Story.h"

#include "data/DataUtils.h"
#include "data/formats/Json.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "support/TestServer.h"

namespace journey {
namespace {

using rt::Value;
using server::Calendar::Event;

// The game sends these requests, and their responses are noted here.
constexpr const char* HEARD[] = {"pvp.getGroup", "pvp.updateScore"};

std::map<std::string, Kind>& kinds() {
    static std::map<std::string, Kind> all;
    return all;
}

Goods goodsIn(const Value& rewards) {
    Goods goods;
    for (const Value& reward : rewards.elements()) {
        const std::string name = reward["name"].toString();
        goods[name.ends_with("_pack") ? "stickers" : name] += reward["amount"].toInt();
    }
    return goods;
}

// Some events stay open for a while after their end, for players who have begun them.
rt::Milliseconds graceOf(const Event& event) {
    constexpr rt::Milliseconds DAY = 86'400'000;
    return event.row["linger"].toInt() * DAY;
}

}  // namespace

Kind::Kind(const std::string& type, Reader reader, Watcher watcher, std::string itsSource)
    : read(reader), watch(watcher), source(std::move(itsSource)) {
    kinds().emplace(type, *this);
}

const Kind* Kind::of(const Event& event) {
    const auto found = kinds().find(event.row["type"].toString(event.row["theme"].text()));
    return found == kinds().end() ? nullptr : &found->second;
}

void Seen::note(const std::string& deed, rt::Milliseconds time, std::vector<rt::Milliseconds> rivals) {
    const auto known = std::ranges::find(deeds, deed, &Deed::name);
    if (known == deeds.end())
        deeds.push_back({{.day = today}, deed, time, std::move(rivals)});
    else
        known->isCertain = true;  // the deed still shows, so no kill has undone it
}

void Story::promise(const Value& goal, const std::string& deed, const Moment& moment, const Value& rewards,
                    bool isCertain) {
    promises.push_back({event.id, goal.toString(), deed, moment.day, goodsIn(rewards), isCertain});
}

void Story::letOneBePaid(const std::string& choice, std::size_t ofTheLast) {
    for (Promise& promise : std::span(promises).last(ofTheLast)) promise.choice = choice;
}

Promises::Promises(test::TestServer& server, const std::string& packageFolder,
                   const server::Calendar::Settings& calendar)
    : _server(server), _written(packageFolder + "/server") {
    calendar.applyTo(_written);
    for (const char* operation : HEARD)
        server.lie(operation, [this](const Value& reply) {
            const Value& group = reply["r"]["r"]["group"];
            for (const Event& event : runningEvents())
                if (group["id"].text().starts_with(event.id)) _seen[event.id].players = group["users"];
            return reply;  // the game gets the response unchanged
        });
}

Promises::~Promises() {
    for (const char* operation : HEARD) _server.lie(operation, nullptr);
}

std::vector<Event> Promises::runningEvents() {
    std::vector<Event> events = server::Calendar::eventsAt(_written, rt::now());
    std::erase_if(
        events, [](const Event& event) { return event.startTime > rt::now() || event.endTime <= rt::now(); });
    return events;
}

void Promises::seeHeldStalls(int count) {
    for (const Event& event : runningEvents())
        _seen[event.id].mostHeld = std::max(_seen[event.id].mostHeld, count);
}

void Promises::look(int day) {
    for (const Event& event : server::Calendar::eventsAt(_written, rt::now())) {
        const Kind* kind = Kind::of(event);
        const bool mayBeginAnything =
            event.startTime <= rt::now() && rt::now() < event.endTime + graceOf(event);
        if (!kind || !kind->watch || !mayBeginAnything) continue;
        _seen[event.id].today = day;
        kind->watch(event, _seen[event.id]);
    }
}

void Promises::afterAKill(rt::Milliseconds time) {
    for (auto& [id, seen] : _seen) forgetAfterAKill(seen.deeds, &Deed::time, time);
}

Value Promises::wouldAnswer(const char* operation, const Value& params) {
    const test::TestServer::Snapshot before = _server.snapshot();
    const server::Response response =
        _server.handle({.method = "POST",
                        .path = "gs/test/aOp",
                        .headers = {{"x-gs-clientid", game::Singleton::gs().clientId()}},
                        .body = rt::toJson(Value::object({{"n", operation}, {"p", params}}))});
    _server.restore(before);
    return rt::tryParseJson(response.body).value_or(Value())["r"]["r"];
}

bool Promises::readDocuments() {
    if (_documents.empty())  // a game that has just started has not read its documents yet
        _documents = game::Singleton::bootstrapConfig().getConfigDataByName("EventsDefaultConfig")["events"];
    return !_documents.empty();
}

Streak Promises::runningStreak() {
    if (!readDocuments()) return {};
    for (const Event& event : runningEvents())
        if (event.row["type"] == "WSE") {
            const Value& written = _documents[event.row["theme"].text()];
            return {event.id, written["minLevel"].toInt(), written["winstreak"]["goals"]};
        }
    return {};
}

std::vector<Promise> Promises::earnedBy(const std::vector<Win>& wins) {
    if (!readDocuments()) return {};
    std::vector<Promise> all;
    for (const Event& event : server::Calendar::eventsAt(_written, rt::now())) {
        const Kind* kind = Kind::of(event);
        if (!kind || event.startTime > rt::now()) continue;
        const Value& written = _documents[event.row["template"].toString(event.row["theme"].text())];
        Story story{
            event, written, wins, _seen[event.id],
            [this](const char* operation, const Value& params) { return wouldAnswer(operation, params); }};
        std::erase_if(story.wins, [&](const Win& win) {
            return win.wonAt < event.startTime || win.wonAt >= event.endTime + graceOf(event) ||
                   win.newestLevel < written["minLevel"].toInt();
        });
        kind->read(story);
        noteSources(event, written);
        if (!kind->source.empty()) _sources.insert(kind->source);
        std::ranges::move(story.promises, std::back_inserter(all));
    }
    return all;
}

// A known source that ends in a slash covers all sources that begin with it.
bool Promises::pays(std::string_view source) const {
    return std::ranges::any_of(_sources, [source](const std::string& known) {
        return known == source || (known.ends_with('/') && source.starts_with(known));
    });
}

void Promises::noteSources(const Event& event, const Value& written) {
    _sources.insert(event.id);
    _sources.insert(event.id + "_2");  // its daily challenge
    for (const Value& goals :
         {written["minimap"]["goals"], rt::DataUtils::getProperty(written, "territory.roundGoals[0]"),
          event.row["entry"]["login"]["goals"]})
        for (const Value& goal : goals.elements()) _sources.insert(goal["id"].toString());
}

}  // namespace journey
