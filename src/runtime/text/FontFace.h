#pragma once
#include "runtime/display/Geometry.h"

#include <memory>
#include <string>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_buffer_t;
struct hb_font_t;

namespace rt {

class FontFace;

// Lengths are in sizes: 1 is the font's size.
struct ShapedGlyph {
    FontFace* face;
    unsigned index;
    std::size_t byte;  // of its letter in the text
    float advance;
    Point offset;
};

// How much of each pixel a glyph covers.
struct Coverage {
    int left = 0, top = 0;  // of the first pixel, from the pen
    int width = 0, height = 0;
    std::vector<std::uint8_t> values;
};

// One font file: HarfBuzz picks and places its glyphs, FreeType fills them.
class FontFace {
public:
    struct File {
        std::string path;
        int index = 0;
    };
    FontFace(FT_LibraryRec_*, std::string bytes);  // both throw a LoadError
    FontFace(FT_LibraryRec_*, const File&);
    FontFace(const FontFace&) = delete;
    ~FontFace();

    bool has(char32_t letter) const;
    bool isBold() const { return _bold; }
    float capHeight() const { return _capHeight; }

    // Appends the glyphs of the bytes from `begin` to `end`.
    void shape(std::string_view text, std::size_t begin, std::size_t end, std::vector<ShapedGlyph>& glyphs);
    Coverage rasterise(unsigned glyph, float pixelSize, float grownByPixels);

private:
    void measure();
    void tighten(ShapedGlyph&) const;

    FT_LibraryRec_* _library;
    std::string _bytes;
    FT_FaceRec_* _face = nullptr;
    hb_font_t* _font = nullptr;
    hb_buffer_t* _buffer = nullptr;
    float _capHeight = 0.7f;
    bool _bold = false;
};

}  // namespace rt
