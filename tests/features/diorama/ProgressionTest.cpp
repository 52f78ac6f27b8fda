#include "AtHome.h"
#include "features/album/StickerManager.h"
#include "features/diorama/progression/AlbumDioramaController.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/timed/StickersPack.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/DioramaNotifications.h"
#include "services/player/LocalPersist.h"
#include "support/Collections.h"
#include "support/Services.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace test::diorama;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

struct Dioramas : testing::Test {
    static void configure(const char* document, const char* member, const std::string& json) {
        BootstrapConfig& config = Singleton::bootstrapConfig();
        config.store(document, Value(config.stored(document)).set(member, parseJson(json)));
    }
    static void offerUpTo(int last) {
        configure("FeaturesConfig", "dioramaProgression",
                  R"({"enabled": true, "prevSnapshotNewContent": 1, "maxSnapshotAvailable": )" +
                      std::to_string(last) + "}");
    }
    static DioramaManager& timedForm() {
        configure("FeaturesConfig", "dioramaProgression", "{}");
        return Singleton::dioramaManager();
    }
    void restart(double secondsAway = 0) {
        game.wait(3);
        game.restart(secondsAway);
    }
    static DioramaControllers home() { return DioramaControllers::make(); }

    test::Services game;
};

TEST_F(Dioramas, a_record_loads_by_its_stickers_and_its_state) {
    const auto def = rt::readRecord<DioramaProgressionDef>(parseJson(R"({"id": 1,
        "stickers": [{"id": "a"}, null, {"id": "b"}, {"id": "c"}, {"id": "d"}],
        "rewards": [{"name": "coins", "amount": 90, "considerRatio": true, "minAmount": 20}, {"name": "uranium", "amount": 7}]})"));
    const struct {
        const char *record, *stickers;  // one letter for each: placed, unlocked or locked
        bool completed;
        double coins;
    } cases[] = {{"{}", "llll", false, 90},
                 {"{}", "ppul", false, 45},
                 {"{}", "pppl", false, 22},
                 {"{}", "pppp", false, 20},
                 {R"({"ratio": 1})", "pppl", false, 90},
                 {R"({"state": "completed", "swapped": false})", "pppp", true, 20},
                 {R"({"state": "timeUpComplete"})", "pppu", true, 22},
                 {R"({"state": "completed", "swapped": true})", "pppl", false, 22}};
    for (const auto& each : cases) {
        SCOPED_TRACE(std::string(each.record) + each.stickers);
        Value stickers;
        for (std::size_t i = 0; i < 4; ++i)
            if (each.stickers[i] != 'l')
                stickers.set({def.stickers[i].id, "unlockAnimation"}, each.stickers[i] == 'p');
        const Diorama diorama(def, parseJson(each.record), stickers);
        EXPECT_EQ(diorama.isCompleted(), each.completed);
        EXPECT_EQ(diorama.swapped, each.completed);
        EXPECT_EQ(diorama.getRewards()[0].amount, each.coins);
        EXPECT_EQ(diorama.getRewards()[1].amount, 7);
    }
}

TEST_F(Dioramas, a_sticker_is_paid_for_once_when_it_is_placed) {
    const auto all = home();
    setStars(2);
    EXPECT_THROW(all.diorama->unlockStickerCurrentDiorama(), DioramaError);
    EXPECT_THROW(all.diorama->markStickerAsPlaced("di_pier_parasol"), DioramaError);
    setStars(3);
    EXPECT_TRUE(all.diorama->canUnlockStickerCurrentDiorama());
    setStars(8);
    EXPECT_EQ(all.diorama->unlockStickerCurrentDiorama(), "di_pier_parasol");
    EXPECT_EQ(stars(), 8);

    std::vector<Value> sent;
    const auto ear = rt::make<test::Probe>();
    ear->on(Singleton::trackingManager(), TrackingManager::RECORDED,
            [&sent](const Value& event) { sent.push_back(event); });
    for (int times = 0; times < 2; ++times) all.diorama->markStickerAsPlaced("di_pier_parasol");
    EXPECT_EQ(stars(), 5);
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0]["sub_event_id"].text(), "1_di_pier_parasol");
    EXPECT_EQ(sent[0]["comp_rate"].toDouble(), 0.1);
    EXPECT_EQ(sent[2]["item_qty"].toInt(), 8);
}

TEST_F(Dioramas, a_sticker_that_was_on_show_when_the_game_ended_is_paid_for_and_placed) {
    const char* const ONE_SCENE = R"([{"id": 1, "stickers": [
        {"id": "a", "stickerPackCost": 3, "rewards": [{"name": "coins", "amount": 5}]}, {"id": "b"}]}])";
    configure("DioramaProgressionConfig", "dioramas", ONE_SCENE);
    setStars(4);
    home().diorama->unlockStickerCurrentDiorama();
    restart();
    configure("DioramaProgressionConfig", "dioramas", ONE_SCENE);
    EXPECT_THAT(home().diorama->currentDiorama().getStickersLeft(), ElementsAre("b"));
    EXPECT_EQ(home().diorama->getPendingRewards().size(), 1u);
    EXPECT_EQ(stars(), 1);
}

