#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "support/Services.h"
#include "support/TestBoard.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using rt::parseJson;
using rt::Value;

// A new player, with 90 coins and 12 stars.
class Hooks : public testing::Test {
protected:
    Hooks() {
        Singleton::user().addCurrency(12, "stars", User::Source::Earned);
        ear.probe->on(tracking, TrackingManager::RECORDED, [this](const Value& event) { events.add(event); });
    }

    // Compares the events since the last call with `json`. A member that is null in `json` must be missing.
    void expectSent(std::string_view json) {
        const Value expected = parseJson(json), sent = std::exchange(events, {});
        ASSERT_EQ(sent.size(), expected.size()) << rt::toJson(sent);
        for (std::size_t i = 0; i < sent.size(); ++i)
            for (const auto& [key, value] : expected[i].members())
                EXPECT_EQ(sent[i][key], value.isNull() ? Value() : value)
                    << key << " in " << rt::toJson(sent[i]);
    }

    test::Services services;
    TrackingManager& tracking = Singleton::trackingManager();
    test::Recorder ear;
    Value events;
};

TEST_F(Hooks, a_purchase_is_reported_by_what_pays_and_with_the_balances_after_it) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"currency_type": "dollars", "type": "currency", "name": "coins", "sku": "a.b", "amount": 500})",
         R"([{"event": "GAME_STOREBUY", "currency_cd": "coins", "item_sku": "a.b", "amount": 500, "hc_bal": 590, "activeEvents": []}])"},
        {R"({"currency_type": "dollars", "type": "bundle", "name": "big", "sku": "a.c", "amount": 1, "price_per_unit": 4.99, "objects": [
             {"name": "coins", "amount": 300}, {"name": "rainbow", "type": "unlimited_booster", "amount": 60000}, {"name": "row_breaker", "amount": 2}]})",
         R"([{"event": "GAME_STOREBUY", "currency_cd": "coins"}, {"event": "GAME_BONUS", "item_qty": 1, "amount": 300, "hc_bal": 91},
             {"item_id": "unlimited_rainbow", "item_qty": 1, "item_bal": null}, {"item_id": "row_breaker", "item_qty": 2, "item_bal": 2}])"},
        {R"({"currency_type": "coins", "type": "booster", "name": "row_breaker", "amount": 3, "price_per_unit": 20, "costOverride": 30})",
         R"([{"event": "GAME_ITEMBUY", "amount": 30, "hc_bal": 60, "item_qty": 3, "item_bal": 3, "bundle_id": null, "round_id": 0}])"},
        {R"({"currency_type": "stars", "type": "sticker", "amount": 2, "price_per_unit": 6})",
         R"([{"event": "GAME_POWERUP", "item_id": "stars", "item_qty": 12, "item_bal": 12, "source": "sticker"}])"},
        {R"({"currency_type": "pearls", "type": "narrative", "amount": 1, "price_per_unit": 5, "variations": {"nextPart": "s_1_1_2"}})",
         R"([{"event": "GAME_ITEMBUY", "item_id": "s_1_1_2", "item_bal": 0, "xc_bal": -5}])"},
        {R"({"currency_type": "uranium", "type": "sticker", "name": "pack", "amount": 4, "price_per_unit": 1})",
         R"([{"item_id": "pack", "item_qty": 1, "item_bal": 1, "sc_bal": -4}])"}};
    for (const auto& [purchase, expected] : cases) {
        tracking.onStoreBuy(parseJson(purchase));
        expectSent(expected);
    }
}

TEST_F(Hooks, grants_and_balances) {
    tracking.collectionsBonus("stars", 2, "stars", "level");
    tracking.gameBonus("coins", 7, "CRM");
    tracking.gameBonusAd({.currencyCD = "coins", .currentZone = "OOM"});
    tracking.trackHoloConvert("pear-holo", 5);
    Singleton::bootstrapConfig().store("SeasonalNarrativeConfig",
                                       parseJson(R"({"seasons": [{"prefix": "kites"}]})"));
    tracking.gameBalance();
    tracking.gameBalance();
    EXPECT_EQ(events[events.size() - 1]["jitem_bal"]["seasonal_token"], parseJson(R"({"kites": 0})"));
    expectSent(
        R"([{"item_bal": 12, "item_qty": 2, "currency_cd": null, "hc_bal": 90}, {"item_qty": 1, "amount": 7, "bundle_id": null},
        {"item_id": "OOM-IronSource", "duration": null}, {"event": "GAME_POWERUP", "item_id": "pear", "item_qty": 5},
        {"event": "GAME_BONUS", "item_id": "pear-holo", "item_qty": 1}, {"event": "GAME_BALANCE", "item_bal": 12}])");
}

