#pragma once
#include "board/definitions/PieceData.h"
#include "runtime/core/Object.h"

namespace game {

class Board;

// Controls all transformation machines on the board: a tutorial makes them throw molecules, and the level
// editor gives them the same settings.
class TransMachineRemote : public rt::Object {
public:
    explicit TransMachineRemote(Board& board) : _board(board) {}

private:
    void build() override;
    void fireMoleculeFTUE();
    void updateAll(const rt::Value& settings);

    Board& _board;
    PieceDataStore _settings;
};

}  // namespace game
