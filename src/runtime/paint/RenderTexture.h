#pragma once
#include "runtime/display/DisplayObject.h"
#include "runtime/paint/Texture.h"

namespace rt {

// A texture that keeps what is drawn into it; an object whose blend mode is Erase cuts holes. Show it with
// an Image of `texture()`.
class RenderTexture {
public:
    // `scale` is the number of pixels for each unit of `size`; 0: as on the stage. It is lowered if the
    // texture would be larger than MAX_TEXTURE_SIZE.
    explicit RenderTexture(Size size, float scale = 0);

    const Texture& texture() const { return _texture; }

    // Draws the object as it looks now, with its own position and scale, and then transformed by `transform`.
    void draw(DisplayObject&, const Matrix& transform = {});
    void clear();

private:
    Texture _texture;
};

}  // namespace rt
