// Leaderboards: all players and the townsfolk on one list. One with an "endScore" ends when somebody has it.
#include "server/services/Contest.h"

namespace server {
namespace {

constexpr int INVALID = 0, NOT_STARTED = 1, NOT_OVER = 8;

// One on the list. Who it is, is looked up for those alone who are shown: there may be thousands.
struct Line {
    int score = 0;
    Milliseconds at = 0;  // when it was reached
    std::string player;   // none for the townsfolk, who have a seat
    int seat = 0;

    // Of those who are level, whoever was there first, and the townsfolk last. It is the same for all who
    // look.
    bool isAheadOf(const Line& other) const {
        if (score != other.score) return score > other.score;
        if (player.empty() || other.player.empty())
            return player.empty() == other.player.empty() ? seat < other.seat : other.player.empty();
        return at != other.at ? at < other.at : Call::aliasOf(player) < Call::aliasOf(other.player);
    }
};

// A seat is {score, at: when it was reached, reward, ackedAt}.
class Board {
public:
    Board(Call& call, Contest contest)
        : _call(call), _contest(std::move(contest)), _seats(call[Contest::SEATS].all(_contest.event.id)) {}

    static Board named(Call& call) {
        const std::optional<Contest> contest =
            Contest::find(call, "boards", call.text("leaderboardId", Call::NAME));
        if (!contest) throw Refusal{INVALID, "there is no such leaderboard"};
        if (call.now < contest->event.startTime)
            throw Refusal{NOT_STARTED, "the leaderboard has not started"};
        return {call, *contest};
    }

    // The caller's own entry, and of the others those that are wanted.
    Value entries(const std::function<bool(int rank, const Line&)>& isWanted) {
        Value entry = Value::object({{"users", Value::array()}, {"hasEnded", hasEnded()}}),
              users = Value::array();
        for (int rank = 0; const Line& line : standings()) {
            const bool isOwn = line.player == _call.player(), isShown = isWanted(rank, line);
            const Value record = isOwn || isShown ? entrantOn(line).toValue().set("rank", rank) : Value();
            if (isOwn) entry.set("user", record);
            if (isShown) users.add(record);
            ++rank;
        }
        return entry.set("users", users);
    }
    Value chosen(std::span<const Value> ids) {
        std::set<std::string> players;
        for (const Value& id : ids)
            players.insert(id == Entrant::idOf(_call, _call.player()) ? _call.player()
                                                                      : _call.playerKnownAs(id.text()));
        return entries([&](int, const Line& line) {
            return line.player.empty() ? std::ranges::count(ids, Value(entrantOn(line).id)) > 0
                                       : players.contains(line.player);
        });
    }
    Value top(int size = Call::LIST, int offset = 0) {
        size = std::clamp(size, 0, int(Call::LIST));
        return entries([=](int rank, const Line&) { return rank >= offset && rank - size < offset; });
    }

    // Also after the end, until the prize is fixed: the game counts no win then, and may have been offline. If
    // somebody has ended a race meanwhile, the game could not know. Another player stays ahead of who is heard
    // later; the townsfolk, who lose nothing by it, give way.
    Value update(const Value& reported) {
        const int score = scoreIn(reported);
        Value own = seat();
        if (!hasEnded())  // it may have been over, and prolonged
            for (const char* mark : {"reward", "ackedAt"}) own.remove(mark);
        if (!own.has("reward") && score > own["score"].toInt())
            keep(own.set("score", score).set("at", _call.now));
        return top();
    }

    Value getReward() {
        if (!hasEnded()) throw Refusal{NOT_OVER, "the leaderboard has not finished"};
        const Value user = top(0)["user"];
        if (!seat().has("reward")) {
            const bool tookPart = seat()["score"].toInt() > 0;
            keep(Value(seat()).set("reward", tookPart ? _contest.rewardsFor("rewards", user["rank"].toInt())
                                                      : Value::array()));
        }
        const Value reward = Value::object({{"rewards", seat()["reward"]}}).set("ackedAt", seat()["ackedAt"]);
        return Value::object({{"reward", reward}, {"user", user}});
    }

    Value ackReward() {
        if (hasEnded() && !seat().has("ackedAt")) keep(Value(seat()).set("ackedAt", _call.now));
        return Value::object();
    }

private:
    const Value& seat() const { return _seats[_call.player()]; }
    void keep(const Value& seat) {
        _end.reset();
        _seats.set(_call.player(), seat);
        _call[Contest::SEATS].put(_contest.event.id, _call.player(), seat);
    }