TEST_F(Dioramas, a_scene_that_is_withdrawn_and_offered_again_pays_only_once) {
    progressTo(2, 10);
    home().diorama->completeCurrentDiorama();
    restart();
    EXPECT_EQ(home().diorama->claimPendingRewards().size(), 4u);
    offerUpTo(1);
    EXPECT_TRUE(home().diorama->isLastDiorama());
    offerUpTo(99);
    const auto all = home();
    ASSERT_TRUE(all.diorama->canCompleteCurrentDiorama());
    all.diorama->completeCurrentDiorama();
    EXPECT_THAT(all.diorama->claimPendingRewards(), IsEmpty());
}

TEST_F(Dioramas, progress_from_another_device_is_not_overwritten) {
    progressTo(1, 1);
    DioramaRecord::set("stickers",
                       DioramaRecord::get("stickers").set({"di_pier_crates", "unlockAnimation"}, true));
    DioramaRecord::set("dioramaLastSavedTime", DioramaRecord::get("dioramaLastSavedTime").toInt64() + 5000);
    restart();
    EXPECT_EQ(home().diorama->currentDiorama().getNextStickerToUnlock(), "di_pier_lamp");
}

TEST_F(Dioramas, a_record_from_before_the_first_visit_does_not_hide_what_the_backend_brings_back) {
    DioramaProgressionPersistence::getInstance();
    restart();
    Singleton::user().onStateRecovered(parseJson(R"({"features": {"Diorama": {"dioramaLastSavedTime": 5,
        "stickers": {"di_pier_parasol": {"claimedAt": 3, "unlockAnimation": true}}}}})"));
    EXPECT_EQ(home().diorama->currentDiorama().getNextStickerToUnlock(), "di_pier_crates");
}

