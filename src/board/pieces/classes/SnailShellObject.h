#pragma once
#include "board/model/GameObject.h"

namespace game {

// Hatches into a snail after as many moves as its data says, unless it is broken first. A coloured shell
// breaks in a match of its colour, or by a bomb, an X breaker or a rainbow. Any other shell breaks by a match
// beside it or by a rocket. Both kinds break by a line breaker, the mallet or a double rainbow.
class SnailShellObject : public PieceClass {
public:
    void setData(GameObject&, PieceData) const override;
    void explode(GameObject&, const Hit&) const override;
    void doExplode(GameObject&, rt::Name source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

// Every few moves the spawner turns a fruit into a shell of the spawner's colour, while there are not too
// many snails. Its data is {"turnsToSpawn": 3, "maxSnailAmount": [1]}.
class SnailShellObjectSpawn : public PieceClass {
public:
    void setData(GameObject&, PieceData) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
