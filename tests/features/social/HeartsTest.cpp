#include "data/formats/Json.h"
#include "features/lives/LivesPopups.h"
#include "features/social/PassedFriendManager.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/popups/ConnectToFacebookPopup.h"
#include "features/social/popups/FacebookLivesPopup.h"
#include "features/social/popups/FacebookReconnectPopup.h"
#include "features/social/popups/FriendsListPopup.h"
#include "features/social/requests/GameSocialHelper.h"
#include "services/GameConfig.h"
#include "services/device/HostMachine.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "support/SignIn.h"
#include "support/TestServer.h"
#include "support/Tutorials.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;

constexpr const char *PIMBLE = "70001", *ZELVIN = "70002", *TOCKWIN = "70010";

struct Friendship : testing::Test {
    Friendship() {
        game.toHub(40);
        test::signIn(game);
        game.press("FacebookLivesPopup/exitButton");                // this popup opens by itself
        bo.post("dsu", parseJson(R"({"s": "fb70010", "u": {}})"));  // Bo signs in as our friend Tockwin
    }

    const std::string& myId() { return SocialDataManager::instance().me().profile().fbUid; }
    static void letTockwinBeWithoutAHeartForADay() {
        const std::string tockwin[] = {TOCKWIN};
        Singleton::user().markSocialChannelTimestamp("life", tockwin,
                                                     rt::now() / 1000 - GameConfig::REQUEST_SEND_INTERVAL);
    }
    Value lettersOfBo() { return bo.call("_rm", parseJson(R"({"clear": true, "max": 100})"))["messages"]; }

    test::Player game;
    test::TestServer::Player bo = game.server().player("bo");
};

}  // namespace

TEST(Invitation, pays_for_the_first_connection_and_leads_on_only_after_a_success) {
    test::Player game;
    game.toHub(20);
    int connected = 0;
    for (const char* choice : {"cancel", "login"}) {
        game.phone().willAnswer("login", choice);
        const auto popup = rt::make<ConnectToFacebookPopup>(
            [&] { ++connected; },
            ConnectToFacebookPopup::Options{.quiet = true, .waitForUserStateUpdate = true});
        popup->pushToQueue();
        EXPECT_EQ(connected, 0);
        game.press("ConnectToFacebookPopup/connectButton");
        game.wait(15);
        EXPECT_EQ(popup->state(), BaseUIBuilderPopup::State::Closed) << choice;
    }
    EXPECT_EQ(connected, 1);
    EXPECT_EQ(game.coins(), 90 + 25);
}

TEST(Invitation, pays_what_its_button_promises_wherever_that_is) {
    const std::pair<const char*, void (*)(test::Player&)> PLACES[]{
        {"connect", [](test::Player&) { test::bus().send(NotificationType::DISPLAY_MAIL_SLIDEOUT); }},
        {"SocialScreen/connectButton", [](test::Player& game) { game.press("socialTab"); }},
        {"PregameRevampPopup/connectButton", [](test::Player& game) {
             test::loadTutorials(R"({"waits for the board": {"type": "level", "level": 40,
                                     "start_trigger": {"origin": "board", "name": "go"}}})");
             game.press("nextLevelButton");
         }}};
    for (const auto& [button, goThere] : PLACES) {
        test::Player game;
        game.toHub(40);
        game.wait(6);
        game.phone().willAnswer("login", "login");
        goThere(game);
        game.press(button);
        EXPECT_TRUE(game.waitUntil([] { return test::Player::coins() == 90 + 25; }, 15)) << button;
        EXPECT_TRUE(game.waitUntil([&] { return game.showsText("25 coins"); }, 15)) << button;
    }
}

struct InvitationOn : testing::TestWithParam<const char*> {};

