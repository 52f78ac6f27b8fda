// A tone is a sum of sine waves. Waves above HIGHEST_PARTIAL are left out, so that a note does not alias or
// turn shrill when it slides up. The weights of the waves make a tone bright or dull, or let it sound like a
// vowel. Pitch and weights are computed once for every RUN samples.
#include "sound/Instrument.h"

#include "data/Random.h"

#include <cmath>
#include <numbers>
#include <sstream>

namespace pack {
namespace {

constexpr double TAU = 2 * std::numbers::pi;
constexpr double HIGHEST_PARTIAL = 13000;  // Hz
constexpr double INAUDIBLE = 0.001;        // the loudness at which a decaying note ends
constexpr double LONGEST_RING = 8;         // seconds
constexpr double VIBRATO_ONSET = 0.25;
constexpr int RUN = 16;

constexpr std::pair<std::string_view, Layer::Formants> VOWELS[] = {
    {"a", {900, 1400, 3000}}, {"e", {560, 2200, 3000}}, {"i", {380, 2700, 3400}},
    {"o", {540, 950, 2900}},  {"u", {380, 820, 2700}},  {"m", {260, 420, 2400}},
};

Layer::Formants formantsOf(const ScriptLine& line, std::string_view vowel) {
    for (const auto& [name, formants] : VOWELS)
        if (name == vowel) return formants;
    line.fail("a vowel is one of a, e, i, o, u and m");
}

std::vector<double> partialsOf(const ScriptLine& line) {
    std::vector<double> partials;
    std::istringstream list(line.text("partials", "1"));
    for (std::string weight; std::getline(list, weight, ',');)
        partials.push_back(line.toNumber(weight, 0, 4));
    const double slope = line.number("slope", 1, 0, 4);
    const auto count = std::size_t(line.number("count", 0, 1, 64));
    while (partials.size() < count) partials.push_back(std::pow(double(partials.size() + 1), -slope));
    return partials;
}

Layer readLayer(const ScriptLine& line) {
    if (line.command != "tone" && line.command != "noise")
        line.fail("an instrument is made of tone and noise");
    line.allowOnly({"gain",  "delay", "attack",  "decay",   "shorten", "release", "ratio",
                    "hz",    "bend",  "glide",   "vibrato", "tremolo", "rate",    "partials",
                    "count", "slope", "damping", "bloom",   "vowel",   "q",       "crackle"});
    const bool rings = line.settings.contains("decay");
    Layer layer{.isNoise = line.command == "noise",
                .gain = line.number("gain", 1, 0, 8),
                .delay = line.number("delay", 0, 0, 4),
                .attack = line.number("attack", 0.002, 0.0002, 4),
                .decay = line.number("decay", 0, 0.002, LONGEST_RING),
                .shorten = line.number("shorten", 0, 0, 2),
                .release = line.number("release", rings ? LONGEST_RING : 0.05, 0.003, LONGEST_RING),
                .ratio = line.number("ratio", 1, 0.05, 64),
                .hz = line.number("hz", 0, 20, 16000),
                .bend = line.number("bend", 0, -60, 60),
                .glide = line.number("glide", 0.03, 0.001, 4),
                .vibrato = line.number("vibrato", 0, 0, 12),
                .tremolo = line.number("tremolo", 0, 0, 1),
                .rate = line.number("rate", 5.5, 0.1, 200),
                .partials = partialsOf(line),
                .damping = line.number("damping", 0, 0, 500),
                .bloom = line.number("bloom", 0, 0, 1),
                .q = line.number("q", 1, 0.3, 100),
                .crackle = line.number("crackle", 0, 1, 10000)};
    if (const std::string vowels = line.text("vowel"); !vowels.empty())
        layer.vowels = {formantsOf(line, vowels.substr(0, 1)),
                        formantsOf(line, vowels.substr(vowels.size() - 1))};
    return layer;
}

double hertzOf(Pitch pitch) {
    return 440 * std::exp2((pitch - 69) / 12);
}

// From 0 to 1 without a corner at either end.
double smooth(double share) {
    share = std::clamp(share, 0.0, 1.0);
    return share * share * (3 - 2 * share);
}

// One layer playing one note.
class Voice {
public:
    Voice(const Layer& layer, Pitch pitch, Pitch endPitch, double held, std::uint64_t seed)
        : _layer(layer), _pitch(pitch), _endPitch(endPitch), _held(held),
          _decay(layer.decay * std::pow(440 / hertzOf(pitch), layer.shorten)), _random(seed) {}

    void addTo(Samples& sum) {
        const double released = _held + _layer.release;
        const double seconds = _decay > 0 ? std::min(released, _layer.attack + _decay) : released;
        const auto start = std::size_t(_layer.delay * SAMPLE_RATE);
        const auto runs = std::size_t(seconds * SAMPLE_RATE / RUN) + 1;
        sum.resize(std::max(sum.size(), start + runs * RUN));

        double level = 0;
        for (std::size_t run = 0; run < runs; ++run) {
            const double time = double((run + 1) * RUN) / SAMPLE_RATE;
            const double nextLevel = run + 1 < runs ? levelAt(time) : 0;
            const Run wave = _layer.isNoise ? noise(hertzAt(time)) : tone(hertzAt(time), time);
            for (int i = 0; i < RUN; ++i)
                sum[start + run * RUN + i] += float(wave[i] * (level + (nextLevel - level) * i / RUN));
            level = nextLevel;
        }
    }

private:
    using Run = std::array<double, RUN>;

