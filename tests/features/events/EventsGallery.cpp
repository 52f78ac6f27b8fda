/*
 * Defines gallery scenes, each pairing a name with a function that takes the player to the hub or
 * a level and puts a popup or event bars on screen. Building the constants only builds these
 * functions; the game is first touched when one of them runs. A popup scene moves the game first,
 * then runs its event, then makes any changes to the progress record, and queues or opens the
 * popup last, so that the popup finds the finished state. Scenes with a single event give it the
 * id "it", while the cup goes by "fizz".
 */
#include "SampleEvents.h"
#include "features/events/CiclingEventsElement.h"
#include "features/events/EventClock.h"
#include "features/events/endless/EocRankPopups.h"
#include "features/events/popups/EventHelpPopup.h"
#include "features/events/streak/MapAvatar.h"
#include "features/quests/Quest.h"
#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;
using namespace test;

constexpr const char *STREAK = R"({"defaultConfigId": "streak"})",
                     *PARTY = R"({"defaultConfigId": "lantern"})";
constexpr const char* CATCH =
    R"({"defaultConfigId": "catch", "mysterybox": {"currency": "coal", "recycleExchangeRate": 1,
    "recycleCurrencyTarget": "coins", "recycleCurrencyAsset": "coin"}})";
// Ten goals, of which only the third has a currencyAmount. The key scenes below depend on that 3.
constexpr const char* HILL =
    R"({"type": "LTM", "minimap": {"currency": "key", "goals": [{}, {}, {"currencyAmount": 3}, {}, {}, {}, {}, {}, {}, {}],
    "keysStoreObject": {"type": "keys", "amount": 3, "price_per_unit": 10}}})";
// The fakePvp members replace those of the same name that runContest fills in, so rankPlacement
// runs 24, 9, 2, 0 here instead of 0, 2, 9, 24. When HARVEST goes through runEvent alone, there
// are no contest players.
constexpr const char* HARVEST =
    R"({"type": "COE", "questBoostEnabled": true, "fakePvp": {"rankPlacement": [24, 9, 2, 0],
    "scoreGoals": [{"amount": 500}, {"amount": 1400}, {"amount": 2000}],
    "questObject": {"quest_type": "Drink Collection", "target": "red", "boosterBonusAmount": 1.5}}})";

// The returned function copies the pointers and not the text, so the arguments must outlive it, as
// string literals do. The subject is passed on to the popup: an outcome such as "win", or a
// currency such as "coal".
auto showing(const char* popup, const char* event, const char* progress = "{}", const char* subject = "") {
    return [=](Player& game) {
        game.toHub();
        runEvent("it", event);
        changeProgress("it", progress);
        Singleton::user().addCurrency(35, "coal", User::Source::Earned);
        NamedPopups::queue(popup, {.eventId = "it", .subject = subject});
    };
}

// The module is the key of the entry under which runContest puts the players and rewards, so it
// has to suit the event's type. With HARVEST, the score of 1640 lies between the second goal,
// 1400, and the third, 2000.
auto contestShowing(const char* popup, const char* module, const char* event) {
    return [=](Player& game) {
        game.toHub();
        runContest("it", module, event);
        changeProgress("it", R"({"pvpScore": 1640})");
        NamedPopups::queue(popup, {.eventId = "it"});
    };
}

// ---- the streak ----

const Exhibit INTRO{"event_intro", showing("EventIntroPopup", STREAK)};
// An empty object changes no member, so the popup shows the progress just as runEvent has saved
// it.
const Exhibit BEGINS{"streak_begins", showing("EventWinStreakPopup", STREAK, "{}")};
const Exhibit METER{"streak", showing("EventWinStreakPopup", STREAK, R"({"currentProgress": 4})")};
const Exhibit WON{"streak_won",
                  showing("EventWinStreakPopup", STREAK, R"({"currentProgress": 3})", "win"),
                  {.settleSeconds = 2.05}};
// Only the count is set here, so currentProgress keeps the value it has in a newly run event.
const Exhibit LOST{
    "streak_lost", showing("EventWinStreakPopup", STREAK, R"({"count": 5})", "lose"), {.settleSeconds = 2.1}};
const Exhibit GARAGE{"streak_garage",
                     showing("EventWinStreakUpgradePopup", STREAK, R"({"currentProgress": 5})"),
                     {.settleSeconds = 3}};
const Exhibit STREAK_HELP{"streak_help", showing("EventHelpPopup", STREAK)};

