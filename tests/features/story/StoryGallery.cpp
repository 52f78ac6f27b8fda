#include "Theatre.h"
#include "features/story/Vignettes.h"
#include "features/story/popups/NarrativeCompleteRewardsPopup.h"
#include "features/story/popups/NarrativeNotices.h"
#include "services/bus/BoardNotifications.h"
#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;
using namespace test;

auto named(std::string popup) {
    return [popup](Player& game) {
        game.toHub(14);
        openSeasonalStory();
        NamedPopups::queue(popup, {.amount = 3});
    };
}

auto onStage(StoryPosition position, int taps = 0) {
    return [=](Player& game) {
        goToTheStoryPage(game);
        watchFrom(game, position);
        for (int tap = 0; tap < taps; ++tap) turnPage(game);
    };
}

void openTheSpecials(Player& game) {
    goToTheStoryPage(game);
    game.press("exitButton");
    openSeasonalStory();
    bus().send(NotificationType::NARRATIVE_SEASON_SCREEN_CHANGE_TAB, "special");
}

void openTheHub(Player& game) {
    game.toHub(14);
    SeasonalNarrativeManager& story = openSeasonalStory();
    story.currentSeason()->moveTo({1, 0, 3});
    story.questManager().getQuest("Easy")->forceComplete();
    story.questManager().getQuest("Hard")->forceComplete();
    story.claimQuest("Hard");
    NamedPopups::queue("NarrativeQuestMainPopup");
}

const Exhibit EXHIBITS[] = {
    {"cover", [](Player& game) { goToTheStoryPage(game); }},
    {"seasons",
     [](Player& game) {
         goToTheStoryPage(game);
         game.press("exitButton");
     }},
    {"specials", openTheSpecials},
    {"theatre_intro",
     [](Player& game) {
         goToTheStoryPage(game);
         game.press("playButton");
     },
     {.settleSeconds = 4.4}},
    {"theatre_title_card", onStage({})},
    {"theatre_line", onStage({0, 0, 1}), {.settleSeconds = 3}},
    {"theatre_cliffhanger", onStage({0, 0, 6}, 1)},
    {"theatre_special_cliffhanger",
     [](Player& game) {
         openTheSpecials(game);
         game.press("season_lanterns/seasonButton");
         Singleton::seasonalNarrativeManager().currentSeason()->moveTo({0, 0, 4});
         watch(game);
         turnPage(game);
     }},
    {"episode_prize", onStage({2, 1, 99}, 1)},
    {"episode_prize_preview",
     [](Player& game) {
         game.toHub(14);
         game.open<NarrativeYouWillWinPopup>(season(1).episodes.front());
     }},
    {"episode_locked",
     [](Player& game) {
         game.toHub(14);
         game.open<NarrativeEpisodeLockedPopup>();
     }},
    {"help", named("NarrativeFTUEPopup")},
    {"loading",
     named("NarrativeLoadingPopup"),
     {.leave = [](Player&) { bus().send(NotificationType::HIDE_LOADING_POPUP); }}},
    {"new_content", named("NarrativeNewContentPopup")},
    {"pearls", named("NarrativeNotEnoughPearlsPopup")},
    {"pearls_not_for_sale",
     named("NarrativeNotEnoughPearlsPopup"),
     {.documents = {{"FeaturesConfig", R"({"narrative": {"notEnoughtPearlsWithoutBuyButton": true}})"}}}},
    {"special_start", named("NarrativeSeasonalStartPopup")},
    {"special_help", named("NarrativeSeasonalFTUEPopup")},
    {"special_tokens", named("NarrativeNotEnoughSeasonalTokensPopup")},
    {"special_hub", openTheHub, {.settleSeconds = 2.5}},
    {"special_finished",
     [](Player& game) {
         game.toHub(14);
         SeasonalNarrativeManager& story = openSeasonalStory();
         const SeasonalRef special = story.currentSeasonalSeason();
         special->moveTo({2, 0, 99});
         story.awardEpisodeRewards(*special);
         NamedPopups::queue("NarrativeQuestMainPopup");
     },
     {.settleSeconds = 2.5}},
    {"special_ceremony",
     [](Player& game) {
         openTheSpecials(game);
         game.press("season_lanterns/seasonButton");
         Singleton::seasonalNarrativeManager().currentSeason()->moveTo({2, 0, 99});
         watch(game);
         turnPage(game);
         for (int most = 5; most > 0 && !game.shows("NarrativeQuestMainPopup"); --most) {
             game.press(rt::Key::Back);
             game.wait(1);
         }
     },
     {.settleSeconds = 3}},
    {"special_new_quest",
     [](Player& game) {
         openTheHub(game);
         game.press("questMedium/refreshButton");
     }},
    {"special_level",
     [](Player& game) {
         game.toHub(14);
         openSeasonalStory();
         game.enterFromTheHub();
         bus().send(NotificationType::MATCH_TOKEN, 3);
     }},
    {"vignette",
     [](Player& game) {
         game.toHub(5);
         rt::make<VignettePopup>("v_world1_res", nullptr)->displayPopUp();
         game.wait(1);
         turnPage(game);
     }},
};

}  // namespace
