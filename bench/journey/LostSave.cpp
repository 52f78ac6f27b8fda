#include "LostSave.h"

#include "Traveller.h"
#include "data/Record.h"
#include "data/formats/Json.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"
#include "services/gs/net/ServerInformation.h"
#include "services/gs/state/StateManager.h"
#include "services/player/User.h"
#include "support/Possessions.h"
#include "support/TestServer.h"

namespace journey {
namespace {

using game::Singleton;
using rt::Value;

constexpr rt::Milliseconds MINUTE = 60'000, DAY = 86'400'000;
constexpr int LEVELS_ANEW = 4;  // after losing the save, the player wins at least so many levels that day
// How long the server's copy may take, as the game asks for it less and less often.
constexpr double PATIENCE_SECONDS = 1800;
constexpr std::string_view GOODS[] = {"coins", "gems", "stars", "pearls", "boosters", "drawn"};

bool hasAskedForTheCopy() {
    return Singleton::gs().isInitialized() &&
           Singleton::gs().services().get<game::gs::StateManager>().isRecoveryCompleted();
}

Value copyOnServer(Traveller& player) {
    if (game::gs::playerAlias().empty()) return {};
    return rt::parseJson(player.server().command("state " + game::gs::playerAlias()));
}

int sumOf(const std::map<std::string, int>& bySource) {
    int sum = 0;
    for (const auto& [source, amount] : bySource) sum += amount;
    return sum;
}

// Prizes that were paid today, by the name of the possession.
Value prizesOf(const Day& day) {
    return Value::object({{"coins", sumOf(day.coinsFrom)},
                          {"gems", sumOf(day.gemsFrom)},
                          {"boosters", sumOf(day.boostersFrom)},
                          {"drawn", day.stickersWon}});
}

// Names something, such as a purchase or a prize, that `copy` records and `state` lacks.
std::string missingFrom(const Value& state, const Value& copy) {
    for (const auto& [level, record] : copy["levels"].members())
        if (state["levels"][level]["score"].toInt() < record["score"].toInt())
            return "the score of level " + level;
    for (const char* marks : {"claims", "purchases", "bundles", "collections"})
        for (const auto& [key, mark] : copy[marks].members())
            if (!state[marks].has(key)) return std::string(marks) + "." + key;
    for (const auto& [id, event] : copy["events"].members())
        for (const Value& goal : event["claimedGoals"].elements())
            if (const Value& goals = state["events"][id]["claimedGoals"];
                !std::ranges::count(goals.elements(), goal))
                return "the prize " + goal.toString() + " of " + id;
    return {};
}

}  // namespace

const rt::FieldList& LostSave::Account::fields() {
    static const rt::FieldList list{{"losses", &Account::losses},
                                    {"purchases", &Account::purchases},
                                    {"broughtBackAtHome", &Account::atHome},
                                    {"inALevel", &Account::inALevel},
                                    {"atTheNextStart", &Account::atTheNextStart},
                                    {"furtherHere", &Account::furtherHere}};
    return list;
}

void LostSave::live(Traveller& player) {
    constexpr double LATEST_MINUTE = 25;
    if (!Singleton::inited()) return;
    if (_backAt) return rt::now() >= *_backAt ? recover(player) : void();
    if (_toCome == 0) return;
    if (!_lossAt) {
        _lossAt = rt::now() + rt::Milliseconds(_fate.between(0, LATEST_MINUTE) * MINUTE);
        goShopping();
    }
    if (rt::now() >= *_lossAt) lose(player);
}

void LostSave::settle(Traveller& player) {
    if (_backAt) recover(player);
    while (_toCome > 0) {
        lose(player);
        recover(player);
    }
}

void LostSave::lose(Traveller& player) {
    _lossAt.reset();
    if (!player.waitUntil([&] { return copyOnServer(player) == Singleton::gs().state(); }, 120))
        player.giveUp("the server's copy is not whole");
    _kept = test::possessions();
    _keptState = Singleton::gs().state();
    player.server().down();
    player.reinstall();
    player.toTitle();
    player.beginAnew();
    _atFirst = test::possessions();
    player.today.wins = std::min(player.today.wins, player.nature.winsADay - LEVELS_ANEW);
    --_toCome;
    ++_account.losses;
    goShopping();
    _backAt = rt::now() + (_fate.chance(0.2) ? DAY : rt::Milliseconds(_fate.between(1, 12) * MINUTE));
}

void LostSave::recover(Traveller& player) {
    _backAt.reset();
    _wantsToBuy = false;
    const bool atTheNextStart = _fate.chance(0.3);
    ++(atTheNextStart ? _account.atTheNextStart : player.isAtHome() ? _account.atHome : _account.inALevel);
    Value own = test::possessions(), prizes = prizesOf(player.today);
    const Value ownState = Singleton::gs().state();
    _account.furtherHere += ownState["maxLevel"].toInt() > _keptState["maxLevel"].toInt();

    if (atTheNextStart) player.restart();
    player.server().up();
    for (const rt::Milliseconds begun = rt::now(); !hasAskedForTheCopy(); player.runtime().step()) {
        if (rt::now() - begun > PATIENCE_SECONDS * 1000) player.giveUp("the server's copy never came");
        if (atTheNextStart) continue;
        own = test::possessions();
        prizes = prizesOf(player.today);
    }
    if (atTheNextStart) player.toTitle();
    player.beginAnew();

    for (const char* when : {"", "after one more start "}) {
        if (*when) {
            player.restart();
            player.toTitle();
        }
        const std::string fault = whatIsWrong(own, prizes, prizesOf(player.today));
        if (!fault.empty()) player.giveUp("the server's copy came back, and " + std::string(when) + fault);
        for (const Value& copy : {_keptState, ownState})
            if (const std::string missing = missingFrom(Singleton::gs().state(), copy); !missing.empty())
                player.giveUp("the server's copy came back, and " + std::string(when) + missing + " is lost");
    }
    player.beginAnew();
}

std::string LostSave::whatIsWrong(const Value& own, const Value& prizesBefore,
                                  const Value& prizesAfter) const {
    const Value owned = test::possessions();
    for (const auto& [name, count] : owned.members()) {
        const int kept = _kept[name].toInt(), here = own[name].toInt();
        const bool isGood = std::ranges::count(GOODS, name) > 0;
        const int paid = prizesAfter[name].toInt() - prizesBefore[name].toInt();
        const int expected = isGood ? kept + here - _atFirst[name].toInt() + paid : std::max(kept, here);
        if (isGood ? count != expected : count.toInt() < expected)
            return "of " + std::to_string(kept) + " and " + std::to_string(here) + " " + name +
                   " there are " + count.toString() + ", not " + std::to_string(expected);
    }
    return {};
}

// ---- buying the smallest bundle ----

void LostSave::goShopping() {
    _visitsToTheStore = 0;
    _wantsToBuy = true;
}

bool LostSave::buy(Traveller& player) {
    constexpr int MOST_VISITS = 4;
    if (!_wantsToBuy) return false;
    if (player.visit("bundle_tiny/purchaseButton")) return true;
    if (player.shows("StoreScreen") || _visitsToTheStore >= MOST_VISITS) return false;
    return player.visit("storeTab") && ++_visitsToTheStore;
}

bool LostSave::notePurchase(Traveller& player) {
    if (!player.pressIfReachable("PurchaseCompletePopup/buybutton")) return false;
    _account.purchases += _wantsToBuy;
    _wantsToBuy = false;
    return true;
}

namespace {

const Habit HABITS[] = {
    {Urge::Now, [](Traveller& player) { return player.pressIfReachable("PhoneSheet/pay"); }},
    {Urge::Visit, [](Traveller& player) { return player.lostSave.buy(player); }},
    {"PurchaseCompletePopup", [](Traveller& player) { return player.lostSave.notePurchase(player); }}};

}  // namespace
}  // namespace journey
