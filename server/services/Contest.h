// Contests, and the townsfolk who fill them
//
// A row of the calendar whose "by" is "versus" or "boards" has a "contest":
//
//     "size"     seats in a group, or on the board; real players take them first
//     "par"      the score of a player who wins ten levels a day; the townsfolk reach 0.2 to 1.2 times that
//     "score"    the field of the player's record that holds the score
//     "from"     the score with which a player begins, if not 0
//     "start"    when the scoring begins, if later than the event
//     "rounds"   [{"end", "survivors": how many players of a group stay in the contest after the round}]
//     "teams"    true if each group is a team that plays against another; each round then has new teams
//
// When the server announces a contest to a game, it stores the contest's row and times. So the contest can be
// played to its end, and pays its prize, even if the calendar no longer has the row.
//
// Nothing runs in the background. A townsperson's score is a function of the event, the seat and the time,
// and never of what a player does. Only the real players' seats are stored.
#pragma once
#include "server/services/Calendar.h"

namespace server {

struct Contest {
    static constexpr Table SEATS{"seats"};  // owner: the event; key: the player

    static std::optional<Contest> find(Call&, std::string_view by, std::string_view id);
    // For the caller: contests that run or begin within a day, and those whose prize can still be fetched,
    // which is possible for half a year.
    static Value list(Call&, std::string_view by);

    const Value& rules() const { return event.row["contest"]; }
    int size() const { return std::max(rules()["size"].toInt(25), 1); }
    Milliseconds start() const { return rules()["start"].toInt64(event.startTime); }
    int rounds() const { return std::max(int(rules()["rounds"].size()), 1); }
    int roundAt(Milliseconds) const;
    Milliseconds endOf(int round) const {  // the last round ends with the event, which may be prolonged
        return round + 1 < rounds() ? rules()["rounds"][round]["end"].toInt64() : event.endTime;
    }
    Milliseconds startOf(int round) const { return round == 0 ? start() : endOf(round - 1); }

    // The prizes in those rows of the table that include the rank.
    Value rewardsFor(std::string_view table, int rank) const;

    Calendar::Event event;
};

using Names = std::set<std::string, std::less<>>;

struct Entrant {
    std::string id;  // the id by which the caller knows this entrant
    int initialVal = 0, currentVal = 0;
    Value display;
    std::string lot;  // decides ties; unlike the id it is the same for every viewer

    static Entrant ofPlayer(Call&, const std::string& player, int initialVal, int currentVal);
    static std::string idOf(Call&, const std::string& player);
    static std::string nameOf(Call&, const std::string& player);

    int score() const { return currentVal - initialVal; }
    bool isAheadOf(const Entrant& other) const {
        return score() != other.score() ? score() > other.score() : lot < other.lot;
    }
    Value toValue() const;
};

// Fills a seat that no player has taken.
struct Townsperson {
    std::string group;
    int seat = 0, seats = 1;
    double par = 0;
    Milliseconds from = 0, to = 0;
    int team = 0;         // 1 for the second of two opposing teams, otherwise 0
    std::string meeting;  // seed for a list of names, from which two opposing teams take different ones

    int scoreAt(Milliseconds) const;
    Entrant at(Call&, Milliseconds, const Names& ofPlayers) const;  // avoids the players' names
};

int scoreIn(const Value& reported);  // turns anything that a game may send into a valid score

// Removes a prize that the seat got too early, because the contest was prolonged afterwards or the clock was
// ahead. Returns true if the seat has changed.
bool forgetAnEarlierEnd(Value& seat, Milliseconds now, Milliseconds end);

}  // namespace server
