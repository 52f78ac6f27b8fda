#include "runtime/display/SlicedImages.h"

#include "runtime/paint/Painter.h"

namespace rt {
namespace {

// Covers `target` with copies of the part `source` of the texture. Each copy has the size `tile`, and one of
// them lies at `anchor`.
struct Tiling {
    static constexpr float MOST_TILES = 20000;  // more can only be a mistaken size, and would stall the game

    Rect source, target;
    Size tile;
    Point anchor;

    void paint(Painter& painter, const Texture& texture, const Matrix& toScreen, Look look) const {
        if (target.empty() || tile.width < 0.5f || tile.height < 0.5f) return;
        const float left = anchor.x + std::floor((target.x - anchor.x) / tile.width) * tile.width;
        const float top = anchor.y + std::floor((target.y - anchor.y) / tile.height) * tile.height;
        const float scaleX = source.width / tile.width, scaleY = source.height / tile.height;
        const float columns = std::ceil((target.right() - left) / tile.width);
        const float rows = std::ceil((target.bottom() - top) / tile.height);
        if (!(columns >= 1 && rows >= 1 && columns * rows <= MOST_TILES)) return;
        for (float row = 0; row < rows; ++row) {
            for (float column = 0; column < columns; ++column) {
                const float x = left + column * tile.width, y = top + row * tile.height;
                const Rect shown = Rect{x, y, tile.width, tile.height}.intersected(target);
                const Rect window{source.x + (shown.x - x) * scaleX, source.y + (shown.y - y) * scaleY,
                                  shown.width * scaleX, shown.height * scaleY};
                painter.image(texture, window, shown, toScreen, look);
            }
        }
    }
};

float cornerScale(const Margins& margins, Size texture, Size box, float textureScale) {
    const float across = margins.left + margins.right, down = margins.top + margins.bottom;
    float scale = textureScale;
    if (down == 0)
        scale = box.height / texture.height;
    else if (across == 0)
        scale = box.width / texture.width;
    if (across > 0) scale = std::min(scale, box.width / across);
    if (down > 0) scale = std::min(scale, box.height / down);
    return scale;
}

}  // namespace

void BoxedImage::setWidth(float width) {
    setBox({scaleX() == 0 ? width : width / std::abs(scaleX()), box().height});
}

void BoxedImage::setHeight(float height) {
    setBox({box().width, scaleY() == 0 ? height : height / std::abs(scaleY())});
}

Margins NineSlice::margins() const {
    const float across = texture().width() / 3, down = texture().height() / 3;
    return _margins.value_or(texture().slices().value_or(Margins{across, down, across, down}));
}

void NineSlice::draw(Painter& painter, const Matrix& toScreen, Look look) {
    const Size from = texture().size(), to = box();
    if (Rect::of(from).empty() || Rect::of(to).empty()) return;
    const Margins m = usedMargins();
    const float scale = cornerScale(m, from, to, textureScale());
    const float sourceX[] = {0, m.left, from.width - m.right, from.width};
    const float sourceY[] = {0, m.top, from.height - m.bottom, from.height};
    const float targetX[] = {0, m.left * scale, to.width - m.right * scale, to.width};
    const float targetY[] = {0, m.top * scale, to.height - m.bottom * scale, to.height};

    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            Rect source = Rect::between(sourceX[column], sourceY[row], sourceX[column + 1], sourceY[row + 1]);
            const Rect target =
                Rect::between(targetX[column], targetY[row], targetX[column + 1], targetY[row + 1]);
            // If the margins cover the whole texture, a thin line between them is stretched over the middle.
            source.width = std::max(source.width, 0.01f);
            source.height = std::max(source.height, 0.01f);
            if (_fill == Fill::Stretch || (_fill == Fill::RepeatMiddle && (row != 1 || column != 1)))
                painter.image(texture(), source, target, toScreen, look);
            else
                Tiling{source, target, {source.width * scale, source.height * scale}, target.origin()}.paint(
                    painter, texture(), toScreen, look);
        }
    }
}

Margins ThreeSlice::usedMargins() const {
    const Margins m = margins();
    return _direction == Direction::Horizontal ? Margins{m.left, 0, m.right, 0}
                                               : Margins{0, m.top, 0, m.bottom};
}

void Tiled::draw(Painter& painter, const Matrix& toScreen, Look look) {
    const Size tile{texture().width() * textureScale(), texture().height() * textureScale()};
    Tiling{Rect::of(texture().size()), Rect::of(box()), tile, _offset}.paint(painter, texture(), toScreen,
                                                                             look);
}

}  // namespace rt
