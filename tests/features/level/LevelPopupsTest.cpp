// Covers LevelPopup, StarsElement, PregameBoosterRevampElement and BonusVideo.
#include "data/formats/Json.h"

#include "features/events/EventManager.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/level/popups/after/PostGameRevampPopup.h"
#include "features/level/popups/after/RetryRevampPopup.h"
#include "features/level/popups/before/PregameRevampPopup.h"
#include "features/level/popups/shared/RewardsRevampElement.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/promotions/CriteriaManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/RewardElement.h"
#include "features/store/PiggyBankManager.h"
#include "features/store/StoreManager.h"
#include "runtime/controls/Group.h"
#include "services/ServicesManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/RewardNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Adverts.h"
#include "support/Game.h"
#include "support/Story.h"
#include "support/Tutorials.h"
#include "ui/popups/FLPopUpManager.h"

namespace {

using namespace game;
using rt::make;
using rt::parseJson;
using test::bus;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int LEVEL = 4;

class LevelPopups : public testing::Test {
protected:
    explicit LevelPopups(test::GameOptions options = {}) : game(std::move(options)) {
        game.toHub(LEVEL);
        game.wait(1);
        level = *BootstrapConfig::getLevelDictionary().find(LEVEL);
        level.pregame_boosters = {"magnet", "rainbow", "plus_extra_moves"};
    }

    static const std::vector<std::string>& chosen() { return Singleton::service<ChosenBoosters>().types(); }
    void tap(std::string_view name) {
        game.tap(name);
        game.wait(0.6);
    }
    void closeAll() {
        FLPopUpManager::closeAllPopUps();
        game.wait(2);
    }
    void recordWin(int attempt) {
        Singleton::user().setLevelValue("statsAttempts", LEVEL, attempt);
        Singleton::user().setLevelValue("firstWinAttempt", LEVEL, attempt);
        RoundRecord::begin(level);
    }

    static void activate(std::string id, std::string type, std::string_view modules) {
        rt::Value entry = parseJson(modules);
        if (entry.has("quest")) entry.set("collection", rt::Value::object({{"questObject", entry["quest"]}}));
        entry.set("levelsValidation", rt::Value::array({"mainMap"}));
        Singleton::user().setEventProgress(rt::Value(entry["progress"]).set("id", id));
        Singleton::eventManager().activate(EventDef::from(entry.set("id", id).set("type", type)));
    }
    static void offerBonusVideo() {
        Singleton::bootstrapConfig().store(
            ConfigsNames::FEATURES_CONFIG,
            rt::Value(BootstrapConfig::getConfig(ConfigsNames::FEATURES_CONFIG))
                .set("post_game_video_ad_reward", true));
        test::offerVideos("PostGameBonus");
    }

    test::Game game;
    test::Recorder ear;
    LevelDef level;
};

// ---- before a level ----

TEST_F(LevelPopups, the_coming_attempt_decides_stars_badge_and_multiplier) {
    const std::tuple<int, const char*, const char*, const char*> CASES[] = {
        {0, "stars3", "badge1stTry", "x3"}, {1, "stars2", "badge2ndTry", "x2"}, {4, "stars1", "", "x1"}};
    for (const auto& [attemptsMade, stars, badge, multiplier] : CASES) {
        Singleton::user().setLevelValue("statsAttempts", LEVEL, attemptsMade);
        game.open<PregameRevampPopup>(level);
        EXPECT_EQ(game.textOf("levelText"), "Level 4");
        EXPECT_TRUE(game.shows(stars));
        EXPECT_TRUE(*badge ? game.shows(badge) : !game.shows("FTWRevampBadgeElement"));
        EXPECT_EQ(game.textOf("bonus"), multiplier);
        closeAll();
    }
}

TEST_F(LevelPopups, a_hard_level_that_is_replayed_has_its_tag_and_no_rewards) {
    Singleton::bootstrapConfig().store("HardLevelConfig",
                                       parseJson(R"({"definitions": {"4": {"treatment": "Super Hard"}}})"));
    recordWin(2);
    Singleton::user().setUnlockedLevelId(LEVEL + 1);
    Singleton::user().setCurrentLevelId(LEVEL);
    game.open<PregameRevampPopup>(level);
    EXPECT_EQ(game.textOf("hardText"), "Super Hard");
    EXPECT_TRUE(game.shows("stars2/starContainerRed"));
    EXPECT_TRUE(game.shows("lineRed"));
    EXPECT_TRUE(game.showsText("You have had this level's prizes"));
    EXPECT_FALSE(game.shows("RewardElement"));
}

TEST_F(LevelPopups, a_booster_is_chosen_put_back_and_forgotten_when_the_popup_is_closed) {
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "rainbow", 2);
    ear.record(NotificationType::CANCEL_PREGAME, NotificationType::MAP_ACTIVATED);
    game.open<PregameRevampPopup>(
        level, RequestStartGameDef{.cancelCallback = [this] { ear.heard.push_back("callback"); }});
    EXPECT_FALSE(game.shows("magnet"));
    EXPECT_TRUE(game.shows("thirdPGB/lockIcon"));
    EXPECT_EQ(game.textOf("rainbow/amountText"), "x2");

