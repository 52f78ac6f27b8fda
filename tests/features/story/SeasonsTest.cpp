// Covers SeasonShelf.
#include "Theatre.h"
#include "board/definitions/LevelDef.h"
#include "data/StringUtil.h"
#include "features/story/player/NarrativeVignettes.h"
#include "services/texts/TextManager.h"
#include "support/Services.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using namespace test;
using rt::parseJson, rt::Value;
using testing::ElementsAre;

constexpr int END = 99;

NarrativeManager& story() {
    return Singleton::narrativeManager();
}

struct Seasons : testing::Test {
    Services services;
};

TEST_F(Seasons, tell_how_far_they_are_and_what_is_on_stage) {
    auto tale = rt::readRecord<NarrativeSeason>(parseJson(R"({"id": 7, "episodes": [
        {"id": 1, "scenes": [{"parts": [{"background": "A", "leftCharacterHead": "h"}, {"is_cta": true, "ctaCost": 2}]}]},
        {"id": 2, "scenes": [{"parts": [{}, {"background": ""}, {"is_cta": true, "ctaCost": 3}, {"background": "B"}]},
                             {"parts": [{"rightCharacterBody": "h"}]}]}]})"));
    const struct {
        StoryPosition at;
        double percent;
        const char* background;
        bool started, complete;
    } cases[] = {{{0, 0, 0}, 25, "A", false, false},      {{0, 0, 1}, 50, "A", true, false},
                 {{1, 0, 0}, 56.25, "A", true, false},    {{1, 0, 2}, 68.75, "", true, false},
                 {{END, END, END}, 100, "B", true, true}, {{-3, -3, -3}, 25, "A", false, false}};
    for (const auto& [at, percent, background, started, complete] : cases) {
        tale.moveTo(at);
        EXPECT_EQ(tale.completePercent(), percent);
        EXPECT_EQ(tale.searchAndReturnFirstMatchByProperty(NarrativeScene::BACKGROUND), background)
            << percent;
        EXPECT_EQ(std::pair(tale.isStarted(), tale.isComplete()), std::pair(started, complete)) << percent;
    }
    EXPECT_EQ(tale.searchAndReturnFirstMatchByProperty(NarrativeScene::RIGHT_CHARACTER_BODY), std::nullopt);
    EXPECT_EQ(tale.getCtaTotalCost(), 5);
    EXPECT_THAT(tale.getAssetsToLoad(), ElementsAre("A", "h", "B", "narrativeCTA_s7"));
    EXPECT_FALSE(
        rt::readRecord<NarrativeSeason>(parseJson(R"({"episodes": [{"scenes": [{}]}]})")).isPlayable());
}

TEST_F(Seasons, all_that_ship_are_on_and_every_line_has_its_words) {
    NarrativeManager::Seasons all = story().getActiveSeasons();
    all.push_back(openSeasonalStory().currentSeason());
    ASSERT_EQ(all.size(), 3u);
    TextManager& texts = Singleton::textManager();
    for (const SeasonRef& tale : all) {
        ASSERT_TRUE(tale && tale->enabled() && tale->isPlayable());
        EXPECT_TRUE(texts.hasKey(tale->titleKey()) && texts.hasKey(tale->descriptionKey()));
        const auto viewing = rt::make<NarrativeVignettes>(tale, nullptr);
        EXPECT_FALSE(viewing->isPartCTA());
        for (bool more = true; more; more = viewing->nextPart()) {
            const NarrativePart& part = viewing->narrativePart();
            const std::string key =
                part.leftCharacterDialogue.value_or(part.rightCharacterDialogue.value_or(""));
            EXPECT_TRUE(texts.hasKey(key) && texts.hasKey(viewing->narrativeEpisode().titleKey())) << key;
        }
        EXPECT_TRUE(tale->isComplete());
    }
}

