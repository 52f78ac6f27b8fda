// Checks that the player neither loses anything nor is paid twice when the game is killed or the server fails
//
// After a kill the player must own what they owned in one of the last two frames. If they were paid just
// before, the save must also record the payment, or they could be paid again. To check that, the save is
// copied at the moment of the kill, and the game plays on for two seconds. Then it is restarted from the
// copy, and must come to the same state.
//
// The player is also sent letters, each with far more coins than any prize or purchase. Each letter has to
// arrive and to pay exactly once, however often the server sends it.
#pragma once
#include "data/Value.h"
#include "runtime/clock/TimeSource.h"

namespace journey {

class Ledger {
public:
    static constexpr int COINS_IN_A_LETTER = 200'000;

    void look();          // call it several times a second
    void lookOnceMore();  // call it in Game::kill's callback, two seconds after the kill
    bool wasPaidJustNow() const;
    std::string afterAKill() const;  // what is wrong, if anything

    void promiseALetter() { ++_lettersOwed; }
    void noteIncome(int coins) { _lettersOwed -= (coins + COINS_IN_A_LETTER / 2) / COINS_IN_A_LETTER; }
    int lettersOwed() const { return _lettersOwed; }  // below 0: a letter was paid twice

private:
    rt::Value _earlier, _latest;  // what the player owned at the last two looks; the save may be one behind
    rt::Value _marks;             // the state two seconds after the kill; absent if nothing was just paid
    rt::Milliseconds _paidAt = 0;
    int _lettersOwed = 0;
};

}  // namespace journey
