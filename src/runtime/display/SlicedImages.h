// Images that fill a box of any size without distorting their corners. Their width and height set that box.
#pragma once
#include "runtime/display/Image.h"

namespace rt {

class BoxedImage : public Image {
public:
    using Image::Image;
    void setWidth(float) override;
    void setHeight(float) override;

    void setTextureScale(float scale) { _textureScale = scale; }  // scales the corners or tiles
    float textureScale() const { return _textureScale; }

private:
    float _textureScale = 1;
};

// Corners keep their size; edges and middle stretch or repeat. If the box is too small for the corners, they
// shrink without distortion. If no margins are given, the texture's are used, or else a third on each side.
// If the top and bottom margins are 0, it looks like a horizontal ThreeSlice.
class NineSlice : public BoxedImage {
public:
    explicit NineSlice(Texture texture = {}, std::optional<Margins> margins = {})
        : BoxedImage(std::move(texture)), _margins(margins) {}

    enum class Fill { Stretch, Repeat, RepeatMiddle };
    void setFill(Fill fill) { _fill = fill; }
    Margins margins() const;

protected:
    void draw(Painter&, const Matrix& toScreen, Look) override;
    virtual Margins usedMargins() const { return margins(); }

private:
    std::optional<Margins> _margins;
    Fill _fill = Fill::Stretch;
};

// Two ends and a middle. The ends of a horizontal one grow with the box's height, and so keep their shape.
class ThreeSlice : public NineSlice {
public:
    enum class Direction { Horizontal, Vertical };
    explicit ThreeSlice(Texture texture = {}, Direction direction = Direction::Horizontal,
                        std::optional<Margins> margins = {})
        : NineSlice(std::move(texture), margins), _direction(direction) {}

private:
    Margins usedMargins() const override;

    Direction _direction;
};

// Fills its box with copies of the texture.
class Tiled : public BoxedImage {
public:
    using BoxedImage::BoxedImage;
    void setOffset(Point offset) { _offset = offset; }  // scrolls the pattern

protected:
    void draw(Painter&, const Matrix& toScreen, Look) override;

private:
    Point _offset;
};

}  // namespace rt
