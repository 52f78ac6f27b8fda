// The server's quests and achievements. Each test starts its own client, with its own state.
#include "data/formats/Json.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/quests/Achievements.h"
#include "services/gs/quests/QuestManager.h"
#include "services/gs/recurrence/Date.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using namespace gs::QuestState;
using rt::parseJson, rt::Value;

namespace {

// Puts a client in front of the test server and lets tests move time forward. A test starts the
// client with a protocol and a state, hands it a configuration, edits the state, and compares the
// client's answers with what the server keeps. ServerQuests adds quest definitions and rounds of
// checks, and Achievements adds a small tree of tasks. start has to come before the client's
// services are used, and calling it again shows what outlives a restart.
struct WithAClient : testing::Test, test::Ground {
    static GS& client() { return Singleton::gs(); }

    // Restarts the program, with this protocol and state from the server.
    void start(int protocol, const char* state = R"({"level": 3, "wins": 10})") {
        // Gives the old client time to send its edits, as copyOnServer does. The device identifier
        // is "a" at every start, so a restarted client is the same player. The saved state then
        // prevails over state0: a quest begun before a restart is still in progress after it.
        wait(3);
        restartRuntime();
        Value descriptor =
            parseJson(R"({"gameId": "test", "appVersion": "1", "osVersion": "13", "locale": "en",
            "deviceIdentifier": "a", "store": "android",
            "syncOps": {"_ua": {"class": "com.vantor.gs.achievements.UpdateAchievementsOp"}}})");
        client().init(descriptor.set("version", protocol).set("state0", parseJson(state)), [](bool) {});
        wait(0.1);
        client().debug(DebugFlags::LOGGING, 2);
        wait(3);
    }
    void configure(Value config) { client().setConfig(std::move(config)); }
    // Takes another game's id and state, such as orchard {"level": 20}. The key is that of the
    // first player the server lists, so a client must have logged in before, or front() has
    // nothing to return.
    void playElsewhere(const std::string& gameAndState) {
        const Value players = parseJson(server().command("players"));
        server().command(
            std::string("played ").append(players.members().front().key).append(" " + gameAndState));
    }
    Value copyOnServer() {
        wait(3);
        return server().player("a").post("srcv")["u"];
    }
};

// Keeps the definitions between steps, so that a test can change one path and send the rest again.
// play runs the checks after its edit, while redefine does not; a test can thus see what a new
// configuration does before the next check.
struct ServerQuests : WithAClient {
    static gs::QuestManager& quests() { return client().services().get<gs::QuestManager>(); }
    static int stateOf(const char* id) { return quests().getQuestState(id)["state"].toInt(-1); }

    void define(const Value& definitions) { configure(Value().set({"__gs", "quests"}, definitions)); }
    void begin(const char* definitions, int protocol = 2) {
        start(protocol);
        defined = parseJson(definitions);
        define(defined);
        quests().runChecks();
    }
    // set changes defined itself, so changes add up from call to call: a new amount is still there
    // when a later call raises rewardsVersion.
    void redefine(Value::Keys path, Value value) { define(defined.set(path, std::move(value))); }
    void play(const char* key, Value value) {
        client().edit({key}, std::move(value));
        quests().runChecks();
    }

    Value defined;
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
};

// The quest opens at level 4. On activation, before takes the wins of that moment and goal becomes
// the number 3, while gone evaluates to nil and is not stored. Progress is measured against 4 but
// completion against goal: starting from 10 wins, 12 give 2 / 4 = 50%, and 13 complete the quest
// because 13 - 10 >= 3.
constexpr const char* THREE_WINS = R"({"three": {"unlock": {"eval": "level", "target": 4},
    "vars": {"before": {"value": "wins"}, "goal": {"value": "3", "forceReconfig": true}, "gone": {"value": "nil"}},
    "completion": {"wins": {"eval": "wins - before >= goal", "progress": "wins - before", "target": 4}},
    "rewards": {"prize": {"type": "coins", "amount": 50}}, "rewardsVersion": 1}})";

}  // namespace

