#pragma once
#include "data/Random.h"
#include "runtime/core/Object.h"
#include "runtime/display/Geometry.h"

#include <optional>

namespace game {

class ParticleEmitter;

// One picture with a short life. Its speed is per step, whatever the length of a step; its age is in seconds.
// ParticleSettings explains the fields.
struct Particle {
    struct Pose {
        rt::Point at;
        float scaleX, scaleY, rotation, alpha;
    };

    void setRotationVars(rt::Random&);  // call it after setting velocity, veloRotation and forceRotation
    void setFinalTarget(rt::Point, float attraction = 0.1f);
    void update(float seconds, rt::Random&);
    bool dead() const { return life >= lifeMax; }

    // How it looks between two steps. `share` is the part of the next step that has already passed.
    Pose pose(float share = 0, float stepSeconds = 0) const;

    int key = 0;
    rt::Size textureSize;
    rt::Point position, velocity;
    float sclx = 1, scly = 1;
    float stretchx = 1, stretchy = 1;
    float life = 0, lifeMax = 5;
    float birth = 0.3f, death = 0.7f;
    bool alphaScaleBirth = true, alphaScaleDeath = true;

    float gravity = 0;
    float jitter = 0, jitterRange = 0, jitterSpeed = 0, jitterDamp = 1;
    bool jitterAlt = true;
    rt::Point target;  // ignored if either coordinate is 0
    float attractionDelay = 0;

    float rotation = 0, veloRotation = 1, forceRotation = 0;

    rt::Color tint = rt::WHITE;
    bool additive = false;
    int recursiveDepth = 0;
    rt::Ref<ParticleEmitter> originalEmitter;

private:
    float size() const { return std::max(textureSize.width * sclx, textureSize.height * scly); }
    bool spins() const { return std::abs(veloRotation) >= 2; }
    float opacityAt(float lifeRatio) const;
    void wander(rt::Random&);
    void steer();
    void pullToFinalTarget();
    void turn();

    int _targetsDrawn = 0;
    std::optional<rt::Point> _finalTarget;
    float _attraction = 0;
    float _distance = 0;  // to the final target, once that pulls
    bool _returns = false;
};

}  // namespace game
