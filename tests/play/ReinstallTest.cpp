// The player loses the save folder, and begins anew while the server is away. They play and buy something.
// Then the server is back, with its copy of the player.
#include "data/formats/Json.h"
#include "features/diorama/DioramaTypes.h"
#include "runtime/files/Folder.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;
using rt::Value;

namespace {

class Returning : public test::Player {
public:
    using Player::Player;

    // Buys 150 coins and a row breaker for real money.
    void buyTheSmallestBundle() {
        press("storeTab");
        press("bundle_tiny/purchaseButton");
        press("pay");
        press("PurchaseCompletePopup/buybutton");
        press("dioramaTab/button");
        wait(2);
    }
    void loseTheSave() {
        wait(5);  // until the server has the whole state
        server().down();
        reinstall();
    }
    void letTheCopyArrive() {
        const test::Recorder ear(NotificationType::STATE_RECOVER_COMPLETED);
        server().up();
        EXPECT_TRUE(waitUntil([&] { return !ear.heard.empty(); }, 600)) << "the copy never came";
    }
    Value copyOnServer() { return rt::parseJson(server().command("state " + gs::playerAlias())); }
};

int rowBreakers() {
    return Singleton::user().getBooster(User::BOOSTER, "row_breaker");
}

int scoreOf(int level) {
    return Singleton::user().getLevelScore(level);
}

}  // namespace

TEST(Reinstall, loses_nothing_that_was_bought_or_won_whichever_copy_is_ahead_and_whenever_it_comes) {
    enum Moment { AtHome, InALevel, AtTheNextStart };
    constexpr struct {
        int levelOfTheCopy, levelHere;
        Moment moment;
    } CASES[] = {{6, 2, AtHome}, {2, 3, AtHome}, {6, 2, InALevel}, {2, 3, AtTheNextStart}};
    for (const auto& [levelOfTheCopy, levelHere, moment] : CASES) {
        SCOPED_TRACE(testing::Message() << levelOfTheCopy << " " << levelHere << " " << moment);
        Returning player;
        player.toHub(levelOfTheCopy);
        player.wait(3);
        player.buyTheSmallestBundle();
        const int coins = player.coins(), breakers = rowBreakers();
        player.loseTheSave();

        player.pressPlay();
        player.waitForTheBoard();
        player.winAndGoHome();
        player.winLevelsUpTo(levelHere - 1);
        player.buyTheSmallestBundle();
        const int coinsHere = player.coins() - 90, breakersHere = rowBreakers();
        const int scoreHere = scoreOf(1);
        ASSERT_GE(coinsHere, 150);

        if (moment == AtTheNextStart) player.restart();
        if (moment == InALevel) player.enterFromTheHub();
        player.letTheCopyArrive();
        if (moment == InALevel) {
            player.winAndGoHome();
            EXPECT_GT(scoreOf(levelHere), 0);
            EXPECT_EQ(scoreOf(levelOfTheCopy), 0);
        }
        if (moment == AtTheNextStart) player.pressPlay();
        player.wait(5);
        for (int start = 0; start < 2; ++start) {
            EXPECT_EQ(Singleton::user().unlockedLevelId(), std::max(levelOfTheCopy, levelHere));
            EXPECT_EQ(scoreOf(1), scoreHere);
            if (moment != InALevel) {  // in a level, the player earns more
                EXPECT_EQ(player.coins(), coins + coinsHere);
            }
            EXPECT_GE(player.coins(), coins + coinsHere);
            EXPECT_EQ(rowBreakers(), breakers + breakersHere);
            EXPECT_TRUE(Singleton::user().isPayer());
            EXPECT_TRUE(
                player.waitUntil([&] { return player.copyOnServer() == Singleton::gs().state(); }, 60));
            player.restart();
            player.pressPlay();
        }
    }
}

// The server soon has the merged copy, but the disk does not.
TEST(Reinstall, onto_a_full_disk_pays_nothing_twice) {
    Returning player;
    player.toHub(6);
    player.wait(3);
    player.buyTheSmallestBundle();
    const int coins = player.coins(), breakers = rowBreakers();
    player.loseTheSave();
    player.pressPlay();
    player.waitForTheBoard();
    player.winAndGoHome();
    player.buyTheSmallestBundle();
    const int allCoins = coins + player.coins() - 90, allBreakers = breakers + rowBreakers();
    std::filesystem::create_directory(player.runtime().storage().root() + "/store/journal");  // blocks saves
    player.letTheCopyArrive();
    player.wait(30);
    ASSERT_EQ(player.copyOnServer()["coinsBalance"], allCoins);

    for (int start = 0; start < 2; ++start) {
        player.kill();
        if (start == 0) player.press("GenericPopup/okButton");  // "Your last save was damaged"
        player.pressPlay();
        player.wait(10);
        EXPECT_EQ(player.coins(), allCoins) << start;
        EXPECT_EQ(rowBreakers(), allBreakers) << start;
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 6) << start;
    }
}

