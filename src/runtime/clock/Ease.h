#pragma once
#include <optional>
#include <string_view>

namespace rt {

// Bends the progress of a motion: 0 gives 0, 1 gives 1.
struct Ease {
    enum class Mode { In, Out, InOut };
    // The curve of Mode::In. The other modes are calculated from it.
    using Curve = float (*)(float progress, float first, float second);

    Curve curve;
    Mode mode = Mode::In;
    float first = 0, second = 0;  // the curve's own parameters
    float (*plain)(float) = nullptr;

    float operator()(float progress) const;
};

namespace ease {

namespace curve {
float power(float, float exponent, float);
float sine(float, float, float);
float expo(float, float, float);
float circ(float, float, float);
float back(float, float overshoot, float);
float elastic(float, float amplitude, float period);
float bounce(float, float, float);
float steps(float, float count, float);
}  // namespace curve

using enum Ease::Mode;
// clang-format off
inline constexpr Ease Linear{curve::power, In, 1};
inline constexpr Ease QuadIn{curve::power, In, 2},  QuadOut{curve::power, Out, 2},  QuadInOut{curve::power, InOut, 2};
inline constexpr Ease CubicIn{curve::power, In, 3}, CubicOut{curve::power, Out, 3}, CubicInOut{curve::power, InOut, 3};
inline constexpr Ease QuartIn{curve::power, In, 4}, QuartOut{curve::power, Out, 4}, QuartInOut{curve::power, InOut, 4};
inline constexpr Ease QuintIn{curve::power, In, 5}, QuintOut{curve::power, Out, 5}, QuintInOut{curve::power, InOut, 5};
inline constexpr Ease SineIn{curve::sine, In},      SineOut{curve::sine, Out},      SineInOut{curve::sine, InOut};
inline constexpr Ease ExpoIn{curve::expo, In},      ExpoOut{curve::expo, Out},      ExpoInOut{curve::expo, InOut};
inline constexpr Ease CircIn{curve::circ, In},      CircOut{curve::circ, Out},      CircInOut{curve::circ, InOut};
inline constexpr Ease BounceIn{curve::bounce, In},  BounceOut{curve::bounce, Out},  BounceInOut{curve::bounce, InOut};
// clang-format on

constexpr Ease back(Ease::Mode mode, float overshoot = 1.70158f) {
    return {curve::back, mode, overshoot};
}
constexpr Ease elastic(Ease::Mode mode, float amplitude = 1, float period = 0.3f) {
    return {curve::elastic, mode, amplitude, period};
}
constexpr Ease steps(int count) {
    return {curve::steps, In, float(count)};
}
constexpr Ease custom(float (*function)(float progress)) {
    return {.curve = nullptr, .plain = function};
}

inline constexpr Ease BackIn = back(In), BackOut = back(Out), BackInOut = back(InOut, 2.59491f);
inline constexpr Ease ElasticIn = elastic(In), ElasticOut = elastic(Out),
                      ElasticInOut = elastic(InOut, 1, 0.45f);

// "linear", "quadOut", "sineInOut", ..., "step" (jumps at the end), or a name given to `add`.
std::optional<Ease> named(std::string_view);
void add(std::string_view name, Ease);

}  // namespace ease
}  // namespace rt
