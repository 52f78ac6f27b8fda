#pragma once
#include "runtime/paint/Texture.h"
#include "runtime/text/Coverage.h"

#include <memory>
#include <string>
#include <vector>

namespace rt {

class FontFace;

// Lengths are multiples of the font's size.
struct ShapedGlyph {
    FontFace* face;
    unsigned index;
    std::size_t byte;  // where its letter begins in the text
    float advance;
    Point offset;
};

struct GlyphPicture {
    Texture texture;  // sized in screen pixels; empty for a space
    Point corner;     // measured from the pen
};

// One font: of outlines that are filled at any size, or of letters that were painted beforehand.
class FontFace {
public:
    FontFace() = default;
    FontFace(const FontFace&) = delete;
    virtual ~FontFace() = default;

    virtual bool has(char32_t letter) const = 0;
    bool isBold() const { return _bold; }
    float capHeight() const { return _capHeight; }

    // Appends the glyphs of the bytes from `begin` to `end`.
    virtual void shape(std::string_view text, std::size_t begin, std::size_t end,
                       std::vector<ShapedGlyph>&) = 0;

    // A face implements one of these two functions.
    virtual Coverage rasterise(unsigned /*glyph*/, float /*pixelSize*/, float /*grownByPixels*/) {
        return {};
    }
    virtual GlyphPicture painted(unsigned /*glyph*/, float /*pixelSize*/) const { return {}; }

protected:
    float _capHeight = 0.7f;
    bool _bold = false;
};

}  // namespace rt
