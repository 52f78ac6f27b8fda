#include "data/formats/Json.h"
#include "features/social/SocialInterface.h"
#include "services/analytics/TrackingManager.h"
#include "services/device/HostMachine.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/SignIn.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs, testing::StartsWith;
using Outcome = FacebookManager::Outcome;

struct Account : testing::Test {
    explicit Account(std::string platform = "android")
        : game({.launch = {.language = "en-US", .platform = std::move(platform)}}) {
        game.toHub(12);
    }

    static FacebookManager& facebook() { return FacebookManager::instance(); }
    static Friends& friends() { return SocialDataManager::instance().friends(); }

    // Signs in as a connect button does, and returns all outcomes that the callback got.
    std::vector<Outcome> connect(double seconds = 10, bool quiet = true) {
        outcomes.clear();
        facebook().loginWithCallback({.source = "social_connect_from_a_test", .quiet = quiet},
                                     [this](Outcome outcome) { outcomes.push_back(outcome); });
        game.wait(seconds);
        return outcomes;
    }
    void signOut() {
        facebook().logoutWithCallback([this](Outcome outcome) { outcomes.push_back(outcome); });
        game.wait(1);
        game.press("GenericPopup/okButton");
        game.wait(1);
    }

    test::Game game;
    std::vector<Outcome> outcomes;
};

TEST_F(Account, every_end_of_a_login_is_told_once_and_leaves_the_next_one_free) {
    struct Case {
        const char* what;
        std::function<void(Phone&)> prepare;
        Outcome outcome;
        double seconds;
    };
    const Case cases[] = {
        {"cancelled", [](Phone& phone) { phone.willAnswer("login", "cancel"); }, Outcome::SocialLoginCanceled,
         6},
        {"failed", [](Phone& phone) { phone.willAnswer("login", "fail"); }, Outcome::SocialLoginFailed, 6},
        {"never answered", [](Phone& phone) { phone.ignore("loginWithReadPermissions"); },
         Outcome::SocialLoginFailed, 61},
        {"broken", [](Phone& phone) { phone.fail("loginWithReadPermissions"); }, Outcome::SocialLoginFailed,
         6},
        {"without a profile",
         [](Phone& phone) {
             phone.willAnswer("login", "login");
             phone.fail("graph");
         },
         Outcome::SocialLoginFailed, 6},
        {"good", [](Phone& phone) { phone.willAnswer("login", "login"); }, Outcome::SocialReady, 6}};
    for (const Case& one : cases) {
        one.prepare(game.phone());
        EXPECT_THAT(connect(one.seconds), ElementsAre(one.outcome)) << one.what;
        EXPECT_EQ(facebook().connected(), one.outcome == Outcome::SocialReady) << one.what;
        EXPECT_EQ(Singleton::gs().socialId().empty(), one.outcome != Outcome::SocialReady) << one.what;
        Phone::script().failing.clear();
        Phone::script().ignored.clear();
        game.wait(2);
        if (one.outcome == Outcome::SocialLoginFailed) game.press("NetworkUnavailablePopup/okButton");
        game.wait(1);
    }
}

TEST_F(Account, a_player_may_take_minutes_to_log_in) {
    EXPECT_THAT(connect(150), IsEmpty());
    game.press("PhoneSheet/login");
    game.wait(5);
    EXPECT_THAT(outcomes, ElementsAre(Outcome::SocialReady));
    EXPECT_FALSE(game.shows("NetworkUnavailablePopup"));
}

TEST_F(Account, a_login_is_announced_in_this_order) {
    std::vector<std::string> heard;
    const auto probe = rt::make<test::Probe>();
    for (const auto& event : {SocialEventType::LOGIN, SocialEventType::READY})
        probe->on(facebook(), event, [&heard, event] { heard.emplace_back(event.name.text()); });
    probe->on(test::bus(), rt::Message<>{"fbConnectPopupClose"}, [&heard] { heard.emplace_back("closed"); });
    game.phone().willAnswer("login", "login");
    facebook().loginWithCallback({.source = "social_connect_from_a_test"},
                                 [&heard](Outcome) { heard.emplace_back("answer"); });
    EXPECT_THAT(connect(0), ElementsAre(Outcome::None)) << "one login at a time";
    game.wait(8);
    EXPECT_THAT(heard, ElementsAre("socialLogin", "answer", "socialReady"));
    EXPECT_TRUE(game.showsText("You're connected"));
    game.press("okButton");
    game.wait(1);
    EXPECT_EQ(heard.back(), "closed");

    std::vector<std::string> reported;
    probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const Value& event) {
        if (event.has("social_ref")) reported.push_back(event["social_ref"].toString());
    });
    facebook().refresh();
    game.wait(1);
    EXPECT_THAT(reported, ElementsAre("auto_connect"));

    EXPECT_THAT(connect(1), IsEmpty());
    game.press("containerButton");
    game.wait(1);
    EXPECT_THAT(outcomes, ElementsAre(Outcome::None)) << "connected already";
}

