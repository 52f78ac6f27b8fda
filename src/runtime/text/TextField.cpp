// Glyphs are drawn from pictures made for the size at which they reach the screen, so text is sharp in any
// window. Each of these sizes is 1.4 times the one before, so a popup that zooms in needs only two or three.
// All texts share the pictures, so a number that counts up needs no new ones.
#include "runtime/text/TextField.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/paint/Painter.h"
#include "runtime/text/Fonts.h"
#include "runtime/text/GlyphPages.h"
#include "runtime/text/TextLayout.h"
#include "runtime/text/Utf8.h"

namespace rt {
namespace {

constexpr float BOLD_GROWTH = 0.018f;  // share of the font's size
constexpr float LARGE_SIZE = 64;

int pixelSizeFor(float size, const Matrix& toScreen) {
    const float stageScale = runtime().stage().pixelsPerUnit();
    // Large letters take milliseconds to make, but still look good when they are stretched. So their pictures
    // are not made again while a popup zooms in.
    if (size >= LARGE_SIZE) return int(std::lround(std::clamp(size * stageScale, 8.f, 256.f)));
    const float scale =
        std::clamp(std::sqrt(std::abs(toScreen.determinant())), stageScale * 0.6f, stageScale * 2);
    const float halfOctaves = std::ceil(2 * std::log2(std::clamp(size * scale * 1.05f, 8.f, 256.f)));
    return int(std::lround(std::exp2(halfOctaves / 2)));
}

// One pass over all glyphs: the shadow, an outline, or the letters themselves.
struct Coat {
    Color color;
    float alpha = 1, grownBy = 0, blur = 0;  // lengths for the full font size; they shrink with the text
    Point offset;
    std::optional<Color> bottomColor;
};

void paintCoat(Painter& painter, const TextLayout& layout, const TextFormat& format, const Coat& coat,
               const Matrix& toScreen, Look outer) {
    GlyphPages& pages = runtime().fonts().glyphPages();
    const int pixelSize = pixelSizeFor(layout.size, toScreen);
    const float unitsPerPixel = layout.size / float(pixelSize);
    const auto inPixels = [&](float length, float parts) {
        return std::uint8_t(
            std::clamp(std::round(length / format.size * float(pixelSize) * parts), 0.f, 255.f));
    };
    const auto lookOf = [&](Color color) { return outer * Look{coat.alpha, color, BlendMode::Inherit}; };

    for (const TextLayout::Line& line : layout.lines) {
        for (std::size_t i = line.begin; i < line.end; ++i) {
            const ShapedGlyph& glyph = layout.glyphs[i];
            if (!glyph.face) continue;
            const float thickening = format.bold && !glyph.face->isBold() ? BOLD_GROWTH * format.size : 0;
            const auto& [texture, corner] =
                pages.picture({glyph.face, glyph.index, std::uint16_t(pixelSize),
                               inPixels(coat.grownBy + thickening, 4), inPixels(coat.blur, 1)});
            const Point at = layout.pens[i] + glyph.offset * layout.size + corner * unitsPerPixel +
                             coat.offset * (layout.size / format.size);
            const Matrix matrix = toScreen * Matrix{unitsPerPixel, 0, 0, unitsPerPixel, at.x, at.y};
            if (!coat.bottomColor) {
                painter.image(texture, matrix, lookOf(coat.color));
                continue;
            }
            const auto shadeAt = [&](float y) {
                const float down = 1 + y / (layout.capHeight * float(pixelSize));
                return lookOf(mix(coat.color, *coat.bottomColor, std::clamp(down, 0.f, 1.f)));
            };
            painter.shadedImage(texture, matrix, shadeAt(corner.y), shadeAt(corner.y + texture.height()));
        }
    }
}

}  // namespace

TextField::TextField(float width, float height, std::string_view text, TextFormat format)
    : _text(text), _format(std::move(format)), _box{width, height}, _layout(std::make_unique<TextLayout>()) {}

TextField::~TextField() = default;

void TextField::setText(std::string_view text) {
    if (_text == text) return;
    _text = text;
    _stale = true;
}

void TextField::setFormat(TextFormat format) {
    _format = std::move(format);
    _stale = true;
}

void TextField::setFont(std::string_view font) {
    _format.font = font;
    _stale = true;
}

void TextField::setFontSize(float size) {
    _stale |= std::exchange(_format.size, size) != size;
}

void TextField::setWidth(float width) {
    _box.width = scaleX() == 0 ? width : width / std::abs(scaleX());
    _stale = true;
}

void TextField::setHeight(float height) {
    _box.height = scaleY() == 0 ? height : height / std::abs(scaleY());
    _stale = true;
}

void TextField::setAutoSize(AutoSize autoSize) {
    _autoSize = autoSize;
    _stale = true;
}

void TextField::setAutoScale(bool autoScale) {
    _autoScale = autoScale;
    _stale = true;
}

void TextField::setWordWrap(bool wordWrap) {
    _wordWrap = wordWrap;
    _stale = true;
}

Size TextField::box() const {
    return _autoSize == AutoSize::None ? _box : layout().box;
}

Rect TextField::textBounds() const {
    return layout().bounds;
}

float TextField::shownSize() const {
    return layout().size;
}

bool TextField::overflows() const {
    return layout().overflows;
}

const TextLayout& TextField::layout() const {
    if (!_stale && _layout->fontsRevision == runtime().fonts().revision()) return *_layout;
    TextLayout::Room room{_box.width, _box.height, _wordWrap, _autoScale};
    if (_autoSize == AutoSize::Horizontal || _autoSize == AutoSize::Both) room.width.reset();
    if (_autoSize == AutoSize::Vertical || _autoSize == AutoSize::Both) room.height.reset();
    _layout->arrange(_text, _format, room);
    _stale = false;
    return *_layout;
}

Point TextField::positionOf(std::size_t byte) const {
    const TextLayout& text = layout();
    const auto found =
        std::ranges::find_if(text.lines, [&](const auto& line) { return byte <= line.endByte; });
    const TextLayout::Line& line = found == text.lines.end() ? text.lines.back() : *found;
    Point position = line.corner;
    for (std::size_t i = line.begin; i < line.end && text.glyphs[i].byte < byte; ++i)
        position.x = text.pens[i].x + text.glyphs[i].advance * text.size;
    return position;
}

std::size_t TextField::byteAt(Point local) const {
    const TextLayout& text = layout();
    const TextLayout::Line* line = &text.lines.front();
    for (const TextLayout::Line& candidate : text.lines)
        if (candidate.corner.y <= local.y) line = &candidate;
    for (std::size_t i = line->begin; i < line->end; ++i)
        if (local.x < text.pens[i].x + text.glyphs[i].advance * text.size / 2) return text.glyphs[i].byte;
    return line->endByte;
}

void TextField::draw(Painter& painter, const Matrix& toScreen, Look look) {
    if (_text.empty() || !(_format.size > 0)) return;
    const TextLayout& text = layout();
    const auto paint = [&](const Coat& coat) { paintCoat(painter, text, _format, coat, toScreen, look); };

    float reach = 0;
    for (const TextOutline& outline : _format.outlines) reach = std::max(reach, outline.width);
    if (const auto& shadow = _format.shadow)
        paint({shadow->color, shadow->alpha, reach, shadow->blur, shadow->offset});
    for (auto outline = _format.outlines.rbegin(); outline != _format.outlines.rend(); ++outline)
        paint({outline->color, outline->alpha, outline->width});
    paint({.color = _format.color, .bottomColor = _format.bottomColor});
}

LooseText::LooseText(std::string_view text, const TextFormat& format) {
    float x = 0;
    for (std::size_t byte = 0; byte < text.size(); byte += letterAt(text, byte).bytes) {
        auto& letter = add<TextField>(0, 0, text.substr(byte, letterAt(text, byte).bytes), format);
        letter.setAutoSize(TextField::AutoSize::Both);
        letter.alignPivot();
        letter.setPosition(Point{x, 0} + letter.pivot());
        x += letter.positionOf(text.size()).x + format.letterSpacing;
    }
}

}  // namespace rt
