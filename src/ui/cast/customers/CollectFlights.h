#pragma once
#include "board/model/PieceLook.h"
#include "runtime/display/Container.h"

namespace game {

class ObjectiveView;
class ParticleField;

// The pieces on their way from the board to whoever collects them, with their trails.
class CollectFlights : public rt::Container {
public:
    struct Collected {
        PieceLook piece;
        rt::Name target;  // the texture of what was counted: the piece, or the cage round it
        rt::Point start;  // on the stage
        double offset;    // seconds until the piece pops

        // Where it is thrown instead, and how long it may take.
        std::optional<rt::Point> mark;
        double secondsToMark = 0;
    };

    // `rig` is the character by whom some pieces choose their trails.
    explicit CollectFlights(rt::Name rig) : _rig(rig) {}

    // Whether or not anything can be shown, the view hears of it exactly once, unless it has left by then.
    void collectObject(const Collected&, ObjectiveView&);
    void callOff(const ObjectiveView&);  // whatever is still on its way there, or waits on the counter

    ParticleField& particleField() const { return *_particles; }

private:
    void build() override;

    rt::Name _rig;
    ParticleField* _particles = nullptr;
    rt::Container* _ribbons = nullptr;
};

}  // namespace game
