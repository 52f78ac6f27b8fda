#include "Account.h"

#include "board/boosters/BoosterType.h"
#include "board/session/Board.h"
#include "runtime/clock/TimeSource.h"

namespace journey {
namespace {

std::string count(int amount, const std::string& good) {
    return std::to_string(amount) + " " + good;
}

}  // namespace

Account::Account(test::TestServer& server, const std::string& packageFolder,
                 const server::Calendar::Settings& calendar)
    : _promises(server, packageFolder, calendar),
      _audit([this](rt::LogLevel, std::string_view logger, std::string_view line) {
          if (logger == "audit.claim") noteClaim(line);
          if (logger == "audit.earn")
              if (const auto grant = Grant::readFrom(line)) noteReceipt(*grant);
      }) {}

// ---- what is on the screen ----

void Account::look(game::Board& board, int newestLevel, bool isPastTheMap) {
    if (!isListening()) listenTo(board.bus());
    _promises.look(_day);
    _truck.look(board, _promises.runningStreak(), newestLevel);
    _board = &board;
    _underway.newestLevel = newestLevel;
    _underway.isPastTheMap = isPastTheMap;
}

void Account::onRoundStart() {
    _underway.begunAt = rt::now();
}

void Account::onGoalsMet() {
    Win win = _underway;
    win.day = _day;
    win.level = _board->level().numericId;
    win.stars = _board->getStars();
    win.wonAt = rt::now();
    _wins.push_back(win);
}

// `line` is a key and a source, such as "narrative/lanterns/final, narrative". The log's next lines name the
// goods that were given for it.
void Account::noteClaim(std::string_view line) {
    const std::size_t comma = line.rfind(", ");
    _claim.claim = line.substr(0, comma);
    _claim.source = line.substr(comma + 2);
    _claim.time = rt::now();
}

void Account::noteReceipt(const Grant& grant) {
    std::string good = grant.name;
    if (grant.type.find("sticker") != grant.type.npos) good = "stickers";
    if (grant.type.starts_with("unlimited") && !good.starts_with("unlimited")) good = "unlimited_" + good;
    if (grant.source == Promises::BOX_OF_THE_CATCH) good = Promises::WHATEVER_IS_IN_IT;
    Receipt receipt{{.day = _day}, grant.source, good, grant.amount, rt::now()};
    if (_claim.source == receipt.source && _claim.time == receipt.time) receipt.claim = _claim.claim;
    if (const int more = grant.after - grant.before; grant.type == "currency" && more != grant.amount)
        _faults.push_back("on day " + std::to_string(_day) + " the game says that it gave " +
                          count(grant.amount, good) + ", and the player has " + count(more, "more"));
    _receipts.push_back(std::move(receipt));
}

void Account::afterAKill(rt::Milliseconds time) {
    forgetAfterAKill(_wins, &Win::wonAt, time);
    forgetAfterAKill(_receipts, &Receipt::time, time);
    _promises.afterAKill(time);
    _truck.afterAKill();
}

// ---- the evening ----

// Adds what was earned since the last call. Drops uncertain promises that no longer hold, such as the prize
// for a victory if the other team has won after all.
void Account::noteDebts() {
    std::vector<Promise> earned = _promises.earnedBy(_wins);
    std::erase_if(_debts, [&earned](const Debt& debt) {
        const auto isOfItsEvent = [&debt](const Promise& promise) {
            return promise.event == debt.promise.event;
        };
        const auto isIt = [&](const Promise& promise) {
            return isOfItsEvent(promise) && promise.deed == debt.promise.deed;
        };
        return !debt.promise.isCertain && debt.open == debt.promise.goods &&
               std::ranges::any_of(earned, isOfItsEvent) && std::ranges::none_of(earned, isIt);
    });
    for (Promise& promise : earned) {
        const auto known = std::ranges::find_if(_debts, [&promise](const Debt& debt) {
            return debt.promise.event == promise.event && debt.promise.deed == promise.deed;
        });
        if (known == _debts.end()) {
            _debts.push_back({promise, promise.goods});
            continue;
        }
        known->promise.isCertain = promise.isCertain;
        known->promise.choice = promise.choice;
    }
}

bool Account::isFor(const Receipt& receipt, const Debt& debt) {
    return receipt.source == debt.promise.goal || receipt.source == debt.promise.event ||
           (!receipt.claim.empty() && receipt.claim == debt.promise.goal);
}

// Finds the debts that the receipt pays. The game gives all goods of a prize at the same moment. So a debt
// that was partly paid at that moment comes first, and then the oldest.
void Account::settle(Receipt& receipt, bool isCertain) {
    for (const bool isOfOnePrize : {true, false})
        for (const auto way : {&Account::pay, &Account::payInCoins})
            for (Debt& debt : _debts)
                if (receipt.amount > 0 && debt.promise.isCertain == isCertain && isFor(receipt, debt) &&
                    (!isOfOnePrize || debt.paidAt == receipt.time))
                    way(receipt, debt);
}

void Account::pay(Receipt& receipt, Debt& debt) {
    const auto open = debt.open.find(receipt.good);
    if (open == debt.open.end()) return;
    // The stickers of a pack come all at once. If the album is nearly full, there are fewer.
    if (receipt.good == "stickers") {
        if (debt.packOpenedAt != 0 && debt.packOpenedAt != receipt.time) return;
        debt.packOpenedAt = receipt.time;
    }
    debt.paidAt = receipt.time;
    const int paid = std::min(open->second, receipt.amount);
    receipt.amount -= paid;
    if ((open->second -= paid) == 0) debt.open.erase(open);
    payInCoins(receipt, debt);  // the prize's coins and the coins in place of other goods may come as one sum
}

// The game pays coins in place of goods for which the player has no room, such as the rest of a pack.
void Account::payInCoins(Receipt& receipt, Debt& debt) {
    constexpr int INSTEAD = 10;
    if (receipt.good != "coins" || receipt.amount % INSTEAD != 0) return;
    std::erase_if(debt.open, [&receipt](const auto& open) {
        const std::string& good = open.first;
        const bool needsRoom = good == "stickers" || good == "weekend_league_key" ||
                               !game::BoosterType::getBoosterType(good).empty();
        if (receipt.amount == 0 || !needsRoom) return false;
        receipt.amount -= INSTEAD;
        return true;
    });
}

std::vector<std::string> Account::differences() {
    noteDebts();
    std::ranges::move(_truck.takeFaults(), std::back_inserter(_faults));
    std::erase_if(_receipts, [this](const Receipt& receipt) {
        return !_promises.pays(receipt.source) && !_promises.pays(receipt.claim);
    });
    std::ranges::stable_partition(_receipts, &Receipt::isCertain);
    for (const bool isCertain : {true, false})
        for (Receipt& receipt : _receipts) settle(receipt, isCertain);
    for (Receipt& receipt : _receipts) {
        if (receipt.amount > 0 && receipt.isCertain)
            _faults.push_back("on day " + std::to_string(receipt.day) + " the player got " +
                              count(receipt.amount, receipt.good) + " from " + receipt.source +
                              " that were not earned");
    }
    _receipts.clear();
    for (Debt& debt : _debts)
        if (debt.packOpenedAt != 0) debt.open.erase("stickers");
    for (Debt& debt : _debts) {
        if (debt.open.empty() || !debt.promise.isCertain || std::exchange(debt.isTold, true)) continue;
        std::string fault =
            debt.promise.event + ": " + debt.promise.deed + " on day " + std::to_string(debt.promise.day);
        if (debt.open == debt.promise.goods)
            fault += " and never paid";
        else
            for (const auto& [good, amount] : debt.open)
                fault += ", and " + count(amount, good) + " are missing";
        _faults.push_back(fault);
    }
    checkChoices();
    return std::exchange(_faults, {});
}

void Account::checkChoices() {
    for (Debt& debt : _debts) {
        if (debt.promise.choice.empty() || debt.promise.isCertain) continue;
        const bool isPaid = std::ranges::any_of(_debts, [&debt](const Debt& other) {
            return other.promise.event == debt.promise.event && other.promise.choice == debt.promise.choice &&
                   other.open != other.promise.goods;
        });
        if (!isPaid && !std::exchange(debt.isTold, true))
            _faults.push_back(debt.promise.event + ": neither " + debt.promise.deed + " nor another " +
                              debt.promise.choice + " was paid");
    }
}

std::string Account::summary() const {
    std::map<std::string, std::pair<int, int>> events;
    for (const Debt& debt : _debts) {
        if (!debt.promise.isCertain && debt.open == debt.promise.goods) continue;
        auto& [paid, owed] = events[debt.promise.event];
        ++owed;
        paid += debt.open.empty();
    }
    std::string text;
    for (const auto& [event, prizes] : events)
        text += event + " " + std::to_string(prizes.first) + "/" + std::to_string(prizes.second) + "  ";
    return text;
}

}  // namespace journey
