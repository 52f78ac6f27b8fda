#include "data/formats/Json.h"
#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "features/events/RaceEventSetup.h"
#include "features/heist/HeistManager.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/promotions/ConfigPopupManager.h"
#include "features/promotions/DeepLink.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/DailyBonusManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rating/RatingManager.h"
#include "features/social/Friends.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Game.h"
#include "support/Services.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/PopupClasses.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using rt::parseJson, test::bus;
using testing::ElementsAre, testing::IsEmpty, testing::UnorderedElementsAre;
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

    // The popups that something opens, which are then closed; also those whose feature has not brought them.
    Names openedBy(const std::function<void()>& cause) {
        Names opened;
        const rt::LogListener missing([&](rt::LogLevel, std::string_view logger, std::string_view line) {
            const std::size_t quote = line.find('"');
            if (logger == "Popups") opened.emplace_back(line.substr(quote + 1, line.size() - quote - 2));
        });
        cause();
        for (wait(1); BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp(); wait(1)) {
            opened.emplace_back(popup->getPopupName().text());
            popup->onExit();
        }
        return opened;
    }
    Names walk() {
        return openedBy([] { flow().afterMapReady(); });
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
    Singleton::dailyBonusManager().due = true;
    Singleton::service<PassedFriendManager>().friendWasPassed = true;
    Singleton::lifeManager().setNumLife(0);
    EXPECT_THAT(home.walk(), UnorderedElementsAre("new_rating_popup_two_button_popup", "DailyWheelPopup",
                                                  "OutOfLivesPopUp"));
    EXPECT_TRUE(mapJustShown);

    Singleton::heistManager().active = true;  // it shows nothing, and takes a place all the same
    EXPECT_THAT(home.walk(), UnorderedElementsAre("new_rating_popup_two_button_popup", "DailyWheelPopup"));
}

TEST(ArrivalWalk, does_nothing_in_a_tutorial_on_an_events_map_or_in_a_level) {
    Home home;
    makeRatingDue();
    Singleton::tutorialManager().running = true;
    EXPECT_THAT(home.walk(), IsEmpty());
    Singleton::tutorialManager().running = false;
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
    EXPECT_THAT(home.walk(), ElementsAre("InfiniteLivesPopup"));
    Singleton::setNetworkAvailable(true);
    EXPECT_THAT(home.walk(), ElementsAre("ConnectToFacebookPopup"));
    Singleton::gs().setIdentifier("socialId", "otter");
    Singleton::service<GameSocialHelper>().friendsWithoutAHeart = 1;
    EXPECT_THAT(home.walk(), ElementsAre("FacebookLivesPopup"));
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_TRUE(flow().crmGameLaunchShowed());
}

TEST(ArrivalWalk, marks_every_new_avatar_as_seen_and_shows_one) {
    Home home;
    User& user = Singleton::user();
    Singleton::service<AvatarsManager>().avatars = {"fern", "reed", "locked"};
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
    Singleton::tutorialManager().tutorials.set("FTUE_COLLECTIONS", true);
    Singleton::collectibleManager().collectibles = {
        {"off", {.enabled = false, .featured = true}}, {"plain", {}}, {"teapot", {.featured = true}}};
    EXPECT_THAT(home.walk(), ElementsAre("NewCollectionPopup"));
    EXPECT_EQ(Singleton::user().newCollectionId(), "teapot");
    EXPECT_THAT(home.walk(), IsEmpty());
    Singleton::user().setNewCollectionPopupCooldown(Singleton::user().newCollectionPopupCooldown() -
                                                    7'200'000);
    EXPECT_THAT(home.walk(), ElementsAre("NewCollectionPopup"));
}

TEST(ArrivalWalk, lets_a_finished_quest_take_a_place_until_the_quests_expire) {
    Home home("FeaturesConfig", R"({"popupLimiterMaxAmount": 1})");
    GenericQuestManager& quests = Singleton::questManager();
    Singleton::user().setUnlockedLevelId(18);
    Singleton::lifeManager().setNumLife(0);
    quests.questsExpirationTime = rt::runtime().time().now() + 500;
    quests.completeAndUnclaimed = true;
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_THAT(home.walk(), ElementsAre("OutOfLivesPopUp"));
}

