#include "ui/images/PixelMaskDisplayObject.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/layout/LayoutElement.h"

namespace game {
namespace {

const rt::LayoutClasses::Entry ENTRY{"PixelMaskDisplayObject", [](rt::LayoutElement& element) {
                                         auto made = rt::make<PixelMaskDisplayObject>(
                                             -1.f, element.take("isAnimated").toBool(true));
                                         made->setInverted(element.take("inverted").toBool());
                                         return made;
                                     }};

}  // namespace

void PixelMaskDisplayObject::build() {
    Container::build();
    on(rt::runtime().stage(), rt::TEXTURES_RESTORED, [this] { refreshRenderTextures(); });
}

void PixelMaskDisplayObject::setPixelMask(rt::Ref<rt::DisplayObject> mask) {
    _pixelMask = std::move(mask);
    if (!_pixelMask) return _textures.reset();
    if (_pixelMask->bounds().empty())
        throw rt::LoadError("Mask must have dimensions. Current dimensions are " +
                            rt::numberToText(_pixelMask->width()) + "x" +
                            rt::numberToText(_pixelMask->height()) + ".");
    refreshRenderTextures();
}

void PixelMaskDisplayObject::setInverted(bool inverted) {
    _inverted = inverted;
    refreshRenderTextures();
}

void PixelMaskDisplayObject::refreshRenderTextures() {
    if (!_pixelMask || _pixelMask->bounds().empty()) return;
    const rt::Size size{_pixelMask->width(), _pixelMask->height()};
    const float scale = std::max(_scaleFactor, 0.f);
    _textures = {rt::RenderTexture(size, scale), rt::RenderTexture(size, scale),
                 _inverted ? "maskinverted" : "mask"};
}

}  // namespace game
