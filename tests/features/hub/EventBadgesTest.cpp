#include "Badges.h"
#include "data/formats/Json.h"

#include "features/events/EventManager.h"
#include "features/hub/badges/EventBaseBadge.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/device/phone/Phone.h"
#include "services/player/User.h"
#include "support/Campaign.h"
#include "support/Player.h"

namespace {

using namespace game;

const EventDef& run(const std::string& id, const std::string& members, double secondsLeft) {
    return Singleton::eventManager().activate(
        EventDef::from(rt::parseJson(R"({"enabled": true, "badgeImage": "event_badge_pie",
                                "noticeImageLg": "coin", )" +
                                     members + "}")
                           .set("id", id)
                           .set("startTime", test::msFromNow(-9000))
                           .set("endTime", test::msFromNow(secondsLeft))));
}

IBadge& place(test::BadgeRow& row, const EventDef& event) {
    return row.place(EventBadgeFactory(row.scheduler).create(event));
}

TEST(EventBadges, at_the_end_only_those_stay_who_have_something_to_fetch) {
    struct Case {
        const char *event, *badge;
        double score;
        bool stays;
    };
    test::Player game;
    game.toHub(5);
    int number = 0;
    for (const auto& [event, id, score, stays] :
         {Case{R"("type": "PVP")", "PVP", 9, false},
          {R"("type": "TVT")", "TVT", 0, false},
          {R"("type": "TVT")", "TVT", 1, true},
          {R"("type": "COE")", "COE", 1, false},
          {R"("type": "HRE")", "HRE", 2, true},
          {R"("type": "PVP", "subtype": "WL")", "WL", 2, true},
          {R"("type": "DRO")", "DRO", 1, true},
          {R"("type": "ETT")", "ETT", 9, false},
          {R"("type": "LTM")", "WNW", 9, false},
          {R"("type": "LTM", "minimap": {"currency": "key"})", "BNB", 9, false}}) {
        test::BadgeRow row;
        const EventDef& running = run(std::to_string(++number), event, 2);
        UserEventProgressVO::edit(running.id, [&](auto& saved) {
            saved.setScoreForEvent(running.type, score);
            saved.lastProgressShown = 2;
        });
        IBadge& badge = place(row, running);
        EXPECT_EQ(running.progress().lastProgressShown,
                  running.type == "HRE" ? 0 : 2);  // the Showboat's badge resets what it has shown
        EXPECT_EQ(badge.getId(), id);
        game.wait(6);
        EXPECT_EQ(game.reachablePointOf(badge).has_value(), stays) << event << score;
        for (BadgesContainer* column : row.columns) column->dispose();
    }
}

TEST(EventBadges, a_contest_that_is_over_tells_its_place_and_pays_its_prize_once) {
    test::Player game;
    game.toHub(5);
    const std::string prize = R"([{"type": "currency", "name": "coins", "amount": 40}])";
    for (const std::string& members :
         {R"("type": "PVP", "pvp": {"finalRewards": )" + prize + "}",
          R"("type": "DRO", "leaderboard": {"user": {}, "hasEnded": true, "finalRewards": )" + prize + "}",
          R"("type": "TVT", "tvt": {"user": {}, "users": [{"score": 2}], "finalRewards": )" + prize + "}"}) {
        const EventDef& over = run(members.substr(9, 3), members, -5);
        const int coins = test::Player::coins();
        if (over.tvt) {
            Singleton::setNetworkAvailable(false);
            test::BadgeRow row;
            place(row, over).onBadgeClicked();
            EXPECT_FALSE(over.progress().shownCompleted);
            Singleton::setNetworkAvailable(true);
        }
        for (int time = 0; time < 2; ++time) {
            test::BadgeRow row;
            place(row, over).onBadgeClicked();
            game.wait(1);
            EXPECT_EQ(test::Player::coins(), coins + 40) << members;
            ASSERT_EQ(game.shows("EventEndRewardsPopup"), time == 0) << members;
            if (time > 0) continue;
            EXPECT_EQ(game.textOf("EventEndRewardsPopup/rankText"), "You came 1st");
            game.press("EventEndRewardsPopup/claimButton");
            game.wait(1);
        }
        EXPECT_TRUE(over.progress().shownCompleted);
    }
}

