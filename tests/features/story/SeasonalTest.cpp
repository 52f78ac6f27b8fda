// Covers NarrativeSeasonalTokenManager and NarrativeTrackingHandler.
#include "Theatre.h"
#include "features/quests/GenericQuestManager.h"
#include "features/story/player/NarrativeVignettes.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/StartGameDef.h"
#include "services/gs/GS.h"
#include "support/Services.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using namespace test;
using rt::parseJson, rt::Value;
using testing::ElementsAre;

constexpr double HOUR = 3600;

SeasonalNarrativeManager& specials() {
    return Singleton::seasonalNarrativeManager();
}

struct Seasonal : testing::Test {
    void comeBack(double secondsAway = 0) {
        services.wait(1);
        services.restart(secondsAway);
    }
    static void offerQuests(const char* json) {
        Singleton::bootstrapConfig().store("NarrativeQuestsConfig", parseJson(json));
    }
    static NarrativeQuestManager& quests() { return specials().questManager(); }
    static void finishAnEpisode() { Singleton::questManager().updateSpecialQuests("Narrative", "episode"); }

    Services services;
};

TEST_F(Seasonal, is_on_within_its_window_and_from_its_level) {
    EXPECT_FALSE(specials().currentSeasonalSeason());
    openSeasonalStory(20, 10);
    EXPECT_TRUE(specials().nextSeasonalSeason() && !specials().isCurrentSeasonalSeasonActive());
    services.wait(11);
    EXPECT_TRUE(!specials().nextSeasonalSeason() && specials().isCurrentSeasonalSeasonActive());
    setStorySettings(R"({"seasonalMinLevel": 2})");
    EXPECT_FALSE(specials().isCurrentSeasonalSeasonActive());
    setStorySettings(R"({"seasonalMinLevel": 1})");
    services.wait(10);
    EXPECT_FALSE(specials().hasAnySeasonalAvailable());
    EXPECT_EQ(specials().getSeasonalSkin(), "");
}

TEST_F(Seasonal, progress_outlasts_the_window_but_not_a_new_story_under_the_same_id) {
    const SeasonRef watched = openSeasonalStory(5).currentSeason();
    specials().claimTokens(12);
    services.wait(6);
    watched->moveTo({1, 0, 2});
    specials().save();
    comeBack();
    specials().save();
    comeBack();
    EXPECT_EQ(openSeasonalStory().currentSeason()->position(), (StoryPosition{1, 0, 2}));
    EXPECT_EQ(specials().getSeasonalTokensAmount(), 12);
    specials().awardSeasonFinalRewards(*specials().currentSeasonalSeason());

    Value other = BootstrapConfig::getConfig("SeasonalNarrativeConfig")["seasons"][0];
    Singleton::bootstrapConfig().store("SeasonalNarrativeConfig",
                                       Value().set("seasons", Value::array({other.set("prefix", "snow")})));
    EXPECT_TRUE(specials().isCurrentSeasonalSeasonActive());
    EXPECT_FALSE(specials().currentSeason()->isStarted());
    EXPECT_EQ(specials().getSeasonalTokensAmount(), 0);
    EXPECT_FALSE(specials().awardSeasonFinalRewards(*specials().currentSeasonalSeason()).empty());
}

TEST_F(Seasonal, the_last_prize_is_paid_once_whatever_is_saved_afterwards) {
    openSeasonalStory().awardSeasonFinalRewards(*specials().currentSeasonalSeason());
    const int coins = balanceOf("coins");
    EXPECT_GE(coins, 130);
    specials().save();
    comeBack();
    EXPECT_FALSE(openSeasonalStory().isCurrentSeasonalSeasonActive());
    EXPECT_TRUE(specials().awardSeasonFinalRewards(*specials().currentSeasonalSeason()).empty());
    EXPECT_EQ(balanceOf("coins"), coins);
}

