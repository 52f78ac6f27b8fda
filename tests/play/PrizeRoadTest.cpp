// Players who close the game before they have seen their prizes. Many return only after the event is over.
#include "../features/events/maps/SampleMaps.h"
#include "board/session/GameController.h"
#include "features/hub/bottom/BottomHUDPopup.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/story/Narrative.h"
#include "services/player/LocalPersist.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "support/Race.h"
#include "support/SignIn.h"
#include "ui/popups/NamedPopups.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;

namespace {

struct PrizeRoad : testing::Test {
    static constexpr int LEVEL = 91;

    void begin(int day, GameOptions options = {}) {
        options.ground = onDay(day);
        options.documents.insert(WITHOUT_THE_RACE.begin(), WITHOUT_THE_RACE.end());
        game.emplace(std::move(options));
        game->toHub(LEVEL);
        Singleton::user().recordPopupShownTime("HeistFTUE");  // else the heist's rules open first
        comeHome();
    }
    void beginBeyondTheMap(int day) {
        begin(day);
        finishTheMap();
        level = Singleton::user().unlockedLevelId();
        comeHome();
    }
    void comeHome() {
        game->wait(3);
        game->restart();
        game->toHub(level);
        closeWhatComes(*game);
    }
    const EventDef& running(std::string_view type) {
        const EventDef* event = Singleton::eventManager().getActiveEvent(type);
        if (!event) throw std::runtime_error(std::string("no event runs of the type ").append(type));
        return *event;
    }
    void press(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) game->press(button);
    }

    // Closes the game at once, and opens it again after that many days. Returns the titles of missed prizes.
    std::vector<std::string> beAwayFor(double days) {
        game->runtime().step();
        game->kill();
        game->runtime().time().advance(days * 24 * 3600);
        game->restart();
        if (atTheTitle) {
            game->toTitle();
            atTheTitle();
        }
        game->toHub(level);
        std::vector<std::string> told;
        for (int quiet = 0; quiet < 8; game->wait(0.5)) {
            BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
            quiet = popup ? 0 : quiet + 1;
            if (!popup || popup->state() != BaseUIBuilderPopup::State::Open) continue;
            if (popup->name() != "FakeClaimPopup") {
                popup->closePopUp();
                continue;
            }
            told.push_back(game->textOf("FakeClaimPopup/title"));
            goods = game->texts();
            game->press("FakeClaimPopup/okButton");
        }
        return told;
    }

    std::optional<Player> game;
    int level = LEVEL;
    std::function<void()> atTheTitle;  // runs before the player goes home
    std::vector<std::string> goods;    // all texts shown with the last missed prize
};

constexpr double AFTER_ITS_END = 8, FORGOTTEN = 45;

TEST_F(PrizeRoad, a_milestone_of_the_party_that_the_last_win_reached_is_paid_after_its_end) {
    for (const double days : {AFTER_ITS_END, FORGOTTEN}) {
        beginBeyondTheMap(4);
        changeProgress(running("EOC").id, R"({"collectionScore": 46, "currentProgress": 17})");
        comeHome();
        press({"nextLevelButton", "EocIntroPopup/playBtn", "EocPlayLevelPopup/button_next"});
        game->winWithTheFirstMove();
        if (days == AFTER_ITS_END) {  // else the game is closed during the celebration
            ASSERT_TRUE(game->waitToSee("EocLevelCompletedPopup", 90));
        }
        const int coins = Player::coins();
        EXPECT_THAT(beAwayFor(days), testing::Contains("Lantern Party"));
        EXPECT_GE(Player::coins(), coins + 10);
        EXPECT_THAT(UnseenPrizes::all(), testing::IsEmpty());
    }
}

