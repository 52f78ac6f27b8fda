#pragma once
#include "data/Record.h"

#include <optional>

namespace game {

struct LevelDef;

// A win that an older version had not saved when the game was closed during the celebration. It counts for
// the events that were running then.
struct OwedWin {
    struct Deed {  // what the player did in the level, for the quests (see QuestTracker)
        std::string objectType, questType;
        int count = 0;
        friend void fromValue(const rt::Value&, Deed&);
        friend rt::Value toValue(const Deed&);
    };

    int level = 0;
    std::string source, sourceType;  // as in the level's definition
    std::optional<double> time;      // when it was won; missing in the saves of the first versions
    std::string map;                 // the event, if the level is a stop on its map
    // The event for which the level was played, with its configuration at that time, as the calendar may have
    // dropped it.
    rt::Value event;
    int movesForTheBonus = 0;
    std::vector<Deed> quests;
    int tokens = 0;                        // found before the bonus
    int tokensOfTheBonus = 0;              // the most that the bonus may add
    std::string tokenName;                 // the kind of token; empty if the level had none
    std::optional<int> tokensSeen;         // all found before the game was closed; set if the bonus had begun
    std::optional<bool> countsForTheRace;  // true if the race still has to count the win

    static void settle();  // counts the saved win, if any; called at home
    static const rt::FieldList& fields();

private:
    const std::string& flow() const { return map.empty() ? source : map; }  // the event it was played for
    void noteItsRound() const;
    void countAsOfThen() const;
    void book(LevelDef&) const;
};

}  // namespace game
