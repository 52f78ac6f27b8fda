// Another user of Ada's server: what he sees of her, and what he can send.
#include "data/formats/Json.h"
#include "data/formats/Md5.h"
#include "server/Service.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <array>
#include <gtest/gtest.h>
#include <set>

using rt::parseJson, rt::Value;

namespace {

struct Stranger : testing::Test {
    // Early versions of the game made the client id from the device's id. An attacker who knew the alias
    // could try device ids until one matched, and had the client id in seconds.
    static std::string workedOut() { return rt::md5("clientada"); }
    static std::string alias() { return server::Call::aliasOf(workedOut()); }

    int levelInCopyFor(std::map<std::string, std::string> headers) {
        const server::Response answer = server.handle({"POST", "gs/test/srcv", {}, std::move(headers), "{}"});
        return answer.status == 200 ? parseJson(answer.body)["u"]["maxLevel"].toInt() : -answer.status;
    }
    static std::string inbox(const test::TestServer::Player& player) {
        return rt::toJson(player.call("_rm", parseJson(R"({"max": 100})"))["messages"]);
    }

    test::Ground ground;
    test::TestServer& server = ground.server();
    test::TestServer::Player early = server.player("ada"), ada = server.player("ada", "her key"),
                             bo = server.player("bo", "his key"), thief = server.player("thief", "another");
};

}  // namespace

TEST_F(Stranger, who_has_worked_out_an_early_client_id_is_shut_out_once_its_player_has_a_key) {
    early.post("dsu", parseJson(R"({"s": "fb7", "u": {"maxLevel": 9}})"));
    early.call("id.name", parseJson(R"({"n": "Ada"})"));
    EXPECT_EQ(levelInCopyFor({{"x-gs-clientid", workedOut()}}), 9) << "until then that is her";

    for (int firstAnswerLost = 0; firstAnswerLost < 2; ++firstAnswerLost)
        EXPECT_EQ(ada.post("srcv")["u"]["maxLevel"], 9);
    EXPECT_EQ(levelInCopyFor({{"x-gs-clientid", workedOut()}}), -403);
    EXPECT_EQ(levelInCopyFor({{"x-gs-deviceid", "ada"}}), -403);
    EXPECT_EQ(levelInCopyFor({{"x-gs-devicekey", "ada"}, {"x-gs-last-clientid", workedOut()}}), 0);
    EXPECT_EQ(levelInCopyFor({{"x-gs-deviceid", "ada"}, {"x-gs-devicekey", "guess"}}), 0);
    EXPECT_EQ(levelInCopyFor({{"x-gs-deviceid", "x"}, {"x-gs-last-clientid", workedOut()}}), 0);
    EXPECT_EQ(server.handle({"GET", "crm/v2/test/" + workedOut() + "/check"}).status, 403);

    EXPECT_EQ(ada.post("srcv")["u"]["maxLevel"], 9);
    EXPECT_EQ(ada.post("dsu", parseJson(R"({"s": "fb7", "u": {"maxLevel": 10}})"))["sc"], true);
    const Value known = Value::object({{"ids", Value::array({alias()})}});
    EXPECT_EQ(bo.call("id.display", known)["d"][alias()]["n"], "Ada") << "friends know her by her old alias";
}

TEST_F(Stranger, who_connects_under_her_alias_gets_nothing_that_is_meant_for_her) {
    early.post("dsu", parseJson(R"({"u": {}})"));
    bo.post("dsu", parseJson(R"({"s": "fb8", "u": {}})"));
    for (const std::string& name : {alias(), "fb" + alias(), std::string("fbfb8"), std::string("8")})
        thief.post("dsu", Value::object({{"s", name}, {"u", Value::object()}}));

    for (const std::string& friendly : {alias(), std::string("8")})
        server.player("cleo", "k")
            .call("_sm", Value::object({{"type", "life"}, {"target", Value::array({friendly})}}));
    const std::string clan =
        bo.call("clan.create", parseJson(R"({"data": {"name": "Pier"}})"))["id"].toString();
    bo.call("clan.invite", Value::object({{"id", clan}, {"player", alias()}}));
    EXPECT_EQ(inbox(thief), "[]");
    EXPECT_NE(inbox(ada), "[]");
    EXPECT_NE(inbox(bo), "[]");
    EXPECT_TRUE(thief.call("clan.user")["invites"].empty());
    EXPECT_TRUE(ada.call("clan.user")["invites"].has(clan));
}

