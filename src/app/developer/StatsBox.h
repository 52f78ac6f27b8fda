#pragma once
#include "runtime/text/TextField.h"

namespace game {

// Frames, draw calls and live objects in the lower left corner, for developers.
class StatsBox : public rt::TextField {
public:
    StatsBox();

private:
    void build() override;
    void report();

    int _frames = 0;
};

}  // namespace game
