// The player's state, the configuration and the server's events on their way between the game and the server.
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/state/Wallet.h"
#include "services/player/User.h"
#include "support/Services.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;

namespace {

struct Sync : testing::Test {
    Sync() {
        client().edit({"maxLevel"}, 1);
        game.wait(3);
    }

    static GS& client() { return Singleton::gs(); }
    Value copyOnServer() { return server.player("a").post("srcv")["u"]; }
    Value lastBody(const char* name) { return server.requests(name).back().body; }
    std::string alias() {
        const Value players = parseJson(server.command("players"));
        return players.members().front().key;
    }
    void exchange() {
        client().update();
        game.wait(1);
    }
    void reinstall() {
        game.wait(3);
        client().reset();
        game.runtime().storage().remove("store");
        game.restart();
        Singleton::user().setup();
    }

    test::Services game;
    test::TestServer& server = game.server();
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
};

}  // namespace

TEST_F(Sync, a_new_device_asks_first_then_sends_everything_and_then_only_names_itself) {
    const auto asked = server.requests("srcv"), sent = server.requests("dsu");
    ASSERT_EQ(asked.size(), 1);
    ASSERT_EQ(sent.size(), 2);
    EXPECT_EQ(asked[0].request.header("x-gs-deviceid"), "a");
    EXPECT_EQ(asked[0].body["_"]["h"]["version"]["state"], 2);
    EXPECT_EQ(sent[0].request.header("x-gs-deviceid"), "");
    EXPECT_EQ(sent[0].request.header("x-gs-clientid"), client().clientId());
    EXPECT_EQ(sent[0].body["u"], client().state());
    EXPECT_EQ(sent[1].body.size(), 1) << "only the version is left to say: " << sent[1].body;

    game.restart();
    exchange();
    EXPECT_EQ(server.requests("dsu").at(2).request.header("x-gs-last-clientid"), client().clientId());
    EXPECT_EQ(server.requests("srcv").size(), 1);
}

TEST_F(Sync, a_burst_of_changes_goes_as_one_delta_half_a_second_after_the_first) {
    for (const int level : {2, 3, 4}) {
        client().edit({"maxLevel"}, level);
        game.wait(0.15);
    }
    EXPECT_EQ(server.requests("dsu").size(), 2);
    game.wait(0.15);
    EXPECT_EQ(lastBody("dsu")["u"], parseJson(R"([["maxLevel", 4]])"));
    game.wait(60);
    EXPECT_EQ(server.requests("dsu").size(), 4);
}

TEST_F(Sync, whatever_happens_to_an_answer_the_state_stays_and_the_copy_catches_up) {
    const test::Trouble troubles[] = {
        test::Late{6000},
        test::Late{1000},
        test::Silent{},
        test::AnswerLost{},
        test::Twice{},
        test::Stale{},
        test::Status{500},
        test::Status{403},
        test::Garbled{R"({"s": tr)"},
        test::Garbled{"[7]"},
        test::Garbled{R"({"s": true, "v": {}, "u": {}, "_": {"c": {"c": 1}, "e": 2}})"},
        test::Garbled{R"({"s": true, "v": 1, "u": [["maxLevel"], ["a[4000000000]", 1]]})"},
        test::Garbled{R"({"s": true, "u": {"x": ")" + std::string(5 << 20, 'x') + "\"}}"}};
    Value wins = Value::array();
    for (const test::Trouble& trouble : troubles) {
        server.trouble("dsu", trouble);
        for (int i = 0; i < 2; ++i) {
            client().edit({"wins"}, wins.add(wins.size()));
            game.wait(0.7);
        }
        const Value expected = client().state();
        game.wait(25);
        EXPECT_EQ(client().state(), expected) << wins.size();
        EXPECT_EQ(copyOnServer(), expected) << wins.size();
    }
}

TEST_F(Sync, what_was_played_without_a_server_arrives_after_a_restart) {
    client().edit({"music"}, false);
    game.restart();
    game.wait(1);
    EXPECT_EQ(copyOnServer()["music"], false) << "the game ended before a request was due";

    server.down();
    client().edit({"maxLevel"}, 2);
    game.wait(60);
    EXPECT_LE(server.requests("dsu").size(), 6) << "it backs off";
    client().edit({"name"}, "Ada");
    game.restart();
    server.up();
    game.wait(3);
    EXPECT_EQ(copyOnServer(), client().state());
    EXPECT_EQ(copyOnServer()["name"], "Ada");
}

TEST_F(Sync, a_server_that_lost_its_file_or_has_an_older_one_learns_everything_again) {
    const auto older = server.snapshot();
    for (const int level : {2, 3, 4}) {
        if (level == 3) server.restore(older);
        if (level == 4) server.loseFile();
        client().edit({"levels", std::to_string(level)}, true);
        game.wait(3);
        EXPECT_EQ(copyOnServer(), client().state());
    }
    EXPECT_EQ(client().state()["levels"].size(), 3);
}