    tap("rainbow");
    EXPECT_THAT(chosen(), ElementsAre("rainbow"));
    EXPECT_TRUE(game.shows("rainbow/checkImage"));
    tap("rainbow");
    EXPECT_THAT(chosen(), IsEmpty());

    tap("rainbow");
    game.press(rt::Key::Back);
    EXPECT_THAT(chosen(), IsEmpty());
    EXPECT_THAT(ear.heard, ElementsAre("cancelPreGame", "mapActivated", "callback"));
}

TEST_F(LevelPopups, a_missing_booster_is_bought_and_chosen_once_but_never_without_the_coins) {
    const User& user = Singleton::user();
    game.open<PregameRevampPopup>(level);
    tap("plus_extra_moves");
    tap("PurchaseItemPopUp/button_close");
    tap("plus_extra_moves");
    game.press("Buy_button");
    game.wait(0.8);
    tap("button_next");
    EXPECT_TRUE(game.shows("PregameRevampPopup")) << "a second tap on \"Buy\" uses up nothing";
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "plus_extra_moves", 1);
    EXPECT_EQ(user.getCurrencyBalance("coins"), 0);
    EXPECT_EQ(user.getBooster(User::PREGAME_BOOSTER, "plus_extra_moves"), 4);

    tap("rainbow");
    game.press("Buy_button");
    game.wait(0.5);
    EXPECT_TRUE(game.shows("RevampStorePopup"));
    EXPECT_EQ(user.getCurrencyBalance("coins"), 0);
    EXPECT_THAT(chosen(), ElementsAre("plus_extra_moves"));
}

TEST_F(LevelPopups, an_unlimited_booster_cannot_be_put_back) {
    Singleton::unlimitedBoosterManager().grant("rainbow", 600'000);
    game.open<PregameRevampPopup>(level);
    game.wait(1);
    tap("rainbow");
    EXPECT_THAT(chosen(), ElementsAre("rainbow"));
    EXPECT_THAT(game.textOf("rainbow/unlimitedText"), testing::StartsWith("9m"));
}

TEST_F(LevelPopups, a_video_earns_a_booster_and_starts_the_level) {
    test::offerVideos("PregameBooster",
                      R"({"boosterTypes": {"rainbow": 1}, "screensIds": ["mainMapScreen"]})");
    ear.record(NotificationType::START_GAME);
    game.open<PregameRevampPopup>(level);
    tap("icon_adsense_small");
    EXPECT_THAT(chosen(), ElementsAre("rainbow"));
    EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, "rainbow"), 1);
    tap("RewardPopup/playButton");
    EXPECT_THAT(ear.heard, ElementsAre("startGame"));
}

TEST_F(LevelPopups, play_starts_the_level_once_also_after_an_advert_that_failed) {
    Singleton::bootstrapConfig().store("InterstitialAdsConfig", rt::Value::object());
    ear.record(NotificationType::PREGAME_PLAY_BUTTON, NotificationType::START_GAME,
               NotificationType::CANCEL_PREGAME);
    game.open<PregameRevampPopup>(level);
    const rt::Point play = game.find("button_next")->globalBounds().center();
    game.tap(play);
    game.tap(play);
    game.wait(5);
    EXPECT_THAT(ear.heard, IsEmpty());
    EXPECT_TRUE(game.shows("AdvertPoster"));

    bus().send(IronSourceManager::INTERSTITIAL_SHOW_FAILED);
    bus().send(IronSourceManager::INTERSTITIAL_CLOSED);
    game.wait(0.5);
    EXPECT_THAT(ear.heard, ElementsAre("startGame"));
}

