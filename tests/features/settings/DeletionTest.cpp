// Covers AccountDeletionController.
#include "features/settings/HelpDesk.h"
#include "features/settings/deletion/AccountDeletionPopups.h"
#include "runtime/touch/Input.h"
#include "server/Service.h"
#include "services/device/phone/Phone.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Game.h"
#include "support/SignIn.h"
#include "ui/popups/FLPopUpManager.h"

namespace {

using namespace game;

struct Deletion : testing::Test {
    Deletion() {
        game.toHub(7);
        game.open<AccountDeletionInformationPopup>();
    }
    void next() {
        game.press("continueBtn");
        game.wait(1);
    }
    void goToTheHelpDesk() {
        next();
        next();
        game.runtime().input().type(game.textOf("inputNumber"));
        next();
    }
    void write(const char* message) {
        game.wait(0.5);
        game.runtime().input().type(message);
        game.press("PhoneSheet/send");
    }
    int levelAtTheNextStart() {
        game.wait(2);
        game.restart();
        game.pressPlay();
        return Singleton::user().unlockedLevelId();
    }

    rt::Value askForTheDeletion() {
        goToTheHelpDesk();
        write("");
        write("1");
        EXPECT_TRUE(game.waitToSee("deletedText", 5));
        return game.phone().calls("showConversation").at(0)[0]["customData"]["conversationWindow"];
    }

    test::Game game;
};

TEST_F(Deletion, leads_through_the_help_desk_to_a_new_player_once) {
    const rt::Value request = askForTheDeletion();
    EXPECT_EQ(request["customIssueFields"]["client_id"]["value"],
              server::Call::aliasOf(Singleton::gs().clientId()));
    EXPECT_EQ(Singleton::user().get(User::DELETED_DATA), true);
    game.phone().setLink(false);
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_TRUE(game.shows("deletedText"));
    game.phone().setLink(true);
    EXPECT_EQ(levelAtTheNextStart(), 1);
    Singleton::user().setUnlockedLevelId(3);
    EXPECT_EQ(levelAtTheNextStart(), 3);
}

TEST_F(Deletion, signs_the_player_out_and_names_the_account) {
    test::signIn(game);
    const std::string account = Singleton::gs().socialId();
    FLPopUpManager::closeAllPopUps();
    game.press("FacebookLivesPopup/exitButton");  // this popup has waited in the queue
    game.wait(1);
    game.open<AccountDeletionInformationPopup>();
    const rt::Value request = askForTheDeletion();
    EXPECT_EQ(request["customIssueFields"]["facebook_id"]["value"], account);
    EXPECT_EQ(levelAtTheNextStart(), 1);
    EXPECT_FALSE(FacebookManager::instance().connected());
}

TEST_F(Deletion, any_other_reply_keeps_the_account) {
    goToTheHelpDesk();
    write("");
    write("not before level 10");
    EXPECT_EQ(levelAtTheNextStart(), 7);
}

TEST_F(Deletion, a_request_that_was_never_sent_does_not_listen_to_a_later_conversation) {
    goToTheHelpDesk();
    game.press("PhoneSheet/close");
    game.wait(1);
    HelpDesk::open();
    game.press("PhoneSheet/contact");
    write("Which level has the cow?");
    write("1");
    EXPECT_EQ(levelAtTheNextStart(), 7);
}

TEST_F(Deletion, a_help_desk_that_fails_ends_on_the_error_page) {
    game.phone().fail("showConversation");
    goToTheHelpDesk();
    game.press("AccountDeletionErrorPopup/closeBtn");
    game.wait(1);
    EXPECT_FALSE(game.shows("deletingText"));
}

TEST_F(Deletion, needs_the_exact_code_and_the_network) {
    next();
    next();
    game.runtime().input().type(game.textOf("inputNumber") + "0");
    next();
    EXPECT_TRUE(game.shows("locked"));
    game.phone().setLink(false);
    game.press("AccountDeletionErrorPopup/closeBtn");
    game.wait(1);
    EXPECT_FALSE(game.shows("continueBtn"));
    EXPECT_THAT(game.phone().calls("showConversation"), testing::IsEmpty());
}

}  // namespace
