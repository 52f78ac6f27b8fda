#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "features/level/round/BoardService.h"
#include "features/promotions/CriteriaManager.h"
#include "features/store/StoreManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Campaign.h"
#include "support/Collections.h"
#include "support/Game.h"
#include "support/Quests.h"
#include "support/Services.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;

CriteriaObject ruleOf(const std::string& keys) {
    return CriteriaObject(parseJson(
        R"({"active": true, "extraData": {"OOL": {}}, "criteria": [{"id": "OOL", )" + keys + "}]}"));
}

bool passes(const CriteriaObject& rule) {
    return rule.validateCriteriaAndReturnExtraData().toBool();
}

void expect(std::initializer_list<const char*> passing, std::initializer_list<const char*> failing) {
    for (const char* keys : passing) EXPECT_TRUE(passes(ruleOf(keys))) << keys;
    for (const char* keys : failing) EXPECT_FALSE(passes(ruleOf(keys))) << keys;
}

TEST(Criteria, answer_with_the_data_of_the_first_group_that_passes) {
    test::Services game;
    const Value objects = parseJson(R"({
        "offers": {
            "active": true,
            "second": {"active": true, "extraData": {"a": 1, "7": 2, "c": 3}, "criteria": [
                {"id": "a", "defaultCriteria": true, "minLevel": 99}, {"id": 7, "minLevl": 99, "minLevel": 1},
                {"id": "c", "minLevel": 1}]},
            "dataless": {"active": true, "extraData": {"b": 2},
                         "criteria": [{"id": "a", "minLevel": 1}, {"id": "b", "minLevel": 1}]},
            "off": {"extraData": {"a": 1}, "criteria": [{"id": "a", "minLevel": 1}]},
            "misspelt": {"active": true, "extraData": {"a": 1}, "criteria": [{"id": "a", "minLevl": 1}]}},
        "gifts": {"second": {"active": true, "extraData": {"a": 1}, "criteria": [{"id": "a", "minLevel": 1}]}}})");
    CriteriaManager& criteria = Singleton::criteriaManager();
    criteria.read({true, objects});
    EXPECT_EQ(criteria.isValidCriteria("offers", "second"), 2);
    for (const char* key : {"dataless", "off", "misspelt", "active", "unknown"})
        EXPECT_TRUE(criteria.isValidCriteria("offers", key).isNull()) << key;
    EXPECT_FALSE(criteria.hasObject("gifts", "second") || criteria.hasObject("offers", "active"));

    criteria.criteriaObjects().at("offers").at("off").active = true;
    EXPECT_EQ(criteria.isValidCriteria("offers", "off"), 1);
    criteria.read({false, objects});
    EXPECT_TRUE(criteria.isValidCriteria("offers", "second").isNull() &&
                criteria.hasObject("offers", "second"));
}

TEST(Criteria, know_the_player) {
    test::Services game;
    User& user = Singleton::user();
    user.setUnlockedLevelId(10);
    user.setCurrentLevelId(6);
    user.setFeatureData("PregameOffer", "levelsPlayed", 6);
    expect({R"("minLevel": 10.9)", R"("maxLevel": 10)", R"("minCoinValue": 89)", R"("maxCoinValue": 91)",
            R"("equalCoinValue": 90)", R"("levelsPlayed": 3)", R"("forceMapLevels": [6])",
            R"("forceMapLevels": 5)", R"("minChance": 0)", R"("criteriaAND": {})",
            R"("criteriaOR": {"minLevel": 11, "criteriaAND": {"maxLevel": 10}})"},
           {R"("minLevel": 11)", R"("maxLevel": 9)", R"("minCoinValue": 90)", R"("maxCoinValue": 90)",
            R"("equalCoinValue": 91)", R"("levelsPlayed": 4)", R"("levelsPlayed": 0)",
            R"("forceMapLevels": [5])", R"("minChance": 1)", R"("defaultCriteria": false)",
            R"("criteriaOR": {})", R"("criteriaAND": {"minLevel": 1, "maxLevel": 1})"});
}

TEST(Criteria, flags_ask_for_a_fact_or_for_its_opposite) {
    test::Services game;
    const std::pair<std::string, std::function<void()>> facts[] = {
        {"isPayer", [] { Singleton::user().updatePayerTimeStamp(); }},
        {"dailyBonusAvailable", [] { test::makeTheWheelDue(); }},
        {"hasEventsActive", [] { Singleton::eventManager().activate("basket"); }},
        {"lastResortShown", [] { BoardService::instance().lastResortShown = true; }},
        {"shouldHaveCRMSale", [] { test::startASale(9); }},
    };
    for (const auto& [key, bringAbout] : facts) {
        const CriteriaObject yes = ruleOf('"' + key + "\": true"), no = ruleOf('"' + key + "\": false");
        EXPECT_TRUE(!passes(yes) && passes(no)) << key;
        bringAbout();
        EXPECT_TRUE(passes(yes) && !passes(no)) << key;
    }
    expect({R"("requiredTimeLapse": true)"}, {R"("dailyLoginAvailable": true)"});
    Singleton::user().setFeatureData("HeartReBalance", "requiredTimeLapse", rt::now() + 2000);
    expect({}, {R"("requiredTimeLapse": true)"});
    game.wait(3);
    expect({R"("requiredTimeLapse": true)"}, {});
}

