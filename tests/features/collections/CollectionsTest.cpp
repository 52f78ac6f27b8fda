#include "support/Collections.h"
#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/collections/debug/BoxTally.h"
#include "features/events/EventManager.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/CollectionNotifications.h"
#include "services/player/User.h"
#include "support/Game.h"
#include "support/Kills.h"
#include "support/Services.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;
using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::Not;

namespace {

constexpr double HOUR = 3600;

CollectibleManager& collections() {
    return Singleton::collectibleManager();
}

User& user() {
    return Singleton::user();
}

std::vector<std::string> idsOf(const Components& components) {
    std::vector<std::string> ids;
    for (const ComponentDef& component : components) ids.push_back(component.component_id);
    return ids;
}

std::vector<std::string> namesOf(const Rewards& rewards) {
    std::vector<std::string> names;
    for (const RewardDef& reward : rewards) names.push_back(reward.name);
    return names;
}

std::vector<std::string> offered() {
    std::vector<std::string> ids;
    for (const BoxStoreItemVO& box : BoxShelves::onOffer()) ids.push_back(box.currentBoxId());
    return ids;
}

BoxStoreItemVO boxNamed(std::string_view id) {
    for (const BoxStoreItemVO& box : BoxShelves::all())
        if (box.box_id == id) return box;
    throw std::invalid_argument("no such box");
}

struct Collecting : testing::Test {
    test::Services game;

    Collecting() { user().setUnlockedLevelId(30); }
    static int gems() { return user().getCurrencyBalance("uranium"); }
    static void earnGems(int gems) { user().addCurrency(gems, "uranium", User::Source::Earned); }

