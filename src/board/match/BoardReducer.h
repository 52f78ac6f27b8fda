#pragma once
#include "board/match/MatchCombo.h"

#include <vector>

namespace game {

class Board;

struct ComboCount {
    int match_4 = 0;
    int match_5 = 0;
};

// One step of a cascade: all matches explode, and so does one piece of the explode queue.
class BoardReducer {
public:
    explicit BoardReducer(Board&);

    bool reduce();                                          // false when there was nothing to explode
    bool comboBreak(GameObject& moved, GameObject& other);  // false when the two form no combination
    ComboCount comboDelta() const;                          // matches of 4 and of 5 in the latest step
    void reset();

    std::vector<ObjectId> explodeOnNextReduce;

private:
    void takeQueuedExplosion();
    void processMatch(MatchCombo&);
    void applyMatchMultiplier(const MatchCombo&);
    void applyComboMultiplier(const MatchCombo&);
    void addToStep(GameObject&);

    Board& _board;
    std::vector<GameObject*> _step;
    std::vector<MatchCombo> _matches;
    MatchCombo _combination;
};

}  // namespace game
