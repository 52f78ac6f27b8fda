// Covers TutorialCommandManager and TutorialDef.
#include "features/tutorial/TutorialManager.h"

#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "services/BuildConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "support/Services.h"
#include "support/Tutorials.h"

namespace test {
namespace {

using namespace game;
using namespace NotificationType;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

constexpr const char* AT_ONCE = R"({"origin": "tutorial", "name": "immediate"})";

class Tutorials : public testing::Test {
protected:
    Tutorials() {
        ear->on(Singleton::gameCommandDispatcher(), GameCommandEvent{"say"},
                [this](const GameCommand& command) { said.push_back(command.param["word"].toString()); });
        ear->on(bus(), TUTORIAL_COMPLETE, [this] { said.emplace_back("complete"); });
        ear->on(Singleton::trackingManager(), TrackingManager::RECORDED, [this](const Value& entry) {
            if (entry["event"].text().starts_with("GAME_TUTORIAL") || entry["event"] == "ABTEST_GROUP")
                tracked.push_back(entry);
        });
    }

    // Each entry gets its id, and by default the start trigger "go" and one step that waits.
    static void load(std::string_view json) {
        const Value written = parseJson(json);
        Value entries;
        for (auto [id, entry] : written.members()) {
            if (!entry.has("start_trigger"))
                entry.set("start_trigger", parseJson(R"({"origin": "notification", "name": "go"})"));
            if (!entry.has("steps")) entry.set("steps", parseJson(R"([{"next_trigger": {}}])"));
            entries.set(id, entry.set("id", id));
        }
        loadTutorials(rt::toJson(entries));
    }
    void run(std::string_view steps, std::string_view id = "A") {
        load(std::string("{\"")
                 .append(id)
                 .append(R"(": {"type": "level", "numericId": 7, "start_trigger": )")
                 .append(AT_ONCE)
                 .append(", \"steps\": ")
                 .append(steps)
                 .append("}}"));
        manager.startTutorialWithId(id);
        game.wait(0.1);
    }
    void notify(std::string_view name, std::string_view data = "null") {
        bus().sendText(name, parseJson(data));
        game.wait(0.1);
    }
    static void standAt(int level, int unlocked = 0) {
        Singleton::gs().edit({"maxLevel"}, std::max(level, unlocked));
        for (const char* key : {"currentLevel", "currentMapLevel"}) Singleton::gs().edit({key}, level);
    }
    std::string chosen() const { return manager.tutorial() ? manager.tutorial()->id : ""; }

    Services game;
    TutorialManager& manager = Singleton::tutorialManager();
    User& user = Singleton::user();
    rt::Ref<Probe> ear = rt::make<Probe>();
    std::vector<std::string> said;
    std::vector<Value> tracked;
};

TEST_F(Tutorials, the_first_that_fits_type_level_and_mark_is_chosen) {
    load(R"({"three": {"type": "level", "level": 3}, "again": {"type": "level", "level": 3, "forced": true},
             "popup": {"type": "pregame", "level": 4}, "home": {"type": "map", "level": 5},
             "album": {"type": "trigger", "level": 6}, "quest": {"type": "quest", "level": 9}})");
    const struct {
        const char* type;
        int level, unlocked, mark;
        const char* expected;
    } CASES[]{
        {"level", 3, 8, 2, "three"},   {"level", 3, 3, 3, "again"}, {"level", 4, 4, 0, ""},
        {"pregame", 4, 4, 3, "popup"}, {"pregame", 5, 5, 0, ""},    {"map", 4, 4, 0, ""},
        {"map", 1, 7, 4, "home"},      {"map", 7, 7, 5, ""},        {"trigger", 5, 5, 0, ""},
        {"trigger", 1, 6, 0, "album"}, {"quest", 1, 1, 0, "quest"},
    };
    for (const auto& [type, level, unlocked, mark, expected] : CASES) {
        manager.reset();
        standAt(level, unlocked);
        user.setTutorialLevelCompleted(mark);
        manager.checkAvailableTutorial(type);
        EXPECT_EQ(chosen(), expected) << type << " at " << level;
    }
    Singleton::buildConfig().TUTORIAL_REPEAT = true;
    standAt(3);
    user.setTutorialLevelCompleted(9);
    manager.checkAvailableTutorial();
    EXPECT_EQ(chosen(), "three");
}

TEST_F(Tutorials, the_quests_are_introduced_once_and_only_to_those_who_have_just_reached_them) {
    load(R"({"FTUE_QUEST": {"type": "map", "level": 5, "numericId": 6, "forced": true}})");
    standAt(7);
    manager.checkAvailableTutorial("map");
    EXPECT_FALSE(manager.started());
    standAt(6);
    for (const char* ending : {"tutorialSkip", "questFTUECompleted"}) {
        user.setQuestFTUEShown(false);
        manager.checkAvailableTutorial("map");
        ASSERT_TRUE(manager.started());
        notify(ending);
        manager.reset();
        manager.checkAvailableTutorial("map");
        EXPECT_FALSE(manager.started()) << ending;
    }
}

TEST_F(Tutorials, none_comes_at_home_before_the_older_dioramas_own) {
    game.backendSends(R"({"FeaturesConfig": {"dioramaProgression": {"enabled": false}}})");
    load(R"({"home": {"type": "map", "level": 1}})");
    manager.onMapReady(nullptr);
    EXPECT_FALSE(manager.started());
    user.setDioramaTutorialShown(true);
    manager.onMapReady(nullptr);
    EXPECT_TRUE(manager.started());
}

TEST_F(Tutorials, whoever_asks_goes_on_exactly_once_and_only_the_newest_choice_can_start) {
    load(R"({"old": {"type": "map", "level": 1, "start_trigger": {"origin": "board", "name": "early"}},
             "new": {"type": "level", "level": 1}})");
    int wentOn = 0;
    manager.checkAvailableTutorial("map", [&] { ++wentOn; });
    manager.checkAvailableTutorial("level");
    EXPECT_EQ(wentOn, 0);
    game.wait(0.1);
    notify("early");
    EXPECT_EQ(wentOn, 1);
    EXPECT_TRUE(manager.started() && !manager.active());

