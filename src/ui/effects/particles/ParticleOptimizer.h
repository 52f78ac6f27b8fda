#pragma once
#include "runtime/core/Object.h"

#include <map>
#include <string>

namespace game {

class ParticleField;

// Counts how many particles a level needs, so that the next level starts with room for them.
class ParticleOptimizer : public rt::Object {
public:
    using Counts = std::map<std::string, int>;  // by texture

    explicit ParticleOptimizer(ParticleField& watched);

    void optimizeParticles();  // saves the largest count of each texture so far, then starts again at 0
    static Counts storedCounts();

    Counts particlesCreated;  // particles that exceeded the field's pool
};

}  // namespace game
