#include "runtime/text/BitmapFace.h"

#include "runtime/text/Utf8.h"

namespace rt {

BitmapFace::BitmapFace(float paintedSize) : _size(paintedSize) {
    _bold = true;  // so that bold text does not try to thicken the pictures
}

void BitmapFace::addLetter(char32_t code, Letter letter) {
    if (code == 'H' && letter.corner.y < 0) _capHeight = -letter.corner.y / _size;
    _letters[code] = std::move(letter);
}

void BitmapFace::shape(std::string_view text, std::size_t begin, std::size_t end,
                       std::vector<ShapedGlyph>& glyphs) {
    char32_t previous = 0;
    for (std::size_t byte = begin; byte < end; byte += letterAt(text, byte).bytes) {
        const char32_t code = letterAt(text, byte).code;
        const auto kerning = _kernings.find({std::exchange(previous, code), code});
        if (byte > begin && kerning != _kernings.end()) glyphs.back().advance += kerning->second / _size;
        glyphs.push_back({this, code, byte, has(code) ? _letters.at(code).advance / _size : 0});
    }
}

GlyphPicture BitmapFace::painted(unsigned glyph, float pixelSize) const {
    const auto letter = _letters.find(glyph);
    if (letter == _letters.end() || !letter->second.picture) return {};
    const float zoom = pixelSize / _size;
    return {letter->second.picture.withScale(1 / zoom), letter->second.corner * zoom};
}

}  // namespace rt