    // Fills the shop. By default, a slot sells one draw for 10 gems, and the tables "a" to "e" give a coin.
    static void sell(std::string_view slots, std::string_view tables = "{}") {
        Value definitions = parseJson(tables), store = Value::array();
        for (const char* id : {"a", "b", "c", "d", "e"})
            if (!definitions.has(id))
                definitions.set(
                    id, parseJson(R"({"loot": {"loot_0": {"reward_type": "coins", "quantity": 1}}})"));
        const Value written = parseJson(slots);
        for (const Value& each : written.elements()) {
            Value slot = parseJson(
                R"({"enabled": true, "quantity_rolled": 1, "price": 10, "currency_type": "uranium"})");
            slot.set("store_position", store.size());
            for (const auto& [key, value] : each.members()) slot.set(key, value);
            store.add(slot);
        }
        Singleton::bootstrapConfig().store("LootConfig",
                                           Value::object({{"store", store}, {"definitions", definitions}}));
    }
};

TEST_F(Collecting, a_second_copy_fills_the_meter_by_its_rarity_and_without_a_cap) {
    test::collectionOf(
        {{"c", "Common", "pot"}, {"u", "Uncommon", "pot"}, {"r", "Rare", "pot"}, {"e", "Epic", "rod"}});
    for (const auto& [id, meter] : {std::pair{"c", 1}, {"u", 3}, {"r", 8}, {"e", 18}}) {
        EXPECT_FALSE(collections().claimComponent(id));
        EXPECT_TRUE(collections().claimComponent(id));
        EXPECT_EQ(user().collectionDuplicateMeter(), meter);
    }
    test::obtain({"e", "gone", "gone"});
    EXPECT_EQ(user().collectionDuplicateMeter(), 28);
    EXPECT_FALSE(collections().hasComponentByName("gone") || collections().claimCollectible("gone"));

    Singleton::bootstrapConfig().store("CollectionsConfig", parseJson(R"({"duplicate_meter_max": -3})"));
    collections().init();
    EXPECT_EQ(collections().tuning().DUPLICATE_METER_MAX, 50);
}

TEST_F(Collecting, chance_passes_over_what_is_off_of_an_event_reserved_or_complete) {
    test::collectionOf({{"lid", "Rare", "pot"},
                        {"spout", "Rare", "pot"},
                        {"leaf", "Common", "pot"},
                        {"off", "Rare", "rod"},
                        {"mask", "Rare", "party"},
                        {"gift", "Rare", "kept"},
                        {"bell", "Rare", "horn"}},
                       R"({"off": {"enabled": false}, "party": {"event_id": "fair"}})");
    Singleton::bootstrapConfig().store("CollectionsConfig",
                                       parseJson(R"({"non_random_collectibles": ["kept"]})"));
    test::obtain({"lid", "bell", "off"});
    EXPECT_THAT(idsOf(collections().getUnownedComps("Rare")), ElementsAre("spout"));
    EXPECT_THAT(idsOf(collections().getAllCompsWithUnownedCollectible("Rare")), ElementsAre("lid", "spout"));
    EXPECT_FALSE(collections().hasComponents(collections().componentsOf("rod")));
    EXPECT_EQ(collections().generateComponentTable({3, 2, 1}, {.filterOwnedComponents = true}),
              (rt::OrderedMap<double>{{"spout", 1}, {"leaf", 3}, {"gift", 1}}));

    EXPECT_THAT(collections().getUnownedCompsFromSetWithoutRarity("pot"), IsEmpty())
        << "one piece earns no offer";
    test::obtain({"leaf"});
    EXPECT_THAT(idsOf(collections().getUnownedCompsFromSetWithoutRarity("pot")), ElementsAre("spout"));
    collections().claimCollectible("horn");
    EXPECT_THAT(collections().getAllCompsFromSetWithUnownedCollectible("horn", "Rare"), IsEmpty());
}

TEST_F(Collecting, a_shelf_lists_what_can_be_made_then_what_is_then_the_nearest) {
    test::obtain({"C1-C-1004", "C2-C-1004", "C3-C-1004", "C1-C-1003", "C2-C-1003", "C3-C-1003", "C1-C-1002"});
    EXPECT_TRUE(collections().claimCollectible("C-1003"));
    EXPECT_FALSE(collections().claimCollectible("C-1003"));
    const auto order = [](CollectibleManager::Completed made) {
        std::string ids;
        for (const CollectionEntry& entry : collections().sortCustomData(collections().listOf("tea"), made))
            ids += entry.collectible_id.back();
        return ids;
    };
    EXPECT_EQ(order(CollectibleManager::Completed::Listed), "4321");
    EXPECT_EQ(order(CollectibleManager::Completed::Filtered), "421");
    EXPECT_EQ(user().collectionPieces()["tea"], 1);

    game.restart();
    Singleton::stickerManager();
    EXPECT_EQ(order(CollectibleManager::Completed::Listed), "4321")
        << "the album has taken them for stickers";
}

TEST_F(Collecting, a_collectibles_other_keys_are_its_prizes) {
    const auto def = rt::readRecord<CollectibleDef>(parseJson(
        R"({"id": 7, "coins": 500, "row_breaker": 1, "colour": 3, "unlimited_rainbow": 60000, "life": 2})"));
    EXPECT_THAT(namesOf(def.rewards), ElementsAre("coins", "row_breaker", "rainbow", "life"));
    EXPECT_EQ(def.rewards[0].amount, 500);
    EXPECT_EQ(def.rewards[2].type, "unlimited_booster");
}

TEST(BoxEntry, has_its_ids_and_its_rarity_from_its_name) {
    const std::tuple<const char*, std::size_t, const char*> cases[] = {
        {"a, b, c", 3, "Epic"},
        {"a,b", 1, "Epic"},
        {"mbox-unique-uncommon", 1, "Uncommon"},
        {"mbox-unique-common", 1, "Common"},
        {"mbox-unique-epic", 1, "Rare"}};
    for (const auto& [id, count, rarity] : cases) {
        const auto box = rt::readRecord<BoxStoreItemVO>(Value::object({{"box_id", id}, {"rarity", "Epic"}}));
        EXPECT_EQ(box.box_ids.size(), count) << id;
        EXPECT_EQ(box.rarity, rarity) << id;
    }
}

TEST_F(Collecting, the_shelves_hide_what_is_not_for_this_player_and_sink_what_waits) {
    test::collectionOf({{"lid", "Rare", "pot"}});
    sell(
        R"([{"box_id": "a", "sort_order": "1", "price": 0, "give_free": 6}, {"box_id": "b", "sort_order": "9"},
             {"box_id": "c", "sort_order": "10", "rarity": "Rare"}, {"box_id": "d", "sort_order": "9", "eventsType": ["MBE"]},
             {"box_id": "e", "userstate": "vip"}, {"box_id": "e", "enabled": false}, {"box_id": "no table"}])");
    EXPECT_THAT(offered(), ElementsAre("a", "c", "b"));
    EXPECT_TRUE(BoxOpening::open(boxNamed("a")));
    test::obtain({"lid"});
    Singleton::eventManager().activate(EventDef{.id = "catch", .type = "MBE"});
    EXPECT_THAT(offered(), ElementsAre("b", "d", "a"));
}

TEST_F(Collecting, boxes_of_components_wait_for_their_level) {
    user().devMenuSetUnlockLevelId(28);
    EXPECT_THAT(offered(), testing::Not(testing::Contains("mbox_basic")));
    user().setUnlockedLevelId(29);
    EXPECT_THAT(offered(), testing::Contains("mbox_basic"));
}

