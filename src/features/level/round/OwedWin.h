#pragma once
#include "data/Record.h"

#include <optional>

namespace game {

struct LevelDef;

// A win that an older version had not booked when it was closed during the celebration. It counts for the
// events that ran then.
struct OwedWin {
    struct Deed {  // what the level has done for the quests, as a QuestTracker
        std::string objectType, questType;
        int count = 0;
        friend void fromValue(const rt::Value&, Deed&);
        friend rt::Value toValue(const Deed&);
    };

    int level = 0;
    std::string source, sourceType;  // as in the level's definition
    std::optional<double> time;      // when it was won; missing in the saves of the first versions
    std::string map;                 // the event on whose own map it is a stop, or empty
    rt::Value event;  // the event it was played for, as configured then: the calendar may have dropped it
    int movesForTheBonus = 0;
    std::vector<Deed> quests;
    int tokens = 0;                        // found before the bonus
    int tokensOfTheBonus = 0;              // the most that the bonus may bring
    std::string tokenName;                 // the season's; empty if the pieces carried none
    std::optional<int> tokensSeen;         // found so far, if the bonus had begun
    std::optional<bool> countsForTheRace;  // set if the race had not counted the win either

    static void settle();  // books the saved win, if any; called at home
    static const rt::FieldList& fields();

private:
    const std::string& flow() const { return map.empty() ? source : map; }  // the event it was played for
    void noteItsRound() const;
    void countAsOfThen() const;
    void book(LevelDef&) const;
};

}  // namespace game
