#pragma once
#include "board/model/GameObject.h"

namespace game {

// Hatches into a snail after as many moves as its data says, unless it is broken first. A coloured shell
// breaks in a match of its colour, any other shell by a match beside it, and both kinds by a line breaker,
// the mallet or a double rainbow.
class SnailShellObject : public PieceClass {
public:
    void setData(GameObject&, PieceData) const override;
    void explode(GameObject&, const Hit&) const override;
    void doExplode(GameObject&, rt::Name source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

// Every few moves it turns a fruit into a shell of its own colour, while there are not too many snails. Its
// data is {"turnsToSpawn": 3, "maxSnailAmount": [1]}.
class SnailShellObjectSpawn : public PieceClass {
public:
    void setData(GameObject&, PieceData) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
