// Frames and bars whose middle repeats, so that a pattern keeps its scale at any size.
#pragma once
#include "runtime/display/SlicedImages.h"

namespace game {

// Corners keep their size, edges stretch, and the middle repeats. A new texture does not resize the image.
class TiledScale9Image : public rt::NineSlice {
public:
    explicit TiledScale9Image(rt::Texture texture, std::optional<rt::Margins> grid = {})
        : NineSlice(std::move(texture), grid) {
        setFill(Fill::RepeatMiddle);
    }

    const rt::Texture& textures() const { return texture(); }
    void setTextures(rt::Texture textures) { setTexture(std::move(textures), Fit::KeepSize); }
    void readjustSize() { setBox(texture().size()); }
};

// Three parts in a row or a column. Only the middle one grows with the image, and only in that direction.
class TiledScale3Image : public TiledScale9Image {
public:
    using Direction = rt::ThreeSlice::Direction;
    TiledScale3Image(rt::Texture texture, Direction direction, std::optional<rt::Margins> grid = {})
        : TiledScale9Image(std::move(texture), grid), _direction(direction) {}

private:
    rt::Margins usedMargins() const override;
    void draw(rt::Painter&, const rt::Matrix& toScreen, rt::Look) override;

    Direction _direction;
};

}  // namespace game
