// Checks that the events pay the player exactly what they have promised
//
// The debts follow from the player's wins and from the promises for them (see Promises.h). The receipts are
// the lines that the game writes into its audit log for all that it gives. Each evening the two must agree:
// whatever was earned is paid, to the coin, however the game was closed in between and however long the
// player stayed away; and nothing is paid that was not earned.
//
// If the game is killed, it may not have saved what happened just before. Prizes for that may be paid, but
// need not be.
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
    void look(game::Board&, int newestLevel, bool isPastTheMap);  // call it several times a second
    void seeHeldStalls(int count) { _promises.seeHeldStalls(count); }
    void afterAKill(rt::Milliseconds time);  // the time of the kill
    void keepUp() { noteDebts(); }           // call it after an absence, before old events leave the calendar
    std::vector<std::string> differences();  // call it in the evening, at home; tells each difference once
    std::string summary() const;             // the prizes of each event: paid/owed

private:
    struct Receipt : Moment {
        std::string source, good;
        int amount = 0;
        rt::Milliseconds time = 0;
        std::string claim;  // the key that keeps the prize from being paid twice, if there is one
    };
    struct Debt {
        Promise promise;
        Goods open;
        rt::Milliseconds paidAt = 0;        // when a part of the debt was last paid
        rt::Milliseconds packOpenedAt = 0;  // when the prize's pack of stickers was opened; 0 until then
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
    Receipt _claim;  // the key in the latest claim line; the next lines of the log name the goods
    rt::LogListener _audit;
};

}  // namespace journey