TEST_F(Seasonal, a_recovered_game_brings_its_place_its_tokens_and_its_resting_quest) {
    openSeasonalStory();
    const Value fresh = Singleton::gs().state();
    specials().claimTokens(7);
    specials().currentSeason()->moveTo({1, 0, 2});
    specials().save();
    quests().finishQuest("Easy");
    const Value theirs = Singleton::gs().state();

    Singleton::gs().edit(Value::Path(), fresh);
    comeBack();
    ASSERT_FALSE(openSeasonalStory().currentSeason()->isStarted() || quests().isClaimed("Easy"));
    Singleton::user().onStateRecovered(theirs);
    EXPECT_EQ(specials().currentSeason()->position(), (StoryPosition{1, 0, 2}));
    EXPECT_EQ(specials().getSeasonalTokensAmount(), 7);
    EXPECT_TRUE(quests().isClaimed("Easy"));
    EXPECT_EQ(quests().getCurrentQuests().size(), 3u);
}

TEST_F(Seasonal, tokens_lie_on_some_fruit_until_enough_are_found_and_only_a_win_pays_them) {
    openSeasonalStory();
    EXPECT_TRUE(specials().validateIfCanSpawnToken("match_object", 0.09));
    EXPECT_FALSE(specials().validateIfCanSpawnToken("match_object", 0.1));
    EXPECT_FALSE(specials().validateIfCanSpawnToken("muffin", 0));
    bus().send(MATCH_TOKEN, 4);
    EXPECT_TRUE(specials().validateIfCanSpawnToken("match_object", 0));
    bus().send(MATCH_TOKEN, 1);
    EXPECT_FALSE(specials().validateIfCanSpawnToken("match_object", 0));

    bus().send(START_GAME);
    bus().send(MATCH_TOKEN, 4);
    for (const int later : {0, 0, 2}) {  // the bonus after the win may add tokens
        if (later > 0) bus().send(MATCH_TOKEN, later);
        specials().payForTheWin(3);
        EXPECT_EQ(specials().getSeasonalTokensAmount(), 3 * (4 + later));
        EXPECT_EQ(specials().getTokensToShow(), 4 + later);
    }
}

TEST_F(Seasonal, that_ends_during_a_celebration_still_pays_what_the_bonus_brings) {
    openSeasonalStory(5);
    const auto win = [&](int tokens, int secondsOfCelebration, int bonus) {
        bus().send(START_GAME);
        for (const int found : {tokens, bonus}) {
            bus().send(MATCH_TOKEN, found);
            specials().payForTheWin(1);
            services.wait(secondsOfCelebration);
        }
    };
    win(4, 6, 2);
    win(8, 0, 8);  // after the season's end
    EXPECT_EQ(openSeasonalStory().getSeasonalTokensAmount(), 6);
}

TEST_F(Seasonal, a_part_costs_tokens_and_is_reported_with_the_balances_before_it) {
    openSeasonalStory().currentSeason()->moveTo({0, 0, 1});
    const auto viewing = rt::make<NarrativeVignettes>(specials().currentSeason(), nullptr);
    give(100, "pearls");
    specials().claimTokens(39);
    Recorder ear(NOT_ENOUGH_SEASONAL_TOKENS);
    EXPECT_FALSE(specials().canContinueStory() || viewing->purchaseCTA(40));
    EXPECT_EQ(ear.heard.size(), 1u);

    std::vector<std::string> told;
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const Value& event) {
        if (event["item_id"] == "seasonal_token") told.push_back(event["item_bal"].toString());
        if (event["event_id"] == "special_narrative") told.push_back(event["sub_event_id"].toString());
    });
    bus().send(MATCH_TOKEN, 1);
    specials().payForTheWin(1);
    EXPECT_TRUE(specials().canContinueStory() && viewing->purchaseCTA(40));
    EXPECT_EQ(specials().getSeasonalTokensAmount(), 0);
    EXPECT_EQ(balanceOf("pearls"), 100);
    EXPECT_THAT(told, ElementsAre("40", "lanterns_0_0_1", "0"));
}

