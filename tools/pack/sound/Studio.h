#pragma once
#include "sound/Score.h"

namespace pack {

struct Stereo {
    Samples left, right;

    std::size_t size() const { return left.size(); }
    void resize(std::size_t samples);
};

// Plays the notes in a room, and brings the result to the score's loudness without letting it clip. What
// rings on past the end of a loop is heard at its start, so the loop has no seam.
Stereo record(const Score&);

}  // namespace pack