TEST_F(PrizeRoad, the_party_and_the_cup_pay_for_stars_and_say_so) {
    for (const auto& [day, type, door, before] :
         {std::tuple{4, "EOC", "EocIntroPopup/playBtn", "EocPlayLevelPopup/button_next"},
          {8, "DRO", "EOCHudPopup/node", "DizzyOffPlayLevelPopup/button_next"}}) {
        beginBeyondTheMap(day);
        changeProgress(running(type).id,
                       R"({"collectionScore": 47, "currentProgress": 17, "shownPopups": ["FTUE"]})");
        comeHome();
        press({"nextLevelButton", door, before});
        game->winWithTheFirstMove();
        press({"EocLevelCompletedPopup/button_next", "PostGameRevampPopup/buttonMap"});
        const auto isPaid = [this] {
            if (game->shows("RewardPopup")) return true;
            if (BaseUIBuilderPopup* news = FLPopUpManager::getCurrentPopUp()) news->closePopUp();
            return false;
        };
        ASSERT_TRUE(game->waitUntil(isPaid, 30)) << type;
        game->wait(1);
        EXPECT_EQ(game->textOf("RewardPopup/message"), "For your stars!") << type;
    }
}

TEST_F(PrizeRoad, whoever_is_first_in_the_cup_gets_one_prize_after_the_other) {
    beginBeyondTheMap(8);
    changeProgress(running("DRO").id, R"({"shownPopups": ["FTUE"]})");
    changeProgress(running("DRO").composite->getEventByType("FIR")->id, R"({"collectionScore": 49})");
    comeHome();
    press({"nextLevelButton", "EOCHudPopup/node", "DizzyOffPlayLevelPopup/button_next"});
    game->winWithTheFirstMove();
    press({"EocLevelCompletedPopup/button_next", "PostGameRevampPopup/buttonMap",
           "DizzyOffLeaderboardAchievementPopup/playBtn"});
    for (const char* amount : {"x40", "x10"}) {
        game->wait(2);
        EXPECT_EQ(FLPopUpManager::getAllPopUps().size(), 2u);  // the cup's own popup is below
        EXPECT_EQ(game->textOf("RewardPopup/amount"), amount);
        press({"RewardPopup/playButton"});
    }
}

TEST_F(PrizeRoad, a_cup_that_is_over_has_paid_its_milestone_its_race_and_the_daily_challenge) {
    // Two kinds of daily challenge alternate. So after two days, the new challenge is of the same kind as the
    // old one. The old one must still be paid.
    for (const double days : {1.0, 2.0, AFTER_ITS_END, FORGOTTEN}) {
        beginBeyondTheMap(8);
        const std::string cup = running("DRO").id, challenge = cup + "_2";
        changeProgress(cup, R"({"collectionScore": 46, "currentProgress": 17, "shownPopups": ["FTUE"]})");
        changeProgress(challenge, R"({"collectionScore": 14})");
        changeProgress(running("DRO").composite->getEventByType("FIR")->id, R"({"collectionScore": 49})");
        comeHome();
        press({"nextLevelButton", "EOCHudPopup/node", "DizzyOffPlayLevelPopup/button_next"});
        const int coins = Player::coins();
        game->winWithTheFirstMove();
        ASSERT_TRUE(game->waitToSee("EocLevelCompletedPopup", 90));
        game->wait(3);  // until the server knows the result
        const std::vector<std::string> told = beAwayFor(days);
        EXPECT_THAT(told, testing::Contains("Daily challenge")) << days;
        EXPECT_GE(Player::coins(), coins + 10 + 40) << days;
        if (days <= 2) {  // the cup is still there, and its own popups show the other prizes
            EXPECT_THAT(told, testing::Not(testing::Contains("You were first!")));
            continue;
        }
        EXPECT_THAT(told, testing::Contains("Fizz Cup")) << days;
        EXPECT_THAT(told, testing::Contains("You were first!"));
        EXPECT_GE(Player::coins(), coins + 10 + 40 + 10);
        EXPECT_THAT(UnseenPrizes::all(), testing::IsEmpty());
    }
}

