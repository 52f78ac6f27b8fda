#include "runtime/paint/Texture.h"

#include "runtime/Runtime.h"
#include "runtime/paint/TexturePage.h"

namespace rt {

Texture Texture::fromBitmap(Bitmap bitmap, float scale) {
    const int width = bitmap.width, height = bitmap.height;
    return lazy(width, height, scale, [bitmap = std::move(bitmap)] { return bitmap; });
}

Texture Texture::lazy(int pixelWidth, int pixelHeight, float scale, Function<Bitmap()> load) {
    return ofPage(make<TexturePage>(pixelWidth, pixelHeight, std::move(load)), scale);
}

Texture Texture::ofPage(Ref<TexturePage> page, float scale) {
    Texture texture;
    texture._size = {float(page->width()), float(page->height())};
    texture._content = Rect::of(texture._size);
    texture._page = std::move(page);
    return texture.withScale(scale);
}

Texture Texture::region(const Rect& pixels, std::optional<Rect> frame) const {
    const Matrix toUnits = Matrix::scaling(1 / _scale, 1 / _scale);
    Texture region = cut(toUnits.apply(pixels));
    if (!frame) return region;
    const Rect whole = toUnits.apply(*frame);
    region._size = whole.size();
    region._content.x -= whole.x;
    region._content.y -= whole.y;
    return region;
}

Texture Texture::cut(const Rect& units) const {
    const Rect kept = _content.intersected(units);
    Texture window;
    window._page = _page;
    window._scale = _scale;
    window._size = units.size();
    window._content = {kept.x - units.x, kept.y - units.y, kept.width, kept.height};
    window._pixelOrigin = _pixelOrigin + (kept.origin() - _content.origin()) * _scale;
    return window;
}

Texture Texture::withScale(float scale) const {
    require(scale > 0, "a texture's scale must be positive");
    const float factor = _scale / scale;
    Texture scaled = *this;
    scaled._scale = scale;
    scaled._size = {_size.width * factor, _size.height * factor};
    scaled._content = {_content.x * factor, _content.y * factor, _content.width * factor,
                       _content.height * factor};
    if (const auto& m = _slices)
        scaled._slices = {m->left * factor, m->top * factor, m->right * factor, m->bottom * factor};
    return scaled;
}

Texture Texture::withSlices(Margins units) const {
    Texture sliced = *this;
    sliced._slices = units;
    return sliced;
}

Texture Texture::withName(Name name) const {
    Texture named = *this;
    named._name = name;
    return named;
}

void Texture::preload() const {
    if (_page) runtime().pages().preload(*_page);
}

TexturePage& Texture::page() const {
    return *_page;
}

}  // namespace rt