TEST_F(Stranger, cannot_bring_the_id_of_an_account_that_he_is_not_logged_into) {
    ada.call("id.sendAuthCode", parseJson(R"({"e": "ada@pier.example"})"));
    const Value code = server.command("code ada@pier.example");
    const Value account =
        ada.call("id.authorize", Value::object({{"e", "ada@pier.example"}, {"c", code}, {"l", true}}))["a"];
    const Value connect = Value::object({{"s", "tg" + account.toString()}, {"u", Value::object()}});
    EXPECT_EQ(thief.post("dsu", connect)["sc"], false);
    EXPECT_EQ(ada.post("dsu", connect)["sc"], true);
}

TEST_F(Stranger, cannot_pass_for_the_game_or_a_neighbour) {
    server.content("townsfolk", R"({"friends": [{"id": "70001", "name": "Pimble"}]})");
    bo.post("dsu", parseJson(R"({"s": "fb8", "u": {}})"));
    for (const char* name : {"fbadmin", "admin", "fb0", "0", "fb", "fb70001", "BOT_league_3"}) {
        EXPECT_EQ(thief.post("dsu", Value::object({{"s", name}, {"u", Value::object()}}))["sc"], false)
            << name;
        thief.call("_sm", parseJson(R"({"type": "life", "target": ["8"]})"));
    }
    EXPECT_TRUE(inbox(bo).find("alias") != std::string::npos) << inbox(bo);
    for (const char* name : {"fb7", "siwa001-2", "vantor7"})
        EXPECT_EQ(thief.post("dsu", Value::object({{"s", name}, {"u", Value::object()}}))["sc"], true)
            << name;
}

TEST_F(Stranger, who_brings_new_ids_without_end_gets_a_hundred) {
    const auto connects = [&](int id) {
        const Value update = Value::object({{"s", "fb" + std::to_string(id)}, {"u", Value::object()}});
        return thief.post("dsu", update)["sc"].toBool();
    };
    int connected = 0;
    for (int id = 1; id <= 150; ++id) connected += connects(id);
    EXPECT_EQ(connected, 100);
    EXPECT_TRUE(connects(1));
}

TEST_F(Stranger, who_brings_new_keys_without_end_gets_a_hundred) {
    thief.post("dsu", parseJson(R"({"u": {"maxLevel": 9}})"));
    const std::string id = rt::md5("key" + thief.key);
    for (int key = 1; key <= 150; ++key) {
        const std::string newKey = std::to_string(key);
        EXPECT_EQ(levelInCopyFor({{"x-gs-last-clientid", id}, {"x-gs-devicekey", newKey}}), 9);
    }
    EXPECT_EQ(levelInCopyFor({{"x-gs-devicekey", "50"}}), 9);
    EXPECT_EQ(levelInCopyFor({{"x-gs-devicekey", "150"}}), 0) << "it opens no copy";
}

TEST_F(Stranger, who_writes_to_her_under_many_names_keeps_no_neighbours_letter_from_her) {
    server.content("townsfolk", R"({"friends": [{"id": "71"}, {"id": "72"}, {"id": "73"}]})");
    ada.post("dsu", parseJson(R"({"s": "fb7", "u": {}})"));
    for (int name = 0; name < 120; ++name)
        server.player("crowd", std::to_string(name))
            .call("_sm", parseJson(R"({"type": "life", "target": ["7"]})"));
    std::string letters;
    for (int look = 0; look < 2; ++look)
        letters += rt::toJson(ada.call("_rm", parseJson(R"({"max": 100, "clear": true})"))["messages"]);
    for (const char* neighbour : {"\"71\"", "\"72\"", "\"73\""})
        EXPECT_NE(letters.find(neighbour), std::string::npos) << neighbour;
}

TEST_F(Stranger, gets_few_of_the_copies_read_that_he_has_blown_up) {
    ada.post("dsu", parseJson(R"({"s": "fb7", "u": {"maxLevel": 5}})"));
    thief.post("dsu", Value::object({{"s", "fb66"}}).set({"u", "padding"}, std::string(1'000'000, 'x')));
    Value friends = Value::array();
    for (int i = 0; i < 99; ++i) friends.add("66");
    const Value found = bo.call("GetFriendsMapDataOp", Value::object({{"friends", friends.add("7")}}))["f"];
    EXPECT_LT(found.size(), 6u);
    EXPECT_EQ(found[int(found.size()) - 1]["i"], "7");
}