TEST_F(PrizeRoad, a_basket_that_was_filled_pays_wherever_its_player_left_off) {
    enum Moment { InTheCelebration, AtTheResult };
    for (const auto& [moment, days] : {std::pair{InTheCelebration, 0.0},
                                       {InTheCelebration, 45.0},
                                       {AtTheResult, 3.0},
                                       {AtTheResult, 45.0}}) {
        begin(4);
        const std::string id = running("COE").id;
        changeProgress(id, R"({"pvpScore": 499, "previousPvpScore": 499})");
        comeHome();
        game->enterFromTheHub();
        for (int swipe = 0; swipe < 5; ++swipe) game->swipeOnce();  // to collect a red fruit
        game->winWithTheFirstMove();
        if (moment == AtTheResult) game->waitToSee("PostGameRevampPopup", 90);
        const int coins = Player::coins();
        if (moment == AtTheResult) level = LEVEL + 1;  // else the next level is unlocked only at home
        EXPECT_THAT(beAwayFor(days), testing::Contains("Harvest Basket")) << moment << ' ' << days;
        EXPECT_GE(Player::coins(), coins + 10);
        level = LEVEL;
    }
}

TEST_F(PrizeRoad, a_hard_level_turns_its_wheel_once_wherever_the_game_is_closed) {
    const rt::Value onePrize = rt::parseJson(R"({"definitions": {"goal_in_one_hard1": {"loot": {
        "loot_0": {"reward_type": "coins", "quantity": 777, "weight": 1}}}}})");
    for (const char* seen : {"board", "HardLevelSpinner", "RewardPopup"}) {
        level = 20;
        game.emplace(GameOptions{.documents = {{"LootConfig", onePrize}}});
        game->toHub(level);
        closeWhatComes(*game);
        game->enterFromTheHub();
        game->winWithTheFirstMove();
        if (seen == std::string_view("RewardPopup")) game->press("spinButton");
        ASSERT_TRUE(game->waitToSee(seen, 90));
        const auto isPaidOnce = [] { return Player::coins() > 777 && Player::coins() < 2 * 777; };
        level = 21;
        // So early in the game, each arrival at home opens only one popup.
        std::vector<std::string> told = beAwayFor(0);
        std::ranges::copy(beAwayFor(0), std::back_inserter(told));
        EXPECT_THAT(told, testing::UnorderedElementsAre("Level won!", "Bonus spin")) << seen;
        EXPECT_TRUE(isPaidOnce()) << seen;
        EXPECT_THAT(beAwayFor(0), testing::IsEmpty());
        EXPECT_TRUE(isPaidOnce()) << seen;
    }
}

TEST_F(PrizeRoad, what_a_level_and_its_lesson_pay_is_told_at_home_unless_its_result_was_seen) {
    const rt::Value lesson = rt::parseJson(R"({"tutorial": {"FTUE_LEVEL_9": {
        "id": "FTUE_LEVEL_9", "numericId": 9, "rewards": [
            {"name": "rainbow", "asset": "add_powerup_rainbow_square", "amount": 3}]}}})");
    const auto rainbows = [] { return Singleton::user().getBooster(User::PREGAME_BOOSTER, "rainbow"); };
    for (const bool isSeen : {false, true}) {
        level = 9;
        game.emplace(GameOptions{.documents = {{"TutorialConfig", lesson}}});
        game->toHub(level);
        closeWhatComes(*game);
        const int coins = Player::coins(), gifts = rainbows();
        game->enterFromTheHub();
        game->winWithTheFirstMove();
        if (isSeen) {
            ASSERT_TRUE(game->waitToSee("PostGameRevampPopup", 90));
            game->wait(2);
        }
        ++level;
        EXPECT_THAT(beAwayFor(0), testing::Contains("Level won!").Times(int(!isSeen)));
        if (!isSeen) {
            EXPECT_THAT(goods, testing::Contains("x12"));
            EXPECT_THAT(goods, testing::Contains("x3").Times(2)) << "the stars and the gift";
        }
        EXPECT_EQ(Player::coins(), coins + 3 * 4);
        EXPECT_EQ(rainbows(), gifts + 3);
        EXPECT_THAT(beAwayFor(0), testing::IsEmpty());
    }
}

