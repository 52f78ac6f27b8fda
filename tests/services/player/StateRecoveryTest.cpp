#include "services/player/StateRecovery.h"

#include "data/formats/Json.h"
#include "support/Ground.h"

#include <gtest/gtest.h>

using namespace game;
using rt::parseJson;

TEST(StateRecovery, takes_progress_from_the_further_copy_and_adds_up_goods) {
    const struct {
        const char *own, *offered, *merged;
    } cases[] = {
        // Levels are merged one by one; fewer attempts mean more stars
        {R"({"maxLevel": 3, "levels": {"1": {"score": 90, "firstWinAttempt": 2}, "2": {"score": 5}}})",
         R"({"maxLevel": 9, "levels": {"1": {"score": 70, "firstWinAttempt": 1}, "8": {"score": 6}}})",
         R"({"maxLevel": 9, "levels": {"1": {"score": 90, "firstWinAttempt": 1}, "8": {"score": 6}, "2": {"score": 5}}})"},
        // The open level stays the same
        {R"({"currentMapLevel": 2})", R"({"currentMapLevel": 8})", R"({"currentMapLevel": 2})"},
        // Goods: both copies began with three row breakers
        {R"({"boosters": {"row_breaker": 1, "column_breaker": 2}})",
         R"({"boosters": {"row_breaker": 8, "bomb": 1}})",
         R"({"boosters": {"row_breaker": 6, "bomb": 1, "column_breaker": 2}})"},
        {R"({"boosters": {"row_breaker": 0}})", R"({"boosters": {"row_breaker": 1}})",
         R"({"boosters": {"row_breaker": 0}})"},
        // What was claimed or bought
        {R"({"claims": {"a": 5}, "bundles": {"x": true}})",
         R"({"claims": {"b": 6}, "bundles": {"x": false}})",
         R"({"claims": {"b": 6, "a": 5}, "bundles": {"x": true}})"},
        {R"({"purchases": {"tiny": {"sku": "tiny", "purchase_qty": 1, "last_purchase_ut": 9}}})",
         R"({"purchases": {"tiny": {"sku": "tiny", "purchase_qty": 2, "last_purchase_ut": 4}}})",
         R"({"purchases": {"tiny": {"sku": "tiny", "purchase_qty": 3, "last_purchase_ut": 9}}})"},
        // Some records are taken whole from one copy, so that their members are not mixed
        {R"({"features": {"Narrative": {"pearls": 2, "EasyQuests": {"0": "a", "1": "b"}}}})",
         R"({"features": {"Narrative": {"pearls": 5, "EasyQuests": {"0": "c"}}}})",
         R"({"features": {"Narrative": {"pearls": 7, "EasyQuests": {"0": "c"}}}})"},
        {R"({"features": {"Misc": {"owedWin": null}}})",
         R"({"features": {"Misc": {"owedWin": {"level": 7}}}})",
         R"({"features": {"Misc": {"owedWin": {"level": 7}}}})"},
        // Members that this version does not know get the backend's value
        {R"({"later": 5, "mine": 1})", R"({"later": 3})", R"({"later": 3, "mine": 1})"}};
    for (const auto& [own, offered, merged] : cases)
        EXPECT_EQ(StateRecovery::merge(
                      {parseJson(own), parseJson(offered), parseJson(R"({"boosters": {"row_breaker": 3}})")}),
                  parseJson(merged))
            << own;
}

// Here this device's copy is older than the common one, which had not been saved.
TEST(StateRecovery, never_goes_back_to_what_a_full_disk_has_kept) {
    const rt::Value own = parseJson(R"({"maxLevel": 2})");
    const rt::Value offered = parseJson(R"({"maxLevel": 3, "levels": {"2": {"score": 5}}})");
    EXPECT_EQ(StateRecovery::merge({own, offered, offered}), offered);
}

TEST(StateRecovery, of_a_player_who_returns_takes_each_change_once) {
    const test::Ground ground;
    const rt::Value common = parseJson(
        R"({"dailyBonusDay": 7, "currentLevel": 4, "boosters": {"bomb": 5}, "unlimitedHeartsUntil": 4000000000000})");
    const rt::Value own = parseJson(
        R"({"dailyBonusDay": 1, "currentLevel": 4, "boosters": {"bomb": 3}, "unlimitedHeartsUntil": 4000000000005})");
    const rt::Value offered = parseJson(
        R"({"dailyBonusDay": 7, "currentLevel": 9, "boosters": {"bomb": 6}, "unlimitedHeartsUntil": 4000000000020})");
    EXPECT_EQ(
        StateRecovery::merge({own, offered, common}, StateRecovery::Common::LastKnown),
        parseJson(
            R"({"dailyBonusDay": 1, "currentLevel": 9, "boosters": {"bomb": 4}, "unlimitedHeartsUntil": 4000000000025})"));
}
