#pragma once
#include "runtime/rig/Armature.h"

namespace rt {

// Advances many armatures together. It keeps none of them alive: one that has ended just drops out.
class WorldClock {
public:
    void add(Armature&);
    void remove(const Armature&);
    bool contains(const Armature&) const;

    void advance(double seconds);  // one that is added meanwhile waits for the next call

private:
    std::vector<Weak<Armature>> _armatures;
};

}  // namespace rt
