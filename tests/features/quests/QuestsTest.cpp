// Covers QuestGenerations.
#include "QuestGround.h"
#include "board/session/GameController.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/heist/HeistManager.h"
#include "features/level/round/BoardLink.h"
#include "features/quests/panel/QuestLevels.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/StateRecovery.h"
#include "support/Kills.h"

#include <set>

namespace {

using namespace game;
using namespace NotificationType;
using rt::parseJson, rt::Value, test::bus, test::DAY, test::held, test::HOUR, test::quests;
using testing::ElementsAre;

struct TimedQuests : test::QuestGround {
    // Each row has an id, a difficulty and further members. By default, a quest counts stickers.
    void define(std::initializer_list<std::tuple<const char*, const char*, const char*>> rows,
                const char* document = "QuestsConfigV2") {
        Value definitions;
        for (const auto& [id, difficulty, members] : rows) {
            Value row =
                parseJson(R"({"quest_type": "Stickers", "target": "Stickers", "quantity": 2, "weight": 1,
                                      "loot_id": "quest_easy_01"})");
            const Value own = parseJson(std::string("{") + members + "}");
            for (const auto& [key, value] : own.members()) row.set(key, value);
            definitions.set(id, row.set("id", id).set("difficulty", difficulty));
        }
        laid.set({document, "definitions"}, definitions);
        lay("CollectionsConfig", R"({"lowLevelQuestCap": 0})");
    }

    static QuestLog& log() { return quests().questLog(); }
    static Quest& quest(std::size_t place) { return *quests().getActiveQuests().at(place); }
    static std::vector<std::string> ofTheSet(const std::string& (Quest::*what)() const) {
        std::vector<std::string> all;
        for (const auto& quest : quests().getActiveQuests()) all.push_back((*quest.*what)());
        return all;
    }
    static void completeAll() {
        for (const auto& quest : quests().getActiveQuests()) quest->forceComplete();
    }
    // A round on the board, without the level's screen.
    struct Round {
        rt::Ref<BoardLink> link = rt::make<BoardLink>();
        rt::Ref<test::Probe> clock = rt::make<test::Probe>();
    };
    Round begin(int level) {
        Round round;
        round.clock->everyFrame([](double seconds) { Singleton::gameController().advanceTime(seconds); });
        round.link->loadLevel(*BootstrapConfig::getLevelDictionary().find(level));
        round.link->start();
        game.wait(2);
        return round;
    }
    void win(int attempt = 1) {  // in the newest level
        while (--attempt > 0) begin(Singleton::user().unlockedLevelId());
        const Round round = begin(Singleton::user().unlockedLevelId());
        MatchManager& match = Singleton::gameController().matchManager();
        match.forceWin();
        match.setObjectiveViewCleared();
        game.wait(0.1);
        bus().send(END_GAME_ANIMATION_COMPLETE);
        game.wait(0.1);
        match.skipFanfare();
    }
    void expire() {
        pass(DAY + 1);
        quests().resetAllQuests();
    }
    double hoursLeft() { return double(*log().questsExpirationTime() - rt::now()) / 1000 / HOUR; }
};

// ---- progress ----

TEST_F(TimedQuests, begin_with_a_gift_advance_with_a_win_and_outlast_a_restart) {
    test::startTheFirstQuests();
    win();
    win(2);
    comeBackAfter(HOUR);
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("2/2", "1/4", "5/12"));
    EXPECT_TRUE(quests().hasUnclaimedQuest());
    EXPECT_NEAR(hoursLeft(), 23, 0.01);
}

TEST_F(TimedQuests, are_renewed_for_whoever_plays_on_without_going_home) {
    test::startTheFirstQuests();
    pass(DAY + 1);
    ASSERT_TRUE(log().isLogExpired());
    win();
    EXPECT_FALSE(log().isLogExpired());
    EXPECT_THAT(test::progressOfTheSet(), testing::Contains(testing::Not(testing::StartsWith("0/"))));
}