TEST_F(PrizeRoad, a_box_that_was_never_looked_into_is_told_of_once) {
    for (const bool isSeen : {false, true}) {
        level = 30;
        game.emplace();
        game->toHub(level);
        closeWhatComes(*game);
        rt::make<BottomHUDPopup>("quests")->displayPopUp();
        press({"mysteryBoxBtn", "mbox_basic/button", "purchase_button_free"});
        ASSERT_TRUE(game->waitToSee("MysteryBoxRewardPopup", 10)) << game->tree();
        if (isSeen) closeWhatComes(*game);
        EXPECT_THAT(beAwayFor(0), testing::Contains("Mystery Box").Times(int(!isSeen)));
        EXPECT_THAT(beAwayFor(0), testing::IsEmpty());
    }
}

TEST_F(PrizeRoad, who_leaves_while_the_daily_wheel_turns_is_told_what_it_brought) {
    begin(1);
    game->restart();
    game->toTitle();
    makeTheWheelDue();
    game->pressPlay();
    game->press("DailyWheelPopup/spinButton");
    game->wait(1);
    EXPECT_THAT(beAwayFor(0), testing::Contains("Daily spin"));
    EXPECT_THAT(UnseenPrizes::all(), testing::IsEmpty());
}

TEST_F(PrizeRoad, a_quest_that_nobody_claimed_is_told_of_once_also_if_the_game_is_closed_over_its_popup) {
    for (const bool isClosed : {false, true}) {
        begin(1);
        press({"QuestBadge"});  // one of the first quests is complete at once
        game->wait(3);
        const int coins = Player::coins();
        game->kill();
        game->runtime().time().advance(2 * 24 * 3600);
        game->toHub(level);
        ASSERT_TRUE(game->waitToSee("PendingRewardPopup", 30));
        EXPECT_EQ(Player::coins(), coins + 10);
        if (isClosed) {
            game->kill();
            game->restart();
            game->toHub(level);
            ASSERT_TRUE(game->waitToSee("PendingRewardPopup", 30));
        }
        EXPECT_THAT(closeWhatComes(*game), testing::Not(testing::Contains("FakeClaimPopup")));
        EXPECT_THAT(UnseenPrizes::all(), testing::IsEmpty());
    }
}

TEST_F(PrizeRoad, the_last_chest_of_a_special_story_waits_for_its_reader) {
    begin(8);
    SeasonalNarrativeManager& special = Singleton::seasonalNarrativeManager();
    const SeasonalRef story = special.currentSeasonalSeason();
    ASSERT_TRUE(story);
    const int last = int(story->episodes.size()) - 1;
    const NarrativeEpisode& episode = story->episodes.back();
    const int scene = int(episode.scenes.size()) - 1;
    story->moveTo({last, scene, int(episode.scenes.back().parts.size()) - 1});
    special.awardEpisodeRewards(*story);
    ASSERT_TRUE(story->isFinished());
    NamedPopups::queue("NarrativeQuestMainPopup");
    ASSERT_TRUE(game->waitToSee("NarrativeQuestMainPopup"));
    const int coins = Player::coins();
    EXPECT_THAT(beAwayFor(5), testing::SizeIs(1));
    EXPECT_GE(Player::coins(), coins + 40);
    EXPECT_THAT(beAwayFor(1), testing::IsEmpty());
}

TEST_F(PrizeRoad, a_stop_that_was_won_is_paid_although_its_event_has_been_forgotten) {
    enum Moment { InTheCelebration, AsleepInIt, AtTheResult };
    for (const auto& [isAStall, moment] : {std::pair{false, InTheCelebration},
                                           {false, AsleepInIt},
                                           {false, AtTheResult},
                                           {true, InTheCelebration},
                                           {true, AtTheResult}}) {
        SCOPED_TRACE(std::to_string(isAStall) + std::to_string(moment));
        begin(isAStall ? 4 : 1);
        if (isAStall) {
            press({"ETTBadge", "EventTerritoryIntroPopup/playBtn", "EventTerritoryHelpPopup/goButton",
                   "EventTerritoryHelp02Popup/goButton"});
            changeProgress(running("ETT").id, R"({"count": 1})");  // the next stall is the second, which pays
            press({"stall3/nodeButton", "TerritoryPlayLevelPopup/button_next"});
        } else {
            press({"WNWBadge", "EventWetIntroPopup/playBtn", "node0/containerButton",
                   "MiniMapEventPlayLevelPopup/button_next"});
        }
        game->winWithTheFirstMove();
        const int coins = Player::coins();
        if (moment == AsleepInIt) game->runtime().time().advance(AFTER_ITS_END * 24 * 3600);
        if (moment != InTheCelebration) game->wait(60);  // until the result is there
        EXPECT_THAT(beAwayFor(FORGOTTEN), testing::Contains(isAStall ? "Market Day" : "River Trail"));
        EXPECT_EQ(Player::coins(), coins + 10);
    }
}

