#include "runtime/clock/Ease.h"

#include "runtime/display/Geometry.h"

#include <map>
#include <string>

namespace rt {

float Ease::operator()(float progress) const {
    if (plain) return plain(progress);
    if (progress <= 0 || progress >= 1) return progress <= 0 ? 0 : 1;
    const auto in = [this](float t) { return curve(t, first, second); };
    if (mode == Mode::In) return in(progress);
    if (mode == Mode::Out) return 1 - in(1 - progress);
    return progress < 0.5f ? in(2 * progress) / 2 : 1 - in(2 - 2 * progress) / 2;
}

namespace ease {

float curve::power(float t, float exponent, float) {
    float result = t;
    for (int i = 1; i < int(exponent); ++i) result *= t;
    return result;
}

float curve::sine(float t, float, float) {
    return 1 - std::cos(t * PI / 2);
}

float curve::expo(float t, float, float) {
    return std::exp2(10 * (t - 1));
}

float curve::circ(float t, float, float) {
    return 1 - std::sqrt(1 - t * t);
}

float curve::back(float t, float overshoot, float) {
    return t * t * ((overshoot + 1) * t - overshoot);
}

float curve::elastic(float t, float amplitude, float period) {
    amplitude = std::max(amplitude, 1.f);
    if (period <= 0) period = 0.3f;
    const float phase = std::asin(1 / amplitude);
    return amplitude * std::exp2(10 * (t - 1)) * std::sin((t - 1) * 2 * PI / period + phase);
}

float curve::bounce(float t, float, float) {
    struct Hop {
        float until, peakAt, depth;
    };
    constexpr Hop HOPS[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {3, 2.625f, 0.984375f}};
    const float time = (1 - t) * 2.75f;
    for (const Hop& hop : HOPS)
        if (time < hop.until) return 1 - hop.depth - (time - hop.peakAt) * (time - hop.peakAt);
    return 0;
}

float curve::steps(float t, float count, float) {
    return count < 1 ? t : std::floor(t * count) / count;
}

static std::map<std::string, Ease, std::less<>>& registry() {
    // clang-format off
    static std::map<std::string, Ease, std::less<>> eases = {
        {"linear", Linear},       {"step", steps(1)},
        {"quadIn", QuadIn},       {"quadOut", QuadOut},       {"quadInOut", QuadInOut},
        {"cubicIn", CubicIn},     {"cubicOut", CubicOut},     {"cubicInOut", CubicInOut},
        {"quartIn", QuartIn},     {"quartOut", QuartOut},     {"quartInOut", QuartInOut},
        {"quintIn", QuintIn},     {"quintOut", QuintOut},     {"quintInOut", QuintInOut},
        {"sineIn", SineIn},       {"sineOut", SineOut},       {"sineInOut", SineInOut},
        {"expoIn", ExpoIn},       {"expoOut", ExpoOut},       {"expoInOut", ExpoInOut},
        {"circIn", CircIn},       {"circOut", CircOut},       {"circInOut", CircInOut},
        {"backIn", BackIn},       {"backOut", BackOut},       {"backInOut", BackInOut},
        {"elasticIn", ElasticIn}, {"elasticOut", ElasticOut}, {"elasticInOut", ElasticInOut},
        {"bounceIn", BounceIn},   {"bounceOut", BounceOut},   {"bounceInOut", BounceInOut},
    };
    // clang-format on
    return eases;
}

std::optional<Ease> named(std::string_view name) {
    const auto found = registry().find(name);
    if (found == registry().end()) return std::nullopt;
    return found->second;
}

void add(std::string_view name, Ease ease) {
    registry().insert_or_assign(std::string(name), ease);
}

}  // namespace ease
}  // namespace rt
