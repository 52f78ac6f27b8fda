#pragma once
#include "support/Game.h"

namespace game {
class Board;
struct Move;
}  // namespace game

namespace test {

// The real game, with functions that play a level and come home. A function that gets stuck fails the test.
class Player : public Game {
public:
    static constexpr double A_LONG_LEVEL = 600;  // seconds
    using Game::Game;

    static game::Board& board();
    static int hearts();
    static int coins();

    void enterFromTheHub();
    void enterWithOneMove(int level);
    void waitForTheBoard();  // until the board accepts a move
    void swipeOnce();
    void giveUp();  // once the moves have run out
    void swipe(const game::Move&);
    using Game::swipe;

    // ---- winning the open level; the first two return when the celebration begins ----
    void winWithTheFirstMove();
    void win();  // by the automatic player, with 100 extra moves
    void winAndSee(std::string_view popup = "PostGameRevampPopup");
    void winAndGoHome();  // with the level's own moves; after a loss, tries again as soon as there is a heart
    void winLevelsUpTo(int last);
};

}  // namespace test