TEST_F(LevelPopups, one_that_cannot_be_closed_offers_only_play) {
    game.open<PregameRevampPopup>(level, RequestStartGameDef{.canBeClosed = false});
    EXPECT_FALSE(game.shows("exitButton"));
    EXPECT_FALSE(game.shows("connectButton"));
    EXPECT_FALSE(FLPopUpManager::pressBackKey());
}

TEST_F(LevelPopups, signing_in_takes_the_connect_button_away) {
    game.open<PregameRevampPopup>(level);
    tap("connectButton");
    game.press("PhoneSheet/login");
    game.wait(1);
    EXPECT_FALSE(game.shows("connectButton"));
    EXPECT_TRUE(game.shows("button_next"));
}

TEST_F(LevelPopups, an_offer_comes_before_the_events_and_either_makes_the_connect_button_small) {
    activate("harvest", "COE", "{}");
    const auto popup = game.open<PregameRevampPopup>(level);
    EXPECT_TRUE(game.shows("FTWBottomEventsElement"));
    Singleton::criteriaManager().read({true, parseJson(R"({"offers": {"pregameOffer": {"active": true,
        "criteria": [{"id": "a", "defaultCriteria": true}], "extraData": {"a": {}}}}})")});
    popup->initUI();
    EXPECT_TRUE(game.shows("FTWBottomOfferElement"));
    EXPECT_FALSE(game.shows("FTWBottomEventsElement"));
    EXPECT_LT(game.find("connectButton")->bounds().right(), game.find("button_next")->bounds().x);
}

TEST_F(LevelPopups, the_top_bar_stands_over_a_popup_from_its_arrival_until_it_begins_to_close) {
    struct WithTopBar : RevampBasePopup {
        WithTopBar() : RevampBasePopup("WithTopBar", "empty_strip", {}, TopBar::Shown) {}
    };
    const auto popup = game.open<WithTopBar>();
    const rt::Container& layer = *popup->parent();
    EXPECT_EQ(layer.indexOf(*popup), layer.numChildren() - 2);
    popup->closePopUp();
    EXPECT_EQ(layer.indexOf(*popup), layer.numChildren() - 1);
}

// ---- after a win ----

TEST_F(LevelPopups, the_show_runs_from_the_stars_to_the_buttons) {
    struct Case {
        int attempt;
        double badgeAt, countAt, buttonsAt;
        const char* coins;
    };
    const Case CASES[] = {{1, 1.3, 1.9, 2.5, "12"}, {2, 1.1, 1.7, 2.0, "8"}, {4, 0.9, 0, 0, "4"}};
    std::map<std::string, double> times;
    double now = 0;
    ear.probe->everyFrame([&](double seconds) { now += seconds; });
    ear.probe->on(bus(), NotificationType::START_BADGE_ANIMATION, [&] { times["badge"] = now; });
    ear.probe->on(bus(), NotificationType::START_BOUNCE_REWARDS, [&] { times["count"] = now; });
    ear.probe->on(bus(), NotificationType::REWARDS_BOUNCE_FINISH, [&] { times["buttons"] = now; });
    for (const Case& expected : CASES) {
        recordWin(expected.attempt);
        now = 0;
        const auto popup = game.open<PostGameRevampPopup>(LevelResult{level});
        EXPECT_EQ(popup->find("_buttonMap")->scale() > 0, expected.buttonsAt == 0);
        game.wait(2.8);
        EXPECT_NEAR(times["badge"], expected.badgeAt, 0.06);
        EXPECT_NEAR(times["count"], expected.countAt, 0.06);
        EXPECT_NEAR(times["buttons"], expected.buttonsAt, 0.06);
        EXPECT_EQ(game.textOf("RewardElement/amount"), expected.coins);
        EXPECT_EQ(popup->find("_buttonMap")->scale(), 1);
        closeAll();
    }
}