TEST_F(ServerQuests, a_quest_is_unlocked_played_and_paid_once_across_a_restart) {
    begin(THREE_WINS);
    int changes = 0;
    // Registered after begin, so its checks are not counted. Two changes follow before the
    // restart: level 4 makes the quest available, and activation puts it in progress. Reaching 12
    // wins alters the progress but not the state.
    probe->on(quests(), gs::QuestEvent::QUEST_STATE_CHANGED, [&](const gs::QuestEvent&) { ++changes; });
    const auto label = [] { return quests().getProgress("three")["wins"]["label"]; };
    EXPECT_FALSE(quests().activateQuest("three"));
    EXPECT_EQ(label(), "0% done.");
    play("level", 4);
    EXPECT_TRUE(quests().activateQuest("three"));
    EXPECT_EQ(quests().getQuestState("three"),
              parseJson(R"({"state": 2, "vars": {"before": 10, "goal": 3}})"));
    play("wins", 12);
    EXPECT_EQ(label(), "50% done.");
    EXPECT_EQ(quests().getReward("three"), nullptr);
    EXPECT_EQ(changes, 2);

    begin(THREE_WINS);
    EXPECT_EQ(quests().getQuestStates(IN_PROGRESS).size(), 1);
    play("wins", 13);
    // Three of four would be 75%, but a condition that is met shows as 100%.
    EXPECT_EQ(label(), "100% done.");
    EXPECT_EQ(quests().getReward("three"),
              parseJson(R"({"prize": {"type": "coins", "amount": 50, "data": null}})"));
    // The payment moved the quest on to REWARDS_GRANTED, so nothing is due any more. isCompleted
    // still holds in that state.
    EXPECT_EQ(quests().getReward("three"), nullptr);
    EXPECT_TRUE(quests().isCompleted("three"));
    EXPECT_EQ(copyOnServer()["quests"]["three"]["state"], int(REWARDS_GRANTED));
}

TEST_F(ServerQuests, requirements_are_read_in_all_their_forms) {
    // The state has level 3 and 10 wins. A number is compared with the target, so 3 does not reach
    // 3.5, whereas a comparison such as level > 1 stands on its own whatever the target says.
    // contains needs the key in both places it names, and level is a number that holds no keys.
    // Where eval and contains are both given, both must hold. Unknown names, syntax errors and
    // empty requirements count as not met.
    const std::pair<const char*, bool> cases[] = {{R"({"eval": "level", "target": 3})", true},
                                                  {R"({"eval": "level", "target": 3.5})", false},
                                                  {R"({"eval": "level > 1", "target": 9})", true},
                                                  {R"({"eval": "0.5", "target": 0})", false},
                                                  {R"({"eval": "wins"})", true},
                                                  {R"({"eval": "unknown"})", false},
                                                  {R"({"eval": "installed"})", true},
                                                  {R"({"eval": "session.streak == 2 && ts > 0"})", true},
                                                  {R"({"contains": {"bag": "key"}})", true},
                                                  {R"({"contains": {"bag": "key", "level": "key"}})", false},
                                                  {R"({"contains": {}})", false},
                                                  {R"({"eval": "false", "contains": {"bag": "key"}})", false},
                                                  {R"({"eval": "(1"})", false},
                                                  {"{}", false},
                                                  {"null", false},
                                                  {R"({"eval": "true"})", true}};
    begin("{}");
    // The text of a requirement is also the id of its quest, so a failure names its own case.
    for (const auto& [requirement, holds] : cases) redefine({requirement, "unlock"}, parseJson(requirement));
    quests().SessionStore = parseJson(R"({"streak": 2})");
    // The key holds null because contains looks for its presence, not its value. The checks run by
    // play decide all the cases at once, so the session has to be set before.
    play("bag", parseJson(R"({"key": null})"));
    for (const auto& [requirement, holds] : cases) EXPECT_EQ(stateOf(requirement), int(holds)) << requirement;
}

TEST_F(ServerQuests, a_manual_quest_waits_for_the_player_and_falls_back) {
    // manualcomplete is accepted as text and as a boolean. byItself has an empty completion, so it
    // completes without the player in spite of the flag. never has no completion at all and stays
    // in progress.
    begin(R"({"byHand": {"unlock": {"eval": "1"}, "manualcomplete": "True",
                         "completion": {"rich": {"eval": "coins", "target": 8, "label": ""}}},
              "byItself": {"unlock": {"eval": "1"}, "manualcomplete": true, "completion": {}},
              "never": {"unlock": {"eval": "1"}}})");
    for (const char* id : {"byHand", "byItself", "never"}) quests().activateQuest(id);
    // 9 of 8 coins would be 112.5%, but progress stops at 100.
    play("coins", 9);
    EXPECT_EQ(stateOf("byHand"), ABLE_TO_COMPLETE);
    EXPECT_EQ(quests().getProgress("byHand")["rich"]["progress"], 100);
    EXPECT_EQ(stateOf("byItself"), COMPLETED);
    EXPECT_EQ(stateOf("never"), IN_PROGRESS);
    EXPECT_EQ(quests().getProgress("never"), Value::object());

    play("coins", 1);
    EXPECT_EQ(quests().getProgress("byHand")["rich"]["label"], "12.5");
    EXPECT_EQ(stateOf("byHand"), IN_PROGRESS);
    EXPECT_FALSE(quests().completeManualQuest("byHand"));
    // This edit goes past play, so no check has run. completeManualQuest has to evaluate the
    // condition itself to see the 8 coins.
    client().edit({"coins"}, 8);
    EXPECT_TRUE(quests().completeManualQuest("byHand"));
    EXPECT_TRUE(quests().forceComplete("byHand"));
    EXPECT_FALSE(quests().forceComplete("unheardOf"));
}