TEST_F(PrizeRoad, a_contests_winner_is_paid_after_months_and_then_the_server_lets_go_of_it) {
    const struct {
        int day;
        std::vector<std::pair<const char*, const char*>> scores;
        int coins;
    } cases[] = {{4, {{"COE", R"({"pvpScore": 9000, "previousPvpScore": 9000})"}}, 100},
                 {6,
                  {{"PVP", R"({"collectionScore": 500, "currentProgress": 5})"},
                   {"TVT", R"({"tvtScore": 500, "teamPicked": true})"}},
                  100 + 40},
                 {1, {{"EOC", R"({"collectionScore": 500, "currentProgress": 17})"}}, 100}};
    for (const auto& [day, scores, prize] : cases) {
        day == 1 ? beginBeyondTheMap(day) : begin(day);
        std::vector<std::string> ids;
        for (const auto& [type, score] : scores) changeProgress(ids.emplace_back(running(type).id), score);
        comeHome();
        game->wait(5);
        const int coins = Player::coins();
        for (const double days : {150.0, 1.0}) {
            beAwayFor(days);
            EXPECT_EQ(Player::coins(), coins + prize) << ids.front();
        }
        game->wait(5);
        const LocalData heard = Singleton::localPersist().localData();
        for (const std::string& id : ids)
            EXPECT_FALSE(heard.localGetEventsResponse["events"].has(id) ||
                         heard.localGetLeaderboardsResponse["leaderboards"].has(id))
                << id;
        level = LEVEL;
    }
}

TEST_F(PrizeRoad, a_contest_that_was_played_without_a_network_pays_as_if_the_server_had_heard_of_it) {
    using Scores = std::vector<std::pair<const char*, const char*>>;
    const std::pair<int, Scores> cases[] = {
        {6,
         {{"PVP", R"({"collectionScore": 500, "currentProgress": 5})"},
          {"TVT", R"({"tvtScore": 500, "teamPicked": true})"}}},
        {11, {{"HRE", R"({"count": 500, "pointsCollected": 500})"}}},
        {1, {{"EOC", R"({"collectionScore": 500, "currentProgress": 17})"}}},
        {8,
         {{"DRO", R"({"collectionScore": 500, "currentProgress": 17})"},
          {"FIR", R"({"collectionScore": 53})"}}}};
    for (const auto& [day, scores] : cases) {
        std::map<double, int> won;
        for (const double daysOffline : {0.0, AFTER_ITS_END, FORGOTTEN}) {
            level = LEVEL;
            day == 1 || day == 8 ? beginBeyondTheMap(day) : begin(day);
            game->wait(3);
            if (daysOffline > 0) game->server().down();
            const int coins = Player::coins();
            for (const auto& [type, score] : scores)
                changeProgress(Singleton::eventManager().getEvents(type).back().get().id, score);
            game->wait(3);
            game->server().up();
            if (daysOffline == 0) comeHome();
            beAwayFor(daysOffline > 0 ? daysOffline : AFTER_ITS_END);
            game->wait(10);
            beAwayFor(1);
            won[daysOffline] = Player::coins() - coins;
        }
        EXPECT_GE(won[0], 100) << day;
        EXPECT_EQ(won[AFTER_ITS_END], won[0]) << day;
        EXPECT_EQ(won[FORGOTTEN], won[0]) << day;
    }
}

