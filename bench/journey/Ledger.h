// The player's own book, which no kill and no lie reaches
//
// After a kill he must have what he had in the frame before. And if he was paid just then, the disk must say
// so as well, or he could be paid again: so the ledger also looks at what the game would have noted a little
// later, had it lived on. He is promised letters, each with far more coins than he gets or buys at a time:
// each has to arrive, and to pay once, however often the server sends it.
#pragma once
#include "data/Value.h"
#include "runtime/clock/TimeSource.h"

namespace journey {

class Ledger {
public:
    static constexpr int COINS_IN_A_LETTER = 200'000;

    void look();          // several times a second
    void lookOnceMore();  // at what the game did in vain after it was killed
    bool wasPaidJustNow() const;
    std::string afterAKill() const;  // what is wrong, if anything

    void promiseALetter() { ++_lettersOwed; }
    void noteIncome(int coins) { _lettersOwed -= (coins + COINS_IN_A_LETTER / 2) / COINS_IN_A_LETTER; }
    int lettersOwed() const { return _lettersOwed; }  // below 0: one was paid twice

private:
    rt::Value _earlier, _latest;  // possessions; each frame saves what the last has done
    rt::Value _marks;             // the player's state, if he had just been paid
    rt::Milliseconds _paidAt = 0;
    int _lettersOwed = 0;
};

}  // namespace journey