TEST_P(InvitationOn, asks_players_who_hid_their_friends_to_share_them) {
    test::Player game({.launch = {.platform = GetParam()}});
    game.toHub(40);
    game.wait(6);
    game.phone().willAnswer("login", "loginAlone");
    game.press("socialTab");
    game.press("connectButton");
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("your friends stay hidden"); }, 15));
    game.wait(1);
    game.restart();
    game.toHub(40);
    game.press("socialTab");
    game.press("SocialScreen/sendLives");
    HostMachine::instance().setNetworkLink(false);
    game.press("GenericPopup/okButton");
    game.press("NetworkUnavailablePopup/okButton");
    HostMachine::instance().setNetworkLink(true);
    game.press("SocialScreen/sendLives");
    game.press("GenericPopup/okButton");
    game.press("PhoneSheet/allow");
    game.press("SocialScreen/sendLives");
    EXPECT_TRUE(game.waitToSee("FacebookFriendElement"));
}

INSTANTIATE_TEST_SUITE_P(Every, InvitationOn, testing::Values("android", "web"),
                         [](const auto& info) { return std::string(info.param); });

TEST_F(Friendship, is_two_players_who_exchange_hearts) {
    game.phone().willAnswer("request", "send");
    game.open<FacebookLivesPopup>(Hearts::Send);
    game.press("FacebookFriendElement/friendButton");
    game.press("sendLivesButton");
    game.wait(3);
    const Value letters = lettersOfBo();
    ASSERT_EQ(letters.size(), 1);
    EXPECT_EQ(letters[0]["data"]["type"], "life");
    EXPECT_EQ(letters[0]["fromId"], myId());
    EXPECT_FALSE(GameSocialHelper::canSendLifeRequest(TOCKWIN));
    EXPECT_TRUE(GameSocialHelper::canSendLifeRequest(ZELVIN));
    EXPECT_TRUE(GameSocialHelper::canSendRequestLifeRequest(TOCKWIN));
    game.open<FacebookLivesPopup>(Hearts::Ask);
    EXPECT_TRUE(game.showsText("Tockwin")) << "he may still be asked for one";
    game.press("FacebookLivesPopup/exitButton");

    bo.call("_sm", Value::object({{"target", Value::array({myId()})}, {"type", "life"}}));
    InboxManager::instance().refresh();
    game.wait(2);
    game.press("socialTab");
    EXPECT_TRUE(game.showsText("Tockwin"));
    game.press("FacebookMessageElement/claimButton");
    EXPECT_TRUE(game.showsText("Hearts full"));
    game.press("okButton");
    game.wait(1);
    Singleton::lifeManager().setNumLife(2);
    Singleton::lifeManager().addInfiniteTime(60'000);
    game.press("FacebookMessageElement/claimButton");
    EXPECT_TRUE(game.showsText("Endless hearts")) << "they have no use for it either";
    game.press("okButton");
    game.wait(61);
    Singleton::lifeManager().setNumLife(2);
    game.press("FacebookMessageElement/claimButton");
    EXPECT_EQ(Singleton::lifeManager().numLife(), 3);
    game.wait(3);
    EXPECT_FALSE(game.shows("FacebookMessageElement"));

    letTockwinBeWithoutAHeartForADay();
    bo.call("_sm", Value::object({{"target", Value::array({myId()})}, {"type", "request_life"}}));
    InboxManager::instance().refresh();
    ASSERT_TRUE(game.waitToSee("FacebookMessageElement"));
    EXPECT_TRUE(game.shows("SocialScreen/sendLives"));
    FacebookManager::instance().logout();  // as from the settings, which open over the page
    game.press("okButton");
    game.wait(2);
    EXPECT_FALSE(game.shows("SocialScreen/sendLives"));
    EXPECT_TRUE(game.shows("SocialScreen/connectButton"));
    EXPECT_TRUE(game.showsText("A friend"));
    game.press("FacebookMessageElement/claimButton");
    game.wait(3);
    EXPECT_FALSE(game.shows("FacebookMessageElement")) << "our own server takes the heart there";
}

TEST_F(Friendship, leaves_its_hearts_to_whoever_signs_out_and_loses_the_network) {
    for (const char* type : {"life", "request_life"})
        bo.call("_sm", Value::object({{"target", Value::array({myId()})}, {"type", type}}));
    InboxManager::instance().refresh();
    game.wait(2);
    FacebookManager::instance().logout();
    game.press("okButton");
    game.wait(2);
    game.restart();
    game.server().down();
    game.toHub(40);
    EXPECT_TRUE(game.shows("socialTab/notificationContainer"));
    Singleton::lifeManager().setNumLife(0);
    openLivesPopup();
    game.press("Inbox_button");
    ASSERT_TRUE(game.waitToSee("MailSlideoutPopup", 5));
    EXPECT_TRUE(game.showsText("A friend"));
    game.press("MailRowItem/Claim_button");
    EXPECT_EQ(Singleton::lifeManager().numLife(), 1);
    game.wait(3);
    EXPECT_FALSE(game.shows("MailRowItem/Claim_button"));
    game.press("MailRowItem/Send_heart_button");
    EXPECT_TRUE(game.waitToSee("NetworkUnavailablePopup", 2)) << game.tree();
}

TEST_F(Friendship, asks_before_a_letter_whether_a_login_that_ran_out_is_to_be_renewed) {
    bo.call("_sm", Value::object({{"target", Value::array({myId()})}, {"type", "request_life"}}));
    InboxManager::instance().refresh();
    game.runtime().enterBackground();
    game.runtime().step(61 * 86'400);
    game.runtime().enterForeground();
    game.wait(2);
    game.phone().alwaysAnswer("login", "login");
    game.phone().alwaysAnswer("request", "send");
    game.press("socialTab");
    game.press("FacebookMessageElement/claimButton");
    game.press("FacebookReconnectPopup/connectButton");
    EXPECT_TRUE(game.waitUntil([] { return FacebookManager::instance().isSessionValid(); }));
    game.wait(5);
    EXPECT_FALSE(game.showsText("signed out"));
    EXPECT_TRUE(FacebookManager::instance().connected());
    game.press("FacebookMessageElement/claimButton");
    game.wait(3);
    EXPECT_EQ(lettersOfBo().size(), 1);
}

TEST_F(Friendship, asks_before_hearts_are_sent_too) {
    game.runtime().enterBackground();
    game.runtime().step(61 * 86'400);
    game.restart();
    game.toHub(40);
    game.press("socialTab");
    game.press("SocialScreen/sendLives");
    game.press("FacebookLivesPopup/checkboxButton");
    game.press("FacebookLivesPopup/sendLivesButton");
    EXPECT_TRUE(game.waitFor("FacebookReconnectPopup/connectButton"));
}

TEST_F(Friendship, a_wish_for_a_heart_waits_until_one_is_sent) {
    bo.call("_sm", Value::object({{"target", Value::array({myId()})}, {"type", "request_life"}}));
    InboxManager::instance().refresh();
    game.wait(2);
    game.press("socialTab");
    for (const char* choice : {"cancel", "send"}) {
        game.phone().willAnswer("request", choice);
        game.press("FacebookMessageElement/claimButton");
        game.wait(3);
        const bool isSent = choice == std::string_view("send");
        EXPECT_EQ(game.shows("FacebookMessageElement"), !isSent) << choice;
        EXPECT_EQ(lettersOfBo().size(), isSent) << choice;
    }
}

TEST_F(Friendship, a_wish_is_hidden_while_its_sender_has_had_todays_heart) {
    bo.call("_sm", Value::object({{"target", Value::array({myId()})}, {"type", "request_life"}}));
    InboxManager::instance().refresh();
    game.wait(2);
    EXPECT_TRUE(game.shows("socialTab/notificationContainer"));
    game.phone().willAnswer("request", "send");
    Singleton::gameSocialHelper().sendLife({TOCKWIN});
    game.wait(3);
    EXPECT_FALSE(game.shows("socialTab/notificationContainer"));
    game.press("socialTab");
    EXPECT_FALSE(game.shows("FacebookMessageElement"));

    letTockwinBeWithoutAHeartForADay();
    for (const char* page : {"dioramaTab", "socialTab"}) {
        game.press(page);
        game.wait(2);
    }
    EXPECT_TRUE(game.shows("FacebookMessageElement")) << "it was not put away";
}

TEST_F(Friendship, hearts_go_to_those_who_are_picked_on_the_board) {
    for (const auto& [type, heart, send] :
         {std::tuple{Hearts::Send, "heartButton", "Send_button_lives"},
          {Hearts::Ask, "request_lives_icon_checked", "Ask_lives_button"}}) {
        game.phone().willAnswer("request", "send");
        game.open<FriendsListPopup>(type);
        game.press("checkbox");
        game.press(std::string("inviteItem_").append(PIMBLE) + "/" + heart);
        game.press(send);
        game.wait(3);
        EXPECT_EQ(lettersOfBo().size(), 1);
        const auto mayStillGetOne = type == Hearts::Send ? GameSocialHelper::canSendLifeRequest
                                                         : GameSocialHelper::canSendRequestLifeRequest;
        EXPECT_FALSE(mayStillGetOne(TOCKWIN));
        EXPECT_TRUE(mayStillGetOne(PIMBLE));
    }
}

TEST_F(Friendship, reads_the_mail_from_where_the_hearts_have_run_out) {
    game.server().lie("_rm", [](Value reply) {
        return reply.set({"r", "r"}, parseJson(R"({"messages": [
            {"id": "1", "type": "life", "fromId": "70010", "data": {"type": "life"}},
            {"id": "2", "type": "adminGift", "data": {"subType": "autoaccept_coins", "quantity": -20}},
            {"id": "3", "type": "adminGift", "fromId": "admin", "data": {"subType": "life"}}]})"));
    });
    InboxManager::instance().refresh();
    game.wait(2);
    Singleton::lifeManager().setNumLife(0);
    openLivesPopup();
    game.press("Inbox_button");
    ASSERT_TRUE(game.waitToSee("MailSlideoutPopup", 5));
    EXPECT_EQ(game.coins(), 90 + 25 - 20) << "what needs no tap";

    game.phone().willAnswer("request", "send");
    for (int hearts = 1; hearts <= 2; ++hearts) {
        game.press("MailRowItem/Claim_button");
        game.wait(3);
        EXPECT_EQ(Singleton::lifeManager().numLife(), hearts);
    }
    EXPECT_EQ(game.phone().calls("showDialog").size(), 1) << "the makers want none back";
    EXPECT_FALSE(game.shows("Claim_button"));
    EXPECT_EQ(lettersOfBo().size(), 1) << "a heart for a heart";
}

TEST_F(Friendship, pays_nothing_for_a_letter_to_oneself) {
    game.server().lie("_rm", [this](Value reply) {
        const Value letter = parseJson(R"({"id": "1", "type": "life", "data": {"type": "life"}})");
        return reply.set({"r", "r"},
                         Value::object({{"messages", Value::array({Value(letter).set("fromId", myId())})}}));
    });
    InboxManager::instance().refresh();
    game.wait(2);
    Singleton::lifeManager().setNumLife(2);
    const Messages letters = InboxManager::instance().data();
    ASSERT_EQ(letters.size(), 1);
    letters[0]->accept();
    EXPECT_EQ(Singleton::lifeManager().numLife(), 2);
    EXPECT_TRUE(InboxManager::instance().data().empty());
}

TEST_F(Friendship, shows_the_latest_hundred_letters) {
    constexpr int WISHES = 5, HEARTS = 100;  // the hearts arrived later
    game.server().lie("_rm", [](Value reply) {
        Value letters = Value::array();
        for (int id = 100; id < 100 + WISHES + HEARTS; ++id) {
            const char* type = id < 100 + WISHES ? "request_life" : "life";
            letters.add(Value::object({{"id", std::to_string(id)},
                                       {"type", type},
                                       {"fromId", TOCKWIN},
                                       {"data", Value::object({{"type", type}})}}));
        }
        return reply.set({"r", "r"}, Value::object({{"messages", letters}}));
    });
    InboxManager::instance().refresh();
    game.wait(2);
    bus().send(NotificationType::DISPLAY_MAIL_SLIDEOUT);
    ASSERT_TRUE(game.waitToSee("Claim_button", 5));
    int hearts = 0, wishes = 0;
    test::walk(game.stage(), [&](rt::DisplayObject& object, int) {
        hearts += object.name() == "_Claim_button";
        wishes += object.name() == "_Send_heart_button";
    });
    EXPECT_EQ(hearts, HEARTS);
    EXPECT_EQ(wishes, 0);
}

TEST_F(Friendship, allows_one_heart_a_day_and_forgives_a_dialog_that_was_closed) {
    game.phone().willAnswer("request", "cancel");
    bool failed = false;
    Singleton::gameSocialHelper().sendLife({PIMBLE}, {}, [&](const Value&) { failed = true; });
    EXPECT_FALSE(GameSocialHelper::canSendLifeRequest(PIMBLE)) << "its dialog is open";
    game.wait(3);
    EXPECT_TRUE(failed);
    EXPECT_TRUE(GameSocialHelper::canSendLifeRequest(PIMBLE));

    const auto now = rt::now() / 1000;
    const std::string pimble[] = {PIMBLE};
    Singleton::user().markSocialChannelTimestamp("life", pimble,
                                                 now - GameConfig::REQUEST_SEND_INTERVAL + 60);
    EXPECT_FALSE(GameSocialHelper::canSendLifeRequest(PIMBLE));
    game.wait(61);
    EXPECT_TRUE(GameSocialHelper::canSendLifeRequest(PIMBLE));
}

TEST_F(Friendship, ends_only_when_the_player_says_so) {
    game.open<FacebookReconnectPopup>();
    test::bus().send(NotificationType::FORCE_CLOSE_POPUPS);
    game.wait(2);
    EXPECT_TRUE(FacebookManager::instance().connected());
    game.open<FacebookReconnectPopup>();
    game.press("FacebookReconnectPopup/button_close");
    game.wait(2);
    EXPECT_FALSE(FacebookManager::instance().connected());
}

TEST_F(Friendship, tells_who_was_passed_in_a_level) {
    User& user = Singleton::user();
    const struct {
        int before, after;
        std::string passed;
        int rank;
    } cases[] = {{100, 250, ZELVIN, 3}, {100, 900, PIMBLE, 2}, {100, 150, "", 0}, {900, 900, "", 0}};
    PassedFriendManager& manager = PassedFriendManager::instance();
    const auto play = [&](int before, int after) {
        user.setLevelScore(40, before);
        test::bus().send(NotificationType::START_GAME);
        RoundRecord::begin(*BootstrapConfig::getLevelDictionary().find(40));
        user.setLevelScore(40, after);
        game.server().lie("GetFriendsLevelDataOp", [](Value reply) {
            return reply.set({"r", "r"}, parseJson(R"({"friends": [{"id": "70001", "score": 800},
                                                                   {"id": "70002", "score": 200}]})"));
        });
        test::bus().send(NotificationType::COMPLETE_GAME);
    };
    for (const auto& each : cases) {
        play(each.before, each.after);
        game.wait(2);
        const auto passed = manager.passedFriend();
        EXPECT_EQ(passed ? passed->id : "", each.passed);
        EXPECT_EQ(passed ? passed->rank : 0, each.rank);
    }
    play(100, 900);
    manager.onUnlockLevelChangeCallback(SocialDataManager::instance().friends().getFriend(TOCKWIN));
    manager.onLevelCompleteCallback({{.id = PIMBLE, .score = 800}});
    EXPECT_EQ(manager.passedFriend()->id, TOCKWIN) << "who was passed on the map comes first";
}
