// Covers SocialMessageStorage, SocialMessage and AbstractMessage.
#include "data/formats/Json.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/inbox/LocalMessage.h"
#include "server/Service.h"
#include "services/ServicesManager.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Kills.h"
#include "support/Player.h"
#include "support/Services.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

constexpr int COINS_AT_FIRST = 90;

int coins() {
    return Singleton::user().getCurrencyBalance("coins");
}

Messages letters(test::Ground& game) {
    InboxManager::instance().refresh();
    game.wait(20);
    return InboxManager::instance().data();
}

void acceptAll(test::Ground& game) {
    for (const auto& letter : letters(game)) letter->accept();
    game.wait(20);
}

void give(test::Ground& game, const std::string& gift) {
    letters(game);  // registers the player with the server
    game.server().command("gift " + server::Call::aliasOf(Singleton::gs().clientId()) + " " + gift);
}

// Sends what an attacker could send in the server's place.
void forge(test::Ground& game, const char* messages) {
    game.server().lie("_rm", [messages](Value reply) {
        return reply.set({"r", "r"}, Value::object({{"messages", parseJson(messages)}}));
    });
}

void write(const char* giftType, const char* data) {
    Singleton::user().addMessage(
        Value::object({{"id", "17"}, {"giftType", giftType}, {"data", parseJson(data)}, {"sender", 0}}));
}

std::vector<std::string> kinds(const Messages& letters) {
    std::vector<std::string> kinds;
    for (const auto& letter : letters) kinds.push_back(letter->giftType);
    return kinds;
}

}  // namespace

TEST(Gifts, are_paid_once_whichever_answer_is_lost) {
    const std::pair<const char*, test::Trouble> cases[] = {
        {"_rm", test::AnswerLost{}}, {"_rm", test::Twice{}},      {"_rm", test::Stale{}},
        {"_rm", test::Status{500}},  {"_dm", test::AnswerLost{}}, {"_dm", test::Silent{}},
        {"_dm", test::Twice{}},      {"_dm", test::Status{500}}};
    for (const auto& [operation, trouble] : cases) {
        test::Services game;
        give(game, "coins 50");
        game.server().trouble(operation, trouble);
        acceptAll(game);
        acceptAll(game);
        game.restart(3600);
        acceptAll(game);
        acceptAll(game);
        EXPECT_EQ(coins(), COINS_AT_FIRST + 50) << operation << " " << trouble.index();
    }
}

TEST(Gifts, are_paid_once_although_the_server_loses_sight_of_them_for_a_while) {
    test::Services game;
    give(game, "coins 50");
    game.server().trouble("_dm", test::Status{500}, 3);
    acceptAll(game);
    forge(game, "[]");
    letters(game);
    game.server().lie("_rm", nullptr);
    acceptAll(game);
    EXPECT_EQ(coins(), COINS_AT_FIRST + 50);
}

TEST(Gifts, wait_on_the_server_until_they_are_claimed_and_are_not_paid_again_by_a_new_phone) {
    test::Game game;
    game.toHub(5);
    give(game, "coins 50");
    const int before = coins();
    ASSERT_EQ(letters(game).size(), 1);

    game.reinstall();  // the player had seen the letter, but not claimed its gift yet
    game.toHub(5);
    game.server().trouble("_dm", test::Status{500}, 100);
    acceptAll(game);
    EXPECT_EQ(coins(), before + 50);

    game.reinstall();
    game.toHub(5);
    acceptAll(game);
    EXPECT_EQ(coins(), before + 50);
}

TEST(Gifts, are_paid_once_whenever_the_game_is_killed) {
    test::Kills kills;
    std::optional<test::TestServer::Snapshot> server;
    {
        test::Services game;
        give(game, "coins 50");
        kills.during(game, [&] { letters(game); });
        for (const auto& letter : letters(game)) kills.during(game, [&] { letter->accept(); });
        server = game.server().snapshot();
    }
    EXPECT_GE(kills.saves.size(), 4);
    for (const test::TempFolder& save : kills.saves) {
        test::Services game({.storageFolder = save.path()});
        game.server().restore(*server);
        acceptAll(game);
        EXPECT_EQ(coins(), COINS_AT_FIRST + 50);
    }
}

