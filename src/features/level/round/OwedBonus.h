#pragma once
#include "data/Record.h"

#include <string>

namespace game {

// What the bonus after a win may still bring. The win itself is booked when its goals are met, so this is all
// that is still owed to a player who closes the game during the celebration. It is paid at home. There may be
// another one by then, from before a reinstall.
struct OwedBonus {
    int level = 0, mapLevel = 0;  // the board, and the number under which its score is kept
    int score = 0;                // before the bonus
    int moves = 0;                // moves left, which become points
    int tokens = 0;               // the most that it may bring, with the multiplier of the try
    std::string tokenName;

    void change(const OwedBonus&);  // and saves it; pass an empty one once it has been paid
    void pay() const;
    static void settle();  // pays all that are saved; called at home
    static const rt::FieldList& fields();
};

}  // namespace game
