// Covers FacebookOverlayLibrary, WebFacebookOverlayLibrary and SocialAnswers.
#include "data/formats/Json.h"
#include "features/social/requests/GameSocialHelper.h"
#include "support/SignIn.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;

struct Request {
    std::function<void(FacebookManager&)> send;
    const char *phone, *page;  // what reaches the phone's extension, and the page's script
};

const Request REQUESTS[] = {
    {[](FacebookManager& f) {
         f.getUser({"id", "email"}, {});
     },
     R"(["me", {"fields": "id,email"}, "GET", null])",
     R"(["api", ["/v2.8/me", "GET", {"fields": "id,email", "debug": "all"}]])"},
    {[](FacebookManager& f) { f.getRequest("12", {}); },
     R"(["12", {"fields": "data,id,message,from"}, "GET", null])",
     R"(["api", ["/v2.8//12", "GET", {"fields": "data,id,message,from", "debug": "all"}]])"},
    {[](FacebookManager& f) { f.deleteRequests({"12"}); }, R"(["12", {"method": "delete"}, "POST", null])",
     R"(["api", ["/v2.8//12", "DELETE", {"method": "delete", "debug": "all"}]])"},
    {[](FacebookManager& f) {
         f.getUsersInfo({"1", "2"}, {});
     },
     R"(["", {"ids": "1,2"}, "GET", null])",
     R"(["api", ["/v2.8//", "GET", {"ids": "1,2", "debug": "all"}]])"},
    {[](FacebookManager& f) {
         f.sendRequest(parseJson(R"({"to": "1", "action_type": "askfor", "frictionless": true})"));
     },
     R"(["game_request", {"to": "1", "action_type": 2, "frictionless": false, "method": "game_request"}, null])",
     R"(["ui", [{"to": "1", "action_type": "askfor", "frictionless": true, "method": "apprequests", "debug": "all"}]])"},
};

Value lastCallOf(test::Game& game, const char* function) {
    const std::vector<Value> calls = game.phone().calls(function);
    return calls.empty() ? Value() : calls.back();
}

TEST(NetworkRequests, go_out_in_the_form_of_each_platform) {
    for (const char* platform : {"android", "web"}) {
        test::Game game({.launch = {.language = "en-US", .platform = platform}});
        game.toHub(12);
        test::signIn(game);
        const bool isPhone = std::string_view(platform) == "android";
        for (const auto& [send, phone, page] : REQUESTS) {
            const bool isDialog = std::string_view(phone).find("game_request") != std::string_view::npos;
            send(FacebookManager::instance());
            if (isPhone) {
                EXPECT_EQ(lastCallOf(game, isDialog ? "showDialog" : "graph"), parseJson(phone));
                continue;
            }
            const Value call = lastCallOf(game, "__doFBCall");
            EXPECT_EQ(Value::array({call[0], call[1]}), parseJson(page));
        }
        game.phone().willAnswer("request", "cancel");
        game.phone().withdraw("request");
    }
}

TEST(NetworkRequests, are_answered_by_what_the_network_says) {
    test::Game game;
    game.toHub(12);
    test::signIn(game);
    std::string told;
    const auto ask = [&](const char* choice) {
        game.phone().willAnswer("request", choice);
        FacebookManager::instance().sendRequest(
            parseJson(R"({"to": "70001,70002"})"),
            [&](const Value& result) { told += result["to"].toString() + ";"; },
            [&](const Value&) { told += "failed;"; });
        game.wait(1);
    };
    ask("send");
    ask("cancel");  // the dialog is closed without an error
    game.phone().fail("showDialog");
    ask("send");
    EXPECT_EQ(told, "70001,70002;;failed;");
}

// Checks the form in which the phone gets the news. The web page gets the same news in its own form.
TEST(SharedNews, tells_what_happened_once_the_player_allows_it) {
    test::Game game;
    game.toHub(12);
    test::signIn(game);
    GameSocialHelper& helper = Singleton::gameSocialHelper();
    std::string told;
    const auto yes = [&](const Value&) { told += "yes "; };
    const auto no = [&](const Value& why) { told += why["response"].toString("no") + " "; };
    helper.publishAction(GameSocialHelper::OG_GIVE_LIFE, {}, GameSocialHelper::Explicit::No, yes, no);
    EXPECT_EQ(std::exchange(told, {}), "permissions denied ");
    game.phone().willAnswer("login", "allow");
    FacebookManager::instance().checkPublishPermissions(yes, no);
    game.wait(1);
    EXPECT_EQ(std::exchange(told, {}), "yes ");

    const GameSocialHelper::Params won = {{"level_num", "12"}, {"leveltype", "a b"}};
    helper.publishAction(GameSocialHelper::OG_COMPLETE_LEVEL, won, GameSocialHelper::Explicit::Yes, yes, no);
    const Value action = lastCallOf(game, "graph");
    EXPECT_EQ(action[0], "me/hollowmere:complete");
    EXPECT_EQ(action[1]["fb:explicitly_shared"], "true");
    EXPECT_EQ(action[1]["level"], "https://hollowmere.example/facebook/hollow-mere/og/level"
                                  "?level_num=12&leveltype=a%20b");
    helper.publishAction(GameSocialHelper::OG_PASS_LIST, {{"profile", "70001"}, {"level", "12"}},
                         GameSocialHelper::Explicit::No, yes, no);
    EXPECT_EQ(lastCallOf(game, "graph"),
              parseJson(R"(["me/hollowmere:beat", {"profile": "70001", "level": "12"}, "POST", null])"));

    game.phone().willAnswer("feed", "send");
    helper.shareAction(GameSocialHelper::OG_COMPLETE_WORLD, {}, yes, no);
    EXPECT_EQ(lastCallOf(game, "showDialog")[1]["action_type"], "hollowmere:complete");
    game.wait(1);
    game.phone().willAnswer("feed", "send");
    helper.publishFeed(GameSocialHelper::FEED_PASSED_FRIEND_LIST, "70001",
                       {{"player", "Ada"}, {"friend", "Pimble"}, {"level", "12"}}, yes, no);
    const Value post = lastCallOf(game, "showDialog")[1];
    EXPECT_EQ(post["name"], "Ada has a new best score on level 12");
    EXPECT_EQ(post["description"], "That is one place above Pimble.");
    EXPECT_EQ(post["to"], "70001");
    game.wait(1);
    helper.publishFeed(GameSocialHelper::FEED_PASSED_FRIEND_LIST, "", {}, yes, no);  // to no friends
    helper.publishFeed("poem", "70001", {}, yes, no);
    EXPECT_EQ(told, "yes yes yes yes no no ");
}

}  // namespace
