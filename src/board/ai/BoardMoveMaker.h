#pragma once
#include "board/match/MatchCombo.h"
#include "board/model/AbstractBoard.h"

#include <optional>

namespace game {

class Board;

struct Move {
    Cell from;
    Direction direction;

    Cell to() const { return from.towards(direction); }
    bool operator==(const Move&) const = default;
};
using MoveList = FixedList<Move, 2 * MAX_CELLS>;

enum class AIStyle { Weighing, Random, Middling };  // Middling: random and best moves in turn

// Finds the moves of a board, chooses a good one, and shuffles a board that has no move.
class BoardMoveMaker {
public:
    explicit BoardMoveMaker(Board& board) : _board(board) {}

    bool hasValidMove() const;
    MoveList getValidMoves() const;  // each pair of pieces once, as a move north or east

    // Uses only the random generator that it is given, so that asking for a hint does not change the game.
    std::optional<Move> getAIMove(rt::Random&, AIStyle = AIStyle::Weighing);

    bool shuffle();  // false, with no piece moved, if it finds no order that allows a move
    ObjectList getShuffleObjects() const;
    void removeMatchesByChangeColor();

private:
    template <class Found> bool findMoves(const AbstractBoard::MatchColors&, Found) const;
    Move getBestAIMove(const MoveList&);
    double calcMatchWeight(const MatchCombo&) const;
    bool changeColor(GameObject&);

    Board& _board;
};

}  // namespace game
