/*
 * Plays events in a running game and checks when they start and end, how won and lost levels
 * change their progress, and that prizes are not paid twice. The schedule tests mostly hand their
 * entries to the game through `configured` before it starts, while the `RunningEvent` tests start
 * events by `runEvent` in a game that already stands at level 30. Progress is stored under the
 * event's id: `changeProgress` puts it into a chosen state, and the event reports the new state
 * through `progress()`. After time has been moved with `step`, a call of `init` or a short wait
 * lets the manager notice what has begun or ended.
 */
#include "SampleEvents.h"

#include "features/events/EventClock.h"
#include "features/events/EventRewardManager.h"
#include "features/events/RoundFlowManager.h"
#include "features/events/endless/LevelDynamicTuning.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/quests/Quest.h"
#include "runtime/text/TextField.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/RewardNotifications.h"
#include "services/gs/GS.h"
#include "support/Player.h"

#include <gtest/gtest.h>

using namespace game;
using namespace test;
using rt::parseJson;

namespace {

constexpr const char* STREAK = R"({"defaultConfigId": "streak"})";

EventManager& events() {
    return Singleton::eventManager();
}

// The ids in the order in which the manager returns them, each followed by a space, so an empty
// string means that nothing runs.
std::string activeIds() {
    std::string all;
    for (const EventDef& event : events().getActiveEvents()) all.append(event.id).append(" ");
    return all;
}

// By default, an event is a streak that began an hour ago and ends in an hour. An entry gives other times in
// hours from now.
GameOptions configured(std::string_view entriesJson) {
    GameOptions options;
    rt::Value entries;
    const rt::Value written = parseJson(entriesJson);
    for (const auto& [id, own] : written.members()) {
        rt::Value entry = own;
        // With 0.5 as its `startTime`, an entry begins 30 minutes from now, and with -0.5 as its
        // `endTime` it ended 30 minutes ago. The remaining fields are passed on as written.
        entry.set("startTime", double(options.ground.now) + own["startTime"].toDouble(-1) * HOUR)
            .set("endTime", double(options.ground.now) + own["endTime"].toDouble(1) * HOUR)
            .set("defaultConfigId", own["defaultConfigId"].toString("streak"));
        entries.set(id, entry);
    }
    options.documents["EventsConfig"] = rt::Value::object({{"events", entries}});
    return options;
}

TEST(EventSchedule, only_what_suits_the_time_the_player_and_this_version_runs) {
    // Most entries differ from "plain" in one respect that keeps them from running. The
    // `cooldownTime` of 1 is a moment long past, so "cooling" is in its cooldown until it ends.
    // "half" names a part that does not exist, and "itself" would be its own part.
    Player game(configured(R"({
        "plain": {}, "important": {"priority": 90}, "lasting": {"priority": 1, "minLevel": 30, "maxLevel": 30},
        "off": {"enabled": false}, "early": {"startTime": 0.5}, "over": {"endTime": -0.5}, "cooling": {"cooldownTime": 1},
        "too_high": {"minLevel": 31}, "too_low": {"maxLevel": 29}, "no_art": {"assetsToCheck": ["coin", "not_there"]},
        "part": {"forComposite": true}, "half": {"composite": {"eventsIds": ["part", "gone"]}},
        "itself": {"composite": {"eventsIds": ["itself"]}}, "party": {"defaultConfigId": "lantern"},
        "unheard_of": {"type": "XYZ"}, "misshapen": {"winstreak": 5}})"));
    game.toHub(30);
    // Higher priority comes first: 90, then the template's value, then 1. "lasting" also shows
    // that both level limits include the level itself, here 30.
    EXPECT_EQ(activeIds(), "important plain lasting ");
    EXPECT_TRUE(events().getEvent("over")->expired);
    // An event that is over can still be looked up, but one that has not begun cannot. An entry of
    // an unknown type does not even count as configured.
    EXPECT_FALSE(events().getEvent("early") || events().getConfiguredEvent("unheard_of"));
    // The malformed entry is reported once and does not stop the others from loading. Entries that
    // merely do not suit the moment cause no complaint.
    EXPECT_THAT(game.complaints(), testing::ElementsAre(testing::HasSubstr("misshapen")));

    // 45 minutes go by, which is past the start of "early" at 30 minutes. `init` then works out
    // again which events run.
    game.runtime().step(0.75 * 3600);
    events().init();
    EXPECT_TRUE(events().isActive("early"));
}

TEST(EventSchedule, a_template_completes_an_entry_down_into_its_modules) {
    Player game(
        configured(R"({"own": {"priority": 7, "winstreak": {"positions": [1]}, "popups": {"help": {}}}})"));
    game.toHub(30);
    const EventDef& event = *events().getEvent("own");
    EXPECT_EQ(event.priority, 7);
    EXPECT_EQ(event.minLevel, 24);
    // The entry's list of positions is taken, yet the three goals below come from the template
    // although the entry has a `winstreak` of its own. Merging therefore goes field by field
    // inside a module.
    EXPECT_EQ(event.winstreak->positions.size(), 1u);
    EXPECT_EQ(event.getGoals().size(), 3u);
    EXPECT_FALSE(event.getPopup("intro"));  // the entry's `popups` replace those of the template
}

TEST(EventSchedule, a_countdown_ends_its_event_once_and_it_stays_known) {
    // 0.05 hours are 180 seconds.
    Player game(configured(R"({"short": {"endTime": 0.05}})"));
    game.toHub(30);
    Recorder ear(NotificationType::EVENT_EXPIRED);
    auto& clock = game.stage().add<rt::TextField>();
    events().startTimer(clock, "short");
    const std::string first = clock.text();
    game.wait(2);
    EXPECT_NE(clock.text(), first);

    game.runtime().enterBackground();
    // With the 2 seconds already waited, this passes the end while the game is in the background.
    // The clock has to show zero right after the return, before another tick.
    game.runtime().step(180);
    game.runtime().enterForeground();
    EXPECT_EQ(clock.text(), "0h 0m 0s");
    // Watching an event that has already ended must not announce the end a second time.
    events().watch("short");
    game.wait(2);
    EXPECT_EQ(ear.heard.size(), 1u);
    EXPECT_EQ(activeIds(), "");
    EXPECT_TRUE(events().getEvent("short")->progress().completed);
}

TEST(EventSchedule, a_listed_contest_waits_for_its_group_and_is_remembered_without_the_server) {
    Player game;
    game.toHub(30);
    // Makes the server answer with the given list. The pause lets an answer arrive, and the
    // activation after the clearing makes the game turn to the server again.
    const auto serverLists = [&game](const char* list) {
        game.server().lie("pvp.getEvents", [list](rt::Value reply) {
            return reply.set({"r", "r"}, parseJson(list));
        });
        game.wait(3);

        Singleton::gs().setConfig(rt::Value::object());  // clears the client's list of events
        bus().send(NotificationType::ACTIVATE);
        game.wait(1);
    };
    // The server refuses to give a group, and without one the contest must not begin.
    game.server().lie("pvp.getGroup", [](rt::Value reply) {
        return reply.set({"r", "r"}, parseJson(R"({"error": 4})"));
    });
    serverLists(
        R"({"events": {"pie": {"defaultConfigId": "streak", "startTime": 1, "endTime": 4e12, "pvp": {}}}})");
    events().init();
    EXPECT_THAT(game.server().requests("pvp.getGroup"), testing::Not(testing::IsEmpty()));
    // The contest is known and its group has been asked for, but it stays inactive.
    EXPECT_TRUE(events().gsChecks() && events().getConfiguredEvent("pie") && !events().isActive("pie"));

    // A failed request says nothing about the contests, so the remembered list stays in force even
    // though the client's own was just cleared.
    serverLists(R"({"error": "busy"})");
    EXPECT_TRUE(events().getConfiguredEvent("pie"));
    // An empty list is a real answer, unlike the error above, and removes the contest.
    serverLists(R"({"events": {}})");
    EXPECT_FALSE(events().getConfiguredEvent("pie"));
}

// ---- levels ----

struct RunningEvent : testing::Test {
    // GoogleTest creates a new fixture for each test, so no test sees the progress or coins of
    // another.
    RunningEvent() {
        game.toHub(30);
        Singleton::user().setCurrentMapLevel(30);
    }