TEST(Letters, of_any_kind_leave_the_game_playable_and_only_the_makers_give_more_than_hearts) {
    test::Services game;
    Singleton::lifeManager().initFromConfig();
    Singleton::lifeManager().setNumLife(1);
    forge(game, R"([{"id": "1", "type": "coins", "fromId": "7", "data": {"type": "coins", "amount": 500}},
                    {"id": "2", "type": "life", "fromId": "7", "data": {"type": "life", "amount": 4}},
                    {"id": "3", "type": "poem", "fromId": "7", "data": {"type": "poem"}},
                    {"id": "4", "type": "adminGift", "fromId": "admin", "data": {"subType": "coins", "quantity": -5}},
                    {"id": "5", "type": "adminGift", "data": "text"}, 7, {}])");
    EXPECT_THAT(kinds(letters(game)), ElementsAre("coins", "life", "coins"));
    acceptAll(game);
    EXPECT_EQ(coins(), COINS_AT_FIRST);
    EXPECT_EQ(Singleton::lifeManager().numLife(), 2);
    EXPECT_THAT(letters(game), IsEmpty());
}

TEST(Letters, that_the_device_wrote_pay_once_although_they_are_written_again) {
    test::Services game;
    for (const char* time : {"first", "again"}) {
        write("coins", R"({"amount": 5})");
        const Messages waiting = letters(game);
        ASSERT_EQ(waiting.size(), 1);
        InboxManager::instance().refresh();  // the response arrives after the claim
        waiting[0]->accept();
        waiting[0]->accept();
        EXPECT_EQ(coins(), COINS_AT_FIRST + 5) << time;
        EXPECT_THAT(letters(game), IsEmpty());
    }
}

TEST(Letters, give_what_they_say_within_what_the_player_may_own) {
    const struct {
        const char *giftType, *data;
        int coins = COINS_AT_FIRST, hearts = 4, boosters = 19;
    } cases[] = {
        {"coins", R"({"amount": 10})", 100},
        {"coins", R"({"amount": 1.5})"},
        {"coins", "{}"},
        {"autoaccept_coins", R"({"amount": -5})", 85},
        {"autoaccept_coins", R"({"amount": -500})", 0},
        {"autoaccept_coins", R"({"amount": 5})", 95},
        {"autoaccept_set_coins", R"({"amount": -10})", 0},
        {"autoaccept_set_coins", R"({"amount": 100})", 100},
        {"autoaccept_set_coins", R"({"amount": 20})", 20},
        {"life", "{}", COINS_AT_FIRST, 5},
        {"life", R"({"amount": 3})", COINS_AT_FIRST, 5},
        {"booster", R"({"booster_type": "booster", "booster_name": "row_breaker", "amount": 5})",
         COINS_AT_FIRST + 40, 4, 20},
        {"booster", R"({"booster_name": "row_breaker"})"},
        {"poem", R"({"amount": 10})"},
    };
    for (const auto& each : cases) {
        test::Services game;
        Singleton::lifeManager().initFromConfig();
        Singleton::lifeManager().setNumLife(4);
        Singleton::user().adjustBooster(User::BOOSTER, "row_breaker", 19);
        write(each.giftType, each.data);
        letters(game).at(0)->accept();
        EXPECT_EQ(coins(), each.coins) << each.giftType << each.data;
        EXPECT_EQ(Singleton::lifeManager().numLife(), each.hearts) << each.giftType << each.data;
        EXPECT_EQ(Singleton::user().getBooster(User::BOOSTER, "row_breaker"), each.boosters) << each.data;
    }
}

TEST(Letters, say_at_once_what_a_parcel_held_and_which_boosters_have_become_coins) {
    const struct {
        const char *giftType, *data, *shown;
    } cases[] = {
        {"booster", R"({"booster_type": "booster", "booster_name": "row_breaker", "amount": 3})", "x20"},
        {"unlimited_booster", R"({"booster_name": "rainbow", "amount": 1800000})", "30m"}};
    for (const auto& each : cases) {
        test::Player game;
        game.toHub(5);
        Singleton::user().adjustBooster(User::BOOSTER, "row_breaker", 19);
        write(each.giftType, each.data);
        InboxManager::instance().refresh();
        game.wait(2);
        bus().send(NotificationType::DISPLAY_MAIL_SLIDEOUT);
        game.press("MailRowItem/Claim_button");
        game.wait(3);
        EXPECT_TRUE(game.showsText(each.shown)) << each.giftType;
    }
}

TEST(Letters, bring_hearts_and_boosters_that_last_for_a_time) {
    test::Services game;
    forge(game, R"([{"id": "1", "type": "adminGift", "fromId": "admin",
                     "data": {"subType": "unlimited_booster", "quantity": 600000, "booster_name": "rainbow"}},
                    {"id": "2", "type": "adminGift", "fromId": "admin", "data": {"subType": "unlimited_lives", "quantity": 600000}}])");
    acceptAll(game);
    EXPECT_TRUE(Singleton::unlimitedBoosterManager().isActive("rainbow"));
    EXPECT_NEAR(Singleton::lifeManager().timeLeftForInfiniteSeconds(), 600 - 20, 25);
}
