#include "data/formats/Json.h"
#include "features/social/LocalNotificationsFacebookManager.h"
#include "features/store/platform/FacebookCloudServiceManager.h"
#include "services/device/phone/Phone.h"
#include "services/device/social/NativeFacebook.h"
#include "services/player/User.h"
#include "support/Game.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

constexpr double A_DAY = 86'400;

Facebook& facebook() {
    return Facebook::instance();
}

struct SocialNetwork : testing::Test {
    explicit SocialNetwork(std::string platform = "android")
        : game({.launch = {.language = "en-US", .platform = platform}}) {
        start();
    }

    void start() {
        game.toHub();
        for (const auto& type :
             {SessionEvent::LOGIN, SessionEvent::LOGIN_EXTENDED, SessionEvent::LOGIN_CANCELED,
              SessionEvent::LOGIN_FAILED, SessionEvent::LOGIN_LOST, SessionEvent::LOGOUT})
            probe->on(facebook(), type, [this, type](const SessionEvent& event) {
                events += type.name.text() + event.response["error"].toString() + " ";
            });
        for (const auto& type : {Facebook::INITIALIZED, Facebook::ACTIVATED})
            probe->on(facebook(), type, [this, type] { events.append(type.name.text()).append(" "); });
        facebook().init("1001", game.stage());
        EXPECT_EQ(heard(), "fbNEXInitialized ");
    }
    std::string heard() {
        game.wait(0.2);
        return std::exchange(events, {});
    }
    std::string logIn(const char* choice = "login") {
        game.phone().willAnswer("login", choice);
        facebook().loginWithReadPermissions({"user_friends"});
        return heard();
    }
    std::string returnAfter(double seconds) {
        game.runtime().enterBackground();
        game.runtime().step(seconds);
        game.runtime().enterForeground();
        return heard();
    }
    // Passes a callback to `asking`, and returns the value that the callback gets.
    Value answerOf(const std::function<void(std::function<void(const Value&)>)>& asking) {
        Value answers;
        asking([&answers](const Value& answer) { answers.add(answer); });
        game.wait(0.2);
        EXPECT_EQ(answers.size(), 1u);
        return answers[0];
    }

    test::Game game;
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
    std::string events;
};

TEST_F(SocialNetwork, a_login_needs_the_network_and_the_players_yes_and_outlives_the_run) {
    game.server().trouble("favicon.ico", test::Status{503});
    facebook().loginWithReadPermissions();
    EXPECT_EQ(heard(), "LOGIN_FAILEDConnection unreachable ");
    EXPECT_THAT(game.phone().calls("loginWithReadPermissions"), IsEmpty());
    EXPECT_EQ(logIn("cancel"), "LOGIN_CANCELED ");
    EXPECT_FALSE(facebook().isSessionValid());

    game.phone().tellTwice();
    facebook().limitedLoginWithPermissions("nonce", {"email"});
    EXPECT_EQ(heard(), "");
    EXPECT_EQ(returnAfter(1), "") << "no refresh while the sheet is open";
    game.press("PhoneSheet/login");
    EXPECT_EQ(heard(), "LOGIN ");
    EXPECT_EQ(game.phone().calls("limitedLoginWithPermissions").at(0),
              parseJson(R"([["email"], "nonce", null])"));

    const std::string id = facebook().userId();
    Phone::script().tellsTwice = false;
    game.restart();
    start();
    EXPECT_TRUE(facebook().isSessionValid() && facebook().limitedLogin());
    EXPECT_EQ(answerOf([](auto then) { facebook().api("/me", then); })["id"], id);
    EXPECT_THAT(facebook().permissions(), ElementsAre("email"));
    facebook().logout();
    EXPECT_EQ(heard(), "LOGOUT ");
    EXPECT_EQ(facebook().accessToken(), "");
}

TEST_F(SocialNetwork, a_return_refreshes_the_token_once_also_after_a_login_that_broke) {
    EXPECT_EQ(logIn(), "LOGIN ");
    facebook().init("1001", game.stage());
    EXPECT_EQ(heard(), "fbNEXInitialized ");
    game.phone().fail("loginWithPublishPermissions");
    facebook().loginWithPublishPermissions({"publish"});
    EXPECT_THAT(heard(), testing::StartsWith("LOGIN_FAILED"));
    EXPECT_EQ(game.phone().calls("loginWithPublishPermissions").at(0)[1], 1);
    EXPECT_EQ(returnAfter(A_DAY), "LOGIN_EXTENDED fbNEXActivated ");
    EXPECT_EQ(returnAfter(61 * A_DAY), "LOGIN_LOST fbNEXActivated ");
}