TEST_F(ServerQuests, expiry_and_reset_pass_on_to_sub_quests) {
    // week and day name each other as sub-quests, so passing a change down must not go round in
    // circles. expiresAt is fixed at activation, 5000 ms ahead, and the condition also reads the
    // state of the quest done, where 4 means completed.
    begin(R"({"week": {"unlock": {"eval": "1"}, "vars": {"expiresAt": {"value": "ts + 5000"}},
                       "expiration": {"eval": "ts > expiresAt && done.state == 4"}, "subquests": ["day", "done"]},
              "day": {"subquests": ["hour", "week"]}, "hour": {}, "done": {}})");
    EXPECT_EQ(quests().getTimeToExpiration("week"), -1);
    quests().activateQuest("week");
    quests().forceComplete("done");
    wait(4);
    quests().runChecks();
    EXPECT_NEAR(quests().getTimeToExpiration("week"), 1000, 50);
    EXPECT_EQ(quests().getQuestState("week")["vars"]["ts"], rt::now());
    EXPECT_EQ(stateOf("week"), IN_PROGRESS);
    wait(2);
    quests().runChecks();
    // Expiry passes from week to day and on to hour, while done keeps its completed state.
    EXPECT_EQ(quests().getQuestStates(EXPIRED).size(), 3);
    EXPECT_EQ(stateOf("done"), COMPLETED);

    quests().resetQuest("week");
    EXPECT_EQ(quests().getQuestStates(LOCKED).size(), 4);
    EXPECT_EQ(quests().getTimeToExpiration("week"), 5000);
    quests().forceComplete("done");
    // The first reset found week expired and locked done along with it. This time week is already
    // locked, and done stays completed.
    quests().resetQuest("week");
    EXPECT_EQ(stateOf("done"), COMPLETED);
}

TEST_F(ServerQuests, a_daily_quest_opens_at_ten_in_los_angeles_before_and_after_the_clocks_change) {
    constexpr const char* DAILY = R"({"tea": {"recurrence":
        {"start": "2027/03/13 10:00:00", "freq": "daily", "count": 9, "duration": "30:00"}},
        "instant": {"recurrence": {"start": "2027/03/13 10:00:00", "freq": "daily", "count": 9}}})";
    // Moves the clock to a moment given in UTC, so the calls have to go forward in time. The reset
    // clears the state the previous call left, and the checks then decide for this moment.
    const auto opensAt = [this](const char* utc) {
        const rt::Milliseconds moment = gs::recurrence::Date::parse(utc)->wallClock();
        runtime().time().advance(double(moment - rt::now()) / 1000);
        quests().resetQuest("tea");
        quests().runChecks();
        return stateOf("tea") == AVAILABLE;
    };
    begin(DAILY);
    // Ten o'clock in Los Angeles is 18:00 UTC on the 13th and 17:00 UTC from the 14th, when summer
    // time begins. With a duration of thirty minutes, 17:10 is too early on the first day and in
    // time on the second, when 18:10 is too late.
    EXPECT_FALSE(opensAt("2027/03/13 17:10:00"));
    EXPECT_TRUE(opensAt("2027/03/13 18:00:00"));
    EXPECT_EQ(stateOf("instant"), LOCKED);
    EXPECT_TRUE(opensAt("2027/03/14 17:10:00"));
    EXPECT_FALSE(opensAt("2027/03/14 18:10:00"));

    // The dates are cached. After a restart with a new rule, the old dates apply until they are removed.
    begin(
        R"({"tea": {"recurrence": {"start": "2027/03/13 11:00:00", "freq": "daily", "count": 9, "duration": "30:00"}}})");
    // The cached rule opens at 10:00, which is 17:00 UTC on this day. The new one opens at 11:00,
    // or 18:00 UTC, so once the entry is removed 17:20 is too early.
    EXPECT_TRUE(opensAt("2027/03/15 17:10:00"));
    quests().removeRecurrenceCacheEntry("tea");
    EXPECT_FALSE(opensAt("2027/03/15 17:20:00"));
    EXPECT_TRUE(opensAt("2027/03/15 18:10:00"));
}

