#pragma once
#include "runtime/display/DisplayObject.h"
#include "runtime/paint/Texture.h"

namespace rt {

class Image : public DisplayObject {
public:
    explicit Image(Texture texture = {}) : _texture(std::move(texture)), _box(_texture.size()) {}

    enum class Fit { TakeNewSize, KeepSize };
    const Texture& texture() const { return _texture; }
    void setTexture(Texture, Fit = Fit::TakeNewSize);  // scale and pivot stay as they are

    Size box() const { return _box; }  // what the texture is stretched over, before scaling
    void setBox(Size box) { _box = box; }

protected:
    Rect ownBounds() const override { return Rect::of(_box); }
    void draw(Painter&, const Matrix& toScreen, Look) override;

private:
    Texture _texture;
    Size _box;
};

}  // namespace rt