TEST_F(SocialNetwork, arguments_are_sorted_by_their_kind_or_refused) {
    const auto one = [](const Value&) {};
    const Value params = parseJson(R"({"a": 1})");
    facebook().api("/me", one);
    facebook().api("me", params, one, "post");
    facebook().api("me", Value(0), "post");
    facebook().api("me", Value(nullptr), [] {});
    EXPECT_THAT(game.phone().calls("graph"), ElementsAre(parseJson(R"(["me", {}, "GET", null])"),
                                                         parseJson(R"(["me", {"a": 1}, "POST", null])"),
                                                         parseJson(R"(["me", {}, "GET", null])"),
                                                         parseJson(R"(["me", {}, "GET", null])")));

    const std::pair<std::function<void()>, const char*> refused[] = {
        {[] { facebook().api("", [] {}); }, R"("path" is a requierd parameter)"},
        {[] { facebook().api("me", "get", "post"); }, "Invalid argument passed to Facebook.api(): post"},
        {[] {
             facebook().api("me", Value::array({1, 2}));
         },
         "Invalid argument passed to Facebook.api(): 1,2"},
        {[] { facebook().api("me", [] {}); },
         "Invalid callback, should receive one argument (response:Object) instead of 0"},
        {[] { facebook().ui({}); }, R"("params" must not be null)"},
        {[&] { facebook().ui(params); }, R"("method" is a required parameter)"},
        {[] { facebook().ui(Value().set("method", "share_open_graph")); },
         "share_open_graph method is no longer supported"},
        {[&] { facebook().ui(Value().set("method", "feed"), one); },
         "Invalid callback, should receive two arguments (status:uint, error:Object) instead of 1"},
        {[] { facebook().loginWithPublishPermissions({}); },
         R"("loginWithPublishPermissions" must receive at least one permission)"},
        {[] { facebook().limitedLoginWithPermissions(""); },
         R"("limitedLoginWithPermissions" requires a valid nonce value)"},
    };
    for (const auto& [attempt, message] : refused)
        EXPECT_THAT(attempt, testing::ThrowsMessage<ArgumentError>(testing::StrEq(message)));
}

TEST_F(SocialNetwork, a_request_names_its_recipients) {
    const auto request = [this] {
        return answerOf([](auto then) {
            facebook().ui(parseJson(R"({"method": "game_request", "to": "7,8"})"),
                          [then](const Value& status, const Value& result) {
                              then(Value(result).set("status", status));
                          });
        });
    };
    EXPECT_EQ(request()["status"], Facebook::DIALOG_FAILED);
    logIn();
    for (const char* choice : {"cancel", "send"}) game.phone().willAnswer("request", choice);
    EXPECT_EQ(request()["status"], Facebook::DIALOG_CANCELED);
    EXPECT_EQ(request()["to"], Value::array({"7", "8"}));
}

TEST(SocialAddresses, give_their_parameters) {
    for (const auto& [url, expected] :
         {std::pair{"x?a=1&b=2#c=3&b=4", R"({"a": "1", "b": "4", "c": "3"})"},
          {"x?ids%5B0%5D=u&ids[1]=v&bare&a=b=c", R"({"ids": ["u", "v"]})"},
          {"x#a=1%262%20%zz%", R"({"a": "1&2 %zz%"})"},
          {"x?n[0]=u&n[99999999999]=v", R"({"n": {"0": "u", "99999999999": "v"}})"},
          {"x", "{}"}})
        EXPECT_EQ(responseFromUrl(url), parseJson(expected)) << url;
}

struct SocialNetworkOnADesktop : SocialNetwork {
    SocialNetworkOnADesktop() : SocialNetwork("desktop") {}
};