    Player game;
};

TEST_F(RunningEvent, counts_the_levels_that_its_rules_name) {
    // The newest level is 30. "last:2" reaches back to 30 - 2 = 28 and leaves out 27. With several
    // rules, one that fits is enough, and with none no level counts. The last row shows that
    // "whatever" still refuses a level number as high as 99'999.
    const struct {
        const char* rules;
        int level;
        const char* flow;
        bool counts;
    } cases[] = {{R"("new")", 30, "", true},          {R"("new")", 29, "", false},
                 {R"("last:2")", 28, "", true},       {R"("last:2")", 27, "", false},
                 {R"("eoc:5")", 30, "", false},       {R"("event:EOC")", 21, "party", true},
                 {R"("event:EOC")", 21, "", false},   {R"("new", "event:LTM")", 21, "party", false},
                 {R"("whatever")", 21, "", true},     {"", 30, "", false},
                 {R"("whatever")", 99'999, "", false}};
    // A flow is given as the id of an event, while the rule "event:EOC" names a type. "party" has
    // to run so that the one can be matched with the other.
    runEvent("party", R"({"type": "EOC"})");
    for (const auto& [rules, level, flow, counts] : cases) {
        Singleton::sessionFlags().minimapCurrentFlow = flow;
        const EventDef event = EventDef::from(
            parseJson(std::string(R"({"id": "it", "levelsValidation": [)").append(rules).append("]}")));
        EXPECT_EQ(event.isLevelValid(level, flow), counts) << rules << " " << level << " " << flow;
    }
}

TEST_F(RunningEvent, a_streak_climbs_once_a_level_and_falls_with_a_loss) {
    const EventDef& streak = runEvent("it", STREAK);
    EXPECT_TRUE(events().onLevelWin(30, ""));
    // The same level won again does not count, and neither does a loss at the older level 29, so
    // progress stays at 1.
    EXPECT_FALSE(events().onLevelWin(30, ""));
    EXPECT_FALSE(events().onLevelFail(29, ""));
    EXPECT_EQ(streak.progress().currentProgress, 1);
    EXPECT_EQ(EventWinStreakDef::lastLevelResult(streak), "win");

    changeProgress("it", R"({"previousProgress": 4, "currentProgress": 4})");
    EXPECT_TRUE(events().onLevelFail(30, ""));
    EXPECT_EQ(streak.progress().currentProgress, 0);
    // `count` keeps the height from which the streak fell, while `currentProgress` starts again at
    // 0.
    EXPECT_EQ(streak.progress().count, 4);
    EXPECT_EQ(EventWinStreakDef::lastLevelResult(streak), "lose");
    // A level is counted as won once, so the remembered level is set back for 30 to count again.
    changeProgress("it", R"({"lastWinstreakLevel": 29})");
    EXPECT_TRUE(events().onLevelWin(30, ""));
    EXPECT_EQ(EventWinStreakDef::lastLevelResult(streak), "win") << "before anybody has seen the loss";
}

TEST_F(RunningEvent, a_streak_has_no_news_after_its_last_goal) {
    const EventDef& streak = runEvent("it", STREAK);
    const int last = streak.winstreak->goals.back().amount;
    // One win short of the last goal, the next win reaches it and is news. Beyond it the win is
    // still accepted, but there is nothing left to show.
    for (const auto& [wins, news] : {std::pair{last - 1, "win"}, {last, ""}}) {
        UserEventProgressVO::edit("it", [wins = wins](UserEventProgressVO& progress) {
            progress.previousProgress = progress.currentProgress = wins;
            progress.lastWinstreakLevel = 29;
        });
        EXPECT_TRUE(events().onLevelWin(30, ""));
        EXPECT_EQ(EventWinStreakDef::lastLevelResult(streak), news) << wins;
    }
}

TEST_F(RunningEvent, a_streak_pays_each_win_once_also_the_one_that_its_end_overtakes) {
    const EventDef& streak = runEvent("it", R"({"defaultConfigId": "streak", "winstreak": {"goals": [
        {"id": "a", "amount": 1, "rewards": [{"name": "coins", "amount": 1}]},
        {"id": "b", "amount": 2, "rewards": [{"name": "coins", "amount": 10}]}]}})");
    const int before = Player::coins();
    events().onLevelWin(30, "");
    // The check runs twice after a single win. The first goal pays 1 coin, and the second run must
    // find it already paid.
    for (int arrivals = 0; arrivals < 2; ++arrivals)
        Singleton::eventRewardManager().checkForEventRewards(streak);
    EXPECT_EQ(Player::coins(), before + 1);

