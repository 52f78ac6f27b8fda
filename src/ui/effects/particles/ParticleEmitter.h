#pragma once
#include "runtime/clock/Ease.h"
#include "runtime/core/Object.h"
#include "ui/effects/particles/BezierCurve.h"
#include "ui/effects/particles/ParticleSettings.h"

#include <optional>

namespace rt {
class DisplayObject;
class Random;
}  // namespace rt

namespace game {

class ParticleField;
struct Particle;

// Decides where, when and how particles appear: continuously while it is in a field, or all at once in a
// burst. This class spawns at a point. If the point moves, it also spawns along the way.
class ParticleEmitter : public rt::Object, public ParticleSettings {
public:
    enum class Kind { Point, Line, Path };
    struct Burst {
        int count = 0;               // 0 means forceCount
        std::optional<int> key{};    // index of a texture key; if empty, one of the emitter's at random
        std::optional<int> depth{};  // if empty, recursiveDepth for Kind::Point, and 0 for the other kinds
    };

    explicit ParticleEmitter(const ParticleSettings& settings = {}, rt::Name preset = {});

    void emit(ParticleField&, float seconds);
    void emitForce(ParticleField&, Burst);
    void emitForce(ParticleField& field) { emitForce(field, {}); }

    rt::Point position() const { return {x, y}; }
    void moveTo(rt::Point);  // with a trail
    void jumpTo(rt::Point);  // without a trail
    void travelTo(rt::Point, double seconds, rt::Ease = rt::ease::QuadOut);
    // Follows the leader's pivot, and leaves its field when the leader leaves the display.
    void follow(rt::DisplayObject& leader, rt::Point offset = {});
    void leaveField();
    void leaveFieldAfter(double seconds);

    void setJitter(float count = 0, float range = 0, float speed = 0, float damp = 0, bool alt = true);
    void setVelocity(float magnitude = 0, float variance = 0, float angle = 0, float range = 0);
    void setFinalTarget(rt::Point, float attraction = 0.1f, float delay = 0, float delayVar = 0);

    void clearKey() { _keys.reset(); }  // call it after changing `key`
    int getRandomKey(ParticleField&);

    bool hasBezScale() const { return !_scale.curve.empty(); }
    bool hasBezAlpha() const { return !_alpha.curve.empty(); }
    float getBezierScale(float lifeRatio) const { return _scale.curve.getBezier(lifeRatio); }
    float getBezierAlpha(float lifeRatio) const { return _alpha.curve.getBezier(lifeRatio); }

    virtual Kind kind() const { return Kind::Point; }
    rt::Name preset() const { return _preset; }  // name of the preset that it was made from
    ParticleField* parentField() const { return _parentField; }

    static float randomDeviation(float average, float share, rt::Random&);
    static float randomDeviation2(float average, float range, rt::Random&);

protected:
    enum class Occasion { Flow, Burst };
    struct Origin {
        rt::Point at;
        float direction = 0;  // added to veloDirection
    };

    virtual bool prepareToSpawn() { return true; }
    virtual Origin chooseOrigin(Occasion, rt::Random&) const;

    static std::vector<float> numbersIn(std::string_view commaSeparated);

private:
    friend class ParticleField;
    struct WrittenCurve {
        std::string text;
        BezierCurve<float> curve;

        void refresh(const std::string& newText);
    };

    bool keepUpWithLeader(const ParticleField&);
    bool resting() const;
    void spawnOne(ParticleField&, Occasion, int textureKey, int depth);
    void setSteering(Particle&, rt::Random&) const;

    rt::Name _preset;
    ParticleField* _parentField = nullptr;
    std::optional<rt::Weak<rt::DisplayObject>> _leader;
    rt::Point _leaderOffset;
    std::optional<rt::Point> _finalTarget;
    std::optional<std::vector<int>> _keys;
    WrittenCurve _scale, _alpha;
    double _elapsed = 0, _nextSpawn = 0;
};

// Spawns anywhere between (x, y) and (x2, y2).
class ParticleLineEmitter : public ParticleEmitter {
public:
    explicit ParticleLineEmitter(const ParticleSettings& settings = {}, rt::Name preset = {});

    Kind kind() const override { return Kind::Line; }
    void setEnds(rt::Point first, rt::Point second);

private:
    Origin chooseOrigin(Occasion, rt::Random&) const override;
};

// Spawns along a Bezier path, with velocities that follow it.
class ParticleAdvanceEmitter : public ParticleEmitter {
public:
    using ParticleEmitter::ParticleEmitter;

    Kind kind() const override { return Kind::Path; }
    void setBezierArray(std::span<const rt::Point> controls);  // replaces bezierEmitter
    void setBezierRange(float start, float end);
    bool hasBezEmitter() const { return !_path.empty(); }
    rt::Point getBezierEmitter(float t) const { return _path.getBezier(t); }

private:
    bool prepareToSpawn() override;
    Origin chooseOrigin(Occasion, rt::Random&) const override;
    float directionAt(float t) const;

    BezierCurve<rt::Point> _path;
    std::string _pathText;
    bool _pathGiven = false;
    float _start = 0, _span = 1;
};

}  // namespace game
