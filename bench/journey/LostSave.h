// The player loses the save folder, and gets the save back
//
// At a random moment of the day the save is deleted. The player begins a new game while the server is away,
// plays, and buys something. After a while the server comes back with its copy of the old save: while the
// player is at home or in a level, or at the next start. Then their goods are counted, and once more after
// another start. All goods of both saves must be there, to the last coin and none twice. The progress
// must be that of the save that had come further.
#pragma once
#include "data/Random.h"
#include "data/Record.h"
#include "runtime/clock/TimeSource.h"

#include <optional>

namespace journey {

class Traveller;

class LostSave {
public:
    explicit LostSave(std::uint64_t seed) : _fate(seed + 1) {}

    void expect(int losses) { _toCome += losses; }  // the save gets lost that many more times today
    void live(Traveller&);                          // call it after each deed: a loss may happen now
    void settle(Traveller&);                        // lets the losses happen that are still due today

    struct Account {
        int losses = 0, purchases = 0;
        int atHome = 0, inALevel = 0, atTheNextStart = 0;  // where the player was when the copy came
        int furtherHere = 0;                               // how often the new save had a higher level
        static const rt::FieldList& fields();
    };
    const Account& account() const { return _account; }

    // ---- for the habits ----
    bool buy(Traveller&);
    bool notePurchase(Traveller&);

private:
    void lose(Traveller&);
    void goShopping();
    void recover(Traveller&);
    std::string whatIsWrong(const rt::Value& own, const rt::Value& prizesBefore,
                            const rt::Value& prizesAfter) const;

    rt::Random _fate;
    Account _account;
    std::optional<rt::Milliseconds> _lossAt, _backAt;
    int _toCome = 0;
    bool _wantsToBuy = false;
    int _visitsToTheStore = 0;
    rt::Value _kept, _keptState;  // possessions and state, as the server has them
    rt::Value _atFirst;           // possessions of a new player
};

}  // namespace journey
