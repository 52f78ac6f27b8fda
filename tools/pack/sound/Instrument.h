#pragma once
#include "core/Digest.h"
#include "sound/Script.h"

#include <array>

namespace pack {

constexpr int SAMPLE_RATE = 44100;

using Pitch = double;  // in semitones; 69 is the A of 440 Hz
using Samples = std::vector<float>;

// One ingredient of an instrument: a tone made of harmonics, or a band of noise around the pitch.
// content/sounds/README.md explains the settings.
struct Layer {
    using Formants = std::array<double, 3>;

    bool isNoise = false;
    double gain, delay, attack, decay, shorten, release;
    double ratio, hz, bend, glide, vibrato, tremolo, rate;
    std::vector<double> partials;
    double damping, bloom;
    std::optional<std::array<Formants, 2>> vowels;  // at the note's start and at its end
    double q, crackle;
};

struct Instrument {
    explicit Instrument(const ScriptBlock&);

    // One note, which slides from `pitch` to `endPitch` while it is held and may ring on afterwards.
    Samples play(Pitch pitch, Pitch endPitch, double heldSeconds, std::uint64_t seed) const;

    std::vector<Layer> layers;
    Digest digest;
};

}  // namespace pack
