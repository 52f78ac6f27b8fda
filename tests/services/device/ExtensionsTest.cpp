/*
 * Runs the game against a scripted phone and checks what comes back through the platform services,
 * from notifications and permissions to crash reports, the help desk and the game account. Most
 * tests share a fixture that brings the game to its hub. A test then prepares the phone's answers
 * or presses the buttons of its sheet, calls a service, and lets time pass so that the callback
 * can run. Callbacks usually append to one string, so its final text proves what arrived, how
 * often and in which order.
 */
#include "data/formats/Json.h"
#include "runtime/touch/Input.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/device/CrashUploader.h"
#include "services/device/GoogleServices.h"
#include "services/device/Helpshift.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/crashes/Crashlytics.h"
#include "services/device/mobile/CustomizationParams.h"
#include "services/device/phone/Phone.h"
#include "support/Game.h"

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;
using Permission = NotificationsPermissionStatus;

struct OnAPhone : testing::Test {
    explicit OnAPhone(std::string platform = "android")
        : game({.launch = {.language = "en-US", .platform = platform}}) {
        game.toHub();
        // The empty answer chooses nothing, so a notification's sheet stays open and a test can
        // press its buttons itself.
        game.phone().alwaysAnswer("notification", "");
    }
    // Looks the singleton up on each call, so that no test keeps a reference across
    // game.restart().
    static VantorMobileWrapper& device() { return Singleton::vantorMobile(); }
    // Dates are in milliseconds: 5 minutes lie 300'000 ahead of now.
    void remindIn(int minutes, const char* words) {
        device().scheduleLocalNotification(
            Value::object({{"fireDate", rt::now() + minutes * 60'000}, {"alertBody", words}}));
    }

    // Declared first, so the game is built before the probe and outlives it.
    test::Game game;
    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
    std::string heard;
};

struct OnIOS : OnAPhone {
    OnIOS() : OnAPhone("ios") {}
};

TEST(Platforms, each_starts_with_the_extensions_that_it_has) {
    // Amazon and iOS have the phone's extensions but no account context; desktop and web have
    // neither. There the model is empty and the safe area has no value at all, which is not the
    // same as an inset of zero.
    for (const auto& [platform, isPhone, hasAccount] : {std::tuple{"android", true, true},
                                                        {"amazon", true, false},
                                                        {"ios", true, false},
                                                        {"desktop", false, false},
                                                        {"web", false, false}}) {
        SCOPED_TRACE(platform);
        test::Game game({.launch = {.language = "en-US", .platform = platform}});
        game.toHub();
        EXPECT_EQ(Singleton::vantorMobile().deviceInfo().deviceModel, isPhone ? "Window" : "");
        EXPECT_EQ(Singleton::vantorMobile().safeAreaInset().has_value(), isPhone);
        EXPECT_EQ(Singleton::service<Helpshift>().initialized(), isPhone);
        EXPECT_EQ(Singleton::service<GoogleServices>().contextAvailable(), hasAccount);
        // Starting without an extension is a normal case and must not be logged as an error.
        EXPECT_THAT(game.complaints(), IsEmpty());
    }
}

TEST_F(OnAPhone, a_notification_that_came_due_shows_on_the_return_and_can_be_opened) {
    probe->on(device(), NotificationEvent::LOCAL_NOTIFICATION,
              [this](const Value& n) { heard += n["alertBody"].toString(); });
    game.runtime().enterBackground();
    remindIn(5, "Hearts are full");
    remindIn(50, "The wheel is ready");
    // 600 seconds are 10 minutes: the reminder set for 5 minutes has come due in the background,
    // the one for 50 has not.
    game.runtime().step(600);
    game.runtime().enterForeground();
    ASSERT_TRUE(game.waitFor("PhoneSheet/open"));
    EXPECT_TRUE(game.showsText("Hearts are full"));
    EXPECT_FALSE(game.showsText("The wheel is ready"));
    game.press("PhoneSheet/open");
    game.wait(0.1);
    EXPECT_EQ(heard, "Hearts are full");
    // Opening the sheet does more than send the event: the notification is also kept, marked as
    // one that opened the app.
    EXPECT_EQ(device().openingNotifications().at(0)["openApp"], true);
}

TEST_F(OnAPhone, the_sheet_answers_while_the_game_is_locked_and_escape_is_its_last_choice) {
    // Locks the game's own input. The sheet has to answer all the same, and the last check of the
    // test makes sure that it did not lift the lock to do so.
    probe->lockInput();
    const auto askTwo = [this] {
        device().showNativePopup("Really?", "Think.", {"Yes", "No"},
                                 [this](const Value& response) { heard += response.toString(); });
    };
    askTwo();
    game.press("PhoneSheet/Yes");
    game.wait(0.1);
    askTwo();
    game.wait(0.1);
    // The response is the index of the choice: Yes gave 0, and the Back key stands for the last
    // choice, No, which gives 1. The callback must run once per popup even after tellTwice; a
    // second run would make the text "011".
    game.phone().tellTwice();
    game.press(rt::Key::Back);
    game.wait(0.1);
    EXPECT_EQ(heard, "01");
    EXPECT_FALSE(game.shows("PhoneSheet"));
    EXPECT_TRUE(game.runtime().input().locked());
}

TEST_F(OnAPhone, the_first_choice_waits_for_its_countdown) {
    game.phone().ask({.kind = "advert", .choices = {"open", "close"}, .countdown = 2},
                     [this](const Answer& answer) { heard += answer.choice; });
    // Too early: the countdown of 2 seconds has just begun, so this press is ignored and the sheet
    // stays. The same press after the wait is accepted.
    game.press("PhoneSheet/open");
    game.wait(2);
    EXPECT_EQ(heard, "");
    game.press("PhoneSheet/open");
    EXPECT_EQ(heard, "open");
}

TEST_F(OnAPhone, the_leave_to_notify_is_remembered_and_brings_a_push_token) {
    // Empties the scripted device, so that no permission from the start of the game is left and
    // the status begins undetermined.
    Phone::script().device = {};
    EXPECT_EQ(device().notificationsPermissionStatus(), Permission::NOT_DETERMINED);
    // The refusal comes first on purpose: it must not keep the second request from asking again
    // and being allowed.
    for (const auto& [choice, status] :
         {std::pair{"deny", Permission::DENIED}, {"allow", Permission::ALLOWED}}) {
        game.phone().willAnswer("permission", choice);
        std::optional<std::pair<Permission, bool>> answer;
        device().requestNotificationsPermission([&](Permission got, const std::string& token) {
            answer = {got, !token.empty()};
        });
        game.wait(0.2);
        // A push token comes with ALLOWED and not with DENIED. An optional that is still empty
        // would fail here too, so this also proves that the callback ran.
        EXPECT_EQ(answer, std::pair(status, status == Permission::ALLOWED));
        // The status is read again after a restart, so it has to have been stored and not merely
        // held in memory.
        game.restart();
        EXPECT_EQ(device().notificationsPermissionStatus(), status);
    }
}

TEST_F(OnAPhone, a_refusal_without_a_rationale_is_no_answer_at_first_and_final_later) {
    // With both calls ignored the phone gives no answer of its own, and the event passed in by
    // hand below is what decides.
    game.phone().ignore("requestNotificationsPermission");
    game.phone().ignore("notificationsAllowed");
    // The same event is read in two ways, depending on what the status file held before the
    // request: with an empty file the player may still be asked later, with "2" the refusal is
    // final.
    for (const auto& [kept, status] :
         {std::pair{"", Permission::NOT_DETERMINED}, {"2", Permission::BLOCKED_FOR_APP}}) {
        device().writeBytes(kept, VantorMobile::NOTIFICATIONS_PERMISSION_STATUS_FILE_PATH);
        std::optional<Permission> answer;
        device().requestNotificationsPermission([&](Permission got, const std::string&) { answer = got; });
        // Data is JSON text inside JSON, hence the escaped quotes; the handler has to parse twice.
        device().tk3MethodHandler("onEventReceived",
                                  {R"({"Event": "PERMISSION_REQ_FINALIZED", "Data": "{\"status\": 1}"})"});
        EXPECT_EQ(answer, status);
    }
    // A path that climbs out of the storage folder is refused with an exception.
    EXPECT_THROW(device().writeBytes("x", "../outside"), std::runtime_error);
}

TEST_F(OnAPhone, a_text_is_shared_a_permission_given_and_a_reminder_taken_back) {
    probe->on(device(), NativeShareCompletedEvent::ON_FINISHED, [this](const NativeShareCompletedEvent& end) {
        heard += end.activityType + std::to_string(end.shareStatus);
    });
    // Answers are used up in the order in which they were queued: the first share is copied, the
    // second cancelled.
    game.phone().willAnswer("share", "copy");
    game.phone().willAnswer("share", "cancel");
    for (const char* text : {"Come and play", "Never mind"}) {
        device().share("Hollowmere", text, "hollowmere://play", {});
        game.wait(0.2);
    }
    // This is "clipboard" with status 1 from the copy, then an empty activity with status 0 from
    // the cancelled share.
    EXPECT_EQ(heard, "clipboard10");
    // Text and link are joined by a space. The cancelled share has not touched the clipboard.
    EXPECT_EQ(game.runtime().clipboard(), "Come and play hollowmere://play");

    const std::string camera = "android.permission.CAMERA";
    game.phone().willAnswer("permission", "allow");
    EXPECT_FALSE(device().hasPlatformPermission(camera));
    device().requestPlatformPermissions({camera},
                                        [this](const Value& allowed) { heard = allowed.toString(); });
    game.wait(0.2);
    EXPECT_EQ(heard, "true");
    EXPECT_TRUE(device().hasPlatformPermission(camera));

    // Clears what the game itself has scheduled, so that the indexes and counts below concern
    // these two reminders alone.
    device().setScheduledLocalNotifications({});
    remindIn(5, "Hearts are full");
    remindIn(50, "The wheel is ready");
    // Cancelling goes by the notification and not by its position; the later reminder then moves
    // up to index 0.
    device().cancelLocalNotification(device().scheduledLocalNotifications().at(0));
    ASSERT_EQ(device().scheduledLocalNotifications().size(), 1u);
    EXPECT_EQ(device().scheduledLocalNotifications()[0]["alertBody"], "The wheel is ready");
}

TEST_F(OnIOS, tracking_is_asked_about_once) {
    for (int time = 0; time < 2; ++time) {
        device().showAdNetworkTrackingConsentDialog(
            [this](TrackingStatus, const std::optional<AdNetworkEvent>& event) {
                heard += event->analyticsParams["adTrackingStatus"].toString();
            });
        game.wait(0.2);
        // From here on the phone would refuse. The second AUTHORIZED can therefore only come from
        // the remembered first answer.
        game.phone().alwaysAnswer("tracking", "deny");
    }
    EXPECT_EQ(heard, "AUTHORIZEDAUTHORIZED");
    EXPECT_TRUE(device().isTrackingAuthorized());
    EXPECT_EQ(device().registerAdNetworkPurchase()->analyticsParams.size(), 3u);
}

TEST(Links, that_came_before_anybody_listened_reach_the_first_listener_only) {
    test::Ground ground;
    Singleton::gameConfig().descriptor.set("platform", "android");
    VantorMobile& device = Singleton::vantorMobile();
    // Both links arrive while nobody listens and have to be kept.
    for (const char* url : {"a", "b"}) ground.phone().openUrl(url);
    ground.wait(0.1);
    const auto probe = rt::make<test::Probe>();
    std::string first, second;
    device.listenForLinks(probe->scope(), [&](const std::string& url) { first += url; });
    // The first listener has taken the kept links, so this one starts with "c". Links that come
    // later go to both, which gives "abc" and "c".
    device.listenForLinks(probe->scope(), [&](const std::string& url) { second += url; });
    ground.phone().openUrl("c");
    ground.wait(0.1);
    EXPECT_EQ(first + " " + second, "abc c");
}

TEST_F(OnAPhone, channels_and_custom_looks_keep_their_written_forms) {
    // The new channel goes to the end of the list, and its unset fields are left out of the JSON.
    // Another channel exists already, which is why one remains after the deletion.
    device().createNotificationChannel({.id = "news", .name = "News", .groupId = "town"});
    EXPECT_EQ(parseJson(device().getNotificationChannels().back().toJson()),
              parseJson(R"({"channelId": "news", "channelName": "News", "channelGroupId": "town"})"));
    device().deleteNotificationChannel("news");
    EXPECT_EQ(device().getNotificationChannels().size(), 1u);

    CustomizationParams look;
    look.setCollapsedLayout("small");
    look.addCollapsedParam(CustomParamText("title", "Hi"));
    // Setting the layout again replaces the earlier entry and keeps it ahead of the parameters; a
    // second layout entry would break the expected list.
    look.setCollapsedLayout("tiny");
    Value notification;
    look.attachToNotification(notification);
    // The parameters are attached as JSON text, not as a nested value, so they are parsed before
    // the comparison.
    EXPECT_EQ(parseJson(notification["customizationParams"].text()),
              parseJson(R"({"expanded": [], "collapsed": [
        {"type": 0, "id": "layout", "value": "tiny"}, {"type": 2, "id": "title", "value": "Hi"}]})"));
}

TEST_F(OnAPhone, an_error_leaves_a_report_with_the_last_screen_and_tap) {
    game.expectUncaughtErrors();
    // Arriving at the hub has just reported mainMapScreen. A screen that follows so closely is
    // dropped, not delayed.
    Singleton::crashUploader().pushScreenId("tooSoon");
    EXPECT_THAT(game.phone().calls("setCustomKey"),
                testing::Contains(parseJson(R"(["screenID", "mainMapScreen"])")));
    EXPECT_THAT(game.phone().calls("setCustomKey"),
                testing::Not(testing::Contains(parseJson(R"(["screenID", "tooSoon"])"))));
    // After 31 seconds the next screen is accepted again. It starts a new interval, in which
    // tooSoonAgain is dropped like the first one.
    game.wait(31);
    Singleton::crashUploader().pushClickId("Shop", "buy", "coins_1");
    Singleton::crashUploader().pushScreenId("gameMainScreen");
    Singleton::crashUploader().pushScreenId("tooSoonAgain");
    // Thrown from a timer, outside any call made by the test, so that the error reaches the game's
    // handler for uncaught errors.
    probe->after(0, [] { throw std::runtime_error("123456789"); });
    game.wait(0.1);

    const Value report = Phone::kept("crashes")["reports"][0];
    EXPECT_EQ(report["reason"], "123456789");
    // The code is the CRC-32 of the reason, kept as a signed 32-bit number. "123456789" is the
    // usual check input for it and gives 0xcbf43926, which is -873187034 when signed.
    EXPECT_EQ(report["code"], std::int32_t(0xcbf43926));
    EXPECT_EQ(report["productId"], "com.fernlight.hollowmere.gp");
    EXPECT_EQ(report["keys"]["screenID"], "gameMainScreen");
    // The caller passed the place, the button and the article; the uploader added the player's
    // level.
    EXPECT_EQ(report["keys"]["lastClick"], "p: Shop, c: buy, lvl: 2, sku: coins_1");

    Singleton::service<Crashlytics>().crash();
    game.restart();
    // The listener is added after the restart but before the hub, because the event is sent on the
    // way there.
    probe->on(Singleton::service<Crashlytics>(), Crashlytics::CRASH_ON_PREVIOUS_EXECUTION,
              [this] { heard += "crashed"; });
    game.toHub();
    EXPECT_EQ(heard, "crashed");
}

TEST_F(OnAPhone, error_texts_are_tidied_for_the_log_and_dropped_offline) {
    // Each tab becomes a space. The first line break also becomes a space, which puts the top
    // frame beside the message, while later breaks stay. "pour()[Bar.cpp:3]" turns into
    // "pour(Bar.cpp:3)" and "main()" into "main".
    Singleton::crashUploader().uploadErrorException("Spilt\n\tat pour()[Bar.cpp:3]\n\tat main()");
    // Without a network the error is discarded. The single expected complaint proves that
    // "Unheard" was not logged either.
    Singleton::setNetworkAvailable(false);
    Singleton::crashUploader().uploadErrorException("Unheard");
    EXPECT_THAT(game.complaints(),
                ElementsAre(testing::EndsWith("ERROR:\n, Spilt  at pour(Bar.cpp:3)\n at main")));
}

TEST_F(OnAPhone, the_help_desk_leads_from_its_articles_to_a_conversation) {
    Helpshift& desk = Singleton::service<Helpshift>();
    probe->on(desk, HelpshiftEvent::CONVERSATION_STARTED, [this] { heard += "started "; });
    probe->on(desk, HelpshiftEvent::UserRepliedConversationWithMessageEvent,
              [this](const std::string& reply) { heard += reply; });
    probe->on(desk, HelpshiftEvent::CONVERSATION_FINISHED, [this] { heard += " finished"; });
    help::FAQWindow articles;
    // As long as there is no conversation window, the articles offer no way to contact anybody.
    EXPECT_EQ(articles.getConfig(), parseJson(R"({"allowContactUs": false, "customData": {}})"));

    help::ConversationWindow& request = articles.conversationWindow.emplace();
    request.prefillText = "My lemon is stuck";
    // The second round repeats the tag and the key. The tag must be kept once, and the field must
    // hold the later value, 2.5.
    for (const double level : {1.0, 2.5}) {
        request.addTag("lemons");
        request.addCustomIssueField(help::NumberCustomIssueField("game_level", level));
    }
    desk.show(articles);
    // The configuration is the second argument of the phone's first showFAQ call. The window nests
    // under customData, and the number is written as text.
    EXPECT_EQ(game.phone().calls("showFAQ").at(0)[1]["customData"]["conversationWindow"],
              parseJson(R"({"contactUsBehaviour": 0, "tags": ["lemons"],
        "metadata": {}, "prefillText": "My lemon is stuck", "customIssueFields": {"game_level": {"type": "n", "key": "game_level", "value": "2.5"}}})"));

    // Contact leads from the articles to the conversation, and send posts the prefilled text,
    // which starts it. That first message is not reported as a reply; only the typed "Hello?" is.
    game.press("PhoneSheet/contact");
    game.press("PhoneSheet/send");
    game.wait(0.1);
    game.runtime().input().type("Hello?");
    game.press(rt::Key::Enter);
    game.press("PhoneSheet/close");
    game.wait(0.1);
    EXPECT_EQ(heard, "started Hello? finished");
}

TEST_F(OnAPhone, the_game_account_needs_the_link_and_the_players_yes) {
    GoogleServices& account = Singleton::service<GoogleServices>();
    game.phone().willAnswer("signIn", "cancel");
    game.phone().willAnswer("signIn", "signIn");
    // The first attempt fails for want of a link with code 100 and uses up no queued answer. The
    // second takes "cancel" and fails with 102, the third takes "signIn" and succeeds.
    for (const bool linked : {false, true, true}) {
        game.phone().setLink(linked);
        EXPECT_FALSE(account.isSignedIn());
        account.signIn([this](const Value&) { heard += "in"; },
                       [this](const Value& failure) { heard += failure["code"].toString() + " "; });
        game.wait(0.2);
    }
    EXPECT_EQ(heard, "100 102 in");
    // The lower score comes last, and the board must still show 900.
    for (const int score : {900, 400}) account.submitScore("Levels", score);
    account.showLeaderboard("Levels");
    EXPECT_TRUE(game.showsText("900"));
}

}  // namespace