TEST_F(Sync, the_servers_delta_and_a_change_made_meanwhile_both_stay) {
    int changes = 0;
    probe->on(client(), GS::STATE_CHANGE, [&] { ++changes; });
    server.trouble("dsu", test::Late{2000});
    server.lie("dsu", [](Value reply) { return reply.set("u", parseJson(R"([["gifts<<", "heart"]])")); });
    exchange();
    server.lie("dsu", {});
    client().edit({"maxLevel"}, 2);
    game.wait(3);
    EXPECT_EQ(client().state()["gifts"], parseJson(R"(["heart"])"));
    EXPECT_EQ(lastBody("dsu").has("u"), false);
    EXPECT_EQ(copyOnServer()["maxLevel"], 2);
    EXPECT_EQ(changes, 1);
}

TEST_F(Sync, leaving_sends_at_once_but_not_in_the_first_seconds) {
    for (const std::size_t expected : {2, 3}) {
        game.runtime().enterBackground();
        game.wait(0.1);
        EXPECT_EQ(server.requests("dsu").size(), expected);
        game.runtime().enterForeground();
        game.wait(3);
    }
}

TEST_F(Sync, after_a_reinstall_levels_and_coins_come_back_with_what_was_bought_meanwhile) {
    client().edit({"maxLevel"}, 13);
    Singleton::user().addCurrency(410, "coins", User::Source::Earned);
    reinstall();
    server.down();
    game.wait(1);
    Singleton::user().addCurrency(50, "coins", User::Source::Purchased);
    game.restart();
    Singleton::user().setup();
    server.up();
    game.wait(3);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 13);
    EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), 550);
    EXPECT_EQ(copyOnServer()["coinsBalance"], 550);
}

TEST_F(Sync, after_a_reinstall_the_copy_is_not_overwritten_before_it_was_offered_and_spent_coins_stay_spent) {
    client().edit({"maxLevel"}, 13);
    ASSERT_TRUE(Singleton::user().spendCurrency(70, "coins"));
    for (const char* answer : {"{}", R"({"s": true, "e": "busy"})"})
        server.trouble("srcv", test::Garbled{answer});
    reinstall();
    client().edit({"maxLevel"}, 2);
    EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), 90);

    game.wait(50);
    EXPECT_EQ(copyOnServer()["maxLevel"], 13);
    EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), 20);
    EXPECT_EQ(client().recover("stateBeforeRecovery")["maxLevel"], 2);
}

TEST_F(Sync, a_lost_file_of_the_state_or_the_coins_neither_costs_coins_nor_doubles_them) {
    client().edit({"maxLevel"}, 13);
    Singleton::user().addCurrency(410, "coins", User::Source::Earned);
    game.wait(3);
    for (const std::string file : {"com.vantor.gs.state.LocalState", "currency_coins"}) {
        client().reset();
        for (const char* ending : {".dat", ".bak"}) game.runtime().storage().remove("store/" + file + ending);
        game.restart();
        Singleton::user().setup();
        game.wait(3);
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 13) << file;
        EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), 500) << file;
    }
}

TEST_F(Sync, a_social_id_changes_only_through_a_disconnection) {
    std::vector<std::string> heard;
    for (const auto& message : {GSEvent::SOCIAL_CONNECT, GSEvent::SOCIAL_DISCONNECT})
        probe->on(client(), message, [&, message] { heard.push_back(message.name.text()); });
    EXPECT_THROW(client().setSocialId("xy123"), APIError);
    client().setSocialId("fb1");
    game.wait(1);
    EXPECT_THROW(client().setSocialId("fb2"), APIError);
    client().setSocialId("");
    EXPECT_THROW(client().setSocialId("fb2"), APIError);
    game.wait(1);
    client().setSocialId("fb2");
    EXPECT_THAT(heard, testing::ElementsAre("gsSocialConnect", "gsSocialDisconnect"));
}

TEST_F(Sync, a_configuration_arrives_once_and_is_there_without_a_server) {
    int changes = 0;
    probe->on(client(), GS::CONFIG_CHANGE, [&] { ++changes; });
    server.command(R"(config GameConfig {"speed": 2})");
    for (int i = 0; i < 3; ++i) exchange();
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(lastBody("dsu")["_"].has("c"));
    server.down();
    game.restart();
    EXPECT_EQ(client().config()["GameConfig"]["speed"], 2);
}

