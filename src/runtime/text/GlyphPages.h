#pragma once
#include "runtime/text/FontFace.h"

#include <unordered_map>

namespace rt {

// White pictures of glyphs, made when they are first drawn, on pages that they share. An outline is the
// same glyph grown, a shadow the same glyph grown and blurred; the colour comes from the vertex.
class GlyphPages {
public:
    struct Key {
        FontFace* face;
        unsigned glyph;
        std::uint16_t pixelSize;
        std::uint8_t grownByQuarterPixels, blurPixels;

        bool operator==(const Key&) const = default;
    };
    using Picture = GlyphPicture;

    const Picture& picture(const Key&);  // valid until the next call
    void clear() { *this = {}; }

private:
    struct Hash {
        std::size_t operator()(const Key&) const;
    };
    struct Shelf {
        int y, height, used;
    };

    Picture render(const Key&);
    Texture shelve(Bitmap);

    std::unordered_map<Key, Picture, Hash> _pictures;
    Texture _page;
    std::vector<Shelf> _shelves;
    int _pagesBegun = 0;
};

}  // namespace rt