TEST_F(TimedQuests, a_win_reports_what_is_new_and_a_video_reports_no_win) {
    const auto reported = [](GenericQuestManager::AdWatched video = GenericQuestManager::AdWatched::No) {
        std::string all;
        for (const QuestTracker& t : quests().getUpdates(17, video))
            all += t.questType + ":" + t.objectType + ":" + std::to_string(t.count) + " ";
        return all.substr(all.find("Tries") == all.npos ? 0 : all.find("Tries"));
    };
    Singleton::user().setLevelScore(17, 400);
    begin(17);
    Singleton::user().setLevelScore(17, 900);
    EXPECT_EQ(reported(),
              "Tries:first:1 Star Collection:stars:3 3 Star Finish:stars:1 Score Type:score:500 ");

    Singleton::user().setFirstWinAttemptRevamp(17, 1);
    begin(17);
    EXPECT_EQ(reported(), "Tries:first:1 ");
    EXPECT_EQ(reported(GenericQuestManager::AdWatched::Yes), "Ad:ad:1 ");
    EXPECT_THAT(quests().getUpdates(9999), testing::IsEmpty());
}

TEST_F(TimedQuests, hear_of_the_features_and_of_the_purse) {
    define(
        {{"a", "Easy", R"("ftue": true, "quest_type": "Boxes", "target": "mysteryPack")"},
         {"b", "Medium", R"("ftue": true, "quest_type": "Narrative", "target": "cta")"},
         {"c", "Medium", R"("ftue": true, "quest_type": "Heist", "target": "vault", "quantity": 9)"},
         {"d", "Medium", R"("ftue": true, "quest_type": "Narrative", "target": "episode")"},
         {"e", "Hard",
          R"("ftue": true, "quest_type": "Currency", "target": "coins", "method": "spend", "quantity": 90)"},
         {"f", "Hard", R"("ftue": true)"},
         {"g", "Hard", R"("ftue": true, "quest_type": "Heist", "target": "plays")"}});
    test::startTheFirstQuests();
    bus().send(QUEST_RESTART, Value::object({{"id", "a"}}));
    ASSERT_TRUE(Singleton::heistManager().startHeist());
    Singleton::heistManager().setCurrentFloorLevel(4);
    quests().onSpecialFlowComplete(17);
    Singleton::heistManager().setCurrentFloorLevel(7);
    // This reports a part of the story, which must not count as a floor of the cellar.
    quests().onSpecialFlowComplete(17, 3);
    quests().updateSpecialQuests("Narrative", "episode");
    quests().updateSpecialQuests("Narrative", "cta");
    quests().updateSpecialQuests("Boxes", "mysteryPack");
    ASSERT_TRUE(Singleton::user().spendCurrency(30, "coins"));
    bus().send(STICKER_PLACED);
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("1/2", "1/2", "4/9", "1/2", "30/90", "1/2", "1/2"));
}

TEST_F(TimedQuests, in_order_wait_for_the_easier_ones_and_expired_ones_stand_still) {
    define({{"a", "Medium", R"("ftue": true, "quantity": 1)"}, {"b", "Hard", R"("ftue": true)"}});
    lay("CollectionsConfig", R"({"quests_ordered": true})");
    test::startTheFirstQuests();
    quests().addExternalQuest(
        rt::make<Quest>(QuestVO{.id = "side", .quest_type = "Stickers", .target = "Stickers", .quantity = 9}),
        GenericQuestManager::Restore::No);
    bus().send(STICKER_PLACED);
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("1/1", "0/2"));
    bus().send(STICKER_PLACED);
    pass(DAY + 1);
    bus().send(STICKER_PLACED);
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("1/1", "1/2"));
    EXPECT_EQ(quests().getExternalQuest("side")->simpleProgressText(), "3/9");
    const EventClock::AsOf theDayBefore(double(rt::now()) -
                                        DAY * 1000);  // as if the next sticker came in time
    bus().send(STICKER_PLACED);
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("1/1", "2/2"));
}

