#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/LocalPersist.h"
#include "services/player/TimerManager.h"
#include "services/player/User.h"
#include "services/player/UserCleanUp.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using test::bus;

namespace {

User& user() {
    return Singleton::user();
}

struct Records : testing::Test {
    static void give(std::string_view state) {
        const Value members = parseJson(state);
        for (const auto& [key, value] : members.members()) user().set({key}, value);
    }

    test::Services game;
};

}  // namespace

TEST_F(Records, the_first_level_has_no_stars_until_it_is_won) {
    EXPECT_EQ(user().getLevelStars(1), 0);
    user().newLevelScore(1, 100);
    EXPECT_EQ(user().getLevelStars(1), 3);
}

TEST_F(Records, keys_tokens_and_tickets_have_their_own_balances_which_never_go_below_zero) {
    EXPECT_FALSE(user().spendCurrency(1, "keys"));
    Singleton::eventManager().activate(EventDef{
        .id = "hill",
        .type = "LTM",
        .minimap = rt::readRecord<EventMiniMapDef>(rt::parseJson(R"({"goals": [{}], "currency": "key"})"))});
    user().changeKeyTotalAmount("hill", 3);
    EXPECT_TRUE(user().spendCurrency(2, "keys"));
    EXPECT_EQ(user().getCurrencyBalance("keys"), 1);

    user().addCurrency(5, "lanterns", User::Source::Earned, "seasonal_token");
    EXPECT_FALSE(user().spendCurrency(6, "lanterns", "seasonal_token"));
    EXPECT_TRUE(user().spendCurrency(4, "lanterns", "seasonal_token"));
    EXPECT_EQ(user().getFeatureData("Narrative", "lanterns"), 1);

    for (int i = 0; i < 2; ++i) user().addEventCurrency("ticket", 2'000'000'000);
    EXPECT_TRUE(user().spendEventCurrency("ticket", 2'147'483'640));
    EXPECT_FALSE(user().spendEventCurrency("ticket", 8));
    EXPECT_EQ(user().getEventCurrency("ticket"), 7);
}

TEST_F(Records, an_unlimited_booster_is_free_until_its_time_is_up_whatever_its_mark_says) {
    user().adjustBooster(User::PREGAME_BOOSTER, "rainbow", 1);
    user().updateInfiniteBoosters(Value::object(
        {{"rainbow",
          Value::object({{"boosterIsActive", true}, {"boosterExpirationTime", rt::now() + 5000}})}}));
    const test::Recorder ear(NotificationType::BOOSTERS_CHANGE);
    EXPECT_TRUE(user().spendCurrency(3, "rainbow"));
    user().adjustBooster(User::PREGAME_BOOSTER, "rainbow", -1);
    user().adjustBooster(User::PREGAME_BOOSTER, "rainbow", 1);
    EXPECT_EQ(user().getCurrencyBalance("rainbow"), 2);
    EXPECT_EQ(ear.heard.size(), 1u);
    game.wait(6);
    EXPECT_TRUE(user().spendCurrency(1, "rainbow"));
    EXPECT_EQ(user().getCurrencyBalance("rainbow"), 1);
}

TEST_F(Records, connecting_an_account_again_pays_nothing_more) {
    for (const bool connected : {true, false, true}) user().setConnectedToSIWA(connected);
    user().processFBIncentive();
    game.restart();
    user().processFBIncentive();
    EXPECT_TRUE(user().connectedToSIWA());
    EXPECT_EQ(user().getCurrencyBalance("coins"), 140);
}

TEST_F(Records, only_the_latest_sale_and_the_last_days_requests_are_remembered) {
    for (const char* sale : {"sales.a", "sales.b"})
        user().setFeatureData("LastOfferWithSameDiscount", sale, 1, User::SpecificChanges::Apply);
    EXPECT_EQ(user().getFeatureData("LastOfferWithSameDiscount", "sales"), parseJson(R"({"b": 1})"));

    for (const auto& [name, time] : {std::pair<std::string, int>{"fern", 0}, {"reed", 1}, {"hazel", 86'400}})
        user().markSocialChannelTimestamp("life", {&name, 1}, time);
    EXPECT_EQ(user().lastSocialChannelTimestamps()["life"], parseJson(R"({"reed": 1, "hazel": 86400})"));

    EXPECT_TRUE(user().adjustOneTimeEvent("level 10"));
    EXPECT_FALSE(user().adjustOneTimeEvent("level 10"));
}

TEST_F(Records, old_collectibles_become_stickers_and_leave_those_that_exist_alone) {
    give(
        R"({"collections": {"robin": 5, "pear": 6}, "features": {"Stickers": {"stickers": {"pear": {"isPlaced": false}}}}})");
    user().migrateCollectionToStickers();
    EXPECT_EQ(
        user().getFeatureData("Stickers", "stickers"),
        parseJson(
            R"({"pear": {"isPlaced": false}, "robin": {"unlockedAt": 5, "isPlaced": true, "duplicatedAmount": 1}})"));
    EXPECT_EQ(user().getCollectionValue("robin"), -1);
}

TEST_F(Records, the_clean_up_takes_what_is_left_over_and_spares_marks_and_keys) {
    give(
        R"({"TVT_round": 1, "oneTimeSeen_TVT": true, "events": {"gone": {}, "fizz": {}, "fizz_2": {}, "over": {"shownCompleted": true}, "walked early": {"shownCompleted": true}},
        "claims": {"event/gone/final": 1, "event/fizz/round_0": 1, "page": 1},
        "levels": {"3": {"score": 9, "Stars": 2, "highscore": 1, "statsLastAttemptTimestamp": 1, "keysStarscore": 3}}})");
    EventDef cup{.id = "fizz"};
    cup.secondaryCollection.emplace();
    Singleton::eventManager().activate(cup);
    Singleton::eventManager().activate("over");
    EventDef trail{.id = "walked early"};
    trail.startTime = double(rt::now());
    trail.intervalTime = 9;
    Singleton::eventManager().activate(trail);
    UserCleanUp::cleanUnusedProperties(user());
    UserCleanUp::clearUnusedEventProgress(user());
    EXPECT_TRUE(user().get("TVT_round").isAbsent());
    EXPECT_TRUE(user().getOneTimeSeen("TVT"));
    EXPECT_EQ(user().get("levels.3"), parseJson(R"({"score": 9, "keysStarscore": 3})"));
    EXPECT_EQ(user().get("events"),
              parseJson(R"({"fizz": {}, "fizz_2": {}, "walked early": {"shownCompleted": true}})"));
    EXPECT_EQ(user().get("claims"), parseJson(R"({"event/fizz/round_0": 1, "page": 1})"));

    for (const bool wasAhead : {false, true}) {  // whether the device's clock was a minute ahead
        if (wasAhead) game.restart(-60);
        UserCleanUp::takeBackIfItWasEarly();
        EXPECT_EQ(user().get("events").has("gone"), wasAhead);
        EXPECT_EQ(user().get("claims").has("event/gone/final"), wasAhead);
    }
}

TEST_F(Records, the_events_are_cleaned_up_once_a_month_when_the_backend_has_told_which_there_are) {
    constexpr rt::Milliseconds DAY = 86'400'000;
    Singleton::eventManager().activate("fizz");
    const std::tuple<bool, rt::Milliseconds, bool> cases[] = {{false, 999 * DAY, false},
                                                              {true, 999 * DAY, true},
                                                              {true, 30 * DAY, false},
                                                              {true, 30 * DAY + 1, true}};
    for (const auto& [hasAnswered, ago, cleans] : cases) {
        if (hasAnswered) {
            bus().send(NotificationType::MAP_READY);
            game.wait(0.1);
        }
        const rt::Milliseconds lastTime = rt::now() - ago;
        give(R"({"events": {"gone": {}, "fizz": {}}})");
        user().setFeatureData("Misc", "userStateEventsLastFix", lastTime);
        UserCleanUp::runIfDue();
        EXPECT_EQ(user().get("events.gone").isAbsent(), cleans) << lastTime;
        EXPECT_EQ(user().getFeatureData("Misc", "userStateEventsLastFix"), cleans ? rt::now() : lastTime);
    }
}

TEST(Recovery, makes_one_of_two_copies_but_brings_no_deleted_account_back) {
    struct Case {
        const char *own, *offered;
        int level, gems;
        bool announced;
    };
    const Case cases[] = {
        {R"({"maxLevel": 2, "uranium": 9})", R"({"maxLevel": 15, "uranium": 3})", 15, 12, true},
        {R"({"maxLevel": 16, "uranium": 9})", R"({"maxLevel": 15, "uranium": 3})", 16, 12, true},
        {R"({"uranium": 9})", R"({"maxLevel": 15, "uranium": 3, "deletedDAta": true})", 1, 0, false},
        {R"({"uranium": 9, "lastPurchaseTimestamp": 5})", R"({"uranium": 3, "deletedDAta": true})", 1, 9,
         false},
        {R"({"maxLevel": 4, "uranium": 9})", R"({"maxLevel": 15, "deletedDAta": true})", 4, 9, false}};
    for (const Case& c : cases) {
        test::Services game;
        const test::Recorder ear(NotificationType::STATE_RECOVER_COMPLETED);
        Records::give(c.own);
        user().onStateRecovered(parseJson(c.offered));
        EXPECT_EQ(user().unlockedLevelId(), c.level) << c.own;
        EXPECT_EQ(user().getCurrencyBalance("uranium"), c.gems) << c.own;
        EXPECT_EQ(ear.heard.size(), c.announced) << c.own;
    }
}

TEST_F(Records, the_devices_record_is_saved_at_most_every_two_seconds_and_on_leaving) {
    LocalPersist& local = Singleton::localPersist();
    const auto savedAfter = [&](int streak, double seconds) {
        if (streak > 0) local.edit([=](LocalData& data) { data.winStreak = streak; });
        game.wait(seconds);
        return Singleton::gs()
            .recover("com.fernlight.match.controller.LocalPersistence")["winStreak"]
            .toInt();
    };
    game.wait(10);
    EXPECT_EQ(savedAfter(1, 0.5), 1);
    EXPECT_EQ(savedAfter(2, 1), 1);
    EXPECT_EQ(savedAfter(0, 1), 2);
    EXPECT_EQ(savedAfter(3, 0.1), 2);
    bus().send(NotificationType::DEACTIVATE);
    EXPECT_EQ(savedAfter(0, 0.1), 3);
}

TEST_F(Records, the_apps_clock_tells_when_the_player_left_until_its_first_tick) {
    EXPECT_EQ(Singleton::timerManager().getTime(), rt::now());
    game.wait(3);
    bus().send(NotificationType::DEACTIVATE);
    const rt::Milliseconds left = Singleton::timerManager().getTime();
    game.restart(1800);
    EXPECT_EQ(Singleton::timerManager().getTime(), left);
    game.wait(1.1);
    EXPECT_NEAR(double(Singleton::timerManager().getTime()), double(rt::now()), 200);
}
