#include "runtime/display/QuadBatch.h"

#include "runtime/paint/Painter.h"

namespace rt {

Rect QuadBatch::ownBounds() const {
    std::optional<Rect> all;
    for (const Entry& quad : _quads) {
        const Rect box = quad.matrix.apply(Rect::of(quad.texture.size()));
        all = all ? all->united(box) : box;
    }
    return all.value_or(Rect{});
}

void QuadBatch::draw(Painter& painter, const Matrix& toScreen, Look look) {
    for (const Entry& quad : _quads) painter.image(quad.texture, toScreen * quad.matrix, look * quad.look);
}

}  // namespace rt