    // Without a new level, the second win would be taken for a repeat and not count.
    Singleton::user().advanceToNextLevel(30);
    events().onLevelWin(31, "");
    // The win has reached goal "b", but its 10 coins have not been paid when time runs out. The
    // check after the end still pays them, which makes 1 + 10 = 11.
    game.runtime().step(31 * 3600);
    events().init();
    Singleton::eventRewardManager().checkForEventRewards(streak);
    EXPECT_EQ(Player::coins(), before + 11);
}

TEST_F(RunningEvent, a_streak_draws_its_prizes_from_where_the_last_one_left_the_pool) {
    Singleton::bootstrapConfig().store("LootConfig", parseJson(R"({"lootPools": {"pool": [
        {"name": "coins", "amount": 1}, {"name": "coins", "amount": 2}, {"name": "coins", "amount": 3}]}})"));
    // Starts a streak with two goals that each draw one item from the pool, and returns the
    // amounts drawn. The three items share a name, so the amounts tell them apart.
    const auto prizesOfANew = [](const char* id) {
        std::vector<double> amounts;
        for (const EventGoalDef& goal :
             runEvent(id, R"({"type": "WSE", "expirable": true, "winstreak": {"rewardPool": "pool", "goals": [
                {"id": "a", "rewards": [{"type": "pool_item"}]}, {"id": "b", "rewards": [{"type": "pool_item"}]}]}})")
                 .getGoals())
            amounts.push_back(goal.rewards.at(0).amount);
        return amounts;
    };
    EXPECT_THAT(prizesOfANew("first"), testing::ElementsAre(1, 2));
    changeProgress("first", R"({"claimedGoals": ["a"], "eventShowed": true})");
    game.runtime().step(31 * 3600);
    events().init();
    events().init();
    // Two items were drawn, but only the goal "a" was claimed. The next streak therefore begins at
    // the second item and not at the third.
    EXPECT_THAT(prizesOfANew("second"), testing::ElementsAre(2, 3));
}

