/*
 * Exercises the player's saved state against a full set of test services: progress on the map,
 * stars and keys, attempts, currencies, boosters and requirement checks. Most tests share a
 * fixture that sends the configuration, runs setup() and then works on the one User singleton, so
 * what a test stores can be read back through User, the wallet, a StateMapper or the notification
 * bus. Some send further configuration before they act. The test of a kill builds its services
 * itself, because it needs two lifetimes that share a saved folder.
 */
#include "services/player/User.h"
#include "services/bus/NotificationRecords.h"

#include "data/ObjectUtil.h"
#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/gs/state/Wallet.h"
#include "services/player/LifeManager.h"
#include "services/player/RequirementChecker.h"
#include "services/texts/TimeFormat.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Services.h"
#include "support/Subscriber.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre;

namespace {

User& user() {
    return Singleton::user();
}

// The frontier has to rise first: setCurrentMapLevel() does not go past the unlocked level, so in
// the other order the player would stay behind.
void standAt(int level) {
    user().setUnlockedLevelId(level);
    user().setCurrentMapLevel(level);
}

// Each test gets new services. The configuration is sent before setup() runs. Two embedded
// episodes make level 40 the last one, and earned coins are capped at 999; tests below count on
// both.
struct Profile : testing::Test {
    Profile() {
        game.backendSends(R"({"GameConfig": {"maxEmbeddedEpisode": 2, "caps": {"coins": {"max": 999}}}})");
        user().setup();
    }

    // As a member it is built before the constructor's body runs, so the services exist by the
    // time the body sends to them.
    test::Services game;
};

}  // namespace

// Level 20 is chosen because the one after it also opens an episode, so a single win brings out
// all three kinds of message.
TEST_F(Profile, winning_the_frontier_unlocks_the_next_level_and_says_so_in_order) {
    standAt(20);
    user().setSavedUnlockedLevelId(21);
    std::vector<std::string> heard;
    const auto probe = rt::make<test::Probe>();
    using namespace NotificationType;
    for (const auto& message : {UNLOCK_LEVEL, USER_LEVEL_UP, EPISODE_UNLOCKED})
        probe->on(bus(), message, [&heard, message](const NewLevel& reached) {
            // The message is captured by value because the loop variable is gone by the time the
            // handler runs; `heard` outlives the sending and can be a reference.
            heard.push_back(message.name.text() + std::to_string(reached.newLevel));
        });

    EXPECT_TRUE(user().advanceToNextLevel(20));
    // UNLOCK_LEVEL comes twice, first with 0 as its new level and then with 21. Listeners must
    // cope with both, and the episode is announced last.
    EXPECT_THAT(heard, ElementsAre("unlockLevel0", "unlockLevel21", "userLevelUp21", "episodeUnlocked21"));
    EXPECT_EQ(user().currentLevelId(), 21);
    // The saved frontier of 21 is used up once the player reaches it, and -1 stands for none.
    EXPECT_EQ(user().savedUnlockedLevelId(), -1);
    EXPECT_EQ(Singleton::gs().getIdentifier("maxLevel"), "21");
}

TEST_F(Profile, the_next_place_on_the_map_may_play_another_level) {
    // Place 2 on the map is given level 17, so after a win at place 1 the map level and the level
    // to play differ.
    game.backendSends(R"({"EpisodesConfig": {"episodes": {"1": {"levelMap": {"1": 1, "2": 17}}}}})");
    ASSERT_TRUE(user().advanceToNextLevel(1));
    EXPECT_EQ(user().currentMapLevel(), 2);
    EXPECT_EQ(user().currentLevelId(), 17);
}

TEST_F(Profile, two_wins_count_only_in_a_row) {
    // The rows form one sequence, not separate cases: the last win gives false because the loss
    // before it broke the row.
    for (const auto& [won, wonTwo] : {std::pair{true, false}, {true, true}, {false, false}, {true, false}}) {
        user().setWonLastLevel(won);
        EXPECT_EQ(user().wonLastTwoLevels(), wonTwo);
    }
}

