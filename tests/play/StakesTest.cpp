// Holds the words to the facts: what the popups say that a lost level costs, and what the player then has
// less.
//
// Each row of the table plays one level after the other. The popup before a level shows what a win is worth,
// so two of these popups tell what the try between them has cost. The questions that the player had to answer
// on the way must have named all of that, and nothing else.
#include "../features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "runtime/text/TextField.h"
#include "support/Campaign.h"
#include "support/Homecomings.h"
#include "support/Player.h"
#include "ui/popups/NamedPopups.h"

#include <gmock/gmock.h>

#include <set>

namespace test {
namespace {

using namespace game;

constexpr std::string_view BOOSTER = "butterfly";

// The words with which the popups name a loss. A try and a star are what a win is worth.
constexpr std::pair<std::string_view, std::string_view> WORDS[] = {
    {"heart", "hearts"},    {"gate", "keys"}, {"streak", "streak"}, {"chips", "points"}, {"firefl", "points"},
    {"ooster", "boosters"}, {"star", "win"},  {"try", "win"},       {"this win", "win"}};

using Losses = std::set<std::string_view>;

Losses namedIn(rt::DisplayObject& popup) {
    Losses named;
    walk(popup, [&named](rt::DisplayObject& shown, int) {
        const auto* field = dynamic_cast<rt::TextField*>(&shown);
        for (const auto& [word, loss] : WORDS)
            if (field && field->text().find(word) != std::string_view::npos) named.insert(loss);
    });
    return named;
}

// What the player has, while the popup before a level is open.
std::map<std::string_view, double> inHand(Player& game) {
    double stars = 0;
    walk(game.stage(), [&stars](rt::DisplayObject& shown, int) { stars += shown.name() == "star_"; });
    std::map<std::string_view, double> things{
        {"hearts", Player::hearts()},
        {"boosters", Singleton::user().getBooster(User::PREGAME_BOOSTER, BOOSTER)},
        {"win", game.shows("teamScore") ? std::stod(game.textOf("teamScore")) : stars}};
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        const UserEventProgressVO reached = event.progress();
        if (event.winstreak) things["streak"] = reached.currentProgress;
        if (event.pointCollector) things["points"] = reached.pointsCollected;
        if (event.minimap) things["keys"] = reached.keys;
    }
    return things;
}

enum Try {
    LeavesAtOnce,
    Leaves,  // after a move, like those below
    ClosesTheWindow,
    RunsOutOfMoves,
    Wins,  // and bets what the win has brought, if the event allows that
    WinsAndReplays
};

// Plays the open level. Returns the losses that were named before it was given up, or after the window was
// closed.
Losses play(Player& game, Try way) {
    Losses named;
    const auto answer = [&](const std::string& popup, const char* button, double patience = 10) {
        if (!game.waitFor(popup + "/" + button, patience)) return false;
        named.merge(namedIn(game.the<rt::DisplayObject>(popup)));
        game.press(popup + "/" + button);
        return true;
    };
    if (way >= Wins) {
        const int level = Player::board().level().numericId;
        game.winWithTheFirstMove();
        EXPECT_TRUE(game.waitUntil(
            [&] {
                return answer("PostGameRevampPopup", "buttonMap", 0) ||
                       answer("CollectorWinPopup", "betButton", 0) ||
                       answer("PointsEventWinPopup", "button_double", 0) ||
                       answer("TvtLevelCompletedPopup", "button_next", 0);
            },
            90));
        if (way == WinsAndReplays) {
            closeWhatComes(game);
            const std::string link = R"({"type": "level", "level": )" + std::to_string(level) + "}";
            showCampaign("deep_link", link)->box->click("ok");
            game.waitFor("PregameRevampPopup");
        }
        return {};
    }
    if (way != LeavesAtOnce) {
        game.swipeOnce();
        game.waitForTheBoard();
    }
    if (way == ClosesTheWindow) {
        game.restart();
        game.pressPlay();
        EXPECT_TRUE(answer("GenericPopup", "okButton"));
        return named;
    }
    if (way == RunsOutOfMoves) {
        MatchManager& round = Player::board().matchManager();
        round.setMove(round.move() + round.moveLeft() - 1);
        game.swipeOnce();
        EXPECT_TRUE(answer("OOMRevampPopup", "giveUpButton"));
        EXPECT_TRUE(answer("AreYouSureRevampPopup", "giveUpButton"));
    } else {
        game.press("qz_settings");
        game.press("setting_home_button");
        EXPECT_TRUE(answer("ConfirmQuitGamePopUp", "Quit_button", 3) ||
                    answer("EventTeamConfirmQuitGamePopUp", "Quit_button", 3));
        answer("HighRollersQuitPopup", "giveup_button", 3);
    }
    EXPECT_TRUE(game.waitUntil([] { return !Player::board().matchManager().playing(); }));
    return named;
}

struct Row {
    const char* name;  // of one of the `wins()`, whose day and door this row uses
    std::vector<Try> tries;
};

struct Stakes : testing::TestWithParam<Row> {};

TEST_P(Stakes, are_named_and_nothing_else) {
    const auto& [name, tries] = GetParam();
    const Win& win = *std::ranges::find(wins(), std::string_view(name), &Win::name);
    Player game({.ground = onDay(win.firstDay), .documents = WITHOUT_THE_RACE});
    game.toHub(93);
    for (int visits = 0; visits < 2; ++visits) comeHome(game);
    if (win.preparation) win.preparation(game);
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, BOOSTER, 5);
    if (const EventDef* jar = Singleton::eventManager().getActiveEvent("CPE")) {  // it has no door at home
        NamedPopups::queue("MinimapPointsPopup", {.eventId = jar->id});
        game.waitFor("MinimapPointsPopup");
    }

