// Versus groups: a few players and the townsfolk, against each other or as a team against another.
#include "server/services/Contest.h"

namespace server {
namespace {

constexpr int NOT_OVER = 1, OVER = 2, INVALID_EVENT = 5, NOT_IN_GROUP = 10, NOT_STARTED = 14;

// owner: a group's id; key: the player. {initialVal, scores: the score at the end of each round so far,
// heard: the round in which the game last reported a score}
constexpr Table GROUPS{"groups"};

// The caller's place in one event. Its seat is {round, number: of the group, reported: the last score sent,
// reward, fixedAt, ackedAt}.
class Versus {
public:
    explicit Versus(Call& call) : _call(call), _contest(contestOf(call)) {
        _seat = call[Contest::SEATS].get(_contest.event.id, call.player());
        if (forgetAnEarlierEnd(_seat, _call.now, end())) keep();
    }

    Value getGroup() {
        const bool movesOn = _seat.has("ackedAt") && round() < _contest.roundAt(_call.now) && isRunning();
        if ((!_seat.isObject() || movesOn) && _call.params["join"].toBool(true)) joinTheRunningRound();
        if (_seat.isObject()) return answer();
        // After the event, shows the group into which `claimReward` would put a player who was offline.
        const bool comesLate = !isRunning() && !hasTeams();
        return Value::object({{"group", comesLate ? group(numberWithRoom(0)) : Value::object()}});
    }

    Value updateScore() {
        if (!isRunning()) throw Refusal{OVER, "the event is over"};
        if (!_seat.isObject()) joinTheRunningRound();
        report(_call.now);
        return answer();
    }

    // A caller with a score but no seat gets a seat now: the game was offline, or we have lost the record.
    // The score in the first claim is treated as if it had arrived before the end, because the game itself
    // counts no level that began after the end.
    Value claimReward() {
        if (!_seat.isObject() && scoreIn(_call.params["clientScore"]) > 0) {
            const int lastEnded = _contest.roundAt(_call.now) - isRunning();
            if (isRunning() && (!hasTeams() || lastEnded < 0))
                throw Refusal{NOT_OVER, "the event is not over"};
            join(hasTeams() ? lastEnded : 0);
        }
        if (!_seat.isObject()) throw Refusal{NOT_IN_GROUP, "the player is in no group"};
        if (_call.now < end()) throw Refusal{NOT_OVER, "the event is not over"};
        report(_seat.has("reward") ? _call.now : end() - 1);
        if (!_seat.has("reward")) {
            const std::vector<Entrant> ranked = standings(number());
            const auto own = std::ranges::find(ranked, Entrant::idOf(_call, _call.player()), &Entrant::id);
            const int rank = int(own - ranked.begin());
            const Value rewards =
                own->score() > 0 ? _contest.rewardsFor("finalRewards", rank) : Value::array();
            _seat.set("fixedAt", _call.now);
            keep("reward", Value::object({{"rank", rank}, {"rewards", rewards}}));
        }
        if (_call.params["ack"].toBool(true)) keep("ackedAt", _call.now);
        return answer().set("reward", _seat["reward"]);
    }

    // A repeated request may arrive when the player is already in the next round. It must not acknowledge the
    // prize of that round, which is still being played.
    Value ackReward() {
        if (!_seat.isObject()) throw Refusal{NOT_IN_GROUP, "the player is in no group"};
        if (_call.now >= end() && !_seat.has("ackedAt")) keep("ackedAt", _call.now);
        return answer();
    }

private:
    static Contest contestOf(Call& call) {
        const std::optional<Contest> contest =
            Contest::find(call, "versus", call.text("eventId", Call::NAME));
        if (!contest) throw Refusal{INVALID_EVENT, "there is no such event"};
        if (call.now < contest->event.startTime) throw Refusal{NOT_STARTED, "the event has not started"};
        return *contest;
    }

    bool hasTeams() const { return _contest.rules()["teams"].toBool(); }
    bool isRunning() const { return _call.now < _contest.event.endTime; }
    int round() const { return _seat["round"].toInt(); }
    int number() const { return _seat["number"].toInt(); }
    Milliseconds start() const { return hasTeams() ? _contest.startOf(round()) : _contest.start(); }
    Milliseconds end() const { return hasTeams() ? _contest.endOf(round()) : _contest.event.endTime; }
    int stageAt(Milliseconds time) const { return hasTeams() ? 0 : _contest.roundAt(time); }
    std::string groupId(int number) const {
        return std::string(_contest.event.id)
            .append("_")
            .append(std::to_string(round()))
            .append("_")
            .append(std::to_string(number));
    }

    void keep() { _call[Contest::SEATS].put(_contest.event.id, _call.player(), _seat); }
    void keep(std::string_view key, Value value) {
        _seat.set(key, std::move(value));
        keep();
    }

    void joinTheRunningRound() {
        if (!isRunning()) throw Refusal{OVER, "the event is over"};
        join(hasTeams() ? _contest.roundAt(_call.now) : 0);
    }

