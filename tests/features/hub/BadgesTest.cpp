#include "Badges.h"
#include "data/formats/Json.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/hub/badges/EventBaseBadge.h"
#include "features/hub/badges/FeatureBadges.h"
#include "features/pages/MainMapConfigVO.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using test::bus, test::msFromNow;
using testing::ElementsAre;

class Badges : public testing::Test {
protected:
    Badges() {
        game.toHub(5);
        game.wait(6);
        row.emplace();
    }
    bool hasLeft(const std::string& id) { return !game.shows(id + "Badge/fullBadge"); }
    // True if the popup was queued, or if the game complained that a feature has not registered it.
    bool askedFor(const std::string& popup) {
        return FLPopUpManager::hasPopupInQueue(rt::Name::of(popup)) || game.complainedOf('"' + popup + '"');
    }

    test::Game game;
    std::optional<test::BadgeRow> row;
};

struct LeagueBadge : PvPBaseBadge {
    LeagueBadge(const EventDef& event, rt::Ref<BadgesScheduler> scheduler)
        : PvPBaseBadge(event.type, event, std::move(scheduler)) {}
};

struct TrailBadge : MiniMapBaseBadge {
    TrailBadge(const EventDef& event, rt::Ref<BadgesScheduler> scheduler)
        : MiniMapBaseBadge("WNW", event, std::move(scheduler)) {}
};

EventDef eventEndingIn(double seconds) {
    return {.id = "basket",
            .type = "COE",
            .enabled = true,
            .startTime = msFromNow(-1000),
            .endTime = msFromNow(seconds),
            .badgeImage = "coin"};
}

// Players can register for the league on a single day only, and only through its badge.
TEST_F(Badges, leave_the_league_a_place_whatever_else_is_on) {
    const auto config = MainMapConfigVO::get();
    const auto league = std::ranges::find(config->badgesOrder, "WL") - config->badgesOrder.begin();
    EXPECT_LT(league, 2 * config->maxBadgesPerContainer);
}

TEST_F(Badges, come_in_the_configured_order_for_the_features_that_are_on) {
    BadgesOrder order({"Wheel", "Weel", "Heist", "BNB", "Wheel", "Sale", "EOC", "Diorama"}, row->scheduler);
    const auto walk = [&] {
        std::string ids;
        order.resetIndex();
        for (int entry = 0; entry < order.badgesLength() + 1; ++entry)
            if (const auto badge = order.getNextBadge()) ids += std::string(badge->getId()) + " ";
        return ids;
    };
    EXPECT_EQ(walk(), "");
    test::switchEveryFeatureOn();
    Singleton::eventManager().activate(EventDef{.id = "party", .type = "EOC"});
    EXPECT_EQ(walk(), "Wheel Heist Wheel Sale ");
}

TEST_F(Badges, of_events_go_by_type_subtype_and_currency) {
    EventDef trail{.type = "LTM"};
    EXPECT_EQ(EventBadgeFactory::keyOf(trail), "LTM");
    trail.minimap.emplace().currency = "key";
    EXPECT_EQ(EventBadgeFactory::keyOf(trail), "LTMBnB");
    EXPECT_EQ(EventBadgeFactory::keyOf({.type = "PVP", .subtype = "WL"}), "PVPWL");
}

TEST_F(Badges, of_an_event_show_its_unseen_end_first_and_no_trail_that_is_done) {
    for (const char* key : {"COE", "LTM", "PVPWL"}) {
        if (EventBadgeFactory::Classes::contains(key)) continue;
        const EventBadgeFactory::Classes::Entry entry(
            key, [](const EventDef& event, rt::Ref<BadgesScheduler> scheduler) {
                return rt::make<LeagueBadge>(event, std::move(scheduler));
            });
    }
    EventManager& events = Singleton::eventManager();
    events.activate(eventEndingIn(50));
    EXPECT_GT(row->make("COE")->getTimeLeft(), 0);
    EventDef ended = eventEndingIn(-50);
    ended.id = "last basket";
    ended.expired = true;
    ended.noticeImageLg = "coin";
    UserEventProgressVO::edit(ended.id, [](UserEventProgressVO& progress) { progress.eventShowed = true; });
    events.activate(ended);
    EXPECT_LT(row->make("COE")->getTimeLeft(), 0);

    events.activate(EventDef{.id = "league", .type = "PVP", .subtype = "WL"});
    events.activate(EventDef{.id = "river", .type = "LTM"});
    EXPECT_TRUE(row->make("WL") && row->make("LTM") && !row->make("PVP"));
    UserEventProgressVO::edit("river", [](UserEventProgressVO& progress) { progress.completed = true; });
    EXPECT_FALSE(row->make("LTM"));
}

