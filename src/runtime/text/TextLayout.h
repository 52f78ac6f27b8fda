#pragma once
#include "runtime/text/FontFace.h"
#include "runtime/text/TextFormat.h"

namespace rt {

// A text broken into lines and placed in its box.
struct TextLayout {
    struct Room {
        std::optional<float> width, height;  // none: as much as the text needs
        bool wraps = true, shrinks = false;
    };
    struct Line {
        std::size_t begin, end;  // indices in `glyphs`
        std::size_t endByte;
        float width;
        Point corner;
    };

    std::vector<ShapedGlyph> glyphs;
    std::vector<Point> pens;  // the position of each glyph that is in a line
    std::vector<Line> lines;
    Size box;
    Rect bounds;
    float size = 0, capHeight = 0;
    bool overflows = false;
    int fontsRevision = -1;

    void arrange(std::string_view text, const TextFormat&, const Room&);

private:
    enum class Breaks { BetweenPhrases, Anywhere };  // for Japanese, which has no spaces

    void shape(std::string_view text, const TextFormat&);
    bool breakLines(std::string_view text, const TextFormat&, float width, Breaks);
    void evenOutLines(std::string_view text, const TextFormat&, Breaks);
    void place(const TextFormat&, const Room&);
    float advanceOf(std::size_t glyph, const TextFormat&) const;
    float widest() const;

    int _phrasesSplit = 0;  // the number of phrases that the last `breakLines` split
};

}  // namespace rt
