// Who a player is without a social network: the game services' identity, and the game platform's account.
// Covers GoogleServicesState.
#include "data/formats/Json.h"
#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/GoogleServicesManager.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/device/phone/Phone.h"
#include "services/player/User.h"
#include "support/Game.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty, testing::MatchesRegex;

void levelUp(int newLevel) {
    Singleton::user().setUnlockedLevelId(newLevel);
    test::bus().send(NotificationType::USER_LEVEL_UP, {newLevel});
}

TEST(OwnIdentity, begins_at_level_six_and_gets_a_name_from_the_townsfolk) {
    test::Game game;
    game.toHub(5);
    EXPECT_FALSE(Singleton::socialInterface().isSocialConnected());
    game.server().lie("id.setDisplay", [](Value reply) { return reply.set({"r", "r", "n"}, "default77"); });
    levelUp(6);
    game.wait(2);
    EXPECT_TRUE(Singleton::socialInterface().isSocialConnected());
    EXPECT_FALSE(Singleton::socialInterface().isFacebookConnected());

    game.server().lie("id.setDisplay", {});
    game.restart();
    game.toHub(6);
    game.wait(2);
    const auto& identity = VantorIdentityManager::instance();
    EXPECT_THAT(identity.displayName(), MatchesRegex("[A-Z][a-z]+ault77"));
    EXPECT_THAT(identity.displayImage(), MatchesRegex(".*/vantor/avatar/[0-9]+.png"));
}

TEST(OwnIdentity, leaves_a_player_connected_whose_network_is_silent_at_a_new_level) {
    test::Game game;
    game.toHub(7);
    game.phone().willAnswer("login", "login");
    FacebookManager::instance().loginWithCallback({.quiet = true});
    game.wait(10);
    game.restart();
    game.toHub(7);
    game.phone().fail("graph");
    levelUp(8);
    game.wait(2);
    EXPECT_TRUE(Singleton::socialInterface().isFacebookConnected());
}

struct PhoneAccount : testing::Test {
    PhoneAccount() { game.toHub(7); }
    static GoogleServicesManager& account() { return Singleton::service<GoogleServicesManager>(); }
    std::vector<int> scores() {
        std::vector<int> sent;
        for (const Value& call : game.phone().calls("submitScore")) sent.push_back(call[1].toInt());
        return sent;
    }

    test::Game game;
};

TEST_F(PhoneAccount, hears_of_progress_made_before_the_player_signed_in) {
    for (const int level : {8, 9}) levelUp(level);
    EXPECT_THAT(scores(), IsEmpty());
    game.wait(3);
    game.restart();
    game.toHub();

    game.phone().willAnswer("signIn", "cancel");
    account().signIn();
    game.wait(1);
    EXPECT_THAT(scores(), IsEmpty());
    game.phone().willAnswer("signIn", "signIn");
    account().signIn();
    game.wait(1);
    EXPECT_THAT(scores(), ElementsAre(8, 7));  // the newest first

    game.wait(3);
    game.restart();
    game.toHub();
    levelUp(10);
    EXPECT_EQ(scores().back(), 9);
    EXPECT_EQ(scores().size(), 3u) << "none is sent twice";
}

TEST_F(PhoneAccount, unlocks_an_achievement_once) {
    game.phone().willAnswer("signIn", "signIn");
    account().signIn();
    game.wait(1);
    Singleton::user().setUnlockedLevelId(21);
    for (int i = 0; i < 2; ++i) test::bus().send(NotificationType::EPISODE_UNLOCKED);
    account().unlockAchievement("");
    const auto calls = game.phone().calls("unlockAchievement");
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0][0], "hollowmere-world-2");
}

}  // namespace
