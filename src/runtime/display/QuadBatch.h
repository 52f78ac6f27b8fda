#pragma once
#include "runtime/display/DisplayObject.h"
#include "runtime/paint/Texture.h"

#include <vector>

namespace rt {

// Draws many pictures, from any textures and in the order of adding, without an object for each. Touches pass
// through it.
class QuadBatch : public DisplayObject {
public:
    void clear() { _quads.clear(); }
    // The matrix takes the texture's own space (0, 0 at its corner) to the batch's; see Matrix::placing.
    void add(const Texture& texture, const Matrix& matrix, Look look = {1, WHITE, BlendMode::Inherit}) {
        _quads.push_back({texture, matrix, look});
    }

    DisplayObject* hitTest(Point) override { return nullptr; }

protected:
    Rect ownBounds() const override;
    void draw(Painter&, const Matrix& toScreen, Look) override;

private:
    struct Entry {
        Texture texture;
        Matrix matrix;
        Look look;
    };
    std::vector<Entry> _quads;
};

}  // namespace rt
