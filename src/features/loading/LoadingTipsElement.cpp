#include "features/loading/LoadingTipsElement.h"

#include "runtime/Runtime.h"

namespace game {

std::optional<LoadingTipDef> LoadingTipsElement::chooseTip() {
    const std::optional<TipOccasion> now = occasion();
    if (!now) return std::nullopt;
    const Config<LoadingTipsConfigVO> config = LoadingTipsConfigVO::get();
    const LoadingTipDef* tip = config->choose(*now, rt::runtime().random());
    return tip ? std::optional(*tip) : std::nullopt;
}

void LoadingTipsElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("image", _image);
    b.need("text", _text);
}

void LoadingTipsElement::build() {
    UIBuilderUIElement::build();
    setName("loadingTip");
    _text->setText(localized(_tip.text));

    const rt::Rect place = _image->bounds();
    _image->setTexture(texture(_tip.image));
    _image->alignPivot();
    _image->setPosition(place.center());
    _image->setScale(place.height / _image->texture().height());
}

}  // namespace game
