#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "support/Ground.h"
#include "support/TestServer.h"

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

}  // namespace

TEST_F(Backend, answers_nonsense_with_a_clear_status_and_goes_on) {
    const std::map<std::string, std::string> known{{"x-gs-deviceid", "ada"}};
    const std::map<std::string, std::string> zipped{{"x-gs-deviceid", "ada"}, {"content-encoding", "gzip"}};
    const std::string huge(2 << 20, ' ');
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
        {{"GET", "gs/test/nop"}, 405},
        {{"GET", "files/../../app.json"}, 400},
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

TEST_F(Backend, a_social_id_belongs_to_whoever_first_brings_it) {
    const Value connect = parseJson(R"({"s": "fb7", "u": {}})");
    EXPECT_EQ(ada.post("dsu", connect)["sc"], true);
    EXPECT_EQ(bo.post("dsu", connect)["sc"], false);
    ada.call("id.name", parseJson(R"({"n": "Ada"})"));
    EXPECT_EQ(bo.call("id.display", parseJson(R"({"ids": ["fb7", "fb8"]})")),
              parseJson(R"({"d": {"fb7": {"n": "Ada"}}})"));
    EXPECT_EQ(bo.call("idmapper.add", parseJson(R"({"to": "fb7"})"))["error"], 5);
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

TEST(ServerFile, that_is_damaged_is_put_aside_and_begun_anew) {
    const test::TempFolder folder;
    std::ofstream(folder / "server.db") << std::string(5000, 'x');
    server::Server core(folder / "server.db", server::Content());
    EXPECT_EQ(core.handle({"POST", "gs/test/srcv", {}, {{"x-gs-deviceid", "a"}}, "{}"}, 0).status, 200);
    EXPECT_TRUE(std::ifstream(folder / "server.db.damaged"));
}
