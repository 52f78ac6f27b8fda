#include "board/definitions/LevelDef.h"
#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/player/User.h"
#include "support/Services.h"

namespace {

using namespace game;

class FirstTryWin : public testing::Test {
protected:
    FirstTryWin() {
        Singleton::bootstrapConfig().store("FirstTryWinConfig", rt::parseJson(R"({
            "enabled": true, "minLevel": 3, "rewardMultiplier": {"3": 4.5, "2": 2, "1": 0, "default": 1},
            "useExtraRewards": true, "currencyEnabled": true,
            "extraRewards": [{"name": "coins", "amount": 10}, {"type": "coins", "amount": 5}, {"name": "?"}]})"));
        user.setUnlockedLevelId(10);
    }

    // Returns the coins and the stars that the win pays.
    std::pair<int, int> win(int id, int attempt, std::string source = "", bool isEoC = false) {
        const int coins = user.getCurrencyBalance("coins"), stars = rule.getStarsCurrency();
        LevelDef level;
        level.numericId = id;
        level.source = std::move(source);
        user.setLevelValue("statsAttempts", id, attempt);
        rule.setFirstWinAttempt(id, attempt);
        rule.claimExtraRewards(level, isEoC);
        return {user.getCurrencyBalance("coins") - coins, rule.getStarsCurrency() - stars};
    }

    test::Services ground;
    User& user = Singleton::user();
    FirstTryWinManager& rule = Singleton::firstTryWinManager();
};

TEST_F(FirstTryWin, an_earlier_win_pays_more) {
    EXPECT_EQ(win(4, 1), std::pair(60, 3));
    EXPECT_EQ(win(5, 2), std::pair(30, 2));
    EXPECT_EQ(user.lastLevelEarnedStars, 2);
    EXPECT_EQ(win(6, 7), std::pair(15, 1));
    EXPECT_EQ(win(1, 7), std::pair(60, 3));
}

TEST_F(FirstTryWin, a_replay_pays_nothing_and_keeps_the_stars_of_the_first_win) {
    user.setLevelValue("statsAttempts", 4, 1);
    EXPECT_EQ(rule.getLevelAttemptFinalValue(4, 1), 2);
    win(4, 2);
    EXPECT_EQ(win(4, 5), std::pair(0, 0));
    EXPECT_EQ(rule.getLevelAttemptFinalValue(4, 1), 2);
    EXPECT_EQ(rule.getRewardMultiplier(4), 1);
}

TEST_F(FirstTryWin, the_rule_waits_for_its_level) {
    user.devMenuSetUnlockLevelId(2);
    EXPECT_EQ(win(2, 1), std::pair(0, 0));
    user.setUnlockedLevelId(3);
    EXPECT_TRUE(rule.enabledOnLevel(2));
}

TEST_F(FirstTryWin, an_events_level_pays_only_beyond_the_last_level_and_then_every_time) {
    Singleton::eventManager().activate(EventDef{.id = "endless", .eoc = EventEocDef{}});
    Singleton::eventManager().activate(EventDef{.id = "race"});
    EXPECT_EQ(win(4, 1, "endless"), std::pair(0, 0));
    EXPECT_EQ(win(4, 2, "race", true), std::pair(0, 0));
    EXPECT_EQ(win(4, 3, "endless", true), std::pair(60, 3));
}

}  // namespace
