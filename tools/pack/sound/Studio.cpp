#include "sound/Studio.h"

#include <cmath>
#include <numbers>

namespace pack {
namespace {

constexpr double HIGHEST_PEAK = 0.75;  // leaves room for what encoding adds
constexpr double SILENCE = 0.006;      // the share of the peak below which an effect's tail is cut
constexpr int TAKES = 3;  // versions of a repeated note that take turns, as no two real notes are the same

std::size_t samplesIn(double seconds) {
    return std::size_t(std::llround(seconds * SAMPLE_RATE));
}

class LowPass {
public:
    explicit LowPass(double hertz) : _share(1 - std::exp(-2 * std::numbers::pi * hertz / SAMPLE_RATE)) {}
    double operator()(double sample) { return _state += _share * (sample - _state); }

private:
    double _share;
    double _state = 0;
};

class Delay {
public:
    explicit Delay(std::size_t samples) : _line(samples) {}

    double out() const { return _line[_at]; }
    void in(double sample) {
        _line[_at] = sample;
        if (++_at == _line.size()) _at = 0;
    }

private:
    std::vector<double> _line;
    std::size_t _at = 0;
};

// Eight echoes of unrelated lengths that feed each other, and lose their highs as they go round.
class Room {
public:
    explicit Room(double seconds) {
        for (const std::size_t length : {1123, 1361, 1619, 1907, 2213, 2549, 2903, 3329})
            _echoes.push_back({Delay(length), std::pow(0.001, double(length) / (seconds * SAMPLE_RATE))});
    }

    std::pair<double, double> operator()(double sample) {
        sample = smeared(sample - _rumble(sample));
        std::array<double, 8> heard{};
        for (std::size_t i = 0; i < heard.size(); ++i) heard[i] = _echoes[i].walls(_echoes[i].delay.out());
        const std::pair ears{(heard[0] - heard[3] + heard[5] - heard[6]) / 2,
                             (heard[1] - heard[2] + heard[4] - heard[7]) / 2};
        shuffle(heard);
        for (std::size_t i = 0; i < heard.size(); ++i)
            _echoes[i].delay.in(sample + heard[i] * _echoes[i].loss);
        return ears;
    }

private:
    struct Echo {
        Delay delay;
        double loss;
        LowPass walls{6500};
    };

    double smeared(double sample) {
        constexpr double FEEDBACK = 0.6;
        for (Delay& allPass : _diffusers) {
            const double delayed = allPass.out();
            allPass.in(sample + FEEDBACK * delayed);
            sample = delayed - FEEDBACK * (sample + FEEDBACK * delayed);
        }
        return sample;
    }

    // The Hadamard matrix gives every echo a share of all the others, and keeps their energy.
    static void shuffle(std::array<double, 8>& values) {
        for (std::size_t bit = 1; bit < values.size(); bit *= 2) {
            for (std::size_t i = 0; i < values.size(); ++i) {
                if (i & bit) continue;
                const double a = values[i], b = values[i + bit];
                values[i] = (a + b) / std::numbers::sqrt2;
                values[i + bit] = (a - b) / std::numbers::sqrt2;
            }
        }
    }