TEST_F(LevelPopups, every_way_out_of_a_win_leads_on_once) {
    recordWin(1);
    ear.record(NotificationType::BACK_TO_MAP, NotificationType::NEXT_LEVEL);
    for (const char* button : {"buttonMap", "buttonClose"}) {
        game.open<PostGameRevampPopup>(LevelResult{level});
        game.wait(3);
        game.tap(button);
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
        game.wait(5);
        EXPECT_THAT(std::exchange(ear.heard, {}), ElementsAre("backToMap", "nextLevel"));
    }
    game.open<PostGameRevampPopup>(LevelResult{level});
    game.press(rt::Key::Back);
    game.wait(5);
    EXPECT_THAT(std::exchange(ear.heard, {}), ElementsAre("nextLevel"));

    activate("trail", "LTM", R"({"minimap": {"dispLayout": "trail_map_river", "goals": [{}, {}]}})");
    Singleton::sessionFlags().minimapCurrentFlow = "trail";
    game.open<PostGameRevampPopup>(LevelResult{level})->closePopUp();
    EXPECT_THAT(ear.heard, IsEmpty());
}

TEST_F(LevelPopups, a_win_leads_on_even_without_the_layout_of_its_stars) {
    Singleton::bootstrapConfig().storeLayout("stars_element_improvement", {});
    ear.record(NotificationType::NEXT_LEVEL);
    game.open<PostGameRevampPopup>(LevelResult{level});
    EXPECT_THAT(ear.heard, ElementsAre("nextLevel"));
    EXPECT_EQ(FLPopUpManager::queueLength(), 0);
}

TEST_F(LevelPopups, an_event_with_a_bar_makes_room_for_itself_in_the_won_popup_once_it_was_explained) {
    Singleton::bootstrapConfig().store("HardLevelConfig", parseJson(R"({"definitions": {"4": {}}})"));
    activate("harvest", "COE", R"({"fakePvp": {"scoreGoals": [{"amount": 500}]}})");
    const auto early = game.open<PostGameRevampPopup>(LevelResult{level});
    EXPECT_TRUE(game.shows("popupBackgroundHardSmall"));
    early->closePopUp();
    game.wait(2);
    UserEventProgressVO::markAsShown("harvest", UserEventProgressVO::EXPLAINED);
    game.open<PostGameRevampPopup>(LevelResult{level});
    game.wait(3);
    EXPECT_TRUE(game.shows("popupBackgroundHard"));
    EXPECT_FALSE(game.shows("popupBackgroundHardSmall") || game.shows("popupBackground"));
    EXPECT_GT(game.find("ciclingEvents")->y(), game.find("popup/rewardsContainer")->bounds().bottom());
    EXPECT_LT(game.find("ciclingEvents")->y(), game.find("buttonMapContainer")->bounds().y);
}

TEST_F(LevelPopups, versus_milestones_are_shown_one_by_one_after_the_rivals_reward) {
    const auto contest = [](const char* id, std::initializer_list<int> prizes) {
        rt::Value milestones = rt::Value::array(), entry = parseJson(R"({"pvp": {"user": {"score": 5}}})");
        for (const int coins : prizes)
            milestones.add(rt::Value::object({{"score", 5},
                                              {"rewards", rt::Value::array({rt::Value::object(
                                                              {{"name", "coins"}, {"amount", coins}})})}}));
        return std::pair(id, rt::toJson(entry.set({"pvp", "_event", "intermediateRewards"}, milestones)));
    };
    for (const auto& [id, entry] :
         {contest("nothing due", {}), contest("two due", {71, 72}), contest("one due", {73})})
        activate(id, "PVP", entry.c_str());
    activate("rival", "LTM", R"({"fakePvp": {}, "progress": {"completedGoals": ["first"]}})");

    ear.record(NotificationType::ALL_EVENT_REWARDS_CLAIMED_IN_POST_GAME);
    make<PostGameRevampPopup>(LevelResult{level})->displayPopUp();
    game.wait(1);
    EXPECT_FALSE(game.showsText("71"));

    bus().send(NotificationType::REWARD_ANIMATION_FINISHED);
    constexpr std::array AMOUNTS{"71", "72", "73"};
    const auto isShown = [this](const char* amount) { return game.showsText(amount); };
    for (const char* amount : AMOUNTS) {
        EXPECT_TRUE(game.waitUntil([&] { return isShown(amount); }, 15)) << amount;
        game.wait(1);
        EXPECT_EQ(std::ranges::count_if(AMOUNTS, isShown), 1) << amount;
    }
    game.wait(15);
    EXPECT_EQ(ear.heard.size(), 2u);
}

