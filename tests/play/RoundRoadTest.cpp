// A round counts for the level that was played, even if the player's progress has changed since it began.
// Covers OwedWin and ClosedLevel.
#include "../features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "features/quests/GenericQuestManager.h"
#include "features/social/PassedFriendManager.h"
#include "runtime/files/Folder.h"
#include "services/gs/GS.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "support/SignIn.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace game;
using rt::parseJson, rt::Value;
using test::Player;

namespace {

const Value THREE_QUESTS = parseJson(R"({"definitions": {
        "tries": {"id": "tries", "ftue": true, "difficulty": "Medium", "quest_type": "Tries", "target": "second",
                  "quantity": 9, "description": "quest_first_try", "loot_id": "quest_med_01"},
        "fruit": {"id": "fruit", "ftue": true, "difficulty": "Medium", "quest_type": "Drink Collection",
                  "target": "red", "quantity": 9999, "description": "quest_fruit", "loot_id": "quest_med_01"},
        "stars": {"id": "stars", "ftue": true, "difficulty": "Hard", "quest_type": "Star Collection",
                  "target": "stars", "quantity": 21, "description": "quest_stars", "loot_id": "quest_hard_01"}}})");

int countOf(const char* quest) {
    return Singleton::questManager().getActiveQuest(quest)->requirement()->count();
}

TEST(RoundRoad, a_replay_brings_no_star_twice_and_a_quest_for_stars_leads_to_the_newest_level) {
    Player player({.documents = {{"QuestsConfigV2", THREE_QUESTS}}});
    player.toHub(17);
    for (int won = 1; won < 17; ++won) Singleton::user().setFirstWinAttemptRevamp(won, 1);
    std::string before;
    const auto play = [&](const char* quest) {
        player.press("QuestBadge");
        player.press(quest);
        player.wait(1);
        if (player.shows("FTUERevampPopup")) player.press("buttonNext");
        player.press("PregameRevampPopup/button_next");
        player.winAndSee();
        player.press("PostGameRevampPopup/buttonMap");
        ASSERT_TRUE(player.waitToSee("nextLevelButton"));
        before = player.textOf("nextLevelButton");
        closeWhatComes(player);
    };
    play("hard_quest/goBtn");
    EXPECT_EQ(before, "Level 17") << "from which it counts on";
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 18);
    EXPECT_EQ(countOf("stars"), 3);

    const int fruit = countOf("fruit");
    play("medium_quest/goBtn");
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 18) << "an old level";
    EXPECT_EQ(before, "Level 18");
    EXPECT_GT(countOf("fruit"), fruit);
    EXPECT_EQ(countOf("stars"), 3);
}

TEST(RoundRoad, the_days_first_level_counts_for_the_days_quests_however_crowded_the_morning_is) {
    Player player;
    player.toHub(18);
    test::startTheFirstQuests();
    player.wait(3);
    player.runtime().enterBackground();
    player.runtime().time().advance(30 * 3600);
    player.restart();
    player.toTitle();
    test::makeTheWheelDue();
    player.pressPlay();
    ASSERT_TRUE(player.waitToSee("PendingRewardPopup")) << "of yesterday's quests";
    EXPECT_GT(*Singleton::questManager().questLog().questsExpirationTime(), rt::now());
    player.press("PendingRewardPopup/claimButton");
    EXPECT_TRUE(player.waitToSee("DailyWheelPopup")) << player.tree();
}

TEST(RoundRoad, a_win_counts_on_its_own_level_though_the_players_copy_comes_in_the_middle) {
    Player player;
    player.toHub(15);
    Singleton::user().setLevelScore(14, 500);
    player.wait(5);
    player.runtime().storage().remove("store");  // as if the game had been reinstalled
    player.server().down();
    player.kill();
    player.pressPlay();
    player.waitForTheBoard();
    ASSERT_EQ(Singleton::user().unlockedLevelId(), 1);
    player.server().up();
    ASSERT_TRUE(player.waitUntil([] { return Singleton::user().unlockedLevelId() == 15; }, 300));
    EXPECT_EQ(RoundRecord::current().place, 1);

    player.swipeOnce();
    player.waitForTheBoard();
    Player::board().matchManager().forceLose();
    player.giveUp();
    player.press("RetryRevampPopup/replayButton");
    ASSERT_TRUE(player.waitFor("PregameRevampPopup/button_next"));
    EXPECT_EQ(player.textOf("PregameRevampPopup/levelText"), "Level 1");
    player.press("PregameRevampPopup/button_next");
    player.waitForTheBoard();
    player.winAndGoHome();
    const User& user = Singleton::user();
    EXPECT_EQ(user.unlockedLevelId(), 15);
    EXPECT_EQ(user.getLevelScore(15), 0);
    EXPECT_GT(user.getLevelScore(1), 0);
    EXPECT_EQ(user.getLevelScore(14), 500);
}