TEST_F(RunningEvent, tells_the_analytics_of_itself_and_of_its_parts) {
    const rt::Value cup = runCup().getTrackingData();
    EXPECT_EQ(cup["type"], "DRO");
    EXPECT_EQ(cup["legends"]["red"]["score"], 96);
    EXPECT_EQ(cup["first"]["rank"], 3);

    const EventDef& streak = runEvent("it", STREAK);
    changeProgress("it", R"({"currentProgress": 4, "claimedGoals": ["van"]})");
    EXPECT_EQ(streak.getTrackingData()["currentWinStreak"], 4);
    // One id in `claimedGoals` gives 1, independent of the four wins.
    EXPECT_EQ(streak.getTrackingData()["goalsObtained"], 1);
}

TEST_F(RunningEvent, a_pot_doubles_with_each_bet_and_is_emptied_by_a_loss) {
    const EventDef& boat = runEvent("it", R"({"type": "HRE", "levelsValidation": ["new"], "pointCollector": {
        "pointsMultiplier": 2, "streakCap": 6, "pointsMinCap": 1, "pointAssignmentMethod": "equal"}})");
    const EventPointCollectorDef& pot = *boat.pointCollector;
    // `count` serves as the bank here, with 10 points that no later loss may touch.
    changeProgress("it", R"({"count": 10})");
    events().onLevelWin(30, "");
    const int first = pot.totalPoints;
    pot.applyMultiplier();
    events().onLevelWin(30, "");
    // The second win doubles the pot instead of adding to it: with 5 points at first, it would
    // hold 10 and not 15. The total below is the bank plus the pot.
    EXPECT_EQ(pot.totalPoints, 2 * first);
    EXPECT_EQ(boat.progress().pointsCollected, 10 + 2 * first);

    pot.resetPointsAmount();  // as after a restart
    // Only the pot in memory was cleared, so the check rebuilds it from the stored progress.
    boat.checkForHardClose();
    EXPECT_EQ(pot.totalPoints, 2 * first);

    events().onLevelFail(30, "");
    EXPECT_EQ(pot.totalPoints, 0);
    // The loss takes the whole pot and leaves the 10 banked points.
    EXPECT_EQ(boat.progress().pointsCollected, 10);

    changeProgress("it", R"({"lastLevelWon": true, "pointsCollected": 42, "collectorTotalPoints": 64})");
    // The second start must not bank the same pot again, so the sum is 74 and not 138.
    for (int starts = 0; starts < 2; ++starts) boat.checkForHardClose();
    EXPECT_EQ(boat.progress().count, 10 + 64);  // a full pot is banked
    EXPECT_EQ(pot.totalPoints, 0);
}

