#pragma once
#include "board/stage/BoardListener.h"
#include "runtime/core/Object.h"

namespace game {

class GameController;

// Gives a round the boosters that the player has chosen or earned with a win streak. A chosen booster is only
// taken from the player's stock if it has found a place on the board.
class PregameSupplier : public rt::Object, private BoardListener {
public:
    explicit PregameSupplier(GameController& game) : _game(game) {}

protected:
    void build() override;

private:
    void onRoundStart() override;
    void onPregameBoosterUsed(rt::Name type) override;
    void onTruckStart() override;
    void onTruckRainbow(const Cell&) override;

    void addWinStreakRewards();

    GameController& _game;
};

}  // namespace game
