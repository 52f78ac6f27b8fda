/*
 * Plays whole levels and sessions against a test server and checks which analytics events reach
 * its collector, and with what values. Events are made by play or directly through the tracking
 * manager, then sent in batches, so the tests wait before they look. The later tests take the
 * server away, let it lose or refuse requests, or restart the game in between, and count that
 * events arrive neither twice nor not at all.
 */
#include "../features/events/maps/SampleMaps.h"
#include "board/session/GameController.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "features/level/screen/GameMainScreen.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "support/TestBoard.h"
#include "support/TestServer.h"
#include "ui/boardview/GameView.h"

#include <gmock/gmock.h>

namespace game {
namespace {

// Reads everything the collector has received so far, not just what is new since the last call.
// Tests that care about one step therefore compare with a count taken earlier.
std::vector<rt::Value> collected(test::Ground& game, const std::string& event) {
    std::vector<rt::Value> found;
    const std::string lines = game.server().command("analytics");  // each is "PLAYER EVENT {VALUES}"
    for (const std::string_view line : rt::StringUtil::split(lines, '\n')) {
        // Drops the player's name. On a line without a blank, find gives npos and adding 1 wraps
        // to 0, so the whole line is kept and simply fails the comparison below.
        const std::string_view report = line.substr(std::min(line.find(' ') + 1, line.size()));
        // The blank after the name keeps an event from matching a longer one that begins alike.
        if (report.starts_with(event + " ")) found.push_back(rt::parseJson(report.substr(event.size())));
    }
    return found;
}

TEST(Analytics, a_level_reaches_the_collector_in_batches) {
    test::Player player;
    player.toHub(2);
    player.enterFromTheHub();
    player.winAndGoHome();
    player.wait(2);

    const auto starts = collected(player, "ROUND_START"), ends = collected(player, "ROUND_END");
    // Stops the test here if nothing came, because the lines below index into both lists.
    ASSERT_FALSE(starts.empty());
    ASSERT_EQ(ends.size(), starts.size());
    EXPECT_EQ(starts[0]["room_id"], "2");
    EXPECT_EQ(starts[0]["round_id"], 1);
    EXPECT_EQ(ends[0]["round_id"], 1);
    EXPECT_EQ(ends[0]["room_ver"], starts[0]["room_ver"]);
    // The round that was won still carries level 2, while LEVEL_UP below already names 3. The
    // round's level is text and the other one a number.
    EXPECT_EQ(ends.back()["room_id"], "2") << "the map has moved on by then";
    EXPECT_EQ(ends.back()["result_type"], "win");
    EXPECT_EQ(ends.back()["g1"], 1);
    ASSERT_FALSE(collected(player, "LEVEL_UP").empty());
    EXPECT_EQ(collected(player, "LEVEL_UP").back()["room_id"], 3);
    const std::size_t events = rt::StringUtil::split(player.server().command("analytics"), '\n').size();
    // Fewer requests than half the events means that a request carries more than two events on
    // average.
    EXPECT_LT(player.server().requests("analytics/process_queue.php").size(), events / 2);
}

// The single move is used up, more are bought, and those are played to the last before giving up.
// The level thus runs out of moves twice but ends only once.
TEST(Analytics, a_loss_is_reported_once_with_every_move_also_those_that_were_bought) {
    test::Player player;
    player.enterWithOneMove(20);
    player.swipeOnce();
    player.press("OOMRevampPopup/playButton");
    player.waitForTheBoard();
    while (player.board().matchManager().moveLeft() > 0) player.swipeOnce();
    player.giveUp();
    player.wait(5);

    const auto ends = collected(player, "ROUND_END");
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0]["result_type"], "lose");
    // One entry for the first move and one for each of the five bought: 1 + 5 = 6.
    EXPECT_EQ(ends[0]["progress_curve"].size(), 6u);
    // One entry for each time the moves ran out: before the purchase and after it.
    EXPECT_EQ(ends[0]["progress_at_oom"].size(), 2u);
}

