// What the frames of a game cost: this thread's CPU for all that the game does for them, from the player's
// touch to the triangles. The graphics driver is left out.
#pragma once
#include "support/Ground.h"

#include <map>

namespace test {

double cpuMilliseconds();  // the time that this thread has used

struct FrameTimes {
    static constexpr double USUAL_LIMIT = 0.5, LONGEST_LIMIT = 16;

    std::vector<float> milliseconds;

    double usual() const;  // the median
    double longest() const;
    bool areMet() const { return usual() <= USUAL_LIMIT && longest() <= LONGEST_LIMIT; }
};

// Adds each frame to the times of the popup or screen that shows when the frame is over, so the frame that
// opens a popup counts for the popup. `game` must outlive the book.
class FrameBook {
public:
    explicit FrameBook(Ground& game);

    std::map<std::string, FrameTimes> places;
    std::string place;  // where the latest frame was

    // Prints the `lines` places with the longest frames, and all others that miss a limit. Returns false if
    // any place misses one.
    static bool print(const std::map<std::string, FrameTimes>& places, std::size_t lines);
};

}  // namespace test
