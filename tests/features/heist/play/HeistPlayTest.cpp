#include "InTheCellar.h"
#include "data/formats/Json.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace game;
using namespace test;
using State = HeistStateManager::State;

namespace {

HeistStateManager& run() {
    return heist().heistStateManager();
}

GameOptions with(const char* config) {
    return {.documents = {{"HeistConfig", rt::parseJson(config)}}};
}

bool nextFloorIsOpen(Player& game, int floor) {
    return game.waitUntil([=] { return heist().getCurrentFloorLevel() == floor; }, 20) &&
           game.waitFor("doorContainer0/doorButton", 20);
}

TEST(HeistPlay, a_prize_flies_to_the_loot_and_the_next_vault_opens) {
    Player game(with(NEVER_THE_TRAP));
    enterTheCellar(game, 1);
    EXPECT_FALSE(game.shows("bounceButton"));
    tapDoor(game, 1);
    ASSERT_EQ(run().currentState(), State::Win);
    const RewardDef won = heist().currentBounty().back();
    tapDoor(game, 2);  // too late: ignored
    ASSERT_TRUE(nextFloorIsOpen(game, 2));
    EXPECT_EQ(heist().currentBounty(), Rewards{won});
    EXPECT_TRUE(game.shows("bountyScrollContainer/RewardElement"));
    EXPECT_TRUE(game.shows("bounceButton"));
}

TEST(HeistPlay, shows_what_the_next_golden_floors_hold) {
    for (const auto& [floor, golden] : {std::pair{1, std::vector{5, 10, 15}}, {6, {10, 15}}, {11, {15}}}) {
        Player game(with(NEVER_THE_TRAP));
        enterTheCellar(game, floor);
        game.wait(8);  // until the hint is over
        std::vector<int> rows;
        walk(*FLPopUpManager::getCurrentPopUp(), [&rows](rt::DisplayObject& object, int) {
            if (const auto* row = dynamic_cast<HeistRarityElement*>(&object))
                rows.push_back(row->vaultFloor());
        });
        EXPECT_EQ(rows, golden) << floor;
    }
}

TEST(HeistPlay, after_the_trap_a_pie_buys_a_second_pick_among_the_other_doors) {
    Player game(with(ALWAYS_THE_TRAP));
    enterTheCellar(game, 7);
    ASSERT_TRUE(Singleton::user().spendCurrency(Player::coins(), "coins"));
    tapDoor(game, 3);
    game.press("keepPlayingButton");
    game.wait(2);
    EXPECT_EQ(run().currentState(), State::KeepPlaying);
    game.press(rt::Key::Back);  // leaves the store without a purchase
    game.wait(1);
    Singleton::user().addCurrency(500, "coins", User::Source::Earned);
    const int coins = Player::coins();
    game.press("keepPlayingButton");
    ASSERT_EQ(run().currentState(), State::PostKeepPlaying);
    EXPECT_LT(Player::coins(), coins);
    ASSERT_TRUE(game.waitFor("doorContainer0/doorButton", 20));
    game.wait(2);
    tapDoor(game, 3);
    EXPECT_EQ(run().currentState(), State::PostKeepPlaying) << "it is nailed up";
    tapDoor(game, 0);
    EXPECT_EQ(run().currentState(), State::Win);
    EXPECT_TRUE(nextFloorIsOpen(game, 8));
}

TEST(HeistPlay, a_price_that_changes_during_the_offer_is_not_taken) {
    Player game(with(ALWAYS_THE_TRAP));
    enterTheCellar(game, 7);
    tapDoor(game, 3);
    ASSERT_TRUE(game.waitFor("keepPlayingButton"));
    game.server().command(R"(config HeistConfig {"keepPlayingTiers": ["keep_playing_heist_2"]})");
    Singleton::gs().update();
    game.wait(2);
    const int coins = Player::coins();
    const std::string price = game.textOf("keepPlayingAmount");
    game.press("keepPlayingButton");
    EXPECT_EQ(std::to_string(coins - Player::coins()), price);
}

TEST(HeistPlay, autoplay_opens_doors_until_it_meets_gold) {
    Player game(with(NEVER_THE_TRAP));
    enterTheCellar(game, 2);
    game.press("autoPlayButton");
    ASSERT_TRUE(game.waitUntil([] { return heist().isGoldenVault(); }, 60));
    game.wait(15);
    EXPECT_EQ(heist().getCurrentFloorLevel(), 5);
    EXPECT_FALSE(heist().autoPlay);
    EXPECT_EQ(run().currentState(), State::GoldenVault);
}

TEST(HeistPlay, the_last_vault_ends_the_run_and_a_player_may_sneak_away_before_it) {
    for (const bool leaves : {false, true}) {
        Player game(with(NEVER_THE_TRAP));
        enterTheCellar(game, 15);
        heist().setBountyData({rewardNamed("coins", 12)});
        if (leaves) {
            game.press("bounceButton");
            game.press("HeistAreYouSureWinPopup/exitButton");
        } else {
            tapDoor(game, 3);
        }
        EXPECT_TRUE(game.waitFor("HeistEndWinPopup/leaveButton", 20));
        EXPECT_FALSE(game.shows("HeistPlayPopup"));
        EXPECT_FALSE(run().isOpen());
    }
}

TEST(HeistPlay, goes_on_when_its_screen_was_closed_in_the_middle_of_a_win) {
    Player game(with(NEVER_THE_TRAP));
    enterTheCellar(game, 7);
    tapDoor(game, 2);
    game.wait(0.5);
    FLPopUpManager::closeAllPopUps();
    game.wait(1);
    showTheRun(game);
    EXPECT_TRUE(nextFloorIsOpen(game, 8));
    EXPECT_EQ(heist().currentBounty().size(), 1u);
}

// Whenever the game is closed, the next start continues after the last decision.
TEST(HeistPlay, a_kill_in_the_middle_of_an_animation_changes_nothing) {
    struct Case {
        const char* config;
        bool pays;
        double secondsAfterwards;
        int floor;
        State state;
    };
    for (const Case& c : {Case{NEVER_THE_TRAP, false, 0.2, 8, State::PickADoor},
                          {NEVER_THE_TRAP, false, 2.5, 8, State::PickADoor},
                          {ALWAYS_THE_TRAP, false, 0.2, 7, State::KeepPlaying},
                          {ALWAYS_THE_TRAP, true, 0.2, 7, State::PostKeepPlaying}}) {
        SCOPED_TRACE(std::string(c.config) + " " + std::to_string(c.secondsAfterwards));
        Player game(with(c.config));
        enterTheCellar(game, 7);
        Singleton::user().addCurrency(500, "coins", User::Source::Earned);
        tapDoor(game, 2);
        if (c.pays) game.press("keepPlayingButton");
        game.wait(c.secondsAfterwards);
        const Rewards bounty = heist().currentBounty();

        game.restart();
        game.toHub(60);
        EXPECT_EQ(heist().getCurrentFloorLevel(), c.floor);
        EXPECT_EQ(run().currentState(), c.state);
        EXPECT_EQ(heist().currentBounty().size(), bounty.size());
        if (!game.shows("HeistPlayPopup")) showTheRun(game);
        if (c.state == State::KeepPlaying) {
            EXPECT_TRUE(game.waitFor("keepPlayingButton", 10));
            EXPECT_TRUE(game.shows("MainMapTopElement"));
        } else {
            game.wait(5);
            tapDoor(game, 0);
            EXPECT_EQ(run().currentState(), State::Win);
        }
    }
}

}  // namespace
