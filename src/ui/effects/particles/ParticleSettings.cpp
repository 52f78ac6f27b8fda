#include "ui/effects/particles/ParticleSettings.h"

namespace game {

const rt::FieldList& ParticleSettings::fields() {
    using S = ParticleSettings;
    static const rt::FieldList list{
        {"key", &S::key},
        {"tint", &S::tint},
        {"blendMode", &S::blendMode},
        {"x", &S::x},
        {"y", &S::y},
        {"xPrev", &S::xPrev},
        {"yPrev", &S::yPrev},
        {"posDev", &S::posDev},
        {"x2", &S::x2},
        {"y2", &S::y2},
        {"bezierEmitter", &S::bezierEmitter},
        {"outerRadius", &S::outerRadius},
        {"innerRadius", &S::innerRadius},
        {"forceCount", &S::forceCount},
        {"spawnDelay", &S::spawnDelay},
        {"pause", &S::pause},
        {"duration", &S::duration},
        {"recursiveDepth", &S::recursiveDepth},
        {"lifeAvg", &S::lifeAvg},
        {"lifeDev", &S::lifeDev},
        {"birth", &S::birth},
        {"death", &S::death},
        {"scaleAvg", &S::scaleAvg},
        {"scaleDev", &S::scaleDev},
        {"stretchx", &S::stretchx},
        {"stretchy", &S::stretchy},
        {"alphaScaleBirth", &S::alphaScaleBirth},
        {"alphaScaleDeath", &S::alphaScaleDeath},
        {"bezierScale", &S::bezierScale},
        {"bezierAlpha", &S::bezierAlpha},
        {"veloMagnitude", &S::veloMagnitude},
        {"veloMagnitudeVariance", &S::veloMagnitudeVariance},
        {"veloDirection", &S::veloDirection},
        {"veloDirectionVariance", &S::veloDirectionVariance},
        {"circularVelocity", &S::circularVelocity},
        {"gravity", &S::gravity},
        {"forceRotation", &S::forceRotation},
        {"veloRotation", &S::veloRotation},
        {"jitter", &S::jitter},
        {"jitterRange", &S::jitterRange},
        {"jitterSpeed", &S::jitterSpeed},
        {"jitterDamp", &S::jitterDamp},
        {"jitterAlt", &S::jitterAlt},
        {"targetX", &S::targetX},
        {"targetY", &S::targetY},
        {"finalAttraction", &S::finalAttraction},
        {"allowOvershoot", &S::allowOvershoot},
        {"attractionDelay", &S::attractionDelay},
        {"attractionDelayVar", &S::attractionDelayVar},
    };
    return list;
}

}  // namespace game