TEST_F(ServerQuests, a_new_configuration_renews_variables_reopens_rewards_and_removes_quests) {
    begin(THREE_WINS);
    Value heard = Value::array();
    for (const auto& message : {gs::QuestEvent::REWARDS_CONFIG_CHANGE, gs::QuestEvent::QUEST_REMOVED})
        probe->on(quests(), message, [&](const gs::QuestEvent& event) { heard.add(event.result); });
    play("level", 4);
    quests().activateQuest("three");
    play("wins", 11);
    // goal has forceReconfig and is evaluated again at once. before lacks the flag and keeps 10;
    // if it were renewed to 11, 11 - 11 >= 1 would fail and the quest would not complete.
    redefine({"three", "vars", "goal", "value"}, "1");
    EXPECT_EQ(quests().getQuestState("three")["vars"], parseJson(R"({"before": 10, "goal": 1})"));
    quests().runChecks();
    EXPECT_TRUE(quests().getReward("three").has("prize"));

    // A new amount alone does not make a paid quest due again, but a new rewardsVersion does. The
    // payment then follows the present definition, with 60 coins.
    redefine({"three", "rewards", "prize", "amount"}, 60);
    EXPECT_EQ(quests().getReward("three"), nullptr);
    redefine({"three", "rewardsVersion"}, 2);
    EXPECT_EQ(quests().getReward("three")["prize"]["amount"], 60);

    const Value last = quests().getQuestState("three");
    configure(Value::object());
    EXPECT_EQ(heard,
              Value::array({Value::array({"three"}), Value::object({{"id", "three"}, {"quest", last}})}));
    EXPECT_FALSE(client().state().has("quests"));
}

TEST_F(ServerQuests, rewards_come_from_the_state_or_in_the_old_form_and_a_broken_one_stays_owed) {
    // kept takes its content from a path in the state. old names a source too, but nothing is
    // stored there, so its own fields count, and value 2 prevails over amount 1.
    begin(R"({"q": {"rewards": {"kept": {"type": "coins", "source": "saved.prizes[0]"}, "broken": null,
        "old": {"type": "lives", "amount": 1, "value": 2, "data": "gold", "source": "saved.none"}}}})");
    play("saved", parseJson(R"({"prizes": [{"type": "keys", "value": 7}]})"));
    quests().forceComplete("q");
    // One broken entry holds back the whole reward, and nothing is marked as paid.
    EXPECT_EQ(quests().getReward("q"), nullptr);
    redefine({"q", "rewards", "broken"}, Value());
    const Value rewards = quests().getReward("q");
    EXPECT_EQ(rewards, parseJson(R"({"kept": {"type": "keys", "amount": 7},
        "old": {"type": "lives", "amount": 2, "data": "gold"}})"));
    // The entry in the state was converted as well: what was value 7 is now amount 7.
    EXPECT_EQ(client().state()["saved"]["prizes"][0], rewards["kept"]);
}

TEST_F(ServerQuests, a_faulty_quest_does_not_stop_the_others) {
    begin(R"({"orphan": {"unlock": {"eval": "1"}, "subquests": ["lost"]},
              "badVariable": {"unlock": {"eval": "1"}, "vars": {"a": {"value": "("}}},
              "badGoal": {"unlock": {"eval": "1"}, "completion": {"a": {"eval": "("}, "b": {"eval": "0"}}},
              "good": {"unlock": {"eval": "1"}, "completion": {}}})");
    EXPECT_TRUE(complainedOf("Error. Subquest lost was not defined in the quest config."));
    // An undefined sub-quest leaves the quest without any record. An unreadable variable shows up
    // later, when activation is refused.
    EXPECT_EQ(quests().getQuestState("orphan"), nullptr);
    EXPECT_FALSE(quests().activateQuest("badVariable"));
    quests().activateQuest("badGoal");
    quests().activateQuest("good");
    quests().runChecks();
    EXPECT_EQ(stateOf("good"), COMPLETED);
    EXPECT_EQ(quests().getProgress("badGoal"), parseJson(R"({"b": {"progress": 0, "label": "0% done."}})"));
}

