#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/notifications/NotificationsManager.h"
#include "features/rewards/Rewards.h"
#include "services/bus/NotificationType.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/phone/Phone.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/SignIn.h"
#include "support/TestServer.h"

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

constexpr double HOUR = 3'600'000;
constexpr rt::Milliseconds SIX_IN_THE_EVENING = 1'800'036'000'000;

struct Owner : test::Game {
    explicit Owner(std::string_view documents = "{}", std::string platform = "android")
        : Game(optionsOf(parseJson(documents), platform)) {
        toHub();
        phone().alwaysAnswer("notification", "");
    }

    static test::GameOptions optionsOf(const Value& documents, const std::string& platform) {
        test::GameOptions options{.ground = {.now = SIX_IN_THE_EVENING},
                                  .launch = {.language = "en-US", .platform = platform}};
        for (const auto& [name, document] : documents.members()) options.documents[name] = document;
        return options;
    }

    // The delays in hours of all reminders that are planned when the player leaves.
    std::vector<double> leaveAndReturn() {
        runtime().enterBackground();
        planned = Singleton::vantorMobile().scheduledLocalNotifications();
        std::vector<double> hours;
        for (const Value& n : planned)
            hours.push_back(std::round((n["fireDate"].toDouble() - double(rt::now())) / HOUR * 10) / 10);
        runtime().enterForeground();
        EXPECT_THAT(Singleton::vantorMobile().scheduledLocalNotifications(), IsEmpty());
        return hours;
    }

    std::vector<Value> planned;
};

// A configuration for the older planner. Each reminder has a delay in hours, and further members as JSON.
std::string olderPlan(std::initializer_list<std::pair<double, const char*>> entries) {
    Value document;
    for (const auto& [hours, more] : entries) {
        const std::string id = "n" + std::to_string(document.size());
        document.set(id, parseJson(more)
                             .set("active", 1)
                             .set("id", id)
                             .set("text", "notif_wheel")
                             .set("schedule_time", hours * HOUR));
    }
    return rt::toJson(Value().set("OriginalLocalNotificationConfig", document));
}

TEST(Reminders, whoever_has_the_wheel_is_told_of_it_a_day_later) {
    Owner player;
    player.toHub(9);
    EXPECT_THAT(player.leaveAndReturn(), ElementsAre(24));
}

TEST(Reminders, empty_hearts_are_told_of_when_they_are_full_again) {
    Owner player;
    EXPECT_THAT(player.leaveAndReturn(), IsEmpty());
    for (int heart = 0; heart < 5; ++heart) Singleton::lifeManager().spendALife();
    EXPECT_THAT(player.leaveAndReturn(), ElementsAre(0.4));
    EXPECT_FALSE(player.shows("PhoneSheet"));

    player.runtime().enterBackground();
    player.runtime().step(1600);
    player.runtime().enterForeground();
    EXPECT_TRUE(player.waitFor("PhoneSheet/open"));
    EXPECT_TRUE(player.showsText("hearts are full"));
}

TEST(Reminders, closing_the_window_is_leaving) {
    for (const std::string newer : {"false", "true"}) {
        Owner player(R"({"FeaturesConfig": {"notification_revamp_enable": )" + newer + "}}");
        for (int heart = 0; heart < 5; ++heart) Singleton::lifeManager().spendALife();
        player.restart(1600);
        player.pressPlay();
        EXPECT_TRUE(player.waitFor("PhoneSheet/open")) << newer;
        EXPECT_TRUE(player.showsText("hearts are full")) << newer;
    }
}

// While a level is open, a win can still give its heart back, so no reminder counts the heart as missing.
// Once the window is closed, the heart has to grow back.
TEST(Reminders, a_heart_that_a_level_holds_is_told_of_only_if_the_window_closes_over_it) {
    for (const auto& [newer, isMinimised] :
         {std::pair{"false", false}, {"false", true}, {"true", false}, {"true", true}}) {
        const std::string document = R"({"FeaturesConfig": {"notification_revamp_enable": )";
        test::Player player(Owner::optionsOf(parseJson(document + newer + "}}"), "android"));
        player.toHub();
        player.phone().alwaysAnswer("notification", "");
        player.enterFromTheHub();
        player.swipeOnce();
        ASSERT_EQ(Singleton::lifeManager().numLife(), 4);
        player.runtime().enterBackground();
        player.runtime().step(1600);
        player.runtime().enterForeground();
        player.wait(2);
        EXPECT_FALSE(player.shows("PhoneSheet")) << newer;

        if (isMinimised) player.runtime().enterBackground();
        player.restart(1600);
        player.pressPlay();
        EXPECT_TRUE(player.waitFor("PhoneSheet/open")) << newer << isMinimised;
        EXPECT_TRUE(player.showsText("hearts are full")) << newer << isMinimised;
    }
}

