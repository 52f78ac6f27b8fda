#pragma once
#include "board/session/SpecialObjectManager.h"

namespace game {

// After every move each colour changer paints the piece that stands on it.
class ColorChangerManager : public SpecialObjectManager {
public:
    explicit ColorChangerManager(Board& board) : _board(board) {}

    bool doPostMoveEffect() override;

private:
    Board& _board;
};

}  // namespace game
