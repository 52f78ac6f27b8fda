/*
 * Plays the heist through its popups, pressing buttons as a player would, and checks what is shown
 * against bags, coins and the saved run. The fixture brings a player to the hub and opens the
 * cellar with a trap chance of 0, so doors can be picked without luck. Tests then set the time of
 * the next free run, because that decides whether the way in costs a bag.
 */
#include "features/heist/popups/HeistAreYouSurePopup.h"
#include "features/heist/popups/HeistEndPopup.h"
#include "features/heist/popups/HeistEquipmentStore.h"
#include "features/heist/popups/HeistIntroPopup.h"
#include "features/heist/popups/HeistSeasonPopup.h"
#include "features/rewards/Rewards.h"
#include "play/InTheCellar.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Heist.h"
#include "support/Player.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/PopupClasses.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct HeistPopups : testing::Test {
    HeistPopups() {
        game.toHub(30);
        game.wait(6);
        Singleton::user().recordPopupShownTime("HeistFTUE");
        test::openTheCellar(
            R"({"specialMoments": [{"startTime": 1, "endTime": 9e15, "vossbergPercentage": 0}]})");
        test::loadTheCellar(game);
    }
    static HeistManager& heist() { return Singleton::heistManager(); }
    static int bags() { return Singleton::user().getCurrencyBalance("heist_bag"); }
    static void useUpTheFreeRun() { test::makeTheNextFreeHeistCome(40'000); }

    // Leaves a run standing on floor 4 with three floors behind it. The 50 coins are added by
    // hand, so the loot has coins in it whatever the doors gave.
    void winThreeFloors() {
        ASSERT_TRUE(heist().startHeist());
        for (int i = 0; i < 3; ++i) heist().heistStateManager().pick(0), heist().heistStateManager().goOn();
        heist().addRewardToBounty(rewardNamed("coins", 50));
    }
    // What the player has once the loot is paid.
    int coinsWithLoot() { return game.coins() + int(heist().openBounty("coins")); }

    test::Player game;
};

}  // namespace

TEST_F(HeistPopups, without_a_bag_the_way_in_leads_to_the_shop_and_back) {
    // With a free run at hand the play button would start it and never lead to the shop.
    useUpTheFreeRun();
    Singleton::user().addCurrency(100, "coins", User::Source::Earned);
    game.open<HeistIntroPopup>();
    // The 40,000 seconds set above are 11 hours, 6 minutes and 40 seconds.
    EXPECT_EQ(game.textOf("timerText"), "11h 6m 40s");
    game.press("playTheHeistButton");
    EXPECT_TRUE(game.shows("HeistEquipmentStore"));
    EXPECT_FALSE(heist().hasSavedRun());

    game.press("purchaseButton");
    game.wait(1);
    EXPECT_EQ(bags(), 3);
    EXPECT_EQ(game.coins(), 40);
    EXPECT_FALSE(game.shows("HeistEquipmentStore"));
    EXPECT_EQ(game.textOf("heistTextIntro"), "3");
    game.press("playTheHeistButton");
    EXPECT_TRUE(heist().hasSavedRun());
    EXPECT_EQ(bags(), 2);
}

TEST_F(HeistPopups, a_free_run_that_comes_due_shows_within_a_second) {
    // The popup is opened while 5 seconds are still to go and stays open, so it has to notice by
    // itself that the time has passed.
    test::makeTheNextFreeHeistCome(5);
    game.open<HeistIntroPopup>();
    EXPECT_FALSE(game.shows("freeHeistAvailable"));
    game.wait(6);
    EXPECT_TRUE(game.shows("freeHeistAvailable") && !game.shows("freeHeistNotAvailable"));
}

