// What is shown is what is taken and given
//
// In each row of the table, a player goes to something that costs or pays something, and the server changes
// its price and its goods: while it is open, before it opens again, and before the next start. The player
// reads the price and the amount, and taps. It is also open when the server ends its event, and overnight.
// Then it may close instead.
#include "../features/events/SampleEvents.h"
#include "../features/heist/play/InTheCellar.h"
#include "board/session/GameController.h"
#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/level/screen/GameMainScreen.h"
#include "runtime/text/TextField.h"
#include "services/device/phone/Phone.h"
#include "services/player/LifeManager.h"
#include "services/worlds/HardLevelConfigVO.h"
#include "support/Heist.h"
#include "support/Homecomings.h"
#include "support/Player.h"
#include "support/Possessions.h"
#include "support/Quests.h"
#include "ui/popups/NamedPopups.h"

#include <gtest/gtest.h>

#include <ranges>
#include <set>

namespace test {
namespace {

using namespace game;
using Amounts = std::map<std::string, double>;
using Deed = std::function<void(Player&)>;

// NO_EVENT is both the default day of a place and a test parameter, so places without an event
// share one run on the default ground, and the others run on the last day of their event.
constexpr int LEVEL = 93, NO_EVENT = 0;

// The thing must be a key of held(), because buy() goes through those keys and would pass over any
// other. The field is a name in the display tree, and every text below it counts.
struct Label {
    std::string thing, field;  // the field says how much of that thing is taken or given
};

// The rows name their members, and C++ wants those names in the order of this declaration. The
// name is also the key of the first readings in the test, so two places on the same day need
// different names.
struct Place {
    std::string name;
    int day = NO_EVENT;  // the last day of its event
    // One run may call this up to five times, so it must also work after an earlier visit has
    // bought something, and it gives the player whatever the visit needs.
    Deed open;           // from home
    std::string button;
    // Either list may stay empty. What is in neither may still grow during the purchase, but may
    // not shrink.
    std::vector<Label> takes, gives;
    // Each begins with the name of a document, then a space, then the JSON to change in it. There
    // are several when the price and the goods are in different documents.
    std::vector<std::string> doubled;  // changes of the server's configuration
    // It has the same form as the changes above. The name before the first space is used again to
    // take the end back. If it is empty, the test skips that part.
    std::string ended;                 // the change that ends its event at once
    bool isOfUseLater = true;          // false: what it sells is worth nothing after the event
};

// ---- the ways there ----

Deed tapping(std::vector<std::string> buttons) {
    return [buttons = std::move(buttons)](Player& game) {
        for (const std::string& button : buttons) game.press(button);
    };
}

// Looks before each swipe, so a button that is already in view needs none. After twelve swipes it
// gives up silently, and buy() then reports that nothing is sold.
Deed inTheShop(std::string button) {
    return [button = std::move(button)](Player& game) {
        game.press("storeTab");
        game.wait(1);
        for (int swipes = 0; swipes < 12 && !game.waitFor(button, 0); ++swipes) {
            game.swipe({320, 900}, {320, 400}, 0.5);
            game.wait(1);
        }
    };
}

// Sets the hearts at each visit, since the last purchase has changed them. The number decides
// which offer is met: the table looks for one button with no hearts and for another with two.
Deed withHearts(int hearts) {
    return [hearts](Player& game) {
        Singleton::lifeManager().setNumLife(hearts);
        game.press("heartHud");
    };
}

// Counts from zero: offer 0 goes with falls_1 in the table, and offer 2 with falls_3. Setting it
// at each visit brings back the same offer, whatever was taken before.
Deed atTheFalls(int offer) {
    return [offer](Player& game) {
        CascadeSalesPersistence::getInstance().setCurrentSale(offer);
        game.press("CascadeSalesBadge");
    };
}

void runOutOfMoves(Player& game) {
    // Entering a level must not depend on the hearts that other places have left.
    Singleton::lifeManager().setNumLife(5);
    game.enterFromTheHub();
    game.swipeOnce();
    game.waitForTheBoard();
    MatchManager& round = Player::board().matchManager();
    // Leaves a single move for the next swipe to use up. If one move is made and 29 are left, the
    // count is set to 1 + 29 - 1 = 29 of 30.
    round.setMove(round.move() + round.moveLeft() - 1);
    game.swipeOnce();
    game.waitFor("OOMRevampPopup/playButton");
}

// The first popup must be declined to reach the second, which has a play button of its own. Both
// rows change the price of the same store object.
void giveUp(Player& game) {
    runOutOfMoves(game);
    game.press("OOMRevampPopup/giveUpButton");
}

// Pressing the button of this row starts a run, which would be in the way at the next visit. So a
// saved run is played to its exit first. The bags are given each time and cover the changed cost
// of 2.
void goToTheCellar(Player& game) {
    if (heist().hasSavedRun()) {  // the way back from the last visit
        tapping({"HeistBadge", "playTheHeistButton"})(game);
        tapDoor(game, 0);
        tapping({"bounceButton", "HeistAreYouSureWinPopup/exitButton", "HeistEndWinPopup/leaveButton"})(game);
        closeWhatComes(game);
    }
    Singleton::user().recordPopupShownTime("HeistFTUE");  // else the heist's rules open first
    Singleton::user().addCurrency(5, "heist_bag", User::Source::Earned);
    makeTheNextFreeHeistCome(36'000);
    game.press("HeistBadge");
    if (game.waitFor("HeistSeasonPopup/playButton", 1))
        game.press("HeistSeasonPopup/playButton");  // shown once
}

void buyBags(Player& game) {
    goToTheCellar(game);
    game.press("addHeistIntro");
}

// Needs a running event, because its id is read without a check. So it works only on the event's
// day, and after the server's end has been taken back. The 100 coal cover the changed price of 50.
void goToTheCatch(Player&) {  // it has no door at home
    Singleton::user().addCurrency(100, "coal", User::Source::Earned);
    NamedPopups::queue("EventMysteryBoxPopup",
                       {.eventId = Singleton::eventManager().getActiveEvent("MBE")->id});
}

// The coal given on the way arrives before buy() counts what is held, so it is not mistaken for a
// part of the purchase.
void buyCoal(Player& game) {
    goToTheCatch(game);
    game.press("addCoal");
}

void lookForATicket(Player& game) {
    constexpr std::string_view TICKET = "weekend_league_key";
    // Adds the negative balance, which leaves zero: with one ticket in hand, it adds -1. Otherwise
    // the ticket bought at the last visit would still be there.
    Singleton::user().addEventCurrency(TICKET, -Singleton::user().getEventCurrency(TICKET));
    game.press("WLBadge");
    while (game.waitFor("EventWeekendLeagueHelpPopup/nextButton", 1)) game.press("nextButton");  // shown once
}

void chooseABox(Player& game) {
    Singleton::user().addCurrency(500, "uranium", User::Source::Earned);
    tapping({"QuestBadge", "mysteryBoxBtn", "mbox-unique-common/button"})(game);
}

// The hours pass in the background with the popup still open, as on a device put aside overnight.
// The step is in seconds, so 12.5 hours are 45,000.
void stayAway(Player& game, double hours) {
    game.runtime().enterBackground();
    game.runtime().step(hours * 3600);
    game.runtime().enterForeground();
    game.wait(2);
}

// Comes back a tenth of an hour, that is six minutes, before the quests expire. If they end in 10
// hours, the player stays away for 9.9. The quests must have an expiration time.
void comeLateForTheQuests(Player& game) {
    game.press("QuestBadge");
    const rt::Milliseconds end = Singleton::questManager().questLog().questsExpirationTime().value_or(0);
    stayAway(game, double(end - rt::now()) / HOUR - 0.1);
}

// ---- the wheels ----

// From now on, that wheel stops at its first prize, which is coins.
void rig(const std::string& wheel) {
    // The weight of 1e9 makes any other prize extremely unlikely. The known prize matters because
    // the rows read only the label of the first one, and buy() expects exactly that many coins.
    BootstrapConfig& config = Singleton::bootstrapConfig();
    rt::Value loot = config.stored("LootConfig");
    config.store("LootConfig", loot.set({"definitions", wheel, "loot", "loot_0", "weight"}, 1e9));
}

// The bonus is reset because an earlier visit in the same run has already spun the wheel. The loot
// is rigged before the popup is queued, so that the popup opens with it.
void goToTheWheel(Player&) {
    rig("wheel");
    Singleton::dailyBonusManager().resetDailyBonus();
    NamedPopups::queue("DailyWheelPopup");
}

// Looks for the next hard level from the unlocked one upwards. The search has no limit, so the
// configuration must have a hard level there.
void winAHardLevel(Player& game) {
    rig("goal_in_one_hard1");
    int level = Singleton::user().unlockedLevelId();
    while (!HardLevelConfigVO::entryOf(level)) ++level;
    game.toHub(level);
    closeWhatComes(game);
    game.enterFromTheHub();
    game.winWithTheFirstMove();
    game.waitFor("HardLevelSpinner/spinButton", 60);
}

// The first spin and its prize must be over before the wheel offers another spin for coins.
void spinTheHardWheel(Player& game) {
    winAHardLevel(game);
    tapping({"HardLevelSpinner/spinButton", "RewardPopup/playButton"})(game);
}

// ---- reading and buying ----

// The last number in a text such as "x10", "$0.99" or "Buy 1 for 30".
double numberIn(const std::string& text) {
    // In "Buy 1 for 30" the last digit is the 0, the nearest character before it that is neither
    // digit nor point is the space, and "30" remains. If the number begins the text, npos + 1
    // wraps to 0 and the whole text is read. Words after the number do not matter to stod. A comma
    // ends the number, so "1,200" would give 200.
    const std::size_t last = text.find_last_of("0123456789");
    return last == text.npos ? 0 : std::stod(text.substr(text.find_last_not_of("0123456789.", last) + 1));
}

// The sum of all numbers in that part of the screen.
double numbersIn(Player& game, const std::string& name) {
    // Each text field adds its last number only: "x2" and "x1" make 3. A part that is not on the
    // screen gives 0, so a wrong name in the table shows up in buy() once the thing's amount
    // changes.
    double sum = 0;
    const auto add = [&sum](rt::DisplayObject& part, int) {
        if (const auto* field = dynamic_cast<rt::TextField*>(&part)) sum += numberIn(field->text());
    };
    if (rt::DisplayObject* part = game.find(name)) walk(*part, add);
    return sum;
}

Amounts held() {
    // The player has no balance in dollars, so it stays 0 here, and buy() enters the price as what
    // was held before.
    Amounts all{{"dollars", 0}, {"hearts", Player::hearts()}};
    const rt::Value owned = possessions();
    for (const auto& [thing, amount] : owned.members()) all[thing] = amount.toDouble();
    for (const char* currency : {"coal", "heist_bag"})
        all[currency] = Singleton::user().getCurrencyBalance(currency);
    // Moves exist only while a level is on the screen.
    if (GameMainScreen::instance()) all["moves"] = Player::board().matchManager().moveLeft();
    return all;
}

// What is taken counts as negative, and a thing on both sides is netted. Spinning again for 80
// coins with a prize of 30 makes -50 coins, which is also what the balance will show.
Amounts offerOf(Player& game, const Place& place) {
    Amounts offer;
    for (const auto& [thing, field] : place.takes) offer[thing] -= numbersIn(game, field);
    for (const auto& [thing, field] : place.gives) offer[thing] += numbersIn(game, field);
    return offer;
}

// Returns what was shown.
Amounts buy(Player& game, const Place& place) {
    // The comma returns empty amounts after the failure is recorded, so the run goes on with the
    // next place.
    if (!game.waitFor(place.button, 10))
        return ADD_FAILURE() << "nothing is sold:\n" << game.tree(), Amounts();
    game.wait(1.5);  // until the numbers stand still
    // Both must be read before the tap, which may close the popup and changes what is held.
    Amounts offer = offerOf(game, place), before = held();
    game.press(place.button);
    // Only purchases for dollars bring up the payment sheet. For the others this short wait runs
    // out, and the tap has already paid.
    if (game.waitFor("pay", 0.5)) {
        const Question& sheet = *game.phone().question();
        // With the price as the former balance, the change below is 0 minus the price. It equals
        // the offer only if the popup and the sheet name the same price.
        before["dollars"] = numberIn(sheet.rows.front().title);
        // A title without a number gives 0 and is not compared.
        if (const double coins = numberIn(sheet.title)) {
            EXPECT_EQ(coins, offer["coins"]) << "on the payment sheet";
        }
        game.press("pay");
    }
    game.wait(2);
    // What was offered must change by exactly the amount shown, even if that is 0. Anything else
    // may grow, such as the album after buying stickers, but may not shrink. Comparing doubles
    // exactly is fine here: whole amounts are exact, and both dollar values come from the same
    // kind of text.
    for (const auto& [thing, amount] : held()) {
        const double change = amount - before[thing];
        EXPECT_TRUE(offer.contains(thing) ? change == offer[thing] : change >= 0) << thing << ": " << change;
    }
    return offer;
}

// ---- the evening ----

void change(Player& game, const std::string& document) {
    // The server only holds the change until the game asks for it, so the update follows at once,
    // while the popup may still be open.
    game.server().command("config " + document);
    Singleton::gs().update();
    game.wait(1);
}

// Works from a level, a popup or the shop, and the order matters: the level is left first, then
// popups are closed, and only then can the tab behind them be pressed.
void goHome(Player& game) {
    if (GameMainScreen::instance()) game.toHub(Singleton::user().unlockedLevelId());
    closeWhatComes(game);
    if (game.waitFor("dioramaTab", 0)) game.press("dioramaTab");  // from the shop
}

// After the end of an event, three outcomes are right. The button is gone, or the goods keep their
// worth and are sold as shown, or the goods are worthless by now and a tap costs no coins. The
// last check looks at coins alone, which is what all such rows take.
void buyIfOffered(Player& game, const Place& place) {
    if (!game.waitFor(place.button, 1)) return;
    if (place.isOfUseLater) return void(buy(game, place));
    const int coins = Player::coins();
    game.press(place.button);
    game.wait(1);
    EXPECT_EQ(Player::coins(), coins);
}

// Rows of the same day share one player and one server, and the changes of one row are still there
// for the next. So two rows that change the same value need different numbers: "more moves" sets
// the price to 180, and "more moves after all" sets it to 360. With 180 again, the second row
// would see no change between its first reading and the next start.
const std::vector<Place> PLACES{
    {.name = "coins",
     .open = inTheShop("coins_1/purchaseButton"),
     .button = "coins_1/purchaseButton",
     .takes = {{"dollars", "coins_1/price"}},
     .gives = {{"coins", "coins_1/currencyText"}},
     .doubled = {R"(StoreConfig {"coins_1": {"costOverride": 1.98, "amount": 200}})"}},
    {.name = "a bundle",
     .open = inTheShop("bundle_tiny/purchaseButton"),
     .button = "bundle_tiny/purchaseButton",
     .takes = {{"dollars", "bundle_tiny/price"}},
     .gives = {{"coins", "bundle_tiny/currencyText"}, {"boosters", "bundle_tiny/layoutGroup"}},
     .doubled = {R"(StoreConfig {"bundle_tiny":
             {"costOverride": 3.98, "amount": 300, "objects": [{"amount": 2}]}})"}},
    {.name = "gems",
     .open = inTheShop("gems_1/uraniumButton"),
     .button = "gems_1/uraniumButton",
     .takes = {{"coins", "gems_1/priceText"}},
     .gives = {{"gems", "gems_1/uraniumText"}},
     .doubled = {R"(StoreConfig {"gems_1": {"costOverride": 400, "amount": 40}})"}},
    {.name = "stickers",
     .open = inTheShop("stickerPackBundle/purchaseSingleButton"),
     .button = "stickerPackBundle/purchaseSingleButton",
     .takes = {{"coins", "stickerPackBundle/priceSingle"}},
     .doubled = {R"(LootConfig {"store": [null, null, {"price": 500}]})"}},
    {.name = "a box",
     .open = chooseABox,
     .button = "purchase_button",
     .takes = {{"gems", "purchase_button/amount"}},
     .doubled = {R"(LootConfig {"store": [null, null, null, null, null, null, {"price": 40}]})"}},
    {.name = "all hearts",
     .open = withHearts(0),
     .button = "Buy_button",
     .takes = {{"coins", "buyCostTF"}},
     .doubled = {R"(HeartRebalanceConfig {"livesRefillCost": 100})"}},
    {.name = "missing hearts",
     .open = withHearts(2),
     .button = "button_buy_heart",
     .takes = {{"coins", "buyAmount"}},
     .gives = {{"hearts", "buttonLivesText"}},
     .doubled = {R"(StoreConfig {"life": {"price_per_unit": 20}})"}},
    {.name = "more moves",
     .open = runOutOfMoves,
     .button = "OOMRevampPopup/playButton",
     .takes = {{"coins", "OOMRevampPopup/costText"}},
     .gives = {{"moves", "DBAdditionExtraMovesElement/amount"}},
     .doubled = {R"(StoreConfig {"keep_playing_tier_1": {"price_per_unit": 180}})",
                 R"(DBAdditionConfig {"thresholdArray": [{"moves": 10}, {"moves": 14}, {"moves": 20}]})"}},
    {.name = "more moves after all",
     .open = giveUp,
     .button = "AreYouSureRevampPopup/playButton",
     .takes = {{"coins", "AreYouSureRevampPopup/playButtonCoinsText"}},
     .doubled = {R"(StoreConfig {"keep_playing_tier_1": {"price_per_unit": 360}})"}},
    {.name = "the wheel",
     .open = goToTheWheel,
     .button = "spinButton",
     .gives = {{"coins", "wholeWheel/reward1TF"}},
     .doubled = {R"(LootConfig {"definitions": {"wheel": {"loot": {"loot_0": {"quantity": 20}}}}})"}},
    {.name = "the wheel after a hard level",
     .open = winAHardLevel,
     .button = "HardLevelSpinner/spinButton",
     .gives = {{"coins", "wholeWheel/reward1TF"}},
     .doubled =
         {R"(LootConfig {"definitions": {"goal_in_one_hard1": {"loot": {"loot_0": {"quantity": 20}}}}})"}},
    {.name = "the same wheel again",
     .open = spinTheHardWheel,
     .button = "reSpinButton",
     .takes = {{"coins", "respinCostTF"}},
     .gives = {{"coins", "wholeWheel/reward1TF"}},
     .doubled =
         {R"(FeaturesConfig {"hardLevelRespinStoreObject": {"price_per_unit": 80}})",
          R"(LootConfig {"definitions": {"goal_in_one_hard1": {"loot": {"loot_0": {"quantity": 30}}}}})"}},
    {.name = "the cellar",
     .open = goToTheCellar,
     .button = "playTheHeistButton",
     .takes = {{"heist_bag", "equipmentCostAmount"}},
     .doubled = {R"(HeistConfig {"entryEquipmentCost": 2})"}},
    {.name = "bags",
     .open = buyBags,
     .button = "HeistEquipmentStore/purchaseButton",
     .takes = {{"coins", "HeistEquipmentStore/priceText"}},
     .gives = {{"heist_bag", "HeistEquipmentStore/amountText"}},
     .doubled = {R"(StoreConfig {"heist_bag_3": {"costOverride": 300, "amount": 6}})"}},
    {.name = "time for the quests",
     .day = 1,  // alone, because levels won on the same evening complete the quests
     .open = comeLateForTheQuests,
     .button = "purchaseBtn",
     .takes = {{"coins", "extendCostTF"}},
     .doubled = {R"(CollectionsConfig {"quest_extension_store_object": {"price_per_unit": 100}})"}},
    {.name = "the catch",
     .day = 7,
     .open = goToTheCatch,
     .button = "mboxSmallBtn",
     .takes = {{"coal", "smallBoxTF"}},
     .doubled = {R"(EventsConfigLive {"events": {"calendar": {"catch_20270102":
             {"mysterybox": {"boxStoreObject": {"price_per_unit": 50}}}}}})"},
     .ended = R"(EventsConfigLive {"events": {"calendar": {"catch_20270102": {"endTime": 1}}}})"},
    {.name = "coal",
     .day = 7,
     .open = buyCoal,
     .button = "currency_buy_1",
     .takes = {{"coins", "currency_cost_1"}},
     .gives = {{"coal", "currency_amount_1"}},
     .doubled = {R"(StoreConfig {"coal_1": {"costOverride": 40, "amount": 20}})"},
     .ended = R"(EventsConfigLive {"events": {"calendar": {"catch_20270102": {"enabled": false}}}})",
     .isOfUseLater = false},
    {.name = "a gift of the Falls",
     .day = 9,
     .open = atTheFalls(0),
     .button = "openRow/saleButton",
     .gives = {{"coins", "openRow/amount"}},
     .doubled = {R"(CascadeSalesStoreConfig {"falls_1": {"objects": [{"amount": 20}]}})"},
     .ended = R"(CascadeSalesLiveConfig {"instances": [{"endTime": 1}]})"},
    {.name = "the Falls",
     .day = 9,
     .open = atTheFalls(2),
     .button = "openRow/saleButton",
     .takes = {{"dollars", "openRow/saleButton"}},
     .gives = {{"coins", "openRow/amount"}},
     .doubled =
         {R"(CascadeSalesStoreConfig {"falls_3": {"pricePerUnit": 1.98, "objects": [{"amount": 200}]}})"},
     .ended = R"(CascadeSalesLiveConfig {"instances": [{"endTime": 1}]})"},
    // A quest keeps its price, so the first one is shuffled away.
    {.name = "a quest of the season",
     .day = 10,
     .open =
         tapping({"NarrativeSeasonBadge", "questHard/refreshButton", "buttonYes", "questHard/refreshButton"}),
     .button = "buttonYes",
     .takes = {{"coins", "costText"}},
     .doubled = {R"(NarrativeQuestsConfig {"lastUpdate": 1, "narrativeQuests": {
             "story_hard_stars": {"reset_quest_cost": 40}, "story_hard_streak": {"reset_quest_cost": 40}}})"},
     .ended = R"(SeasonalNarrativeConfig {"seasons": [{"endTime": 1}]})",
     .isOfUseLater = false},
    {.name = "a ticket",
     .day = 12,
     .open = lookForATicket,
     .button = "purchaseButton",
     .takes = {{"coins", "purchaseButton"}},
     .doubled = {R"(EventsDefaultConfig {"events": {"league":
             {"preEvent": {"purchase_registration": {"cost_amount": 60}}}}})"},
     .isOfUseLater = false},
};