TEST_F(TimedQuests, a_loss_breaks_a_streak_for_good_but_not_one_that_is_complete) {
    define(
        {{"a", "Medium", R"("ftue": true, "quest_type": "Win Streak", "target": "winStreak")"},
         {"b", "Hard", R"("ftue": true, "quest_type": "Win Streak", "target": "winStreak", "quantity": 5)"}});
    test::startTheFirstQuests();
    win();
    win();
    bus().send(FAIL_GAME);
    comeBackAfter(0);
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("2/2", "0/5"));
}

// A player who completes few quests soon gets three easy ones each day. If all easy quests have been drawn
// lately, one of them is drawn again, but pays less. So the game needs enough easy quests.
TEST_F(TimedQuests, pay_the_same_each_day_however_many_are_done) {
    const std::map<std::string, int> prizes{{"Easy", 10}, {"Medium", 20}, {"Hard", 15}};
    Singleton::user().setUnlockedLevelId(60);  // no beginner's prizes
    for (const std::size_t doneEachDay : {0, 1, 2, 3}) {
        quests().questLog().wipeAllQuestProgress();
        test::startTheFirstQuests();
        for (int day = 2; day < 30; ++day) {
            for (std::size_t i = 0; i < doneEachDay; ++i) quests().getActiveQuests()[i]->forceComplete();
            expire();
            ASSERT_EQ(quests().getActiveQuests().size(), 3u);
            for (const auto& quest : quests().getActiveQuests())
                EXPECT_EQ(quest->rewards().at(0).amount, prizes.at(quest->difficulty()))
                    << quest->id() << " on day " << day << " with " << doneEachDay << " done";
        }
    }
}

TEST_F(TimedQuests, count_no_win_while_the_clock_is_set_back) {
    test::startTheFirstQuests();
    Singleton::serverTimeManager().pollServerTime();
    game.wait(2);
    bus().send(DEACTIVATE);
    pass(-HOUR);
    win();
    pass(2 * HOUR);
    win();
    EXPECT_THAT(test::progressOfTheSet(), ElementsAre("2/2", "1/4", "3/12"));
}

TEST_F(TimedQuests, are_reported_as_they_start_and_as_they_advance) {
    std::vector<std::string> told;
    test::Recorder ear;
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const Value& event) {
        if (event["event_id"] == "quest")
            told.push_back(event["task_id"].toString() + ":" + event["comp_rate"].toString("new"));
    });
    define({{"a", "Medium", R"("ftue": true)"}, {"b", "Hard", R"("ftue": true, "quest_type": "Boxes")"}});
    test::startTheFirstQuests();
    bus().send(STICKER_PLACED);
    EXPECT_THAT(told, ElementsAre("a:new", "b:new", "a:50"));
}

// ---- prizes ----

TEST(QuestPrizes, are_paid_once_whenever_the_game_is_killed) {
    const auto claimAll = [] {
        for (const auto& quest : quests().getActiveQuests()) quests().claimQuest(*quest);
    };
    test::Kills kills;
    {
        test::Services game;
        test::startTheFirstQuests();
        game.wait(3);
        kills.during(game, claimAll);
    }
    for (const test::TempFolder& leftBehind : kills.saves) {
        test::Services game({.storageFolder = leftBehind.path()});
        EXPECT_TRUE(!quests().hasUnclaimedQuest() || &leftBehind != &kills.saves.back());
        claimAll();
        EXPECT_EQ(held("coins"), 100);
    }
}

TEST_F(TimedQuests, that_are_done_pay_at_the_expiry_though_nobody_has_looked_at_them) {
    test::startTheFirstQuests();
    expire();
    EXPECT_EQ(held("coins"), 100);
    quest(2).forceComplete();
    expire();
    expire();
    EXPECT_THAT((std::array{held("coins"), held("uranium")}), ElementsAre(100, 15));
}

