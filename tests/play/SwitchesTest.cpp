// Features that are switched off in the packaged configuration, or have another form there. Each test changes
// the switches, and then a player reaches the feature by taps.
#include "../features/level/Rounds.h"
#include "services/player/LifeManager.h"
#include "support/Quests.h"
#include "support/ShippedLevels.h"
#include "support/TestServer.h"

using namespace game;
using namespace test;
using rt::Value;

namespace {

struct Switch {
    std::string document;  // a file of content/config
    std::vector<std::string_view> member;
    Value value = true;
};

struct Road {
    std::vector<Switch> switches;
    int level;
    const char* deeds;  // names of buttons to press, and of DEEDS such as "(win)"
    const char* where;
    std::string reads;
};

const std::map<std::string, void (*)(Player&)> DEEDS{
    {"(play)",
     [](Player& game) {
         game.press("nextLevelButton");
         game.press("button_next");
     }},
    {"(win)", [](Player& game) { game.winWithTheFirstMove(); }},
    {"(lose)",
     [](Player& game) {
         runOutOfMoves(game);
         game.giveUp();
     }},
    {"(run-out-of-moves)", runOutOfMoves},
    {"(one-heart)", [](Player&) { Singleton::lifeManager().setNumLife(1); }},
    {"(no-heart)", [](Player&) { Singleton::lifeManager().setNumLife(0); }},
    {"(do-the-quests)",
     [](Player&) {
         for (const auto& quest : startTheFirstQuests().activeQuests)
             quest->requirement()->setCount(quest->requirement()->targetAmount());
         Singleton::user().updateQuests();
     }},
    {"(the-server-tunes)",
     [](Player& game) {
         game.server().content("tuning", rt::toJson(levelsIn("content/server/tuning.json")));
     }},
    {"(start-again)", [](Player& game) {
         game.restart();
         game.pressPlay();
     }}};

GameOptions with(const std::vector<Switch>& switches) {
    GameOptions options;
    for (const Switch& turned : switches) {
        Value& document = options.documents[turned.document.substr(turned.document.rfind('/') + 1)];
        if (document.isAbsent()) document = levelsIn("content/config/" + turned.document + ".json");
        if (!turned.member.empty()) document.set(turned.member, turned.value);
    }
    return options;
}

TEST(Switches, lead_a_player_to_what_they_are_for) {
    const std::string FEATURES = "FeaturesConfig", CRITERIA = "promotions/CriteriaObjectsConfig",
                      ADVERTS = "adverts/InterstitialAdsConfig";
    const Value ALWAYS = rt::parseJson(
        R"({"active": true, "criteria": [{"id": "all", "minLevel": 1}], "extraData": {"all": {}}})");
    const rt::Milliseconds threeHoursLater = GroundOptions().now + 12'600'000;
    const std::string twoMovesFewer =
        std::to_string(levelsIn("content/levels/041.json")["41"]["limit"][0]["value"].toInt() - 2);
    const Road ROADS[] = {
        {{{CRITERIA, {"criteriaObjects", "offers", "heartBack", "active"}}},
         21,
         "(one-heart) (play) (lose) replayButton OutOfLivesPopUp/button_close HeartBackOfferPopup/buyButton "
         "(play)",
         "levelText",
         "Level 21"},
        {{{FEATURES, {"lifeLost", "enabled"}}, {"level/FirstTryWinConfig", {"enabled"}, false}},
         35,
         "(one-heart) (play) (lose) purchaseHearthContainerButton RewardPopup/playButton "
         "containerButtonReplay button_next",
         "levelText",
         "Level 35"},
        {{{FEATURES, {"ul_happy_hour_start"}, 1}, {FEATURES, {"ul_happy_hour_expiration"}, threeHoursLater}},
         12,
         "InfiniteLivesPopup/okButton (play) (lose)",
         "unlimitedTimeLeftText",
         "3h "},
        {{{FEATURES, {"hard_level_premium_spin_enabled"}}},
         20,
         "(play) (win) spinButton RewardPopup/playButton reSpinButton RewardPopup/playButton button_no",
         "PostGameRevampPopup",
         "Sweet pour!"},
        {{{FEATURES, {"post_game_video_ad_reward"}}},
         35,
         "(play) (win) PostGameRevampPopup/ads done RewardPopup/playButton",
         "PostGameRevampPopup",
         "Sweet pour!"},
        {{{FEATURES, {"keepPlayingExtraMovesMode"}, "default"}},
         12,
         "(play) (run-out-of-moves) OOMRevampPopup/playButton",
         "movesLeft",
         "5"},
        {{{FEATURES, {"purchasableExtraRewards"}}},
         18,
         "(do-the-quests) QuestBadge hard_quest/claimBtn yesButton RewardPopup/playButton",
         "coinsText",
         "60"},
        {{{FEATURES, {"new_collection_popup_enabled"}}, {"tutorial/TutorialConfig"}},
         30,
         "",
         "NewCollectionPopup",
         "New to collect!"},
        {{{"level/EveryoneHardConfig", {"enabled"}}},
         40,
         "(play) (win) spinButton RewardPopup/playButton PostGameRevampPopup/buttonMap (play)",
         "movesLeft",
         twoMovesFewer},
        {{{"level/DtsConfig", {"dtsEnabled"}}}, 20, "(the-server-tunes) (play)", "movesLeft", "34"},
        {{{ADVERTS, {"interstitials", "General", "enabled"}},
          {ADVERTS, {"interstitials", "Pregame", "enabled"}}},
         35,
         "(start-again) (play) done",
         "levelText",
         "Level 35"},
        {{{FEATURES, {"criteriaAdsEnabled"}}, {CRITERIA, {"criteriaObjects", "ads", "OOL"}, ALWAYS}},
         12,
         "(no-heart) nextLevelButton adsense_button done GenericPopup/okButton button_next",
         "levelText",
         "Level 12"}};
    for (const auto& [switches, level, deeds, where, reads] : ROADS) {
        SCOPED_TRACE(switches.front().document + " " + std::string(switches.front().member.back()));
        Player game(with(switches));
        game.toHub(level);
        std::istringstream words(deeds);
        for (std::string deed; words >> deed;) {
            DEEDS.contains(deed) ? DEEDS.at(deed)(game) : game.press(deed);
            if (HasFatalFailure()) return;
        }
        EXPECT_TRUE(game.waitUntil([&] { return game.textOf(where) == reads; }, 10)) << game.textOf(where);
    }
}

}  // namespace
