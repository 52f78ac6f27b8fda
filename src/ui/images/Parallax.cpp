#include "ui/images/Parallax.h"

namespace game {

void Parallax::build() {
    Container::build();
    _pattern->setVisible(false);
    _pattern->setTouchable(false);
    changeTexture(_pattern->texture());
}

float Parallax::stripLength() const {
    const float tile = tileLength();
    return tile > 0 ? tile * std::ceil((2 * tile + _windowSize) / tile) : 0;
}

void Parallax::changeTexture(rt::Texture texture) {
    _pattern->setTexture(texture);
    removeChildren();
    auto& strip = add<rt::Tiled>(std::move(texture));
    if (_direction == HORIZONTAL) {
        strip.setSize(stripLength(), _pattern->height());
        strip.setX(-tileLength());
    } else {
        strip.setSize(_pattern->width(), stripLength());
        strip.setY(-tileLength());
    }
}

void Parallax::checkBounds() {
    const float tile = tileLength();
    if (tile <= 0) return;
    float place = _direction == HORIZONTAL ? x() : y();
    if (place > tile) place -= tile * std::ceil((place - tile) / tile);
    const float uncovered = _windowSize - (place + stripLength() - 2 * tile);
    if (uncovered > 0) place += tile * std::ceil(uncovered / tile);
    _direction == HORIZONTAL ? setX(place) : setY(place);
}

}  // namespace game