TEST_F(RunningEvent, a_daily_challenge_keeps_its_own_record_and_begins_anew_each_day) {
    const EventDef& cup = runCup();
    // Level 21 lies far below the player's newest level. It counts here as part of the cup's own
    // flow.
    Singleton::sessionFlags().minimapCurrentFlow = cup.id;
    for (const int daysAway : {1, 2}) {  // after two days, the same kind of challenge may come again
        cup.getSecondaryQuest()->requirement()->setCount(10);
        EXPECT_TRUE(cup.onLevelWin(21, cup.id));
        // The challenge is recorded under an id of its own, and the cup's score stays at 0. Code
        // that looks for the score in the cup's record would miss it.
        EXPECT_EQ(UserEventProgressVO::of("fizz_2").collectionScore, 10);
        EXPECT_EQ(cup.progress().collectionScore, 0);

        game.runtime().step(daysAway * 24 * 3600);
        // A running game has to notice the change of day by itself, as nothing is restarted or
        // initialised here.
        game.wait(2);
        EXPECT_EQ(UserEventProgressVO::of("fizz_2").collectionScore, 0) << daysAway;
        EXPECT_EQ(cup.getSecondaryQuest()->requirement()->count(), 0) << daysAway;
    }
}

TEST_F(RunningEvent, a_win_that_brings_nothing_shows_no_gain) {
    const EventDef& legend = runEvent("it", R"({"levelsValidation": ["new"], "collection": {"questObject": {
        "quest_type": "Drink Collection", "target": "red", "quantity": 70, "forEvent": true}}})");
    // The quest holds what was gathered during a level, and the win turns it into score, so it
    // must be set before `onLevelWin`.
    Singleton::questManager().getEventQuest("it")->requirement()->setCount(9);
    for (const int gain : {9, 0}) {
        events().onLevelWin(30, "");
        const UserEventProgressVO made = legend.progress();
        // The second win gathers nothing, so the previous score has to catch up with the current
        // one. Otherwise the first gain of 9 would be shown again.
        EXPECT_EQ(made.collectionScore - made.previousCollectionScore, gain);
    }
}

TEST_F(RunningEvent, no_level_counts_between_the_end_of_a_round_and_the_start_of_the_next) {
    const EventDef& event = runEvent("it", R"({"levelsValidation": ["new"], "roundsModule": {"rounds": [
        {"duration": 60000}, {"duration": 60000}, {"duration": 60000}]}})");
    ASSERT_TRUE(event.roundsModule);
    // Nothing reads `flow` again, but holding it keeps the manager alive until the test ends.
    const auto flow = rt::make<RoundFlowManager>(event);
    game.wait(2);
    EXPECT_TRUE(event.isLevelValid(30, ""));

    // The module is told a time 70 seconds ahead, past the first round of 60 seconds, while the
    // game's own clock has not moved. Until that clock catches up in the wait below, the next
    // round has not started and no level counts.
    event.roundsModule->updateRound(EventClock::now() + 70'000);
    EXPECT_FALSE(event.isLevelValid(30, ""));
    game.wait(70);
    EXPECT_EQ(event.roundsModule->previousRound(), 1);
    EXPECT_TRUE(event.isLevelValid(30, ""));
}

TEST_F(RunningEvent, a_round_pays_the_rows_that_hold_the_rank_and_the_outcome) {
    const EventDef& event = runEvent("it", R"({"roundsModule": {"rounds": [{"roundRewards": [
        {"from": 0, "to": 1, "win": true, "rewards": [{"name": "coins", "amount": 100}]},
        {"win": true, "rewards": [{"name": "coins", "amount": 10}]},
        {"from": 1, "to": 3, "rewards": [{"name": "coins", "amount": 1}]}]}]}})");
    using enum RoundDef::Outcome;
    // `from` is included and `to` is not, and a row without a range fits any rank. Rank 0 with a
    // win matches two rows, 100 + 10 = 110, while rank 1 gets just the 10. The row without `win`
    // pays losers only: 1 coin at rank 2, but nothing at rank 0 or 3.
    for (const auto& [rank, outcome, coins] :
         {std::tuple{0, Won, 110}, {1, Won, 10}, {0, Lost, 0}, {2, Lost, 1}, {3, Lost, 0}}) {
        double paid = 0;
        for (const RewardDef& reward : event.roundsModule->getRoundRewards(0, rank, outcome))
            paid += reward.amount;
        EXPECT_EQ(paid, coins) << rank;
    }
}

