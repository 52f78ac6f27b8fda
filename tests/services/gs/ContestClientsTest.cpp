// The data that the clients of versus events and leaderboards save and send.
#include "data/formats/Json.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/contests/LeaderboardManager.h"
#include "services/gs/contests/PVPEventManager.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

using namespace game;
using rt::parseJson, rt::Value;

namespace {

// Starts the game against the test server and prepares the two lists. "pie" has an expression
// worth 2, "odd" has one that cannot be evaluated, and "plain" has none, so the tests can tell
// these cases apart.
struct ContestClients : testing::Test, test::Ground {
    ContestClients() {
        Singleton::gs().init(parseJson(R"({"version": 2, "gameId": "test", "appVersion": "1",
            "osVersion": "13", "locale": "en", "store": "android", "deviceIdentifier": "a"})"),
                             [](bool) {});
        wait(1);
        answer("pvp.getEvents",
               R"({"events": {"pie": {"clientExpr": "1 + 1"}, "odd": {"clientExpr": "1 $ 1"}}})");
        answer("ldrbd.getBoards", R"({"leaderboards": {"cup": {"clientExpr": "3 * 3"}, "plain": {}}})");
    }
    template <class Service> static Service& of() { return Singleton::gs().services().get<Service>(); }

    void answer(const char* operation, const char* json) {
        // Keeps the server's own reply and replaces only the part under r.r, so the client still
        // receives a complete envelope.
        server().lie(operation, [answer = parseJson(json)](Value reply) {
            return reply.set({"r", "r"}, answer);
        });
    }
    // The wait lets a request just made reach the server. At least one must have arrived, since
    // back() needs a non-empty list.
    Value lastSent(const char* operation) {
        wait(1);
        return server().requests(operation).back().body;
    }
    // Both callbacks write to outcome, so it holds whichever result came last.
    gs::Success success = [this](const Value& value) { outcome = value; };
    gs::Failure failure = [this](const APIError& error) { outcome = error.name; };
    Value outcome;
};

TEST_F(ContestClients, a_list_is_asked_for_again_after_ten_minutes) {
    // The minutes are steps, not times: the turns fall about 0, 5 and 11 minutes after the start.
    // The request counts are running totals, so 1, 1, 2 means that only the third turn asks the
    // server again.
    for (const auto& [minutes, requests] : {std::pair{0, 1}, {5, 1}, {6, 2}}) {
        wait(minutes * 60);
        outcome = {};
        int answers = 0;
        // Both callers ask before a reply can arrive, yet one request serves them both.
        for (int caller = 0; caller < 2; ++caller)
            of<gs::PVPEventManager>().getEvents([&](const Value&) { ++answers; }, failure);
        of<gs::LeaderboardManager>().getLeaderboards(success, failure);
        wait(1);
        EXPECT_EQ(answers, 2);
        EXPECT_TRUE(outcome["leaderboards"].has("cup"));
        EXPECT_EQ(server().requests("pvp.getEvents").size(), requests);
        EXPECT_EQ(server().requests("ldrbd.getBoards").size(), requests);
    }
}

TEST_F(ContestClients, a_score_is_sent_for_whoever_is_in_a_group_and_shows_at_once) {
    auto& versus = of<gs::PVPEventManager>();
    versus.getEvents(success, failure);
    EXPECT_FALSE(lastSent("pvp.getEvents").isNothing());
    answer("pvp.getGroup", R"({"group": {"id": "g"}})");
    answer("pvp.updateScore", R"({"error": 5})");
    versus.updateScore("pie", success, failure);
    // No group has been fetched yet, so the update goes out without a score.
    EXPECT_FALSE(lastSent("pvp.updateScore")["p"].has("clientScore"));
    for (const char* id : {"pie", "odd"}) versus.getGroup(id, success, failure);
    wait(1);
    // "odd" has a group by now, but its expression yields no value, so the score is left out
    // again.
    versus.updateScore("odd", success, failure);
    EXPECT_FALSE(lastSent("pvp.updateScore")["p"].has("clientScore"));
    // The returned value already holds 1 + 1 = 2 before the server has replied. Its error then
    // reaches the failure callback, and the cached group survives it.
    EXPECT_EQ(versus.updateScore("pie", success, failure)["group"]["users"][versus.userId()]["currentVal"],
              2);
    wait(1);
    EXPECT_EQ(outcome, "InvalidEventError");
    EXPECT_EQ(versus.getCachedInfo("pie")["group"]["id"], "g");
}

TEST_F(ContestClients, each_boards_score_goes_with_its_own_expression) {
    auto& boards = of<gs::LeaderboardManager>();
    // The boards must be loaded first, as their expressions come with the list.
    boards.getLeaderboards(success, failure);
    wait(1);
    boards.updateUserLeaderboards({"cup", "plain"}, success, failure);
    // "cup" sends 3 * 3 = 9; a board without an expression is sent as null and not left out.
    EXPECT_EQ(lastSent("ldrbd.update")["p"]["scores"], parseJson(R"({"cup": 9, "plain": null})"));
}

}  // namespace
