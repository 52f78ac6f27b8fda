#pragma once
#include "data/SharedBytes.h"
#include "runtime/text/FontFace.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_buffer_t;
struct hb_font_t;

namespace rt {

// One font file: HarfBuzz picks and places its glyphs, FreeType fills them.
class OutlineFace final : public FontFace {
public:
    struct File {
        std::string path;
        int index = 0;
    };
    OutlineFace(FT_LibraryRec_*, SharedBytes);  // both throw a LoadError
    OutlineFace(FT_LibraryRec_*, const File&);
    ~OutlineFace() override;

    bool has(char32_t letter) const override;
    void shape(std::string_view text, std::size_t begin, std::size_t end, std::vector<ShapedGlyph>&) override;
    Coverage rasterise(unsigned glyph, float pixelSize, float grownByPixels) override;

private:
    void measure();
    void tighten(ShapedGlyph&) const;

    FT_LibraryRec_* _library;
    SharedBytes _bytes;
    FT_FaceRec_* _face = nullptr;
    hb_font_t* _font = nullptr;
    hb_buffer_t* _buffer = nullptr;
};

}  // namespace rt