TEST_F(SocialNetworkOnADesktop, is_reached_through_the_web_client) {
    const auto me = [](auto then) { facebook().api("me", then); };
    EXPECT_EQ(logIn("cancel"), "LOGIN_FAILED ");
    EXPECT_TRUE(answerOf(me).has("error"));
    EXPECT_EQ(logIn(), "LOGIN ");
    EXPECT_TRUE(answerOf(me).has("id"));
    EXPECT_THROW(facebook().ui(Value().set("method", "feed")), std::runtime_error);
    EXPECT_EQ(answerOf([](auto then) {
                  facebook().gamingServices().cloudGames.scheduleLocalNotification({"", "", "", 0}, then);
              }),
              Value::object());

    game.restart();
    EXPECT_THROW(facebook().applicationId(), std::runtime_error);
    start();
    EXPECT_TRUE(facebook().isSessionValid());
    EXPECT_EQ(returnAfter(61 * A_DAY), "");
    EXPECT_FALSE(facebook().isSessionValid());
}

// ---- cloud games ----

TEST(CloudNotifications, name_all_that_is_wrong_with_them) {
    const std::string body(10, 'b');
    const std::pair<LocalNotification, std::string> cases[] = {
        {{std::string(29, 't') + "é", body, "uri", 864'000.9}, ""},
        {{std::string(31, 't'), body, "uri", 864'001},
         "Invalid title length. Current: 31. Valid: [1, 30],Wrong timeInterval value: 864001"},
        {{"", "short", "", 60},
         "Missing title,Invalid title length. Current: 0. Valid: [1, 30],Invalid body length. Current: 5. "
         "Valid: [10, 180],Missing mediaUri"},
        {{"t", body, "uri", 0}, "Wrong timeInterval value: 0"},
        {{"t", body, "uri", -1, std::string(999, 'p')},
         "Wrong timeInterval value: 4294967295,Invalid payload length. Current: 1001. Valid: [0, 1000]"},
    };
    for (const auto& [notification, errors] : cases)
        EXPECT_EQ(notification.validate()["errors"].toString(), errors);
}

TEST_F(SocialNetwork, cloud_reminders_reach_the_phone_only_in_the_cloud_mode) {
    const LocalNotificationDef hearts{.id = "hearts", .textTitle = "rating_title", .textBody = "rating_body"};
    const auto remind = [&](FacebookCloudServiceManager& cloud, rt::Milliseconds in) {
        cloud.injectDependencies(Singleton::servicesManager());
        cloud.init();
        rt::make<LocalNotificationsFacebookManager>(cloud, LocalNotificationConfigVO::get(), test::bus())
            ->scheduleNotification(hearts, rt::now() + in);
        return game.phone().calls("gg_cg_scheduleLocalNotification");
    };
    EXPECT_THAT(remind(Singleton::facebookCloudServiceManager(), 30'900), IsEmpty());
    EXPECT_FALSE(facebook().gamingServices().cloudGames.initialized());
    EXPECT_EQ(Singleton::user().getNotificationVolume("hearts"), 1);

    const auto cloud = rt::make<FacebookCloudServiceManager>(FacebookCloudServiceManager::Support::On);
    EXPECT_THAT(remind(*cloud, -1000), IsEmpty());
    EXPECT_TRUE(
        game.complainedOf("Facebook Cloud Notification <Error> {\"type\":\"INVALID_LOCAL_NOTIFICATION\""));
    EXPECT_EQ(remind(*cloud, 30'900).at(0)[0]["timeInterval"], 30);
}

TEST_F(SocialNetwork, a_cloud_purchase_waits_until_it_is_consumed_and_an_advert_pays_once) {
    const CloudGames& cloud = facebook().gamingServices().cloudGames;
    EXPECT_TRUE(answerOf([&](auto then) { cloud.iap.onReady(then); }).has("error"));
    cloud.init();
    game.phone().tellTwice();
    game.phone().willAnswer("payment", "pay");
    const Value bought = answerOf([&](auto then) { cloud.iap.purchase("coins_1", then); });
    const auto waiting = [&](auto then) { cloud.iap.getPurchases(then); };
    EXPECT_EQ(answerOf(waiting)["0"]["productID"], "coins_1");
    EXPECT_FALSE(answerOf([&](auto then) {
                     cloud.iap.consumePurchase(bought["purchaseToken"].text(), then);
                 }).has("error"));
    EXPECT_TRUE(answerOf(waiting).empty());

    for (const auto& [choice, fails] : {std::pair{"close", true}, {"done", false}}) {
        game.phone().willAnswer("advert", choice);
        EXPECT_EQ(answerOf([&](auto then) { cloud.ads.showRewardedVideo("hearts", then); }).has("error"),
                  fails);
    }
}

}  // namespace
