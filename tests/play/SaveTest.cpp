#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

using namespace game;

TEST(Save, a_win_counts_although_the_game_was_closed_during_the_celebration) {
    test::Game game;
    game.toTitle();
    Singleton::user().setSavedUnlockedLevelId(2);
    Singleton::user().newLevelScore(1, 900);

    game.restart();
    game.pressPlay();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 2);
    EXPECT_EQ(Singleton::user().currentLevelId(), 2);
}

class DamagedSave : public testing::TestWithParam<const char*> {};

TEST_P(DamagedSave, gives_way_to_the_last_good_one_and_the_player_is_told) {
    test::Game game;
    // With a server, its response would cause one more save, and the last good one would hold level 4, too.
    game.server().down();
    game.toHub(2);
    for (const int level : {3, 4}) {
        Singleton::user().setUnlockedLevelId(level);
        game.wait(2);
    }
    const rt::Folder& storage = game.runtime().storage();
    const std::string bytes = *GetParam() ? storage.read(GetParam()).value() : "torn";
    ASSERT_FALSE(storage.write("store/com.vantor.gs.state.LocalState.dat", bytes));

    game.kill();  // closing the game would write a good save
    ASSERT_TRUE(game.waitFor("GenericPopup/okButton"));
    EXPECT_TRUE(game.showsText("Your last save was damaged"));
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 3);
    game.tap("GenericPopup/okButton");

    game.restart();
    game.toTitle();
    game.wait(2);
    EXPECT_FALSE(game.shows("GenericPopup"));
}

INSTANTIATE_TEST_SUITE_P(Torn, DamagedSave, testing::Values(""));
INSTANTIATE_TEST_SUITE_P(CopyOfAnother, DamagedSave,
                         testing::Values("store/com.vantor.gs.state.DefaultStateManager.dat"));

TEST(Save, of_the_coins_alone_may_be_damaged_and_what_was_bought_is_still_there) {
    test::Player player;
    player.toHub(6);
    player.press("storeTab");
    player.press("bundle_tiny/purchaseButton");
    player.press("PhoneSheet/pay");
    player.press("PurchaseCompletePopup/buybutton");
    player.wait(2);
    const int coins = player.coins();
    for (int start = 0; start < 2; ++start) {
        if (start == 0) {
            ASSERT_FALSE(player.runtime().storage().write("store/currency_coins.dat", "torn"));
        }
        player.kill();
        if (start == 0) player.press("GenericPopup/okButton");
        player.pressPlay();
        EXPECT_EQ(player.coins(), coins) << start;
    }
}

TEST(Save, damage_that_is_found_later_in_the_run_is_told_too) {
    test::Game game;
    game.toHub();
    ASSERT_FALSE(game.runtime().storage().write("store/album.dat", "torn"));
    Singleton::gs().recover("album");
    ASSERT_TRUE(game.waitFor("GenericPopup/okButton"));
    EXPECT_TRUE(game.showsText("damaged"));
}

TEST(Save, a_folder_that_cannot_be_written_is_told_once_and_does_not_stop_play) {
    test::Game game({.ground = {.storageFolder = "/dev/null/hollowmere"}});
    ASSERT_TRUE(game.waitFor("GenericPopup/okButton"));
    EXPECT_TRUE(game.showsText("Cannot save"));
    game.tap("GenericPopup/okButton");
    game.wait(1);

    game.toHub(3);
    Singleton::lifeManager().spendALife();
    game.wait(30);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 3);
    EXPECT_EQ(Singleton::lifeManager().numLife(), 4);
    EXPECT_FALSE(game.showsText("Cannot save"));
}

TEST(Save, nobody_pays_while_nothing_can_be_saved) {
    test::Game game({.ground = {.storageFolder = "/dev/null/hollowmere"}});
    game.press("GenericPopup/okButton");
    game.toHub(6);
    game.press("storeTab");
    for (int attempt = 0; attempt < 2; ++attempt) {
        game.press("bundle_tiny/purchaseButton");
        game.press("GenericPopup/okButton");
        game.wait(1);
        EXPECT_FALSE(game.shows("PhoneSheet/pay"));
    }
}

TEST(Save, a_disk_without_room_is_told_once) {
    test::Game game({.ground = {.storageFolder = "/proc/hollowmere"}});  // nothing can be saved there
    ASSERT_TRUE(game.waitFor("GenericPopup/okButton"));
    EXPECT_TRUE(game.showsText("Free some space"));
    game.tap("GenericPopup/okButton");
    game.wait(30);
    EXPECT_FALSE(game.shows("GenericPopup"));
}

TEST(Save, a_record_of_the_wrong_shape_does_not_close_the_levels) {
    test::Game game;
    game.toTitle();
    Singleton::gs().persist("com.fernlight.match.controller.LocalPersistence", 0,
                            rt::parseJson(R"({"particleOptimizer": {}, "pendingRewards": 7})"));
    game.toLevel(2);
    EXPECT_TRUE(game.waitFor("board"));
}

TEST(Save, a_fresh_start_wipes_the_save_once) {
    test::Game game;
    game.toHub(5);
    game.wait(3);  // until the server has a copy of the save, which must not come back
    ASSERT_FALSE(game.runtime().storage().write("reset.data", "\1"));
    for (const int expected : {1, 2}) {
        game.restart();
        game.toTitle();
        game.wait(1);
        EXPECT_EQ(Singleton::user().unlockedLevelId(), expected);
        Singleton::user().setUnlockedLevelId(2);
    }
}
