#include "runtime/text/DecoratedText.h"

#include "runtime/Runtime.h"
#include "runtime/paint/Painter.h"
#include "runtime/text/Fonts.h"
#include "runtime/text/TextLayout.h"

namespace rt {
namespace {

constexpr float SLANT = 0.2f, BOLD_GROWTH = 0.018f;  // BOLD_GROWTH: share of the font's size
constexpr float UNDERLINE_BELOW = 0.14f, UNDERLINE_THICKNESS = 0.06f;  // shares of the font's size
constexpr float OVERHANG = 0.4f;  // how far letters may reach beyond their lines: share of the font's size
// A text is painted with at least this many pixels for each unit of its size, even if the screen shows fewer.
// Each letter begins at a whole pixel, so in a coarser picture the gaps between letters would look uneven.
// Only a text that would be too large for a texture gets fewer pixels.
constexpr float FINEST = 2;

Pixel colored(Color color, float alpha) {
    const auto channel = [&](int shift) { return std::uint8_t(float(color >> shift & 255) * alpha + 0.5f); };
    return {channel(16), channel(8), channel(0), std::uint8_t(255 * alpha + 0.5f)};
}

Pixel dimmed(Pixel pixel, int by255) {
    const auto dim = [&](int channel) { return std::uint8_t((channel * by255 + 127) / 255); };
    return {dim(pixel.r), dim(pixel.g), dim(pixel.b), dim(pixel.a)};
}

Pixel over(Pixel top, Pixel below) {
    const Pixel rest = dimmed(below, 255 - top.a);
    const auto sum = [](int a, int b) { return std::uint8_t(std::min(a + b, 255)); };
    return {sum(top.r, rest.r), sum(top.g, rest.g), sum(top.b, rest.b), sum(top.a, rest.a)};
}

// Shifts each row to the side, the further the higher it is above the baseline. The shift need not be a whole
// number of pixels.
Coverage slanted(const Coverage& upright) {
    const auto shiftOf = [&](int row) { return -SLANT * float(upright.top + row); };
    const int least = int(std::floor(shiftOf(upright.height))), most = int(std::ceil(shiftOf(0))) + 1;
    Coverage slanted =
        Coverage::clear(upright.left + least, upright.top, upright.width + most - least, upright.height);
    for (int y = 0; y < upright.height; ++y) {
        const float shift = shiftOf(y) - float(least), share = shift - std::floor(shift);
        std::uint8_t* row = &slanted.values[y * slanted.width + int(shift)];
        for (int x = 0; x < upright.width; ++x) {
            const int value = upright.values[y * upright.width + x];
            const int toTheNext = int(std::lround(float(value) * share));
            row[x] = std::uint8_t(row[x] + value - toTheNext);
            row[x + 1] = std::uint8_t(toTheNext);
        }
    }
    return slanted;
}

float reachOf(const std::vector<TextGlow>& glows) {
    float reach = 0;
    for (const TextGlow& glow : glows)
        reach += std::max(glow.blur.x, glow.blur.y) / 2 * float(glow.passes) + glow.offset.length();
    return reach;
}

void addGlow(Bitmap& picture, const TextGlow& glow, float pixelsPerUnit) {
    const auto inPixels = [&](float length) { return int(std::lround(length * pixelsPerUnit)); };
    const int outside = glow.inner ? 255 : 0;
    Coverage light = Coverage::clear(0, 0, picture.width, picture.height);
    std::ranges::transform(picture.pixels, light.values.begin(),
                           [&](Pixel pixel) { return std::uint8_t(std::abs(outside - pixel.a)); });
    for (int pass = 0; pass < glow.passes; ++pass)
        light.smear(inPixels(glow.blur.x / 2), inPixels(glow.blur.y / 2));

    std::array<Pixel, 256> shines;
    for (int value = 0; value < 256; ++value)
        shines[value] = colored(glow.color, std::min(float(value) / 255 * glow.strength, 1.f) * glow.alpha);

    const int offsetX = inPixels(glow.offset.x), offsetY = inPixels(glow.offset.y);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const int fromX = x - offsetX, fromY = y - offsetY;
            const bool inside = fromX >= 0 && fromX < light.width && fromY >= 0 && fromY < light.height;
            const Pixel shine = shines[inside ? light.values[fromY * light.width + fromX] : outside];

            Pixel& pixel = picture.at(x, y);
            const Pixel shown = glow.inner      ? dimmed(shine, pixel.a)
                                : glow.knockout ? dimmed(shine, 255 - pixel.a)
                                                : shine;
            if (glow.knockout || glow.hidesText)
                pixel = shown;
            else if (shown.a > 0)
                pixel = glow.inner ? over(shown, pixel) : over(pixel, shown);
        }
    }
}

}  // namespace

