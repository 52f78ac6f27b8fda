#pragma once
#include "board/definitions/PieceData.h"
#include "runtime/core/Object.h"

namespace game {

class Board;

// Lets a tutorial make the machines throw molecules, and the level editor set them all up alike.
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
