#pragma once
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

struct BezierRun {
    double period = 0;  // seconds from one end of the path to the other; 0: one burst over the whole path
    std::span<const rt::Point> coords;
    rt::Color color = 0;  // 0: the preset's own
    float segment = 1;    // share of the path that emits at once; 0: a single point
};

// Runs a path preset from one end of a Bezier path to the other.
class ParticleBezierEffect : public rt::Object {
public:
    void init(ParticleField&, rt::Name key, const BezierRun&);

private:
    void updateBezRange() { _emitter->setBezierRange(_bezTStart, _bezTStart + _bezSegment); }

    float _bezTStart = 0, _bezSegment = 1;
    rt::Ref<ParticleAdvanceEmitter> _emitter;
};

class ParticleBezierEffectPool : public rt::Object {
public:
    static constexpr rt::Name NAME = "ParticleBezierEffectPool";
    static ParticleBezierEffectPool& instance();

    void create(ParticleField&, rt::Name key, const BezierRun&);
    void createMulti(ParticleField&, PresetKeys, const BezierRun&);
    void store(rt::Ref<ParticleBezierEffect> effect) { _idle.push_back(std::move(effect)); }
    int idleCount() const { return int(_idle.size()); }

private:
    std::vector<rt::Ref<ParticleBezierEffect>> _idle;
};

}  // namespace game
