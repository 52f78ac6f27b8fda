#include "ui/effects/particles/ParticleOptimizer.h"

#include "services/Singleton.h"
#include "services/player/LocalPersist.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {

ParticleOptimizer::ParticleOptimizer(ParticleField& watched) {
    on(watched, PARTICLE_CREATED, [this](rt::Name texture) { ++particlesCreated[texture.text()]; });
}

void ParticleOptimizer::optimizeParticles() {
    if (particlesCreated.empty()) return;
    LocalData local = Singleton::localPersist().localData();
    for (const auto& [texture, count] : std::exchange(particlesCreated, {})) {
        int& stored = local.particleOptimizer[texture];
        stored = std::max(stored, count);
    }
    Singleton::localPersist().setLocalData(local);
}

ParticleOptimizer::Counts ParticleOptimizer::storedCounts() {
    return Singleton::localPersist().localData().particleOptimizer;
}

}  // namespace game
