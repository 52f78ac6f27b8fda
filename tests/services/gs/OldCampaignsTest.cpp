// The older client for campaigns. The server offers several, and the client chooses among them.
#include "data/formats/Json.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/oldcrm/VantorCRMManager.h"
#include "support/Services.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;

namespace {

struct OldCampaigns : testing::Test, test::Services {
    // The manager is one shared instance, so what it learned from an earlier fetch is still there
    // at the next one.
    static VantorCRMManager& old() { return VantorCRMManager::instance(); }

    // Fetches the campaigns, and returns "success" or "failure".
    std::string fetch(const char* campaigns) {
        wait(1);
        // The server's answer, the address and both listeners are in place before init starts the
        // fetch.
        server().content("old_campaigns", campaigns);
        Singleton::gameConfig().descriptor.set({"oldCampaignsUrls", "LIVE"},
                                               "https://hollowmere.example/old/crm");
        test::Recorder ear;
        ear.probe->on(old(), VantorCRMEvent::INIT_SUCCESS, [&] { ear.heard.push_back("success"); });
        ear.probe->on(old(), VantorCRMEvent::INIT_FAILURE, [&] { ear.heard.push_back("failure"); });
        old().init({.gameId = "test",
                    .userId = Singleton::gs().clientId(),
                    .version = "2",
                    .timeout = 1000,
                    .additionalParams = Value::object({{"day", 3}})});
        wait(3);
        // The printed list shows how many events came as well as which: { "success" } means
        // exactly one success and no failure.
        return testing::PrintToString(ear.heard);
    }
    // Asking is not free of effects: each campaign returned counts towards its limit for the
    // session. Without a fitting campaign the text is empty.
    static std::string next(const char* trigger = "t") {
        return old().checkForEvent(trigger)["_id"].toString();
    }
    std::vector<test::TestServer::Heard> heard(std::string_view operation) {
        // Works on a copy, so the server's own record stays whole. The order is kept, which makes
        // back() the latest request of that kind.
        auto all = server().requests();
        std::erase_if(all, [&](const auto& request) {
            return !request.name.starts_with("old/") || !request.name.ends_with(operation);
        });
        return all;
    }
};

}  // namespace

TEST_F(OldCampaigns, are_fetched_chosen_and_reported) {
    EXPECT_THROW(old().checkForEvent("t"), rt::LoadError);
    EXPECT_EQ(fetch(R"({"t": [{"_id": "a", "type": "sale", "actionId": 7, "maxTimesShown": 2}, {"_id": "b"}],
                        "u": [{"_id": "c", "actionId": 7}, {"_id": "d"}], "__carousel__": [{"speed": 3}]})"),
              R"({ "success" })");
    EXPECT_EQ(heard("check").back().request.query["day"], "3");
    const Value sale = old().checkForEvent("t");
    EXPECT_EQ(sale["eventTypeId"], "t");
    old().markEventShown(sale);
    old().markEventCompletion(sale);
    wait(1);
    // Both bodies are joined into one text, "id=a" from the first request and "actionId=7" from
    // the second.
    EXPECT_EQ(heard("seen").back().request.body + " " + heard("mark").back().request.body, "id=a actionId=7");
    // Completing the sale settled action 7, so c, which has the same action, drops out and d
    // remains.
    const Value rest = old().checkForEvents("u");
    EXPECT_EQ(rest, parseJson(R"({"carousel": {"speed": 3}, "events": [{"_id": "d", "eventTypeId": "u"}]})"));
    EXPECT_EQ(next("none"), "");

    // One showing of a now reaches its new limit of 1, and e carries the completed action 7.
    fetch(R"({"t": [{"_id": "a", "maxTimesShown": 1}, {"_id": "e", "actionId": 7}, {"_id": "f"}]})");
    EXPECT_EQ(next(), "f");  // the server remembers the other two
}

TEST_F(OldCampaigns, come_as_often_in_a_run_as_they_may) {
    fetch(
        R"({"t": [{"_id": "thrice", "timesPerSession": 3}], "once": [{"_id": "a", "startTime": 9e9}, {"_id": "b"}],
              "rests": [{"_id": "c", "timesPerSession": -1, "cooldown": 60}]})");
    // The fourth call yields nothing, and the joined text is the same in whatever order the calls
    // run.
    EXPECT_EQ(next() + next() + next() + next(), "thricethricethrice");
    // The start of a lies far in the future, and b, which names no limit, comes once.
    EXPECT_EQ(next("once") + next("once"), "b");
    EXPECT_EQ(next("rests"), "c");
    // A limit of -1 leaves only the cooldown of 60: nothing after 30, but c again after 30 more.
    wait(30);
    EXPECT_EQ(next("rests"), "");
    wait(30);
    EXPECT_EQ(next("rests"), "c");
}

TEST_F(OldCampaigns, are_missing_after_one_word_if_the_fetch_fails) {
    const auto check = [] { return "old/crm/test/" + Singleton::gs().clientId() + "/check"; };
    wait(1);
    // The list needs its type spelled out because its elements are of different types. The late
    // answer takes 2000, beyond the timeout of 1000 given to init.
    for (const test::Trouble& trouble :
         std::initializer_list<test::Trouble>{test::Status{404}, test::Garbled{"[1"}, test::Late{2000}}) {
        server().trouble(check(), trouble);
        EXPECT_EQ(fetch("{}"), R"({ "failure" })");
        EXPECT_THROW(old().checkForEvent("t"), rt::LoadError);
    }
}