TEST_F(ServerQuests, a_cross_promotion_is_measured_in_the_other_game) {
    begin(
        R"({"visit": {"unlock": {"eval": "1"}, "xPromoGameId": "orchard", "completion": {"a": {"eval": "installed"}}},
              "climb": {"unlock": {"eval": "1"}, "xPromoGameId": "orchard", "vars": {"from": {"value": "level"}},
                        "completion": {"a": {"eval": "level - from", "target": 2}}}})");
    // The event makes the client fetch the other game's state again. Without the wait, the checks
    // would still see the old one.
    const auto comeHome = [this] {
        client().fireGameEvent("mapReady");
        wait(1);
        quests().runChecks();
    };
    // Activation is accepted at once, but the quest stays AVAILABLE until the other game's state
    // has arrived, because its variables and conditions are evaluated there.
    EXPECT_TRUE(quests().activateQuest("visit"));
    EXPECT_EQ(stateOf("visit"), AVAILABLE);
    comeHome();
    EXPECT_EQ(stateOf("visit"), IN_PROGRESS);
    EXPECT_EQ(quests().getProgress("visit")["a"]["progress"], 0);

    playElsewhere(R"(orchard {"level": 20})");
    quests().activateQuest("climb");
    comeHome();
    EXPECT_EQ(stateOf("visit"), COMPLETED);
    // climb noted from = 20 in orchard, so level 21 gives (21 - 20) / 2 = 50%.
    playElsewhere(R"(orchard {"level": 21})");
    comeHome();
    EXPECT_EQ(quests().getProgress("climb")["a"]["progress"], 50);

    redefine({"climb", "rewardsVersion"}, 1);
    EXPECT_EQ(stateOf("climb"), AVAILABLE);
    wait(1);
    EXPECT_EQ(quests().getProgress("climb")["a"]["progress"], 50) << "it still counts from level 20";

    // While the fetches fail the quest cannot go on. Activating it asks again, and by then both
    // failures are used up.
    server().trouble("quests.userState", test::Status{500}, 2);
    redefine({"climb", "rewardsVersion"}, 2);
    wait(1);
    EXPECT_EQ(stateOf("climb"), AVAILABLE);
    quests().activateQuest("climb");
    wait(1);
    EXPECT_EQ(stateOf("climb"), IN_PROGRESS);
}

TEST_F(ServerQuests, protocol_1_journals_the_records) {
    server().content("config",
                     R"({"__gs": {"quests": {"q": {"unlock": {"eval": "level"}, "completion": {}}}}})");
    start(1);
    client().asyncOp("CheckDailyLoginOp");
    wait(1);
    quests().runChecks();
    quests().activateQuest("q");
    // Activation comes before this restart and completion after it, so state 4 on the server shows
    // that the earlier record survived.
    start(1);
    quests().runChecks();
    EXPECT_EQ(copyOnServer()["quests"], parseJson(R"({"q": {"state": 4}})"));
}

// ---- achievements ----

namespace {

struct Achievements : WithAClient {
    using Chest = gs::Achievements::Chest;
    static gs::Achievements& achievements() { return client().services().get<gs::Achievements>(); }

    void begin(int protocol, const char* state = "{}") {
        start(protocol, state);
        // The tasks are written out of order, so their order has to come from sortingId. A is
        // offered once its parent a has been collected. x has no parentId and does not appear in
        // the lists.
        Value tasks = parseJson(R"({
            "f": {"parentId": "none", "sortingId": 10}, "e": {"parentId": "none", "sortingId": 9},
            "d": {"parentId": "none", "sortingId": 4, "type": "xpromo", "xPromoGameId": "bakery"},
            "c": {"parentId": "none", "sortingId": 3, "type": "xpromo", "xPromoGameId": "orchard"},
            "b": {"parentId": "none", "sortingId": 2}, "a": {"parentId": "none", "sortingId": 1},
            "A": {"parentId": "a", "sortingId": 0, "type": "xpromo", "xPromoGameId": "orchard"}, "x": {}})");
        for (const Value all = tasks; const auto& [id, task] : all.members()) tasks.set({id, "id"}, id);
        const Value rewards = Value::array({"tin", "silver", "gold"});
        configure(Value().set("achievements", Value::object({{"tasks", tasks}, {"rewards", rewards}})));
    }
    static std::string shown() {  // "unlocked/locked"
        std::string ids;
        const Value all = achievements().fetchAchievements();
        for (const Value& task : all["unlocked"].elements()) ids += task["id"].toString("?");
        ids += "/";
        for (const Value& task : all["locked"].elements()) ids += task["id"].text();
        return ids;
    }
    Value crossPromotions() {
        Value verdicts;
        achievements().checkCrossPromoAchievements([&](const Value& given) { verdicts = given; });
        wait(1);
        return verdicts;
    }
};

}  // namespace

