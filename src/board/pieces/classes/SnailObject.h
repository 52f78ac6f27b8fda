#pragma once
#include "board/model/GameObject.h"

namespace game {

// A snail is a chain of pieces that share a numericId: a head, any length of body, and a tail. After every
// move the head eats a fruit beside it, and the snail is one longer. If the head breaks, the whole snail
// breaks. If another part breaks, both halves live on.
class SnailObject : public PieceClass {
public:
    static bool isSnail(const GameObject&);
    static bool isLong(const GameObject&);  // the snail has other parts

    void setData(GameObject&, PieceData) const override;
    void doExplode(GameObject&, rt::Name source) const override;
    void doViewExplode(GameObject&) const override;
    void onNeighborExploded(GameObject&, GameObject& source, rt::Name sourceId) const override;
    bool listens() const override { return true; }
};

class SnailHeadObject : public SnailObject {
public:
    static void pickInitialDirection(GameObject& head);  // a new snail faces the cell of its first meal

    void create(GameObject&, const CreateData&) const override;
    void explode(GameObject&, const Hit&) const override;
    void hear(GameObject&, Moment) const override;
};

class SnailBodyObject : public SnailObject {
public:
    void explode(GameObject&, const Hit&) const override;
    void hear(GameObject&, Moment) const override;
};

// A tail is a body with nothing behind it.
using SnailTailObject = SnailBodyObject;

}  // namespace game