TEST_F(Seasons, one_that_lacks_a_picture_stays_off_and_keeps_its_record) {
    season(2).moveTo({1, 0, 4});
    story().save();
    Value document = BootstrapConfig::getConfig("NarrativeConfig");
    const Value whole = document["seasons"];
    for (const char* field : {"background", "leftCharacterHead"}) {
        Value seasons = whole;
        seasons.setElement(
            1,
            parseJson(rt::StringUtil::replace(
                R"({"id": 2, "enabled": true, "episodes": [{"scenes": [{"parts": [{"%v0": "x_head"}]}]}]})",
                field)));
        Singleton::bootstrapConfig().store("NarrativeConfig", document.set("seasons", seasons));
        story().setCurrentSeasonId(2);
        EXPECT_EQ(story().currentSeasonId(), 1) << field;
        story().save();
    }
    services.wait(1);
    services.restart();
    EXPECT_EQ(season(2).position(), (StoryPosition{1, 0, 4}));
}

TEST_F(Seasons, loading_takes_the_later_whole_position) {
    const std::tuple<StoryPosition, const char*, StoryPosition> cases[] = {
        {{0, 0, 0}, "ep_1_sc_1_pa_2", {1, 1, 2}},
        {{2, 0, 1}, "ep_1_sc_1_pa_8", {2, 0, 1}},
        {{0, 1, 5}, "ep_1_sc_0_pa_2", {1, 0, 2}},
        {{0, 0, 3}, "nonsense", {0, 0, 3}},
        {{0, 0, 0}, "ep_50_sc_0_pa_1", {4, 0, 1}}};
    for (const auto& [reader, saved, expected] : cases) {
        season(1).moveTo(reader);
        Singleton::user().setFeatureData("Narrative", "seasons", Value().set({"1", "progress"}, saved));
        story().load();
        EXPECT_EQ(season(1).position(), expected) << saved;
    }
}

TEST_F(Seasons, a_recovered_game_brings_its_place_and_leaves_no_season_unfinishable) {
    season(1).moveTo({END, END, END});
    story().awardEpisodeRewards(season(1));
    Singleton::user().onStateRecovered(parseJson(R"({"maxLevel": 90, "features": {"Narrative": {"seasons": {
        "1": {"progress": "ep_1_sc_0_pa_2", "lastEpisodeClaimed": 2}, "2": {"progress": "ep_2_sc_1_pa_3"}}}}})"));
    EXPECT_EQ(season(2).position(), (StoryPosition{2, 1, 3}));
    story().awardEpisodeRewards(season(1));
    EXPECT_EQ(story().getNarrativeSeasonState(season(2), &season(1)), "inProgress");
}

TEST_F(Seasons, the_backend_can_ask_who_sends_a_reader_back_to_the_beginning) {
    season(1).reset();
    EXPECT_FALSE(services.complainedOf("currentEpisodeId"));
    setStorySettings(R"({"kibanaResetLog": true})");
    season(1).setCurrentEpisodeId(-3);
    story().setCurrentSeasonId(2);
    EXPECT_TRUE(services.complainedOf("currentEpisodeId = -3 || ") &&
                !services.complainedOf("currentSeasonId"));
    story().setCurrentSeasonId(1);
    EXPECT_TRUE(services.complainedOf("currentSeasonId = 1 || "));
}

TEST_F(Seasons, a_paid_part_stops_the_reader_also_at_the_head_of_a_scene_or_an_episode) {
    const auto tale =
        std::make_shared<NarrativeSeason>(rt::readRecord<NarrativeSeason>(parseJson(R"({"episodes": [
        {"scenes": [{"parts": [{}, {}]}, {"parts": [{"is_cta": true}, {}]}]},
        {"enabled": true, "scenes": [{"parts": [{"is_cta": true}, {"is_cta": true}]}]}]})")));
    const auto viewing = rt::make<NarrativeVignettes>(tale, nullptr);
    std::vector<bool> stops;
    for (bool more = true; more; more = viewing->nextPart()) stops.push_back(viewing->isNextPartCTA());
    EXPECT_THAT(stops, ElementsAre(false, true, false, true, true, false));
}

TEST_F(Seasons, a_new_configuration_leaves_the_reader_in_place) {
    const SeasonRef watched = story().currentSeason();
    watched->moveTo({1, 1, 3});
    Singleton::bootstrapConfig().store("NarrativeConfig", BootstrapConfig::getConfig("NarrativeConfig"));
    EXPECT_EQ(story().currentSeason(), watched);
    EXPECT_EQ(watched->position(), (StoryPosition{1, 1, 3}));
}

