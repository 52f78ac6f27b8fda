#pragma once
#include "board/stage/BoardListener.h"

#include <span>
#include <vector>

namespace game {

class Board;

struct PregameBooster {
    static constexpr rt::Name PLUS_EXTRA_MOVES = "plus_extra_moves";

    rt::Name type;       // PLUS_EXTRA_MOVES, or the type of a special piece
    int amount = 0;      // 0: five moves, or one piece
    bool event = false;  // a gift for a win streak, which the truck brings and which costs nothing
};

// The boosters that a round begins with. They are put on the board as soon as it is the player's turn;
// onPregameBoosterUsed reports each one that must be taken from the player's stock.
class PregameBoosters : private BoardListener {
public:
    struct StreakGoal {
        int amount;  // wins in a row
        std::vector<PregameBooster> rewards;
    };

    explicit PregameBoosters(Board&);

    // Call these after the level is loaded and before the board is started.
    void add(const PregameBooster& booster) { _boosters.push_back(booster); }
    void addWinStreakRewards(std::span<const StreakGoal>, int wins);  // only for the highest goal reached
    void waitForTutorial() { _waitsForTutorial = true; }

    void onTutorialComplete();

private:
    void onBoardReady() override { applyWhenDue(); }
    void onTimePassed(double) override { applyWhenDue(); }
    void onBoardReset() override;

    void applyWhenDue();
    bool addMoves(const PregameBooster&);
    bool placePieces(const PregameBooster&);

    Board& _board;
    std::vector<PregameBooster> _boosters;
    bool _waitsForTutorial = false;
};

}  // namespace game