const Exhibit BARS{
    "event_bars", [](Player& game) {
        game.toHub(6);
        // The braces run the calls from left to right, and runCup adds one entry, the cup itself,
        // although it activates three more events on the way.
        const EventList events{
            runEvent("streak", STREAK),
            runEvent("hill", HILL),
            runEvent("river",
                     R"({"type": "LTM", "minimap": {"goals": [{}, {}, {}, {}, {}, {}, {}, {}, {}, {}]}})"),
            runContest("harvest", "fakePvp", HARVEST),
            runContest("pie", "pvp", R"({"type": "PVP"})"),
            runCup()};
        // y grows before it is used, so the six bars stand at 300, 400 and so on to 800, which
        // leaves 860 free for the avatar.
        for (float y = 200; const EventDef& event : events) {
            // One record serves all kinds of event: each gets every member, whichever of them its
            // bar reads. The current and previous progress are equal, so the record holds no step
            // forward.
            changeProgress(
                event.id,
                R"({"currentProgress": 2, "previousProgress": 2, "keys": 1, "pvpScore": 900, "collectionScore": 70})");
            // Each bar gets a list of one event, so that it stays on that event and all six can be
            // seen side by side.
            auto& bar = game.stage().add<CiclingEventsElement>(EventList{event});
            bar.setPosition(game.stage().size().width / 2, y += 100);
            bar.init();
        }
        game.stage().add<MapAvatar>().setPosition(200, 860);
    }};

// ---- gifts and boxes ----

const Exhibit CALENDAR{
    "post_calendar", [](Player& game) {
        game.toHub();
        rt::Value goals;
        const char* const prizes[] = {"coins", "row_breaker", "coins", "coins", "extra_pack"};
        for (int day = 0; const char* prize : prizes) {
            // Places now one hour into day 2. Day 0 ran from 49 to 25 hours ago, day 1 ended an
            // hour ago, and day 3 starts in 23 hours. The start must be worked out before day++
            // below moves the counter on.
            const double start = EventClock::now() + (day - 2) * DAY - HOUR;
            const auto reward = [](const char* name, int amount) {
                return rt::Value::object({{"name", name}, {"amount", amount}});
            };
            goals.add(
                rt::Value::object({{"id", day++},
                                   {"startTime", start},
                                   {"endTime", start + DAY},
                                   {"rewards", rt::Value::array({reward(prize, 3), reward("coal", 10)})}}));
        }
        rt::Value entry = rt::parseJson(R"({"defaultConfigId": "post", "login": {
                               "specialPrizes": ["booster", "sticker_pack"],
                               "missedDayStoreObject": {"amount": 1, "price_per_unit": 10, "currency_type": "coal"}}})");
        // The goals are set by path, which adds them beside specialPrizes and
        // missedDayStoreObject. The entry goes back to text because runEvent parses its own input.
        runEvent("it", rt::toJson(entry.set({"login", "goals"}, goals)));
        // Day 0 is claimed and day 1 is not, so the calendar shows a claimed day, a missed one,
        // today's and two still to come.
        changeProgress("it", R"({"claimedGoals": ["0"]})");
        NamedPopups::queue("EventCalendarPopup", {.eventId = "it"});
    }};
const Exhibit POST_HELP{"post_help", showing("EventHelpPopup", R"({"defaultConfigId": "post"})")};
const Exhibit CATCH_INTRO{"catch_intro", showing("EventIntroPopup", CATCH)};
const Exhibit CATCH_HELP{"catch_help", showing("EventHelpPopup", CATCH)};
const Exhibit COAL{"coal_store", showing("EventCurrencyStorePopup", CATCH, "{}", "coal")};
const Exhibit TRADEOUT{"coal_tradeout", showing("EventCurrencyTradeoutPopup", CATCH)};

// ---- maps and contests ----

const Exhibit MORE_KEYS{"keys_more", showing("BuyKeysPopup", HILL)};
// Three keys are exactly the third goal's currencyAmount. The scene above leaves the keys of a new
// event unchanged.
const Exhibit ENOUGH_KEYS{"keys_enough", showing("EnoughKeysPopup", HILL, R"({"keys": 3})")};
const Exhibit TEAM_HELP{"team_help", showing("EventHelpPopup", "{}")};
const Exhibit BOOST{"boost_help", [](Player& game) {
                        game.toHub();
                        // This popup is opened by type with the event itself, not queued by name
                        // with an id.
                        game.open<BoosterBonusHelpPopup>(runEvent("it", HARVEST));
                    }};