TEST_F(Hooks, a_round_counts_its_boosters_and_folds_its_matches) {
    RoundRecord{.level = 1, .place = 1}.save();
    tracking.roundStart("hash");
    for (const char* phase : {"ingame", "ingame", "pregame", "component"})
        tracking.gamePowerup(phase, "row_breaker");
    events.truncate(1);
    tracking.roundEnd("hash", nullptr, false,
                      parseJson(R"({"moves_left": 3, "match_4": 9, "match_5": 1, "total_matches": 11,
        "matches": {"match_4_row": 3, "match_4_column": 2}, "dts": {}})"));
    tracking.roundEnd("hash", nullptr, false, parseJson(R"({"moves_left": 0})"));
    tracking.levelUp(1'000'000);
    expectSent(R"([{"event": "ROUND_START", "room_id": "1", "round_id": 1, "isEvent": false},
        {"result_type": "quit", "game_mode": "Unknown", "ingame": 2, "pregame": 1, "match_4": 5, "match_5": 1, "matches": 11, "dts": null},
        {"result_type": "lose", "ingame": 0}])");
}

TEST_F(Hooks, orders_of_one_colour_are_one_fraction_rounded_up) {
    test::TestBoard level("rgb/gbr");
    level.goal("match_object", 10, "red").goal("match_object", 8, "blue").goal("match_object", 20, "red");
    Singleton::gameController().loadLevel(LevelPlan::of(level.level(), test::boardConfig()));
    for (LevelRequirementDef& goal : Singleton::gameController().board().goals) goal.current = 5;
    tracking.roundEnd("hash", nullptr, false, {});
    expectSent(R"([{"g1": 0.34, "g2": 0.63, "g3": null}])");
}

TEST_F(Hooks, teams_are_reported_only_while_their_event_runs) {
    const TrackedTeams teams{.mine = {{"BOT_1", 5}, {"me", 3}}, .theirs = {{"she", 9}}};
    tracking.teamProgress({.id = "tug"}, teams);
    Singleton::eventManager().activate("tug");
    tracking.teamProgress({.id = "tug", .currentProgress = -1}, teams);
    tracking.tvtRoundEnded({.id = "tug"}, teams);
    expectSent(R"([{"score_by_bots": 5, "score_by_players": 3, "levels_played": null},
        {"top_one_id": 5, "my_team_average_players": 0.5, "sub_event_type_id": "pvp_event_end_lose", "activeEvents": [{}]}])");
}

TEST_F(Hooks, the_story_names_the_part_that_comes_next) {
    const TrackedSeason::Chapter scene{"b", {{"x"}, {"y"}}}, lastScene{"c", {{"z"}}};
    TrackedSeason season{.id = "s", .episodes = {{"e", {scene, lastScene}}, {"f", {lastScene}}}};
    EXPECT_EQ(season.getNarrativeId(), "s_e_b_x");
    const std::tuple<int, int, int, const char*> cases[] = {
        {0, 0, 0, "s_e_b_y"}, {0, 0, 1, "s_e_c_1"}, {0, 1, 0, "s_f_1_1"}, {1, 0, 0, ""}};
    for (const auto& [episode, inScene, part, next] : cases) {
        std::tie(season.episode, season.scene, season.part) = std::tie(episode, inScene, part);
        EXPECT_EQ(season.getNextNarrativeId(), next);
    }
}

TEST_F(Hooks, each_friend_gets_an_event_and_a_click_may_bring_its_own_parameters) {
    const std::string friends[] = {"a", "b"};
    tracking.socialAskGift("life", friends, "");
    tracking.appPopupClicked("_sale", "buy", "", parseJson(R"({"click_cd": "other"})"));
    tracking.vignetteShown(102);
    tracking.vignetteShown(103);
    expectSent(
        R"([{"event": "TOVREL_ASKGIFT", "recipient_id": "a", "request_id": null}, {"recipient_id": "b"},
        {"popup_cd": "Zadoza_sale", "click_cd": "other", "product_sku": null}, {"step_num": 102, "where": null}, {"hm_ftue_num": 29}])");
}

}  // namespace
}  // namespace game
