// The heist as a player meets it, from its introduction to the loot.
#include "../features/events/SampleEvents.h"
#include "../features/heist/play/InTheCellar.h"
#include "runtime/touch/Input.h"
#include "services/player/User.h"
#include "support/Campaign.h"
#include "support/Heist.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

constexpr const char* TRAP_ON_THE_SEVENTH_FLOOR =
    R"({"avoidVossberg": [1, 2, 3, 4, 6], "fixedRewardSystemVossbergPercentage": {"baseChance": 100}})";

TEST(HeistRoad, leads_past_gold_and_the_trap_to_the_loot_and_the_next_night_to_nothing) {
    test::Player game({.documents = {{"HeistConfig", rt::parseJson(TRAP_ON_THE_SEVENTH_FLOOR)}}});
    game.toHub(60);
    for (const int page : {1, 2, 3}) game.press("HeistHelpPopup/oknext" + std::to_string(page));
    game.press("HeistHelpPopup/heistPlay");
    game.press("HeistIntroPopup/playTheHeistButton");
    for (int floor = 1; floor <= 7; ++floor) {
        ASSERT_TRUE(game.waitUntil([&] { return test::heist().getCurrentFloorLevel() == floor; }));
        test::tapDoor(game, floor % 4);
    }
    game.press("keepPlayingButton");
    EXPECT_EQ(game.coins(), 60);
    test::tapDoor(game, 1);
    game.waitUntil([] { return test::heist().getCurrentFloorLevel() == 8; });
    game.press("bounceButton");
    game.press("HeistAreYouSureWinPopup/exitButton");
    const double coinsWon = test::heist().openBounty("coins");
    game.press("HeistEndWinPopup/leaveButton");
    game.wait(1);
    EXPECT_EQ(game.coins(), 60 + coinsWon);

    Singleton::user().addCurrency(60, "coins", User::Source::Earned);
    const int coins = game.coins();
    test::changeDocument("HeistConfig", R"({"avoidVossberg": []})");
    game.press("HeistBadge");
    game.press("HeistSeasonPopup/playButton");
    game.press("HeistIntroPopup/addHeistIntro");
    game.press("HeistEquipmentStore/exitButton");
    Singleton::user().addCurrency(1, "heist_bag", User::Source::Earned);
    game.press("HeistIntroPopup/playTheHeistButton");
    test::tapDoor(game, 0);
    game.press("keepPlayingLeaveButton");
    game.press("HeistAreYouSureLosePopup/exitButton");
    game.press("HeistEndLosePopup/leaveButton");
    game.wait(1);
    EXPECT_EQ(game.coins(), coins);
    EXPECT_FALSE(test::heist().hasSavedRun());
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(HeistRoad, whoever_finds_the_cellar_alone_is_taught_there_and_not_afterwards) {
    test::Player game({.documents = {{"FeaturesConfig", rt::parseJson(R"({"popupLimiterMaxAmount": 0})")}}});
    game.toHub(62);  // the limit of 0 popups leaves out the heist's introduction
    game.press("HeistBadge");
    game.press("HeistHelpPopup/exitButton1");
    game.press("HeistIntroPopup/playTheHeistButton");
    test::tapDoor(game, 0);
    game.press("bounceButton");
    game.press("HeistAreYouSureWinPopup/exitButton");
    game.press("HeistEndWinPopup/leaveButton");
    game.restart();
    game.toTitle();
    test::changeDocument("FeaturesConfig", R"({"popupLimiterMaxAmount": 3})");
    game.pressPlay();
    EXPECT_FALSE(game.waitFor("HeistHelpPopup/oknext1", 20));
}

// The popup that the badge opens waits until the campaign is closed.
TEST(HeistRoad, a_badge_that_is_tapped_as_a_campaign_opens_leaves_no_wheel_turning) {
    test::Player game;
    // After the first start, home introduces the heist, and loads the heist's art for that. After the second
    // start, nothing has loaded the art. So a tap on the badge loads it, and shows a turning wheel meanwhile.
    for (int start = 0; start < 2; ++start) {
        if (start > 0) game.restart();
        game.toHub(62);
        test::closeWhatComes(game);
    }
    const rt::Point badge = *game.reachablePointOf(*game.find("HeistBadge"));
    game.runtime().input().press(badge);
    const auto campaign = test::showCampaign();
    game.runtime().input().release(badge);
    game.wait(3);
    Singleton::crmManager().forceClose();
    game.press("HeistSeasonPopup/closeButton");
    game.wait(2);
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitToSee("PregameRevampPopup", 5));
}

}  // namespace