TEST_F(Account, signing_out_and_in_keeps_the_progress_and_forgets_the_friends_meanwhile) {
    game.phone().alwaysAnswer("login", "login");
    const Value levels = Singleton::gs().state()["levels"];
    EXPECT_THAT(connect(), ElementsAre(Outcome::SocialReady));
    const std::string id = Singleton::gs().socialId();
    EXPECT_THAT(id, StartsWith("fb"));
    EXPECT_THAT(friends().getFriends(), SizeIs(10));

    signOut();
    EXPECT_EQ(Singleton::gs().socialId(), "");
    game.restart();
    game.toHub(12);
    EXPECT_THAT(friends().getFriends(), IsEmpty());

    EXPECT_THAT(connect(), ElementsAre(Outcome::SocialReady));
    EXPECT_EQ(Singleton::gs().socialId(), id);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 12);
    EXPECT_EQ(Singleton::gs().state()["levels"], levels);
    game.restart();
    game.toHub(12);
    EXPECT_TRUE(facebook().connected());
    EXPECT_THAT(friends().getFriends(), SizeIs(10));
}

TEST_F(Account, a_permission_that_is_refused_costs_nothing_else) {
    game.phone().willAnswer("login", "loginAlone");
    connect();
    EXPECT_THAT(friends().getFriends(), IsEmpty());
    Value refusal;
    facebook().getFriends({}, [&](const Value& why) { refusal = why; });
    EXPECT_EQ(refusal, parseJson(R"({"response": "permissions denied"})"));

    std::string told;
    for (const char* choice : {"deny", "allow"}) {
        game.phone().willAnswer("login", choice);
        facebook().checkReadPermissions([&](const Value&) { told += "yes "; },
                                        [&](const Value&) { told += "no "; });
        game.wait(2);
        EXPECT_TRUE(facebook().connected());
    }
    EXPECT_EQ(told, "no yes ");
    EXPECT_THAT(friends().getFriends(), SizeIs(10));
}

TEST_F(Account, a_session_that_ran_out_is_renewed_without_signing_out) {
    game.phone().alwaysAnswer("login", "login");
    connect();
    const std::string id = Singleton::gs().socialId();
    EXPECT_FALSE(facebook().showReconnectPopup());
    game.runtime().enterBackground();
    game.runtime().step(61 * 86'400);
    game.runtime().enterForeground();
    game.wait(1);
    EXPECT_TRUE(facebook().connected() && !facebook().isSessionValid());

    EXPECT_TRUE(facebook().showReconnectPopup());
    game.press("FacebookReconnectPopup/connectButton");
    EXPECT_TRUE(game.waitUntil([] { return facebook().isSessionValid(); }));
    game.wait(2);
    EXPECT_EQ(Singleton::gs().socialId(), id);
}

TEST_F(Account, a_token_stays_in_memory) {
    game.phone().willAnswer("login", "login");
    connect();
    const std::string token = Singleton::gs().getIdentifier("fbAccessToken").toString();
    EXPECT_FALSE(token.empty());
    game.restart();
    EXPECT_NE(Singleton::gs().getIdentifier("fbAccessToken"), token);
}

// ---- each platform has its own library ----

struct AccountOn : Account, testing::WithParamInterface<const char*> {
    AccountOn() : Account(GetParam()) {}
};

TEST_P(AccountOn, a_player_signs_in_and_finds_friends) {
    game.phone().willAnswer("login", "login");
    const int before = Singleton::user().getCurrencyBalance("coins");
    EXPECT_THAT(connect(), ElementsAre(Outcome::SocialReady));
    EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), before + 25) << "as each button promises";
    EXPECT_THAT(Singleton::gs().socialId(), StartsWith("fb"));
    EXPECT_THAT(friends().getFriends(), SizeIs(10));
    EXPECT_EQ(friends().getFriend("70001").name, "Pimble");
    signOut();
    EXPECT_FALSE(facebook().connected());
    EXPECT_THAT(outcomes, ElementsAre(Outcome::SocialReady, Outcome::SocialLogout));

    for (const bool signsIn : {false, true}) {
        if (signsIn) {
            game.phone().willAnswer("login", "login");
            connect();
        }
        game.restart();
        game.toHub(12);
        game.wait(5);
        EXPECT_EQ(facebook().connected(), signsIn);
        EXPECT_THAT(friends().getFriends(), SizeIs(signsIn ? 10 : 0));
    }
}

INSTANTIATE_TEST_SUITE_P(Every, AccountOn, testing::Values("android", "amazon", "ios", "desktop", "web"),
                         [](const auto& info) { return std::string(info.param); });

}  // namespace
