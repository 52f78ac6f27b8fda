// Leaderboards: all players and the townsfolk on one list. A board with an "endScore" ends when somebody
// reaches that score.
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "server/services/Contest.h"

namespace server {
namespace {

constexpr int INVALID = 0, NOT_STARTED = 1, NOT_OVER = 8;

// One entry of the list. Names are looked up only for those that are shown: there may be thousands.
struct Line {
    int score = 0;
    Milliseconds at = 0;  // when the score was reached
    std::string player;   // empty for the townsfolk, who have a seat instead
    int seat = 0;

    // Of two equal scores, the one that was reached first is ahead; the townsfolk come last. All viewers see
    // the same order.
    bool isAheadOf(const Line& other) const {
        if (score != other.score) return score > other.score;
        if (player.empty() || other.player.empty())
            return player.empty() == other.player.empty() ? seat < other.seat : other.player.empty();
        return at != other.at ? at < other.at : Call::aliasOf(player) < Call::aliasOf(other.player);
    }
};

// ---- the players of a board ----
//
// There may be thousands, and every request needs all of them in order. So they are read once, and a new
// score moves its player. Each change also writes a new mark beside the board. If the mark there is not the
// last one that we wrote, because another process has changed the board or our transaction was rolled back,
// the players are read again.

constexpr Table MARKS{"boardMarks"};  // owner: the board

struct Players {
    std::string mark;
    std::vector<Line> lines;  // one for each player who has a score

    void move(const Line& line) {
        std::erase_if(lines, [&](const Line& other) { return other.player == line.player; });
        if (line.score > 0) lines.insert(std::ranges::lower_bound(lines, line, &Line::isAheadOf), line);
    }
};

// All lists are dropped at the end of the day, so that those of past boards do not pile up.
Players& keptPlayersOf(Call& call, const std::string& board) {
    constexpr Milliseconds DAY = 86'400'000;
    using Kept = std::shared_ptr<std::map<std::string, Players>>;
    return (*call.content.derived<Kept>("boards", std::to_string(call.now / DAY),
                                        [] { return std::make_shared<Kept::element_type>(); }))[board];
}

// A player's record in SEATS is {score, at: when it was reached, reward, fixedAt, ackedAt}.
class Board {
public:
    Board(Call& call, Contest contest)
        : _call(call), _contest(std::move(contest)),
          _seat(call[Contest::SEATS].get(_contest.event.id, call.player())), _players(readPlayers()) {
        if (forgetAnEarlierEnd(_seat, _call.now, end())) keep(Value(_seat));
    }

    static Board named(Call& call) {
        const std::optional<Contest> contest =
            Contest::find(call, "boards", call.text("leaderboardId", Call::NAME));
        if (!contest) throw Refusal{INVALID, "there is no such leaderboard"};
        if (call.now < contest->event.startTime)
            throw Refusal{NOT_STARTED, "the leaderboard has not started"};
        return {call, *contest};
    }

