// The server's own campaigns in the real game.
#include "../features/diorama/AtHome.h"
#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/CRMManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "runtime/touch/Input.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/phone/Phone.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/TestServer.h"
#include "support/Tutorials.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

struct CampaignRoad : testing::Test, test::Player {
    CampaignRoad() : Player({.ground = {.live = true}}) { server().offerCampaigns(); }

    static CRMManager& crm() { return Singleton::crmManager(); }
    static User& user() { return Singleton::user(); }

    // Comes home, and answers the campaigns that open there by themselves.
    void comeHome(int level) {
        toHub(level);
        closePopups();
        for (int i = 0; i < 3 && campaignComes(8); ++i) takeOrLeave();
    }
    void takeOrLeave() {
        press(shows("campaign/ok") ? "campaign/ok" : "campaign/close");
        closePopups();
    }
    bool campaignComes(double seconds = 15) {
        return waitUntil([] { return crm().hasPopup(); }, seconds);
    }
    bool badgeComes() {
        return waitUntil([] { return crm().hasMapBadge(); }, 15);
    }
    void closePopups() {
        for (int i = 0; i < 9 && waitUntil([] { return FLPopUpManager::getCurrentPopUp(); }, 3); ++i) {
            press(rt::Key::Back);
            wait(1);
        }
    }
};

}  // namespace

TEST_F(CampaignRoad, the_welcome_opens_at_home_pays_and_never_comes_again) {
    toHub(11);
    ASSERT_FALSE(campaignComes());
    user().setUnlockedLevelId(12);
    EXPECT_TRUE(Singleton::sessionFlags().tutorialCompleted);
    Singleton::uiManager().resetMainScreen();
    ASSERT_TRUE(campaignComes());
    press("campaign/ok");
    EXPECT_EQ(coins(), 190);
    wait(5);

    server().loseFile();
    restart();
    toHub(12);
    EXPECT_FALSE(campaignComes());
    EXPECT_EQ(coins(), 190);
}

TEST_F(CampaignRoad, the_back_key_takes_a_gift_along_and_leaves_an_offer) {
    toHub(50);
    closePopups();
    ASSERT_TRUE(campaignComes());
    press(rt::Key::Back);
    EXPECT_TRUE(waitUntil([] { return coins() == 190; }, 5));
    closePopups();
    ASSERT_TRUE(badgeComes());
    press("campaign/ok");
    ASSERT_TRUE(campaignComes());
    press(rt::Key::Back);
    wait(1);
    EXPECT_FALSE(crm().hasPopup());
    EXPECT_EQ(coins(), 190);
}

TEST_F(CampaignRoad, a_gift_that_was_on_the_screen_as_the_game_ended_is_given_at_the_next_start) {
    toHub(50);
    closePopups();
    ASSERT_TRUE(campaignComes());
    ASSERT_EQ(coins(), 90);
    for (int start = 1; start <= 2; ++start) {
        wait(1);
        restart();
        toHub(50);
        EXPECT_EQ(coins(), 190) << "start " << start;
    }
}

