#include "ui/effects/particles/ParticleBezierEffect.h"

#include "runtime/clock/Tween.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"

namespace game {

void ParticleBezierEffect::init(ParticleField& field, rt::Name key, const BezierRun& run) {
    _emitter = Singleton::particleEffects().getPresetAdvanceEmitter(key);
    if (!_emitter) return;
    _emitter->setBezierArray(run.coords);
    if (run.color != 0) _emitter->tint = run.color;
    if (run.period <= 0) return _emitter->emitForce(field);

    _bezSegment = run.segment;
    _bezTStart = -_bezSegment;
    updateBezRange();
    field.addEmitter(_emitter);
    tween(run.period)
        .number(_bezTStart, 1)
        .ease(rt::ease::Linear)
        .onUpdate([this] { updateBezRange(); })
        .then([this] { _emitter->leaveField(); });
}

ParticleBezierEffectPool& ParticleBezierEffectPool::instance() {
    return Singleton::servicesManager().getService<ParticleBezierEffectPool>();
}

void ParticleBezierEffectPool::create(ParticleField& field, rt::Name key, const BezierRun& run) {
    if (_idle.empty()) store(rt::make<ParticleBezierEffect>());
    const auto effect = std::move(_idle.back());
    _idle.pop_back();
    effect->init(field, key, run);
    after(run.period + 1, [this, effect] { store(effect); });
}

void ParticleBezierEffectPool::createMulti(ParticleField& field, PresetKeys keys, const BezierRun& run) {
    for (const rt::Name key : keys) create(field, key, run);
}

}  // namespace game
