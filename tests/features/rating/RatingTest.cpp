// Covers RatingConditionManager.
#include "data/formats/Json.h"
#include "features/rating/RateOurAppPopup.h"
#include "features/rating/RatingManager.h"
#include "features/rating/RatingPopup.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/Ratings.h"
#include "services/device/phone/Phone.h"
#include "services/player/User.h"
#include "support/Campaign.h"
#include "support/Player.h"
#include "support/Services.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson, rt::Value;
using testing::ElementsAre, testing::IsEmpty;

constexpr double A_DAY = 86'400;

RatingManager& manager() {
    return Singleton::ratingManager();
}

void configure(const std::string& conditions) {
    Singleton::bootstrapConfig().store("RatingConfig",
                                       Value().set("conditions", parseJson("{" + conditions + "}")));
}

TEST(RatingConditions, each_must_hold) {
    const std::pair<const char*, bool> cases[] = {
        {R"("enabled": true, "unknown": 1)", true},
        {R"("enabled": false)", false},
        {R"("levelRanges": ["1-99"])", false},
        {R"("enabled": true, "levelRanges": ["1-10", "16-30"])", false},
        {R"("enabled": true, "levelRanges": ["1-10", "15-30"])", true},
        {R"("enabled": true, "levelRanges": ["2-15"])", true},
        {R"("enabled": true, "levelRanges": ["15"])", true},
        {R"("enabled": true, "levelRanges": ["14"])", false},
        {R"("enabled": true, "levelRanges": "1-99")", false},
        {R"("enabled": true, "trigger": "post_lunch")", false},
        {R"("enabled": true, "session": {})", true},
        {R"("enabled": true, "session": 3)", false},
        {R"("enabled": true, "showWithCRMSale": false)", false},
        {R"("enabled": true, "showWithCRMSale": true)", true},
    };
    for (const auto& [conditions, due] : cases) {
        test::Services game;
        Singleton::user().setUnlockedLevelId(15);
        test::showCampaign("more_sales");
        configure(conditions);
        EXPECT_EQ(manager().canShowPopup(), due) << conditions;
    }
}

TEST(RatingConditions, the_prompt_waits_for_days_and_runs_and_a_rating_lasts_for_its_version) {
    test::Services game;
    const auto dueAfter = [&](double days) {
        game.wait(3);
        game.restart(days * A_DAY);
        configure(R"("enabled": true, "session": {"minDays": 2, "minSessions": 3})");
        manager().canShowPopup();
        return manager().canShowPopup();
    };
    EXPECT_THAT((std::array{dueAfter(0), dueAfter(5), dueAfter(0)}), ElementsAre(false, false, true));
    manager().resetSessionData();
    EXPECT_THAT((std::array{dueAfter(0), dueAfter(0), dueAfter(1.9), dueAfter(0.2)}),
                ElementsAre(false, false, false, true));
    manager().goToStore();
    EXPECT_FALSE(dueAfter(9));
    Singleton::gameConfig().VERSION = "99";
    EXPECT_TRUE(manager().canShowPopup());
}

// Records the analytics reports about ratings.
struct Rater : test::Player {
    explicit Rater(const char* changes = "{}")
        : Player({.documents = {{"RatingConfig", parseJson(changes)}}}) {
        toHub(3);
        wait(4);
        probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [this](const Value& event) {
            if (event.has("stars") && event.has("click_cd"))
                reports.push_back(event["click_cd"].toString() + " " + event["stars"].toString());
            if (event["event_id"] == "rating")
                reports.push_back("task " + event["sub_event_id"].toString("start") + " " +
                                  event["task_id"].toString("-"));
        });
    }
    bool popupsAreGone() {
        wait(2);
        return !FLPopUpManager::getCurrentPopUp();
    }
    static bool hasRated() { return RatingRecord::get(RatingRecord::RATED_VERSION).isText(); }

    rt::Ref<test::Probe> probe = rt::make<test::Probe>();
    std::vector<std::string> reports;
};

TEST(Rating, comes_on_the_way_home_from_a_win_and_five_stars_lead_to_the_store) {
    Rater game(R"({"conditions": {"enabled": true, "trigger": "post_game"}})");
    EXPECT_FALSE(game.shows("submitBtn"));
    game.enterFromTheHub();
    game.winAndSee();
    EXPECT_THAT(game.reports, IsEmpty());
    game.press("buttonMap");
    game.press("submitBtn");
    game.press("PhoneSheet/rate");
    EXPECT_TRUE(game.popupsAreGone());
    EXPECT_THAT(game.reports, ElementsAre("task start -", "submitButton 5", "task 5 -"));
    EXPECT_EQ(RatingRecord::get(RatingRecord::SESSION_COUNT), 0);
    EXPECT_FALSE(manager().canShowPopup());
}