TEST_F(CampaignRoad, at_most_one_campaign_a_day_opens_unasked) {
    std::vector<int> days;
    for (int day = 1; day <= 9; ++day) {
        for (int start = 0; start < 2; ++start) {
            toHub(30);
            for (int i = 0; i < 3 && campaignComes(8); ++i, takeOrLeave()) days.push_back(day);
            wait(3);
            restart();
        }
        runtime().time().advance(86'400);
    }
    EXPECT_THAT(days, testing::ElementsAre(1, 2, 9));  // the welcome, then a basket each week
}

TEST_F(CampaignRoad, a_campaign_waits_until_the_day_s_wheel_is_closed) {
    comeHome(30);
    restart(8 * 86'400);
    pressPlay();
    ASSERT_TRUE(waitToSee("DailyWheelPopup"));
    EXPECT_FALSE(campaignComes(3));
    press("DailyWheelPopup/spinButton");
    press("RewardPopup/playButton");
    EXPECT_TRUE(campaignComes()) << tree();
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
}

TEST_F(CampaignRoad, a_campaign_that_waits_does_not_open_over_another_page) {
    comeHome(30);
    restart(8 * 86'400);
    pressPlay();
    ASSERT_TRUE(waitToSee("DailyWheelPopup"));
    bus().send(NotificationType::CHANGE_CURRENT_SCREEN, std::string("social"));
    press("DailyWheelPopup/spinButton");
    press("RewardPopup/playButton");
    EXPECT_FALSE(campaignComes(5));
    press("dioramaTab/button");
    wait(1);
    Singleton::uiManager().resetMainScreen();
    EXPECT_TRUE(campaignComes());
}

TEST_F(CampaignRoad, the_town_thanks_whoever_has_won_the_last_level) {
    toHub(200);
    user().setLevelScore(user().maxLevel(), 1000);
    std::set<std::string> titles;
    for (int day = 0; day < 9; ++day) {  // the campaign comes only when no Lantern Party runs
        runtime().time().advance(86'400);
        restart();
        toHub(200);
        closePopups();
        for (int i = 0; i < 3 && campaignComes(8); ++i, takeOrLeave()) titles.insert(textOf("campaign"));
    }
    EXPECT_TRUE(titles.contains("This one's on us"));
}

TEST_F(CampaignRoad, the_starter_pack_and_the_savings_are_sold_through_their_badges) {
    comeHome(50);
    ASSERT_TRUE(badgeComes());
    phone().alwaysAnswer("payment", "pay");
    press("campaign/ok");
    ASSERT_TRUE(campaignComes());
    press("campaign/buy");
    EXPECT_TRUE(waitUntil([] { return coins() == 590; }));

    user().addCurrency(450, StoreManager::VESSA_COINS, User::Source::Earned);
    closePopups();
    ASSERT_TRUE(badgeComes());
    press("campaign/ok");
    ASSERT_TRUE(campaignComes());
    press("campaign/buy");
    EXPECT_TRUE(waitUntil([] { return coins() == 1040; }));
    closePopups();
    EXPECT_FALSE(badgeComes());
}

TEST_F(CampaignRoad, the_badge_covers_no_button_of_home) {
    comeHome(50);
    Singleton::eventManager().activate(EventDef{.id = "run", .type = "WSE"});
    ASSERT_TRUE(badgeComes());
    const rt::Rect badge = the<rt::DisplayObject>("campaign").globalBounds();
    const auto expectFree = [&](std::string_view button) {
        const rt::Rect place = the<rt::DisplayObject>(button).globalBounds();
        EXPECT_TRUE(badge.intersected(place).empty()) << button << " at " << place.x << "," << place.y;
    };
    // After this many stickers, the marker for the next one is very low on the left or right of the screen.
    for (const auto& [scene, stickers] : {std::pair{1, 3}, {1, 5}, {3, 4}, {4, 4}, {6, 1}, {6, 2}}) {
        test::diorama::progressTo(scene, stickers);
        test::diorama::comeHomeAgain(*this);
        ASSERT_TRUE(waitToSee("spotButton", 10));
        expectFree("spotButton");
    }
    expectFree("turboButton");
}

TEST_F(CampaignRoad, an_offer_that_was_left_is_sold_in_the_shop_until_it_ends) {
    comeHome(50);
    ASSERT_TRUE(badgeComes());
    press("campaign/ok");
    ASSERT_TRUE(campaignComes());
    press("campaign/close");
    phone().willAnswer("payment", "pay");
    press("storeTab");
    press("starter_pack/purchaseButton");
    EXPECT_TRUE(waitUntil([] { return coins() == 590; }));
    closePopups();
    EXPECT_FALSE(shows("starter_pack"));
}

TEST_F(CampaignRoad, a_pack_that_is_paid_for_after_the_game_was_closed_is_not_offered_again) {
    comeHome(50);
    ASSERT_TRUE(badgeComes());
    phone().willAnswer("payment", "later");
    press("campaign/ok");
    ASSERT_TRUE(campaignComes());
    press("campaign/buy");
    wait(2);
    runtime().time().advance(600);
    restart();
    comeHome(50);
    EXPECT_TRUE(waitUntil([] { return coins() == 590; }));
    closePopups();
    EXPECT_FALSE(badgeComes());
    EXPECT_EQ(std::ranges::count(server().requests(), "starter",
                                 [](const auto& heard) {
                                     return heard.name.ends_with("/completed") ? heard.body["id"].toString()
                                                                               : "";
                                 }),
              1);
}

TEST_F(CampaignRoad, coins_from_the_sofa_finish_the_purchase_that_lacked_them) {
    comeHome(14);
    ASSERT_TRUE(user().spendCurrency(coins() - 3, "coins"));
    const AbstractStoreObject mallets =
        *Singleton::storeManager().getStoreItem("booster", "single_block_breaker");
    std::optional<bool> bought;
    Singleton::purchaseFlowManager().buy(mallets, [&](bool success) { bought = success; });
    press("campaign/ok");
    wait(1);
    EXPECT_EQ(coins(), 93) << "he sees them first";
    press("RewardPopup/playButton");
    wait(1);
    EXPECT_EQ(bought, true);
    EXPECT_EQ(coins(), 93 - mallets.price());
}

TEST_F(CampaignRoad, solomirs_tea_brings_the_hearts_back_at_home) {
    comeHome(14);
    for (const int hearts : {5, 0}) {  // some players get their hearts back on the way home
        Singleton::lifeManager().setNumLife(0);
        test::bus().send(NotificationType::MAP_LOADING);
        test::bus().send(NotificationType::BACK_TO_MAP);
        Singleton::lifeManager().setNumLife(hearts);
        test::beginTutorial();
        test::bus().send(NotificationType::CRM_MAP_LOADED);
        EXPECT_FALSE(campaignComes(2));
        test::endTutorial();
        test::bus().send(NotificationType::CHECK_CRM_POPUPS);
        ASSERT_EQ(campaignComes(2), hearts == 0);
    }
    press("campaign/ok");
    EXPECT_TRUE(waitUntil([] { return hearts() == 5; }));
}

TEST_F(CampaignRoad, a_promo_code_is_typed_in_the_settings) {
    comeHome(14);
    const int before = coins();
    for (const auto& [code, paid] : {std::pair("juicefresh", 0), {"freshjuice", 100}, {"freshjuice", 100}}) {
        press("settingsButton");
        press("btnPromo");
        tap("campaign/code");
        runtime().input().type(code);
        press(rt::Key::Enter);
        wait(2);
        press("campaign/close");
        EXPECT_EQ(coins(), before + paid) << code;
        closePopups();
    }
}
