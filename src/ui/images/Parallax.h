#pragma once
#include "runtime/display/Container.h"
#include "runtime/display/SlicedImages.h"

namespace game {

// An endless strip of one picture. Its owner moves it along, and then calls `checkBounds`.
class Parallax : public rt::Container {
public:
    enum Direction { VERTICAL, HORIZONTAL };

    // `pattern` only lends its texture and size, and is hidden. The strip covers its parent's space from 0 to
    // `windowSize`.
    Parallax(rt::Image& pattern, float windowSize, Direction direction = HORIZONTAL)
        : _pattern(&pattern), _windowSize(windowSize), _direction(direction) {}

    void changeTexture(rt::Texture);
    void checkBounds();  // shifts it by whole tiles, so that the window stays covered

private:
    void build() override;
    float tileLength() const { return _direction == HORIZONTAL ? _pattern->width() : _pattern->height(); }
    float stripLength() const;

    rt::Ref<rt::Image> _pattern;
    float _windowSize;
    Direction _direction;
};

}  // namespace game