TEST(RoundRoad, a_win_that_an_older_game_left_in_its_celebration_is_paid) {
    const struct {
        const char* save;
        int day, unlocked, coins, pearls;
        std::string event;
        double stops;
    } cases[] = {{"won_on_the_river", 16, 91, 200, 1, "river_20270111", 1},
                 {"won_on_the_map", 23, 92, 202, 3, "hill_20270118", 0},
                 // The harvest ended while the game was closed.
                 {"won_for_the_harvest", 21, 94, 212, 3, "harvest_20270114", 0}};
    for (const auto& [save, day, unlocked, coins, pearls, event, stops] : cases) {
        SCOPED_TRACE(save);
        const test::TempFolder folder;
        std::filesystem::copy(std::string("tests/play/saves/").append(save), folder / "store");
        test::GroundOptions ground = test::onDay(day);
        ground.storageFolder = folder.path();
        Player player({.ground = ground});
        for (int start = 0; start < 2; ++start) {
            player.toTitle();
            player.pressPlay();
            ASSERT_TRUE(player.waitFor("nextLevelButton"));
            EXPECT_EQ(Singleton::user().unlockedLevelId(), unlocked);
            EXPECT_EQ(Player::coins(), coins);
            EXPECT_EQ(Singleton::user().getCurrencyBalance("pearls"), pearls);
            EXPECT_EQ(UserEventProgressVO::of(event).currentProgress, stops);
            EXPECT_FALSE(RoundRecord::isOpen());
            player.restart();
        }
    }
}

TEST(RoundRoad, a_friends_score_that_a_first_win_beats_is_no_news) {
    Player player;
    player.toHub(38);
    test::signIn(player);
    player.press("FacebookLivesPopup/exitButton");
    player.server().lie("GetFriendsLevelDataOp", [](Value reply) {
        return reply.set({"r", "r"}, parseJson(R"({"friends": [{"id": "70001", "score": 9000000},
                                                               {"id": "70002", "score": 200}]})"));
    });
    player.enterFromTheHub();
    player.winAndSee();
    player.press("PostGameRevampPopup/buttonMap");
    EXPECT_FALSE(player.waitUntil(
        [&player] {
            if (!player.shows("PassedFriendPopup")) FLPopUpManager::closeAllPopUps();
            return player.shows("PassedFriendPopup");
        },
        20));
}

TEST(RoundRoad, a_levels_gift_is_shown_as_it_is_paid_and_no_kill_takes_it) {
    for (const bool killed : {false, true}) {
        Player player({.documents = {{"TutorialConfig", parseJson(R"({"tutorial": {"FTUE_LEVEL_6": {
            "numericId": 6, "rewards": [{"name": "butterfly", "asset": "add_powerup_butterfly_square",
                                         "amount": 3}]}}})")}}});
        player.toHub(6);
        const int before = Singleton::user().getBooster(User::PREGAME_BOOSTER, "butterfly");
        player.enterFromTheHub();
        player.win();
        if (killed) {
            player.wait(1);
            player.kill();
            player.pressPlay();
            player.press("nextLevelButton");  // the player leaves home at once
        } else {
            ASSERT_TRUE(player.waitToSee("PostGameRevampPopup"));
            player.wait(5);
            const std::string strip = player.tree();
            const std::size_t gift = strip.find("<add_powerup_butterfly_square>");
            ASSERT_NE(gift, strip.npos);
            EXPECT_THAT(strip.substr(gift, 300), testing::HasSubstr("_amount \"3\""));
        }
        EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, "butterfly"), before + 3);
    }
}

TEST(RoundRoad, whoever_closes_the_game_in_a_level_is_told_what_that_cost) {
    constexpr struct {
        int level;
        bool hasMoved;
        int hearts;
        const char* word;
    } CASES[] = {
        {12, true, 4, "You left in the middle of level 12. That counts as a try, and it cost a heart."},
        {12, false, 5, "You left level 12 before it was over. That counts as a try."},
        // In level 1, tries do not count.
        {1, true, 4, "You left in the middle of level 1, and it cost a heart."}};
    for (const auto& [level, hasMoved, hearts, word] : CASES) {
        Player player;
        if (level > 1) player.toHub(level);
        level > 1 ? player.enterFromTheHub() : player.pressPlay();
        player.waitForTheBoard();
        if (hasMoved) player.swipeOnce();
        player.restart();
        player.pressPlay();
        EXPECT_TRUE(player.waitUntil([&] { return player.showsText(word); }, 10)) << word << player.tree();
        EXPECT_FALSE(player.shows("LevelStartSlider")) << "it lies over the word";
        EXPECT_EQ(player.hearts(), hearts);
        FLPopUpManager::getCurrentPopUp()->onExit();
        if (level == 1) player.waitForTheBoard();
    }
}

}  // namespace
