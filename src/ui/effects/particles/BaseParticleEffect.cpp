#include "ui/effects/particles/BaseParticleEffect.h"

#include "services/Singleton.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

BaseParticleEffect::BaseParticleEffect(double duration, std::vector<rt::Name> textures)
    : _duration(duration), _textures(std::move(textures)) {}

void BaseParticleEffect::build() {
    Container::build();
    setTouchable(false);
    createParticles();
}

void BaseParticleEffect::createParticles() {
    _field = &add<ParticleField>();
    Singleton::particleEffects().initField(*_field, _textures);
}

void BaseParticleEffect::runParticles() {
    _field->run(ParticleField::CELEBRATION);
    after(_duration, [this] { dispose(); });
}

}  // namespace game