const Exhibit END{"contest_end", contestShowing("EventEndPopup", "fakePvp", HARVEST)};
const Exhibit LAP{"team_lap_end",
                  contestShowing("EventEndPopup", "tvt",
                                 R"({"type": "TVT", "tvt": {"opponents": {"b": [{"score": 410}]}}})")};
// This scene is left by the popup's own claim button, and so is the team's below.
const Exhibit PRIZE{"contest_prize",
                    contestShowing("EventEndRewardsPopup", "pvp", R"({"type": "PVP"})"),
                    {.leave = [](Player& game) { game.tap("EventEndRewardsPopup/claimButton"); }}};
const Exhibit TEAM_PRIZE{"team_prize",
                         contestShowing("EventEndRewardsPopup", "tvt", R"({"type": "TVT"})"),
                         {.leave = [](Player& game) { game.tap("EventEndRewardsPopup/claimButton"); }}};

// ---- at the end of the map ----

const Exhibit PARTY_INTRO{"party", showing("EocIntroPopup", PARTY, R"({"collectionScore": 27})")};
const Exhibit PARTY_HELP{"party_help", showing("EventHelpPopup", PARTY)};
const Exhibit PARTY_BOARD{"party_standings", contestShowing("EoCLeaderBoardPopup", "leaderboard", PARTY)};
const Exhibit PARTY_PRIZES{"party_prizes",
                           contestShowing("AfterPartyCheckRewardsPopup", "leaderboard", PARTY)};

// The event starts only once the board of level 5 is there, so these popups appear over a level
// and not over the hub. The score rises from 24 to 27, which matches the three stars passed to the
// popup.
auto roundALevel(const char* popup) {
    return [=](Player& game) {
        game.toLevel(5);
        game.waitForTheBoard();
        runEvent("it", PARTY);
        changeProgress("it", R"({"collectionScore": 27, "previousCollectionScore": 24})");
        NamedPopups::queue(popup, {.eventId = "it", .levelId = 5, .stars = 3});
    };
}

const Exhibit PARTY_BEFORE{"party_before", roundALevel("EocPlayLevelPopup")};
const Exhibit PARTY_WON{"party_won", roundALevel("EocLevelCompletedPopup"), {.settleSeconds = 4}};
const Exhibit PARTY_SURE{"party_sure", roundALevel("EoCAreYouSurePopup")};
const Exhibit PARTY_LOST{"party_lost", roundALevel("EocLevelFailedPopup")};

auto cupShowing(const char* popup) {
    return [=](Player& game) {
        game.toHub(6);
        // runCup has to come first, as it creates the quest whose count is set here. 4 leaves the
        // daily challenge short of its target of 10.
        runCup().getSecondaryQuest()->requirement()->setCount(4);
        changeProgress("fizz", R"({"currentProgress": 12, "shownPopups": ["FTUE"]})");
        NamedPopups::queue(popup, {.eventId = "fizz"});
    };
}

// The id must be that of an event which runCup runs with a leaderboard, such as "first" or "red".
// The rank counts from zero and must stay below five, the number of players in those contests.
auto achievementOf(const char* eventId, std::size_t rank) {
    return [=](Player& game) {
        game.toHub(6);
        runCup();
        // runCup returns only the cup, so the contest inside it is looked up by its id.
        const EventDef& event = *Singleton::eventManager().getConfiguredEvent(eventId);
        game.open<DizzyOffLeaderboardAchievementPopup>(event, event.leaderboard->users[rank]);
    };
}

const Exhibit CUP{"cup", cupShowing("EOCHudPopup")};
const Exhibit CUP_BEFORE{"cup_before", [](Player& game) {
                             game.toHub(6);
                             // runCup runs while the arguments are being built, so the cup is
                             // active before the popup is queued.
                             NamedPopups::queue("DizzyOffPlayLevelPopup",
                                                {.eventId = runCup().id, .levelId = 5});
                         }};
const Exhibit CUP_PRIZES{"cup_prizes", cupShowing("DizzyOffCheckRewardsPopup")};
// Index 2 is our own player, as runContest lists them, so this shows the race from the third
// place. The legend below takes index 0, the player with the highest score.
const Exhibit CUP_RACE{"cup_race_lost", achievementOf("first", 2)};
const Exhibit CUP_LEGEND{"cup_legend", achievementOf("red", 0)};

}  // namespace
