#pragma once
#include "sound/Instrument.h"

namespace pack {

struct Note {
    const Instrument* instrument;
    double start, length;  // seconds
    Pitch pitch, endPitch;
    double gain, pan, room;
};

// The notes of one sound, and how they are mixed.
struct Score {
    std::vector<Note> notes;
    double loudness = -20;  // decibels
    double room = 0.15;     // the share of reverberation
    double roomSeconds = 0.8;
    double loopSeconds = 0;  // 0: it does not loop

    Digest digest() const;
};

// The instruments and phrases that sounds may use. The blocks must outlive the library, which must outlive
// its scores.
class Library {
public:
    void add(const Source&, const std::vector<ScriptBlock>&);
    Score scoreOf(const ScriptBlock& sound) const;

    const Instrument* findInstrument(const std::string& name) const;
    const ScriptBlock* findPhrase(const std::string& name) const;  // finds sounds, too

private:
    UniqueNames _names;
    std::map<std::string, Instrument> _instruments;
    std::map<std::string, const ScriptBlock*> _phrases;
};

}  // namespace pack