TEST(EventBadges, the_league_counts_down_to_the_end_of_its_registration) {
    test::Player game;
    game.toHub(5);
    test::BadgeRow row;
    const std::string ends = std::to_string(std::int64_t(test::msFromNow(100)));
    const EventDef& league =
        run("l", R"("type": "PVP", "subtype": "WL", "preEvent": {"endTime": )" + ends + "}", 900);
    EXPECT_NEAR(place(row, league).getTimeLeft(), 100'000, 50);
    game.wait(101);
    EXPECT_NEAR(place(row, league).getTimeLeft(), 799'000, 500);
}

TEST(EventBadges, the_league_calls_its_players_until_they_have_come_to_the_round) {
    test::Player game;
    game.toHub(5);
    const EventDef& league =
        run("l", R"("type": "PVP", "subtype": "WL", "preEvent": {"endTime": 1}, "pvp": {"user": {}})", 900);
    const auto calls = [&] {
        test::BadgeRow row;
        IBadge& badge = place(row, league);
        row.scheduler->executeBehaviours([] {});
        game.wait(2);
        const bool isMarked = game.shows("WLBadge/notification");
        badge.onBadgeClicked();
        return isMarked;
    };
    EXPECT_FALSE(calls());
    UserEventProgressVO::edit("l", [](auto& progress) { progress.registered = true; });
    EXPECT_TRUE(calls());
    EXPECT_FALSE(calls());
}

TEST(FeaturedPanel, marks_a_captured_stall_until_it_is_tapped_and_goes_with_its_event) {
    test::Player game(
        {.documents = {{"MainMapConfig", rt::parseJson(R"({"featuredPanel": {"type": "ETT"}})")}}});
    game.toHub(5);
    EXPECT_FALSE(game.shows("DioramaExtraEventPanel"));
    run("market", R"("type": "ETT")", 40);
    game.toLevel(3);
    game.toHub(5);
    test::Recorder arrival(NotificationType::DIORAMA_SCREEN_FLOW_ENDED);
    ASSERT_TRUE(game.waitUntil([&] { return !arrival.heard.empty(); }));
    const auto isMarked = [&] {
        game.wait(1.1);
        return game.shows("DioramaExtraEventPanel/notification");
    };
    EXPECT_FALSE(isMarked());
    test::bus().send(NotificationType::CAPTURE_ENEMY);
    EXPECT_TRUE(isMarked());
    game.press("DioramaExtraEventPanel/button");
    EXPECT_FALSE(isMarked());
    game.wait(40);
    EXPECT_FALSE(game.shows("DioramaExtraEventPanel"));
}

TEST(FeaturedPanel, of_a_sale_outlasts_other_payments_and_goes_once_that_is_bought_or_over) {
    test::Player game(
        {.documents = {{"MainMapConfig", rt::parseJson(R"({"featuredPanel": {"type": "Sale"}})")}}});
    game.phone().alwaysAnswer("payment", "pay");
    game.toHub(5);
    const char* const sale = R"({"package": "com.vantor.hollowmere.coins_1", "coins": 300, "price": 0.5})";
    test::startASale(3600, sale);
    game.toLevel(3);
    game.toHub(5);
    ASSERT_TRUE(game.waitFor("DioramaExtraEventPanel/button"));
    game.press("storeTab");
    game.press("bundle_tiny/purchaseButton");
    game.press("PurchaseCompletePopup/buybutton");
    game.press("dioramaTab");
    EXPECT_TRUE(game.waitFor("DioramaExtraEventPanel/button"));
    test::showCampaign("sale", sale)->box->click("buy");
    game.press("PurchaseCompletePopup/buybutton");
    game.wait(1);
    EXPECT_FALSE(game.shows("DioramaExtraEventPanel"));

    test::startASale(30, sale);
    game.toLevel(3);
    game.toHub(5);
    ASSERT_TRUE(game.waitFor("DioramaExtraEventPanel/button"));
    game.wait(32);
    EXPECT_FALSE(game.shows("DioramaExtraEventPanel")) << "nobody sells it any more";
}

}  // namespace
