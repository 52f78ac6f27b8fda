#include "data/formats/Json.h"
#include "features/collections/CollectibleManager.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/loading/LoadingPopup.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/ConfigPopupManager.h"
#include "features/promotions/CriteriaManager.h"
#include "features/promotions/DeepLink.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rating/RatingManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/social/PassedFriendManager.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Avatars.h"
#include "support/Collections.h"
#include "support/Game.h"
#include "support/Heist.h"
#include "support/Quests.h"
#include "support/Race.h"
#include "support/Services.h"
#include "support/SignIn.h"
#include "support/Story.h"
#include "support/Tutorials.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/PopupClasses.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using rt::parseJson, test::bus;
using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::UnorderedElementsAre;
using Names = std::vector<std::string>;

PopupFlowManager& flow() {
    return Singleton::popupFlowManager();
}

void setRatingConditions(const char* conditions) {
    Singleton::bootstrapConfig().store("RatingConfig", rt::Value().set("conditions", parseJson(conditions)));
}

void makeRatingDue() {
    setRatingConditions(R"({"enabled": true, "levelRanges": ["1-9"], "session": {}})");
    Singleton::ratingManager().conditionManager().triggerCondition()->forceTrigger();
}

struct Home : test::Game {
    explicit Home(const char* document = "FeaturesConfig", const char* changes = "{}")
        : Game({.documents = {{document, parseJson(changes)}}}) {
        toHub(5);
        wait(6);
    }

    // Closes the popups that `cause` opens, and returns their names. Includes popups that could not open
    // because their feature has not registered them.
    Names openedBy(const std::function<void()>& cause) {
        Names opened;
        const rt::LogListener missing([&](rt::LogLevel, std::string_view logger, std::string_view line) {
            const std::size_t quote = line.find('"');
            if (logger == "Popups") opened.emplace_back(line.substr(quote + 1, line.size() - quote - 2));
        });
        const auto visitor = rt::make<test::Probe>();
        const rt::Handle stillness = visitor->lockInput();  // home does not load again while input is locked
        cause();
        for (wait(1); BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp(); wait(1)) {
            opened.emplace_back(popup->getPopupName().text());
            popup->onExit();
        }
        return opened;
    }
    Names walk(int roomForPopups = PopupFlowManager::UNLIMITED) {
        return openedBy([=] { flow().afterMapReady(roomForPopups); });
    }
};

TEST(ArrivalWalk, is_quiet_when_nothing_is_due_and_stops_at_its_limit) {
    Home home;
    bool& mapJustShown = Singleton::sessionFlags().minimapJustShown;
    mapJustShown = true;
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_FALSE(mapJustShown);

    mapJustShown = true;
    makeRatingDue();
    test::makeTheWheelDue();
    PassedFriendManager::instance().onUnlockLevelChangeCallback(Friend{.id = "reed", .name = "Reed"});
    Singleton::lifeManager().setNumLife(0);
    EXPECT_THAT(home.walk(), UnorderedElementsAre("new_rating_popup_two_button_popup", "DailyWheelPopup",
                                                  "OutOfLivesPopUp"));
    EXPECT_TRUE(mapJustShown);

    test::openTheCellar();  // the open cellar takes one of the three places for popups, but shows none
    Singleton::user().recordPopupShownTime("HeistFTUE");
    EXPECT_THAT(home.walk(), UnorderedElementsAre("new_rating_popup_two_button_popup", "DailyWheelPopup"));
}