TEST_F(Profile, levels_from_before_the_counting_began_pass_as_played_once) {
    const auto level = [](int id) { return rt::readRecord<LevelDef>(Value::object({{"numericId", id}})); };
    user().setFeatureData("FirstTryWin", "firstLevel", 10);
    user().setLevelPlayedTimes(level(10), 2);
    // With counting begun at level 10, level 9 passes as played once without any record, 10 gives
    // its stored 2, and 11 gives 0 because it is covered by the counting but was not played.
    for (const auto& [id, times] : {std::pair{9, 1}, {10, 2}, {11, 0}})
        EXPECT_EQ(user().getLevelPlayedTimes(level(id)), times) << id;
}

TEST_F(Profile, a_start_clears_away_what_is_out_of_date) {
    // One timestamp is far in the past and one is current, so only the second may survive the next
    // setup().
    user().set("lastSocialChannelTimestamps.gift",
               Value::object({{"old", 1}, {"new", TimeFormat::timestamp()}}));
    user().setFeatureData("Diorama", "pendingRewards", true);
    user().setFeatureData("NUX", "saleSeenOnSession", true);
    game.restart(1);
    user().setup();

    EXPECT_THAT(rt::ObjectUtil::objectKeyToArray(user().get("lastSocialChannelTimestamps.gift")),
                ElementsAre("new"));
    // The stored value was `true`; after the new start it is an empty array, so code that reads
    // the rewards finds a list again.
    EXPECT_EQ(user().getFeatureData("Diorama", "pendingRewards"), Value::array());
    EXPECT_EQ(user().getFeatureData("NUX", "saleSeenOnSession"), false);
}

TEST_F(Profile, notes_whether_a_subscription_runs) {
    // An empty object is enough to count as a running subscription; null means there is none.
    test::Subscriber::grant(Value::object());
    EXPECT_EQ(user().get("subscriptions.VIP_Status"), "active");
    test::Subscriber::grant(nullptr);
    EXPECT_EQ(user().get("subscriptions.VIP_Status"), "inactive");
}

TEST_F(Profile, nothing_else_moves_the_frontier) {
    standAt(10);
    // Place 11 lies beyond the frontier of 10 and is refused, and an attempt to set the frontier
    // back to 4 has no effect either.
    user().setCurrentMapLevel(11);
    user().setUnlockedLevelId(4);
    EXPECT_EQ(user().currentMapLevel(), 10);

    // Only a win on the frontier itself, here 10, moves it. A level below, a level above and 0 all
    // return false.
    for (const int won : {0, 3, 11}) EXPECT_FALSE(user().advanceToNextLevel(won)) << won;
    EXPECT_EQ(user().unlockedLevelId(), 10);
}

TEST_F(Profile, the_last_levels_win_counts_as_soon_as_another_world_is_released) {
    standAt(40);
    EXPECT_FALSE(user().isUserAtEOC());
    user().newLevelScore(40, 500);
    // There is no level 41 yet, so the win is remembered while the map stays at 40.
    user().advanceToNextLevel(40);
    EXPECT_TRUE(user().isUserAtEOC());
    EXPECT_EQ(user().currentMapLevel(), 40);

    // The 3 cannot be a level limit, since the frontier then moves on to 41. The remembered win is
    // applied here without level 40 being played again.
    user().setMaxLevel(3);
    EXPECT_EQ(user().unlockedLevelId(), 41);
}

TEST_F(Profile, under_the_first_try_rule_the_first_winning_attempt_gives_the_stars) {
    game.backendSends(R"({"FirstTryWinConfig": {"enabled": true, "minLevel": 1}})");
    standAt(5);
    // The second call does not replace the first: attempt 2 stays on record and gives two stars.
    for (const int attempt : {2, 1}) user().setFirstWinAttemptRevamp(5, attempt);
    EXPECT_EQ(user().getLevelStars(5), 2);
}

