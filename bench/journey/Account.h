// A second account of what the events owe the player
//
// It is kept by a bystander, who sees him win and knows what was promised (see Promises.h). The receipts are
// the lines in which the game audits every good that it gives. Each evening the two must agree: whatever was
// earned is paid, to the coin, however the game was closed in between and however long he stayed away; and
// nothing is paid that was not earned.
//
// What happened just before a kill may be on the disk or not, so it may count, and need not.
#pragma once
#include "Grant.h"
#include "Promises.h"
#include "board/stage/BoardListener.h"
#include "data/Log.h"

namespace game {
class Board;
}

namespace journey {

class Account : private game::BoardListener {
public:
    Account(test::TestServer&, const std::string& packageFolder, const server::Calendar::Settings&);

    void beginADay() { ++_day; }
    void look(game::Board&, int newestLevel, bool isPastTheMap);  // several times a second
    void seeHeldStalls(int count) { _promises.seeHeldStalls(count); }
    void afterAKill(rt::Milliseconds time);  // at which the game was killed
    void keepUp() { noteDebts(); }           // after an absence: the calendar shows only the last weeks
    std::vector<std::string> differences();  // in the evening, at home; each is told once
    std::string summary() const;             // of what was owed and paid

private:
    struct Receipt : Moment {
        std::string source, good;
        int amount = 0;
        rt::Milliseconds time = 0;
        std::string claim;  // what it is paid once for, if it has a key of its own
    };
    struct Debt {
        Promise promise;
        Goods open;
        rt::Milliseconds paidAt = 0;        // some of it, lately
        rt::Milliseconds packOpenedAt = 0;  // of stickers, if it holds one
        bool isTold = false;
    };

    void onRoundStart() override;
    void onGoalsMet() override;
    void noteClaim(std::string_view line);
    void noteReceipt(const Grant&);
    void noteDebts();
    static bool isFor(const Receipt&, const Debt&);
    void settle(Receipt&, bool isCertain);
    static void pay(Receipt&, Debt&);
    static void payInCoins(Receipt&, Debt&);
    void checkChoices();

    Promises _promises;
    Truck _truck;
    game::Board* _board = nullptr;
    int _day = 0;
    Win _underway;
    std::vector<Win> _wins;
    std::vector<Receipt> _receipts;
    std::vector<Debt> _debts;  // the oldest first
    std::vector<std::string> _faults;
    Receipt _claim;  // the latest key, without goods
    rt::LogListener _audit;
};

}  // namespace journey