TEST_F(TimedQuests, that_are_done_are_paid_whatever_has_become_of_their_row) {
    define({{"deleted", "Easy", R"("ftue": true)"},
            {"off", "Medium", R"("ftue": true, "loot_id": "quest_med_01")"},
            {"raised", "Hard", R"("ftue": true, "loot_id": "quest_hard_01")"}});
    test::startTheFirstQuests();
    completeAll();
    Singleton::user().updateQuests();
    define({{"off", "Medium", R"("active": false)"}, {"raised", "Hard", R"("quantity": 9)"}});
    for (int visit = 0; visit < 2; ++visit) {
        comeBackAfter(HOUR);
        quests();
        bus().send(MAP_READY);
        EXPECT_THAT(ofTheSet(&Quest::id), ElementsAre("off", "raised"));
        EXPECT_EQ(held("coins"), 100);
    }
    for (const auto& quest : Quests(quests().getActiveQuests())) quests().claimQuest(*quest);
    EXPECT_THAT((std::array{held("coins"), held("uranium")}), ElementsAre(120, 15));
}

// The save was lost, and the player got a new set of quests before the server's copy arrived.
TEST_F(TimedQuests, that_are_done_are_paid_as_their_set_gives_way_to_that_of_another_copy) {
    test::startTheFirstQuests();
    completeAll();
    const Value running = log().toJSONObject();
    const Value done = Value(running).set("quests_expiration", rt::now() - 1);
    const Value later = Value(running).set("active_quests", Value::object());
    const auto stateWith = [](const Value& log) { return Value::object({{"quests", log}}); };
    for (const auto& [own, offered] : {std::pair{done, later}, {later, done}}) {
        const Value merged = StateRecovery::merge({stateWith(own), stateWith(offered), Value()});
        Singleton::user().set(User::QUESTS, merged["quests"]);
        const int gems = held("uranium");
        for (int times = 0; times < 2; ++times) bus().send(STATE_RECOVER_COMPLETED);
        EXPECT_EQ(held("uranium") - gems, 15);
    }
}

TEST_F(TimedQuests, pay_less_from_a_days_third_set_and_in_full_again_the_next_day) {
    const auto nextSet = [] {
        completeAll();
        log().fillActiveQuests();
        log().updateQuestPerDay();
        return quest(0).rewards().at(0).amount;
    };
    test::startTheFirstQuests();
    EXPECT_EQ(nextSet(), 10);
    EXPECT_EQ(nextSet(), 5);
    pass(HOUR);
    quests().resetAllQuests();  // ended early, as when a player declines more time
    EXPECT_EQ(quest(0).rewards().at(0).amount, 5);
    bus().send(DEACTIVATE);
    expire();
    EXPECT_EQ(quest(0).rewards().at(0).amount, 10);
    EXPECT_EQ(quest(0).lootTableId(), "quest_easy_02");
    EXPECT_EQ(quests().getQuestDef(quest(0).id())->loot_id, "quest_easy_01");
}

// ---- drawing ----

TEST_F(TimedQuests, a_month_of_the_shipped_ones_never_runs_dry) {
    test::startTheFirstQuests();
    for (int day = 0; day < 30; ++day) {
        completeAll();
        expire();
        comeBackAfter(0);
        ASSERT_THAT(ofTheSet(&Quest::difficulty), ElementsAre("Easy", "Medium", "Hard"));
        EXPECT_EQ(quest(2).rewards().at(0).name, "uranium") << day;
        std::set<std::string> errands;
        for (const auto& each : quests().getActiveQuests())
            errands.insert(each->definition().quest_type + each->definition().target);
        EXPECT_EQ(errands.size(), 3u) << day;
    }
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST_F(TimedQuests, grow_easier_for_whoever_leaves_them_undone_and_never_come_twice_in_a_set) {
    test::startTheFirstQuests();
    std::vector<std::string> hardest;
    for (int day = 0; day < 8; ++day) {
        expire();
        const auto ids = ofTheSet(&Quest::id);
        EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), 3u);
        hardest.push_back(quest(2).difficulty());
    }
    EXPECT_THAT(hardest, ElementsAre("Hard", "Hard", "Medium", "Medium", "Easy", "Easy", "Easy", "Easy"));
    for (const char* regained : {"Medium", "Hard"}) {
        completeAll();
        expire();
        EXPECT_EQ(quest(2).difficulty(), regained);
    }
}