TEST_F(Achievements, are_unlocked_and_collected_in_their_turn) {
    begin(1);
    // The locked list ends after five entries, which is why f is missing until another task has
    // moved away.
    EXPECT_EQ(shown(), "/abcde");
    for (const char* id : {"A", "x", "unheardOf"})
        EXPECT_EQ(achievements().unlockAchievement(id), nullptr) << id;
    EXPECT_EQ(achievements().collectAchievement("a"), nullptr);
    EXPECT_FALSE(client().state().has("achievements"));

    achievements().unlockAchievement("b");
    EXPECT_EQ(achievements().unlockAchievement("a")["sortingId"], 1);
    EXPECT_EQ(achievements().unlockAchievement("a"), nullptr);
    EXPECT_EQ(shown(), "ba/cdef");
    EXPECT_EQ(achievements().collectAchievement("a")["id"], "a");
    EXPECT_EQ(achievements().collectAchievement("a"), nullptr);
    // Keys are earned by collecting, not by unlocking: two tasks are unlocked, but keysEarned is
    // 1.
    EXPECT_EQ(copyOnServer()["achievements"],
              parseJson(R"({"unlocked": ["b", "a"], "collected": ["a"], "keysEarned": 1})"));
    begin(1);
    // A collected task leaves both lists, and its child A takes the first place with sortingId 0.
    EXPECT_EQ(shown(), "b/Acdef");
    achievements().clearAchievements();
    EXPECT_EQ(shown(), "/abcde");
}

TEST_F(Achievements, a_charged_chest_takes_five_keys_and_the_last_reward_repeats) {
    // 9 keys earned less 5 used leave 4, one too few for a charged chest. The refusal uses up no
    // reward, so the uncharged chest, which costs no keys, still gives the first one. Collecting a
    // then brings the fifth key.
    begin(1, R"({"achievements": {"keysEarned": 9, "keysUsed": 5, "unlocked": ["a"]}})");
    EXPECT_EQ(achievements().openChest(Chest::Charged), nullptr);
    EXPECT_EQ(achievements().openChest(Chest::Uncharged), "tin");
    achievements().collectAchievement("a");
    EXPECT_EQ(achievements().openChest(Chest::Charged), "silver");
    EXPECT_EQ(achievements().keys(), 0);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(achievements().openChest(Chest::Uncharged), "gold");
    configure(Value::object());
    EXPECT_EQ(achievements().openChest(Chest::Uncharged), nullptr);
}

TEST_F(Achievements, the_server_confirms_cross_promotions) {
    begin(1);
    playElsewhere("orchard {}");
    // A failed request still calls back, with an empty array, and the check can be repeated.
    server().trouble("_xa", test::Status{500});
    EXPECT_EQ(crossPromotions(), Value::array());
    EXPECT_EQ(crossPromotions(),
              parseJson(R"([{"id": "d", "completed": false}, {"id": "c", "completed": true}])"));
    EXPECT_EQ(shown(), "c/abdef");

    // The altered reply confirms A, whose parent a has not been collected. The verdict is passed
    // on to the caller, but the task is not unlocked.
    server().lie("_xa", [](Value reply) {
        return reply.set({"r", "r", "achievements"}, parseJson(R"([{"id": "A", "completed": true}])"));
    });
    EXPECT_EQ(crossPromotions().size(), 1);
    EXPECT_EQ(shown(), "c/abdef");
}

TEST_F(Achievements, can_only_be_read_in_protocol_2) {
    begin(2, R"({"achievements": {"unlocked": ["retired", "b"]}})");
    // retired has no task in the configuration, so shown prints a question mark for it.
    EXPECT_EQ(shown(), "?b/acdef");
    EXPECT_THAT([] { achievements().unlockAchievement("a"); },
                testing::ThrowsMessage<APIError>(testing::HasSubstr("Unsupported API: syncOp()")));
}