TEST_F(Badges, shrink_so_that_a_full_column_fits) {
    test::switchEveryFeatureOn();
    row->columns[0]->resize(400, 400);
    std::vector<IBadge*> left;
    for (int pair = 0; pair < 3; ++pair) {
        left.push_back(&row->place("Wheel", true));
        row->place("Wheel");
    }
    EXPECT_NEAR(left[0]->height(), 126.67, 0.01);
    EXPECT_NEAR(left[2]->bounds().bottom(), 400, 0.01);
    EXPECT_NEAR(left[1]->bounds().center().x, 200, 0.01);
}

TEST_F(Badges, play_their_effects_one_kind_after_the_other) {
    struct Case {
        bool isNew, gains, marked;
        double seconds;
    };
    test::switchEveryFeatureOn();
    SeasonalNarrativeManager& story = Singleton::seasonalNarrativeManager();
    story.currentSeason()->moveTo({.part = 1});  // the next paid part costs 40 tokens
    Singleton::user().lastLevelEarnedStars = 3;
    for (const Case& with : {Case{false, false, false, 1},
                             {true, false, false, 2.7},
                             {true, false, true, 3.5},
                             {true, true, true, 5.7}}) {
        row->columns[0]->removeAllBadges();
        row.emplace();
        if (with.marked) story.claimTokens(40);
        bus().send(MATCH_TOKEN, with.gains ? 2 : 0);
        story.claimTemporalTokens(1);
        IBadge& badge = row->place("NarrativeSeason", with.isNew);
        EXPECT_EQ(badge.visible(), !with.isNew);
        EXPECT_EQ(story.getTokensToShow(), 0);

        bool done = false;
        row->scheduler->executeBehaviours([&] { done = true; });
        game.wait(with.seconds - 0.9);
        EXPECT_FALSE(game.shows("notification"));
        EXPECT_EQ(badge.find("_amount") && badge.find<rt::TextField>("_amount")->text() == "+6", with.gains);
        game.wait(0.85);
        EXPECT_FALSE(done) << with.seconds;
        game.wait(0.15);
        EXPECT_TRUE(done && badge.visible()) << with.seconds;
        EXPECT_EQ(game.shows("notification"), with.marked);
    }
}

TEST_F(Badges, slide_in_from_their_own_side_unless_the_schedule_was_dropped) {
    test::switchEveryFeatureOn();
    const IBadge &left = row->place("Wheel", true), &right = row->place("Heist", true);
    row->scheduler->executeBehaviours([] { FAIL() << "the page has gone"; });
    game.wait(1.05);
    EXPECT_LT(left.find("_fullBadge")->x(), -100);
    EXPECT_GT(right.find("_fullBadge")->x(), 100);
    row->scheduler->dispose();
    game.wait(5);
    EXPECT_EQ(left.find("_fullBadge")->x(), 0);
}

TEST_F(Badges, count_down_hurry_the_player_and_leave) {
    test::openTheFalls(-110, 90);
    test::loadTheFalls();
    const IBadge& badge = row->place("CascadeSales");
    EXPECT_EQ(game.textOf("CascadeSalesBadge/timerText"), "1m ");
    game.wait(69.5);
    EXPECT_FALSE(badge.find("_redTimer")->visible());
    game.wait(1);
    EXPECT_TRUE(badge.find("_redTimer")->visible());
    game.wait(3.8);
    EXPECT_GT(badge.find("_fullBadge")->scale(), 1.15f);
    game.wait(15);
    EXPECT_FALSE(hasLeft("CascadeSales"));
    game.wait(3);
    EXPECT_TRUE(hasLeft("CascadeSales"));
}

TEST_F(Badges, leave_no_hole_in_their_column) {
    test::makeTheWheelDue();
    test::openTheFalls(-110, 10);
    test::loadTheFalls();
    const IBadge& first = row->place("CascadeSales");
    row->place("Wheel");
    const IBadge& second = row->place("Wheel");
    const float top = first.y();
    EXPECT_GT(second.y(), top + 100);
    game.wait(13);
    EXPECT_EQ(second.y(), top);
    row->columns[0]->resize(128, 420);
    EXPECT_EQ(second.y(), top);
}

