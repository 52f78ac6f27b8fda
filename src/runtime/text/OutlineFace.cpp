#include "runtime/text/OutlineFace.h"

#include "data/Errors.h"
#include "runtime/text/Utf8.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb.h>

namespace rt {
namespace {

bool isGreekOrCyrillic(char32_t letter) {
    return letter >= 0x370 && letter < 0x530;
}

hb_font_t* shaperOf(hb_blob_t* blob, int index) {
    hb_face_t* face = hb_face_create(blob, unsigned(index));
    hb_font_t* font = hb_font_create(face);
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    return font;
}

// Draws the glyph in the face's slot: filled or, if there is a radius, only a band along its edge.
Coverage render(FT_Library library, FT_Face face, float radius) {
    constexpr int LARGEST = 1000;
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return {};
    if (FT_Stroker stroker = nullptr; radius > 0 && !FT_Stroker_New(library, &stroker)) {
        FT_Stroker_Set(stroker, FT_Fixed(radius * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                       0);
        FT_Glyph_Stroke(&glyph, stroker, true);
        FT_Stroker_Done(stroker);
    }

    Coverage coverage;
    FT_BBox box;
    FT_Glyph_Get_CBox(glyph, FT_GLYPH_BBOX_PIXELS, &box);
    const bool fits = box.xMax - box.xMin < LARGEST && box.yMax - box.yMin < LARGEST;
    if (fits && !FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        coverage = {drawn->left, -drawn->top, int(drawn->bitmap.width), int(drawn->bitmap.rows)};
        for (int y = 0; y < coverage.height; ++y) {
            const unsigned char* row = drawn->bitmap.buffer + y * drawn->bitmap.pitch;
            coverage.values.insert(coverage.values.end(), row, row + coverage.width);
        }
    }
    FT_Done_Glyph(glyph);
    return coverage;
}

}  // namespace

OutlineFace::OutlineFace(FT_Library library, SharedBytes bytes)
    : _library(library), _bytes(std::move(bytes)) {
    const std::string_view file = _bytes;
    if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(file.data()), FT_Long(file.size()), 0,
                           &_face))
        throw LoadError("not a font");
    measure();
    _font = shaperOf(
        hb_blob_create(file.data(), unsigned(file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr), 0);
}

OutlineFace::OutlineFace(FT_Library library, const File& file) : _library(library) {
    if (FT_New_Face(library, file.path.c_str(), file.index, &_face))
        throw LoadError(file.path + ": not a font");
    measure();
    _font = shaperOf(hb_blob_create_from_file(file.path.c_str()), file.index & 0xffff);
}

OutlineFace::~OutlineFace() {
    hb_buffer_destroy(_buffer);
    hb_font_destroy(_font);
    FT_Done_Face(_face);
}

void OutlineFace::measure() {
    if (!FT_IS_SCALABLE(_face) || !FT_IS_SFNT(_face) || _face->units_per_EM == 0) {
        FT_Done_Face(_face);
        throw LoadError("not a TrueType or OpenType font");
    }
    const auto* style = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(_face, FT_SFNT_OS2));
    _bold = style && style->usWeightClass >= 600;
    if (has('H') && !FT_Load_Char(_face, 'H', FT_LOAD_NO_SCALE))
        _capHeight = float(_face->glyph->metrics.horiBearingY) / _face->units_per_EM;
    _buffer = hb_buffer_create();
}

bool OutlineFace::has(char32_t letter) const {
    return FT_Get_Char_Index(_face, letter) != 0;
}

void OutlineFace::shape(std::string_view text, std::size_t begin, std::size_t end,
                        std::vector<ShapedGlyph>& glyphs) {
    // Joined letters would blur under a thick outline, and cannot be spaced.
    constexpr hb_feature_t NO_LIGATURES{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                        HB_FEATURE_GLOBAL_END};
    hb_buffer_clear_contents(_buffer);
    hb_buffer_add_utf8(_buffer, text.data(), int(text.size()), unsigned(begin), int(end - begin));
    hb_buffer_set_direction(_buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(_buffer);
    hb_shape(_font, _buffer, &NO_LIGATURES, 1);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(_buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(_buffer, nullptr);
    const float unit = 1.f / _face->units_per_EM;
    for (unsigned i = 0; i < count; ++i) {
        glyphs.push_back({this, infos[i].codepoint, infos[i].cluster, float(places[i].x_advance) * unit,
                          Point{float(places[i].x_offset), -float(places[i].y_offset)} * unit});
        const bool isFullWidth =
            hb_font_get_glyph_h_advance(_font, infos[i].codepoint) == _face->units_per_EM;
        if (isFullWidth && isGreekOrCyrillic(letterAt(text, infos[i].cluster).code)) tighten(glyphs.back());
    }
}

// Japanese fonts give Cyrillic letters a whole square each, which would tear Russian words apart.
void OutlineFace::tighten(ShapedGlyph& glyph) const {
    constexpr float SIDE_BEARING = 0.025f;
    hb_glyph_extents_t ink;
    if (!hb_font_get_glyph_extents(_font, glyph.index, &ink)) return;
    glyph.advance = float(ink.width) / _face->units_per_EM + 2 * SIDE_BEARING;
    glyph.offset.x = SIDE_BEARING - float(ink.x_bearing) / _face->units_per_EM;
}

Coverage OutlineFace::rasterise(unsigned glyph, float pixelSize, float grownByPixels) {
    if (FT_Set_Char_Size(_face, 0, FT_F26Dot6(pixelSize * 64), 72, 72) ||
        FT_Load_Glyph(_face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
        return {};
    const Coverage body = render(_library, _face, 0);
    if (grownByPixels <= 0) return body;

    // A band wider than the letter's strokes leaves holes where it overlaps itself. A narrower band fills
    // these.
    Coverage grown = render(_library, _face, grownByPixels);
    if (grownByPixels > 2) grown.add(render(_library, _face, grownByPixels / 2));
    grown.add(body);
    return grown;
}

}  // namespace rt