TEST_F(Collecting, timed_boxes_rotate_or_go_and_sold_out_ones_come_back_after_a_day) {
    const char* slots =
        R"([{"box_id": "a, b", "timer": 20}, {"box_id": "c", "timer": 2}, {"box_id": "d", "purchase_limit": 2}])";
    sell(slots);
    earnGems(20);
    BoxOpening::open(boxNamed("d"));
    EXPECT_THAT(offered(), ElementsAre("a", "c", "d"));
    BoxOpening::open(boxNamed("d"));
    EXPECT_THAT(offered(), ElementsAre("a", "c"));

    game.restart(19.9 * HOUR);
    sell(slots);
    EXPECT_THAT(offered(), ElementsAre("a"));
    game.restart(0.2 * HOUR);
    sell(slots);
    EXPECT_THAT(offered(), ElementsAre("b", "d"));
}

TEST_F(Collecting, a_box_is_free_once_a_day_and_else_takes_its_price_or_gives_nothing) {
    const BoxStoreItemVO box = boxNamed("mbox_basic");
    earnGems(59);
    EXPECT_EQ(BoxOpening::open(box)->size(), 3u);
    EXPECT_EQ(gems(), 59);
    EXPECT_EQ(BoxOpening::open(box)->size(), 3u);
    EXPECT_EQ(gems(), 29);
    EXPECT_FALSE(BoxOpening::open(box));
    EXPECT_EQ(user().getBoxPurchases("mbox_basic"), 2);

    game.restart(19.9 * HOUR);
    EXPECT_FALSE(box.isFreeNow());
    earnGems(30);
    EXPECT_FALSE(BoxOpening::open(box, BoxOpening::Offer::Gift));  // a gift never costs gems
    EXPECT_EQ(gems(), 59);
    game.restart(0.2 * HOUR);
    EXPECT_TRUE(BoxOpening::open(box, BoxOpening::Offer::Gift));
}

TEST_F(Collecting, the_components_of_a_paid_box_are_reported_with_the_gems_that_are_left) {
    earnGems(50);
    const BoxStoreItemVO box = boxNamed("mbox_basic");
    BoxOpening::open(box);
    std::vector<int> balances;
    const auto ear = rt::make<test::Probe>();
    ear->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const Value& event) {
        if (event["event"] == "GAME_ITEMBUY") balances.push_back(event["sc_bal"].toInt());
    });
    BoxOpening::open(box);
    EXPECT_THAT(balances, ElementsAre(20, 20, 20));
}

TEST_F(Collecting, whoever_owns_every_piece_is_given_boxes_and_sold_none) {
    for (const auto& [id, component] : collections().components()) test::obtain({id});
    EXPECT_THAT(offered(), Contains("mbox_basic"));
    BoxOpening::open(boxNamed("mbox_basic"));
    EXPECT_THAT(offered(), Not(Contains("mbox_basic")));
    game.restart(24.1 * HOUR);
    EXPECT_THAT(offered(), Contains("mbox_basic"));
}

TEST_F(Collecting, neither_the_list_nor_a_card_sells_a_box_that_waits_or_is_sold_out) {
    sell(R"([{"box_id": "a", "price": 0, "give_free": 6}, {"box_id": "b", "purchase_limit": 1}])");
    earnGems(30);
    for (const char* id : {"a", "b"}) {
        int opened = 0;
        for (int taps = 0; taps < 2; ++taps) BoxOpening::buy(boxNamed(id), [&](const Rewards&) { ++opened; });
        EXPECT_EQ(opened, 1) << id;
        EXPECT_FALSE(BoxOpening::open(boxNamed(id))) << id;
    }
    EXPECT_EQ(gems(), 20);
}

TEST_F(Collecting, paying_for_a_timed_box_starts_its_time_again_and_the_gift_does_not) {
    sell(R"([{"box_id": "a", "timer": 2, "give_free": 6}])");
    earnGems(10);
    const BoxStoreItemVO box = BoxShelves::onOffer().at(0);
    const rt::Milliseconds firstEnd = box.timerEnd();
    game.wait(2);
    BoxOpening::open(box);
    EXPECT_EQ(box.timerEnd(), firstEnd);
    BoxOpening::open(box);
    EXPECT_GT(box.timerEnd(), firstEnd);
}

TEST_F(Collecting, a_sure_find_is_never_a_spare) {
    earnGems(12 * 60);
    for (int box = 0; box < 12; ++box) BoxOpening::open(boxNamed("mbox-unique-rare"));
    EXPECT_THAT(collections().getUnownedComps("Rare"), IsEmpty());
}