struct OpenPopups : testing::TestWithParam<int> {};

TEST_P(OpenPopups, show_what_is_taken_and_given) {
    const int day = GetParam();
    // Not const, because a filter view cannot be iterated when it is. It is gone through three
    // times, the last time backwards.
    auto places = PLACES | std::views::filter([day](const Place& place) { return place.day == day; });
    const auto open = [](Player& game, const Place& place) {
        place.open(game);
        game.waitFor(place.button);
        game.wait(1.5);
    };
    // Without this limit, home may open popups of its own after each change.
    const char* features = R"({"popupLimiterMaxAmount": 0, "hard_level_premium_spin_enabled": true})";
    Player game({.ground = day == NO_EVENT ? GroundOptions() : onDay(day),
                 .documents = {{"RaceEventConfig", rt::parseJson(R"({"enabled": false})")},
                               {"FeaturesConfig", rt::parseJson(features)}}});
    game.toHub(LEVEL);
    comeHome(game);  // the first start fetches the day's events
    // Has to last for the purchases of all places in the run, since few of them bring their own
    // money.
    Singleton::user().addCurrency(20'000, "coins", User::Source::Earned);

    std::map<std::string, Amounts> atFirst;
    for (const Place& place : places) {
        SCOPED_TRACE(place.name);
        open(game, place);
        // Read before the server's change, to be compared after the next start.
        atFirst[place.name] = offerOf(game, place);
        // The popup is open now. It may go on showing the old offer or take up the new one: buy()
        // reads it again and asks only that the purchase agrees with it.
        for (const std::string& document : place.doubled) change(game, document);
        buy(game, place);
        goHome(game);
        SCOPED_TRACE("opened again");
        open(game, place);
        buy(game, place);
        goHome(game);
    }
    // From here on, the game has started anew with the changed configuration.
    comeHome(game);
    for (const Place& place : places) {
        SCOPED_TRACE(place.name + " after the next start");
        open(game, place);
        // Without this, the test would also pass if no change ever reached the game. One different
        // amount is enough, such as 400 coins for gems instead of the first price.
        EXPECT_NE(buy(game, place), atFirst[place.name]) << "the change has not arrived";
        goHome(game);
        if (place.ended.empty()) continue;
        SCOPED_TRACE("ended by the server");
        open(game, place);
        change(game, place.ended);
        game.wait(2);
        buyIfOffered(game, place);
        goHome(game);  // home reads the change once its popups are closed
        // Sends the same document with an empty change, such as "EventsConfigLive {}", so that the
        // event runs again. The coal needs this, since its event is the one that the catch has
        // just ended.
        change(game, place.ended.substr(0, place.ended.find(' ')) + " {}");
        goHome(game);
    }
    // On the day of an event only the last row is tried, because the night takes the game past the
    // event and the other rows could not be opened any more. Without an event, all rows have their
    // night.
    for (const Place& place : places | std::views::reverse) {
        SCOPED_TRACE(place.name + " overnight");
        open(game, place);
        stayAway(game, 12.5);
        buyIfOffered(game, place);
        if (day != NO_EVENT) break;  // the event is over
        goHome(game);
    }
}

// The set drops repeated days, so each day has one run with all its places: 0, 1, 7, 9, 10 and 12.
// A row with a new day gets its run without further changes.
std::set<int> days() {
    std::set<int> all;
    for (const Place& place : PLACES) all.insert(place.day);
    return all;
}

// Must stay below the table, which has to be filled before its days are read. The names end in the
// day, as in on_day_7, and on_day_0 is the run without events.
INSTANTIATE_TEST_SUITE_P(, OpenPopups, testing::ValuesIn(days()),
                         [](const auto& day) { return "on_day_" + std::to_string(day.param); });

}  // namespace
}  // namespace test
