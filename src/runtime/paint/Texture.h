#pragma once
#include "runtime/core/Object.h"
#include "runtime/display/Geometry.h"
#include "runtime/paint/Bitmap.h"

#include <optional>

namespace rt {

class TexturePage;

inline constexpr int MAX_TEXTURE_SIZE = 2048;

// A picture to draw: a region of a page of pixels. It is a cheap value that keeps its page alive. Sizes are
// in stage units; `scale` is pixels per unit. An empty texture has no size and draws nothing.
class Texture {
public:
    Texture() = default;
    static Texture fromBitmap(Bitmap, float scale = 1);
    // The pixels are not kept: `load` is called when the page is first drawn, and again whenever the GPU has
    // dropped or lost it. If `load` throws a LoadError, that is logged and the page stays transparent. A page
    // larger than MAX_TEXTURE_SIZE is refused with a LoadError.
    static Texture lazy(int pixelWidth, int pixelHeight, float scale, Function<Bitmap()> load);
    static Texture ofPage(Ref<TexturePage>, float scale);

    // A part of this texture, such as an atlas entry. If its transparent borders were trimmed off, `frame` is
    // the rectangle with these borders, measured from the corner of `pixels` (so its x and y are 0 or less).
    Texture region(const Rect& pixels, std::optional<Rect> frame = {}) const;
    Texture cut(const Rect& units) const;  // a part, measured in stage units
    Texture withScale(float scale) const;  // the same pixels at another size
    Texture withSlices(Margins units) const;
    Texture withName(Name) const;

    explicit operator bool() const { return bool(_page); }
    float width() const { return _size.width; }
    float height() const { return _size.height; }
    Size size() const { return _size; }
    float scale() const { return _scale; }
    Name name() const { return _name; }
    const std::optional<Margins>& slices() const { return _slices; }  // the margins that do not stretch
    bool operator==(const Texture&) const = default;

    // Decodes and uploads the page in one of the next frames, so that its first showing does not stall a
    // frame.
    void preload() const;

    TexturePage& page() const;
    const Rect& content() const { return _content; }    // where the pixels lie in the picture, in units
    Point pixelOrigin() const { return _pixelOrigin; }  // the content's corner in the page

private:
    Ref<TexturePage> _page;
    Size _size;
    Rect _content;
    Point _pixelOrigin;
    float _scale = 1;
    Name _name;
    std::optional<Margins> _slices;
};

}  // namespace rt
