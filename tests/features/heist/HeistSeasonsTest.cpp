#include "features/heist/HeistEvents.h"

#include "features/heist/doors/HeistFilter.h"
#include "features/heist/doors/HeistRewardsPool.h"
#include "services/player/LifeManager.h"
#include "support/Heist.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;

namespace {

struct HeistSeasons : testing::Test {
    HeistSeasons() { Singleton::lifeManager().init(5, 20, 300); }
    static void define(std::string_view document) {
        Singleton::bootstrapConfig().store("HeistEventsConfig", rt::parseJson(document));
        Singleton::heistManager().refreshEvents();
    }
    static HeistEvents& events() { return Singleton::heistManager().heistEvents(); }

    test::Services game;
};

TEST_F(HeistSeasons, read_the_floors_that_a_key_names) {
    for (const auto& [key, expected] : {std::pair{"1-3,5", "1235"},
                                        {"7", "7"},
                                        {"3-1", ""},
                                        {"1-3-5", "123"},
                                        {" 5", ""},
                                        {"-3", ""},
                                        {"5,", "5"},
                                        {"2-x", ""}}) {
        define(R"({"events": [{"tableId": "t"}], "tables": {"t": {")" + std::string(key) +
               R"(": {"floorRarity": "jackpot"}}}})");
        std::string golden;
        for (int floor = 0; floor < 10; ++floor)
            if (events().isGoldenVault(0, floor)) golden += std::to_string(floor);
        EXPECT_EQ(golden, expected) << key;
    }
}

TEST_F(HeistSeasons, hand_over_at_once_and_fall_back_to_the_first) {
    define(R"({"events": [{"enabled": false, "tableId": "a"},
                          {"enabled": true, "startTime": 1800000000000, "endTime": 1800000060000, "seasonId": 7},
                          {"enabled": true, "tableId": "no such"}, {"seasonId": "off"}],
               "tables": {"a": {"1": {"floorRarity": "a"}}, "default": {"1": {"floorRarity": "usual"}}}})");
    const auto nameAndFloor = [] {
        const int season = events().getCurrentValidEventIndex();
        return std::to_string(season) + Singleton::heistManager().getSeasonalKey() +
               events().getFloorRarity(season, 1);
    };
    EXPECT_EQ(nameAndFloor(), "1heist_7usual");
    game.runtime().time().advance(60);
    EXPECT_EQ(nameAndFloor(), "1heist_7usual");
    game.runtime().time().advance(1);
    EXPECT_EQ(nameAndFloor(), "2usual");
    define(R"({"events": [{"tableId": "a"}], "tables": {"a": {"1": {"floorRarity": "a"}}}})");
    EXPECT_EQ(nameAndFloor(), "0a");
}

TEST_F(HeistSeasons, keep_back_what_the_player_has_enough_of) {
    struct Case {
        const char *filter, *reward;
        bool allowed;
    };
    heistRecord().set(UserData::DM_KEEP_PLAYING_COUNT, 1);
    for (const Case& each : {Case{R"({"coins": {"enabled": true, "maxValue": 90}})", "coins", false},
                             {R"({"coins": {"enabled": true, "maxValue": 91}})", "coins", true},
                             {R"({"coins": {"enabled": false, "maxValue": 1}})", "coins", true},
                             {R"({"coins": {"enabled": true, "minValue": 91}})", "coins", false},
                             {R"({"life": {"enabled": true, "maxValue": 5}})", "life", false},
                             {R"({"life": {"enabled": true, "maxValue": 5}})", "coins", true},
                             {R"({"coins": {"enabled": true, "keepPlayingPayed": 2}})", "coins", false},
                             {R"({"coins": {"enabled": true, "keepPlayingNotPayed": 1}})", "coins", false},
                             {R"({"coins": {"enabled": true, "keepPlayingNotPayed": 2}})", "coins", true},
                             {R"({"row_breaker": {"enabled": true, "minValue": 9}})", "row_breaker", true}}) {
        heistRecord().set(UserData::DM_FILTERS, rt::parseJson(each.filter));
        EXPECT_EQ(HeistFilters::getParsedFilters().applyFilterToRewardData({.rewardId = each.reward}),
                  each.allowed)
            << each.filter;
    }
}

TEST_F(HeistSeasons, draw_each_row_of_a_pool_once_and_roll_its_amount) {
    const HeistRewardsPool pool({{.rewardId = "coins", .quantity = "5-10", .weightNormalVault = 1},
                                 {.rewardId = "C1-C-1001", .quantity = 1, .weightNormalVault = 1},
                                 {.rewardId = "uranium", .quantity = "3", .weightNormalVault = 1}});
    std::vector<int> drawn;
    std::map<std::string, HeistRewardDef> rewards;
    for (int i = 0; i < 3; ++i) {
        const auto reward = pool.getRandomRewardDefFromPool(false, drawn);
        ASSERT_TRUE(reward);
        rewards[reward->name] = *reward;
    }
    EXPECT_FALSE(pool.getRandomRewardDefFromPool(false, drawn));
    EXPECT_THAT(drawn, testing::UnorderedElementsAre(0, 1, 2));
    EXPECT_EQ(rewards["coins"].minAmount * 100 + rewards["coins"].maxAmount, 510);
    EXPECT_EQ(rewards["uranium"].minAmount * 100 + rewards["uranium"].maxAmount, 303);
    EXPECT_EQ(rewards["C1-C-1001"].type, "component");
}

TEST_F(HeistSeasons, give_each_hint_when_it_is_due) {
    HeistManager& heist = test::openTheCellar(
        R"({"randomTooltipPercentage": 0, "hints": {"firstTime": "first", "intro": "intro",
        "golden": "gold", "nearGolden": "near", "nearJackpot": "nearJack", "betterRewards": "better"}})");
    const auto hintOn = [&](int floor, bool opening = false) {
        heist.setCurrentFloorLevel(floor);
        return heist.getTooltipKey(opening);
    };
    EXPECT_EQ(hintOn(1), "first");
    EXPECT_EQ(hintOn(1, true), "intro");
    EXPECT_EQ(hintOn(1, true), "");
    EXPECT_THAT((std::array{hintOn(4), hintOn(4), hintOn(5), hintOn(6), hintOn(6), hintOn(14)}),
                ElementsAre("near", "", "gold", "better", "", "nearJack"));
    game.runtime().time().advance(86'400);
    EXPECT_EQ(hintOn(1, true), "intro");
}

}  // namespace
