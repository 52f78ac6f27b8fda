#include "data/formats/Json.h"
#include "features/lives/LivesPopups.h"
#include "features/social/PassedFriendManager.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/mail/MailSlideout.h"
#include "features/social/popups/ConnectToFacebookPopup.h"
#include "features/social/popups/FacebookLivesPopup.h"
#include "features/social/popups/FacebookReconnectPopup.h"
#include "features/social/popups/FriendsListPopup.h"
#include "features/social/popups/SaveYourProgressPopup.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"
#include "support/Gallery.h"
#include "support/SignIn.h"
#include "support/TestServer.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

constexpr const char* LETTERS = R"([
    {"id": "1", "type": "life", "fromId": "70003", "data": {"type": "life"}},
    {"id": "2", "type": "request_life", "fromId": "70006", "data": {"type": "request_life"}},
    {"id": "3", "type": "adminGift", "fromId": "admin", "data": {"subType": "coins", "quantity": 50}},
    {"id": "4", "type": "adminGift", "fromId": "admin",
     "data": {"subType": "booster", "quantity": 3, "booster_type": "booster", "booster_name": "row_breaker"}},
    {"id": "5", "type": "life", "fromId": "70010", "data": {"type": "life"}},
    {"id": "6", "type": "adminGift", "fromId": "admin", "data": {"subType": "unlimited_lives", "quantity": 600000}}])";

// Once the friends have loaded, the popup that offers to send them hearts may open by itself.
void signIn(Player& game) {
    test::signIn(game);
    if (game.waitToSee("FacebookLivesPopup", 10)) game.press("FacebookLivesPopup/exitButton");
    game.wait(1);
}

void receive(Player& game, const char* letters) {
    game.server().lie("_rm", [letters](rt::Value reply) {
        return reply.set({"r", "r"}, rt::Value::object({{"messages", rt::parseJson(letters)}}));
    });
    InboxManager::instance().refresh();
    game.wait(3);
}

auto page(bool connected, const char* letters) {
    return [=](Player& game) {
        game.toHub(40);
        if (connected) signIn(game);
        receive(game, letters);
        game.wait(6);
        game.press("socialTab");
    };
}

const Exhibit INBOX{"inbox", page(true, LETTERS)};
const Exhibit NO_LETTERS{"inbox_without_letters", page(true, "[]")};
const Exhibit STRANGER{"inbox_before_signing_in", page(false, "[]")};
const Exhibit PROFILE{"profile",
                      [](Player& game) {
                          page(true, LETTERS)(game);
                          game.press("SocialScreenProfileButton/button");
                      },
                      {.documents = {{"MainMapConfig", R"({"socialScreenButtons": {
                          "enableTabs": true, "notification": true, "profile": true, "clans": false}})"}}}};

auto mailList(bool connected, const char* letters) {
    return [=](Player& game) {
        game.toHub(40);
        if (connected) signIn(game);
        receive(game, letters);
        test::bus().send(NotificationType::DISPLAY_MAIL_SLIDEOUT);
    };
}

const Exhibit MAIL{"mail_list", mailList(true, LETTERS)};
const Exhibit NO_MAIL{"mail_list_without_letters", mailList(true, "[]")};
const Exhibit MAIL_STRANGER{"mail_list_before_signing_in", mailList(false, "[]")};

const Exhibit NO_HEARTS{"out_of_hearts_with_mail", [](Player& game) {
                            game.toHub(40);
                            signIn(game);
                            receive(game, LETTERS);
                            Singleton::lifeManager().setNumLife(0);
                            openLivesPopup();
                        }};

template <class Popup> auto amongFriends(Hearts wish, bool hasAsked = false) {
    return [=](Player& game) {
        game.toHub(40);
        signIn(game);
        if (hasAsked)
            for (const char* type : {"life", "request_life"})
                Singleton::user().markSocialChannelTimestamp(
                    type, SocialDataManager::instance().friends().friendIdsWithApp(),
                    TimeFormat::timestamp());
        game.open<Popup>(wish);
    };
}

const Exhibit SEND{"send_hearts", amongFriends<FacebookLivesPopup>(Hearts::Send)};
const Exhibit ASK{"ask_for_hearts", amongFriends<FacebookLivesPopup>(Hearts::Ask)};
const Exhibit SENT{"send_hearts_all_sent", amongFriends<FacebookLivesPopup>(Hearts::Send, true)};
const Exhibit BOARD{"friends_board", amongFriends<FriendsListPopup>(Hearts::Send)};
const Exhibit BOARD_ASK{"friends_board_ask", amongFriends<FriendsListPopup>(Hearts::Ask)};
const Exhibit BOARD_SENT{"friends_board_all_sent", amongFriends<FriendsListPopup>(Hearts::Send, true)};

const Exhibit CONNECT{"connect", [](Player& game) {
                          game.toHub(40);
                          game.open<ConnectToFacebookPopup>();
                      }};
const Exhibit RECONNECT{"reconnect", [](Player& game) {
                            game.toHub(40);
                            game.open<FacebookReconnectPopup>();
                        }};
const Exhibit SAVE{"save_your_progress", [](Player& game) {
                       game.toHub(40);
                       game.open<SaveYourProgressPopup>([] {}, [] {});
                   }};
const Exhibit PASSED{"passed_friend", [](Player& game) {
                         game.toHub(51);
                         signIn(game);
                         PassedFriendManager::instance().onUnlockLevelChangeCallback(
                             SocialDataManager::instance().friends().getFriend("70001"));
                         NamedPopups::queue("PassedFriendPopup");
                     }};

}  // namespace