    // In a contest of teams, players join a new team in each round. Of two opposing teams, one is filled
    // first in even rounds, the other in odd rounds. So the same players are not always on the same side.
    void join(int newRound) {
        const int initialVal = _seat["reported"].toInt(_contest.rules()["from"].toInt());
        _seat = Value::object({{"round", newRound}, {"reported", initialVal}});
        const int number = numberWithRoom(hasTeams() ? newRound % 2 : 0);
        keep("number", number);
        _call[GROUPS].put(groupId(number), _call.player(), Value::object({{"initialVal", initialVal}}));
    }
    int numberWithRoom(int side) {
        int number = 0;
        while (int(_call[GROUPS].all(groupId(number ^ side)).size()) >= _contest.size()) ++number;
        return number ^ side;
    }

    // Keeps the highest score, so a report that arrives late or twice does no harm. Also enters the score for
    // all rounds since the previous report: a game reports a round's result only after the round, and may
    // have been offline.
    void report(Milliseconds time) {
        const int score = std::max(scoreIn(_call.params["clientScore"]), _seat["reported"].toInt());
        keep("reported", score);
        if (time >= end()) return;
        Value member = _call[GROUPS].get(groupId(number()), _call.player());
        Value scores = member["scores"].isArray() ? member["scores"] : Value::array();
        const int now = stageAt(time);
        for (int stage = std::min(member["heard"].toInt(), now); stage <= now; ++stage)
            scores.setElement(std::size_t(stage), score);
        _call[GROUPS].put(groupId(number()), _call.player(), member.set("scores", scores).set("heard", now));
    }

    Names namesOfThePlayers(int number) {
        Names names;
        for (const int team : {number, hasTeams() ? number ^ 1 : number}) {
            const Value members = _call[GROUPS].all(groupId(team));
            for (const auto& [player, member] : members.members())
                names.insert(Entrant::nameOf(_call, player));
        }
        return names;
    }

    std::vector<Entrant> entrantsAt(int number, Milliseconds time, const Names& ofPlayers) {
        std::vector<Entrant> entrants;
        const Value members = _call[GROUPS].all(groupId(number));
        for (const auto& [player, member] : members.members()) {
            int score = member["initialVal"].toInt();
            for (int stage = 0; stage <= stageAt(time); ++stage) score = member["scores"][stage].toInt(score);
            entrants.push_back(Entrant::ofPlayer(_call, player, member["initialVal"].toInt(), score));
        }
        for (int seat = int(members.size()); seat < _contest.size(); ++seat) {
            const Townsperson neighbour{groupId(number),
                                        seat,
                                        _contest.size(),
                                        _contest.rules()["par"].toDouble(),
                                        start(),
                                        end(),
                                        hasTeams() ? number % 2 : 0,
                                        groupId(number / 2)};
            Entrant& entrant = entrants.emplace_back(neighbour.at(_call, time, ofPlayers));
            entrant.initialVal = _contest.rules()["from"].toInt();
            entrant.currentVal += entrant.initialVal;
        }
        return entrants;
    }

    // Best first. Eliminated players keep the score that they had at the end of their last round.
    std::vector<Entrant> standings(int number) {
        const Milliseconds now = std::min(_call.now, end());
        const Names ofPlayers = namesOfThePlayers(number);
        std::vector<Entrant> ranked, out;
        for (int stage = 0; stage <= stageAt(now); ++stage) {
            const bool isLast = stage == stageAt(now);
            ranked = entrantsAt(number, isLast ? now : _contest.endOf(stage) - 1, ofPlayers);
            for (const Entrant& gone : out) *std::ranges::find(ranked, gone.id, &Entrant::id) = gone;
            std::ranges::sort(ranked, &Entrant::isAheadOf);
            const int survivors = _contest.rules()["rounds"][stage]["survivors"].toInt(_contest.size());
            out.assign(ranked.begin() + std::clamp(survivors, 0, int(ranked.size())), ranked.end());
        }
        return ranked;
    }

    Value group(int number) {
        Value users = Value::object();
        for (const Entrant& entrant : standings(number)) users.set(entrant.id, entrant.toValue());
        return Value::object({{"id", groupId(number)}, {"createdAt", start()}, {"users", users}});
    }

    Value answer() {
        Value answer = Value::object({{"group", group(number())}});
        if (hasTeams()) answer.set({"opponents", groupId(number() ^ 1)}, group(number() ^ 1));
        return answer;
    }

    Call& _call;
    const Contest _contest;
    Value _seat;
};

const Operation EVENTS("pvp.getEvents", [](Call& call) {
    return Value::object({{"events", Contest::list(call, "versus")}});
});
const Operation GROUP("pvp.getGroup", [](Call& call) { return Versus(call).getGroup(); });
const Operation SCORE("pvp.updateScore", [](Call& call) { return Versus(call).updateScore(); });
const Operation CLAIM("pvp.claimReward", [](Call& call) { return Versus(call).claimReward(); });
const Operation ACK("pvp.ackReward", [](Call& call) { return Versus(call).ackReward(); });

}  // namespace
}  // namespace server