    notify("go");
    manager.checkAvailableTutorial("map", [&] { ++wentOn; });
    EXPECT_EQ(wentOn, 2);
    EXPECT_TRUE(manager.active() && chosen() == "new");
}

TEST_F(Tutorials, each_step_runs_once_and_in_order_whatever_its_commands_do) {
    const struct {
        const char* steps;
        std::vector<std::string> said;
    } CASES[]{
        {"[]", {"complete"}},
        {R"([{"commands": ["say -word a"]}, {"commands": ["say -word b"]}])", {"a", "complete"}},
        {R"([{"commands": ["say -word a"], "next_trigger": {}}, {"commands": ["say -word b"]}])", {"a"}},
        {R"([{"commands": ["say -word a"], "next_trigger": {"origin": "tutorial", "name": "immediate"}},
             {"commands": ["say -word b"], "next_trigger": {"origin": "tutorial", "name": "immediate"}},
             {"commands": ["say -word c"], "next_trigger": {"origin": "tutorial", "name": "immediate"}}])",
         {"a", "b", "c", "complete"}},
        {R"([{"commands": ["dispatchEvent -type board -name on", "say -word a"],
              "next_trigger": {"origin": "notification", "name": "on"}},
             {"commands": ["say -word b"], "next_trigger": {}}])",
         {"b", "a"}},
        {R"([{"commands": ["dispatchEvent -type other -name on"], "next_trigger": {"origin": "board", "name": "on"}}])",
         {}},
        {R"([{"commands": ["say -word a"], "next_trigger": {"origin": "command", "name": "say"}}])",
         {"a", "complete"}},
        {R"([{"commands": ["deactivateTutorial", "say -word a"]}])", {"complete", "a"}},
    };
    for (const auto& [steps, expected] : CASES) {
        said.clear();
        run(steps);
        EXPECT_EQ(said, expected) << steps;
    }
}