    Townsperson townsperson(int seat) const {
        const Calendar::Event& event = _contest.event;
        return {event.id,      seat, _contest.size(), _contest.rules()["par"].toDouble(), _contest.start(),
                event.endTime, 0,    event.id};
    }

    int goal() const { return _contest.event.row["entry"]["endScore"].toInt(); }
    int counted(int score) const { return goal() > 0 ? std::min(score, goal()) : score; }

    // The first moment at which somebody has the score that ends it, or else the event's end.
    Milliseconds findEnd() const {
        const int goal = this->goal();
        Milliseconds early = _contest.start(), late = _contest.event.endTime;
        if (goal <= 0) return late;
        for (const auto& [player, seat] : _seats.members())
            if (seat["score"].toInt() >= goal) late = std::min(late, seat["at"].toInt64());
        const auto isReachedAt = [&](Milliseconds time) {
            for (int seat = 1; seat < _contest.size(); ++seat)
                if (townsperson(seat).scoreAt(time) >= goal) return true;
            return false;
        };
        if (!isReachedAt(std::min(late, _call.now))) return late;
        while (late - early > 1) {
            const Milliseconds middle = early + (late - early) / 2;
            (isReachedAt(middle) ? late : early) = middle;
        }
        return late;
    }
    Milliseconds end() {
        if (!_end) _end = findEnd();
        return *_end;
    }
    bool hasEnded() { return _call.now >= end(); }

    Milliseconds lastMoment() { return std::min(_call.now, end()); }
    Entrant entrantOn(const Line& line) {
        return line.player.empty() ? townsperson(line.seat).at(_call, lastMoment())
                                   : Entrant::ofPlayer(_call, line.player, 0, line.score);
    }

    std::vector<Line> standings() {
        std::vector<Line> ranked{{counted(seat()["score"].toInt()), seat()["at"].toInt64(), _call.player()}};
        for (const auto& [player, seat] : _seats.members())
            if (player != _call.player() && seat["score"].toInt() > 0)
                ranked.push_back({counted(seat["score"].toInt()), seat["at"].toInt64(), player});
        for (int seat = int(ranked.size()); seat < _contest.size(); ++seat)
            ranked.push_back({.score = counted(townsperson(seat).scoreAt(lastMoment())), .seat = seat});
        std::ranges::sort(ranked, &Line::isAheadOf);
        return ranked;
    }

    Call& _call;
    const Contest _contest;
    Value _seats;
    std::optional<Milliseconds> _end;
};

// Of several boards, one that is unknown does not keep the others from answering.
Value eachBoard(Call& call, const char* member, const std::function<Value(Board, std::string_view id)>& ask) {
    Value answers = Value::object();
    if (call.params.has("leaderboardId"))
        answers.set(call.text("leaderboardId"), ask(Board::named(call), call.text("leaderboardId")));
    for (const Value& id : call.list("leaderboardsIds")) {
        if (answers.has(id.text())) continue;
        const std::optional<Contest> contest = Contest::find(call, "boards", id.text());
        answers.set(id.text(), contest ? ask({call, *contest}, id.text())
                                       : Value::object({{"message", "Invalid Leaderboard"}}));
    }
    return Value::object({{member, answers}});
}

const Operation BOARDS("ldrbd.getBoards", [](Call& call) {
    return Value::object({{"leaderboards", Contest::list(call, "boards")}});
});

const Operation TOP("ldrbd.fetchTop", [](Call& call) {
    return eachBoard(call, "leaderboards", [&call](Board board, std::string_view) {
        return board.top(call.params["size"].toInt(Call::LIST), call.params["offset"].toInt());
    });
});

const Operation CHOSEN("ldrbd.fetch", [](Call& call) {
    return eachBoard(call, "result",
                     [ids = call.list("ids")](Board board, std::string_view) { return board.chosen(ids); });
});

const Operation UPDATE("ldrbd.update", [](Call& call) {
    return eachBoard(call, "result", [&call](Board board, std::string_view id) {
        return board.update(call.params.has("score") ? call.params["score"] : call.params["scores"][id]);
    });
});

const Operation REWARD("ldrbd.getReward", [](Call& call) { return Board::named(call).getReward(); });
const Operation ACK("ldrbd.ackReward", [](Call& call) { return Board::named(call).ackReward(); });

}  // namespace
}  // namespace server