TEST_F(Profile, stars_and_keys_grow_only_with_a_better_result) {
    // With the first-try rule off, stars come from the score thresholds instead of the attempt.
    game.backendSends(R"({"FirstTryWinConfig": {"enabled": false}})");
    BootstrapConfig::getLevelDictionary().setLevelDictionary(
        R"({"1": {"numericId": 1, "scores": [10, 20, 30]}, "2": {"numericId": 2, "scores": [10, 20, 30]}})");
    // 25 passes the thresholds 10 and 20 and gives two stars; the later 12 would give one and is
    // ignored.
    for (const int score : {25, 12}) user().newLevelScore(1, score);
    // Only an improvement on the level's best adds keys: 2, then nothing, nothing, and 1 more,
    // which makes 3 and not 8.
    for (const int stars : {2, 2, 1, 3}) user().setKeyLevelValue(1, stars, "bats.2");

    EXPECT_EQ(user().totalStars(), 2);
    // Level 2 has no result, so it has no stars, although the 30 passed along equals its highest
    // threshold.
    EXPECT_EQ(user().getLevelStars(2, 30), 0);
    EXPECT_EQ(user().getKeyTotalAmount("bats.2"), 3);
}

TEST_F(Profile, attempts_are_counted_and_an_events_replay_clears_only_that_level) {
    user().incrementLevelPlays(1);
    standAt(2);
    for (int attempt = 1; attempt <= 3; ++attempt) {
        user().incrementLevelPlays(2);
        if (attempt == 1) user().incrementLevelFails(2);
        // Called on attempts 2 and 3, but the record below keeps 2: the first win stands.
        if (attempt >= 2) user().setFirstWinAttempt(2);
    }
    user().setFirstWinAttemptRevamp(2, 2);
    EXPECT_EQ(user().levelsMapper.getRootObject(), parseJson(R"({"2": {"statsAttempts": 3, "statsFails": 1,
        "statsFirstWinAttempt": 2, "firstWinAttempt": 2}})"));

    // The level's own count drops to 0 while the player's total keeps all four attempts, one on
    // level 1 and three on level 2.
    user().checkLevelAttempt(2, "DRO");
    EXPECT_EQ(user().getLevelValue("statsAttempts", 2), 0);
    EXPECT_EQ(user().get("statsAttempts"), 4);
}

TEST_F(Profile, a_spend_is_whole_or_nothing_and_a_cap_never_cuts_a_purchase) {
    // A new player has 90 coins, so 91 is refused and nothing is taken.
    EXPECT_FALSE(user().spendCurrency(91, "coins"));
    // 90 + 5000 is cut to the cap of 999. The purchased 100 goes on top, making 1099, and the next
    // earned coin adds nothing.
    user().addCurrency(5000, "coins", User::Source::Earned);
    user().addCurrency(100, "coins", User::Source::Purchased);
    user().addCurrency(1, "coins", User::Source::Earned);
    EXPECT_EQ(user().getCurrencyBalance("coins"), 1099);
    EXPECT_EQ(Singleton::gs().wallet().getCurrency("coins")->balance("hard"), 100);

    // Purchased coins go first: the 150 takes all 100 hard ones and then 50 soft ones, 999 - 50 =
    // 949.
    EXPECT_TRUE(user().spendCurrency(150, "coins"));
    EXPECT_EQ(Singleton::gs().wallet().getCurrency("coins")->balance("soft"), 949);
    EXPECT_EQ(Singleton::gs().wallet().getCurrency("coins")->balance("hard"), 0);

    // The 25 is cut to 20, which is why 19 are left after one is spent. Five purchased ones pass
    // that cap and give 24; the plain one after them is dropped.
    user().adjustBooster(User::BOOSTER, "row_breaker", 25);
    EXPECT_TRUE(user().spendCurrency(1, "row_breaker"));
    EXPECT_EQ(user().getBooster(User::BOOSTER, "row_breaker"), 19);
    user().adjustBooster(User::BOOSTER, "row_breaker", 5, User::Source::Purchased);
    user().adjustBooster(User::BOOSTER, "row_breaker", 1);
    EXPECT_EQ(user().getBooster(User::BOOSTER, "row_breaker"), 24);

    Singleton::lifeManager().initFromConfig();
    // Lives start at five, so two can be spent; the three left do not cover four, and the refusal
    // is complete.
    EXPECT_TRUE(user().spendCurrency(2, "life"));
    EXPECT_EQ(user().getCurrencyBalance("life"), 3);
    EXPECT_FALSE(user().spendCurrency(4, "life"));
}

