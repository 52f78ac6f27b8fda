#include "ui/effects/particles/ParticleField.h"

#include "runtime/clock/FrameClock.h"
#include "runtime/paint/Painter.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/DevicePerformanceCapabilities.h"

namespace game {
namespace {

// A limit, because a preset's particles may multiply as they die.
constexpr std::size_t MOST_PARTICLES = 8000;

}  // namespace

ParticleField::ParticleField() : _commons(&ParticleCommons::instance()) {
    setTouchable(false);
    const auto features = BootstrapConfig::getFeaturesConfig();
    if (!features) return;
    const float limiter = float(features->particle_spawn_ratio_limiter);
    _commons->forceSpawn = features->particle_force_spawn;
    _commons->spawnRatioLimiter = std::isfinite(limiter) ? limiter : ParticleCommons::DEFAULT_LIMITER;
}

ParticleField::~ParticleField() {
    for (const auto& emitter : _emitters) emitter->_parentField = nullptr;
}

void ParticleField::run(Pace pace) {
    stop();
    _pace = pace;
    _running.everyFrame([this](double seconds) { advance(seconds); });
}

// Takes at most one step a frame. After a late frame, the missed steps are left out.
void ParticleField::advance(double seconds) {
    _sinceStep += seconds + rt::TIME_TOLERANCE;
    if (_sinceStep < _pace.period) return;
    _sinceStep = seconds > _pace.period ? 0 : _sinceStep - _pace.period;
    onEnterFrame(_pace.step, _offset);
}

void ParticleField::onEnterFrame(float seconds, rt::Point offset) {
    _offset = offset;
    emit(seconds);
    _commons->countStep(seconds);
    advanceParticles(seconds);
}

void ParticleField::emit(float seconds) {
    for (std::size_t i = 0; i < _emitters.size();) {
        ParticleEmitter& emitter = *_emitters[i];
        const bool stays = emitter.keepUpWithLeader(*this);
        if (!stays) {
            removeEmitter(emitter);
            continue;
        }
        emitter.emit(*this, seconds);
        emitter.jumpTo(emitter.position());
        ++i;
    }
}

// A dying particle may add others, which are advanced in the same pass.
void ParticleField::advanceParticles(float seconds) {
    for (std::size_t i = 0; i < _particles.size(); ++i) {
        _particles[i].update(seconds, random());
        if (_particles[i].dead() && _particles[i].recursiveDepth > 0) burstWhereItDied(_particles[i]);
    }
    _pooled += int(std::erase_if(_particles, [](const Particle& particle) { return particle.dead(); }));
}

void ParticleField::burstWhereItDied(const Particle& particle) {
    const rt::Ref<ParticleEmitter> emitter = particle.originalEmitter;
    if (!emitter) return;
    const rt::Point home = emitter->position();
    emitter->moveTo(particle.position);
    emitter->emitForce(*this, {.depth = particle.recursiveDepth - 1});
    emitter->moveTo(home);
}

void ParticleField::addKey(rt::Name key, rt::Name textureName, int initialPoolCount) {
    _commons->add(key, textureName);
    _pooled = std::clamp(_pooled + std::max(0, initialPoolCount), 0, int(MOST_PARTICLES));
    const std::size_t needed = _particles.size() + _pooled;
    if (needed > _particles.capacity()) _particles.reserve(std::max(needed, 2 * _particles.capacity()));
}

void ParticleField::addEmitter(rt::Ref<ParticleEmitter> emitter) {
    if (emitter->_parentField != this) emitter->leaveField();
    emitter->_parentField = this;
    _emitters.push_back(std::move(emitter));
}

void ParticleField::addEmitters(std::span<const rt::Ref<ParticleEmitter>> emitters) {
    for (const auto& emitter : emitters) addEmitter(emitter);
}

void ParticleField::removeEmitter(ParticleEmitter& emitter) {
    const auto found = std::ranges::find(_emitters, &emitter, &rt::Ref<ParticleEmitter>::get);
    if (found == _emitters.end()) return;
    emitter._parentField = nullptr;
    _emitters.erase(found);
}

void ParticleField::removeEmitters(std::span<const rt::Ref<ParticleEmitter>> emitters) {
    for (const auto& emitter : emitters) removeEmitter(*emitter);
}

void ParticleField::removeEmitters() {
    _waitingBursts.end();
    while (!_emitters.empty()) removeEmitter(*_emitters.front());
}

bool ParticleField::containsEmitter(const ParticleEmitter& emitter) const {
    return std::ranges::count(_emitters, &emitter, &rt::Ref<ParticleEmitter>::get) > 0;
}

void ParticleField::move(rt::Point to) {
    for (const auto& emitter : _emitters) emitter->moveTo(to);
}

void ParticleField::moveRelative(rt::Point to, rt::Point from) {
    for (const auto& emitter : _emitters) emitter->moveTo(emitter->position() + to - from);
}

void ParticleField::burst(rt::Ref<ParticleEmitter> emitter, rt::Point at, double delay) {
    if (delay > 0) {
        _waitingBursts.after(delay, [this, emitter, at] { burst(emitter, at); });
        return;
    }
    emitter->moveTo(at);
    emitter->emitForce(*this);
}

Particle* ParticleField::spawn(int key) {
    if (key < 0 || key >= _commons->keyCount() || _particles.size() >= MOST_PARTICLES) return nullptr;
    if (dispensable && !Singleton::devicePerformanceCapabilities().PARTICLES_ENABLED) return nullptr;
    if (_pooled > 0)
        --_pooled;
    else
        send(PARTICLE_CREATED, _commons->textureName(key));
    Particle& particle = _particles.emplace_back();
    particle.key = key;
    particle.textureSize = _commons->fetchTexture(key).size();
    return &particle;
}

void ParticleField::removeParticles() {
    _particles.clear();
    _pooled = 0;
}

void ParticleField::draw(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look) {
    const rt::Matrix shifted = toScreen * rt::Matrix::translation(_offset);
    rt::Look glowing = look;
    glowing.blend = forceRenderModeScreen ? rt::BlendMode::Screen : rt::BlendMode::Add;
    drawParticles(painter, shifted, look, false);
    drawParticles(painter, shifted, glowing, true);
    Container::draw(painter, toScreen, look);
}

void ParticleField::drawParticles(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look,
                                  bool additive) const {
    const float share = float(_sinceStep / _pace.period);
    for (const Particle& particle : _particles) {
        if (particle.additive != additive || particle.dead()) continue;
        const Particle::Pose pose = particle.pose(share, _pace.step);
        if (pose.alpha <= 0) continue;
        const rt::Point middle{particle.textureSize.width / 2, particle.textureSize.height / 2};
        const auto placed = rt::Matrix::placing(pose.at, middle, pose.scaleX, pose.scaleY, pose.rotation);
        painter.image(_commons->texture(particle.key), toScreen * placed,
                      look * rt::Look{pose.alpha, particle.tint, rt::BlendMode::Inherit});
    }
}

}  // namespace game