TEST(ArrivalWalk, gives_its_only_place_to_what_comes_before_the_hearts) {
    Home home("FeaturesConfig",
              R"({"popupLimiterMaxAmount": 1, "narrative": {"enabled": true, "minLevel": 6}})");
    User& user = Singleton::user();
    const auto comeHomeAt = [&](int level, bool taught) {
        user.setUnlockedLevelId(level);
        user.setNarrativeTutorialShown(taught);
        return home.walk();
    };
    EXPECT_THAT(comeHomeAt(5, true), IsEmpty());
    EXPECT_THAT(comeHomeAt(6, false), IsEmpty());
    Singleton::lifeManager().setNumLife(0);
    EXPECT_THAT(comeHomeAt(6, true), ElementsAre("NarrativeNewContentPopup"));
    user.setFeatureData("Narrative", "newNarrativeContent", Singleton::gameConfig().VERSION);

    user.setNarrativeFTUEShown(true);
    EXPECT_TRUE(flow().isTimeForASale());
    test::openSeasonalStory();
    EXPECT_FALSE(flow().isTimeForASale());
    EXPECT_THAT(home.walk(), ElementsAre("NarrativeSeasonalStartPopup"));
    EXPECT_THAT(home.walk(), ElementsAre("OutOfLivesPopUp")) << "no level was won";
    EXPECT_THAT(comeHomeAt(7, true), ElementsAre("NarrativeSeasonalStartPopup"));
    test::openSeasonalStory(-1, -2);
    EXPECT_THAT(comeHomeAt(8, true), IsEmpty());

    const rt::Value always =
        parseJson(R"({"active": true, "criteria": [{"id": "a", "minLevel": 1}], "extraData": {"a": {}}})");
    test::Recorder ear(SHOW_DAILY_LOGIN_POPUP);
    for (const char* rule : {"dailyLogin", "mysteryBox"}) {
        Singleton::criteriaManager().read(
            {true, rt::Value().set("sessionFlow", rt::Value().set(rule, always))});
        EXPECT_THAT(home.walk(), IsEmpty()) << rule;
        EXPECT_EQ(ear.count("showDailyLoginPopup"), 1) << rule;
    }
}

TEST(ArrivalWalk, brings_one_piece_of_the_heists_news_at_a_time_and_each_once) {
    Home home;
    EXPECT_THAT(home.walk(), IsEmpty());
    HeistManager& heist = test::openTheCellar(R"({"specialMoments": [{"startTime": 1, "endTime": 9e15}]})");
    EXPECT_THAT(home.walk(1), IsEmpty()) << "its introduction is two popups";
    Singleton::lifeManager().setNumLife(0);
    EXPECT_THAT(home.walk(2), ElementsAre("HeistHelpPopup", "HeistIntroPopup")) << "the hearts can wait";
    Singleton::lifeManager().setNumLife(5);
    EXPECT_THAT(home.walk(), ElementsAre("HeistSpecialMomentsPopup"));
    EXPECT_THAT(home.walk(), IsEmpty());
    ASSERT_TRUE(heist.startHeist());
    EXPECT_THAT(home.walk(), ElementsAre("HeistPlayPopup"));
    // Even while the heist is off, the prize of the last run is shown.
    test::changeDocument("HeistConfig", R"({"active": false})");
    EXPECT_THAT(home.walk(), ElementsAre("HeistEndWinPopup"));
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(ArrivalWalk, keeps_what_had_to_load_until_the_player_is_home_again) {
    Home home;
    test::openTheCellar();
    flow().afterMapReady();
    bus().send(CHANGE_CURRENT_SCREEN, std::string("social"));
    home.wait(5);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
    EXPECT_THAT(home.walk(), IsEmpty());
    home.press("dioramaTab/button");
    home.wait(1);
    EXPECT_THAT(home.walk(), ElementsAre("HeistHelpPopup", "HeistIntroPopup"));
}

TEST(ArrivalWalk, explains_the_league_once_and_only_while_it_can_be_joined) {
    Home home;
    for (const auto& [id, registrationLeft] : {std::pair{"closed", -1}, {"open", 600}}) {
        Singleton::eventManager().deactivateEvents();
        rt::Value league = parseJson(R"({"type": "PVP", "subtype": "WL", "defaultConfigId": "streak",
            "minLevel": 1, "startTime": 1, "endTime": 4e12, "winstreak": null})");
        league.set({"preEvent", "endTime"}, EventClock::now() + 1000 * registrationLeft);
        Singleton::bootstrapConfig().store("EventsConfig", rt::Value().set({"events", id}, league));
        Singleton::eventManager().init();
        EXPECT_EQ(flow().isTimeForASale(), registrationLeft < 0);
        const std::size_t pages = registrationLeft > 0 ? 2 : 0;
        EXPECT_EQ(home.walk(), Names(pages, "EventWeekendLeagueHelpPopup"));
        EXPECT_THAT(home.walk(), IsEmpty());
    }
}

