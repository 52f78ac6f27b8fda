// What a round is
//
// A level changes the player's profile while it is being won: the map moves on, a score is stored, an event's
// map closes, and the server may bring the player's own copy from another device. So a round notes at its
// start which level it is and what was reached there before, and whatever it brings about asks this record:
// what it books and reports, the popups after it, the way back and another try. The profile's "current" level
// is only the one that would be played next.
//
// The record is saved with the player's state and stays until the next round starts.
#pragma once
#include "data/Record.h"

#include <functional>

namespace game {

struct LevelDef;

struct RoundRecord {
    enum class Outcome { Playing, Won, Lost, Left };

    int level = 0;      // the board that is played, LevelDef::numericId; 0 before the first round
    int place = 0;      // its place on the map; 0 on an event's map
    int number = 0;     // as the player sees it; on an event's map, that of its stop
    std::string event;  // the event on whose own map it is, or empty
    std::string source, sourceType;  // as in the level's definition
    bool isNewest = false;           // the player's furthest level on the map, not yet won
    bool isMainLevel = false;  // on the map or beyond its end: it may count for the race and bring tokens
    int bestScore = 0, stars = 0, attempts = 0;  // on this level, before this round
    bool costAHeart = false;                     // at its first move; a win gives it back
    int keys = 0;                                // taken by its gate at the start, and not given back
    Outcome outcome = Outcome::Playing;

    static RoundRecord current();
    static RoundRecord begin(const LevelDef&, int number = 0);
    static void edit(const std::function<void(RoundRecord&)>&);
    static void end(Outcome);
    void save() const;
    void standBeforeItAgain() const;  // makes it the player's current level

    static bool isOpen();     // neither won nor lost, nor left
    static bool isWinOwed();  // an older game's; see features/level/round/OwedWin.h

    // The number under which the profile keeps the level's score and attempts.
    int mapLevel() const { return place > 0 ? place : level; }
    int frontier() const;  // the player's furthest level while it was played: a win moves that on
    const std::string& flow() const { return event.empty() ? source : event; }  // the event it is played for

    static const rt::FieldList& fields();
    friend void fromValue(const rt::Value&, Outcome&);
    friend rt::Value toValue(Outcome);
};

}  // namespace game