void DecoratedText::draw(Painter& painter, const Matrix& toScreen, Look look) {
    if (_decoration == Decoration()) return TextField::draw(painter, toScreen, look);
    if (text().empty() || !(format().size > 0)) return;
    Subject subject{text(),
                    format(),
                    box(),
                    _decoration,
                    std::max(std::sqrt(std::abs(toScreen.determinant())), FINEST),
                    runtime().fonts().revision()};
    subject.format.size = shownSize();
    if (_painted != subject) {
        _picture = paint(subject);
        _painted = std::move(subject);
    }
    painter.image(_picture.texture, toScreen * Matrix::translation(_picture.corner), look);
}

DecoratedText::Picture DecoratedText::paint(const Subject& subject) {
    const TextFormat& format = subject.format;
    TextLayout layout;
    layout.arrange(subject.text, format, {subject.box.width, subject.box.height});

    const Rect area = layout.bounds.inflated(OVERHANG * layout.size + reachOf(subject.decoration.glows));
    const float scale =
        std::min(subject.pixelsPerUnit, float(MAX_TEXTURE_SIZE - 2) / std::max(area.width, area.height));
    const auto inPixels = [scale](float length) { return int(std::lround(length * scale)); };
    Coverage letters = Coverage::clear(inPixels(area.x), inPixels(area.y), inPixels(area.width) + 1,
                                       inPixels(area.height) + 1);
    for (const TextLayout::Line& line : layout.lines) {
        for (std::size_t i = line.begin; i < line.end; ++i) {
            const ShapedGlyph& glyph = layout.glyphs[i];
            if (!glyph.face) continue;
            const float thickening = format.bold && !glyph.face->isBold() ? BOLD_GROWTH * layout.size : 0;
            Coverage letter = glyph.face->rasterise(glyph.index, layout.size * scale, thickening * scale);
            if (subject.decoration.italic && !letter.values.empty()) letter = slanted(letter);
            const Point pen = layout.pens[i] + glyph.offset * layout.size;
            letter.left += inPixels(pen.x);
            letter.top += inPixels(pen.y);
            letters.add(letter);
        }
        if (!subject.decoration.underline || line.begin == line.end) continue;
        const Point from = layout.pens[line.begin];
        Coverage stroke =
            Coverage::clear(inPixels(from.x), inPixels(from.y + UNDERLINE_BELOW * layout.size),
                            inPixels(line.width), std::max(inPixels(UNDERLINE_THICKNESS * layout.size), 1));
        std::ranges::fill(stroke.values, 255);
        letters.add(stroke);
    }

    Bitmap picture(letters.width, letters.height);
    std::ranges::transform(letters.values, picture.pixels.begin(),
                           [&](std::uint8_t value) { return colored(format.color, float(value) / 255); });
    for (const TextGlow& glow : subject.decoration.glows) addGlow(picture, glow, scale);
    return {Texture::fromBitmap(std::move(picture), scale),
            {float(letters.left) / scale, float(letters.top) / scale}};
}

}  // namespace rt