// The server has only just met the player, and has no balance yet.
TEST(Reinstall, on_the_first_day_pays_no_coin_twice) {
    Returning player;
    player.pressPlay();
    player.loseTheSave();
    player.pressPlay();
    player.waitForTheBoard();
    player.winAndGoHome();
    player.buyTheSmallestBundle();
    const int coins = player.coins();
    player.letTheCopyArrive();
    EXPECT_EQ(player.coins(), coins);
}

// The server's copy holds a month of progress. The town must look as it did in that copy, and the player must
// not be treated as a beginner.
TEST(Reinstall, brings_home_back_though_the_first_visit_there_was_offline) {
    Value stickers = Value::object();
    for (const char* id :
         {"parasol", "crates", "lamp", "boat", "bunting", "floats", "kite", "sailboat", "juicer", "balloon"})
        stickers.set(std::string("di_pier_") + id,
                     Value::object({{"claimedAt", 5}, {"unlockAnimation", true}}));
    Value month = rt::parseJson(
        R"({"maxLevel": 30, "unlockedLevelId": 30, "dailyBonusLastReward": 1800000000000, "features": {"Diorama": {
        "dioramas": {"1": {"state": "completed", "swapped": true, "claimedAt": 9, "unlockedAt": 3, "ratio": 1}},
        "currentDiorama": 2, "latestDiorama": 6, "dioramaLastSavedTime": 1700000000000,
        "paidDioramas": {"1": true}, "userType": "migrated", "currentTutorialStep": "tutorialNpP2S9"}}})");
    month.set({"features", "Diorama", "stickers"}, stickers);

    for (const bool comesAtTheNextStart : {false, true}) {
        SCOPED_TRACE(comesAtTheNextStart);
        Returning player({.homeTutorial = true});
        player.server().down();
        player.pressPlay();
        player.winAndSee();
        player.press("PostGameRevampPopup/buttonMap");
        player.wait(5);
        EXPECT_EQ(DioramaRecord::get("userType").toString(), "new");
        player.server()
            .player(Singleton::gsDescriptor()["deviceIdentifier"].toString())
            .post("dsu", Value::object({{"u", month}}));

        if (comesAtTheNextStart) player.restart();
        player.letTheCopyArrive();
        for (int start = 0; start < 2; ++start) {
            if (start > 0 || comesAtTheNextStart) player.pressPlay();
            player.wait(10);
            EXPECT_EQ(DioramaRecord::get("stickers").size(), stickers.size());
            EXPECT_EQ(DioramaRecord::get("currentDiorama"), 2);
            EXPECT_EQ(DioramaRecord::get("userType").toString(), "migrated");
            EXPECT_TRUE(player.showsText("30")) << player.tree();
            EXPECT_FALSE(player.showsText("What a first day"));
            player.restart();
        }
    }
}

// After a reinstall the player has all hearts again, so no message may speak of a lost one.
TEST(Reinstall, in_the_middle_of_a_level_tells_of_no_heart) {
    for (const bool isReinstalled : {false, true}) {
        Returning player;
        player.toHub(6);
        player.enterFromTheHub();
        player.swipeOnce();
        ASSERT_EQ(player.hearts(), 4);
        player.wait(5);
        isReinstalled ? player.loseTheSave() : player.restart();
        if (isReinstalled) player.letTheCopyArrive();
        player.pressPlay();
        player.wait(5);
        EXPECT_EQ(player.hearts(), isReinstalled ? 5 : 4);
        EXPECT_EQ(player.showsText("it cost a heart"), !isReinstalled) << player.tree();
    }
}

TEST(Reinstall, in_a_celebration_brings_the_rest_of_its_bonus_though_the_copy_comes_in_a_level) {
    Returning player;
    player.toHub(6);
    player.enterFromTheHub();
    player.winWithTheFirstMove();
    const int scoreSoFar = scoreOf(6);
    ASSERT_GT(scoreSoFar, 0);
    player.loseTheSave();
    player.pressPlay();
    player.waitForTheBoard();
    player.letTheCopyArrive();
    ASSERT_EQ(scoreOf(6), scoreSoFar);
    player.winAndGoHome();
    EXPECT_GT(scoreOf(6), scoreSoFar);
}
