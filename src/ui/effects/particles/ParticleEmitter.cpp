#include "ui/effects/particles/ParticleEmitter.h"

#include "runtime/clock/Tween.h"
#include "ui/effects/particles/ParticleField.h"

namespace game {
namespace {

constexpr float SHORTEST_SPAWN_DELAY = 0.001f;
constexpr double ROUNDING = 1e-5;  // so that 0.04 / 0.01 is four particles, not more

int atLeastOne(double count) {
    return int(std::ceil(std::max(1.0, count) - ROUNDING));
}

rt::Point towards(float angle) {
    return {std::cos(angle), std::sin(angle)};
}

std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(separator), text.size());
        parts.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

}  // namespace

ParticleEmitter::ParticleEmitter(const ParticleSettings& settings, rt::Name preset)
    : ParticleSettings(settings), _preset(preset) {}

void ParticleEmitter::emit(ParticleField& field, float seconds) {
    _elapsed += seconds;
    if (_elapsed + ROUNDING < _nextSpawn) return;
    const float delay = std::max(spawnDelay, SHORTEST_SPAWN_DELAY);
    _nextSpawn = _elapsed + delay;
    if (resting() || !prepareToSpawn()) return;
    for (int left = atLeastOne(seconds / delay * field.spawnRatio()); left > 0; --left)
        spawnOne(field, Occasion::Flow, getRandomKey(field), 0);
}

void ParticleEmitter::emitForce(ParticleField& field, Burst burst) {
    if (!prepareToSpawn()) return;
    const int asked = burst.count > 0 ? burst.count : forceCount;
    const int depth = burst.depth.value_or(kind() == Kind::Point ? recursiveDepth : 0);
    for (int left = atLeastOne(asked * field.spawnRatio()); left > 0; --left)
        spawnOne(field, Occasion::Burst, burst.key ? *burst.key : getRandomKey(field), depth);
}

bool ParticleEmitter::resting() const {
    return pause > 0 && duration > 0 && std::fmod(_elapsed, pause + duration) > duration;
}

ParticleEmitter::Origin ParticleEmitter::chooseOrigin(Occasion occasion, rt::Random& random) const {
    if (occasion == Occasion::Burst || xPrev == NO_PREVIOUS) return {position()};
    return {rt::lerp({xPrev, yPrev}, position(), float(random.uniform()))};
}

void ParticleEmitter::spawnOne(ParticleField& field, Occasion occasion, int textureKey, int depth) {
    Particle* particle = field.spawn(textureKey);
    if (!particle) return;
    _scale.refresh(bezierScale);
    _alpha.refresh(bezierAlpha);

    rt::Random& random = field.random();
    const Origin origin = chooseOrigin(occasion, random);
    particle->position = {randomDeviation2(origin.at.x, posDev, random),
                          randomDeviation2(origin.at.y, posDev, random)};
    if (const float speed = randomDeviation(veloMagnitude, veloMagnitudeVariance, random); speed > 0) {
        const float angle = origin.direction + randomDeviation2(veloDirection, veloDirectionVariance, random);
        particle->velocity = towards(angle) * speed;
    }
    particle->sclx = particle->scly = randomDeviation(scaleAvg, scaleDev, random);
    particle->stretchx = stretchx;
    particle->stretchy = stretchy;
    particle->lifeMax = randomDeviation(lifeAvg, lifeDev, random);
    particle->birth = birth;
    particle->death = death;
    particle->alphaScaleBirth = alphaScaleBirth;
    particle->alphaScaleDeath = alphaScaleDeath;
    particle->veloRotation = veloRotation;
    particle->forceRotation = forceRotation;
    particle->setRotationVars(random);
    particle->tint = tint;
    particle->additive = blendMode == "add";
    particle->recursiveDepth = depth;
    particle->originalEmitter = rt::Ref<ParticleEmitter>(this);
    setSteering(*particle, random);
}

void ParticleEmitter::setSteering(Particle& particle, rt::Random& random) const {
    particle.gravity = gravity;
    particle.jitterSpeed = jitterSpeed;
    particle.jitterDamp = jitterDamp;
    if (targetX != 0 && targetY != 0) {
        particle.target = {targetX, targetY};
        particle.jitterAlt = false;
    } else {
        particle.jitter = jitter;
        particle.jitterRange = jitterRange;
        particle.jitterAlt = jitterAlt;
    }
    if (!_finalTarget) return;
    particle.setFinalTarget(*_finalTarget, finalAttraction);
    particle.attractionDelay = randomDeviation(attractionDelay, attractionDelayVar, random);
}

void ParticleEmitter::moveTo(rt::Point point) {
    x = point.x;
    y = point.y;
}

void ParticleEmitter::jumpTo(rt::Point point) {
    moveTo(point);
    xPrev = x;
    yPrev = y;
}