TEST_F(RunningEvent, one_for_a_newer_game_is_not_introduced) {
    Singleton::gameConfig().VERSION = "2.59.9";
    // Versions are compared part by part as numbers. 2.9 is older than 2.59.9 because 9 is less
    // than 59, although a comparison of the texts would say the opposite. An equal version is
    // shown.
    for (const auto& [version, isShown] : {std::pair{"2.60", false}, {"2.9", true}, {"2.59.9", true}}) {
        const EventDef& event = runEvent(version, rt::toJson(parseJson(STREAK).set("minVersion", version)));
        EXPECT_EQ(Singleton::popupFlowManager().eventIntroPopup(event), isShown) << version;
    }
}

TEST_F(RunningEvent, registering_takes_its_tickets_once) {
    const EventDef& league = runEvent("it", R"({"preEvent": {"registration": {"amount": 3}}})");
    User& user = Singleton::user();
    // Too few tickets: the attempt fails and must not mark the player as registered, or the later
    // one could not succeed.
    EXPECT_FALSE(league.preEvent->registerToEvent(league));
    user.addEventCurrency(Rewarder::REWARD_WEEKEND_LEAGUE_KEY, 7);
    const int tickets = user.getEventCurrency(Rewarder::REWARD_WEEKEND_LEAGUE_KEY);
    EXPECT_TRUE(league.preEvent->registerToEvent(league));
    EXPECT_FALSE(league.preEvent->registerToEvent(league));
    EXPECT_EQ(user.getEventCurrency(Rewarder::REWARD_WEEKEND_LEAGUE_KEY), tickets - 3);
}

// ---- prizes ----

TEST_F(RunningEvent, every_reached_goal_is_paid_once_however_often_it_is_shown) {
    // The amounts are powers of ten, so a sum shows which goals were paid: 11 means "a" and "b"
    // but not "c", which has not been reached.
    const EventDef& trail = runEvent("it", R"({"type": "LTM", "minimap": {"goals": [
        {"id": "a", "rewards": [{"name": "coins", "amount": 1}]}, {"id": "b", "rewards": [{"name": "coins", "amount": 10}]},
        {"id": "c", "rewards": [{"name": "coins", "amount": 100}]}]}})");
    changeProgress("it", R"({"completedGoals": ["a", "b"]})");
    const int before = Player::coins();
    Recorder ear(NotificationType::REWARD_ANIMATION_FINISHED);
    Singleton::eventRewardManager().showReward(trail);
    // The coins are there before any time has passed, so payment does not depend on the animation
    // being watched to its end.
    EXPECT_EQ(Player::coins(), before + 11);
    Singleton::eventRewardManager().showReward(trail);
    EXPECT_THAT(Singleton::eventRewardManager().claimGoalRewards(trail, "a"), testing::IsEmpty());
    game.wait(13);
    EXPECT_EQ(Player::coins(), before + 11);
    EXPECT_EQ(ear.heard.size(), 2u);
}

TEST_F(RunningEvent, whose_definition_has_gone_still_pays_once_what_was_reached) {
    const EventDef& trail =
        runEvent("it", R"({"type": "LTM", "title": "event_river_title", "minimap": {"goals": [
        {"id": "a", "rewards": [{"name": "coins", "amount": 10}]}, {"id": "b"}]}})");
    const int before = Player::coins();
    // The win completes node "a", but nothing claims its prize before the restart.
    events().mapFlowOf(trail).countWin();
    for (const bool isTold : {true, false}) {
        game.wait(3);
        game.restart();
        game.toHub(30);
        // An event started by `runEvent` is not in the configuration, so it is unknown after the
        // restart while its progress is still stored. The coins must come from that progress
        // alone.
        ASSERT_FALSE(events().getConfiguredEvent("it"));
        // On the first return the player is told and paid. On the second there is no popup and no
        // further payment.
        EXPECT_EQ(game.waitToSee("FakeClaimPopup", 5), isTold);
        closeWhatComes(game);
        EXPECT_EQ(Player::coins(), before + 10);
    }
}

