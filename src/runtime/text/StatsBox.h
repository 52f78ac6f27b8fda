#pragma once
#include "runtime/text/TextField.h"

namespace rt {

// Frames, draw calls and live objects, for developers: a line at an edge of the stage.
class StatsBox : public TextField {
public:
    // Replaces the box that is on show. "left", "center" or "right"; "top", "center" or "bottom".
    static void show(std::string_view horizontalAlign = "left", std::string_view verticalAlign = "bottom");
    static void remove();

    StatsBox(std::string_view horizontalAlign, std::string_view verticalAlign);

private:
    void build() override;
    void report();

    float _acrossShare, _downShare;
    int _frames = 0;
};

}  // namespace rt
