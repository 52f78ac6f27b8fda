// The test's own record of what the player has, which no kill and no wrong response may change
//
// After a kill the player must have what they had in the frame before. If they were paid just then, the save
// must also record the payment, or they could be paid again. So the ledger compares the save with the state
// that the game would have reached a little later without the kill. The player is also sent letters, each
// with far more coins than any prize or purchase. Each letter has to arrive and to pay exactly once, however
// often the server sends it.
#pragma once
#include "data/Value.h"
#include "runtime/clock/TimeSource.h"

namespace journey {

class Ledger {
public:
    static constexpr int COINS_IN_A_LETTER = 200'000;

    void look();          // call it several times a second
    void lookOnceMore();  // call it in the callback of `kill`: notes the state that the kill will undo
    bool wasPaidJustNow() const;
    std::string afterAKill() const;  // what is wrong, if anything

    void promiseALetter() { ++_lettersOwed; }
    void noteIncome(int coins) { _lettersOwed -= (coins + COINS_IN_A_LETTER / 2) / COINS_IN_A_LETTER; }
    int lettersOwed() const { return _lettersOwed; }  // below 0: a letter was paid twice

private:
    rt::Value _earlier, _latest;  // possessions; each frame saves the changes of the frame before
    rt::Value _marks;             // the state that the kill undid, if the player had just been paid
    rt::Milliseconds _paidAt = 0;
    int _lettersOwed = 0;
};

}  // namespace journey