TEST(Rating, a_trigger_at_home_opens_the_prompt_once_a_run) {
    Rater game(R"({"conditions": {"enabled": true, "trigger": "post_quest_reward"}})");
    test::bus().send(NotificationType::QUEST_CLAIMED_TRIGGER);
    game.press("cancelBtn");
    game.wait(2);
    test::bus().send(NotificationType::QUEST_CLAIMED_TRIGGER);
    EXPECT_TRUE(game.popupsAreGone());
    EXPECT_THAT(game.reports, ElementsAre("task start -", "closeButton 5"));
}

TEST(Rating, fewer_stars_lead_to_the_checklist_which_closes_both) {
    struct Case {
        const char* config;
        std::vector<std::string> presses, reports;
        bool rated;
    };
    const Case cases[] = {
        {"{}",
         {"starsButtons/1", "submitBtn", "toggleButtons/0", "toggleButtons/1", "toggleButtons/0",
          "submitBtn"},
         {"submitButton 2", "task 2 -", "task 2 0_1_0_0"},
         true},
        {"{}", {"starsButtons/3", "submitBtn", "closeBtn"}, {"submitButton 4", "task 4 -"}, false},
        {R"({"starsPopup": false})",
         {"goSurveyBtn", "submitBtn"},
         {"oneToFourStarsButton 5", "task oneToFourStarsButton -", "task _two_button_popup 0_0_0_0"},
         true},
        {R"({"starsPopup": false})",
         {"goRankBtn", "PhoneSheet/close", "closeBtn"},
         {"goRankFiveStarButton 5", "task goRankFiveStarButton -", "closeButton 5"},
         true},
    };
    for (const Case& c : cases) {
        Rater game(c.config);
        game.open<RatingPopup>();
        for (const std::string& button : c.presses) game.press(button);
        EXPECT_TRUE(game.popupsAreGone());
        EXPECT_EQ(game.reports, c.reports);
        EXPECT_EQ(game.hasRated(), c.rated);
    }
}

TEST(Rating, the_older_prompt_rates_only_at_its_second_yes) {
    Rater game;
    for (const auto& [first, second] :
         {std::pair{"noButton", "noButton"}, {"yesButton", "noButton"}, {"noButton", "yesButton"}}) {
        EXPECT_FALSE(Singleton::user().ratedApp());
        game.open<RateOurAppPopup>();
        game.press(first);
        EXPECT_EQ(game.shows("badOrlo"), first == std::string_view("noButton"));
        game.press(second);
        EXPECT_TRUE(game.popupsAreGone());
    }
    EXPECT_TRUE(Singleton::user().ratedApp());
    EXPECT_EQ(game.phone().calls("rateApp").size(), 1u);
}

TEST(Rating, the_older_prompt_comes_at_home_only_and_its_gift_once) {
    test::Player game({.documents = {{"RatingConfig", parseJson(R"({"conditions": {"enabled": false}})")}}});
    game.toHub(30);
    ASSERT_TRUE(game.waitToSee("AwardBoosterFanfare", 5));
    game.enterFromTheHub();
    game.wait(5);
    EXPECT_FALSE(game.shows("RateOurAppPopup"));

    game.restart();
    game.pressPlay();
    game.press("GenericPopup/okButton");
    EXPECT_TRUE(game.waitToSee("RateOurAppPopup", 5)) << game.tree();
    EXPECT_EQ(Singleton::user().getBooster(User::BOOSTER, "single_block_breaker"), 1);
}

TEST(Rating, the_stores_own_prompt_comes_after_enough_use_and_reports_its_answer) {
    Rater game;
    std::string heard;
    for (const auto& event :
         {RateStatusEvent::CLICK_RATE, RateStatusEvent::CLICK_DECLINE, RateStatusEvent::CLICK_LATER})
        game.probe->on(Ratings::instance(), event, [&heard, event] { heard += event.name.text(); });
    Ratings::setAppiraterEnabled(true);
    Ratings::setUsesUntilPrompt(2);
    game.phone().willAnswer("rating", "notNow");
    game.phone().alwaysAnswer("rating", "never");
    for (int use = 0; use < 4; ++use) {
        game.runtime().enterBackground();
        game.runtime().step(A_DAY);
        game.runtime().enterForeground();
        game.wait(0.2);
        heard += ",";
    }
    EXPECT_EQ(heard, ",CLICK_LATER,CLICK_DECLINE,,");
}

}  // namespace
