#pragma once
#include "board/model/PieceLook.h"
#include "runtime/display/Container.h"

namespace game {

class ObjectiveView;
class ParticleField;

// Pieces that fly, with their trails, from the board to the character who collects them.
class CollectFlights : public rt::Container {
public:
    struct Collected {
        PieceLook piece;
        rt::Name target;  // texture of what was counted: the piece, or its cover, such as a cage
        rt::Point start;  // on the stage
        double offset;    // seconds until the piece bursts

        // If the piece is thrown at a fire: where the fire is on the stage, and how long the throw takes.
        std::optional<rt::Point> mark;
        double secondsToMark = 0;
    };

    // `rig`: the character's armature; some pieces choose their trails by it.
    explicit CollectFlights(rt::Name rig) : _rig(rig) {}

    // Calls the view's animateObjectCollected when the piece lands, even if the piece has no picture. If the
    // view has left by then, nothing is called.
    void collectObject(const Collected&, ObjectiveView&);
    void callOff(const ObjectiveView&);  // removes what still flies to that view, or waits on the counter

    ParticleField& particleField() const { return *_particles; }

private:
    void build() override;

    rt::Name _rig;
    ParticleField* _particles = nullptr;
    rt::Container* _ribbons = nullptr;
};

}  // namespace game