TEST_F(Badges, the_heist_counts_in_seconds_and_is_ticked_when_a_run_is_free) {
    test::switchEveryFeatureOn();
    const auto isTicked = [&] { return game.shows("checkMark") && !game.shows("HeistBadge/timerText"); };
    row->place("Heist");
    EXPECT_EQ(game.textOf("HeistBadge/timerText"), "1h ");
    test::makeTheNextFreeHeistCome(-1);
    game.wait(2);
    EXPECT_TRUE(isTicked());

    row->columns[0]->removeAllBadges();
    row->place("Heist");
    EXPECT_TRUE(isTicked());
    game.tap("HeistBadge/fullBadge");
    game.wait(1);
    EXPECT_TRUE(askedFor("HeistIntroPopup") && !game.shows("checkMark"));
}

TEST_F(Badges, a_heist_that_cannot_be_loaded_does_not_leave_the_wheel_turning) {
    test::switchEveryFeatureOn();
    rt::make<HeistBadge>()->onBadgeClicked();
    Singleton::assetLoader().unloadScenes({"heist_regular"});  // as if the download had failed
    game.wait(2);
    EXPECT_FALSE(game.shows("LoadingPopup") || askedFor("HeistIntroPopup"));
    EXPECT_TRUE(game.showsText("No connection"));
}

TEST_F(Badges, leave_when_their_feature_says_so) {
    test::switchEveryFeatureOn();
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"Sale", [] { bus().send(REFRESH_CRM_SALE_BADGE); }},
        {"RaceEvent", [] { bus().send(NotificationType::REMOVE_RACE_BADGE); }},
        {"NarrativeSeason", [] { bus().send(NARRATIVE_SEASON_CLAIM); }},
        {"Wheel", [] { bus().send(DAILY_WHEEL_CLAIMED), bus().send(POPUP_QUEUE_EMPTY); }},
    };
    for (const auto& [type, end] : cases) row->place(type);
    bus().send(POPUP_QUEUE_EMPTY);
    game.wait(1);
    for (const auto& [type, end] : cases) {
        EXPECT_FALSE(hasLeft(type)) << type;
        end();
        game.wait(1);
        EXPECT_TRUE(hasLeft(type)) << type;
    }
}

TEST_F(Badges, the_race_outlasts_its_time_and_opens_what_is_due) {
    test::openTheRegatta(-100, 5);
    test::loadTheRegatta();
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    race.setRaceEventId(1);
    IBadge& badge = row->place("RaceEvent");
    badge.onBadgeClicked();
    EXPECT_TRUE(askedFor("RaceEventStartRacePopup"));
    game.wait(8);
    EXPECT_FALSE(hasLeft("RaceEvent") || game.shows("RaceEventBadge/timerText"));
    test::beginARound();
    badge.onBadgeClicked();
    EXPECT_TRUE(askedFor("race_event_main_popoup") && !askedFor("RaceEventFinishedPopup"));
    race.clearRaceRoundInfo();
    badge.onBadgeClicked();
    EXPECT_TRUE(askedFor("RaceEventFinishedPopup"));
}

TEST_F(Badges, of_a_sale_and_a_race_notice_that_the_server_has_ended_them) {
    test::openTheFalls();
    test::loadTheFalls();
    test::openTheRegatta();
    test::loadTheRegatta();
    row->place("CascadeSales");
    IBadge& race = row->place("RaceEvent");
    test::openTheFalls(-9000, -1);
    test::openTheRegatta(-9000, -1);
    game.wait(3);
    EXPECT_TRUE(hasLeft("CascadeSales"));
    race.onBadgeClicked();
    EXPECT_TRUE(askedFor("RaceEventFinishedPopup") && !askedFor("RaceEventStartRacePopup"));
}

TEST_F(Badges, a_finished_quest_is_ticked_in_its_turn_and_a_tick_keeps_the_other_mark_away) {
    struct BusyBadge : QuestBadge {
        using QuestBadge::QuestBadge;
        void init() override { QuestBadge::init(), useNotificationMark(); }
    };
    test::startTheFirstQuests();
    row->place(rt::make<BusyBadge>(row->scheduler));
    row->scheduler->executeBehaviours(nullptr);
    EXPECT_FALSE(game.shows("checkMark"));
    game.wait(1.1);
    EXPECT_TRUE(game.shows("checkMark") && !game.shows("notification"));
}

TEST_F(Badges, a_league_stays_past_its_end_only_for_a_player_who_has_scored) {
    for (const double score : {1, 2}) {
        row->columns[0]->removeAllBadges();
        UserEventProgressVO::edit("basket",
                                  [=](UserEventProgressVO& progress) { progress.pvpScore = score; });
        row->place(rt::make<LeagueBadge>(eventEndingIn(2), row->scheduler));
        game.wait(4);
        EXPECT_EQ(hasLeft("COE"), score == 1);
        EXPECT_EQ(game.shows("checkMark"), score == 2);
    }
}

