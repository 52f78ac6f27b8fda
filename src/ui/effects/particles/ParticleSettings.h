#pragma once
#include "data/Record.h"
#include "runtime/display/Geometry.h"

#include <string>
#include <vector>

namespace game {

// The settings of a preset in content/particles. Places are in pixels, times in seconds, angles in radians,
// and speeds in pixels per STEP of the field. "In sizes" means in multiples of the particle's longer side.
//
// A deviation (Dev, Var, Variance) is a share of its average: lifeAvg 5 with lifeDev 0.4 gives 4 to 6
// seconds. Only posDev is in pixels (10 gives up to 5 to either side), and veloDirectionVariance in radians.
struct ParticleSettings {
    static constexpr float NO_PREVIOUS = -9999;

    std::vector<rt::Name> key;  // textures; each particle takes one at random
    rt::Color tint = rt::WHITE;
    rt::Name blendMode = "normal";  // or "add"

    // Where
    float x = 0, y = 0;
    float xPrev = NO_PREVIOUS, yPrev = 0;
    float posDev = 0;
    float x2 = 0, y2 = 0;       // a line's second end
    std::string bezierEmitter;  // a path's control points, "x,y>x,y"
    float outerRadius = 0, innerRadius = 0;

    // When and how many
    int forceCount = 1;  // number of particles in a burst
    float spawnDelay = 1;
    float pause = 0, duration = 0;  // emits for `duration`, rests for `pause`
    int recursiveDepth = 0;         // how many generations of particles burst again as they die

    // Over the life of a particle
    float lifeAvg = 5, lifeDev = 0;
    float birth = 0.3f, death = 0.7f;  // shares of its life: fades in until birth, fades out from death
    float scaleAvg = 1, scaleDev = 0;
    float stretchx = 1, stretchy = 1;
    bool alphaScaleBirth = true, alphaScaleDeath = true;  // it grows and shrinks as it fades
    std::string bezierScale, bezierAlpha;                 // control values, "0,1,0"

    // Motion
    float veloMagnitude = 0, veloMagnitudeVariance = 0;
    float veloDirection = 0, veloDirectionVariance = 0;
    bool circularVelocity = false;  // on a path: particles fly in all directions, not along the path
    float gravity = 0;              // added to the speed at each step, in sizes
    float forceRotation = 0;
    float veloRotation = 1;  // 0: a random angle; 1: along its course; from 2 up: degrees of spin per step

    // Steering
    float jitter = 0, jitterRange = 0;  // how many random points it heads for; how far off, in sizes
    float jitterSpeed = 0;
    float jitterDamp = 1;   // share of the speed that is left after a step
    bool jitterAlt = true;  // true: an even pull; false: a pull that grows with the distance
    float targetX = 0, targetY = 0;
    float finalAttraction = 0;
    bool allowOvershoot = false;
    float attractionDelay = 0, attractionDelayVar = 0;

    static const rt::FieldList& fields();
};

}  // namespace game