    double levelAt(double time) const {
        double level = _layer.gain * smooth(time / _layer.attack);
        if (_decay > 0) level *= std::pow(INAUDIBLE, std::max(time - _layer.attack, 0.0) / _decay);
        const double notReleased = 1 - smooth((time - _held) / _layer.release);
        const double trembling = 1 - _layer.tremolo * (1 - std::cos(TAU * _layer.rate * time)) / 2;
        return level * notReleased * notReleased * trembling;
    }

    double hertzAt(double time) const {
        const Pitch note = std::lerp(_pitch, _endPitch, smooth(time / _held));
        const double bend = _layer.bend * std::exp(-time / _layer.glide);
        const double vibrato =
            _layer.vibrato * smooth(time / VIBRATO_ONSET) * std::sin(TAU * _layer.rate * time);
        return (_layer.hz > 0 ? _layer.hz : hertzOf(note) * _layer.ratio) * std::exp2((bend + vibrato) / 12);
    }

    double vowelWeight(double hertz, double time) const {
        constexpr double STRENGTHS[] = {1, 0.8, 0.3}, WIDTHS[] = {150, 190, 260}, BETWEEN = 0.06;
        const auto& [first, last] = *_layer.vowels;
        double weight = BETWEEN;
        for (std::size_t i = 0; i < first.size(); ++i) {
            const double away = (hertz - std::lerp(first[i], last[i], smooth(time / _held))) / WIDTHS[i];
            weight += STRENGTHS[i] / (1 + away * away);
        }
        return weight;
    }

    void weighPartials(double hertz, double time) {
        const double bloomed = _layer.bloom > 0 ? 1 - std::exp(-time / _layer.bloom) : 1;
        const double eachStep = bloomed * std::exp(-_layer.damping * time);
        double brightness = 1;
        _weights.clear();
        for (const double partial : _layer.partials) {
            const double frequency = hertz * double(_weights.size() + 1);
            if (frequency > HIGHEST_PARTIAL || brightness < INAUDIBLE) break;
            const double belowTheTop = smooth(2 - 2 * frequency / HIGHEST_PARTIAL);
            const double vowel = _layer.vowels ? vowelWeight(frequency, time) : 1;
            _weights.push_back(partial * brightness * belowTheTop * vowel);
            brightness *= eachStep;
        }
    }

    // sin((n + 1) x) = 2 cos(x) sin(n x) - sin((n - 1) x)
    Run tone(double hertz, double time) {
        weighPartials(hertz, time);
        Run wave{};
        for (double& sample : wave) {
            _phase += TAU * hertz / SAMPLE_RATE;
            const double twiceCosine = 2 * std::cos(_phase);
            double previous = 0, partial = std::sin(_phase);
            for (const double weight : _weights) {
                sample += weight * partial;
                previous = std::exchange(partial, twiceCosine * partial - previous);
            }
        }
        return wave;
    }

    double hiss() {
        const double white = _random.between(-1, 1);
        if (_layer.crackle == 0) return white;
        const double density = _layer.crackle / SAMPLE_RATE;
        return _random.chance(density) ? white / std::sqrt(density) : 0;
    }

    // Noise through two state-variable band filters, about as loud as a tone whatever the band's width.
    Run noise(double hertz) {
        const double g = std::tan(std::numbers::pi * std::min(hertz, HIGHEST_PARTIAL) / SAMPLE_RATE);
        const double k = 1 / _layer.q;
        const double makeUp = 1.2 / std::sqrt(g * k);
        Run wave{};
        for (double& sample : wave) {
            sample = hiss() * makeUp;
            for (auto& [bandState, lowState] : _filters) {
                const double band = (bandState + g * (sample - lowState)) / (1 + g * (g + k));
                bandState = 2 * band - bandState;
                lowState += 2 * g * band;
                sample = k * band;
            }
        }
        return wave;
    }

    const Layer& _layer;
    Pitch _pitch, _endPitch;
    double _held, _decay;
    rt::Random _random;
    double _phase = 0;
    std::vector<double> _weights;
    std::array<std::pair<double, double>, 2> _filters{};
};

}  // namespace

Instrument::Instrument(const ScriptBlock& block) {
    for (const ScriptLine& line : block.lines) {
        layers.push_back(readLayer(line));
        digest.add(line.command);
        for (const auto& [name, value] : line.settings) digest.add(name).add(value);
    }
}

Samples Instrument::play(Pitch pitch, Pitch endPitch, double heldSeconds, std::uint64_t seed) const {
    rt::Random seeds(seed);
    Samples sum;
    for (const Layer& layer : layers) Voice(layer, pitch, endPitch, heldSeconds, seeds.next()).addTo(sum);
    return sum;
}

}  // namespace pack
