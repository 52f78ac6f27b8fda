#pragma once
#include "runtime/display/DisplayObject.h"

#include <vector>

namespace game {

// The streak of light behind something that flies. Add it below its leader; it removes itself once the leader
// has gone and its tail has caught up.
class Ribbon : public rt::DisplayObject {
public:
    Ribbon(rt::DisplayObject& leader, rt::Color, float width = 34, double tailSeconds = 0.24);

private:
    struct Mark {
        rt::Point at;
        double time;
    };

    void build() override;
    void advance(double seconds);
    void draw(rt::Painter&, const rt::Matrix& toScreen, rt::Look) override;
    void drawBand(rt::Painter&, const rt::Matrix& toScreen, rt::Look, float halfWidth) const;

    rt::Weak<rt::DisplayObject> _leader;
    rt::Color _color;
    float _width;
    double _tailSeconds, _now = 0;
    std::vector<Mark> _marks;  // from the tail to the head
};

}  // namespace game
