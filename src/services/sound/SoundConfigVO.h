#pragma once
#include "data/Record.h"

#include <map>

namespace game {

// How one sound id plays.
struct SoundDef {
    double volume = 1;
    double frequency = 1;  // the chance that a request plays
    bool isMusic = false;
    bool looping = false;  // for music only
    std::string alias;     // the sound to play instead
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