    LowPass _rumble{260};
    std::array<Delay, 4> _diffusers{Delay(113), Delay(163), Delay(269), Delay(389)};
    std::vector<Echo> _echoes;
};

// Returns the notes as they are heard directly, and the part of their sound that reaches the walls.
std::pair<Stereo, Samples> perform(const Score& score) {
    std::map<std::tuple<const Instrument*, Pitch, Pitch, std::size_t, int>, Samples> played;
    Stereo direct;
    Samples toRoom;
    int take = 0;
    for (const Note& note : score.notes) {
        take = (take + 1) % TAKES;
        Samples& samples = played[{note.instrument, note.pitch, note.endPitch, samplesIn(note.length), take}];
        if (samples.empty())
            samples = note.instrument->play(note.pitch, note.endPitch, note.length, played.size());

        const std::size_t start = samplesIn(note.start);
        direct.resize(std::max(direct.size(), start + samples.size()));
        toRoom.resize(direct.size());
        const double angle = (std::clamp(note.pan, -1.0, 1.0) + 1) * std::numbers::pi / 4;
        const auto left = float(note.gain * std::cos(angle)), right = float(note.gain * std::sin(angle));
        const auto room = float(note.gain * note.room * score.room);
        for (std::size_t i = 0; i < samples.size(); ++i) {
            direct.left[start + i] += samples[i] * left;
            direct.right[start + i] += samples[i] * right;
            toRoom[start + i] += samples[i] * room;
        }
    }
    return {std::move(direct), std::move(toRoom)};
}

void addRoom(Stereo& sound, Samples toRoom, double seconds) {
    sound.resize(sound.size() + samplesIn(seconds));
    toRoom.resize(sound.size());
    Room room(seconds);
    LowPass leftDrift(25), rightDrift(25);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const auto [left, right] = room(toRoom[i]);
        sound.left[i] += float(left - leftDrift(sound.left[i]));
        sound.right[i] += float(right - rightDrift(sound.right[i]));
    }
}

void closeLoop(Stereo& sound, std::size_t length) {
    for (std::size_t i = length; i < sound.size(); ++i) {
        sound.left[i % length] += sound.left[i];
        sound.right[i % length] += sound.right[i];
    }
    sound.resize(length);
}

float peakAt(const Stereo& sound, std::size_t i) {
    return std::max(std::abs(sound.left[i]), std::abs(sound.right[i]));
}

float peakOf(const Stereo& sound) {
    float peak = 0;
    for (std::size_t i = 0; i < sound.size(); ++i) peak = std::max(peak, peakAt(sound, i));
    return peak;
}

void cutTail(Stereo& sound) {
    const double silence = SILENCE * peakOf(sound);
    std::size_t end = sound.size();
    while (end > 1 && peakAt(sound, end - 1) < silence) --end;
    sound.resize(end);
    const std::size_t fade = std::min(samplesIn(0.1), end / 4);
    for (std::size_t i = 0; i < fade; ++i) {
        sound.left[end - 1 - i] *= float(i) / float(fade);
        sound.right[end - 1 - i] *= float(i) / float(fade);
    }
}

// The strength of the loudest passage of `stretch` samples. Treble counts for more than bass, because it
// sounds louder.
double loudnessOf(const Stereo& sound, std::size_t stretch) {
    constexpr double TREBLE_BONUS = 0.6;
    std::vector<double> energySoFar(sound.size() + 1);
    LowPass bass(110), belowTreble(1700);
    double loudest = 0;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        double sample = (sound.left[i] + sound.right[i]) / 2;
        sample -= bass(sample);
        sample += TREBLE_BONUS * (sample - belowTreble(sample));
        energySoFar[i + 1] = energySoFar[i] + sample * sample;
        loudest = std::max(loudest, energySoFar[i + 1] - energySoFar[i + 1 - std::min(stretch, i + 1)]);
    }
    return std::sqrt(loudest / double(stretch));
}

void level(Stereo& sound, double decibels, std::size_t stretch) {
    const double loudness = loudnessOf(sound, stretch);
    if (loudness == 0) return;
    const auto gain = float(std::min(std::pow(10, decibels / 20) / loudness, HIGHEST_PEAK / peakOf(sound)));
    for (float& sample : sound.left) sample *= gain;
    for (float& sample : sound.right) sample *= gain;
}

}  // namespace

void Stereo::resize(std::size_t samples) {
    left.resize(samples);
    right.resize(samples);
}

Stereo record(const Score& score) {
    constexpr double A_MOMENT = 0.2;  // seconds over which the ear adds up a short sound
    auto [sound, toRoom] = perform(score);
    addRoom(sound, std::move(toRoom), score.roomSeconds);
    const std::size_t loop = samplesIn(score.loopSeconds);
    if (loop > 0)
        closeLoop(sound, loop);
    else
        cutTail(sound);
    level(sound, score.loudness, loop > 0 ? loop : samplesIn(A_MOMENT));
    return std::move(sound);
}

}  // namespace pack