TEST_F(Badges, an_ended_league_pays_once_and_only_when_its_result_is_known) {
    EventDef event = eventEndingIn(-10);
    event.pvp.emplace();
    event.noticeImageLg = "coin";
    const auto claim = [&] {
        Singleton::eventManager().activate(event);
        for (BadgesContainer* column : row->columns) column->removeAllBadges();
        row->place(rt::make<LeagueBadge>(event, row->scheduler));
        game.tap("COEBadge/fullBadge");
        for (int popup = 0; popup < 2; ++popup) {  // one shows the place, one the prize
            game.wait(2);
            bus().send(FORCE_CLOSE_POPUPS);
        }
        game.wait(1);
        EXPECT_TRUE(hasLeft("COE"));
        return std::pair(Singleton::user().getCurrencyBalance("coins"), event.progress().shownCompleted);
    };
    EXPECT_EQ(claim(), std::pair(90, false));
    event.pvp->finalRewards = Rewards{rewardNamed("coins", 40)};
    EXPECT_EQ(claim(), std::pair(130, true));
    EXPECT_EQ(claim(), std::pair(130, true));
}

TEST_F(Badges, a_contest_with_the_townsfolk_pays_once_and_its_trophy_only_to_the_winner) {
    Singleton::bootstrapConfig().store(
        "RewardsReplacementConfig", rt::parseJson(R"({"trophy": [{"reward_name": "coins", "amount": 7}]})"));
    const auto gainOfATap = [&](const char* id, int rank) {
        EventDef event = eventEndingIn(-10);
        event.id = id;
        event.fakePvp.emplace();
        event.achievementRewardsIds = {"no_such_prize", "trophy"};
        event.fakePvp->finalRewards = Rewards{rewardNamed("coins", 40)};
        event.fakePvp->user = GSUserInfo{.rank = rank};
        Singleton::eventManager().activate(event);
        const int before = Singleton::user().getCurrencyBalance("coins");
        row->place(rt::make<LeagueBadge>(event, row->scheduler)).onBadgeClicked();
        EXPECT_TRUE(event.progress().shownCompleted);
        return Singleton::user().getCurrencyBalance("coins") - before;
    };
    EXPECT_EQ(gainOfATap("pies", 1), 40);
    EXPECT_TRUE(askedFor("EventEndPopup"));
    EXPECT_EQ(gainOfATap("pies", 1), 0);
    EXPECT_EQ(gainOfATap("tarts", 0), 47);

    ASSERT_TRUE(Singleton::rewardGeneralSystem().claim(EventRewardManager::finalClaimOf("buns"),
                                                       {rewardNamed("coins", 40)}, "event"));
    EXPECT_EQ(gainOfATap("buns", 0), 0);
}

TEST(DioramaBadge, follows_the_timed_diorama_and_stays_when_its_time_is_up) {
    test::Game game(
        {.documents = {{"FeaturesConfig", rt::parseJson(R"({"dioramaProgression": {"enabled": false}})")}}});
    game.toHub(1);
    game.wait(8);
    test::BadgeRow row;
    const IBadge& badge = row.place("Diorama");
    const auto shows = [&](const char* part) { return badge.find(part)->visible(); };
    EXPECT_FALSE(shows("_timerContainer") || shows("_completedLayout"));
    bus().send(DIORAMA_COMPLETED, 2);
    EXPECT_FALSE(shows("_completedLayout"));

    DioramaManager& dioramas = Singleton::dioramaManager();
    DioramaDef& market = *dioramas.getDioramaById(4);
    market.changeStartTime(rt::now());
    dioramas.setCurrentDioramaId(4);
    bus().send(DIORAMA_ANIMATION_COMPLETE);
    EXPECT_TRUE(shows("_timerContainer"));

    dioramas.unlockStickers(market.stickers);
    for (const std::string& sticker : market.stickers) dioramas.markStickerAsPlaced(sticker);
    bus().send(DIORAMA_TIME_UP, 4);
    game.wait(2);
    EXPECT_TRUE(shows("_fullBadge") && shows("_completedLayout") && shows("swapLayout") &&
                !shows("_timerContainer"));
}

TEST_F(Badges, an_ended_trail_drops_the_popups_that_wait_is_marked_as_done_and_leaves) {
    const EventDef event = eventEndingIn(-10);
    IBadge& badge = row->place(rt::make<TrailBadge>(event, row->scheduler));
    const auto shown = game.open<GenericPopup>("", ""), waiting = game.open<GenericPopup>("", "");
    badge.onBadgeClicked();
    shown->onExit();
    game.wait(2);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
    EXPECT_TRUE(hasLeft("WNW") && event.progress().completed && event.progress().shownCompleted);
}

}  // namespace