TEST_F(Dioramas, the_chest_climbs_its_tiers_and_pays_from_the_one_that_was_bought) {
    const auto tiers =
        std::make_shared<DioramaChestConfigVO>(rt::readRecord<DioramaChestConfigVO>(parseJson(R"({
        "b": {"tier": 2, "cost": 7, "rewards": [{"name": "coins", "amount": 2, "weight": 1}]},
        "a": {"tier": 1, "cost": 5, "rewards": [{"name": "coins", "amount": 9, "weight": 0}, {"name": "coins", "amount": 1, "weight": 1}]}})")));
    DioramaChestPersistence::getInstance().setLastChestTier(9);
    const auto chest = rt::make<ChestController>(DioramaChestPersistence::getInstance(), tiers);
    EXPECT_EQ(chest->getTier().tier, 2);
    chest->resetTier();
    setStars(19);
    std::vector<double> won;
    while (chest->canClaimChest()) won.push_back(chest->claimChest().amount);
    EXPECT_THAT(won, ElementsAre(1, 2, 2));
    EXPECT_EQ(stars(), 0);
}

TEST_F(Dioramas, new_scenes_are_announced_once_to_a_player_who_is_near_the_end) {
    for (const auto& [scene, announced] : {std::pair{4, false}, {5, true}, {6, true}}) {
        home().dev->goToDiorama(scene);
        EXPECT_EQ(home().contentUnlock->shouldShowNewContent(), announced) << scene;
    }
    home().contentUnlock->saveNewContentSeen();
    EXPECT_FALSE(home().contentUnlock->shouldShowNewContent());
    DioramaProgressionPersistence::getInstance().setLatestDioramaAvailable(7);
    EXPECT_FALSE(home().contentUnlock->shouldShowNewContent()) << "one was withdrawn";
}

TEST_F(Dioramas, a_finished_scene_is_new_in_the_album_until_it_is_seen) {
    const auto album = [] {
        return rt::make<AlbumDioramaController>(home().model, DioramaProgressionPersistence::getInstance());
    };
    progressTo(1, 10);
    album()->markDioramaAsSeen(1);
    EXPECT_FALSE(album()->hasNewCompletedDiorama());
    home().diorama->completeCurrentDiorama();
    EXPECT_TRUE(album()->hasNewCompletedDiorama());
    album()->markDioramaAsSeen(1);
    restart();
    EXPECT_FALSE(album()->hasNewCompletedDiorama());
}

TEST_F(Dioramas, turning_the_switch_neither_loses_nor_repeats_a_reward) {
    progressTo(1, 10);
    home().diorama->completeCurrentDiorama();
    restart();
    DioramaManager& timed = timedForm();
    EXPECT_EQ(test::Player::coins(), 190);
    EXPECT_THAT(timed.claimDioramaRewards(*timed.getDioramaById(1)), IsEmpty());

    timed.setCurrentDioramaId(2);
    Singleton::user().addCurrency(6, "stars", User::Source::Earned);
    timed.getStickersPack().claimRewards();
    EXPECT_EQ(DioramaRecord::pendingRewards().size(), 2u);
    restart();
    setStars(5);
    const auto all = home();
    EXPECT_THAT(all.diorama->getPendingRewards(), IsEmpty());
    EXPECT_EQ(all.diorama->currentDiorama().getStickersLeft().size(), 9u);
    EXPECT_EQ(stars(), 5);
    EXPECT_EQ(all.tutorial->getUserType(), "existing");
}

TEST_F(Dioramas, packs_give_each_sticker_once_and_then_turn_into_mystery_packs) {
    DioramaManager& timed = timedForm();
    const DioramaDef& pier = *timed.currentDiorama();
    test::Recorder ear(NotificationType::DIORAMA_COMPLETED);
    Singleton::user().addCurrency(43, "stars", User::Source::Earned);
    for (const std::string& sticker : pier.stickers) {
        timed.getStickersPack().claimRewards();
        ASSERT_THAT(timed.getUnShowedStickers(pier), ElementsAre(sticker));
        timed.markStickerAsPlaced(sticker);
    }
    EXPECT_EQ(ear.heard.size(), 1u);
    EXPECT_EQ(timed.getStickersPack().stickerPackPrice(), 20);
    EXPECT_EQ(timed.getStickersPack().getRewards().size(), 2u);
    timed.getStickersPack().claimRewards();
    EXPECT_EQ(stars(), 3);
    EXPECT_EQ(timed.claimDioramaRewards(pier).size(), 3u);
    EXPECT_THAT(timed.claimDioramaRewards(pier), IsEmpty());
    // The star form deletes the record of a scene that the configuration no longer has. If the scene comes
    // back later, it must not pay again.
    timed.clearAllUnlockedDioramas();
    timed.unlockDiorama(pier);
    EXPECT_THAT(timed.claimDioramaRewards(pier), IsEmpty());
}

TEST_F(Dioramas, a_pack_is_filled_up_from_its_table_and_keeps_what_was_really_given) {
    const struct {
        const char* row;
        bool albumIsOpen;
        std::string type;  // the type of the second reward, if there is one
    } cases[] = {{"sticker", false, "sticker"},
                 {"sticker_loot_id", true, std::string(Rewarder::REWARD_COLLECTION_STICKER)},
                 {"sticker_loot_id", false, ""},
                 {"hammers", false, "booster"}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.row);
        restart();
        configure(
            "LootConfig", "definitions",
            R"({"hammers": {"loot": {"a": {"reward_type": "single_block_breaker", "quantity": 1, "weight": 1}}},
                      "diorama_pack": {"loot": {"a": {"quantity": 1, "weight": 1, "reward_type": ")" +
                std::string(each.row) + R"("}}}})");
        Singleton::user().setUnlockedLevelId(40);
        each.albumIsOpen ? test::albumOf({"sticker_robin"}) : test::albumOf({});

        DioramaManager& timed = timedForm();
        timed.setCurrentDioramaId(2);
        Singleton::user().addCurrency(6, "stars", User::Source::Earned);
        timed.getStickersPack().claimRewards();
        const Rewards given = DioramaRecord::pendingRewards();
        ASSERT_EQ(given.size(), each.type.empty() ? 1u : 2u);
        EXPECT_THAT(given.front().name, testing::StartsWith("di_orchard_"));
        if (each.type.empty()) continue;
        EXPECT_EQ(given.back().type, each.type);
        EXPECT_THAT(given.back().name, testing::Not(testing::StartsWith("di_orchard_")));
        EXPECT_EQ(timed.getUnlockedStickers().has(given.back().name), each.type == "sticker");
    }
}

TEST_F(Dioramas, a_developer_s_clock_runs_the_timed_scenes_back_to_back) {
    Singleton::localPersist().edit([](LocalData& data) {
        data.dioramas = parseJson(R"({"startTime": 1000, "dioramaActiveTime": 30})");
    });
    DioramaManager& timed = timedForm();
    EXPECT_EQ(timed.getDioramaById(3)->startTime, -1);
    EXPECT_EQ(timed.getDioramaById(4)->startTime, 1000);
    EXPECT_EQ(timed.getDioramaById(6)->startTime, 3'601'000);
    EXPECT_EQ(timed.getDioramaById(6)->dioramaActiveTime(), 1'800'000);
}

TEST_F(Dioramas, a_timed_scene_runs_out_while_the_game_is_closed) {
    DioramaManager& timed = timedForm();
    timed.getDioramaById(4)->startTimer();
    timed.claimDioramaRewards(*timed.getDioramaById(4));  // the scene's time has not run out yet
    restart(7 * 86400 - 10);
    const DioramaDef& market = *timedForm().getDioramaById(4);
    test::Recorder ear(NotificationType::DIORAMA_TIME_UP);
    game.wait(3);
    EXPECT_EQ(market.state->currentState(), "incomplete");
    game.wait(10);
    EXPECT_EQ(market.state->currentState(), "timeUpIncomplete");
    EXPECT_EQ(ear.heard.size(), 1u);
}

}  // namespace
