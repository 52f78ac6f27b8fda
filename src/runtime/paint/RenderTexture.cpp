#include "runtime/paint/RenderTexture.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/paint/Painter.h"
#include "runtime/paint/TexturePage.h"

namespace rt {

RenderTexture::RenderTexture(Size size, float scale) {
    if (scale <= 0) scale = runtime().stage().pixelsPerUnit();
    scale = std::min(scale, (MAX_TEXTURE_SIZE - 1) / std::max({size.width, size.height, 1.f}));
    const auto pixels = [&](float units) { return std::max(1, int(std::ceil(units * scale))); };
    _texture = Texture::ofPage(make<TexturePage>(pixels(size.width), pixels(size.height)), scale)
                   .cut(Rect::of(size));
}

void RenderTexture::draw(DisplayObject& object, const Matrix& transform) {
    TexturePage& page = _texture.page();
    Drawing drawing;
    Painter painter(drawing, {0, 0, float(page.width()), float(page.height())});
    object.paint(painter, Matrix::scaling(_texture.scale(), _texture.scale()) * transform, {});
    require(std::ranges::count(drawing.pages, &page, &Ref<TexturePage>::get) == 0,
            "a render texture cannot be drawn into itself");
    page.draw(std::move(drawing));
    runtime().pages().hurry(page);
}

void RenderTexture::clear() {
    _texture.page().clear();
}

}  // namespace rt