TEST(Analytics, a_level_that_is_left_tells_what_each_move_has_done) {
    test::Player player;
    // The prepared board then replaces level 20 in the dictionary. This has to happen before the
    // level is entered below, or the ordinary level would be played.
    player.toHub(20);
    *BootstrapConfig::getLevelDictionary().find(20) = readLevel(test::board("yoyy/####/bybb/####/rgrr")
                                                                    .randomRefill("po")
                                                                    .refill("popop")
                                                                    .goal("match_object", 6, "red")
                                                                    .moves(1)
                                                                    .set("numericId", "20")
                                                                    .level());
    player.enterFromTheHub();
    // Rows count from the bottom, so this is "bybb": the swap makes it "ybbb" and clears three
    // blue pieces, none of which counts for the red goal.
    player.swipe(Move{{0, 2}, test::Right});
    player.press("OOMRevampPopup/playButton");
    player.waitForTheBoard();
    // This pause is the time spent thinking before the second move, which is checked below to be
    // above 2000 milliseconds.
    player.wait(2);
    // The bottom row "rgrr" becomes "grrr" and clears three of the six red pieces wanted.
    player.swipe(Move{{0, 0}, test::Right});
    player.waitForTheBoard();
    player.press(rt::Key::Back);
    player.press("setting_home_button");
    player.press("Quit_button");
    player.wait(5);

    EXPECT_EQ(player.hearts(), 4);
    EXPECT_EQ(Singleton::user().levelsPlayedInSession, 1);
    const auto ends = collected(player, "ROUND_END");
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0]["result_type"], "quit");
    // After the first move 0 of 6 red pieces are collected, after the second 3 of 6, which is 50
    // per cent.
    EXPECT_EQ(ends[0]["progress_curve"], rt::parseJson("[0, 50]"));
    EXPECT_EQ(ends[0]["items_cleared_per_move"], rt::parseJson("[3, 3]"));
    // Moves ran out once, after move 1, when no goal had advanced yet. The move bought afterwards
    // was played too, but the player quit instead of being asked again.
    EXPECT_EQ(ends[0]["progress_at_oom"],
              rt::parseJson(R"([{"g1": 0, "g2": 0, "g3": 0, "g4": 0, "trigger_move": 1}])"));
    EXPECT_GT(ends[0]["time_thinking_list"][1].toInt(), 2000);
    EXPECT_NEAR(ends[0]["avg_fps"].toDouble(), 60, 1);
}

// The stars are spent between two rounds, after level 3 has been won, so the report has to name
// level 4 although that level has not been entered.
TEST(Analytics, what_is_spent_at_home_belongs_to_the_level_that_comes_next) {
    test::Player player;
    player.toHub(2);
    player.winLevelsUpTo(3);
    player.press("claimButton");
    player.press("DioramaStickerRewardPopup/claimButton");
    player.wait(3);
    Singleton::trackingManager().flush();
    player.wait(2);
    const auto spent = collected(player, "GAME_POWERUP");
    ASSERT_EQ(spent.size(), 1u);
    EXPECT_EQ(spent[0]["item_id"], "stars");
    EXPECT_EQ(spent[0]["room_id"], 4);
}

// Past the last level of the map there is no ordinary level number to expect, so the tool's report
// is compared with the start of the round in which it was used.
TEST(Analytics, a_tool_that_is_used_beyond_the_map_is_reported_in_its_round) {
    test::Player player({.ground = test::onDay(4), .documents = test::WITHOUT_THE_RACE});
    player.toHub(91);
    test::finishTheMap();
    // Grants the one tool that boostSlot0 picks up and the tap on the board spends.
    Singleton::user().adjustBooster(User::BOOSTER, "single_block_breaker", 1);
    player.wait(3);
    player.restart();
    player.toHub(Singleton::user().maxLevel());
    test::closeWhatComes(player);
    for (const char* button :
         {"nextLevelButton", "EocIntroPopup/playBtn", "EocPlayLevelPopup/button_next", "boostSlot0"})
        player.press(button);
    // The view is looked up only now, since the buttons above are what opens the level. The cell's
    // centre is local to the view and has to be converted for the tap.
    const GameView& view = *GameMainScreen::instance()->boardView();
    player.tap(view.localToGlobal(view.centreOf({4, 4})));
    player.wait(5);
    Singleton::trackingManager().flush();
    player.wait(2);
    ASSERT_EQ(collected(player, "GAME_POWERUP").size(), 1u);
    EXPECT_EQ(collected(player, "GAME_POWERUP")[0]["room_id"],
              collected(player, "ROUND_START")[0]["room_id"]);
}

// The number 7 marks the event, so that it can be recognised after the restart. It has to outlive
// the restart while the server is down, and then be counted once even though the answer to a batch
// goes missing.
TEST(Analytics, what_is_reported_while_the_server_is_away_arrives_once_after_a_restart) {
    test::Game game;
    game.server().down();
    game.toHub();
    Singleton::trackingManager().lowMemory(7);
    Singleton::trackingManager().flush();
    game.wait(60);
    EXPECT_TRUE(collected(game, "LOW_MEMORY").empty());

    game.restart();
    game.server().up();
    game.server().trouble("analytics/process_queue.php", test::AnswerLost{});
    game.toHub();
    game.wait(120);
    // A further event gives the queue something new to send, so a repeat of the old one would have
    // its chance to show up in the count.
    Singleton::trackingManager().taskEnd({});
    game.wait(10);
    ASSERT_EQ(collected(game, "LOW_MEMORY").size(), 1u);
    EXPECT_EQ(collected(game, "LOW_MEMORY")[0]["event_count"], 7);
}

