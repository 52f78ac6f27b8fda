#include "runtime/display/Image.h"

#include "runtime/paint/Painter.h"

namespace rt {

void Image::setTexture(Texture texture, Fit fit) {
    _texture = std::move(texture);
    if (fit == Fit::TakeNewSize) _box = _texture.size();
}

void Image::draw(Painter& painter, const Matrix& toScreen, Look look) {
    if (_box == _texture.size())
        painter.image(_texture, toScreen, look);
    else
        painter.image(_texture, Rect::of(_texture.size()), Rect::of(_box), toScreen, look);
}

}  // namespace rt
