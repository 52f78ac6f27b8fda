#include "ui/effects/particles/Particle.h"

#include "ui/effects/particles/ParticleEmitter.h"

namespace game {
namespace {

constexpr float Epsilon = 0.001f;
constexpr float SMALLEST_SCALE = 0.05f;

rt::Point unit(rt::Point way) {
    return way * (1 / std::max(way.length(), Epsilon));
}

}  // namespace

void Particle::setRotationVars(rt::Random& random) {
    if (spins() || forceRotation != 0)
        rotation = forceRotation;
    else
        rotation = veloRotation > 0 ? velocity.angle() : float(random.between(0, 2 * rt::PI));
}

void Particle::setFinalTarget(rt::Point point, float attraction) {
    _finalTarget = point;
    _attraction = attraction;
}

void Particle::update(float seconds, rt::Random& random) {
    life += seconds;
    wander(random);
    steer();
    pullToFinalTarget();
    velocity.y += gravity * size();
    velocity = velocity * jitterDamp;
    position = position + velocity;
    turn();
}

void Particle::wander(rt::Random& random) {
    if (_targetsDrawn >= jitter || _targetsDrawn / jitter > life / lifeMax) return;
    ++_targetsDrawn;
    const rt::Point offset{float(random.uniform()) - 0.5f, float(random.uniform()) - 0.5f};
    target = position + offset * (jitterRange * size());
}

void Particle::steer() {
    if (target.x == 0 || target.y == 0) return;
    const rt::Point way = target - position;
    velocity = velocity + (jitterAlt ? unit(way) * size() : way) * jitterSpeed;
}

// The particle may still be flying away when the pull begins. Once it has turned back, it dies as soon as it
// moves away from the target again.
void Particle::pullToFinalTarget() {
    if (!_finalTarget || life <= attractionDelay) return;
    const rt::Point way = *_finalTarget - position;
    velocity = velocity + unit(way) * (_attraction * size());
    const float distance = way.length();
    if (distance < _distance)
        _returns = true;
    else if (_returns)
        life = lifeMax + 1;
    _distance = distance;
}

void Particle::turn() {
    if (spins()) {
        rotation += rt::radians(veloRotation);
    } else if (forceRotation == 0 && veloRotation != 0) {
        const float shortestTurn = std::remainder(velocity.angle() - rotation, 2 * rt::PI);
        rotation += shortestTurn * veloRotation;
    }
}

float Particle::opacityAt(float ratio) const {
    if (ratio < birth) return ratio / birth;
    if (ratio < death || death >= 1) return 1;
    return (1 - ratio) / (1 - death);
}

Particle::Pose Particle::pose(float share, float stepSeconds) const {
    const float ratio = lifeMax > 0 ? std::min(1.f, (life + share * stepSeconds) / lifeMax) : 1;
    const float opacity = opacityAt(ratio);
    const ParticleEmitter* emitter = originalEmitter.get();

    float scale = 1;
    if (emitter && emitter->hasBezScale())
        scale = emitter->getBezierScale(ratio);
    else if ((alphaScaleBirth && ratio < birth) || (alphaScaleDeath && ratio >= death))
        scale = std::max(SMALLEST_SCALE, opacity);

    const rt::Point nextVelocity = (velocity + rt::Point{0, gravity * size()}) * jitterDamp;
    const float alpha = emitter && emitter->hasBezAlpha() ? emitter->getBezierAlpha(ratio) : opacity;
    return {.at = position + nextVelocity * share,
            .scaleX = sclx * scale * (1 + (stretchx - 1) * ratio),
            .scaleY = scly * scale * (1 + (stretchy - 1) * ratio),
            .rotation = spins() ? rotation + rt::radians(veloRotation) * share : rotation,
            .alpha = std::clamp(alpha, 0.f, 1.f)};
}

}  // namespace game