// The server still lists the contest after the monthly clean-up has removed the player's record of it.
TEST_F(PrizeRoad, a_contest_is_paid_once_although_the_server_has_not_heard_of_it) {
    begin(6);
    const std::string id = running("PVP").id;
    changeProgress(id, R"({"collectionScore": 500, "currentProgress": 5})");
    comeHome();
    game->server().trouble("pvp.ackReward", Status{503}, 4);
    beAwayFor(3);
    const int coins = Player::coins();
    for (const double days : {31.0, 0.1, 31.0, 0.1}) {
        beAwayFor(days);
        EXPECT_EQ(Player::coins(), coins);
    }
    EXPECT_FALSE(Singleton::localPersist().localData().localGetEventsResponse["events"].has(id))
        << "it never heard";
}

TEST_F(PrizeRoad, who_closes_the_game_over_a_contests_prizes_sees_them_all_with_the_stickers_of_each_pack) {
    begin(6);
    changeProgress(running("PVP").id, R"({"collectionScore": 500, "currentProgress": 5})");
    changeProgress(running("TVT").id, R"({"tvtScore": 500, "teamPicked": true})");
    comeHome();
    game->runtime().time().advance(3 * 24 * 3600);
    int packs = 0;
    // Home opens only a few popups at each arrival, so two undisturbed visits follow to see the rest.
    for (const char* closedAt : {"EventEndRewardsPopup", "RewardPopup", "StickerPackClaimV2Popup", "", ""}) {
        game->kill();
        game->toHub(level);
        for (int quiet = 0; quiet < 8; game->wait(0.5)) {
            const rt::Ref<BaseUIBuilderPopup> popup(FLPopUpManager::getCurrentPopUp());
            quiet = popup ? 0 : quiet + 1;
            if (!popup || popup->state() != BaseUIBuilderPopup::State::Open) continue;
            if (popup->name() == closedAt) break;
            if (popup->name() == "EventEndRewardsPopup") {
                game->press("EventEndRewardsPopup/claimButton");
                continue;
            }
            if (popup->name() == "StickerPackClaimV2Popup") {
                game->tap(rt::Point{320, 568});
                packs += game->waitFor("PackSticker", 10);
            }
            popup->closePopUp();
        }
    }
    EXPECT_EQ(packs, 2);
    EXPECT_THAT(UnseenPrizes::all(), testing::IsEmpty());
}

struct RegattaRoad : PrizeRoad {
    void winIt() {
        game.emplace(GameOptions{.ground = onDay(10)});
        game->toTitle();
        RaceEventPersistence::getInstance().setTutorialSeen(true);
        game->toHub(level);
        press({"race_event_intro_popup/okButton", "playButton"});
        game->wait(4);
        closeWhatComes(*game);
        RaceEventPersistence::getInstance().setUserLevelsBeaten(14);
        comeHome();
        game->enterFromTheHub();
        game->winWithTheFirstMove();
        level = LEVEL + 1;
    }
};

// The player wins the race, and closes the game at once. A rival reaches the finish before the player is
// back, but the first prize must still go to the player.
TEST_F(RegattaRoad, a_prize_won_in_the_celebration_is_won_the_next_day_and_shown_after_a_kill) {
    winIt();
    beAwayFor(1);
    const int coins = Player::coins();
    press({"tapAnywhereButton"});  // on the podium
    ASSERT_TRUE(game->waitToSee("RewardsPopup", 20));
    EXPECT_EQ(Player::coins(), coins + 40);
    EXPECT_THAT(beAwayFor(0), testing::Contains("Lake Regatta"));
    EXPECT_THAT(beAwayFor(FORGOTTEN), testing::Not(testing::Contains("Lake Regatta")));
    EXPECT_EQ(Player::coins(), coins + 40);
}

TEST_F(RegattaRoad, a_prize_that_home_has_paid_is_not_paid_by_a_podium) {
    winIt();
    const int coins = Player::coins();
    EXPECT_THAT(beAwayFor(FORGOTTEN), testing::Contains("Lake Regatta").Times(1));
    EXPECT_EQ(Player::coins(), coins + 40);
    EXPECT_FALSE(RaceEventPersistence::getInstance().isRoundActive()) << "a podium would follow";
    EXPECT_THAT(beAwayFor(0), testing::Not(testing::Contains("Lake Regatta")));
    EXPECT_EQ(Player::coins(), coins + 40);
}

