#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/views/CheckRewardsPopup.h"
#include "features/events/popups/RewardScreenEffect.h"
#include "features/events/popups/RewardsInfoLayout.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/RewardRows.h"
#include "features/rewards/RewardsPopup.h"
#include "services/assets/AssetManager.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/RewardNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/player/User.h"
#include "support/Adverts.h"
#include "support/Player.h"
#include "support/Tutorials.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson;
using test::bus;
using testing::ElementsAre;

namespace {

RewardDef coins(int amount) {
    return rewardNamed("coins", amount);
}

struct ShownPrizes : testing::Test {
    ShownPrizes() { game.toHub(); }

    void show(const Rewards& rewards, RewardShow how = {}) {
        how.onClose = [this] { ++closed; };
        Singleton::rewardGeneralSystem().showPopup(rewards, std::move(how));
        game.wait(1);
    }
    void tapAndWait(std::string_view name) {
        game.tap(name);
        game.wait(1);
    }
    static EventDef eventWith(const Rewards& rewards, std::string type = "LTM") {
        EventDef event{.id = "river", .type = std::move(type)};
        event.minimap.emplace().goals = {{.id = "first", .rewards = rewards},
                                         {.id = "last", .rewards = rewards}};
        return event;
    }

    test::Player game;
    int closed = 0;
};

}  // namespace

TEST_F(ShownPrizes, come_in_order_ahead_of_the_queue_and_call_back_once_after_the_last) {
    game.open<GenericPopup>("on screen", "");
    game.open<GenericPopup>("waiting", "");
    show({coins(50), rewardNamed("unlimited_lives", 1'800'000), {}}, {.mode = RewardShow::First});
    tapAndWait("okButton");
    EXPECT_EQ(game.textOf("RewardPopup/amount"), "x50");
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_EQ(game.textOf("RewardPopup/amount"), "30m");
    EXPECT_EQ(closed, 0);

    const rt::Point button = game.reachablePointOf(*game.find("playButton")).value();
    game.tap(button);
    game.tap(button);
    game.wait(1);
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(game.showsText("waiting"));
    EXPECT_EQ(game.coins(), 90);  // showing a prize does not pay it
}

TEST_F(ShownPrizes, call_back_also_if_there_is_nothing_to_show_and_after_a_tap_anywhere) {
    show({{}});
    EXPECT_EQ(closed, 1);
    show({coins(1), coins(2)}, {.inOnePopup = true});
    game.tap(rt::Point{3, 3});
    game.wait(1);
    EXPECT_EQ(closed, 2);
}

TEST_F(ShownPrizes, an_events_goal_pays_what_the_event_accepts_in_its_own_words) {
    EventDef event = eventWith({rewardNamed("rainbow", 1), {"component", "lid", "gem", 1}, coins(5)}, "WSE");
    event.popups = parseJson(R"({"reward": {"bannerText": "success_title"}})");
    Singleton::eventManager().activate(event);
    UserEventProgressVO::edit("river",
                              [](auto& made) { made.completedGoals.push_back(rt::Value::object()); });
    Singleton::eventRewardManager().checkForEventRewards(event);
    game.wait(1);
    EXPECT_EQ(game.coins(), 95);
    EXPECT_EQ(Singleton::user().getCurrencyBalance("rainbow"), 0);
    EXPECT_TRUE(game.complainedOf("Failing to create mystery box for reward lid"));
    EXPECT_EQ(game.textOf("RewardPopup/title"), "Hooray!");
    EXPECT_EQ(game.textOf("RewardPopup/message"), "This one is all yours");
    EXPECT_EQ(FLPopUpManager::queueLength(), 1);
}

TEST_F(ShownPrizes, what_came_for_boosters_without_room_is_shown_with_those_that_fit) {
    Singleton::user().adjustBooster(User::BOOSTER, "row_breaker", 18);
    game.open<GenericPopup>("on screen", "");
    show(Singleton::rewardGeneralSystem().claimRewards({rewardNamed("row_breaker", 3), coins(5)}, ""),
         {.mode = RewardShow::First});
    tapAndWait("okButton");
    EXPECT_TRUE(game.showsText("x2"));
    EXPECT_TRUE(game.showsText("x10"));
    game.tap(rt::Point{3, 3});
    game.wait(1);
    EXPECT_EQ(game.textOf("RewardPopup/amount"), "x5");
    EXPECT_EQ(closed, 0);
}

TEST_F(ShownPrizes, an_unlimited_booster_shows_its_own_picture_and_minutes) {
    show({rewardNamed("unlimited_rainbow", 1'800'000)});
    EXPECT_TRUE(game.shows("unlimitedRainbowImage"));
    EXPECT_FALSE(game.shows("unlimitedMovesImage") || game.shows("unlimitedDoubleRainbowImage"));
    EXPECT_TRUE(game.showsText("for 30 minutes"));
}