TEST_F(TimedQuests, are_drawn_among_those_that_suit_the_player) {
    define({{"first", "Easy", R"("ftue": true)"},
            {"gems", "Easy", R"("loot_id": "quest_hard_01")"},
            {"light", "Easy", R"("weight": 0)"},
            {"more_gems", "Medium", R"("loot_id": "quest_hard_01", "weight": 99)"},
            {"video", "Medium", R"("quest_type": "Ad", "weight": 99)"},
            {"fair", "Medium", ""},
            {"later", "Hard", R"("min_level": 18)"},
            {"elsewhere", "Hard", R"("episode_num": 2, "min_level": 17)"},
            {"off", "Hard", R"("active": false)"},
            {"1", "Hard", R"("min_level": 99)"}});
    test::startTheFirstQuests();
    expire();
    EXPECT_THAT(ofTheSet(&Quest::id), ElementsAre("gems", "fair", "1"));
    expire();
    EXPECT_THAT(ofTheSet(&Quest::id), ElementsAre("light", "more_gems", "1"));
}

TEST_F(TimedQuests, ask_twice_for_the_same_only_when_nothing_else_is_free) {
    constexpr const char* ROCKETS = R"("quest_type": "Create", "target": "butterfly", "weight": 99)";
    define({{"first", "Easy", R"("ftue": true, "min_level": 99)"},
            {"12 rockets", "Easy", ROCKETS},
            {"30 rockets", "Medium", ROCKETS},
            {"cellar", "Medium", R"("quest_type": "Heist", "target": "plays")"},
            {"45 rockets", "Hard", ROCKETS}});
    for (const char* medium : {"cellar", "30 rockets"}) {
        log().wipeAllQuestProgress();
        log().fromJSONObject(Value::object());
        test::startTheFirstQuests();
        log().fillActiveQuests();
        EXPECT_THAT(ofTheSet(&Quest::id), ElementsAre("12 rockets", medium, "45 rockets"));
        ASSERT_TRUE(Singleton::heistManager().startHeist());  // the day's free run
    }
}

TEST_F(TimedQuests, a_set_has_one_progression_quest_and_a_completed_quest_its_follow_up) {
    define({{"a", "Easy", R"("ftue": true, "postreq_id": "12")"},
            {"b", "Medium", R"("ftue": true, "postreq_id": "13")"},
            {"c", "Hard", R"("ftue": true)"},
            {"12", "Easy", R"("min_level": 99)"},
            {"13", "Medium", R"("min_level": 99)"},
            {"m", "Medium", ""},
            {"m+", "Medium", R"("progression": true)"},
            {"h", "Hard", ""},
            {"h+", "Hard", R"("progression": true)"}});
    std::set<std::vector<std::string>> sets;
    for (int round = 0; round < 20; ++round) {
        log().wipeAllQuestProgress();
        log().fromJSONObject(Value::object());
        test::startTheFirstQuests();
        log().fillActiveQuests();
        sets.insert(ofTheSet(&Quest::id));
    }
    EXPECT_THAT(sets, ElementsAre(ElementsAre("12", "m", "h+"), ElementsAre("12", "m+", "h")));
}

TEST_F(TimedQuests, of_the_first_generation_go_by_completion_rates_and_drop_what_is_unclaimed) {
    lay("CollectionsConfig", R"({"questV2": false})");
    define({{"a", "Easy", R"("ftue": true, "comprate": "25%")"},
            {"b", "Medium", R"("ftue": true, "comprate": "-")"},
            {"c", "Hard", R"("ftue": true)"},
            {"e60", "Easy", ""},
            {"e10", "Easy", R"("comprate": "10%")"},
            {"m60", "Medium", R"("comprate": "60%")"},
            {"m25", "Medium", ""},
            {"m10", "Medium", R"("comprate": "10%")"}},
           "QuestsConfig");
    test::startTheFirstQuests();
    expire();
    EXPECT_THAT(ofTheSet(&Quest::id), ElementsAre("e10", "e60", "m60"));  // the hard slot uses an easy quest
    EXPECT_EQ(held("coins"), 90);
}