// ---- the tug of war ----

struct Rope : PrizeRoad {
    void walkToTheLastNode(int day = 6) {
        begin(day);
        press({"TVTBadge", "EventIntroPopup/playBtn", "button_next", "team02_button"});
        ASSERT_TRUE(game->waitToSee("MiniMapDisplayPopup", 20));
        press({"MiniMapDisplayPopup/button_close"});
        changeProgress(running("TVT").id,
                       R"({"currentProgress": 4, "previousProgress": 4, "lastLevelWon": true,
            "completedGoals": ["pull1", "pull2", "pull3", "pull4"], "claimedGoals": ["pull1", "pull2", "pull3", "pull4"]})");
        closeWhatComes(*game);
        press({"TVTBadge", "node4/containerButton", "TeamVsTeamPlayLevelPopup/button_next"});
    }
    void winThePull() {
        game->winWithTheFirstMove();
        ASSERT_TRUE(game->waitToSee("TvtLevelCompletedPopup", 90));
        game->press("TvtLevelCompletedPopup/button_next");
        ASSERT_TRUE(game->waitToSee("EventTvTLearderboardPopup", 20));
    }
    void beginTheNextLap() {
        ASSERT_TRUE(game->waitToSee("EventEndPopup", 20)) << game->tree();
        game->press("EventEndPopup/playBtn");
        game->press("node0/containerButton");
        EXPECT_TRUE(game->waitToSee("TeamVsTeamPlayLevelPopup", 5));
    }
};

TEST_F(Rope, a_lap_ends_although_a_level_was_lost_in_it) {
    walkToTheLastNode();
    game->swipeOnce();
    game->waitForTheBoard();
    Player::board().matchManager().forceLose();
    game->giveUp();
    press({"TvtLevelFailedPopup/containerButtonReplay", "TeamVsTeamPlayLevelPopup/button_next"});
    winThePull();
    beginTheNextLap();
}

TEST_F(Rope, a_lost_pull_can_be_tried_again_after_a_restart) {
    walkToTheLastNode();
    for (const bool isGivenUp : {true, false}) {  // else the window is closed in the middle of the level
        game->swipeOnce();
        game->waitForTheBoard();
        if (isGivenUp) {
            Player::board().matchManager().forceLose();
            game->giveUp();
            ASSERT_TRUE(game->waitToSee("TvtLevelFailedPopup", 20));
        }
        beAwayFor(0);
        press({"TVTBadge", "node4/containerButton", "TeamVsTeamPlayLevelPopup/button_next"});
    }
    winThePull();
    beginTheNextLap();
}

// After some weeks, the server no longer lists the event.
TEST_F(Rope, the_first_pull_pays_the_same_whenever_its_player_comes_back) {
    std::vector<int> paid[2];
    for (const bool isLate : {false, true}) {
        begin(6);
        press({"TVTBadge", "EventIntroPopup/playBtn", "button_next", "team02_button", "node0/containerButton",
               "TeamVsTeamPlayLevelPopup/button_next"});
        const auto owned = [] {
            const User& user = Singleton::user();
            return std::vector{user.getCurrencyBalance("pearls"), user.getCurrencyBalance("vessa_coins"),
                               Player::coins()};
        };
        std::vector<int> before = owned();
        game->winWithTheFirstMove();
        // Signing in takes so long that the server has replied before home opens.
        atTheTitle = [this] { signIn(*game); };
        beAwayFor(isLate ? FORGOTTEN : 0);
        for (std::size_t i = 0; i < before.size(); ++i) paid[isLate].push_back(owned()[i] - before[i]);
    }
    EXPECT_THAT(paid[0], testing::Contains(testing::Gt(0)));
    paid[0].back() += 10;  // whoever returns after the event's end also gets its final prize
    EXPECT_EQ(paid[0], paid[1]);
}