TEST(ArrivalWalk, the_older_rating_prompt_thanks_once_and_then_waits_a_day_for_two_wins) {
    Home home("GameConfig", R"({"maxEmbeddedEpisode": 2, "maxOTAEpisodes": 2})");
    User& user = Singleton::user();
    const int hammers = user.getBooster(User::BOOSTER, "single_block_breaker");
    setRatingConditions(R"({"enabled": false})");
    user.setUnlockedLevelId(22);
    EXPECT_THAT(home.walk(), IsEmpty());
    user.setUnlockedLevelId(23);
    EXPECT_THAT(home.walk(), testing::Contains("RateOurAppPopup"));
    EXPECT_EQ(user.getBooster(User::BOOSTER, "single_block_breaker"), hammers + 1);

    user.recordPopupShownTime("rate_app", user.getPopupShownTime("rate_app") - 86400);
    for (int win = 0; win < 2; ++win) user.setWonLastLevel(true);
    EXPECT_THAT(home.walk(), IsEmpty());
    EXPECT_EQ(user.ratingsShownAmount(), 1);
}

TEST(ArrivalWalk, does_not_tell_of_the_last_level_while_a_party_follows_it) {
    Home home;
    Singleton::user().unlockAllLevels();
    Singleton::user().setLevelScore(Singleton::user().maxLevel(), 1000);
    Singleton::eventManager().activate(EventDef{.id = "party", .type = "EOC"});
    EXPECT_THAT(home.walk(), IsEmpty());
}

TEST(PopupFlow, opens_one_store_and_one_loading_popup_at_a_time) {
    Home home;
    for (int round = 0; round < 2; ++round) {
        EXPECT_THAT(home.openedBy([] { bus().send(STORE_POPUP_OPEN), bus().send(STORE_POPUP_OPEN); }),
                    ElementsAre("StorePopup"));
        bus().send(SHOW_LOADING_POPUP);
        bus().send(SHOW_LOADING_POPUP);
        EXPECT_EQ(FLPopUpManager::getAllPopUps().size(), 1u);
        bus().send(HIDE_LOADING_POPUP);
        home.wait(1);
    }
}

TEST(PopupFlow, clears_the_stage_when_a_level_starts) {
    Home home;
    const auto popup = home.open<GenericPopup>("", "");
    home.toLevel(5);
    EXPECT_NE(popup->state(), BaseUIBuilderPopup::State::Open);
}

struct LevelCase {
    const char* event;  // its entry, or none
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
            Singleton::eventManager().activate(EventDef::from(parseJson(with.event).set("id", "it")));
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
    game.press("okButton");
    game.wait(1);
    EXPECT_EQ(game.screen(), ScreenID::TAB_SCREEN);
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
    for (const char* event : {"RE", "SN", "WL", "TVT", "StorePopup", ""}) EXPECT_THAT(open(event), IsEmpty());

    Singleton::service<RaceEventSetup>().running.emplace();
    Singleton::seasonalNarrativeManager().endTime = 9e15;
    Singleton::eventManager().activate(EventDef::from(parseJson(
        R"({"id": "league", "type": "PVP", "subtype": "WL", "popups": {"leaderboard": {"class": "Table"}}})")));
    EXPECT_THAT(open("RE"), ElementsAre("RaceEventStartRacePopup"));
    EXPECT_THAT(open("SN"), ElementsAre("NarrativeSeasonalStartPopup"));
    EXPECT_THAT(open("WL"), ElementsAre("Table"));
    Singleton::service<RaceEventPersistence>().roundActive = Singleton::seasonalNarrativeManager().ftueShown =
        true;
    EXPECT_THAT(open("RE"), ElementsAre("RaceEventMainPopup"));
    EXPECT_THAT(open("SN"), ElementsAre("NarrativeQuestMainPopup"));
}

}  // namespace