    std::map<std::string_view, double> before, now;
    for (std::size_t i = 0; i <= tries.size(); ++i) {
        const Losses named = i > 0 ? play(game, tries[i - 1]) : Losses();
        walkToTheLevel(game, win.door, [&](BaseUIBuilderPopup& popup) {
            if (popup.name() != "PregameRevampPopup" && !popup.name().ends_with("PlayLevelPopup")) return;
            before = std::exchange(now, inHand(game));
            const bool picksABooster = i % 2 == 0 && i < tries.size() && tries[i] <= Leaves;
            if (picksABooster) Singleton::service<ChosenBoosters>().choose(BOOSTER);
        });
        Losses lost;
        for (const auto& [thing, amount] : before)
            if (now[thing] < amount) lost.insert(thing);
        EXPECT_EQ(named, lost) << "by try " << i;
    }
}

const std::vector<Row> ROWS{{"delivery run", {LeavesAtOnce, LeavesAtOnce, LeavesAtOnce}},
                            {"delivery run", {Leaves, Leaves, Leaves}},
                            {"delivery run", {ClosesTheWindow, ClosesTheWindow, ClosesTheWindow}},
                            {"delivery run", {RunsOutOfMoves, RunsOutOfMoves, RunsOutOfMoves}},
                            {"delivery run", {WinsAndReplays, Leaves, RunsOutOfMoves}},
                            {"delivery run", {Wins, LeavesAtOnce, Wins, RunsOutOfMoves}},
                            {"showboat", {Wins, Leaves, Wins, RunsOutOfMoves}},
                            {"river", {Leaves, RunsOutOfMoves, ClosesTheWindow}},
                            {"hill", {Leaves, RunsOutOfMoves, ClosesTheWindow}},
                            {"carts", {Leaves, RunsOutOfMoves}},
                            {"market", {Leaves, RunsOutOfMoves}},
                            {"tug", {Wins, Leaves, RunsOutOfMoves}},
                            {"firefly", {Wins, Leaves, Wins, RunsOutOfMoves}}};

INSTANTIATE_TEST_SUITE_P(, Stakes, testing::ValuesIn(ROWS), [](const auto& row) {
    const std::string name = row.param.name;
    return name.substr(0, name.find(' ')) + std::to_string(row.index);
});

// ---- a level that lasts longer than its event ----

struct LastLevel {
    const char* name;  // of one of the `wins()`
    const char* type;
    const char* progress;  // in the event, before that level
};

struct StakesAfterTheEnd : testing::TestWithParam<LastLevel> {};

// The same player wins the level, and gives it up by closing the window.
TEST_P(StakesAfterTheEnd, a_win_is_called_lost_if_it_still_pays) {
    const auto& [name, type, progress] = GetParam();
    const Win& win = *std::ranges::find(wins(), std::string_view(name), &Win::name);
    Player game({.ground = onDay(win.firstDay), .documents = WITHOUT_THE_RACE});
    game.toHub(93);
    for (int visits = 0; visits < 2; ++visits) comeHome(game);
    if (win.preparation) win.preparation(game);
    const EventDef& event = *Singleton::eventManager().getActiveEvent(type);
    changeProgress(event.id, progress);
    if (event.pointCollector) {  // the jar has no door at home
        NamedPopups::queue("MinimapPointsPopup", {.eventId = event.id});
        game.waitFor("MinimapPointsPopup");
    }
    walkToTheLevel(game, win.door);
    game.swipeOnce();
    game.waitForTheBoard();
    game.runtime().enterBackground();
    const auto now = double(rt::now());
    const double end = event.territory ? event.territory->roundEndTime(event, now) : event.endTime;
    game.runtime().step((end - now) / 1000 + 60);
    game.runtime().enterForeground();
    game.press("setting_home_button");
    ASSERT_TRUE(game.waitFor("Resume_button"));
    const bool isCalledLost = game.showsText("this win is lost");
    game.press("Resume_button");

    const auto coinsAtHome = [&game] {
        for (int visits = 0; visits < 2; ++visits) comeHome(game);
        return Player::coins();
    };
    int afterAWin = 0;
    game.kill([&] {
        game.winWithTheFirstMove();
        afterAWin = coinsAtHome();
    });
    EXPECT_EQ(isCalledLost, afterAWin > coinsAtHome());
}

const std::vector<LastLevel> LAST_LEVELS{{"river", "LTM", "{}"},
                                         {"carts", "LTM", "{}"},
                                         {"carts", "LTM", R"({"territoryNodes": [1]})"},
                                         {"market", "ETT", R"({"count": 0})"},
                                         {"market", "ETT", R"({"count": 1})"},
                                         {"tug", "TVT", "{}"},
                                         {"firefly", "CPE", "{}"},
                                         {"firefly", "CPE", R"({"count": 2, "pointsCollected": 2})"},
                                         {"party", "EOC", "{}"},
                                         {"cup", "DRO", "{}"}};

INSTANTIATE_TEST_SUITE_P(, StakesAfterTheEnd, testing::ValuesIn(LAST_LEVELS),
                         [](const auto& row) { return row.param.name + std::to_string(row.index); });

}  // namespace
}  // namespace test