TEST_F(Collecting, unique_rows_come_once_and_an_emptied_box_is_not_sold) {
    sell(R"([{"box_id": "a", "quantity_rolled": 3}])", R"({"a": {"loot": {
        "loot_0": {"reward_type": "rainbow", "quantity": 1, "weight": 1000, "unique": true},
        "loot_1": {"reward_type": "unlimited_rainbow", "quantity": 60000, "weight": 1000},
        "loot_2": {"reward_type": "butterfly", "quantity": 1, "weight": 1, "unique": true}}}})");
    earnGems(20);
    EXPECT_THAT(namesOf(*BoxOpening::open(boxNamed("a"))),
                testing::UnorderedElementsAre("rainbow", "butterfly"));
    EXPECT_FALSE(BoxOpening::open(boxNamed("a")));
    EXPECT_THAT(offered(), IsEmpty());
    EXPECT_EQ(gems(), 10);
}

TEST_F(Collecting, a_full_meter_pays_a_missing_epic_and_a_full_collection_pays_gems) {
    user().setCollectionDuplicateMeter(43);
    for (int box = 0; box < 2; ++box) {
        const Rewards bonus = BoxOpening::openDuplicateBox();
        ASSERT_EQ(bonus.size(), 1u);
        EXPECT_EQ(collections().components().get(bonus[0].name).component_type, "Epic");
        EXPECT_FALSE(bonus[0].duplicate);
    }
    EXPECT_THAT(BoxOpening::openDuplicateBox(), IsEmpty());
    EXPECT_EQ(user().collectionDuplicateMeter(), 3);

    collections().addAllMysteryComponents();
    EXPECT_TRUE(collections().ownsAllComponents());
    EXPECT_THAT(namesOf(*BoxOpening::open(boxNamed("mbox_basic"))),
                ElementsAre("uranium", "uranium", "uranium"));
    EXPECT_THAT(offered(), testing::Not(testing::Contains("mbox-unique-rare")));
}

TEST_F(Collecting, a_developer_rigs_boxes_and_tallies_them) {
    SessionFlagsVO& flags = Singleton::sessionFlags();
    flags.specificComponentsInBox = {"C2-C-1001", "C2-C-1001"};
    flags.orderedComponentsInBox = true;
    const BoxStoreItemVO box = boxNamed("mbox_basic");
    EXPECT_THAT(namesOf(BoxOpening::calculateRegularRewards(box)), ElementsAre("C2-C-1001", "C2-C-1001"));
    EXPECT_THAT(namesOf(BoxOpening::calculateRegularRewards(box)),
                ElementsAre("C1-C-1001", "C3-C-1001", "C1-C-1002"));

    test::collectionOf({{"C1-C-9", "Rare", "C-9"}, {"C1-C-10", "Common", "C-10"}});
    BoxTally tally;
    tally.buy(boxNamed("mbox-unique-rare"), 3);
    EXPECT_EQ(tally.spent, 180);
    EXPECT_EQ(tally.boughtComponents()["uranium"]["quantity"], 2);
    EXPECT_EQ(tally.rows.back().collection, 9);
    EXPECT_THAT(tally.summary()[0].components, ElementsAre("C1-C-9 X "));
    EXPECT_TRUE(tally.summary()[0].completed && !tally.summary()[1].completed);
}

TEST(BoxKills, find_the_price_and_the_contents_together) {
    test::Kills kills;
    {
        test::Services game;
        Collecting::earnGems(60);
        game.wait(2);
        kills.during(game, [] { BoxOpening::open(boxNamed("mbox-unique-rare")); });
    }
    for (const test::TempFolder& save : kills.saves) {
        test::Services game({.storageFolder = save.path()});
        const bool hasIt = collections().getUnownedComps("Rare").size() < 12;
        EXPECT_EQ(Collecting::gems(), hasIt ? 0 : 60);
        EXPECT_TRUE(hasIt || &save != &kills.saves.back());
    }
}

TEST(CollectionSets, answer_everybody_who_asks_and_stay_while_one_is_loading) {
    test::Game game;
    game.toTitle();
    MysteryBoxLoaderController& sets = Singleton::mysteryBoxLoaderController();
    const test::Recorder ear(NotificationType::COLLECTION_LOADED);
    int answers = 0;
    for (const char* id : {"C-2001", "C-2001", "no such set"}) sets.loadSetId(id, [&] { ++answers; });
    sets.loadSetId("C-3001", nullptr, MysteryBoxLoaderController::Sets::Featured);
    sets.unloadAllSets();
    game.wait(0.5);
    EXPECT_EQ(answers, 3);
    EXPECT_TRUE(Singleton::assetManager().hasTexture("C3-C-2001"));

    sets.loadSetId("C-2001", [&] { ++answers; });
    EXPECT_EQ(answers, 4);
    game.wait(0.1);
    EXPECT_EQ(ear.heard.size(), 4u);
    sets.unloadAllSets();
    EXPECT_FALSE(Singleton::assetManager().hasTexture("C3-C-2001"));
    EXPECT_TRUE(Singleton::assetManager().hasTexture("C-3001"));
}

}  // namespace