TEST_F(Seasons, an_episode_pays_once_and_a_little_after_a_reset) {
    season(1).moveTo({0, END, END});
    season(2).moveTo({0, END, END});
    story().awardEpisodeRewards(season(1));
    EXPECT_EQ(balanceOf("coins"), 100);
    services.wait(1);
    services.restart();
    EXPECT_TRUE(story().awardEpisodeRewards(season(1)).empty());
    EXPECT_FALSE(story().awardEpisodeRewards(season(2)).empty());

    season(1).reset();
    season(1).moveTo({0, END, END});
    story().save();
    services.wait(1);
    services.restart();
    story().awardEpisodeRewards(season(1));
    EXPECT_EQ(balanceOf("coins"), 145);
}

TEST_F(Seasons, the_next_opens_when_the_last_prize_is_taken_and_not_before) {
    const auto states = [] {
        return std::pair(story().getNarrativeSeasonState(season(1)),
                         story().getNarrativeSeasonState(season(2), &season(1)));
    };
    season(1).moveTo({END, END, END});
    EXPECT_THAT(states(), testing::Pair("inProgress", "blocked"));
    story().awardEpisodeRewards(season(1));
    EXPECT_FALSE(rt::make<NarrativeVignettes>(story().getSeason(1), nullptr)->nextPart());
    story().awardEpisodeRewards(season(1));
    services.wait(1);
    services.restart();
    EXPECT_THAT(states(), testing::Pair("completed", "inProgress"));
    EXPECT_EQ(season(1).timesCompleted(), 1);
}

TEST_F(Seasons, only_a_first_win_pays_pearls_and_more_at_an_early_try) {
    const struct {
        const char* settings;
        int attempts, firstWin, pearls;
    } cases[] = {{R"({"minLevel": 99})", 1, 1, 0},
                 {R"({"giveRewardsFromFirstLevel": true})", 1, 1, 3},
                 {R"({"giveRewardsFromFirstLevel": false, "minLevel": 1})", 2, 0, 2},
                 {"{}", 4, 4, 1},
                 {"{}", 5, 2, 0},
                 {R"({"enabled": false})", 1, 1, 0}};
    User& user = Singleton::user();
    user.set("maxLevel", 10);
    for (int id = 2; const auto& [settings, attempts, firstWin, pearls] : cases) {
        setStorySettings(settings);
        LevelDef level;
        level.numericId = id++;
        // If an event's level is won again, it pays only players who have won the whole map.
        level.source = firstWin == 2 ? "river_levels" : "";
        user.setLevelValue("statsAttempts", level.numericId, attempts);
        user.setLevelValue("statsFirstWinAttempt", level.numericId, firstWin);
        const int before = balanceOf("pearls");
        story().shouldShowRewardPopup = false;
        story().onLevelWin(level);
        EXPECT_EQ(balanceOf("pearls") - before, pearls) << settings << attempts;
        EXPECT_EQ(story().shouldShowRewardPopup, pearls > 0);
    }
}

TEST_F(Seasons, the_tutorial_tops_the_pearls_up_and_never_takes_any) {
    story();
    bus().send(NARRATIVE_FTUE_CLOSE_POPUP);
    const std::tuple<const char*, int, int> cases[] = {
        {R"({"startWithPearlsAmount": 1})", 0, 3},
        {R"({"startWithPearlsAmount": 6})", 0, 6},
        {"{}", 6, 12},
        {R"({"startWithPearlsAmount": 20, "giveRewardsFromFirstLevel": true})", 0, 12}};
    for (const auto& [settings, earned, after] : cases) {
        setStorySettings(settings);
        give(earned, "pearls");
        bus().send(NARRATIVE_FTUE_SET_DOWN);
        EXPECT_EQ(balanceOf("pearls"), after) << settings;
    }
    EXPECT_TRUE(Singleton::user().narrativeFTUEShown());
}

}  // namespace
