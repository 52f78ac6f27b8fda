#pragma once
#include "runtime/text/TextField.h"

namespace rt {

// For developers: a line on the stage with the frame rate, draw calls and live objects.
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
