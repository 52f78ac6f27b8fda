#pragma once
#include "runtime/text/FontFace.h"

#include <map>

namespace rt {

// A font whose letters are pictures, painted at one size and stretched to any other.
class BitmapFace final : public FontFace {
public:
    // All lengths are in pixels, at the painted size.
    struct Letter {
        Texture picture;  // empty for a space
        Point corner;     // measured from the pen, which is on the baseline
        float advance = 0;
    };

    explicit BitmapFace(float paintedSize);

    void addLetter(char32_t, Letter);
    void addKerning(char32_t first, char32_t second, float amount) { _kernings[{first, second}] = amount; }

    bool has(char32_t letter) const override { return _letters.contains(letter); }
    void shape(std::string_view text, std::size_t begin, std::size_t end, std::vector<ShapedGlyph>&) override;
    GlyphPicture painted(unsigned glyph, float pixelSize) const override;

private:
    float _size;
    std::map<char32_t, Letter> _letters;
    std::map<std::pair<char32_t, char32_t>, float> _kernings;
};

}  // namespace rt
