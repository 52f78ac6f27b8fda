#pragma once
#include "data/Record.h"

#include <string>

namespace game {

// What the bonus after a win may still add. The win itself is saved when its goals are met, so this is all
// that a player could lose by closing the game during the celebration. It is paid at home. There may be
// several records, because a reinstalled game also gets those that the backend has kept.
struct OwedBonus {
    int level = 0, mapLevel = 0;  // the level's id, and the number under which its score is saved
    int score = 0;                // before the bonus
    int moves = 0;                // moves left, which become points
    int tokens = 0;               // estimated; the attempt's multiplier is already applied
    std::string tokenName;

    void change(const OwedBonus&);  // replaces this record, also in the save; passing an empty one deletes it
    void pay() const;
    static void settle();  // pays all saved records; called at home
    static const rt::FieldList& fields();
};

}  // namespace game