TEST_F(RunningEvent, a_teams_node_pays_its_coins_once_across_laps_and_restarts) {
    const EventDef& tug = runEvent("it", R"({"type": "TVT", "tvt": {}, "minimap": {"goals": [
        {"id": "a", "rewards": [{"name": "coins", "amount": 1}]}, {"id": "b", "rewards": [{"name": "coins", "amount": 10}]}]}})");
    const int before = Player::coins();
    // Puts the progress into the state of a game that closed after a won level, before the step
    // was counted. `checkForHardClose` then makes up for it and moves on from 1 to 2.
    const auto restartAfterWinningTheSecond = [&]() {
        changeProgress("it", R"({"currentProgress": 1, "lastLevelWon": true, "checkForHardClose": true})");
        tug.checkForHardClose();
        EXPECT_EQ(tug.progress().currentProgress, 2);
    };
    for (int lap = 0; lap < 2; ++lap) {
        // Each lap clears the claimed goals, so the nodes can be reached again. The total stays at
        // 11 nevertheless, which means that the memory of what was paid cannot rest on
        // `claimedGoals`.
        changeProgress("it", R"({"completedGoals": ["a"], "claimedGoals": []})");
        Singleton::eventRewardManager().claimGoalRewards(tug, "a");
        restartAfterWinningTheSecond();
        EXPECT_EQ(Player::coins(), before + 11) << lap;
    }
}

TEST_F(RunningEvent, an_ending_is_owed_until_its_prize_is_known_and_then_paid_once) {
    const int before = Player::coins();
    // This contest has no result yet, so the payment is still owed and the answer is false.
    EXPECT_FALSE(
        Singleton::eventRewardManager().payEnding(runEvent("open", R"({"type": "PVP", "pvp": {}})")));
    const EventDef& decided = runContest("decided", "pvp", R"({"type": "PVP"})");
    EXPECT_TRUE(Singleton::eventRewardManager().payEnding(decided));
    // True means that the matter is settled, not that coins were paid just now: the total grows by
    // 40 once.
    EXPECT_TRUE(Singleton::eventRewardManager().payEnding(decided));
    EXPECT_EQ(Player::coins(), before + 40);
}

// ---- at the end of the map ----

TEST(EndlessLevels, a_lost_level_comes_again_and_mastered_ones_give_way_to_harder) {
    Player game({.documents = {{"LevelDifficultyConfig", parseJson(R"({
        "easy": [{"levelId": 1}], "medium": [{"levelId": 2}, {"levelId": 3}, {"levelId": 150}], "hard": [{"levelId": 4}]})")}}});
    game.toHub(30);
    // The contests differ in the size of their group alone, which decides whether the player is
    // within the leading 30 percent.
    const auto tuned = [](const char* id, int groupSize) -> const EventDef& {
        return runContest(id, "leaderboard",
                          rt::toJson(parseJson(R"({"dynamicTuning": {
            "defaultDifficulty": "easy", "startDifficulty": "medium", "levelAmountToCheck": 2,
            "percents": [{"percent": 30, "difficulty1": "medium", "difficulty2": "hard"}]}})")
                                         .set({"leaderboard", "groupSize"}, groupSize)));
    };
    LevelDynamicTuning& tuning = LevelDynamicTuning::instance();
    // In a group of 5 the player is not far enough ahead and gets the default, "easy", whose one
    // level is 1.
    EXPECT_EQ(tuning.getLevelByDTE(tuned("trailing", 5)), 1);

    const EventDef& leading = tuned("leading", 50);
    const int first = tuning.getLevelByDTE(leading);
    // "medium" also lists 150, but the choice falls on 2 or 3. The rest depends on this value, so
    // the test stops here if it is another.
    ASSERT_THAT(first, testing::AnyOf(2, 3));
    tuning.onLevelStart(leading.id, first);
    // With two candidates, a new random choice each time would give the same level 8 times in a
    // row in 1 of 256 runs, so the repetition catches a level that is not held.
    for (int i = 0; i < 8; ++i) EXPECT_EQ(tuning.getLevelByDTE(leading), first);
    tuning.onLevelComplete(leading.id, first);
    EXPECT_EQ(tuning.getLevelByDTE(leading), 4);
    tuning.onLevelComplete(leading.id, 4);
    tuning.onLevelComplete(leading.id, first);
    // Once "hard" has been completed as well, the choice returns to the medium level not yet
    // played: 5 - 2 = 3 or 5 - 3 = 2.
    for (int i = 0; i < 8; ++i) EXPECT_EQ(tuning.getLevelByDTE(leading), 5 - first);
}

}  // namespace