TEST_F(Stranger, who_logs_without_end_pushes_out_nobody_elses_lines) {
    const auto log = [](const test::TestServer::Player& player, int first, const char* text) {
        Value entries = Value::array();
        for (int i = 0; i < 100; ++i) entries.add(Value::object({{"n", "audit"}, {"f", text}}));
        player.post("nop", Value().set({"_", "l"}, Value::object({{"s", first}, {"e", entries}})));
    };
    log(ada, 0, "a prize");
    for (int i = 0; i < 200; ++i) log(i % 5 == 4 ? bo : thief, 100 * i, "noise");
    EXPECT_NE(server.command("log").find("a prize"), std::string::npos);
    EXPECT_LT(parseJson(server.command("log")).size(), 10'000u);
}

TEST_F(Stranger, who_asks_for_a_code_for_her_address_does_not_keep_hers_from_her) {
    const Value address = parseJson(R"({"e": "ada@pier.example"})");
    for (const auto& player : {ada, thief, ada}) {
        ground.wait(1);
        player.call("id.sendAuthCode", address);
    }
    EXPECT_FALSE(ada.call("id.authorize", Value(address).set("c", server.command("code ada@pier.example")))
                     .has("error"));
}

TEST_F(Stranger, writes_one_line_of_what_the_games_report) {
    server.handle(
        {"POST", "analytics/process_queue.php", {}, {}, "a=event_cd=A%26json_val=%1b[2J%0Atransaction {}"});
    EXPECT_EQ(server.command("analytics"), "somebody A  [2J transaction {}\n");
}

TEST_F(Stranger, who_installs_the_game_anew_keeps_the_earlier_lines_of_his_log) {
    const auto log = [this](int number, int time, const char* text) {
        const Value line = Value::object({{"t", time}, {"n", "audit"}, {"f", text}});
        ada.post("nop", Value().set({"_", "l"}, Value::object({{"s", number}, {"e", Value::array({line})}})));
    };
    log(0, 1, "a prize");
    log(0, 1, "a prize");  // the response was lost
    log(1, 2, "another");
    log(0, 3, "a new start");
    const Value lines = parseJson(server.command("log"));
    EXPECT_EQ(lines.size(), 3u) << rt::toJson(lines);
}

constexpr rt::Milliseconds SUNDAY_OF_THE_PIES = 1'798'920'000'000;

Value pies(int score) {
    return Value::object({{"eventId", "pie_20270102"}, {"clientScore", score}});
}

TEST(Rivals, who_have_had_their_prize_change_nobody_elses_place_with_a_later_score) {
    test::Ground ground({.now = SUNDAY_OF_THE_PIES, .live = true});
    const test::TestServer::Player ada = ground.server().player("ada"), bo = ground.server().player("bo");
    ada.call("pvp.updateScore", pies(900));
    bo.call("pvp.updateScore", pies(800));
    ground.runtime().time().advance(2 * 86'400);
    const auto place = [](const test::TestServer::Player& player, int score) {
        return player.call("pvp.claimReward", pies(score))["reward"]["rank"].toInt(-1);
    };
    EXPECT_EQ(place(bo, 800), 1);
    EXPECT_EQ(place(bo, 950), 1);
    EXPECT_EQ(place(ada, 900), 0);
}

TEST(Rivals, who_are_level_have_one_order_for_all_and_no_namesake_among_the_townsfolk) {
    constexpr rt::Milliseconds FIRST_MORNING = 1'798'444'800'000, DAY = 86'400'000;
    const std::array players{"Alder", "Clover", "Fern", "Hazel", "Larch", "Minnow", "Quince", "Rowan"};
    for (const auto& [contest, day] : {std::pair{"pie_20270102", 6},
                                       {"tug_20270102", 6},
                                       {"league_20270108", 13},
                                       {"lantern_20261228", 2}}) {
        test::Ground ground({.now = FIRST_MORNING + (day - 1) * DAY, .live = true});
        const auto standingsFor = [&](const std::string& name, int score) {
            const auto player = ground.server().player(name, name);
            player.call("id.name", Value::object({{"n", name}}));
            const Value answer =
                player.call("pvp.updateScore", Value::object({{"eventId", contest}, {"clientScore", score}}));
            const Value board =
                player.call("ldrbd.update", Value::object({{"leaderboardId", contest}, {"score", score}}));
            std::vector<std::string> names;
            for (const auto& [id, user] : answer["group"]["users"].members())
                names.push_back(user["display"]["name"].toString());
            for (const Value& user : board["result"][contest]["users"].elements())
                names.push_back(user["display"]["name"].toString());
            return names;
        };
        for (const char* name : players) standingsFor(name, 90);
        ground.runtime().time().advance(86'400);  // the league's first round is over
        const std::vector<std::string> standings = standingsFor(players[0], 90);
        EXPECT_EQ(std::set(standings.begin(), standings.end()).size(), standings.size()) << contest;
        EXPECT_GE(standings.size(), 5u) << contest;
        for (const char* name : players)
            if (std::ranges::count(standings, name) > 0) {
                EXPECT_EQ(standingsFor(name, 90), standings) << contest << ", for " << name;
            }
    }
}