TEST(ArrivalWalk, shows_whoever_registered_once_that_the_league_has_begun) {
    Home home;
    Singleton::bootstrapConfig().store("EventsConfig", parseJson(R"({"events": {"it": {
        "defaultConfigId": "league", "minLevel": 1, "startTime": 1, "endTime": 4e12,
        "preEvent": {"endTime": 1}, "pvp": {"user": {}}}}})"));
    UserEventProgressVO::edit("it", [](auto& progress) { progress.registered = true; });
    UserEventProgressVO::markAsShown("it", "introit");
    Singleton::eventManager().init();
    EXPECT_THAT(home.walk(), ElementsAre("WeekendLeagueLeaderboardPopup"));
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(ArrivalWalk, asks_no_session_rule_while_those_are_switched_off) {
    Home home("FeaturesConfig", R"({"newSessionEnabled": false})");
    test::makeTheWheelDue();
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(ArrivalWalk, shows_the_pearls_of_a_win_once_and_does_not_pay_them_again) {
    Home home("FirstTryWinConfig", R"({"enabled": false})");
    test::setStorySettings(R"({"minLevel": 1})");
    Singleton::narrativeManager().shouldShowRewardPopup = true;
    RoundRecord{.level = 2, .place = 2}.save();
    EXPECT_THAT(home.walk(), testing::SizeIs(1));
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_EQ(Singleton::user().getCurrencyBalance("pearls"), 0);
}

TEST(ArrivalWalk, introduces_the_timed_diorama_from_its_level_until_that_was_seen) {
    Home home("FeaturesConfig", R"({"dioramaProgression": {"enabled": false}})");
    home.openedBy([] {});
    for (const auto& [level, seen] : {std::pair{1, false}, {2, true}, {2, false}}) {
        Singleton::user().devMenuSetUnlockLevelId(level);
        Singleton::user().setDioramaTutorialShown(seen);
        EXPECT_EQ(home.walk().size(), level == 2 && !seen) << level << ", " << seen;
    }
}

TEST(ArrivalWalk, does_nothing_in_a_tutorial_on_an_events_map_or_in_a_level) {
    Home home;
    makeRatingDue();
    test::beginTutorial();
    EXPECT_THAT(home.walk(), IsEmpty());
    test::endTutorial();
    Singleton::sessionFlags().minimapCurrentFlow = "river";
    EXPECT_THAT(home.walk(), IsEmpty());
    Singleton::sessionFlags().minimapCurrentFlow.clear();
    home.toLevel(5);
    home.wait(8);
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(ArrivalWalk, shows_some_popups_once_in_a_run_and_only_online) {
    Home home("GameConfig", R"({"fbConnectPopupLevel": 6})");
    Singleton::user().setUnlockedLevelId(6);
    Singleton::lifeManager().addInfiniteTime(600'000);
    Singleton::lifeManager().setNumLife(0);
    Singleton::setNetworkAvailable(false);
    home.openedBy([] {});
    EXPECT_THAT(home.walk(), ElementsAre("GenericPopup", "InfiniteLivesPopup"));  // "No connection"
    Singleton::setNetworkAvailable(true);
    Singleton::user().setUnlockedLevelId(8);
    // As if the player had missed the invitation.
    Singleton::user().recordPopupShownTime("ConnectToFacebook", 0);
    EXPECT_THAT(home.walk(), ElementsAre("ConnectToFacebookPopup"));
    EXPECT_THAT(home.openedBy([&] { test::signIn(home); }), Contains("FacebookLivesPopup"));
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_TRUE(flow().crmGameLaunchShowed());

    const Names onTheWayToALevel = home.openedBy([&home] {
        home.runtime().step(25 * 3600);
        flow().beginAnArrival();
        flow().afterMapReady(PopupFlowManager::UNLIMITED, true);
    });
    EXPECT_THAT(onTheWayToALevel, testing::Not(Contains("FacebookLivesPopup")));
    EXPECT_THAT(home.walk(), Contains("FacebookLivesPopup"));
}

TEST(ArrivalWalk, asks_nobody_for_a_rating_on_the_way_to_a_level) {
    Home home;
    makeRatingDue();
    EXPECT_THAT(home.openedBy([] { flow().afterMapReady(PopupFlowManager::UNLIMITED, true); }), IsEmpty());
    EXPECT_EQ(home.walk().size(), 1u);
}

TEST(ArrivalWalk, leaves_endless_hearts_to_the_prize_that_has_told_of_them) {
    Home home;
    Singleton::lifeManager().addInfiniteTime(600'000);
    for (const bool isFirst : {true, false}) {
        const auto prize = home.open<RewardPopup>(rewardNamed("unlimited_lives", 600'000));
        EXPECT_EQ(home.showsText("No level costs a heart"), isFirst) << home.tree();
        prize->onExit();
        home.wait(1);
    }
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(ArrivalWalk, brings_the_happy_hour_also_to_a_player_who_knows_endless_hearts) {
    Home home;
    home.open<RewardPopup>(rewardNamed("unlimited_lives", 600'000))->onExit();
    home.wait(1);
    Singleton::gs().setConfig(parseJson(
        R"({"FeaturesConfig": {"ul_happy_hour_start": 1, "ul_happy_hour_expiration": 4000000000000}})"));
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_TRUE(Singleton::lifeManager().infiniteActive());
}

TEST(ArrivalWalk, tells_again_what_a_level_has_swept_away_unseen) {
    const std::pair<const char*, void (*)()> cases[] = {
        {"NewAvatarPopup",
         [] {
             test::switchAvatarsOn({"fern"});
             Singleton::user().setFeatureData("Avatars", "avatarsList", parseJson(R"({"fern": {}})"));
         }},
        {"ConnectToFacebookPopup",
         [] {
             Singleton::user().setUnlockedLevelId(8);
             Singleton::user().recordPopupShownTime("ConnectToFacebook", 0);
         }},
        {"NarrativeSeasonalStartPopup",
         [] {
             test::openSeasonalStory();
             Singleton::user().setNarrativeFTUEShown(true);
         }},
        {"InfiniteLivesPopup", [] { Singleton::lifeManager().addInfiniteTime(600'000); }},
        {"EndOfContentPopup", [] {
             Singleton::user().unlockAllLevels();
             Singleton::user().setLevelScore(Singleton::user().maxLevel(), 1000);
         }}};
    for (const auto& [popup, makeDue] : cases) {
        Home home("GameConfig", R"({"fbConnectPopupLevel": 6})");
        Singleton::user().recordPopupShownTime("HeistFTUE");
        makeDue();
        const Names seen = home.openedBy([] {
            rt::make<GenericPopup>("", "")->pushToQueue();
            flow().afterMapReady();
            FLPopUpManager::clearQueue();
        });
        EXPECT_THAT(seen, ElementsAre("GenericPopup"));
        EXPECT_THAT(home.walk(), Contains(popup));
        EXPECT_THAT(home.walk(), testing::Not(Contains(popup)));
    }
}

TEST(ArrivalWalk, tells_what_waits_once_although_a_link_leads_to_an_event_that_is_over) {
    Home home;
    UnseenPrizes::add({"quest", "", "", {rewardNamed("coins", 5)}});
    const Names seen = home.openedBy([] {
        rt::make<GenericPopup>("", "")->pushToQueue();
        flow().afterMapReady();
        flow().eventPlayPopup({.id = "river", .expired = true});
    });
    EXPECT_THAT(seen, ElementsAre("GenericPopup", "FakeClaimPopup"));
}

TEST(ArrivalWalk, marks_every_new_avatar_as_seen_and_shows_one) {
    Home home;
    User& user = Singleton::user();
    test::switchAvatarsOn({"fern", "reed", "locked"});
    user.setFeatureData("Avatars", "avatarsList", parseJson(R"({"fern": {}, "reed": {}})"));
    EXPECT_THAT(home.walk(), ElementsAre("NewAvatarPopup"));
    EXPECT_EQ(user.getFeatureData("Avatars", "avatarsList"),
              parseJson(R"({"fern": {"avatarRewardSeen": true}, "reed": {"avatarRewardSeen": true}})"));
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(ArrivalWalk, features_a_collection_again_only_after_its_rest) {
    Home home("FeaturesConfig",
              R"({"new_collection_popup_enabled": true, "new_collection_popup_cooldown": 2})");
    Singleton::user().setUnlockedLevelId(17);
    test::loadTutorials(R"({"FTUE_COLLECTIONS": {}})");
    test::collectionOf({{"a", "Common", "off"}, {"b", "Common", "plain"}, {"c", "Common", "teapot"}},
                       R"({"off": {"enabled": false, "featured": true}, "teapot": {"featured": true}})");
    EXPECT_THAT(home.walk(), ElementsAre("NewCollectionPopup"));
    EXPECT_EQ(Singleton::user().newCollectionId(), "teapot");
    EXPECT_THAT(home.walk(), IsEmpty());
    Singleton::user().setNewCollectionPopupCooldown(Singleton::user().newCollectionPopupCooldown() -
                                                    7'200'000);
    EXPECT_THAT(home.walk(), ElementsAre("NewCollectionPopup"));
}

TEST(ArrivalWalk, lets_a_finished_quest_take_a_place_until_the_quests_expire) {
    Home home("FeaturesConfig", R"({"popupLimiterMaxAmount": 1})");
    Singleton::user().setUnlockedLevelId(18);
    Singleton::lifeManager().setNumLife(0);
    QuestLog& log = test::startTheFirstQuests();
    log.fromJSONObject(log.toJSONObject().set("quests_expiration", rt::now() + 500));
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_THAT(home.walk(), ElementsAre("PendingRewardPopup", "OutOfLivesPopUp"));
}

TEST(ArrivalWalk, the_older_rating_prompt_thanks_once_and_then_waits_a_day_for_two_wins) {
    Home home("GameConfig", R"({"maxEmbeddedEpisode": 2, "maxOTAEpisodes": 2})");
    User& user = Singleton::user();
    const int hammers = user.getBooster(User::BOOSTER, "single_block_breaker");
    setRatingConditions(R"({"enabled": false})");
    user.setUnlockedLevelId(22);
    EXPECT_THAT(home.walk(), IsEmpty());
    user.setUnlockedLevelId(23);
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_THAT(home.openedBy([&] { home.wait(5.5); }), ElementsAre("RateOurAppPopup"))
        << "after the gift's fanfare";
    EXPECT_EQ(user.getBooster(User::BOOSTER, "single_block_breaker"), hammers + 1);

    user.recordPopupShownTime("rate_app", user.getPopupShownTime("rate_app") - 86400);
    for (int win = 0; win < 2; ++win) user.setWonLastLevel(true);
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_EQ(user.ratingsShownAmount(), 1);

    home.wait(3);
    home.restart();
    home.toHub(5);
    home.wait(6);
    setRatingConditions(R"({"enabled": false})");
    User& again = Singleton::user();
    again.setUnlockedLevelId(23);
    for (const auto& [secondsAgo, wonBoth] : {std::pair{86000, true}, {86400, false}, {86400, true}}) {
        again.recordPopupShownTime("rate_app", rt::now() / 1000 - secondsAgo);
        for (const bool won : {wonBoth, true}) again.setWonLastLevel(won);
        EXPECT_EQ(home.walk().size(), secondsAgo == 86400 && wonBoth) << secondsAgo << ", " << wonBoth;
    }
    EXPECT_EQ(again.getBooster(User::BOOSTER, "single_block_breaker"), hammers + 1);
}

TEST(ArrivalWalk, tells_of_the_last_level_once_and_not_while_a_party_follows_it) {
    Home home;
    Singleton::user().unlockAllLevels();
    Singleton::user().setLevelScore(Singleton::user().maxLevel(), 1000);
    Singleton::user().recordPopupShownTime("HeistFTUE");
    Singleton::eventManager().activate(EventDef{.id = "party", .type = "EOC"});
    EXPECT_THAT(home.walk(), IsEmpty());
    UserEventProgressVO::edit("party", [](UserEventProgressVO& progress) { progress.completed = true; });
    EXPECT_THAT(home.walk(), ElementsAre("EndOfContentPopup"));
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(PopupFlow, opens_one_store_and_one_loading_popup_at_a_time) {
    Home home;
    for (int round = 0; round < 3; ++round) {
        EXPECT_THAT(home.openedBy([] { bus().send(STORE_POPUP_OPEN), bus().send(STORE_POPUP_OPEN); }),
                    ElementsAre("RevampStorePopup"));
        bus().send(SHOW_LOADING_POPUP);
        bus().send(SHOW_LOADING_POPUP);
        EXPECT_EQ(FLPopUpManager::getAllPopUps().size(), 1u);
        round == 0 ? FLPopUpManager::closeAllPopUps() : bus().send(HIDE_LOADING_POPUP);
        home.wait(1);
    }
}

TEST(PopupFlow, ends_a_wait_that_everybody_else_has_forgotten) {
    Home home;
    const std::function<void()> waits[] = {[] { rt::make<LoadingPopup>()->pushToQueue(); },
                                           [] { bus().send(SHOW_NARRATIVE_LOADING_POPUP); }};
    for (const auto& begin : waits) {
        begin();
        home.wait(25);
        EXPECT_TRUE(FLPopUpManager::getCurrentPopUp());
        home.wait(10);
        EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
        EXPECT_TRUE(home.complainedOf("Nobody ended"));
    }
}

TEST(PopupFlow, keeps_for_home_what_waits_as_the_player_turns_the_page) {
    Home home;
    for (const char* name : {"first", "second"}) {
        const auto popup = rt::make<GenericPopup>(name, "");
        popup->setName(name);
        popup->pushToQueue();
    }
    home.wait(1);
    bus().send(CHANGE_CURRENT_SCREEN, std::string("social"));
    FLPopUpManager::getCurrentPopUp()->onExit();
    home.wait(3);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
    home.press("dioramaTab/button");
    EXPECT_TRUE(home.waitToSee("second", 3));
}

TEST(PopupFlow, clears_the_stage_when_a_level_starts) {
    Home home;
    const auto popup = home.open<GenericPopup>("", "");
    rt::make<GenericPopup>("", "")->pushToQueue();
    rt::make<GenericPopup>("", "")->pushToQueue();
    home.toLevel(5);
    EXPECT_NE(popup->state(), BaseUIBuilderPopup::State::Open);
    home.wait(2);
    EXPECT_FALSE(home.shows("GenericPopup"));
}

struct LevelCase {
    const char* event;  // the event's document, or null
    bool inItsFlow, starsByAttempt;
    const char *won, *lost;
};

TEST(LevelPopupChoice, are_chosen_by_the_event_its_flow_and_the_stars_by_attempt) {
    constexpr LevelCase CASES[] = {
        {nullptr, false, true, "PostGameRevampPopup", "RetryRevampPopup"},
        {nullptr, false, false, "LevelCompletedBasicPopup", "GenericLevelFailedPopup"},
        {R"({"type": "WSE"})", false, true, "PostGameRevampPopup", "RetryRevampPopup"},
        {R"({"type": "WSE"})", false, false, "LevelCompletedBasicPopup", "LevelFailedBasePopup"},
        {R"({"type": "HRE"})", false, true, "LevelCompletedBasePopup", "RetryRevampPopup"},
        {R"({"type": "HRE", "popups": {"complete": {"class": "Won"}, "failed": {"class": "Lost"}}})", false,
         true, "Won", "Lost"},
        {R"({"type": "LTM", "minimap": {"currency": "key"}})", true, true, "LevelCompletedBasePopup",
         "RetryRevampPopup"},
        {R"({"type": "LTM", "minimap": {"currency": "key", "goals": [{"id": "a"}]}})", false, false,
         "CurrencyKeyEventCompletedPopup", "LevelFailedBasePopup"},
    };
    for (const LevelCase& with : CASES) {
        SCOPED_TRACE(with.event ? with.event : "no event");
        test::Services game;
        if (!with.starsByAttempt) game.backendSends(R"({"FirstTryWinConfig": {"enabled": false}})");
        Singleton::user().setUnlockedLevelId(6);
        if (with.event)
            Singleton::eventManager().activate(
                EventDef::from(parseJson(with.event)
                                   .set("id", "it")
                                   .set("levelsValidation", rt::Value::array({"mainMap"}))));
        Singleton::sessionFlags().minimapCurrentFlow = with.inItsFlow ? "it" : with.event ? "" : "expired";
        LevelDef level;
        level.numericId = 5;
        EXPECT_EQ(PopupFlowManager::chooseLevelCompletePopup(level).popupClass, with.won);
        EXPECT_EQ(Singleton::sessionFlags().minimapCurrentFlow, with.inItsFlow ? "it" : "");
        EXPECT_EQ(PopupFlowManager::chooseLevelFailPopup(level, Singleton::eventManager().getEvent("it"))
                      .popupClass,
                  with.lost);
    }
}

TEST(LevelPopupChoice, a_lost_test_run_tells_what_was_missing_and_leads_back_to_the_tools) {
    test::Game game;
    game.toLevel(3);
    game.wait(8);
    Singleton::sessionFlags().levelFastTest = true;
    flow().showEndGameSlider(LevelEndSlider::LOSE, 3);
    game.wait(1);
    EXPECT_TRUE(game.showsText("3 LOST") && game.showsText("Goals Remaining:\n")) << game.tree();
    game.press("doneBtn");
    game.wait(1);
    EXPECT_EQ(game.screen(), ScreenID::TAB_SCREEN);
}

TEST(LevelPopupChoice, a_quit_is_counted_and_fails_the_level_but_a_high_roller_is_asked_again) {
    for (const bool hasPot : {false, true}) {
        test::Game game;
        game.toLevel(3);
        game.wait(8);
        EventDef showboat{.id = "showboat", .type = "HRE", .levelsValidation = {"mainMap"}};
        if (hasPot) showboat.pointCollector.emplace();
        Singleton::eventManager().activate(showboat);
        test::Recorder ear(FAIL_GAME);
        flow().showConfirmQuitGamePopup(*BootstrapConfig::getLevelDictionary().find(3));
        game.press("Quit_button");
        game.wait(1);
        const bool askedAgain = game.shows("HighRollersQuitPopup");
        EXPECT_EQ(askedAgain, hasPot);
        EXPECT_EQ(ear.count("failGame"), askedAgain ? 0 : 1);
        EXPECT_EQ(Singleton::user().get("statsQuits").toInt(), askedAgain ? 0 : 1);
    }
}

TEST(LevelPopupChoice, a_last_offer_takes_the_place_of_the_lost_levels_popup) {
    struct LastOffer : UIBuilderPopup {
        LastOffer() : UIBuilderPopup("LastResortPopup", "loading_popup") {}
    };
    Home home;
    EXPECT_THAT(home.openedBy([] {
        rt::make<LastOffer>()->pushToQueue();
        flow().showLevelFailPopup(*BootstrapConfig::getLevelDictionary().find(5));
    }),
                ElementsAre("LastResortPopup"));
}

const PopupClasses::Entry NOTE{"NoteForATest",
                               [](const PopupContext&) { return rt::make<GenericPopup>("", ""); }};

TEST(ConfiguredPopups, open_the_first_candidate_that_holds_and_exists) {
    Home home("PopupsConfig", R"({
        "always": [{"class_name": "Early", "start_condition": {"type": "unlocked_level", "condition": "l", "value": 5}},
                   {"class_name": "Nobody", "start_condition": {"type": "unlocked_level", "condition": "e", "value": 5}},
                   {"class_name": "NoteForATest", "start_condition": {"type": "unlocked_level", "condition": "ge", "value": 5}}],
        "once": [{"class_name": "NoteForATest", "one_time_show": 1,
                  "start_condition": {"type": "unlocked_level", "condition": "g", "value": 1}}],
        "never": [{"class_name": "NoteForATest"}],
        "broken": 7})");
    ConfigPopupManager& popups = ConfigPopupManager::instance();
    for (const bool first : {true, false}) {
        EXPECT_THAT(home.openedBy([&] { EXPECT_TRUE(popups.showPopup("always")); }),
                    ElementsAre("Nobody", "GenericPopup"));
        EXPECT_EQ(popups.showPopup("once"), first);
        home.openedBy([] {});
    }
    for (const char* name : {"never", "broken", "unknown"}) EXPECT_FALSE(popups.showPopup(name)) << name;
}

TEST(DeepLinks, are_read_as_they_stand) {
    test::Services game;
    DeepLinkCommand& command = DeepLinkCommand::getInstance();
    const std::pair<const char*, const char*> cases[] = {
        {"hollowmere://Hollowmere?action=a&event=X&event=T%20V", R"({"action": "a", "event": "T%20V"})"},
        {"x?action=a=b&flag&event=?event=TVT", R"({"action": "a", "flag": null, "event": ""})"},
        {"no query", "{}"},
    };
    for (const auto& [link, state] : cases) {
        command.init(link);
        EXPECT_TRUE(command.shouldProcess());
        command.commandProcessed();
        EXPECT_EQ(command.getState(), parseJson(state)) << link;
    }
    EXPECT_EQ(command.getValue("event"), "");
    EXPECT_FALSE(command.shouldProcess() || DeepLinkActionProcessorFactory::getProcessor("openStore"));
}

TEST(DeepLinks, open_only_a_feature_that_is_on) {
    Home home;
    const auto open = [&](const char* event) {
        return home.openedBy([=] {
            DeepLinkActionProcessorFactory::getProcessor("openEvent")
                ->process(rt::Value::object({{"event", event}}));
        });
    };
    for (const char* event : {"RE", "SN", "WL", "TVT", "RevampStorePopup", ""})
        EXPECT_THAT(open(event), IsEmpty());

    test::openTheRegatta();
    test::loadTheRegatta();
    SeasonalNarrativeManager& story = test::openSeasonalStory();
    Singleton::eventManager().activate(EventDef::from(parseJson(
        R"({"id": "league", "type": "PVP", "subtype": "WL", "popups": {"leaderboard": {"class": "Table"}}})")));
    EXPECT_THAT(open("RE"), ElementsAre("RaceEventStartRacePopup"));
    EXPECT_THAT(open("SN"), ElementsAre("NarrativeSeasonalStartPopup"));
    EXPECT_THAT(open("WL"), ElementsAre("Table"));
    test::beginARound();
    story.setFTUEShown();
    EXPECT_THAT(open("RE"), ElementsAre("race_event_main_popoup"));
    EXPECT_THAT(open("SN"), ElementsAre("NarrativeQuestMainPopup"));
}

TEST(DeepLinks, lead_from_the_start_or_from_outside_to_one_popup_at_home) {
    const std::string league = "hollowmere://Hollowmere?action=openEvent&event=WL";
    test::Game game({.launch = {.language = "en-US", .url = league, .developer = true}});
    game.toTitle();
    Singleton::eventManager().activate(EventDef::from(parseJson(
        R"({"id": "it", "type": "PVP", "subtype": "WL", "popups": {"leaderboard": {"class": "NoteForATest"}}})")));
    const auto popupsThatCome = [&] {
        int count = 0;
        for (game.wait(3); BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
             game.wait(3), ++count)
            popup->onExit();
        return count;
    };
    game.toHub(5);
    EXPECT_EQ(popupsThatCome(), 1);
    Singleton::uiManager().resetMainScreen();
    EXPECT_EQ(popupsThatCome(), 0);

    for (const std::string& link : Names{"https://example.org/?action=openEvent&event=WL",
                                         "hollowmere://Hollowmere?action=openStore&event=WL", league}) {
        game.command("open -url " + link);
        EXPECT_EQ(popupsThatCome(), link == league) << link;
        EXPECT_FALSE(DeepLinkCommand::getInstance().shouldProcess());
        EXPECT_TRUE(game.waitFor("nextLevelButton", 5)) << link;
    }
}

}  // namespace