void ParticleEmitter::travelTo(rt::Point end, double seconds, rt::Ease ease) {
    tween(seconds).number(x, end.x).number(y, end.y).ease(ease);
}

void ParticleEmitter::follow(rt::DisplayObject& leader, rt::Point offset) {
    _leader = leader;
    _leaderOffset = offset;
}

bool ParticleEmitter::keepUpWithLeader(const ParticleField& field) {
    if (!_leader) return true;
    const rt::DisplayObject* leader = _leader->get();
    if (!leader || !leader->parent()) return false;
    moveTo(leader->localTo(field, leader->pivot() + _leaderOffset));
    return true;
}

void ParticleEmitter::leaveField() {
    if (_parentField) _parentField->removeEmitter(*this);
}

void ParticleEmitter::leaveFieldAfter(double seconds) {
    after(seconds, [this] { leaveField(); });
}

void ParticleEmitter::setJitter(float count, float range, float speed, float damp, bool alt) {
    jitter = count;
    jitterRange = range;
    jitterSpeed = speed;
    jitterDamp = damp;
    jitterAlt = alt;
}

void ParticleEmitter::setVelocity(float magnitude, float variance, float angle, float range) {
    veloMagnitude = magnitude;
    veloMagnitudeVariance = variance;
    veloDirection = angle;
    veloDirectionVariance = range;
}

void ParticleEmitter::setFinalTarget(rt::Point point, float attraction, float delay, float delayVar) {
    _finalTarget = point;
    finalAttraction = attraction;
    attractionDelay = delay;
    attractionDelayVar = delayVar;
}

int ParticleEmitter::getRandomKey(ParticleField& field) {
    if (!_keys) {
        _keys.emplace();
        for (const rt::Name name : key)
            if (const int index = field.keyIndex(name); index >= 0) _keys->push_back(index);
    }
    return _keys->empty() ? 0 : field.random().pick(*_keys);
}

float ParticleEmitter::randomDeviation(float average, float share, rt::Random& random) {
    return average + (float(random.uniform()) - 0.5f) * std::abs(average) * share;
}

float ParticleEmitter::randomDeviation2(float average, float range, rt::Random& random) {
    return average + (float(random.uniform()) - 0.5f) * std::abs(range);
}

std::vector<float> ParticleEmitter::numbersIn(std::string_view commaSeparated) {
    std::vector<float> numbers;
    for (const std::string_view part : split(commaSeparated, ',')) {
        const float number = rt::Value(part).toFloat();
        numbers.push_back(std::isfinite(number) ? number : 0);
    }
    return numbers;
}

void ParticleEmitter::WrittenCurve::refresh(const std::string& newText) {
    if (newText == text) return;
    text = newText;
    curve = BezierCurve<float>(numbersIn(text));
}

// ---- along a line ----

ParticleLineEmitter::ParticleLineEmitter(const ParticleSettings& settings, rt::Name preset)
    : ParticleEmitter(settings, preset) {
    setEnds(position(), position());
}

void ParticleLineEmitter::setEnds(rt::Point first, rt::Point second) {
    moveTo(first);
    x2 = second.x;
    y2 = second.y;
}

ParticleEmitter::Origin ParticleLineEmitter::chooseOrigin(Occasion, rt::Random& random) const {
    return {rt::lerp({x2, y2}, position(), float(random.uniform()))};
}

// ---- along a path ----

void ParticleAdvanceEmitter::setBezierArray(std::span<const rt::Point> controls) {
    _path = BezierCurve<rt::Point>(controls);
    _pathGiven = true;
}

void ParticleAdvanceEmitter::setBezierRange(float start, float end) {
    _start = std::max(0.f, start);
    _span = std::min(1.f, end) - _start;
}

bool ParticleAdvanceEmitter::prepareToSpawn() {
    if (_pathGiven || _pathText == bezierEmitter) return hasBezEmitter();
    _pathText = bezierEmitter;
    std::vector<rt::Point> controls;
    for (const std::string_view written : split(_pathText, '>'))
        if (const auto numbers = numbersIn(written); numbers.size() >= 2)
            controls.push_back({numbers[0], numbers[1]});
    _path = BezierCurve<rt::Point>(controls);
    return hasBezEmitter();
}

ParticleEmitter::Origin ParticleAdvanceEmitter::chooseOrigin(Occasion, rt::Random& random) const {
    const float t = _start + _span * float(random.uniform());
    const float ringAngle = float(random.between(0, 2 * rt::PI));
    const float ringRadius = float(random.between(innerRadius, outerRadius));
    return {getBezierEmitter(t) + towards(ringAngle) * ringRadius,
            directionAt(t) + (circularVelocity ? ringAngle : 0)};
}

float ParticleAdvanceEmitter::directionAt(float t) const {
    constexpr float NEAR = 0.01f;
    const float from = t > 0.5f ? t - NEAR : t;
    return (getBezierEmitter(from + NEAR) - getBezierEmitter(from)).angle();
}

}  // namespace game
