#pragma once
#include "board/match/MatchType.h"
#include "board/model/GameObject.h"

namespace game {

// A match on the board, or a combination: two swapped pieces that go off together, such as a rainbow and any
// fruit. Valid until its pass ends.
struct MatchCombo {
    bool isPowerUpCombination() const { return game::isPowerUpCombination(type); }

    MatchType type = MatchType::MATCH_3;
    ObjectList matches;                // in a combination: the two swapped pieces
    GameObject* matchPiece = nullptr;  // where the special piece appears, or the combination goes off
    Cell matchPieceTarget;             // where the match piece would stand after a move that is being weighed
    double matchWeight = -1;           // -1: not weighed yet
    GameObject* created = nullptr;     // the special piece that the match has earned
};

}  // namespace game