TEST_F(Tutorials, one_that_a_last_step_starts_is_not_ended_with_it_and_an_ending_sends_its_trigger) {
    load(R"({"first": {"steps": [{"commands":
                 ["dispatchEvent -type notification -name startTutorial -data {\"type\":\"event\",\"level\":4}"]}]},
             "other": {"type": "event", "level": 3},
             "second": {"type": "event", "level": 4, "complete_trigger": {"origin": "command", "name": "say"}}})");
    manager.startTutorialWithId("first");
    game.wait(0.1);
    notify("go");
    manager.complete("quest");
    EXPECT_EQ(chosen(), "second");
    EXPECT_THAT(said, IsEmpty());
    manager.complete("event");
    EXPECT_THAT(said, ElementsAre("", "complete"));
}

TEST_F(Tutorials, an_interruption_ends_it_without_completing_and_lets_the_board_go_on) {
    for (const char* interruption :
         {"replayGame", "failGame", "exitGame", "cancelPreGame", "removethisnotificationlater"}) {
        run(R"([{"commands": ["pauseGame"], "next_trigger": {}}])");
        EXPECT_TRUE(Singleton::gameController().board().paused);
        notify(interruption);
        EXPECT_FALSE(manager.started() || Singleton::gameController().board().paused) << interruption;
    }
    load(R"({"home": {"type": "map", "level": 1}, "level": {"type": "level", "level": 2}})");
    for (const auto& [id, interruption, ends] :
         {std::tuple("home", "requestStartGame", true), std::tuple("home", "startPregamePopup", true),
          std::tuple("level", "startPregamePopup", false), std::tuple("level", "outOfLife", true)}) {
        manager.startTutorialWithId(id);
        notify(interruption);
        EXPECT_NE(manager.started(), ends) << id << ", " << interruption;
    }
    EXPECT_THAT(said, IsEmpty());
}

TEST_F(Tutorials, one_that_cannot_be_read_or_could_never_start_is_reported_and_left_out) {
    load(R"({"deaf": {"type": "level", "level": 1, "start_trigger": {"origin": "radio", "name": "go"}},
             "torn": {"type": "level", "level": 1, "steps": 7}, "whole": {"type": "level", "level": 1}})");
    manager.checkAvailableTutorial();
    EXPECT_EQ(chosen(), "whole");
    EXPECT_TRUE(game.complainedOf("deaf") && game.complainedOf("torn"));
}

TEST_F(Tutorials, steps_skips_and_test_groups_are_reported_and_a_skipped_tour_marks_no_level) {
    Singleton::trackingManager().initListeners();
    standAt(5);
    notify("tutorialSkip");
    run(R"([{"next_trigger": {"origin": "notification", "name": "tap"}, "where": "store", "what": "open", "hm_ftue_num": 3},
            {"next_trigger": {}, "where": "store", "what": "buy"}])",
        "FTUE_STORE");
    notify("tap");
    notify("tutorialSkip");
    Singleton::bootstrapConfig().store("TutorialConfig", parseJson(R"({"ab": {"hands": "left"}})"));
    manager.init();
    manager.init();

    std::vector<std::string> reports;
    for (const Value& entry : tracked)
        reports.push_back(entry["step_num"].toString() + entry["step_id"].toString() +
                          entry["group_id"].toString());
    EXPECT_THAT(reports, ElementsAre("700open", "701buy", "left"));
    EXPECT_THAT(said, ElementsAre("complete"));
    EXPECT_EQ(user.tutorialLevelCompleted(), 0);
    EXPECT_TRUE(user.storeFTUEShown());
}