TEST_F(Sync, a_configurations_delta_applies_only_to_its_own_version) {
    const struct {
        const char *part, *config, *nextSaid;
    } steps[] = {{R"({"c": {"a": 1}, "v": 12, "l": ["x", null]})", R"({"a": 1})", R"({"a": 12})"},
                 {R"({"d": [["b", 2]], "b": 11, "v": 13})", R"({"a": 1})", R"({"cmd": "sfc"})"},
                 {R"({"d": [["b", 2]], "b": 12, "v": 13})", R"({"a": 1, "b": 2})", R"({"a": 13})"},
                 {R"({"d": [["c", 3]], "b": 12, "v": 13})", R"({"a": 1, "b": 2})", R"({"a": 13})"},
                 {R"({"d": [["a"], 7], "b": 13, "v": 14})", R"({"a": 1, "b": 2})", R"({"cmd": "sfc"})"}};
    for (const auto& step : steps) {
        server.lie("dsu", [&](Value reply) { return reply.set({"_", "c"}, parseJson(step.part)); });
        exchange();
        EXPECT_EQ(client().config(), parseJson(step.config)) << step.part;
        server.trouble("x", test::Status{500}, 2);
        for (int attempt = 0; attempt < 2; ++attempt) {
            client().asyncOp("x");
            game.wait(0.1);
            EXPECT_EQ(lastBody("x")["_"]["c"], parseJson(step.nextSaid)) << step.part;
        }
    }
    EXPECT_THAT(client().configLabels(), testing::ElementsAre("x"));
}

TEST_F(Sync, a_pushed_event_is_heard_once_although_the_server_never_learns_it) {
    int gifts = 0;
    const auto listen = [&] {
        probe->on(client().serverEvents(), rt::Message<Value>{"GIFT"},
                  [&](const Value& gift) { gifts += gift["n"].toInt(); });
    };
    listen();
    server.command("push " + alias() + R"( GIFT {"n": 5})");
    const auto unacknowledged = server.snapshot();
    for (int i = 0; i < 2; ++i) client().asyncOp("x");  // both responses contain the event
    exchange();
    game.restart();
    listen();
    for (int i = 0; i < 2; ++i) {
        server.restore(unacknowledged);
        exchange();
    }
    exchange();
    exchange();
    EXPECT_EQ(gifts, 5);
    EXPECT_FALSE(server.player("a").post("nop")["_"]["e"].has("q"));

    const std::string player = alias();
    server.loseFile();
    exchange();
    server.command("push " + player + R"( GIFT {"n": 2})");
    exchange();
    EXPECT_EQ(gifts, 7) << "a new file's numbers go on where the old ones ended";
}

TEST_F(Sync, an_identifier_is_told_once_and_a_token_is_kept_nowhere) {
    client().setIdentifier("fbAccessToken", "s3cret");
    client().setIdentifier("maxLevel", "12");
    exchange();
    EXPECT_EQ(lastBody("dsu")["_"]["h"]["arbitrary"],
              parseJson(R"({"fbAccessToken": "s3cret", "maxLevel": "12"})"));
    client().setIdentifier("maxLevel", "12");
    exchange();
    EXPECT_FALSE(lastBody("dsu")["_"].has("h"));

    game.restart();
    EXPECT_EQ(client().getIdentifier("maxLevel"), "12");
    EXPECT_TRUE(client().getIdentifier("fbAccessToken").isAbsent());
    for (const auto& row : server.snapshot()) EXPECT_EQ(row[3].find("s3cret"), std::string::npos);
}

TEST_F(Sync, errors_reach_the_server_in_batches_and_the_oldest_give_way) {
    client().setConfig(parseJson(R"({"logging": {"Test": 0}})"));
    for (int i = 0; i < 300; ++i) rt::getLogger("Test.Deep").debug("line %d", i);
    rt::getLogger("Testing").debug("not asked for");
    game.restart();
    exchange();
    const Value batch = lastBody("dsu")["_"]["l"];
    EXPECT_EQ(batch["e"].size(), 32);
    EXPECT_EQ(batch["e"][0]["f"], "line 44");
    EXPECT_EQ(batch["l"], 44);
    for (int i = 0; i < 9; ++i) exchange();
    EXPECT_EQ(parseJson(server.command("log")).size(), 256);
    EXPECT_FALSE(lastBody("dsu")["_"].has("l"));
}

TEST_F(Sync, an_error_whose_request_was_lost_is_sent_again) {
    server.trouble("x", test::Status{500});
    for (const char* line : {"first", "second"}) {
        rt::getLogger("Test").error("%s", line);
        client().asyncOp("x");
        game.wait(0.1);
    }
    exchange();
    EXPECT_THAT(server.command("log"), testing::ContainsRegex("first.*second"));
}

TEST_F(Sync, a_record_in_an_older_layout_is_taken_over) {
    const struct {
        int version;
        const char *record, *request;
    } cases[] = {{0, R"({"s": {"u": {"a": 1}}, "social": {"networkId": "7"}})",
                  R"({"s": "fb7", "u": {"a": 1}, "m": 1})"},
                 {1, R"({"s": {"a": 2}, "bs": {"a": 1}, "sv": "4"})", R"({"v": "4", "u": [["a", 2]]})"}};
    for (const auto& [version, record, request] : cases) {
        client().persist("com.vantor.gs.state.DefaultStateManager", version, parseJson(record));
        const std::size_t before = server.requests("dsu").size();
        game.restart();
        game.wait(3);
        EXPECT_EQ(Value(server.requests("dsu").at(before).body).set("_", {}), parseJson(request));
        EXPECT_FALSE(lastBody("dsu").has("m"));
    }
}
