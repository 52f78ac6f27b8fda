// Notes and chords as musicians write them.
#pragma once
#include "sound/Instrument.h"

namespace pack {

std::optional<Pitch> readPitch(std::string_view);  // "C4" is 60; "F#5", "Bb2"

class Chord {
public:
    static std::optional<Chord> read(std::string_view);  // "C", "F#m", "G7", "Bbmaj7"

    // 1 is the root at or just above `lowest`; 3, 5, 7 lie above it; 8, 10, 12 are 1, 3, 5 an octave higher.
    std::optional<Pitch> degree(int number, Pitch lowest) const;
    std::vector<Pitch> voicing(Pitch lowest) const;  // the chord's four lowest notes from `lowest` up

private:
    int _root = 0;
    std::array<int, 4> _intervals{};
};

}  // namespace pack
