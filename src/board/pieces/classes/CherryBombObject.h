#pragma once
#include "board/model/GameObject.h"

namespace game {

class AbstractBoard;

// Shows a kind of piece, and after every move the next kind. At its third hit it turns three fruit into the
// kind that it shows. Its data is the number of its record in the level's data: {"type": "cherry_bomb",
// "id": 1, "objects": [entries]}.
class CherryBombObject : public PieceClass {
public:
    struct SpawnEntry {
        rt::Name types;  // "row_breaker,x_breaker": each fruit becomes one of these
        PieceData data;
        rt::Name asset;  // its icon
    };
    static SpawnEntry entryOnShow(const PieceLook& bomb, const AbstractBoard&);
    static bool throwsBlockers(const GameObject& bomb);  // judged by what it shows now

    void setData(GameObject&, PieceData) const override;
    void doExplode(GameObject&, rt::Name source) const override;
    void onExplode(GameObject&, GameObject& source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