TEST_F(Seasonal, a_quest_pays_once_rests_and_comes_back_from_nothing) {
    const char* only = R"({"narrativeQuests": {
        "a": {"id": "a", "difficulty": "Easy", "quest_type": "Narrative", "target": "episode", "quantity": 2,
              "token_reward": 10, "time": 7200000},
        "b": {"id": "broken", "difficulty": "Hard", "quest_type": "Juggling", "quantity": 1}}})";
    const auto start = [&](double secondsAway) {
        comeBack(secondsAway);
        offerQuests(only);
        openSeasonalStory();
    };
    start(0);
    EXPECT_FALSE(quests().getQuest("Medium") || quests().getQuest("Hard"));
    EXPECT_TRUE(services.complainedOf("broken"));
    finishAnEpisode();
    EXPECT_FALSE(specials().claimQuest("Easy"));
    start(0);
    finishAnEpisode();
    EXPECT_TRUE(specials().hasUnclaimedQuest() && specials().claimQuest("Easy"));

    start(HOUR);
    EXPECT_FALSE(specials().claimQuest("Easy"));
    EXPECT_EQ(specials().getSeasonalTokensAmount(), 10);
    EXPECT_NEAR(double(quests().getTimeLeft("Easy")), HOUR * 1000, 2000);
    quests().refreshActualQuest("Easy");
    start(0);
    EXPECT_FALSE(quests().isClaimed("Easy"));
    EXPECT_EQ(quests().getQuest("Easy")->simpleProgressText(), "0/2");
}

TEST_F(Seasonal, quests_count_from_the_first_look_at_a_special_and_only_while_one_is_on) {
    offerQuests(R"({"narrativeQuests": {"a": {"id": "a", "difficulty": "Easy", "quest_type": "Narrative",
        "target": "episode", "quantity": 2}}})");
    openSeasonalStory();
    const auto progress = [] { return quests().getQuest("Easy")->simpleProgressText(); };
    finishAnEpisode();
    specials().introduceQuests();
    EXPECT_EQ(progress(), "0/2");
    finishAnEpisode();
    specials().setFTUEShown();
    comeBack();
    openSeasonalStory();
    specials().introduceQuests();
    EXPECT_EQ(progress(), "1/2");
    openSeasonalStory(1);
    services.wait(2);
    finishAnEpisode();
    EXPECT_EQ(progress(), "1/2");
}

TEST_F(Seasonal, every_quest_is_drawn_before_one_comes_again_and_a_newer_list_refills_the_pool) {
    std::set<std::string> drawn{quests().getQuestVO("Easy")->id};
    for (int draw = 1; draw < 5; ++draw) {
        quests().refreshActualQuest("Easy");
        comeBack();
        drawn.insert(quests().getQuestVO("Easy")->id);
    }
    EXPECT_EQ(drawn.size(), 5u);
    EXPECT_EQ(quests().getCurrentQuests().size(), 3u);
    for (int draw = 0; draw < 30; ++draw) {  // each is paid for, also the first of a new pool
        const std::string replaced = quests().getQuestVO("Hard")->id;
        services.wait(1);
        quests().refreshActualQuest("Hard");
        EXPECT_NE(quests().getQuestVO("Hard")->id, replaced);
    }

    const std::string running = quests().getQuestVO("Hard")->id;
    for (int starts = 0; starts < 2; ++starts) {
        comeBack();
        offerQuests(R"({"lastUpdate": 1, "narrativeQuests": {
            "n": {"id": "new", "difficulty": "Hard", "quest_type": "Narrative", "target": "cta", "quantity": 1}}})");
        EXPECT_EQ(quests().getQuestVO("Hard")->id, running);
    }
    quests().refreshActualQuest("Hard");
    EXPECT_EQ(quests().getQuestVO("Hard")->id, "new");
}

}  // namespace