TEST_F(ShownPrizes, the_extra_one_is_offered_only_if_it_can_be_had_and_a_failed_video_pays_nothing) {
    const auto open = [&] {
        game.open<RewardPopup>(coins(1), RewardPopup::Options{.extraLootId = "quest_extra"});
    };
    open();
    EXPECT_FALSE(game.shows("yesButton"));
    tapAndWait("playButton");

    test::offerVideos("QuestRewardBoost");
    test::beginTutorial();
    open();
    EXPECT_FALSE(game.shows("yesButton"));
    test::endTutorial();
    tapAndWait("playButton");

    test::videos(test::Videos::Fail);
    open();
    EXPECT_FALSE(game.shows("playButton") || game.shows("coinAmount"));
    tapAndWait("yesButton");
    EXPECT_EQ(FLPopUpManager::queueLength(), 1);
    test::videos(test::Videos::AreWatched);
    tapAndWait("yesButton");
    EXPECT_TRUE(game.shows("playButton"));  // the popup of the additional reward is open
    EXPECT_EQ(game.coins(), 90);
}

TEST(ExtraPrizes, are_paid_for_once_also_at_a_double_tap) {
    test::Player game({.documents = {{"FeaturesConfig", parseJson(R"({"purchasableExtraRewards": true})")},
                                     {"LootConfig", parseJson(R"({"extraQuestsReward": {"gems": {"loot":
                                         {"a": {"reward_type": "uranium", "quantity": 5, "weight": 1}}}}})")}}});
    game.toHub();
    game.open<RewardPopup>(coins(1), RewardPopup::Options{.extraLootId = "gems"});
    game.wait(1);
    const rt::Point yes = game.reachablePointOf(*game.find("yesButton")).value();
    game.tap(yes);
    game.tap(yes);
    game.wait(1);
    EXPECT_EQ(game.coins(), 60);
    EXPECT_EQ(Singleton::user().getCurrencyBalance("uranium"), 5);
}

TEST_F(ShownPrizes, an_element_words_its_amount_by_its_type) {
    const std::tuple<RewardDef, const char*, const char*> cases[] = {
        {coins(12), "", "x12"},
        {rewardNamed("extra_pack", 4), "", "4 inside"},
        {rewardNamed("unlimited_rainbow", 5'400'000), "", "x1h "},
        {rewardNamed("unlimited_lives", 60'000), "soon", "soon"},
        {{"collection_sticker", "robin", "coin", 1}, "", ""}};
    for (const auto& [reward, fixed, expected] : cases) {
        const auto element = rt::make<RewardElement>(reward, RewardElement::Options{.fixedAmount = fixed});
        EXPECT_EQ(element->amount().visible() ? element->amount().text() : "", expected);
    }
    const auto heap = rt::make<RewardElement>(RewardDef{.asset = "coins_2"});
    EXPECT_NEAR(heap->image().width() / heap->image().height(), 208.0 / 176, 0.02);

    const RewardDef hearts = rewardNamed("unlimited_lives", 1'800'000);
    game.stage().add<RewardsInfoLayout>(
        EventGoalDef{.rewards = {hearts, coins(3), rewardNamed("unlimited_lives", 60'000)}});
    EXPECT_EQ(game.textOf("unlimitedLabel"), "30m");
    EXPECT_EQ(game.the<rt::ScrollContainer>("scrollContainer").content().numChildren(), 1);
}

TEST_F(ShownPrizes, a_pack_follows_the_others_opens_at_a_tap_and_shows_its_stickers_one_by_one) {
    const RewardDef sticker{
        .type = "collection_sticker", .name = "robin", .asset = "gem", .amount = 1, .parent = "mystery_pack"};
    game.open<RewardsPopup>(
        Rewards{sticker, coins(4), sticker, coins(5)}, [this] { ++closed; }, RewardsPopup::Reveal::OneByOne);
    for (const char* amount : {"x4", "x5"}) {
        EXPECT_EQ(game.textOf("rewardAmount"), amount);
        tapAndWait("claimButton");
    }
    EXPECT_FALSE(game.shows("rewardImage"));
    tapAndWait("claimButton");
    tapAndWait("claimButton");  // ignored while the popup opens
    for (int stickers = 0; stickers < 2; ++stickers) {
        EXPECT_TRUE(game.shows("rewardImage"));
        EXPECT_EQ(closed, 0);
        tapAndWait("claimButton");
    }
    EXPECT_EQ(closed, 1);
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST_F(ShownPrizes, the_last_goals_chest_is_golden_and_a_reveal_ends_in_its_time) {
    std::vector<bool> inProcess;
    test::Recorder ear(NotificationType::CLOSE_REWARD_POPUP);
    ear.probe->on(bus(), NotificationType::EVENT_ANIMATION_IN_PROCESS,
                  [&](bool on) { inProcess.push_back(on); });
    const EventDef event = eventWith({coins(1), {"component", "01_lid", "gem", 1}});
    for (const auto& [goal, chest, factor] :
         {std::tuple{"first", "woodenChest", 1.0}, {"last", "goldChest", 0.5}}) {
        inProcess.clear();
        RewardScreenEffect::startReward(event, goal, nullptr, factor);
        RewardScreenEffect::executeRewardOverlay(RewardScreenEffect::EVENT_COMPLETE);
        game.wait(2 * factor);
        EXPECT_TRUE(game.shows(chest));
        EXPECT_FALSE(game.shows("EventComplete"));
        game.wait(1 * factor);
        EXPECT_FALSE(game.shows(chest));
        EXPECT_THAT(inProcess, ElementsAre(true, false));
        game.wait(3.3 * factor);
        EXPECT_THAT(inProcess, ElementsAre(true, false, false));
        EXPECT_FALSE(RewardScreenEffect::darken() || game.shows("RewardScreenOverlay"));
    }
    EXPECT_EQ(ear.heard.size(), 2u);
    RewardScreenEffect::startReward(eventWith({}, "TVT"), "COMPLETE");
    EXPECT_FALSE(RewardScreenEffect::darken());
}

TEST_F(ShownPrizes, a_chest_has_the_picture_of_a_component_that_was_drawn_just_now) {
    const EventGoalDef goal{.id = "first",
                            .rewards = Singleton::rewardGeneralSystem().claimRewards(
                                {rewardNamed("component-common", 1)}, "river")};
    RewardScreenEffect::startReward(eventWith({}), goal.id, &goal);
    game.wait(2);
    EXPECT_TRUE(game.shows("RewardScreenOverlay/CollectibleRowActive"));
    EXPECT_FALSE(game.complainedOf("texture"));
}

TEST_F(ShownPrizes, a_chest_shows_what_was_given_though_that_has_filled_the_pocket) {
    Singleton::user().adjustBooster(User::BOOSTER, "row_breaker", 19);
    const EventDef event = eventWith({coins(10), rewardNamed("row_breaker", 1)});
    Singleton::eventManager().activate(event);
    for (const auto& [goal, shown] : {std::pair{"first", std::vector{"x10", "x1"}}, {"last", {"x20"}}}) {
        UserEventProgressVO::edit("river", [&goal = goal](auto& made) { made.complete(goal); });
        Singleton::eventRewardManager().showReward(event);
        game.wait(3);
        std::vector<std::string> amounts = game.texts();
        std::erase_if(amounts, [](const std::string& text) { return !text.starts_with("x"); });
        EXPECT_THAT(amounts, testing::ElementsAreArray(shown));
        game.wait(6);
    }
}

TEST_F(ShownPrizes, a_loader_gives_back_only_what_it_has_fetched_itself) {
    OnDemandRewardsLoader first(Singleton::onDemandLoaderController()),
        second(Singleton::onDemandLoaderController());
    const Rewards holo{{"collection_sticker", "", "subscriptions-H"}, coins(1)};
    const auto isThere = [] { return Singleton::assetManager().hasTexture("heart_vip"); };
    first.loadRewardAssets(holo, [this] { ++closed; });
    ASSERT_TRUE(game.waitUntil([&] { return closed == 1; }));
    second.loadRewardAssets(holo, [this] { ++closed; });
    EXPECT_EQ(closed, 2);
    second.unloadAllLoaded();
    EXPECT_TRUE(isThere());
    first.unloadAllLoaded();
    EXPECT_FALSE(isThere());
}

TEST_F(ShownPrizes, brackets_are_labelled_by_their_ranks) {
    struct Brackets : CheckRewardsPopup {
        Brackets() : CheckRewardsPopup(EventDef(), "brackets") {}
        std::vector<int> getRanks() const override { return {0, 2, 9}; }
    };
    const rt::Value texts =
        parseJson(R"([{"style": "label", "name": "text0"}, {"style": "label", "name": "text1"}])");
    rt::Value parts = rt::Value::array();
    for (const char* name : {"roundTextContainer0", "roundTextContainer1"})
        parts.add(rt::Value::object({{"name", name}, {"children", texts}}));
    Singleton::bootstrapConfig().storeLayout("brackets", rt::Value().set({"layout", "children"}, parts));
    game.open<Brackets>();
    EXPECT_THAT(game.texts(), testing::IsSupersetOf({"2nd", "3rd", "4th", "10th"}));
}