TEST_F(LevelPopups, the_seasons_tokens_are_multiplied_and_banked_even_if_the_player_leaves_at_once) {
    recordWin(2);
    const SeasonalNarrativeManager& season = test::openSeasonalStory();
    test::bus().send(NotificationType::MATCH_TOKEN, 7);
    Singleton::seasonalNarrativeManager().payForTheWin(2);
    make<PostGameRevampPopup>(LevelResult{level})->displayPopUp();
    game.press(rt::Key::Back);
    game.wait(2);
    EXPECT_EQ(season.getSeasonalTokensAmount(), 14);
}

TEST_F(LevelPopups, the_bonus_video_pays_once_and_can_be_tried_again_after_a_failure) {
    const auto coins = [] { return Singleton::user().getCurrencyBalance("coins"); };
    const int before = coins();
    Singleton::bootstrapConfig().store(
        "PostGameVideoAdConfig", parseJson(R"({"common": [{"type": "coins", "weight": 1, "amount": 12}]})"));
    offerBonusVideo();
    recordWin(1);
    make<PostGameRevampPopup>(LevelResult{level})->displayPopUp();
    game.wait(3);

    test::videos(test::Videos::Fail);
    tap("ads");
    test::videos(test::Videos::AreWatched);
    Singleton::setNetworkAvailable(false);
    game.wait(1);
    while (game.shows("NetworkUnavailablePopup")) tap("okButton");
    tap("ads");
    tap("NetworkUnavailablePopup/okButton");
    EXPECT_EQ(coins(), before);

    Singleton::setNetworkAvailable(true);
    tap("ads");
    EXPECT_EQ(coins(), before + 12);
    EXPECT_TRUE(game.shows("RewardPopup"));
    EXPECT_FALSE(game.shows("ads"));
}

// ---- the strip of rewards ----

TEST_F(LevelPopups, the_strip_lists_what_every_feature_pays_before_the_multiplier) {
    recordWin(2);
    Singleton::bootstrapConfig().store("PiggyBankConfig",
                                       parseJson(R"({"currencyType": "vessa_coins", "maxAmount": 30,
                                                     "scorePerStar": [20]})"));
    Singleton::criteriaManager().read({true, parseJson(R"({"features": {"vessasSavings":
        {"active": true, "criteria": [{"id": "jar", "minLevel": 1}], "extraData": {"jar": {}}}}})")});
    test::setStorySettings(R"({"minLevel": 1, "pearlByLevel": 5})");
    SeasonalNarrativeManager& season = test::openSeasonalStory();
    test::bus().send(NotificationType::MATCH_TOKEN, 7);
    season.claimTemporalTokens(2);
    test::loadTutorials(R"({"FTUE_LEVEL_4": {"numericId": 4, "useFTWStarsAsAmountForRewards": true,
        "rewards": [{"name": "lives", "asset": "heart", "amount": 9}]}})");
    for (int made = 0; made < 30; ++made)
        test::bus().send(NotificationType::CREATE_MATCH_BONUS_FROM_MOVE,
                         parseJson(R"({"gameObjectData": {"type": "red"}})"));
    activate("reds", "COE", R"({"fakePvp": {"questObject": {"quest_type": "Create", "target": "red"}},
        "progress": {"pvpScore": 50, "previousPvpScore": 20}})");
    activate("blues", "DRO", R"({"quest": {"target": "blue"},
        "progress": {"collectionScore": 19, "previousCollectionScore": 10}})");
    activate("greens", "PVP", R"({"quest": {"target": "green"}})");

    const auto listed = [&](LevelRewards wishes) {
        std::string all;
        for (const RewardDef& reward : wishes.list(level))
            all += reward.asset + " " + rt::numberToText(reward.amount) + ", ";
        return all;
    };
    Singleton::piggyBankManager().onLevelWin(level);  // puts coins into Vessa's savings jar
    EXPECT_EQ(
        listed({GamePopupType::POSTGAME, 2, true, false, true}),
        "vessaCoins 15, coin 4, pearl 5, token_lanterns 7, heart 2, qst_icon_red 15, qst_icon_blue 4.5, ");
    EXPECT_EQ(listed({GamePopupType::PREGAME, 3, true}),
              "coin 4, pearl 5, token_lanterns 0, qst_icon_red 0, qst_icon_blue 0, qst_icon_green 0, ");

    game.open<PostGameRevampPopup>(LevelResult{level});
    game.wait(3);
    EXPECT_THAT(game.texts(), testing::IsSupersetOf({"30", "8", "10", "14", "4", "30", "9"}));
}

