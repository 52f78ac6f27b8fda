#pragma once
#include "board/model/GameObject.h"

#include <optional>

namespace game {

class AbstractBoard;

// Every few moves it throws molecules onto pieces, and draws from its pool what each piece will turn into.
// Nothing can break the machine.
// Its data: {"fireMolecule": 3, "startTransMachineAt": 0, "moleculesToSpawn": 1, "startMoleculeAt": 1,
// "moleculeExplodeAt": 4, "showRandomItem": false, "gameObjectData": [entries of the pool]}.
class TransMachineObject : public PieceClass {
public:
    static constexpr int FIRE_MOLECULES_EVERY_TURN = 10;  // the default of fireInterval
    static constexpr double BLINK_SECONDS = 0.65, FLIGHT_SECONDS = 0.6;
    static constexpr rt::Name TRANS_MACHINE_OBJECTS_WITH_COLOR[]{
        "match_object", "row_breaker", "column_breaker", "bomb_breaker",
        "x_breaker",    "butterfly",   "path_gems",      "snail_shell"};

    static GameObject* find(const AbstractBoard&);  // the first machine, or null
    static int fireInterval(const AbstractBoard&);  // in moves, the same for all machines
    static int transMachineState(const GameObject& machine) { return machine.state.turnCount; }  // countdown
    static bool showRandomPiece(PieceData machine) { return machine["showRandomItem"].asBool(); }
    static int moleculeExplodeAt(PieceData machine) { return machine["moleculeExplodeAt"].asInt(4); }
    static int muffinLayer(PieceData machine);                                 // layers of muffins it makes
    static const GameObjectDef* setConvertedPiece(const GameObject& machine);  // random; null without a pool

    // For the tutorial: counts down as if the player had moved. Returns the target's cell if the machine now
    // throws a molecule. After that throw, further calls do nothing.
    static std::optional<Cell> fireMoleculeFTUE(GameObject& machine);

    void create(GameObject&, const CreateData&) const override;
    void setData(GameObject&, PieceData) const override;
    void explode(GameObject&, const Hit&) const override {}
    void onExplode(GameObject&, GameObject&) const override {}
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

// When the level begins, puts a molecule on the piece in the same cell. Its data is the molecule's charge.
class MoleculeSpawnObject : public PieceClass {
public:
    void setData(GameObject&, PieceData) const override;
};

}  // namespace game