TEST_F(Tutorials, the_marks_follow_what_was_taught_and_lost) {
    load("{}");
    const struct {
        int level, mark, award;
        const char *name, *data;
        int newMark, newAward;
    } CASES[]{
        {6, 4, 0, "tutorialLevelComplete", R"({"level": 6})", 6, 0},
        {4, 6, 0, "tutorialLevelComplete", R"({"level": 4})", 6, 0},
        {9, 9, 0, "mapTutorialLevelComplete", R"({"level": 3})", 3, 0},
        {8, 8, 8, "failGame", "null", 7, 7},
        {8, 8, 8, "exitGame", "null", 7, 8},
        {8, 6, 6, "failGame", "null", 6, 6},
        {17, 17, 0, "failGame", "null", 17, 0},
    };
    for (const auto& [level, mark, award, name, data, newMark, newAward] : CASES) {
        RoundRecord{.level = level, .place = level, .isNewest = true}.save();
        user.setTutorialLevelCompleted(mark);
        user.setFtueAwardClaimed(award);
        notify(name, data);
        EXPECT_EQ(std::pair(user.tutorialLevelCompleted(), user.ftueAwardClaimed()),
                  std::pair(newMark, newAward))
            << name << level;
    }
    for (const int level : {11, 13, 12}) {
        standAt(level);
        notify("unlockLevel");
        EXPECT_EQ(Singleton::sessionFlags().tutorialCompleted, level == 12);
        standAt(1);
        EXPECT_EQ(user.ftueCompleted(), level == 12) << "it is saved";
    }
}

TEST_F(Tutorials, boosters_are_topped_up_and_never_taken) {
    load("{}");
    user.adjustBooster(User::BOOSTER, "row_breaker", 1);
    for (const auto& [amount, held] : {std::pair("3", 3), std::pair("3", 3), std::pair("1", 3)}) {
        notify("tutorialAddPGB", std::string(R"({"amount": )").append(amount).append("}"));
        notify("incrementBooster", std::string(R"({"type": "booster", "booster": "row_breaker", "amount": )")
                                       .append(amount)
                                       .append("}"));
        EXPECT_EQ(user.getBooster(User::PREGAME_BOOSTER, "plus_extra_moves"), held);
        EXPECT_EQ(user.getBooster(User::BOOSTER, "row_breaker"), held);
    }
}

TEST_F(Tutorials, a_levels_reward_comes_with_its_first_win_only_also_if_the_game_was_closed_meanwhile) {
    load(R"({"other": {"numericId": 5},
             "FTUE_LEVEL_2": {"numericId": 2, "rewards": [{"name": "coins", "amount": 1000}]},
             "FTUE_LEVEL_5": {"numericId": 5, "rewards": [{"name": "coins", "amount": 20}]},
             "FTUE_LEVEL_6": {"numericId": 6, "useFTWStarsAsAmountForRewards": true,
                              "rewards": [{"name": "coins", "amount": 500}]}})");
    const int before = user.getCurrencyBalance("coins");
    standAt(6);
    for (const char* win : {R"({"levelId": 5})", R"({"levelId": 5})", R"({"levelId": 2})"})
        notify("completeGame", win);
    EXPECT_EQ(user.getCurrencyBalance("coins"), before + 20);

    standAt(7);
    user.setLevelScore(6, 900);
    manager.onMapReady(nullptr);
    manager.onMapReady(nullptr);
    EXPECT_EQ(user.getCurrencyBalance("coins"), before + 23);
}

TEST_F(Tutorials, a_step_that_waits_for_a_popup_which_does_not_come_goes_on) {
    run(R"([{"commands": ["dispatchEvent -type notification -name connectToFacebook"],
             "next_trigger": {"origin": "notification", "name": "fbConnectPopupClose"}}])");
    EXPECT_THAT(said, ElementsAre("complete"));
}

}  // namespace
}  // namespace test