// With the server up, the event is there as soon as the window closes, and the next start must not
// add it again. With the server away, the count stays the same on closing and rises by one after
// the next start.
TEST(Analytics, closing_the_window_tells_of_the_sessions_end_at_once_or_at_the_next_start) {
    for (const bool away : {false, true}) {
        test::Game game;
        game.toHub();
        game.wait(5);
        const std::size_t before = collected(game, "END_SESSION").size();
        // The server goes away only after the earlier events were counted, so the closing is the
        // part that it misses.
        if (away) game.server().down();
        game.close();
        EXPECT_EQ(collected(game, "END_SESSION").size(), before + (away ? 0 : 1));
        game.server().up();
        game.restart(120);
        game.toHub();
        game.wait(10);
        EXPECT_EQ(collected(game, "END_SESSION").size(), before + 1);
    }
}

TEST(Analytics, a_session_that_ends_before_the_server_has_said_a_word_is_told_of_at_the_next_start) {
    test::Game game;
    game.toHub();
    game.wait(5);
    const std::size_t before = collected(game, "END_SESSION").size();
    // From here on no request is answered, which covers both the end of the first session and the
    // whole of the second.
    game.server().misbehave([] { return test::Silent{}; });
    game.restart(120);
    game.toTitle();
    game.close();
    game.server().misbehave({});
    game.restart(120);
    game.toHub();
    game.wait(10);
    // Two sessions ended unheard: the first by the restart, the second by closing the window at
    // the title.
    EXPECT_EQ(collected(game, "END_SESSION").size(), before + 2);
}

TEST(Analytics, the_end_of_a_session_is_kept_however_many_events_wait_already) {
    test::Game game;
    game.toHub();
    game.wait(5);
    game.server().down();
    // Fills the queue with 200 events that cannot be sent, so that the session's end has to find
    // its place behind them.
    for (int memory = 0; memory < 200; ++memory) Singleton::trackingManager().lowMemory(memory);
    Singleton::trackingManager().flush();
    game.wait(60);
    game.restart(120);
    game.server().up();
    game.toHub();
    // Asks the server afresh on each call, so it can be polled until the event arrives or 60
    // seconds have passed.
    const auto hasArrived = [&] {
        return std::ranges::any_of(collected(game, "session"),
                                   [](const rt::Value& session) { return session["sessionType"] == "end"; });
    };
    EXPECT_TRUE(game.waitUntil(hasArrived, 60));
}

TEST(Analytics, a_record_that_the_collector_refuses_for_good_holds_back_no_other) {
    test::Game game;
    game.server().down();
    game.toHub();
    // Each event is flushed and given time by itself, so that the three are not gathered in one
    // record and the second can be refused alone.
    for (const int memory : {1, 2, 3}) {
        Singleton::trackingManager().lowMemory(memory);
        Singleton::trackingManager().flush();
        game.wait(40);
    }
    game.server().up();
    game.server().misbehave([&]() -> std::optional<test::Trouble> {
        // The newest request in the server's list is the one being answered.
        const std::string sent = game.server().requests().back().request.body;
        // The body is percent-encoded: this is "event_count":2 with its quotes and colon escaped.
        // It would match 20 as well, so the numbers above have to stay single digits.
        const bool isUnwelcome = sent.find("%22event_count%22%3A2") != sent.npos;
        return isUnwelcome ? std::optional<test::Trouble>(test::Status{400}) : std::nullopt;
    });
    game.restart(120);
    game.toHub();
    // Each new event sets off another sending, which gives the queue several chances to get past
    // the refused record.
    for (int report = 0; report < 3; ++report) {
        Singleton::trackingManager().taskEnd({});
        game.wait(10);
    }
    // Events 1 and 3 arrive, and 2 is the one left out.
    EXPECT_EQ(collected(game, "LOW_MEMORY").size(), 2u);
}

TEST(Analytics, the_service_may_refuse_single_events_and_its_trouble_blocks_none) {
    // The number is how many LOW_MEMORY events should arrive. Only a readable answer that lists
    // the event holds it back; an answer that is no JSON and a status of 503 both leave it
    // allowed.
    const std::pair<test::Trouble, std::size_t> cases[] = {
        {test::Garbled{R"({"data": {"denied_hooks": "A,LOW_MEMORY"}})"}, 0},
        {test::Garbled{"<html>"}, 1},
        {test::Status{503}, 1}};
    for (const auto& [trouble, arrived] : cases) {
        test::Game game;
        // Set before the game starts towards the title, so that the service's first answer is
        // already the troubled one.
        game.server().trouble("analytics/get_server.php", trouble);
        game.toTitle();
        Singleton::trackingManager().lowMemory(1);
        Singleton::trackingManager().taskEnd({});
        game.wait(2);
        EXPECT_EQ(collected(game, "LOW_MEMORY").size(), arrived);
        // TASK_END is not in the denied list, so it arrives in all three cases and shows that
        // sending itself works.
        EXPECT_EQ(collected(game, "TASK_END").size(), 1u);
    }
}

}  // namespace
}  // namespace game