TEST(Criteria, know_when_the_last_purchase_was) {
    test::Services game;
    const auto recent = {R"("lastSpentTime": 86400000)", R"("minLastPurchaseValue": -86400000)"};
    const auto longAgo = {R"("maxLastPurchaseValue": -86400000)"};
    expect(longAgo, recent);
    Singleton::user().updatePayerTimeStamp();
    game.restart(3600);
    expect(recent, longAgo);
    game.restart(86400);
    expect(longAgo, recent);
}

TEST(Criteria, hold_a_costlier_purchase_against_the_player) {
    test::Services game;
    const auto cheaperThan = [](const std::string& item, const std::string& rest) {
        return passes(ruleOf(R"("purchasesLowerThanValueInTime": {"sku": "com.vantor.hollowmere.)" + item +
                             "\", " + rest + "}"));
    };
    for (const char* sku : {"com.vantor.hollowmere.coins_2", "withdrawn"})
        Singleton::user().setPurchaseData(
            sku, Value::object({{"sku", sku}, {"last_purchase_ut", rt::now() - 1000}}));
    EXPECT_FALSE(cheaperThan("coins_1", R"("time": 0)"));
    EXPECT_TRUE(cheaperThan("coins_2", R"("time": 0)"));
    EXPECT_TRUE(cheaperThan("coins_1", R"("time": -5000)"));
    EXPECT_TRUE(cheaperThan("coins_1", R"("time": 0, "type": "bundle")"));
    EXPECT_FALSE(cheaperThan("nothing", R"("time": 0)"));
}

TEST(Criteria, a_sale_counts_sessions_from_the_first_time_that_it_was_asked_about) {
    test::Game game;
    const char* sale = R"("saleDataChecker": {"saleId": "crate", "sessionQuantity": 1})";
    game.toHub();
    expect({}, {sale});
    game.wait(3);
    game.restart();
    game.toHub();
    expect({sale}, {});
}

TEST(Criteria, rest_a_zone_for_twice_its_cap_once_its_videos_are_used_up) {
    test::Services game;
    const CriteriaObject videos = ruleOf(R"("numberOfImpressions": 3)"),
                         rested = ruleOf(R"("timeCap": 5000)");
    const auto count = [](const char* zone, int impressions) {
        Singleton::user().setFeatureData(
            "Ads", zone,
            Value::object(
                {{"numberOfImpressions", impressions}, {"timeCap", 0}, {"adsInSession", impressions}}));
        test::bus().send(NotificationType::CHECK_AD_IMPRESSIONS, {zone, impressions});
    };
    EXPECT_TRUE(passes(videos) && !passes(rested));
    count("OOL", 2);
    count("OOM", 3);
    EXPECT_TRUE(passes(videos) && passes(rested));
    expect({R"("maxAdsPerSession": 3)"}, {R"("maxAdsPerSession": 2)"});
    count("OOL", 3);
    game.wait(9.5);
    EXPECT_FALSE(passes(videos) || passes(rested));
    game.wait(1);
    EXPECT_TRUE(passes(rested) && !passes(videos));
}

TEST(Criteria, know_of_free_boxes_and_of_the_last_component) {
    test::Services game;
    Singleton::bootstrapConfig().store("LootConfig",
                                       rt::parseJson(R"({"store": [{"box_id": "paid", "store_position": 0},
        {"box_id": "basic, vip_box", "store_position": 1, "give_free": 24}]})"));
    const char* freeBox = R"("mysteryBoxAvailable": true)";
    expect({freeBox}, {});
    Singleton::user().setBoxTimer("basic", "give_free", rt::now() + 1000);
    expect({}, {freeBox});
    Singleton::user().setCurrentBoxId(1, 1);
    expect({}, {freeBox});

    const CriteriaObject oneMissing = ruleOf(R"("lastComponentAmount": 1)");
    test::collectionOf({{"spout", "Common", "teapot"}, {"hook", "Common", "rod"}});
    EXPECT_FALSE(passes(oneMissing));
    test::bus().send(NotificationType::COMPONENT_RECEIVED, Value::object({{"collectible_id", "teapot"}}));
    EXPECT_TRUE(passes(oneMissing));
}

TEST(Criteria, know_the_level_in_play_and_tell_a_developer_why) {
    test::Game game;
    game.toHub(3);
    expect({R"("levelLoseAmount": 0)", R"("levelDifficulty": [0])"},
           {R"("minLevelCompletion": 0)", R"("levelDifficulty": 0)"});
    game.toLevel(3);
    game.wait(1);
    Singleton::user().setLevelValue("statsFails", 3, 2);
    std::vector<LevelRequirementDef>& goals = Singleton::gameController().board().goals;
    for (LevelRequirementDef& goal : goals) goal.value = 10, goal.current = 6;
    expect({R"("levelLoseAmount": 2)", R"("minLevelCompletion": 59.5)"},
           {R"("levelLoseAmount": 3)", R"("minLevelCompletion": 60)"});

    const auto lines =
        ruleOf(R"("minLevel": 4, "criteriaOR": {"levelDifficulty": [3, 4], "maxCoinValue": 100})")
            .devToolShowCriteriasWithDescription();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(std::pair(lines[0].textColor, lines[1].textColor), std::pair(0xff0000u, 0x00ff00u));
    EXPECT_EQ(lines[0].text, "Min. level: 4 [Current: 3]\n");
    EXPECT_EQ(lines[1].text, "[\n\tLevel Difficult Required: \n\tHard\n\tHard 2\n\t[Current: Easy]\nOR\n\t"
                             "Max. coins allowed: 100 [Current: 90]\n]\n");
}

}  // namespace
