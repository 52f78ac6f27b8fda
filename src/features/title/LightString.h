#pragma once
#include "runtime/display/Container.h"

namespace game {

// Coloured bulbs on a wire that hangs in arcs to both sides of its origin. They sway, and a wave of light
// runs along them.
class LightString : public rt::Container {
public:
    explicit LightString(float width) : _width(width) {}

private:
    void build() override;
    void addArc(float left);
    void addBulb(rt::Point at);

    float _width;
    int _bulbs = 0;
};

}  // namespace game
