// What a round is
//
// While a level is being won, the player's profile changes: the map moves on, a score is saved, an event's
// map closes, and the server may send the player's progress from another device. So a round records at its
// start which level it is and what the player had reached there before. All code that runs because of the
// round reads this record: statistics and reports, the popups after the level, the return home, and another
// try. The profile's "current" level is only the one that the player would play next.
//
// The record is saved with the player's state and stays until the next round starts.
#pragma once
#include "data/Record.h"

#include <functional>

namespace game {

struct LevelDef;

struct RoundRecord {
    enum class Outcome { Playing, Won, Lost, Left };

    int level = 0;      // the board's level, LevelDef::numericId; 0 before the first round
    int place = 0;      // the level's place on the main map; 0 if it has none
    int number = 0;     // the number that the player sees; on an event's map, the number of its stop
    std::string event;  // the event on whose own map the level is, or empty
    std::string source, sourceType;  // from the level's definition
    bool isNewest = false;           // the player's furthest level on the map, not yet won
    // True for the main map's levels, and for the extra ones after its end. The boat race counts only wins in
    // these levels.
    bool isMainLevel = false;
    int bestScore = 0, stars = 0, attempts = 0;  // on this level, before this round
    bool costAHeart = false;                     // true if the first move took a heart; a win gives it back
    int keys = 0;                                // paid at the first move of a gate level; never returned
    Outcome outcome = Outcome::Playing;

    static RoundRecord current();
    static RoundRecord begin(const LevelDef&, int number = 0);
    static void edit(const std::function<void(RoundRecord&)>&);
    static void end(Outcome);
    void save() const;
    void standBeforeItAgain() const;  // makes this round's level the player's current one

    static bool isOpen();     // not won, lost or left yet
    static bool isWinOwed();  // an older version left a win uncounted; see features/level/round/OwedWin.h

    // The number under which the profile keeps the level's score and attempts.
    int mapLevel() const { return place > 0 ? place : level; }
    int frontier() const;  // the player's furthest level, as it was before this round's win
    // The event in which the level is played, with or without a map of its own. Empty if there is no event.
    const std::string& flow() const { return event.empty() ? source : event; }

    static const rt::FieldList& fields();
    friend void fromValue(const rt::Value&, Outcome&);
    friend rt::Value toValue(Outcome);
};

}  // namespace game