    // The caller's own entry as "user", and as "users" all entries for which `isWanted` is true.
    Value entries(const std::function<bool(int rank, const Line&)>& isWanted) {
        Value entry = Value::object({{"users", Value::array()}, {"hasEnded", hasEnded()}}),
              users = Value::array();
        for (int rank = 0; const Line* place : standings()) {
            const Line& line = *place;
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

    // Accepts a score even after the board has ended, until `getReward` has set the player's prize. The game
    // counts no wins after the event, but a game that was offline reports its wins late, when another player
    // may already have reached the "endScore".
    Value update(const Value& reported) {
        const int score = scoreIn(reported);
        if (!_seat.has("reward") && score > _seat["score"].toInt())
            keep(Value(_seat).set("score", score).set("at", _call.now));
        return top();
    }

    Value getReward() {
        if (!hasEnded()) throw Refusal{NOT_OVER, "the leaderboard has not finished"};
        const Value user = top(0)["user"];
        if (!_seat.has("reward")) {
            const bool tookPart = _seat["score"].toInt() > 0;
            keep(Value(_seat)
                     .set("fixedAt", _call.now)
                     .set("reward",
                          tookPart ? _contest.rewardsFor("rewards", user["rank"].toInt()) : Value::array()));
        }
        const Value reward = Value::object({{"rewards", _seat["reward"]}}).set("ackedAt", _seat["ackedAt"]);
        return Value::object({{"reward", reward}, {"user", user}});
    }

    Value ackReward() {
        if (hasEnded() && !_seat.has("ackedAt")) keep(Value(_seat).set("ackedAt", _call.now));
        return Value::object();
    }

private:
    Players& readPlayers() {
        const std::string& board = _contest.event.id;
        Players& kept = keptPlayersOf(_call, board + " to " + std::to_string(goal()));
        const std::string mark = _call[MARKS].get(board).toString();
        if (!mark.empty() && mark == kept.mark) return kept;
        kept = {mark, {}};
        const Value seats = _call[Contest::SEATS].all(board);
        for (const auto& [player, seat] : seats.members())
            if (seat["score"].toInt() > 0) kept.lines.push_back(lineOf(player, seat));
        std::ranges::sort(kept.lines, &Line::isAheadOf);
        return kept;
    }
    void keep(const Value& seat) {
        const std::string &board = _contest.event.id, &player = _call.player(),
                          mark = rt::md5(_players.mark + player + rt::toJson(seat));
        _call[Contest::SEATS].put(board, player, seat);
        _call[MARKS].put(board, mark);
        _end.reset();
        _seat = seat;
        _players.mark = mark;
        _players.move(lineOf(player, seat));
    }
    Line lineOf(const std::string& player, const Value& seat) const {
        return {counted(seat["score"].toInt()), seat["at"].toInt64(), player};
    }

    Townsperson townsperson(int seat) const {
        const Calendar::Event& event = _contest.event;
        return {event.id,      seat, _contest.size(), _contest.rules()["par"].toDouble(), _contest.start(),
                event.endTime, 0,    event.id};
    }

    int goal() const { return _contest.event.row["entry"]["endScore"].toInt(); }
    int counted(int score) const { return goal() > 0 ? std::min(score, goal()) : score; }

    // The first moment at which somebody has the score that ends the board, or else the event's end.
    Milliseconds findEnd() const {
        const int goal = this->goal();
        Milliseconds early = _contest.start(), late = _contest.event.endTime;
        if (goal <= 0) return late;
        for (const Line& line : _players.lines)
            if (line.score >= goal) late = std::min(late, line.at);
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
        return line.player.empty() ? townsperson(line.seat).at(_call, lastMoment(), namesOfThePlayers())
                                   : Entrant::ofPlayer(_call, line.player, 0, line.score);
    }

    // Called only for boards with townsfolk, which have few players.
    const Names& namesOfThePlayers() {
        if (_names) return *_names;
        _names = {Entrant::nameOf(_call, _call.player())};
        for (const Line& line : _players.lines) _names->insert(Entrant::nameOf(_call, line.player));
        return *_names;
    }

    // Includes the caller even before their first score. The townsfolk get the free seats.
    std::vector<const Line*> standings() {
        _others.clear();
        if (_seat["score"].toInt() <= 0) _others.push_back(lineOf(_call.player(), _seat));
        for (int seat = int(_players.lines.size() + _others.size()); seat < _contest.size(); ++seat)
            _others.push_back({.score = counted(townsperson(seat).scoreAt(lastMoment())), .seat = seat});
        std::ranges::sort(_others, &Line::isAheadOf);

        std::vector<const Line*> ranked;
        for (const auto* lines : {&_players.lines, &_others})
            for (const Line& line : *lines) ranked.push_back(&line);
        std::ranges::inplace_merge(ranked, ranked.begin() + std::ptrdiff_t(_players.lines.size()),
                                   [](const Line* a, const Line* b) { return a->isAheadOf(*b); });
        return ranked;
    }

    Call& _call;
    const Contest _contest;
    Value _seat;  // the caller's
    Players& _players;
    std::vector<Line> _others;
    std::optional<Milliseconds> _end;
    std::optional<Names> _names;
};

// If one of several boards is unknown, the others are still returned.
Value eachBoard(Call& call, const char* member, const std::function<Value(Board, std::string_view id)>& ask) {
    Value answers = Value::object();
    const std::span<const Value> ids = call.list("leaderboardsIds");
    if (call.params.has("leaderboardId"))
        answers.set(call.text("leaderboardId"), ask(Board::named(call), call.text("leaderboardId")));
    for (const Value& id : ids) {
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
