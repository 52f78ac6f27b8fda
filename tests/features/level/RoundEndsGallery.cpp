#include "Rounds.h"
#include "features/level/keepplaying/legacy/PreFailSlider.h"
#include "features/level/popups/before/FirstTryWinFTUE.h"
#include "features/level/popups/classic/LevelCompletedBasicPopup.h"
#include "features/level/popups/classic/LevelFailedBasePopup.h"
#include "features/level/popups/classic/MainMapEventPlayLevelPopup.h"
#include "features/level/popups/wheels/BonusMultSpinner.h"
#include "features/level/popups/wheels/HardLevelSpinner.h"
#include "services/player/LifeManager.h"
#include "support/Adverts.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using namespace test;

constexpr const char* A_BUNDLE = R"({"sku": "bundle_tiny"})";

void onBoard(Player& game, int level) {
    game.toHub(level);
    game.enterFromTheHub();
}

LevelResult win(Player& game, int id, int attempt = 1) {
    onBoard(game, id);
    const int score = levelNumber(id).scores[2] + 340;
    Singleton::user().setLevelScore(id, score);
    for (const char* count : {"statsAttempts", "statsFirstWinAttempt"})
        Singleton::user().setLevelValue(count, id, attempt);
    return {levelNumber(id), score, 3};
}

void loseAHeart(Player& game, int id) {
    onBoard(game, id);
    Singleton::lifeManager().spendALife();
    Singleton::lifeManager().setUserLostALife(true);
    Singleton::user().incrementLevelFails(id);
}

void spinAndWait(Player& game) {
    game.press("spinButton");
    game.wait(9);
}

// ---- out of moves ----

const Exhibit OUT_OF_MOVES{"out_of_moves", [](Player& game) {
                               onBoard(game, 12);
                               runOutOfMoves(game);
                           }};

const Exhibit WITH_VIDEO{"out_of_moves_hard_with_video", [](Player& game) {
                             onBoard(game, 20);
                             offerVideosForMoves();
                             runOutOfMoves(game);
                         }};

const Exhibit HELICOPTER{"out_of_moves_helicopter",
                         [](Player& game) {
                             onBoard(game, 12);
                             pass("offers", "zivuzodedu");
                             runOutOfMoves(game);
                         },
                         {.settleSeconds = 5}};

const Exhibit SURE{"are_you_sure", [](Player& game) {
                       onBoard(game, 12);
                       runOutOfMoves(game);
                       game.press("giveUpButton");
                   }};

const Exhibit FIRST_OUT_OF_MOVES{"older_out_of_moves", [](Player& game) {
                                     onBoard(game, 12);
                                     game.swipeOnce();
                                     game.open<PreFailSlider>(levelNumber(12));
                                 }};

const Exhibit WHAT_IS_LOST{
    "older_out_of_moves_hard",
    [](Player& game) {
        onBoard(game, 20);
        offerVideosForMoves();
        activate(
            R"({"id": "pot", "type": "HRE", "badgeImage": "icon_trophy", "pointCollector": {"totalPoints": 8}})");
        game.swipeOnce();
        game.open<PreFailSlider>(levelNumber(20));
    },
    {.settleSeconds = 5}};

const Exhibit FIRST_HELICOPTER{"older_helicopter",
                               [](Player& game) {
                                   onBoard(game, 12);
                                   pass("offers", "zivuzodedu");
                                   game.swipeOnce();
                                   game.open<PreFailSlider>(levelNumber(12));
                               },
                               {.settleSeconds = 5}};

// ---- before a level ----

const Exhibit INTRODUCTION{"first_try_introduction", [](Player& game) {
                               game.toHub(5);
                               game.open<FTUERevampPopup>();
                           }};

const Exhibit OFFER{"before_a_level_with_an_offer", [](Player& game) {
                        game.toHub(12);
                        pass("offers", "pregameOffer", A_BUNDLE);
                        game.press("nextLevelButton");
                    }};

const Exhibit GAUGES{
    "before_a_level_with_events", [](Player& game) {
        game.toHub(12);
        activate(
            R"({"id": "a", "type": "PVP", "badgeImage": "icon_trophy", "pvp": {"_event": {"intermediateRewards": [{"score": 10}]}}})");
        activate(
            R"({"id": "b", "type": "LTM", "badgeImage": "icon_pier", "minimap": {"goals": [{}, {}, {}]}})");
        activate(R"({"id": "c", "type": "ETT", "territory": {"goals": [{"amount": 6}]}})");
        UserEventProgressVO::edit("a", [](auto& progress) { progress.collectionScore = 7; });
        UserEventProgressVO::edit("b", [](auto& progress) { progress.currentProgress = 1; });
        game.press("nextLevelButton");
    }};