TEST_F(Rope, a_lap_ends_although_the_game_is_closed_over_its_last_points) {
    walkToTheLastNode();
    winThePull();
    beAwayFor(0);
    press({"TVTBadge"});
    beginTheNextLap();
}

TEST_F(Rope, a_lap_that_ends_after_its_round_leads_to_the_result_and_to_no_other_lap) {
    for (const auto& [day, result] : {std::pair(6, "EventTeamTimesUpPopup"), {7, "EventEndRewardsPopup"}}) {
        SCOPED_TRACE(day);
        walkToTheLastNode(day);
        game->waitForTheBoard();
        game->runtime().enterBackground();
        game->runtime().step(13 * 3600);
        game->runtime().enterForeground();
        press({"_resumeButton"});
        game->winWithTheFirstMove();
        press({"TvtLevelCompletedPopup/button_next"});
        game->waitUntil([&] { return game->shows(result) || game->shows("EventEndPopup"); }, 60);
        EXPECT_TRUE(game->shows(result));
    }
}

// ---- counting between the win and its result ----

// Counts what the board gives, independently of how the game counts and shows it.
struct Harvest : BoardListener {
    Harvest() { listenTo(Player::board().bus()); }
    void onExplode(const GameObject& piece) override {
        const bool counts = piece.is(GameObjectType::MATCH_OBJECT) && piece.explodeCount > piece.explodeNum;
        if (counts && !isOver) fruit[std::string(nameOf(piece.color()))] += piece.multiplier;
    }
    void onCountExplosion(const GameObject& piece) override { tokens += piece.hasToken * piece.multiplier; }
    void onPlayFanfare() override { isOver = true; }

    std::map<std::string, int> fruit;
    int tokens = 0;
    bool isOver = false;
};

TEST_F(PrizeRoad, fruit_counts_until_the_fanfare) {
    for (const bool isTheCup : {false, true}) {
        isTheCup ? beginBeyondTheMap(8) : begin(4);
        if (!isTheCup) {  // the player has points from earlier wins
            changeProgress(running("COE").id, R"({"pvpScore": 300, "previousPvpScore": 200})");
            comeHome();
        }
        const EventDef& event =
            isTheCup ? *running("DRO").composite->getEventByType("LEG")->composite->getEventByType("LES")
                     : running("COE");
        const double before = event.progress().getScoreForEvent(event.type);
        if (isTheCup) changeProgress(running("DRO").id, R"({"shownPopups": ["FTUE"]})");
        if (isTheCup)
            press({"nextLevelButton", "EOCHudPopup/node", "DizzyOffPlayLevelPopup/button_next"});
        else
            game->enterFromTheHub();
        Harvest harvest;
        game->winAndSee(isTheCup ? "EocLevelCompletedPopup" : "PostGameRevampPopup");
        // A win at the first try counts three times.
        const int gained = 3 * harvest.fruit[event.getQuestObject()["target"].toString()];
        EXPECT_GT(gained, 0);
        EXPECT_EQ(event.progress().getScoreForEvent(event.type) - before, gained);
        if (isTheCup) continue;
        game->wait(5);
        EXPECT_THAT(game->texts(), testing::Contains(std::to_string(gained)));
    }
}

TEST_F(PrizeRoad, every_lantern_that_is_shown_is_paid_once) {
    begin(8);
    game->enterFromTheHub();
    int shown = 0;
    {
        const Harvest harvest;
        game->winWithTheFirstMove();
        const int atTheWin = harvest.tokens;
        ASSERT_TRUE(game->waitToSee("PostGameRevampPopup", 90));
        EXPECT_GT(harvest.tokens, atTheWin) << "the bonus found none";
        shown = 3 * harvest.tokens;
    }
    EXPECT_EQ(Singleton::seasonalNarrativeManager().getSeasonalTokensAmount(), shown);
    game->kill();
    game->pressPlay();
    EXPECT_EQ(Singleton::seasonalNarrativeManager().getSeasonalTokensAmount(), shown) << "home pays again";
}

}  // namespace