TEST_F(TimedQuests, the_first_generation_ships_every_type) {
    lay("CollectionsConfig", R"({"questV2": false})");
    std::set<std::string> types;
    for (const QuestVO& def : quests().getQuestsDef()) types.insert(def.quest_type);
    EXPECT_EQ(types.size(), 21u);
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST_F(TimedQuests, whoever_has_won_every_level_is_sent_to_one_of_the_quests_difficulty_again_and_again) {
    define({{"first", "Easy", R"("ftue": true)"},
            {"plain", "Medium", ""},
            {"again", "Medium", R"("eoc": true, "quest_type": "Complete Level Type", "target": "any")"}});
    Singleton::user().unlockAllLevels();
    Singleton::user().setLevelScore(Singleton::user().maxLevel(), 1000);
    ASSERT_TRUE(Singleton::user().isUserAtEOC());
    test::startTheFirstQuests();
    expire();
    expire();
    Quest& again = *quests().getActiveQuest("again");
    const int level = QuestLevels::choose(again).value();
    EXPECT_EQ(BootstrapConfig::getLevelDictionary().find(level)->difficulty, LevelDef::DIFF_HARD);
    again.requirement()->levelId = level;
    EXPECT_FALSE(again.update({level - 1, "dig", "Complete Level Type", 1}));
    EXPECT_TRUE(again.update({level, "dig", "Complete Level Type", 1}));
}

TEST_F(TimedQuests, a_broken_one_is_named_and_dropped) {
    define({{"sound", "Easy", ""},
            {"odd", "Easy", R"("quest_type": "Juggling")"},
            {"far", "Easy", R"("quest_type": "World", "episode_num": 999)"},
            {"poor", "Easy", R"("loot_id": "air")"}});
    EXPECT_THAT(quests().getQuestsDef(), testing::SizeIs(1));
    for (const char* word : {"Juggling", "world 999", "air"}) EXPECT_TRUE(game.complainedOf(word)) << word;
}

// ---- time ----

TEST_F(TimedQuests, come_and_go_while_the_player_is_away_without_counting_against_them) {
    quests();
    bus().send(DEACTIVATE);
    pass(23 * HOUR);
    test::startTheFirstQuests();
    EXPECT_EQ(hoursLeft(), 24);
    pass(HOUR);
    bus().send(DEACTIVATE);
    comeBackAfter(3 * DAY + 4 * HOUR);
    quests().resetAllQuests();
    EXPECT_NEAR(hoursLeft(), 19, 0.01);
    EXPECT_EQ(log().toJSONObject()["hardFails"], 1);
    expire();
    EXPECT_NEAR(hoursLeft(), 24, 0.01);
    bus().send(DEACTIVATE);
    comeBackAfter(DAY + 22 * HOUR);
    quests().resetAllQuests();
    EXPECT_NEAR(hoursLeft(), 2 + 24, 0.01) << "it would be gone before it is done";
}

TEST_F(TimedQuests, an_extension_never_shortens_and_a_set_lasts_at_least_an_hour) {
    test::startTheFirstQuests();
    log().extendExpiration();
    EXPECT_EQ(hoursLeft(), 24);
    pass(23 * HOUR);
    log().extendExpiration();
    EXPECT_EQ(hoursLeft(), 4);

    lay("CollectionsConfig", R"({"questTimer": 0})");
    comeBackAfter(DAY);
    quests().resetAllQuests();
    EXPECT_TRUE(hoursLeft() > 0 && hoursLeft() <= 1);
}

// ---- quests outside the daily set ----

TEST_F(TimedQuests, a_side_quest_resumes_its_save_until_that_is_reset) {
    const QuestVO def{.id = "side", .quest_type = "Stickers", .target = "Stickers", .quantity = 9};
    const auto add = [&](GenericQuestManager::Restore restore) {
        quests().addExternalQuest(rt::make<Quest>(def), restore);
        return quests().getExternalQuest("side")->requirement()->count();
    };
    add(GenericQuestManager::Restore::No);
    bus().send(STICKER_PLACED);
    EXPECT_EQ(add(GenericQuestManager::Restore::No), 1);
    comeBackAfter(0);
    EXPECT_EQ(add(GenericQuestManager::Restore::Yes), 1);
    quests().resetExternalQuestSave(def);
    EXPECT_EQ(add(GenericQuestManager::Restore::Yes), 0);
    quests().removeExternalQuest("side");
    EXPECT_EQ(add(GenericQuestManager::Restore::Yes), 0);
}

TEST_F(TimedQuests, an_events_quest_takes_its_score_and_its_boost_which_ends_at_home) {
    const QuestVO def{.id = "basket", .quest_type = "Score Type", .target = "score", .forEvent = true};
    quests().addEventQuest("basket", def);
    EXPECT_FALSE(quests().getEventQuest("basket")->isBoostActive());

    UserEventProgressVO::edit("basket", [&](UserEventProgressVO& progress) {
        progress.collectionScore = 12;
        progress.questBoostEndTime = double(rt::now() + 5000);
    });
    quests().addEventQuest("basket", def);
    const Quest& basket = *quests().getEventQuest("basket");
    EXPECT_EQ(basket.requirement()->count(), 12);
    bus().send(MAP_READY);
    game.wait(7);
    EXPECT_TRUE(basket.isBoostActive() && !basket.timer().active());
    bus().send(MAP_READY);
    EXPECT_FALSE(basket.isBoostActive());

    quests().removeEventQuest("basket");
    EXPECT_FALSE(quests().getEventQuest("basket") || quests().getQuestDef("basket"));
}

TEST_F(TimedQuests, a_step_of_a_feature_scores_in_the_event_that_asks_for_it) {
    for (const char* target : {"season", "episode"}) {
        Value event = parseJson(R"({"type": "DRO", "levelsValidation": ["map"], "collection": {"questObject":
                                    {"quest_type": "Narrative", "quantity": 9, "forEvent": true}}})");
        Singleton::eventManager().activate(
            EventDef::from(event.set("id", target).set({"collection", "questObject", "target"}, target)));
    }
    quests().updateSpecialQuests("Narrative", "season");
    EXPECT_EQ(UserEventProgressVO::of("season").collectionScore, 1);
    EXPECT_EQ(UserEventProgressVO::of("episode").collectionScore, 0);
    EXPECT_EQ(Singleton::user().eventQuests()["season"]["requirement"]["count"], 1);
}

// ---- which level Play opens ----

TEST_F(TimedQuests, lead_to_a_level_that_helps) {
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    levels.find(3)->spawn_table.push_back({.type = "yogurt_cup"});
    levels.find(19)->mode = "krzd";
    for (int id = 1; id < 17; ++id) Singleton::user().setFirstWinAttemptRevamp(id, id == 8 ? 2 : 1);
    const std::tuple<const char*, const char*, std::optional<int>> cases[] = {
        {"Drink Collection", "yogurt", 3},   {"Star Collection", "stars", 17},
        {"Complete Level Type", "krzd", 17}, {"Tries", "first", 17},
        {"Drink Collection", "snail", {}},   {"Heist", "plays", {}}};
    for (const auto& [type, target, level] : cases) {
        const auto quest = rt::make<Quest>(QuestVO{.quest_type = type, .target = target, .quantity = 5});
        EXPECT_EQ(QuestLevels::choose(*quest), level) << type << ' ' << target;
        quest->forceComplete();
        EXPECT_EQ(QuestLevels::choose(*quest), std::nullopt);
    }
}

}  // namespace
