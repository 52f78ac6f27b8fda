#pragma once
#include "support/Game.h"

namespace game {
class Board;
struct Move;
}  // namespace game

namespace test {

// The real game, with the verbs of a level's road. Each fails the test if its goal never comes.
class Player : public Game {
public:
    static constexpr double A_LONG_LEVEL = 600;  // seconds
    using Game::Game;

    static game::Board& board();
    static int hearts();
    static int coins();

    void enterFromTheHub();
    void enterWithOneMove(int level);
    void waitForTheBoard();  // until it takes a move
    void swipeOnce();
    void giveUp();  // once the moves have run out
    void swipe(const game::Move&);
    using Game::swipe;

    // ---- winning the open level ----
    void winWithTheFirstMove();  // and its celebration begins
    void win();  // the game's own player does, with moves to spare, and the celebration begins
    void winAndSee(std::string_view popup = "PostGameRevampPopup");
    void winAndGoHome();  // with the moves there are; who loses tries again, and hearts grow back meanwhile
    void winLevelsUpTo(int last);
};

}  // namespace test
