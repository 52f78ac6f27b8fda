#pragma once
#include "support/Ground.h"

namespace test {

// The game without its screens: configuration and the player's saved state. A new player has 90 coins.
class Services : public Ground {
public:
    explicit Services(GroundOptions = {});

    void restart(double secondsAway = 0);        // the player quits, and comes back
    void backendSends(std::string_view deltas);  // JSON: document name -> its delta

private:
    void start();
};

}  // namespace test
