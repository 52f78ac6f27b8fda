#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "server/Service.h"
#include "services/config/DeltaHandlerManager.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

using rt::parseJson, rt::Value;

namespace {

struct Backend : testing::Test {
    Value post(const char* request, const std::string& json) { return ada.post(request, parseJson(json)); }

    test::Ground ground;
    test::TestServer& server = ground.server();
    test::TestServer::Player ada = server.player("ada"), bo = server.player("bo");
};

constexpr server::Table NOTES{"notes"};
const server::Operation WRITE_AND_FAIL("test.write", [](server::Call& call) -> Value {
    call[NOTES].put("", call.text("note"));
    if (call.params.has("refuse")) throw server::Refusal{3, "no"};
    return call.list("list").size();
});
const server::Operation SCORE_AND_FAIL("test.score", [](server::Call& call) -> Value {
    server::Operations::run("ldrbd.update", call);
    throw server::Refusal{3, "no"};
});
const server::Route AWAIT_NOTE("GET", "test/note", [](server::Call& call) {
    const Value note = call[NOTES].get("");
    return note.isText() ? server::Response::json(note) : call.later(server::Response::json("none"));
});

}  // namespace

TEST_F(Backend, answers_nonsense_with_a_clear_status_and_goes_on) {
    const std::map<std::string, std::string> known{{"x-gs-deviceid", "ada"}};
    const std::map<std::string, std::string> zipped{{"x-gs-deviceid", "ada"}, {"content-encoding", "gzip"}};
    const std::string huge(2 << 20, ' ');
    const auto named = [](const std::string& name) {
        return R"({"n": "id.name", "p": {"n": ")" + name + R"("}})";
    };
    const std::pair<server::HttpRequest, int> cases[] = {
        {{"POST", "gs/test/nop", {}, known, "{\"torn"}, 400},
        {{"POST", "gs/test/nop", {}, known, "[]"}, 400},
        {{"POST", "gs/test/nop", {}, zipped, "{}"}, 400},
        {{"POST", "gs/test/nop", {}, known, huge}, 413},
        {{"POST", "gs/test/nop", {}, zipped, rt::gzip(huge)}, 413},
        {{"POST", "gs/test/nop", {}, {}, "{}"}, 403},
        {{"POST", "gs/test/nop", {}, {{"x-gs-clientid", "guess"}}, "{}"}, 403},
        {{"POST", "gs/test/dance", {}, known, "{}"}, 404},
        {{"POST", "gs/test/aOp", {}, known, R"({"n": "id.display", "p": {"ids": 7}})"}, 400},
        {{"POST", "gs/test/aOp", {}, known, named(std::string(900'000, '\x80'))}, 400},
        {{"POST", "gs/test/aOp", {}, known, named("Ad\xe9")}, 400},
        {{"POST", "gs/test/aOp", {}, known, named("Adélaïde")}, 200},
        {{"GET", "gs/test/nop"}, 405},
        {{"GET", "files/../../app.json"}, 400},
        {{"GET", "graph//picture"}, 404},
        {{"GET", "files//etc/passwd"}, 404},
        {{"GET", "dlc/desktop/none/manifest.json"}, 404},
        {{"GET", "vantor/avatar/default.png"}, 200},
        {{"HEAD", "crossdomain.xml"}, 200},
        {{"POST",
          "gs/test/nop",
          {},
          known,
          R"({"_": {"l": {"e": 3}, "c": [], "e": "x", "h": {"version": 1}}})"},
         200}};
    for (const auto& [request, status] : cases)
        EXPECT_EQ(server.handle(request).status, status) << request.path << " " << request.body.substr(0, 40);
    EXPECT_EQ(post("aOp", R"({"n": "fly"})")["s"], false);
}

TEST_F(Backend, answers_with_a_page_in_the_first_of_the_readers_languages_that_has_it) {
    const std::pair<const char*, const char*> cases[] = {{"de-AT,de;q=0.9,en;q=0.8", "<html lang=\"de\">"},
                                                         {"th, ja;q=0.5", "<html lang=\"ja\">"},
                                                         {"en-GB,fr", "<html lang=\"en\">"},
                                                         {"", "<html lang=\"en\">"},
                                                         {" ,../", "<html lang=\"en\">"}};
    for (const auto& [languages, head] : cases)
        for (const char* page : {"terms", "privacy", "support"})
            EXPECT_THAT(server.handle({"GET", page, {}, {{"accept-language", languages}}}).body,
                        testing::HasSubstr(head))
                << languages;
}

TEST_F(Backend, what_a_failed_request_wrote_is_undone_and_a_long_poll_waits_for_one_that_succeeds) {
    std::vector<std::string> heard;
    const auto probe = rt::make<test::Probe>();
    const auto poll = [&] {
        probe->request({.url = "https://hollowmere.example/test/note"})
            .then([&](const rt::HttpResponse& response) { heard.push_back(response.body); });
    };
    poll();
    EXPECT_EQ(ada.call("test.write", parseJson(R"({"note": "a", "refuse": 1})"))["error"], 3);
    ada.call("test.write", parseJson(R"({"note": "b", "list": 7})"));
    ground.wait(8.5);
    poll();
    ground.wait(1);
    ada.call("test.write", parseJson(R"({"note": "c"})"));
    ground.wait(0.1);
    EXPECT_EQ(heard, (std::vector<std::string>{R"("none")", R"("c")"}));
}

TEST_F(Backend, answers_many_at_once_and_undoes_only_what_fails) {
    const auto write = [](const char* params) {
        return server::HttpRequest{"POST",
                                   "gs/test/aOp",
                                   {},
                                   {{"x-gs-deviceid", "ada"}},
                                   std::string(R"({"n": "test.write", "p": )") + params + "}"};
    };
    const server::HttpRequest good = write(R"({"note": "a"})"), bad = write(R"({"note": "b", "list": 7})"),
                              look{"GET", "test/note"};
    server::Server core(server::Database::IN_MEMORY, server::Content());
    const auto answers = core.handle(std::array{&good, &bad, &look}, 0);
    EXPECT_EQ(answers[0].status, 200);
    EXPECT_EQ(answers[1].status, 400);
    EXPECT_EQ(answers[2].body, R"("a")");
}

TEST_F(Backend, keeps_little_of_reports_without_end) {
    server::Server core(server::Database::IN_MEMORY, server::Content());
    const auto report = [&](int count, std::size_t size) {
        static int number = 0;
        std::string form;
        for (int i = 0; i < count; ++i)
            form += "&" + std::to_string(++number) + "=event_cd=A%26json_val=" + std::string(size, 'x');
        const server::HttpRequest request{"POST", "analytics/process_queue.php", {}, {}, form.substr(1)};
        EXPECT_EQ(core.handle(request, 0).status, 200);
    };
    for (int i = 0; i < 20; ++i) report(1, 1'000'000);
    for (int i = 0; i < 400; ++i) report(100, 20);
    const auto kept = core.database().run("SELECT count(*), sum(length(value)) FROM records");
    EXPECT_LE(std::stoi(kept[0][0]), 11'000);
    EXPECT_LE(std::stoi(kept[0][1]), 2'000'000);
}

TEST_F(Backend, goes_on_saving_for_its_players_when_strangers_have_filled_its_file) {
    const test::TempFolder folder;
    server::Server core(folder / "server.db", server::Content());
    const auto save = [&](const std::string& device, std::size_t size) {
        const Value state = Value().set({"u", "a"}, std::string(size, 'x'));
        return core.handle({"POST", "gs/test/dsu", {}, {{"x-gs-deviceid", device}}, rt::toJson(state)}, 0)
            .status;
    };
    core.database().run("PRAGMA max_page_count = 1000");
    EXPECT_EQ(save("ada", 50'000), 200);
    int strangers = 0;
    while (strangers < 100 && save("stranger" + std::to_string(strangers), 90'000) == 200) ++strangers;
    EXPECT_LT(strangers, 50);
    EXPECT_EQ(save("ada", 50'100), 200);
}

TEST_F(Backend, takes_a_delta_only_on_the_version_that_it_holds) {
    const auto delta = [&](const Value& version, const char* entries) {
        return ada.post("dsu", Value::object({{"v", version}, {"u", parseJson(entries)}}));
    };
    const Value first = post("dsu", R"({"u": {"wins": [1]}})")["v"];
    const Value second = delta(first, R"([["wins<<", 2]])")["v"];
    EXPECT_TRUE(second.isText() && second != first);
    EXPECT_FALSE(delta(first, R"([["wins<<", 2]])").has("v")) << "the same request again";
    EXPECT_FALSE(delta(second, R"([["a", 1], ["wins[x]", 2]])").has("v"));
    EXPECT_EQ(delta(second, "[]")["v"], second);

    EXPECT_EQ(ada.post("srcv")["u"], parseJson(R"({"wins": [1, 2]})"));
    EXPECT_FALSE(bo.post("srcv").has("u"));
}

TEST_F(Backend, a_second_change_of_a_document_leaves_the_first) {
    const struct {
        const char *before, *first, *second, *after;
    } cases[] = {{R"({"5": {"moves": 24}, "7": {"moves": 30}})", R"({"5": {"moves": 20}})",
                  R"({"7": {"moves": 9}})", R"({"5": {"moves": 20}, "7": {"moves": 9}})"},
                 {R"({"goals": [{"value": 25}, {"value": 30}]})", R"({"goals": [{"value": 5}]})",
                  R"({"goals": [null, {"value": 9}]})", R"({"goals": [{"value": 5}, {"value": 9}]})"},
                 {R"({"caps": {"a": 1}})", R"({"caps": {"__tuning": {"b": 2}}})", R"({"caps": {"c": 3}})",
                  R"({"caps": {"b": 2, "c": 3}})"},
                 {R"({"caps": {"a": 1}})", R"({"caps": {"__tuning": {"b": 2}}})",
                  R"({"caps": {"__tuning": {"c": 3}}})", R"({"caps": {"c": 3}})"},
                 {R"({"price": 50, "hearts": 5})", R"({"price": 25, "hearts": 3})", R"({"price": null})",
                  R"({"price": 50, "hearts": 3})"},
                 {R"({"price": 50})", R"({"price": 25})", "{}", R"({"price": 50})"},
                 {R"({"price": 50})", R"({"price": 25})", R"({"price": {}})", R"({"price": 25})"},
                 {R"({"races": []})", R"({"races": [{"start": 5}]})", R"({"races": [{"start": null}]})",
                  R"({"races": []})"}};
    for (const auto& [before, first, second, after] : cases) {
        for (const char* change : {"{}", first, second}) server.command(std::string("config Menu ") + change);
        Value document = parseJson(before);
        game::writeLeaves(ada.post("nop")["_"]["c"]["c"]["Menu"], document);
        EXPECT_EQ(document, parseJson(after)) << second;
    }
    EXPECT_THROW(server.command(R"(config TextConfig {"play_button_label": "Go on"})"),
                 std::invalid_argument);
}

TEST_F(Backend, changes_a_list_that_every_server_sends_and_forgets_the_change) {
    const char* sentByAll = R"({"Menu": {"price": 40, "races": [{"start": 9}, {"start": 12}]}})";
    server.restore({{"tuned", "", "Menu", R"({"price": null})"}});  // as earlier versions stored it
    server.content("config", sentByAll);
    EXPECT_EQ(ada.post("nop")["_"]["c"]["c"], parseJson(sentByAll));
    server.command(R"(config Menu {"price": 25, "races": [null, {"length": 5}]})");
    EXPECT_EQ(ada.post("nop")["_"]["c"]["c"],
              parseJson(R"({"Menu": {"price": 25, "races": [{"start": 9}, {"start": 12, "length": 5}]}})"));
    EXPECT_THAT(server.command(R"(config Menu {"prise": null})"), testing::HasSubstr("Nothing changes"));
    server.command(R"(config Menu {"price": null, "races": [null, {"length": null}]})");
    EXPECT_EQ(ada.post("nop")["_"]["c"]["c"], parseJson(sentByAll));
    EXPECT_EQ(server.command("config"), "{}");
}

TEST_F(Backend, ends_a_trail_early_but_hides_no_contest) {
    server.content("calendar", R"({"events": [{"days": [1, 14], "theme": "hill", "type": "LTM"},
        {"days": [1, 14], "theme": "pie", "type": "PVP", "by": "versus", "contest": {}},
        {"days": [1, 14], "theme": "cup", "type": "DRO", "by": "boards", "contest": {}}]})");
    const std::string calendar = server.command("calendar"), date = calendar.substr(calendar.find('_'), 9);
    const auto end = [&](const char* theme) {
        return R"({"events": {"calendar": {")" + (theme + date) + R"(": {"endTime": 1}}}})";
    };
    const auto endInTheGame = [&](const char* theme) {
        const Value config = ada.post("nop")["_"]["c"]["c"];
        return config["EventsConfigLive"]["events"]["calendar"][theme + date]["endTime"];
    };
    for (const char* contest : {"pie", "cup"}) {
        EXPECT_THROW(server.command("config EventsConfigLive " + end(contest)), std::invalid_argument);
        server.restore({{"tuned", "", "EventsConfigLive", end(contest)}});  // as earlier versions stored it
        EXPECT_TRUE(endInTheGame(contest).isAbsent());
        EXPECT_EQ(server.command("config"), "{}");
    }
    server.command("config EventsConfigLive " + end("hill"));
    EXPECT_EQ(endInTheGame("hill"), 1);
}

TEST_F(Backend, a_social_id_belongs_to_whoever_first_brings_it) {
    const Value connect = parseJson(R"({"s": "fb7", "u": {}})");
    EXPECT_EQ(ada.post("dsu", connect)["sc"], true);
    EXPECT_EQ(bo.post("dsu", connect)["sc"], false);
    ada.call("id.name", parseJson(R"({"n": "Ada"})"));
    EXPECT_EQ(bo.call("id.display", parseJson(R"({"ids": ["fb7", "fb8"]})")),
              parseJson(R"({"d": {"fb7": {"n": "Ada"}}})"));
    EXPECT_EQ(bo.call("idmapper.add", parseJson(R"({"to": "fb7"})"))["error"], 5);
}

TEST_F(Backend, friends_see_how_far_each_other_has_come) {
    server.content("townsfolk", R"({"friends": [{"id": "70001", "level": 3}]})");
    ada.post("dsu",
             parseJson(R"({"s": "fb7", "u": {"maxLevel": 5, "levels": {"4": {"score": 900, "fails": 2}}}})"));
    const Value map = bo.call("GetFriendsMapDataOp", parseJson(R"({"friends": ["7", "70001", "8"]})"))["f"];
    ASSERT_EQ(map.size(), 2u);
    EXPECT_EQ(map[0], parseJson(R"({"i": "7", "s": {"4": 900}, "l": 5, "vip": false})"));
    EXPECT_EQ(map[1]["l"], 3);
    EXPECT_EQ(map[1]["s"].size(), 2u);
    EXPECT_EQ(bo.call("GetFriendsLevelDataOp", parseJson(R"({"level": "4", "friends": ["7", "70001"]})")),
              parseJson(R"({"friends": [{"id": "7", "score": 900}]})"));
}

TEST_F(Backend, players_who_are_level_on_a_leaderboard_have_one_order_for_all_of_them) {
    constexpr int PLAYERS = 8;
    server.content("calendar", R"({"events": [
        {"days": [1, 14], "theme": "pier", "by": "boards", "contest": {"size": 5, "par": 1}}]})");
    const std::string board = ada.call("ldrbd.getBoards")["leaderboards"].members()[0].key;
    Value request = Value::object({{"leaderboardId", board}, {"score", 50}});
    std::set<int> ranks;
    for (const char* operation : {"ldrbd.update", "ldrbd.fetchTop"})
        for (int i = 0; i < PLAYERS; ++i) {
            const Value answer = server.player("player" + std::to_string(i)).call(operation, request);
            if (answer.has("leaderboards"))
                ranks.insert(answer["leaderboards"][board]["user"]["rank"].toInt(-1));
        }
    EXPECT_EQ(ranks.size(), std::size_t(PLAYERS));
    EXPECT_EQ(*ranks.rbegin(), PLAYERS - 1);
}

TEST_F(Backend, a_leaderboard_shows_what_its_file_holds_whoever_wrote_it_and_nothing_that_was_undone) {
    server.content("calendar", R"({"events": [
        {"days": [1, 14], "theme": "pier", "by": "boards", "contest": {"size": 1}}]})");
    const std::string board = ada.call("ldrbd.getBoards")["leaderboards"].members()[0].key;
    const auto rankAfter = [&](const test::TestServer::Player& player, const char* operation, int score) {
        const Value request = Value::object({{"leaderboardId", board}, {"score", score}});
        player.call(operation, request);
        return ada.call("ldrbd.fetchTop", request)["leaderboards"][board]["user"]["rank"].toInt(-1);
    };
    EXPECT_EQ(rankAfter(ada, "ldrbd.update", 5), 0);
    EXPECT_EQ(rankAfter(bo, "ldrbd.update", 3), 0);
    const test::TestServer::Snapshot before = server.snapshot();
    EXPECT_EQ(rankAfter(bo, "ldrbd.update", 7), 1);
    server.restore(before);
    EXPECT_EQ(rankAfter(bo, "test.score", 9), 0);
    EXPECT_EQ(rankAfter(bo, "ldrbd.update", 9), 1);
}

// Bo may have won before Ada, while he had no network. But Ada was already told that the first prize is hers,
// so Bo gets none.
TEST_F(Backend, a_race_that_a_player_has_ended_stays_won_whatever_is_heard_of_later) {
    server.content("calendar", R"({"events": [
        {"days": [1, 14], "theme": "kite", "by": "boards", "contest": {"size": 1},
         "entry": {"endScore": 5, "rewards": [{"to": 1, "rewards": [{"name": "coins", "amount": 40}]}]}}]})");
    const std::string board = ada.call("ldrbd.getBoards")["leaderboards"].members()[0].key;
    const auto report = [&](const test::TestServer::Player& player, int score) {
        const Value request = Value::object({{"leaderboardId", board}, {"score", score}});
        ground.runtime().time().advance(60);
        return player.call("ldrbd.update", request)["result"][board]["user"]["rank"].toInt(-1);
    };
    EXPECT_EQ(report(bo, 3), 0);
    EXPECT_EQ(report(ada, 5), 0);
    EXPECT_EQ(report(bo, 9), 1);
    const Value which = Value::object({{"leaderboardId", board}});
    EXPECT_EQ(bo.call("ldrbd.getReward", which)["reward"]["rewards"].size(), 0u);
    EXPECT_EQ(ada.call("ldrbd.getReward", which)["reward"]["rewards"].size(), 1u);
}

TEST_F(Backend, a_code_cannot_be_guessed_at_leisure) {
    EXPECT_EQ(ada.call("id.sendAuthCode", parseJson(R"({"e": "nobody"})"))["error"], 9);
    Value attempt = parseJson(R"({"e": "ada@pier.example", "c": "wrong"})");
    ada.call("id.sendAuthCode", attempt);
    for (int guess = 0; guess < 5; ++guess) EXPECT_EQ(ada.call("id.authorize", attempt)["error"], 7);
    attempt.set("c", server.command("code ada@pier.example"));
    EXPECT_EQ(ada.call("id.authorize", attempt)["error"], 8);
    EXPECT_EQ(bo.call("id.authorize", attempt)["error"], 2);
}

TEST_F(Backend, a_code_follows_from_nothing_that_others_know_and_is_good_for_an_hour) {
    const Value address = parseJson(R"({"e": "ada@pier.example"})");
    const test::TestServer::Snapshot before = server.snapshot();
    std::set<std::string> codes;
    for (int sameMoment = 0; sameMoment < 3; ++sameMoment) {
        server.restore(before);
        ada.call("id.sendAuthCode", address);
        codes.insert(server.command("code ada@pier.example"));
    }
    EXPECT_EQ(codes.size(), 3u);

    const Value attempt = Value(address).set("c", server.command("code ada@pier.example"));
    ground.wait(3601);
    EXPECT_EQ(ada.call("id.authorize", attempt)["error"], 7);
    ada.call("id.sendAuthCode", address);
    EXPECT_FALSE(ada.call("id.authorize", Value(address).set("c", server.command("code ada@pier.example")))
                     .has("error"));
}

TEST(ServerFile, that_is_damaged_is_put_aside_and_begun_anew) {
    const test::TempFolder folder;
    std::ofstream(folder / "server.db") << std::string(5000, 'x');
    server::Server core(folder / "server.db", server::Content());
    EXPECT_EQ(core.handle({"POST", "gs/test/srcv", {}, {{"x-gs-deviceid", "a"}}, "{}"}, 0).status, 200);
    EXPECT_TRUE(std::ifstream(folder / "server.db.damaged"));
}

TEST(ServerFile, gives_one_request_no_more_than_can_be_read_at_once) {
    server::Database database(server::Database::IN_MEMORY);
    server::Records clans(database, {"clans"});
    for (int i = 0; i < 20; ++i) clans.put("", std::to_string(i), std::string(1'000'000, 'x'));
    const Value some = clans.all("");
    EXPECT_LT(some.size(), 10u);
    EXPECT_TRUE(some.has("0"));
    EXPECT_EQ(clans.ofAll().size(), 20u);
}

TEST(ServerFile, whose_damage_shows_only_later_costs_one_request) {
    const test::TempFolder folder;
    const server::HttpRequest request{"POST", "gs/test/srcv", {}, {{"x-gs-deviceid", "a"}}, "{}"};
    server::Server(folder / "server.db", server::Content()).handle(request, 0);
    std::fstream(folder / "server.db").seekp(4096) << std::string(8192, 'x');

    server::Server core(folder / "server.db", server::Content());
    EXPECT_EQ(core.handle(request, 0).status, 500);
    EXPECT_EQ(core.handle(request, 0).status, 200);
}

TEST(ServerFile, that_was_moved_away_gets_no_more_saves_and_keeps_those_it_has) {
    const test::TempFolder folder;
    const std::string file = folder / "server.db";
    const auto ask = [](server::Server& core, const char* request, const char* body) {
        return core.handle({"POST", request, {}, {{"x-gs-deviceid", "a"}}, body}, 0).body;
    };
    server::Server core(file, server::Content());
    ask(core, "gs/test/dsu", R"({"u": {"maxLevel": 2}})");
    std::filesystem::rename(file, file + ".old");
    ask(core, "gs/test/dsu", R"({"u": {"maxLevel": 3}})");
    {
        server::Server next(file, server::Content());
        EXPECT_EQ(parseJson(ask(next, "gs/test/srcv", "{}"))["u"]["maxLevel"], 3);
    }
    std::filesystem::rename(file + ".old", file);
    EXPECT_EQ(parseJson(ask(core, "gs/test/srcv", "{}"))["u"]["maxLevel"], 2);
}

TEST(ServerFile, that_takes_the_place_of_another_is_as_it_was) {
    for (const bool othersReadTheOldOne : {false, true}) {
        const test::TempFolder folder;
        const std::string file = folder / "server.db";
        const auto ask = [](server::Server& core, int player, const char* request, const std::string& body) {
            const server::HttpRequest post{
                "POST", request, {}, {{"x-gs-deviceid", std::to_string(player)}}, body};
            return parseJson(core.handle(post, 0).body);
        };
        const auto saveAll = [&](server::Server& core, const std::string& level) {
            for (int player = 0; player < 40; ++player)
                ask(core, player, "gs/test/dsu", "{\"u\": {\"maxLevel\": " + level + "}}");
        };
        {
            server::Server past(file, server::Content());
            saveAll(past, "2");
        }
        std::filesystem::copy_file(file, file + ".backup");
        server::Server core(file, server::Content());
        saveAll(core, "3");
        std::optional<server::Database> reader;
        if (othersReadTheOldOne) reader.emplace(file);
        std::filesystem::rename(file + ".backup", file);
        for (int player = 0; player < 40; ++player)
            EXPECT_EQ(ask(core, player, "gs/test/srcv", "{}")["u"]["maxLevel"], 2) << player;
    }
}

TEST(ServerFile, that_was_out_of_reach_for_a_while_is_used_again) {
    const test::TempFolder folder;
    const std::string data = folder / "data";
    std::filesystem::create_directory(data);
    const server::HttpRequest request{"POST", "gs/test/srcv", {}, {{"x-gs-deviceid", "a"}}, "{}"};
    server::Server core(data + "/server.db", server::Content());
    std::filesystem::rename(data, data + ".away");
    EXPECT_EQ(core.handle(request, 0).status, 500);
    std::filesystem::rename(data + ".away", data);
    EXPECT_EQ(core.handle(request, 0).status, 200);
}

TEST(ServerFile, that_others_have_written_to_is_believed_by_a_server_that_knows_its_leaderboards) {
    const test::TempFolder folder;
    server::Server core(folder / "server.db", server::Content());
    core.content().setDocument("calendar", parseJson(R"({"events": [
        {"days": [1, 14], "theme": "pier", "by": "boards", "contest": {"size": 1}}]})"));
    const auto ask = [&](const char* player, const char* operation, const Value& params) {
        const std::string body = rt::toJson(Value::object({{"n", operation}, {"p", params}}));
        return parseJson(
            core.handle({"POST", "gs/test/aOp", {}, {{"x-gs-devicekey", player}}, body}, 0).body)["r"]["r"];
    };
    const std::string board = ask("ada", "ldrbd.getBoards", Value::object())["leaderboards"].members()[0].key;
    const auto rankOfAda = [&] {
        return ask("ada", "ldrbd.fetchTop",
                   Value::object({{"leaderboardId", board}}))["leaderboards"][board]["user"]["rank"]
            .toInt(-1);
    };
    ask("ada", "ldrbd.update", Value::object({{"leaderboardId", board}, {"score", 5}}));
    ask("bo", "ldrbd.update", Value::object({{"leaderboardId", board}, {"score", 7}}));
    EXPECT_EQ(rankOfAda(), 1);
    server::Database(folder / "server.db")
        .run(
            "UPDATE records SET value = replace(value, '7', '3') WHERE name = 'seats' AND value LIKE '%:7%'");
    EXPECT_EQ(rankOfAda(), 0);
}
