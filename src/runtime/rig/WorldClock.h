#pragma once
#include "runtime/rig/Armature.h"

namespace rt {

// Advances many armatures together. It does not keep them alive, and forgets those that have ended.
class WorldClock {
public:
    void add(Armature&);
    void remove(const Armature&);
    bool contains(const Armature&) const;

    void advance(double seconds);  // an armature that is added meanwhile waits for the next call

private:
    std::vector<Weak<Armature>> _armatures;
};

}  // namespace rt