const Exhibit OLDER_BEFORE{"older_before",
                           [](Player& game) {
                               game.toHub(12);
                               game.press("nextLevelButton");
                           },
                           {.documents = {{"FirstTryWinConfig", R"({"enabled": false})"}}}};

const Exhibit OLDER_BEFORE_HARD{"older_before_hard",
                                [](Player& game) {
                                    game.toHub(20);
                                    pass("features", "firstTryWin");
                                    pass("offers", "pregameOffer", A_BUNDLE);
                                    game.press("nextLevelButton");
                                },
                                {.documents = {{"FirstTryWinConfig", R"({"enabled": false})"}}}};

const Exhibit OLDER_RESET{"older_before_with_an_event", [](Player& game) {
                              win(game, 12, 2);
                              pass("features", "firstTryWin", R"({"coinsRetry": "firstTryWinRetry"})");
                              activate(R"({"id": "keys", "type": "LTM", "minimap": {"currency": "key"}})");
                              game.open<MainMapEventPlayLevelPopup>(levelNumber(12));
                              game.press("firstTryResetButton");
                          }};

const Exhibit OLDER_SUPER_HARD{
    "older_before_super_hard_in_the_league",
    [](Player& game) {
        game.toHub(12);
        offerVideosForBoosters();
        activate(A_LEAGUE);
        activate(R"({"id": "pot", "type": "HRE", "pointCollector": {"pointsMinCap": 1}})");
        UserEventProgressVO::edit("league", [](auto& progress) { progress.registered = true; });
        game.open<MainMapEventPlayLevelPopup>(levelNumber(12));
    },
    {.documents = {
         {"HardLevelConfig",
          R"({"definitions": {"12": {"treatment": "Super Hard", "loot": "goal_in_one_hard1"}}})"}}}};

// ---- after a level ----

const Exhibit WON_IN_AN_EVENT{"older_won_in_an_event",
                              [](Player& game) { game.open<LevelCompletedBasePopup>(win(game, 20)); }};

const Exhibit OLDER_BONUS{
    "older_won_with_a_video",
    [](Player& game) {
        const LevelResult result = win(game, 12);
        test::offerVideos("PostGameBonus");
        game.open<LevelCompletedBasicPopup>(result);
    },
    {.documents = {{"FeaturesConfig", R"({"post_game_video_ad_reward": true})"}}, .settleSeconds = 4}};

const Exhibit HEART_FOR_A_VIDEO{
    "older_lost_with_a_video_and_a_second_row",
    [](Player& game) {
        loseAHeart(game, 12);
        Singleton::lifeManager().setMaxNumLife(8);
        test::offerVideos("LifeLostAd", R"({"chance": {"4LivesLeft": 1}})");
        game.open<GenericLevelFailedPopup>(levelNumber(12));
    },
    {.documents = {{"FeaturesConfig", R"({"lifeLost": {"enabled": true, "adButtonEnabled": true}})"}}}};

const Exhibit OLDER_WON{"older_won",
                        [](Player& game) { game.open<LevelCompletedBasicPopup>(win(game, 12)); },
                        {.settleSeconds = 4}};

const Exhibit OLDER_WON_HARD{"older_won_hard",
                             [](Player& game) {
                                 const LevelResult result = win(game, 20);
                                 pass("features", "firstTryWin");
                                 game.open<LevelCompletedBasicPopup>(result);
                             },
                             {.settleSeconds = 4}};

const Exhibit OLDER_LOST{"older_lost", [](Player& game) {
                             loseAHeart(game, 12);
                             game.open<GenericLevelFailedPopup>(levelNumber(12));
                         }};

const Exhibit HEART_BACK{
    "older_lost_hard_heart_back",
    [](Player& game) {
        loseAHeart(game, 20);
        test::offerVideos("LifeLostAd", R"({"chance": {"4LivesLeft": 0}})");
        game.open<GenericLevelFailedPopup>(levelNumber(20));
    },
    {.documents = {{"FeaturesConfig",
                    R"({"lifeLost": {"enabled": true, "coinButtonEnabled": true, "hearthCost": 10}})"}}}};

const Exhibit HARD_WHEEL{
    "hard_wheel",
    [](Player& game) { game.open<HardLevelSpinner>("goal_in_one_hard1", win(game, 20)); },
    {.leave = spinAndWait}};

const Exhibit WHEEL_AGAIN{"hard_wheel_again",
                          [](Player& game) {
                              game.open<HardLevelSpinner>("goal_in_one_hard1", win(game, 20),
                                                          HardLevelSpinner::Spin::Again);
                          },
                          {.leave = [](Player& game) { game.press("button_no"); }}};

const Exhibit SCORE_WHEEL{
    "score_wheel", [](Player& game) { game.open<BonusMultSpinner>(win(game, 12)); }, {.leave = spinAndWait}};

}  // namespace
