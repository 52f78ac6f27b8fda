// The events in which the player competes with others. The player's place comes from the server, and so do
// the scores that cannot be worked out from the wins.
#include "Story.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace journey {
namespace {

using rt::Value;

// The levels whose stars count for an event: new ones, or only those past the end of the map.
enum class Counts { NewLevels, ThosePastTheMap };

void followTheStars(Story& story, const char* table, const char* score, Counts counts) {
    for (const Value& milestone : story.event.row["entry"][table].elements()) {
        const int wanted = milestone[score].toInt();
        int stars = 0, certain = 0;
        for (const Win& win : story.wins) {
            if (isOnAMap(win) || (counts == Counts::ThosePastTheMap && !win.isPastTheMap)) continue;
            const bool wasReached = stars >= wanted;
            stars += win.stars;
            certain += win.isCertain ? win.stars : 0;
            if (!wasReached && stars >= wanted)
                story.promise({}, std::to_string(wanted) + " stars were reached", win, milestone["rewards"]);
        }
        if (stars >= wanted) story.promises.back().isCertain = certain >= wanted;
    }
}

struct Result {
    int standing = 0, score = 0;  // as of now, while the contest may still run
    int place = 0;                // the final place; known, like the rewards, once the contest is over
    Value rewards;
};

bool isHimself(std::string_view id) {  // others may play on the same server
    return id == game::Singleton::gs().clientId() || id == game::Singleton::gs().socialId();
}

int scoreOf(const Value& user) {
    return user["currentVal"].toInt() - user["initialVal"].toInt();
}

std::optional<Result> resultOfTheGroup(const Story& story) {
    if (story.wins.empty()) return {};
    const bool isOver = story.isOver();
    const Value answer =
        story.askTheServer(isOver ? "pvp.claimReward" : "pvp.getGroup",
                           Value::object({{"eventId", story.event.id}, {"ack", false}, {"join", false}}));
    int standing = 0;
    for (const auto& [id, user] : answer["group"]["users"].members())
        if (++standing; isHimself(id))
            return Result{standing, scoreOf(user), isOver ? answer["reward"]["rank"].toInt() + 1 : 0,
                          answer["reward"]["rewards"]};
    return {};
}

void promiseThePlace(Story& story, int place, const Value& rewards, bool isCertain = true) {
    if (!rewards.empty())
        story.promise({}, "place " + std::to_string(place) + " was won", story.wins.back(), rewards,
                      isCertain);
}

void promiseByScore(Story& story, const Value& milestones, const char* field, int score) {
    for (const Value& milestone : milestones.elements())
        if (milestone[field].toInt() <= score)
            story.promise(milestone["id"], milestone[field].toString() + " points were reached",
                          story.wins.back(), milestone["rewards"]);
}

void followTheShowboat(Story& story) {
    const auto result = resultOfTheGroup(story);
    if (!result) return;
    promiseByScore(story, story.event.row["entry"]["intermediateRewards"], "score", result->score);
    promiseThePlace(story, result->place, result->rewards);
}

// The game pays for the player's place among the rivals whose scores it knows, or for the final place if the
// server has sent that in time.
void followTheHarvest(Story& story) {
    const auto result = resultOfTheGroup(story);
    if (!result || result->score <= 0) return;
    promiseByScore(story, story.written["fakePvp"]["scoreGoals"], "amount", result->score);
    if (result->place == 0) return;
    const Value& tiers = story.written["fakePvp"]["goals"];  // the best tier comes last
    const auto prizeOf = [&tiers](int place) {
        for (std::size_t i = tiers.size(); i-- > 0;)
            if (place <= tiers[i]["amount"].toInt() + 1) return tiers[i]["rewards"];
        return Value();
    };
    int lastSeen = 1;
    for (const auto& [id, user] : story.seen.players.members())
        lastSeen += !isHimself(id) && scoreOf(user) > result->score;
    const bool isCertain = prizeOf(lastSeen) == prizeOf(result->place);
    promiseThePlace(story, lastSeen, prizeOf(lastSeen), isCertain);
    if (isCertain) return;
    promiseThePlace(story, result->place, prizeOf(result->place), false);
    story.letOneBePaid("place", 2);
}

Value prizeOfTheRound(const Story& story, int round, int place, bool isWon) {
    for (const Value& row : story.written["roundsModule"]["rounds"][round]["roundRewards"].elements())
        if (row["win"].toBool() == isWon && row["from"].toInt() < place && place <= row["to"].toInt(place))
            return row["rewards"];
    return {};
}

// Players who drop out after a round are paid for that round; the last round pays all who are left.
void followTheLeague(Story& story) {
    const auto result = resultOfTheGroup(story);
    if (!result || result->score <= 0) return;
    int round = 0;
    for (const Value& rules : story.event.row["contest"]["rounds"].elements()) {
        const bool isOut = result->standing > rules["survivors"].toInt(result->standing);
        const bool isTheLast = !rules.has("survivors");
        if (rules["end"].toInt64() > rt::now()) return;
        if (isOut || isTheLast)
            return promiseThePlace(story, result->standing,
                                   prizeOfTheRound(story, round, result->standing, result->standing == 1));
        ++round;
    }
}

void followTheContest(Story& story) {
    if (story.written["subtype"] == "WL") return followTheLeague(story);
    followTheStars(story, "intermediateRewards", "score", Counts::NewLevels);
    if (const auto result = resultOfTheGroup(story)) promiseThePlace(story, result->place, result->rewards);
}

// The server forgets a round's result when the player joins the next round. If that happened before this
// function could ask, the player may get the prize for a victory or the one for a defeat.
void followTheTug(Story& story) {
    const Value answer =
        story.askTheServer("pvp.claimReward", Value::object({{"eventId", story.event.id}, {"ack", false}}));
    int own = 0, ours = 0, theirs = 0;
    for (const auto& [id, user] : answer["group"]["users"].members()) {
        ours += scoreOf(user);
        own += isHimself(id) ? scoreOf(user) : 0;
    }
    for (const auto& [group, team] : answer["opponents"].members())
        for (const auto& [id, user] : team["users"].members()) theirs += scoreOf(user);
    if (own > 0) story.seen.wonTeamRounds[answer["group"]["id"].toString()] = ours >= theirs;

    if (story.wins.empty()) return;
    for (int round = 0; round < int(story.written["roundsModule"]["rounds"].size()); ++round) {
        const std::string name = "round " + std::to_string(round + 1);
        const std::string groups = story.event.id + "_" + std::to_string(round) + "_";
        const auto known = story.seen.wonTeamRounds.lower_bound(groups);
        const bool isKnown = known != story.seen.wonTeamRounds.end() && known->first.starts_with(groups);
        for (const bool isWon : {true, false})
            if (!isKnown || known->second == isWon)
                story.promise({}, name + (isWon ? " was won" : " was lost"), story.wins.back(),
                              prizeOfTheRound(story, round, 1, isWon), isKnown && story.isOver());
    }
}

void followTheBoard(Story& story) {
    if (story.wins.empty()) return;
    const Value answer =
        story.askTheServer("ldrbd.getReward", Value::object({{"leaderboardId", story.event.id}}));
    promiseThePlace(story, answer["user"]["rank"].toInt() + 1, answer["reward"]["rewards"]);
}

void followTheParty(Story& story) {
    followTheStars(story, "scoreRewards", "scoreToBeat", Counts::ThosePastTheMap);
    followTheBoard(story);
}

// Each day has one challenge. A player who has completed it may claim a small pack of stickers the same
// day; otherwise the game pays the pack when the day is over.
void followTheDailyChallenge(Story& story) {
    constexpr int STICKERS = 4;
    const Value& challenge = story.written["secondaryCollection"];
    const Value prize = Value::array({Value::object({{"name", "extra_pack"}, {"amount", STICKERS}})});
    const rt::Milliseconds length = challenge["questResetTime"].toInt64();
    for (int day = 0; story.event.startTime + day * length < story.event.endTime; ++day) {
        const Value& quest = challenge["quests"][day % int(challenge["quests"].size())];
        const int wanted = quest["targetAmount"].toInt();
        int all = 0, certain = 0;
        const Win* last = nullptr;
        for (const Win& win : story.wins) {
            if (isOnAMap(win) || !win.isPastTheMap || (win.wonAt - story.event.startTime) / length != day)
                continue;
            const int step = quest["questType"] == "Star Collection" ? win.stars : 1;
            all += step;
            certain += win.isCertain ? step : 0;
            last = &win;
        }
        const bool isOver = story.event.startTime + (day + 1) * length <= rt::now();
        if (last && all >= wanted)
            story.promise(story.event.id + "_2",
                          "the challenge of its day " + std::to_string(day + 1) + " was met", *last, prize,
                          isOver && certain >= wanted);
    }
}

void followTheCup(Story& story) {
    followTheParty(story);
    followTheDailyChallenge(story);
}

const Kind KINDS[] = {{"COE", followTheHarvest}, {"PVP", followTheContest}, {"HRE", followTheShowboat},
                      {"TVT", followTheTug},     {"EOC", followTheParty},   {"DRO", followTheCup},
                      {"FIR", followTheBoard}};

}  // namespace
}  // namespace journey