TEST(Reminders, are_read_before_home_opens_what_they_speak_of) {
    Owner player;
    player.toHub(9);
    player.restart(2 * 86'400);
    player.pressPlay();
    ASSERT_TRUE(player.waitFor("PhoneSheet/dismiss"));
    EXPECT_FALSE(player.waitToSee("DailyWheelPopup", 4));
    player.press("PhoneSheet/dismiss");
    EXPECT_TRUE(player.waitToSee("DailyWheelPopup"));
}

TEST(Reminders, the_older_planner_keeps_its_gap_its_caps_and_the_coming_night) {
    const std::pair<std::string, std::vector<double>> CASES[] = {
        {olderPlan({{2.5, "{}"}, {2, R"({"priority": 1})"}, {3.5, "{}"}}), {2, 3.5}},
        {olderPlan({{2, "{}"}, {2.5, R"({"restrictions": {"timeBetweenNotifications": 0}})"}}), {2, 2.5}},
        {olderPlan({{3, "{}"}, {5, "{}"}, {13, "{}"}, {15, "{}"}, {29, "{}"}}), {3, 15, 29}},
        {olderPlan({{1, R"({"level": 2})"}, {3, R"({"level": 3})"}}), {1}}};
    for (const auto& [plan, hours] : CASES) EXPECT_EQ(Owner(plan).leaveAndReturn(), hours) << plan;

    Owner player(olderPlan({{1, R"({"volume": 2})"}, {3, "{}"}}));
    for (const std::size_t planned : {2, 2, 1}) EXPECT_EQ(player.leaveAndReturn().size(), planned);
    Singleton::notificationsManager().setDisabled(true);
    player.wait(2);
    player.restart();
    player.toHub();
    EXPECT_THAT(player.leaveAndReturn(), IsEmpty());
}

TEST(Reminders, a_gift_waits_in_the_inbox_until_it_is_claimed_and_no_other_is_believed) {
    Owner player(olderPlan({{1, R"({"reward": {"type": "coins", "amount": 10, "note": "welcome"}})"}}));
    player.leaveAndReturn();
    const Value opened = player.planned.at(0),
                forged = Value(opened).set({"userInfo", "amount"}, 9999).set("fireDate", 1);
    for (const Value& n : {opened, opened, forged})
        Singleton::vantorMobile().send(NotificationEvent::LOCAL_NOTIFICATION, n);

    for (const std::size_t waiting : {1, 0}) {
        player.wait(2);
        player.restart();
        player.toHub();
        const Value inbox = Singleton::user().messages();
        ASSERT_EQ(inbox.size(), waiting);
        for (const auto& [id, message] : inbox.members()) {
            EXPECT_EQ(message["body"], "Welcome back! Here are 10 coins for you.");
            Singleton::rewardGeneralSystem().claim(id, {rewardNamed("coins", 10)}, "social_gift");
        }
    }
    Singleton::vantorMobile().send(NotificationEvent::LOCAL_NOTIFICATION, opened);
    EXPECT_EQ(Singleton::user().messages().size(), 0u);
    for (const char* data : {"{", R"({"typeid": 98})", R"({"typeid": 99})", R"({"typeid": 99})"})
        Singleton::vantorMobile().send(NotificationEvent::REMOTE_NOTIFICATION, Value().set("data", data));
    ASSERT_EQ(Singleton::user().messages().size(), 1u);  // only typeid 99 is a gift, and it came twice
    EXPECT_EQ(Singleton::user().messages().members()[0].value["data"]["amount"], 50);
}

TEST(Reminders, whoever_opens_one_with_a_gift_finds_it_in_the_mail_at_once) {
    Owner player(olderPlan({{1, R"({"reward": {"type": "coins", "amount": 10}})"}}));
    player.toHub(40);
    test::signIn(player);
    player.press("FacebookLivesPopup/exitButton");
    const int before = Singleton::user().getCurrencyBalance("coins");
    player.runtime().enterBackground();
    player.runtime().step(2 * 3600);
    player.server().misbehave([] { return test::Late{3000}; });  // the mail is still being fetched
    player.runtime().enterForeground();
    player.press("PhoneSheet/open");
    player.press("socialTab");
    player.press("FacebookMessageElement/claimButton");
    EXPECT_EQ(Singleton::user().getCurrencyBalance("coins"), before + 10);
}

TEST(Reminders, the_newer_planner_expands_copies_and_gives_only_android_a_title) {
    for (const std::string platform : {"android", "ios"}) {
        Owner player(
            R"({"FeaturesConfig": {"notification_revamp_enable": true}, "LocalNotificationConfig": {"notifications": {
            "back": {"active": 1, "type": "retention", "quantity": 3, "scheduleTimes": [9, 18, 12],
                     "textTitles": ["notif_box_title", "notif_box_title", "notif_box_title"], "textBodies": ["notif_box", "notif_box", "notif_box"]},
            "misspelt": {"active": 1, "type": "lief", "schedule_time": 7200000, "textTitle": "notif_box_title", "textBody": "notif_box"},
            "off": {"type": "retention"}}}})",
            platform);
        for (int time = 0; time < 2; ++time) EXPECT_THAT(player.leaveAndReturn(), ElementsAre(15, 24, 66, 2));
        EXPECT_EQ(player.planned.at(0).has("alertTitle"), platform == "android");
        EXPECT_FALSE(player.planned.at(0).has("imgurl"));
    }
}