TEST_F(LevelPopups, a_contest_for_strawberries_is_promised_them_only_where_there_are_some) {
    activate("reds", "COE",
             R"({"fakePvp": {"questObject": {"quest_type": "Drink Collection", "target": "red"}}})");
    const std::tuple<int, const char*, const char*, int> cases[] = {// red's weight, another piece, its colour
                                                                    {1, "crate", "any", 1},
                                                                    {0, "crate", "any", 0},
                                                                    {0, "color_changer", "blue", 0},
                                                                    {0, "color_changer", "red", 1}};
    for (const auto& [weight, piece, color, promises] : cases) {
        level.colors["red"] = weight;
        level.object_db = {rt::Value::object({{"type", piece}, {"color", color}})};
        EXPECT_EQ(std::ranges::count(LevelRewards{GamePopupType::PREGAME, 1}.list(level), "qst_icon_red",
                                     &RewardDef::name),
                  promises)
            << weight << " and a " << color << " " << piece;
    }
}

TEST_F(LevelPopups, a_lost_try_does_not_make_the_next_one_look_richer) {
    test::setStorySettings(R"({"minLevel": 1, "pearlByLevel": 5})");
    activate("stars", "COE", R"({"quest": {"quest_type": "Star Collection", "target": "stars"}})");
    RoundRecord::begin(level);
    for (int lost = 0; lost < 4; ++lost) {
        Singleton::user().setLevelValue("statsAttempts", LEVEL, lost);
        std::map<std::string, double> listed;
        for (const RewardDef& reward : LevelRewards{GamePopupType::PREGAME, lost + 1}.list(level))
            listed[reward.asset] = reward.amount;
        EXPECT_EQ(listed["pearl"], 5) << "after " << lost;
        EXPECT_EQ(listed["qst_icon_stars"], 1) << "after " << lost;
    }
}

TEST_F(LevelPopups, the_strip_lists_each_events_icon_once_and_breaks_six_into_four_and_two) {
    rt::Value config = BootstrapConfig::getConfig("FirstTryWinConfig");
    const rt::Value coins = config["extraRewards"][0];
    Singleton::bootstrapConfig().store(
        "FirstTryWinConfig", config.set("extraRewards", rt::Value::array({coins, coins, coins, coins})));
    for (const char* id : {"keys", "more keys"}) {
        activate(id, "LTM", R"({"minimap": {"currency": "key", "goals": [{}]}})");
    }
    activate("empty pot", "HRE", "{}");
    EXPECT_EQ((LevelRewards{GamePopupType::POSTGAME, 1}.list(level).size()), 5u);

    const auto& icons = game.open<PregameRevampPopup>(level)->find<rt::Group>("_rewardsLayout")->children();
    ASSERT_EQ(icons.size(), 6u);
    EXPECT_EQ(icons[3]->y(), icons[0]->y());
    EXPECT_GT(icons[4]->y(), icons[0]->y());
}

TEST_F(LevelPopups, the_strip_fades_between_the_rewards_and_the_offer_to_play_on) {
    Singleton::bootstrapConfig().store(ConfigsNames::FEATURES_CONFIG,
                                       rt::Value(BootstrapConfig::getConfig(ConfigsNames::FEATURES_CONFIG))
                                           .set("keepPlayingExtraMovesMode", "default"));
    Singleton::bootstrapConfig().store("StoreConfig", parseJson(R"({
        "video": {"type": "postgame_booster", "name": "keep_playing_ad_tier_1"},
        "third": {"type": "postgame_booster", "name": "keep_playing_tier_3", "rewards": {"boosters": ["rainbow"]}}})"));
    Singleton::storeManager().init();
    const auto moves = [](std::string_view, bool) {
        return make<RewardElement>(rewardNamed("plus_extra_moves", 1));
    };
    auto& strip = game.stage().add<RewardsRevampElement>(
        level, RewardsRevampElement::Options{
                   .rewards = {GamePopupType::RUS, 1}, .pulse = true, .keepPlaying = {{3, true, moves}}});
    const auto& offer = *strip.find<rt::Group>("_keepPlayingLayout");
    EXPECT_EQ(offer.numChildren(), 1);
    strip.resetKeepPlayingLayout();
    EXPECT_EQ(offer.numChildren(), 2);
    for (const float alpha : {1.f, 0.f, 1.f}) {
        game.wait(2.5);
        EXPECT_EQ(offer.alpha(), alpha);
        EXPECT_EQ(strip.find("_rewardsLayout")->alpha(), 1 - alpha);
    }
    strip.dispose();
}

