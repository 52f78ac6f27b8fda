#include "Promises.h"

#include "data/DataUtils.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "support/TestServer.h"

namespace journey {
namespace {

using rt::Value;
using server::Calendar::Event;

constexpr int FIRST_LEVEL_ON_A_MAP = 90'001;  // of an event

struct Story {
    Event event;
    const Value& written;   // its document
    std::vector<Win> wins;  // while it ran
    int mostHeld = 0;
    const Value& lastSeen;
    std::map<std::string, bool>& wonTeamRounds;
    std::function<Value(const char* operation, const Value& params)> askTheServer;
    std::vector<Promise> promises;


    void promise(const Value& goal, const std::string& deed, const Win&, const Value& rewards, bool isCertain);
};

Goods goodsIn(const Value& rewards) {
    Goods goods;
    for (const Value& reward : rewards.elements()) {
        const std::string name = reward["name"].toString();
        goods[name.ends_with("_pack") ? "stickers" : name] += reward["amount"].toInt();
    }
    return goods;
}

void Story::promise(const Value& goal, const std::string& deed, const Win& win, const Value& rewards,
                    bool isCertain) {
    promises.push_back({event.id, goal.toString(), deed, win.day, goodsIn(rewards), isCertain});
}

bool isOnAMap(const Win& win) {
    return win.level >= FIRST_LEVEL_ON_A_MAP;
}

// ---- maps ----

// Each stop has its own level.
void followTheTrail(Story& story) {
    for (const Value& stop : story.written["minimap"]["goals"].elements()) {
        const auto isThere = [&stop](const Win& win) { return win.level == stop["level"].toInt(); };
        auto first = std::ranges::find_if(story.wins, [&](const Win& win) { return isThere(win) && win.isCertain; });
        if (first == story.wins.end()) first = std::ranges::find_if(story.wins, isThere);
        if (first != story.wins.end())
            story.promise(stop["id"], stop["id"].toString() + " was won", *first, stop["rewards"],
                          first->isCertain);
    }
}

// By the stalls that he holds. Until he has seen them on the map, a rival may have some of them back.
void followTheChase(Story& story) {
    std::erase_if(story.wins, [](const Win& win) { return !isOnAMap(win); });
    for (const Value& goal : story.written["minimap"]["goals"].elements()) {
        const int wanted = goal["amount"].toInt();
        if (std::ssize(story.wins) >= wanted)
            story.promise(goal["id"], "stall " + std::to_string(wanted) + " was taken",
                          story.wins[std::size_t(wanted - 1)], goal["rewards"], story.mostHeld >= wanted);
    }
}

void followAMap(Story& story) {
    story.written["minimap"].has("territoryTimes") ? followTheChase(story) : followTheTrail(story);
}

// By the wins of a round. A level that was begun in the round before counts for neither.
void followTheMarket(Story& story) {
    const Value& market = story.written["territory"];
    const rt::Milliseconds length = market["roundDuration"].toInt64();
    const auto roundAt = [&](rt::Milliseconds time) { return int((time - story.event.startTime) / length); };
    for (int round = 0; const Value& goals : market["roundGoals"].elements()) {
        std::vector<Win> wins = story.wins;
        std::erase_if(wins, [&](const Win& win) {
            return !isOnAMap(win) || roundAt(win.begunAt) != round || roundAt(win.wonAt) != round;
        });
        const auto certain = std::ranges::count_if(wins, &Win::isCertain);
        ++round;
        for (const Value& goal : goals.elements()) {
            const int wanted = goal["amount"].toInt();
            if (std::ssize(wins) >= wanted)
                story.promise(goal["id"],
                              "stall " + std::to_string(wanted) + " of round " + std::to_string(round) +
                                  " was taken",
                              wins[std::size_t(wanted - 1)], goal["rewards"], certain >= wanted);
        }
    }
}

// ---- contests ----

// Of those that count stars, by the levels that bring any: the new ones, or those past the end of the map.
void followTheStars(Story& story, const char* table, const char* score, bool isPastTheMap) {
    for (const Value& milestone : story.event.row["entry"][table].elements()) {
        const int wanted = milestone[score].toInt();
        int stars = 0, certain = 0;
        for (const Win& win : story.wins) {
            if (isOnAMap(win) || win.isPastTheMap != isPastTheMap) continue;
            const bool wasReached = stars >= wanted;
            stars += win.stars;
            certain += win.isCertain ? win.stars : 0;
            if (!wasReached && stars >= wanted)
                story.promise({}, std::to_string(wanted) + " stars were reached", win, milestone["rewards"], true);
        }
        if (stars >= wanted) story.promises.back().isCertain = certain >= wanted;
    }
}

// ---- what goes by rank or by a score that only the game can count: by the server's word ----

struct Result {
    int standing = 0, score = 0;  // at the moment
    int place = 0;                // these once the contest is over
    Value rewards;
};

bool isANeighbour(std::string_view id) {
    return id.starts_with("BOT_");
}

int scoreOf(const Value& user) {
    return user["currentVal"].toInt() - user["initialVal"].toInt();
}

std::optional<Result> resultOfTheGroup(const Story& story) {
    if (story.wins.empty()) return {};
    const bool isOver = story.event.endTime <= rt::runtime().time().now();
    const Value answer =
        story.askTheServer(isOver ? "pvp.claimReward" : "pvp.getGroup",
                           Value::object({{"eventId", story.event.id}, {"ack", false}, {"join", false}}));
    int standing = 0;
    for (const auto& [id, user] : answer["group"]["users"].members())
        if (++standing; !isANeighbour(id))
            return Result{standing, scoreOf(user), isOver ? answer["reward"]["rank"].toInt() + 1 : 0,
                          answer["reward"]["rewards"]};
    return {};
}

void followTheLeague(Story&);

void promiseThePlace(Story& story, int place, const Value& rewards) {
    if (!rewards.empty())
        story.promise({}, "place " + std::to_string(place) + " was won", story.wins.back(), rewards, true);
}

void promiseByScore(Story& story, const Value& milestones, const char* field, int score) {
    for (const Value& milestone : milestones.elements())
        if (milestone[field].toInt() <= score)
            story.promise(milestone["id"], milestone[field].toString() + " points were reached",
                          story.wins.back(), milestone["rewards"], true);
}

void followTheContest(Story& story) {
    if (story.written["subtype"] == "WL") return followTheLeague(story);
    followTheStars(story, "intermediateRewards", "score", false);
    if (const auto result = resultOfTheGroup(story)) promiseThePlace(story, result->place, result->rewards);
}

void followTheShowboat(Story& story) {
    const auto result = resultOfTheGroup(story);
    if (!result) return;
    promiseByScore(story, story.event.row["entry"]["intermediateRewards"], "score", result->score);
    promiseThePlace(story, result->place, result->rewards);
}

// His place is the one among those that he last saw.
void followTheHarvest(Story& story) {
    const auto result = resultOfTheGroup(story);
    if (!result || result->score <= 0) return;
    promiseByScore(story, story.written["fakePvp"]["scoreGoals"], "amount", result->score);
    if (result->place == 0) return;
    int ahead = 0;
    for (const auto& [id, user] : story.lastSeen.members())
        ahead += isANeighbour(id) && scoreOf(user) > result->score;
    const Value& tiers = story.written["fakePvp"]["goals"];  // the best comes last
    for (std::size_t i = tiers.size(); i-- > 0;)
        if (ahead <= tiers[i]["amount"].toInt()) return promiseThePlace(story, ahead + 1, tiers[i]["rewards"]);
}

Value prizeOfTheRound(const Story& story, int round, int place, bool isWon) {
    for (const Value& row : story.written["roundsModule"]["rounds"][round]["roundRewards"].elements())
        if (row["win"].toBool() == isWon && row["from"].toInt() < place && place <= row["to"].toInt(place))
            return row["rewards"];
    return {};
}

// Each round sends some home, who are paid for it; the last pays all who are left.
void followTheLeague(Story& story) {
    const auto result = resultOfTheGroup(story);
    if (!result || result->score <= 0) return;
    int round = 0;
    for (const Value& rules : story.event.row["contest"]["rounds"].elements()) {
        const bool isOut = result->standing > rules["survivors"].toInt(result->standing);
        const bool isTheLast = !rules.has("survivors");
        if (rules["end"].toInt64() > rt::runtime().time().now()) return;
        if (isOut || isTheLast)
            return promiseThePlace(story, result->standing,
                                   prizeOfTheRound(story, round, result->standing, result->standing == 1));
        ++round;
    }
}

// The server forgets a round as the next begins. So he must have slept through its end, else it is not known.
void followTheTug(Story& story) {
    const Value answer =
        story.askTheServer("pvp.claimReward", Value::object({{"eventId", story.event.id}, {"ack", false}}));
    int own = 0, ours = 0, theirs = 0;
    for (const auto& [id, user] : answer["group"]["users"].members()) {
        ours += scoreOf(user);
        own += isANeighbour(id) ? 0 : scoreOf(user);
    }
    for (const auto& [group, team] : answer["opponents"].members())
        for (const auto& [id, user] : team["users"].members()) theirs += scoreOf(user);
    if (own > 0) story.wonTeamRounds[answer["group"]["id"].toString()] = ours >= theirs;

    if (story.wins.empty()) return;
    for (int round = 0; round < int(story.written["roundsModule"]["rounds"].size()); ++round) {
        const std::string name = "round " + std::to_string(round + 1);
        const std::string groups = story.event.id + "_" + std::to_string(round) + "_";
        const auto known = story.wonTeamRounds.lower_bound(groups);
        const bool isKnown = known != story.wonTeamRounds.end() && known->first.starts_with(groups);
        for (const bool isWon : {true, false})
            if (!isKnown || known->second == isWon)
                story.promise({}, name + (isWon ? " was won" : " was lost"), story.wins.back(),
                              prizeOfTheRound(story, round, 1, isWon), isKnown);
    }
}

void followTheBoard(Story& story) {
    if (story.wins.empty()) return;
    const Value answer =
        story.askTheServer("ldrbd.getReward", Value::object({{"leaderboardId", story.event.id}}));
    promiseThePlace(story, answer["user"]["rank"].toInt() + 1, answer["reward"]["rewards"]);
}

void followTheParty(Story& story) {
    followTheStars(story, "scoreRewards", "scoreToBeat", true);
    followTheBoard(story);
}

// One a day, by turns; whoever has met it gets a small pack.
void followTheDailyChallenge(Story& story) {
    constexpr int STICKERS = 3;
    const Value& challenge = story.written["secondaryCollection"];
    const Value prize = Value::array({Value::object({{"name", "extra_pack"}, {"amount", STICKERS}})});
    const rt::Milliseconds length = challenge["questResetTime"].toInt64();
    for (int day = 0; story.event.startTime + day * length < story.event.endTime; ++day) {
        const Value& quest = challenge["quests"][day % int(challenge["quests"].size())];
        const int wanted = quest["targetAmount"].toInt();
        int all = 0, certain = 0;
        const Win* last = nullptr;
        for (const Win& win : story.wins) {
            if (isOnAMap(win) || !win.isPastTheMap || (win.wonAt - story.event.startTime) / length != day) continue;
            const int step = quest["questType"] == "Star Collection" ? win.stars : 1;
            all += step;
            certain += win.isCertain ? step : 0;
            last = &win;
        }
        if (last && all >= wanted)
            story.promise(story.event.id + "_2", "the challenge of its day " + std::to_string(day + 1) + " was met",
                          *last, prize, certain >= wanted);
    }
}

void followTheCup(Story& story) {
    followTheParty(story);
    followTheDailyChallenge(story);
}

// Not followed yet: the streak, which pays
// nothing that can be kept; the regatta, the falls, the seasonal story; the jar, the post and the catch, to
// which nothing leads.
struct Kind {
    std::string_view type;
    void (*follow)(Story&);
};
constexpr Kind KINDS[] = {{"LTM", followAMap},
                          {"ETT", followTheMarket},
                          {"COE", followTheHarvest},
                          {"PVP", followTheContest},
                          {"HRE", followTheShowboat},
                          {"TVT", followTheTug},
                          {"EOC", followTheParty},
                          {"DRO", followTheCup},
                          {"FIR", followTheBoard}};

}  // namespace

Promises::Promises(test::TestServer& server, const std::string& packageFolder)
    : _server(server), _written(packageFolder + "/server") {
    for (const char* operation : {"pvp.getGroup", "pvp.updateScore"})
        server.lie(operation, [this](const Value& reply) {
            const Value& group = reply["r"]["r"]["group"];
            for (const Event& event : server::Calendar::eventsAt(_written, rt::runtime().time().now()))
                if (rt::runtime().time().now() < event.endTime && group["id"].text().starts_with(event.id))
                    _lastSeen[event.id] = group["users"];
            return reply;
        });
}

void Promises::seeHeldStalls(int count) {
    for (const Event& event : server::Calendar::eventsAt(_written, rt::runtime().time().now()))
        if (event.startTime <= rt::runtime().time().now() && rt::runtime().time().now() < event.endTime)
            _mostHeld[event.id] = std::max(_mostHeld[event.id], count);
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

std::vector<Promise> Promises::earnedBy(const std::vector<Win>& wins) {
    const Value documents =
        game::Singleton::bootstrapConfig().getConfigDataByName("EventsDefaultConfig")["events"];
    std::vector<Promise> all;
    for (const Event& event : server::Calendar::eventsAt(_written, rt::runtime().time().now())) {
        const auto kind = std::ranges::find(KINDS, event.row["type"].toString(), &Kind::type);
        const Value& written = documents[event.row["template"].toString(event.row["theme"].text())];
        if (kind == std::end(KINDS) || event.startTime > rt::runtime().time().now()) continue;
        Story story{event, written, wins, _mostHeld[event.id], _lastSeen[event.id], _wonTeamRounds,
                    [this](const char* operation, const Value& params) { return wouldAnswer(operation, params); }};
        std::erase_if(story.wins, [&](const Win& win) {
            return win.wonAt < event.startTime || win.wonAt >= event.endTime ||
                   win.newestLevel < written["minLevel"].toInt();
        });
        kind->follow(story);
        _sources.insert(event.id);
        _sources.insert(event.id + "_2");  // its daily challenge
        for (const char* goals : {"minimap.goals", "territory.roundGoals[0]"})
            for (const Value& goal : rt::DataUtils::getProperty(written, goals).elements())
                _sources.insert(goal["id"].toString());
        std::ranges::move(story.promises, std::back_inserter(all));
    }
    return all;
}

}  // namespace journey
