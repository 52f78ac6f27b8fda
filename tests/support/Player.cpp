/*
 * Plays the real game through its screens, mostly by pressing named buttons and waiting for what
 * should appear next. A level is entered from the hub, played by single swipes or by the autoplay
 * command, and left through the popups that follow. An ASSERT leaves only the function it stands
 * in, so a caller carries on after a failed step unless it checks for failures itself.
 */
#include "support/Player.h"

#include "board/session/GameController.h"
#include "features/level/screen/GameMainScreen.h"
#include "services/bus/DioramaNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/boardview/GameView.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <gtest/gtest.h>

namespace test {

using namespace game;

Board& Player::board() {
    return Singleton::gameController().board();
}

// Closes every popup that the arrival at home opens.
static void sitThroughTheArrival(Player& player) {
    // Must listen before the wait starts, or a flow that ends early would go unheard.
    Recorder ear(NotificationType::DIORAMA_SCREEN_FLOW_ENDED);
    EXPECT_TRUE(player.waitUntil([&] {
        // Each check closes at most one popup, and only once the map's display is up. The loop
        // ends on the notification, not when no popup is left, since another may still follow.
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        if (popup && player.shows("MainMapHUD")) popup->onExit();
        return !ear.heard.empty();
    })) << player.tree();
}

int Player::hearts() {
    return Singleton::lifeManager().numLife();
}

int Player::coins() {
    return Singleton::user().getCurrencyBalance("coins");
}

void Player::waitForTheBoard() {
    // The order matters: the board is asked only once it is on screen.
    ASSERT_TRUE(waitUntil([this] { return shows("board") && board().interactable(); })) << tree();
}

void Player::enterFromTheHub() {
    press("nextLevelButton");
    // Gives the optional tutorial popup time to open before the check for it.
    wait(0.5);
    if (shows("FTUERevampPopup")) press("buttonNext");
    press("PregameRevampPopup/button_next");
    waitForTheBoard();
}

void Player::swipeOnce() {
    waitForTheBoard();
    rt::Random chance;
    swipe(*board().boardMoveMaker().getAIMove(chance));
}

// Finds the centres of both cells on the stage and passes them to the swipe between two points
// that Game provides.
void Player::swipe(const Move& move) {
    const GameView& view = *GameMainScreen::instance()->boardView();
    const auto onStage = [&](Cell cell) {
        return view.coordinateContainer().localToGlobal(view.centreOf(cell));
    };
    swipe(onStage(move.from), onStage(move.to()));
    wait(0.5);
}

void Player::giveUp() {
    press("OOMRevampPopup/giveUpButton");
    press("AreYouSureRevampPopup/giveUpButton");
}

void Player::winWithTheFirstMove() {
    waitForTheBoard();
    swipeOnce();
    waitForTheBoard();
    // The swipe may have ended the level by itself, and then nothing is forced.
    if (board().matchManager().playing()) board().matchManager().forceFanfare();
    wait(1);
}

void Player::win() {
    ASSERT_TRUE(waitToSee("board")) << tree();
    board().matchManager().plusExtraMoves(100);
    command("autoplay");
    ASSERT_TRUE(waitUntil([] { return board().matchManager().complete(); }, A_LONG_LEVEL)) << tree();
}

void Player::winAndSee(std::string_view popup) {
    win();
    ASSERT_TRUE(waitToSee(popup)) << tree();
}

// Makes up to 30 attempts. Each ends in the post-game popup, a prize wheel that leads to it, or
// the popup for running out of moves.
void Player::winAndGoHome() {
    skipHomeTutorial();
    for (int attempt = 0; attempt < 30; ++attempt) {
        command("autoplay");
        const auto isOver = [this] {
            return shows("PostGameRevampPopup") || shows("HardLevelSpinner") || shows("OOMRevampPopup");
        };
        ASSERT_TRUE(waitUntil(isOver, A_LONG_LEVEL)) << tree();
        // After the wheel's reward, control falls through to the post-game branch below.
        if (shows("HardLevelSpinner")) {
            press("spinButton");
            press("RewardPopup/playButton");
            waitToSee("PostGameRevampPopup");
        }
        if (shows("PostGameRevampPopup")) {
            press("PostGameRevampPopup/buttonMap");
            sitThroughTheArrival(*this);
            ASSERT_TRUE(waitFor("nextLevelButton"));
            return;
        }
        giveUp();
        // A replay needs a heart, so the game's clock runs on until one has grown back.
        waitToSee("RetryRevampPopup");
        while (hearts() == 0) runtime().step(1);
        press("replayButton");
        press("PregameRevampPopup/button_next");
        waitForTheBoard();
    }
    FAIL() << "level " << Singleton::user().currentLevelId() << " cannot be won";
}

void Player::winLevelsUpTo(int last) {
    // Stops at the first failure, as later levels could not be reached anyway.
    for (int level = Singleton::user().unlockedLevelId(); level <= last && !testing::Test::HasFailure();
         ++level) {
        enterFromTheHub();
        ASSERT_EQ(textOf("levelText"), "Level " + std::to_string(level));
        winAndGoHome();
    }
}

void Player::enterWithOneMove(int level) {
    toHub(level);
    // Has to happen before the level is entered, so that the board starts with the changed number
    // of moves.
    BootstrapConfig::getLevelDictionary().find(level)->setMoves(1);
    enterFromTheHub();
}

}  // namespace test