// ---- after a loss ----

TEST_F(LevelPopups, the_retry_popup_follows_the_hearts) {
    LifeManager& lives = Singleton::lifeManager();
    lives.setNumLife(3);
    game.open<RetryRevampPopup>(level);
    EXPECT_EQ(game.textOf("livesLeftText"), "3");
    EXPECT_TRUE(game.showsText("You still have hearts."));
    EXPECT_EQ(Singleton::user().losePopupSeenInSession, 1);

    lives.setNumLife(1);
    game.wait(1);
    EXPECT_TRUE(game.showsText("You still have a heart."));

    lives.setNumLife(0);
    game.wait(1);
    EXPECT_TRUE(game.shows("heartBrokenContainer"));
    EXPECT_FALSE(game.shows("heartContainer"));

    lives.addInfiniteTime(5000);
    game.wait(1);
    EXPECT_TRUE(game.shows("unlimitedContainer"));
    game.wait(6);
    EXPECT_EQ(game.textOf("livesLeftText"), "5");
}

TEST_F(LevelPopups, the_retry_popup_goes_home_or_asks_for_a_replay) {
    ear.record(NotificationType::EXIT_GAME, NotificationType::BACK_TO_MAP);
    ear.probe->on(bus(), NotificationType::REQUEST_START_GAME, [this](const RequestStartGameDef& request) {
        ear.heard.push_back(request.replay ? "replay" : "play");
    });
    Singleton::eventManager().activate(EventDef{.id = "duel", .type = "TVT"});
    Singleton::sessionFlags().minimapCurrentFlow = "duel";
    game.open<RetryRevampPopup>(level);
    game.press(rt::Key::Back);
    game.wait(5);
    EXPECT_THAT(std::exchange(ear.heard, {}), ElementsAre("exitGame", "backToMap"));

    Singleton::sessionFlags().minimapCurrentFlow = "";
    game.open<RetryRevampPopup>(level);
    tap("replayButton");
    EXPECT_THAT(ear.heard, ElementsAre("replay"));
}

// ---- in every language ----

class LevelPopupTexts : public LevelPopups, public testing::WithParamInterface<const char*> {
protected:
    LevelPopupTexts() : LevelPopups({.launch = {.language = GetParam()}}) {}

    void expectReadable(const rt::Container& parent) {
        for (const auto& child : parent.children()) {
            if (const auto container = child.as<rt::Container>()) expectReadable(*container);
            const auto field = child.as<rt::TextField>();
            if (!field || field->text().empty()) continue;
            EXPECT_FALSE(field->overflows()) << field->text();
            EXPECT_GE(field->shownSize(), field->format().size * 0.6f) << field->text();
        }
    }
};

TEST_P(LevelPopupTexts, fit_their_boxes) {
    recordWin(1);
    expectReadable(*game.open<PregameRevampPopup>(level));
    closeAll();
    expectReadable(*game.open<RetryRevampPopup>(level));
    closeAll();
    expectReadable(*game.open<PostGameRevampPopup>(LevelResult{level}));
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST_P(LevelPopupTexts, tell_every_result_in_five_ways_at_full_size) {
    const auto slider = game.open<LevelEndSlider>(LevelEndSlider::WIN, LEVEL, 1);
    auto& body = game.the<rt::TextField>("contemp_grey");
    TextManager& texts = Singleton::textManager();
    for (const char* mode : {"order_fulfillment", "clear_tiles", "collect_target", "dig", "path",
                             "kitchen_fire", "krzd", "boss_battle"})
        for (const char* end : {"_win_", "_lose_"})
            for (const char* variant : {"0", "1", "2", "3", "4"}) {
                const std::string key = std::string("levelendbody_") + mode + end + variant;
                EXPECT_TRUE(texts.hasKey(key)) << key;
                body.setText(texts.getText(key));
                EXPECT_FALSE(body.overflows()) << body.text();
                EXPECT_EQ(body.shownSize(), body.format().size) << body.text();
            }
}

INSTANTIATE_TEST_SUITE_P(, LevelPopupTexts,
                         testing::Values("en-US", "de-DE", "fr-FR", "es-ES", "pt-BR", "ru-RU", "ja-JP",
                                         "ko-KR"));

}  // namespace
