#pragma once
#include "board/stage/BoardListener.h"

#include <span>

namespace game {

class Board;

// After a win, every move that is left becomes points and a special piece. Then all special pieces go off.
class EndGameBonusUtil : private BoardListener {
public:
    static constexpr rt::Name NONE = "none";
    static constexpr rt::Name LINE_BREAKER = "line_breaker";
    static constexpr rt::Name BOMB = "bomb";
    static constexpr rt::Name SPRINKLE = "sprinkle";
    static constexpr rt::Name DIAMOND = "diamond";
    static constexpr rt::Name X_BREAKER = "x_breaker";
    static constexpr int POINTS_PER_MOVE = 300;

    explicit EndGameBonusUtil(Board&);

    void spawn(rt::Name type);                // ends with onEndGameBonusComplete
    static void addObjectsToExplode(Board&);  // queues all special pieces; the top right one goes off first

private:
    void onFinalizeMove() override;
    void onBoardReset() override { _detonating = false; }

    void spawnBonus(GameObject& fruit, std::span<const rt::Name> types);
    void useMove();
    void payMove();
    void detonate();

    Board& _board;
    bool _detonating = false;
};

}  // namespace game
