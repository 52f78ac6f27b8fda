#pragma once
#include "data/Record.h"

#include <map>

namespace game {

// The settings of one sound id.
struct SoundDef {
    double volume = 1;
    double frequency = 1;  // the probability that a request plays the sound
    bool isMusic = false;
    bool looping = false;  // only for music
    std::string alias;     // id of the sound to play instead
    std::vector<std::string> randomSounds;

    static const rt::FieldList& fields();
};

struct GenericSoundConfig {
    std::map<std::string, SoundDef, std::less<>> definitions;

    const SoundDef* find(std::string_view id) const;
};

// The document "SoundsConfig".
struct SoundConfigVO : GenericSoundConfig {};

void fromValue(const rt::Value&, SoundConfigVO&);

}  // namespace game
