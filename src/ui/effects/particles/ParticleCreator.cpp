#include "ui/effects/particles/ParticleCreator.h"

#include "services/Singleton.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

void ParticleCreator::initParticles() {
    if (_field) return;
    _field = &add<ParticleField>();
    Singleton::particleEffects().initField(*_field, PARTICLE_TEXTURES);
    Singleton::particleEffects().activatePresetEffects(*_field, {}, {"boosterTrail"});
    _field->run(ParticleField::POPUP);
}

void ParticleCreator::executePresetEffects() {
    initParticles();
    Singleton::particleEffects().executePresetEffects(*_field, {}, EXPLODE_KEYS);
}

}  // namespace game