TEST(Reminders, a_round_for_the_territory_is_told_of_before_its_end_or_once_won_at_it) {
    Owner player(R"({"FeaturesConfig": {"notification_revamp_enable": true}})");
    EventDef market{.id = "market", .type = "ETT"};
    market.territory.emplace().roundGoals = {{EventGoalDef()}};
    Singleton::eventManager().activate(market);
    const std::tuple<double, bool, std::vector<double>> CASES[] = {
        {5, false, {2}}, {2, false, {1}}, {0.5, false, {}}, {5, true, {5}}};
    for (const auto& [hoursLeft, won, hours] : CASES) {
        UserEventProgressVO::edit(
            "market", [&, left = hoursLeft, goals = std::size_t(won)](UserEventProgressVO& progress) {
                progress.territoryTime = double(rt::now()) + left * HOUR;
                progress.completedGoals.assign(goals, "goal");
            });
        EXPECT_EQ(player.leaveAndReturn(), hours);
    }
}

TEST(Reminders, only_the_older_planner_looks_past_a_free_box_that_is_ready) {
    for (const bool newer : {false, true}) {
        Owner player(R"({"FeaturesConfig": {"notification_revamp_enable": )" + Value(newer).toString() + R"(},
            "LootConfig": {"store": [{"box_id": "tin", "give_free": 1}, {"box_id": "oak, elm", "give_free": 1, "store_position": 1}]},
            "OriginalLocalNotificationConfig": {"box": {"active": 1, "type": "mysteryBox", "text": "notif_box"}},
            "LocalNotificationConfig": {"notifications": {"box": {"active": 1, "type": "mysteryBox", "textTitle": "notif_box", "textBody": "notif_box"}}}})");
        const auto readyIn = [&](const char* box, double hours) {
            Singleton::user().setBoxTimer(box, "give_free", double(rt::now()) + hours * HOUR);
        };
        Singleton::user().setCurrentBoxId(1, 1);
        readyIn("elm", 3);
        EXPECT_EQ(player.leaveAndReturn(), newer ? std::vector<double>() : std::vector{3.0});
        readyIn("tin", 2);
        EXPECT_THAT(player.leaveAndReturn(), ElementsAre(2));
    }
}

TEST(Reminders, a_phone_whose_functions_fail_still_lets_the_game_start_leave_and_return) {
    for (const auto& [platform, newer] : {std::pair{"android", "false"}, {"ios", "true"}}) {
        SCOPED_TRACE(platform);
        Owner player(R"({"FeaturesConfig": {"showATTPopup": true, "notification_revamp_enable": )" +
                         std::string(newer) + "}}",
                     platform);
        for (const char* function :
             {"getSystemInformation", "getSafeAreaInset", "setDisplayCutoutMode", "initSDK",
              "createDefaultNotificationChannel", "registerAppForAdNetworkAttribution",
              "showAdNetworkTrackingConsentDialog", "scheduleLocalNotification",
              "cancelAllLocalNotifications", "setUserId", "setCustomKey"})
            player.phone().fail(function);
        if (platform == std::string("android"))
            player.phone().fail("getDeviceInfo");  // on iOS, a prompt for notifications would open
        player.restart();
        player.toHub();
        Singleton::lifeManager().spendALife();
        test::Recorder ear(NotificationType::DEACTIVATE, NotificationType::ACTIVATE);
        EXPECT_THAT(player.leaveAndReturn(), IsEmpty());
        EXPECT_THAT(ear.heard, ElementsAre("deactivate", "activate"));
    }
}

TEST(Reminders, a_phone_without_device_services_plays_and_plans_nothing) {
    Owner player;
    player.phone().uninstall("com.vantor.mobile");
    player.restart();
    player.toHub();
    Singleton::lifeManager().spendALife();
    EXPECT_THAT(player.leaveAndReturn(), IsEmpty());
}

TEST(Reminders, ios_asks_at_every_start_until_the_player_has_said_yes) {
    test::Game game({.launch = {.language = "en-US", .platform = "ios"}});
    Phone::script().device = {};
    for (const char* button : {"cancelButton", "acceptButton"}) {
        game.press(button);
        game.wait(1);
        game.restart();
    }
    game.toTitle();
    game.wait(1);
    EXPECT_FALSE(game.shows("PushNotificationPopup"));
}

}  // namespace