TEST_F(HeistPopups, the_way_in_shows_how_many_bags_it_takes_now) {
    useUpTheFreeRun();
    Singleton::user().addCurrency(5, "heist_bag", User::Source::Earned);
    game.open<HeistIntroPopup>();
    EXPECT_EQ(game.textOf("equipmentCostAmount"), "x1");
    game.server().command(R"(config HeistConfig {"entryEquipmentCost": 2})");
    // Fetches the new config while the popup is open. The label has to follow without reopening,
    // and the press then takes 2 of the 5 bags.
    Singleton::gs().update();
    game.wait(0.5);
    EXPECT_EQ(game.textOf("equipmentCostAmount"), "x2");
    game.press("playTheHeistButton");
    EXPECT_EQ(bags(), 3);
}

TEST_F(HeistPopups, the_loot_is_paid_once_however_its_popup_is_left) {
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"home", [&] { game.press("leaveButton"); }},
        {"again", [&] { game.press("heistAgainButton"); }},
        {"the store", [] { test::bus().send(NotificationType::STORE_SCREEN_TAB_CHANGE); }}};
    for (const auto& [way, leave] : ways) {
        // A free run that is already due lets each pass start without a bag.
        test::makeTheNextFreeHeistCome(-1);
        winThreeFloors();
        game.open<HeistAreYouSureWinPopup>();
        game.press("exitButton");
        game.wait(1);
        EXPECT_EQ(heist().getCurrentFloorLevel(), 3);
        // Taken after the run has ended and before anything is paid, so it is the exact balance
        // that each way out must lead to.
        const int due = coinsWithLoot();
        EXPECT_GE(due - game.coins(), 50);

        FLPopUpManager::closeAllPopUps();  // not by the player, so the prize still has to be shown
        game.wait(1);
        EXPECT_TRUE(heist().isWinPopupOwed()) << way;
        game.open<HeistEndWinPopup>();
        leave();
        game.wait(1);
        EXPECT_EQ(game.coins(), due) << way;
        EXPECT_FALSE(game.shows("HeistEndWinPopup") || heist().isWinPopupOwed()) << way;
        // A way out may have opened a popup or, as with "again", a new run. Both are closed and
        // any loot is paid, so that the next pass starts from nothing.
        FLPopUpManager::closeAllPopUps();
        heist().heistStateManager().leaveWithLoot();
        heist().awardBounty();
        game.wait(1);
    }
}

TEST_F(HeistPopups, giving_up_shows_what_is_lost_and_pays_nothing) {
    winThreeFloors();
    // Changed only now, because with this chance from the start the three floors could not be
    // counted on. The next pick is then sure to meet the trap.
    test::changeDocument(
        "HeistConfig",
        R"({"specialMoments": [{"startTime": 1, "endTime": 9e15, "vossbergPercentage": 100}]})");
    ASSERT_FALSE(heist().heistStateManager().pick(0));
    const int coins = game.coins();
    game.open<HeistAreYouSureLosePopup>();
    // Backing out of the question must leave the run as it was; only the second visit gives up.
    game.press("keepPlayingButton");
    EXPECT_TRUE(heist().hasSavedRun());

    game.open<HeistAreYouSureLosePopup>();
    game.press("exitButton");
    game.wait(1);
    EXPECT_TRUE(game.showsText("Caught!") && game.shows("RewardElement"));
    EXPECT_TRUE(game.showsText("This stayed in the cellar."));
    game.press("leaveButton");
    game.wait(1);
    EXPECT_EQ(game.coins(), coins);
    EXPECT_FALSE(heist().hasSavedRun() || game.shows("HeistEndLosePopup"));
}

TEST_F(HeistPopups, a_lucky_night_leads_by_the_badge_to_the_way_in) {
    // The popup is made from its name alone and displayed directly, without game.open.
    const auto popup = makePopupNamed(HeistSpecialMomentsPopup::NAME);
    popup->displayPopUp();
    game.wait(1);
    game.press("button");
    game.wait(4);
    EXPECT_TRUE(game.shows("HeistIntroPopup"));
}
