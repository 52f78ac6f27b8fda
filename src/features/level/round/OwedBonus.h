#pragma once
#include "data/Record.h"

#include <string>

namespace game {

// What the bonus after a win may still bring. The win itself is booked when its goals are met, so this is all
// that whoever closes the game during the celebration has yet to get. It is settled at home. There may be
// another one by then, from before a reinstall.
struct OwedBonus {
    int level = 0, mapLevel = 0;  // the board, and the number under which its score is kept
    int score = 0;                // so far
    int moves = 0;                // that were left, and become points
    int tokens = 0;               // at most, with the multiplier of the try
    std::string tokenName;

    void change(const OwedBonus&);  // and saves it; to an empty one once it has been paid
    void pay() const;
    static void settle();  // at home, whatever there is
    static const rt::FieldList& fields();
};

}  // namespace game
