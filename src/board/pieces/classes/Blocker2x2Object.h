#pragma once
#include "board/model/GameObject.h"

namespace game {

// A blocker over two by two cells. The top left piece is the master, and its data is the number of hits that
// the block takes. The three others hand their hits on to it.
class Blocker2x2Object : public PieceClass {
public:
    static bool isBlocker(const GameObject&);
    static bool isMaster(const GameObject& piece) { return piece.data().asInt() > 0; }
    static GameObject* findMaster(GameObject&);
    static int getRemainingCount(const GameObject& master) { return std::max(0, master.layerCount()); }
    static void disposeAll(GameObject&);

    void setData(GameObject&, PieceData) const override;
    void explode(GameObject&, const Hit&) const override;
    void onExplode(GameObject&, GameObject& source) const override;

protected:
    using Block = FixedList<GameObject*, 4>;

    static Block findAll(GameObject& master);  // the master comes first
    static void showHitOrExplodeAll(GameObject& master);
};

// Each hit on the block calls `explode` on the components of the master (see PieceHooks.h).
class DonutObject : public Blocker2x2Object {
public:
    void doExplode(GameObject&, rt::Name source) const override;
};

// Each hit on the block calls `explode` on the components of the three other pieces, not on the master's.
class BrowniePlateObject : public Blocker2x2Object {
public:
    void doExplode(GameObject&, rt::Name source) const override;
};

}  // namespace game
