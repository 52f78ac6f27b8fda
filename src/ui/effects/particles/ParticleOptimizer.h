#pragma once
#include "runtime/core/Object.h"

#include <map>
#include <string>

namespace game {

class ParticleField;

// Counts the new particles of a level for which no room was reserved in the ParticleField. The next level
// reserves room for at least as many.
class ParticleOptimizer : public rt::Object {
public:
    using Counts = std::map<std::string, int>;  // by texture

    explicit ParticleOptimizer(ParticleField& watched);

    void optimizeParticles();  // saves each count that is larger than the saved one, then starts again at 0
    static Counts storedCounts();

    Counts particlesCreated;  // only those for which no room was reserved
};

}  // namespace game
