#pragma once
#include "data/Record.h"

#include <optional>

namespace game {

struct LevelDef;

// A win that an older game had not booked when it was closed in its celebration. It counts for whatever ran
// then.
struct OwedWin {
    struct Deed {  // what the level has done for the quests, as a QuestTracker
        std::string objectType, questType;
        int count = 0;
        friend void fromValue(const rt::Value&, Deed&);
        friend rt::Value toValue(const Deed&);
    };

    int level = 0;
    std::string source, sourceType;  // as in the level's definition
    std::optional<double> time;      // of the win; the first games to save it did not know
    std::string map;                 // the event on whose own map it is a stop, or empty
    rt::Value event;  // for which it was played, as the calendar had it: by then it may be forgotten
    int movesForTheBonus = 0;
    std::vector<Deed> quests;
    int tokens = 0;                        // found before the bonus
    int tokensOfTheBonus = 0;              // at most
    std::string tokenName;                 // the season's; empty if the pieces carried none
    std::optional<int> tokensSeen;         // so far, since the bonus had begun to bring more
    std::optional<bool> countsForTheRace;  // if the race had not been told either

    static void settle();  // at home, if there is one
    static const rt::FieldList& fields();

private:
    const std::string& flow() const { return map.empty() ? source : map; }  // the event it was played for
    void noteItsRound() const;
    void countAsOfThen() const;
    void book(LevelDef&) const;
};

}  // namespace game
