#include "runtime/text/GlyphPages.h"

#include "runtime/paint/TexturePage.h"

namespace rt {
namespace {

constexpr int PAGE_SIZE = MAX_TEXTURE_SIZE / 2 - 2;  // four pages and their borders fill a texture layer
constexpr int MOST_PAGES = 4;

Coverage padded(const Coverage& plain, int margin) {
    Coverage wide = Coverage::clear(plain.left - margin, plain.top - margin, plain.width + 2 * margin,
                                    plain.height + 2 * margin);
    wide.add(plain);
    return wide;
}

}  // namespace

std::size_t GlyphPages::Hash::operator()(const Key& key) const {
    const std::size_t style =
        std::size_t(key.pixelSize) << 16 | key.grownByQuarterPixels << 8 | key.blurPixels;
    return std::hash<FontFace*>()(key.face) ^ (style << 24 | key.glyph) * 0x9e3779b97f4a7c15;
}

const GlyphPages::Picture& GlyphPages::picture(const Key& key) {
    if (const auto known = _pictures.find(key); known != _pictures.end()) return known->second;
    Picture made = render(key);
    return _pictures[key] = std::move(made);
}

GlyphPages::Picture GlyphPages::render(const Key& key) {
    // The letters of a painted font already have their outline and shadow, so none is added.
    if (const Picture painted = key.face->painted(key.glyph, key.pixelSize); painted.texture)
        return key.grownByQuarterPixels || key.blurPixels ? Picture() : painted;

    const Coverage plain = key.face->rasterise(key.glyph, key.pixelSize, key.grownByQuarterPixels / 4.f);
    const int margin = key.blurPixels + 1;
    if (plain.values.empty() || std::max(plain.width, plain.height) + 2 * margin >= PAGE_SIZE) return {};
    Coverage coverage = padded(plain, margin);
    for (const int radius : {key.blurPixels / 2, key.blurPixels - key.blurPixels / 2})
        coverage.smear(radius, radius);

    Bitmap bitmap(coverage.width, coverage.height);
    std::ranges::transform(coverage.values, bitmap.pixels.begin(), [](std::uint8_t v) {
        return Pixel{v, v, v, v};
    });
    return {shelve(std::move(bitmap)), {float(coverage.left), float(coverage.top)}};
}

Texture GlyphPages::shelve(Bitmap bitmap) {
    const int width = bitmap.width, height = bitmap.height;
    auto shelf = std::ranges::find_if(_shelves, [&](const Shelf& candidate) {
        return height <= candidate.height && candidate.height <= height * 3 / 2 + 4 &&
               candidate.used + width <= PAGE_SIZE;
    });
    if (shelf == _shelves.end()) {
        int y = _shelves.empty() ? 0 : _shelves.back().y + _shelves.back().height;
        const int shelfHeight = std::min(height + height / 8, PAGE_SIZE);
        if (!_page || y + shelfHeight > PAGE_SIZE) {
            // Pictures of earlier screens pile up. So after MOST_PAGES pages all pictures are dropped, and
            // those that are still in use are made again.
            if (_pagesBegun++ % MOST_PAGES == 0) _pictures.clear();
            _page = Texture::ofPage(make<TexturePage>(PAGE_SIZE, PAGE_SIZE), 1);
            _shelves.clear();
            y = 0;
        }
        shelf = _shelves.insert(_shelves.end(), {y, shelfHeight, 0});
    }
    const int x = std::exchange(shelf->used, shelf->used + width);
    _page.page().patch({x, shelf->y, std::move(bitmap)});
    return _page.cut({float(x), float(shelf->y), float(width), float(height)});
}

}  // namespace rt