TEST_F(Profile, a_mapper_stays_below_its_root_and_tells_null_from_absent) {
    StateMapper boxes("boxStore");
    // The default is handed back, yet the user's state gains no "boxStore" from this call.
    EXPECT_EQ(boxes.getOrSetDefault("a.timer", 5), 5);
    EXPECT_TRUE(user().get("boxStore").isAbsent());

    boxes.set("a", Value::array({1}));
    // Setting a key below an array turns the array into an object. The stored null then counts as
    // a value, so the default of 5 does not replace it.
    boxes.set("a.timer", nullptr);
    EXPECT_TRUE(boxes.getOrSetDefault("a.timer", 5).isNull());
    // A path given as a list keeps the dot inside "com.b" as part of one key, where a single text
    // would be split at it.
    boxes.getOrSetDefault({"com.b", "timer"}, 5);
    EXPECT_EQ(user().get("boxStore"), parseJson(R"({"a": {"timer": null}, "com.b": {"timer": 5}})"));

    boxes.edit("a", [](Value& box) { box.set("opened", 1); });
    EXPECT_EQ(boxes.get("a"), parseJson(R"({"timer": null, "opened": 1})"));

    boxes.clear();
    user().clear();
    EXPECT_TRUE(boxes.getRootObject().empty());
    EXPECT_EQ(user().getCurrencyBalance("coins"), 90);
}

TEST(Progress, a_kill_one_frame_after_a_win_loses_nothing) {
    const test::TempFolder leftBehind;
    User::Seconds installed = 0;
    {
        test::Services game;
        user().setup();
        installed = user().getInstallTimestamp();
        game.wait(10);
        user().newLevelScore(1, 1234);
        user().advanceToNextLevel(1);
        user().addCurrency(10, "coins", User::Source::Earned);
        // One step is all the game gets to bring the changes to storage.
        game.runtime().step();
        // The copy is taken while the services still run, so nothing they might write on shutdown
        // can reach it. It holds what a kill at this moment would leave.
        std::filesystem::copy(game.runtime().storage().root(), leftBehind.path(),
                              std::filesystem::copy_options::recursive);
    }
    // The second start has a different clock, so an install time that was taken anew instead of
    // loaded would show.
    test::Services game({.storageFolder = leftBehind.path(), .now = 1'900'000'000'000});
    user().setup();
    EXPECT_EQ(user().getLevelScore(1), 1234);
    EXPECT_EQ(user().unlockedLevelId(), 2);
    EXPECT_EQ(user().getCurrencyBalance("coins"), 100);
    EXPECT_EQ(user().getInstallTimestamp(), installed);
}

TEST_F(Profile, requirements_compare_texts_for_equality_and_numbers_for_order) {
    standAt(5);
    // "e" and "ne" compare texts, so "05" is not "5"; the ordering comparisons use numbers, so 5
    // is at least "05". A text that is no number fails an ordering but still counts as different.
    // The unknown "height" fails even with "ne", and so does an unknown comparison.
    const std::pair<SimpleRequirement, bool> cases[] = {
        {{"unlocked_level", "e", "5"}, true},     {{"unlocked_level", "e", "05"}, false},
        {{"current_level", "ge", "05"}, true},    {{"current_level", "g", "5"}, false},
        {{"unlocked_level", "le", "abc"}, false}, {{"unlocked_level", "ne", "abc"}, true},
        {{"play_days", "ge", ""}, true},          {{"height", "ne", "1"}, false},
        {{"unlocked_level", "about", "5"}, false}};
    for (const auto& [requirement, holds] : cases)
        EXPECT_EQ(RequirementChecker::canStart(requirement), holds) << rt::writeRecord(requirement);
}
