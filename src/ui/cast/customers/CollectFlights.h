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
        rt::Name target;  // the texture of what was counted: the piece, or the cage round it
        rt::Point start;  // on the stage
        double offset;    // seconds until the piece bursts

        // If the piece is thrown elsewhere: the target, and how long the throw may take.
        std::optional<rt::Point> mark;
        double secondsToMark = 0;
    };

    // `rig`: the character's armature; some pieces choose their trails by it.
    explicit CollectFlights(rt::Name rig) : _rig(rig) {}

    // Calls the view's animateObjectCollected exactly once, even if there is no picture to show. If the view
    // has left before the piece arrives, nothing is called.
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
