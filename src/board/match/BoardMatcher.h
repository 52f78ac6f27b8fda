#pragma once
#include "board/match/MatchCombo.h"
#include "board/model/AbstractBoard.h"

#include <optional>
#include <vector>

namespace game {

// Finds matches, also those that a swap would make. It never changes the board.
class BoardMatcher {
public:
    // For each cell, by key: whether a swap with the neighbour on that side would make a match.
    struct MatchingSwaps {
        std::array<std::uint8_t, KEY_COUNT> north;
        std::array<std::uint8_t, KEY_COUNT> east;
    };

    explicit BoardMatcher(const AbstractBoard& board) : _board(board) {}

    void getAllMatchesOnBoard(std::vector<MatchCombo>& matches) const;  // refills the caller's list
    std::optional<MatchCombo> getMatchOnObject(const GameObject&) const;
    // The match that `moved` would be part of in the cell of `other`.
    std::optional<MatchCombo> getMatchAfterSwap(GameObject& moved, const GameObject& other) const;
    std::optional<MatchCombo> getSwappedObjectsMatch(GameObject& moved, GameObject& other) const;
    ObjectList getConnectedObjects(const GameObject&) const;  // empty for a piece on its own

    bool hasMatchesOnBoard() const { return hasMatches(_board.matchColors()); }
    bool hasMatchOnObject(const GameObject& object) const {
        return hasMatchAt(_board.matchColors(), object.key());
    }
    static bool matchColor(const GameObject*, const GameObject*);
    static std::optional<MatchType> combinationOf(const GameObject&, const GameObject&);

    // These look at colours alone, to try a move without touching a piece.
    static bool hasMatches(const AbstractBoard::MatchColors&);
    static bool hasMatchAt(const AbstractBoard::MatchColors&, int key);
    static MatchingSwaps findMatchingSwaps(const AbstractBoard::MatchColors&);

private:
    const AbstractBoard& _board;
};

}  // namespace game
