#include "features/tutorial/layers/NarrationElements.h"

#include "features/rewards/FirstTryWinManager.h"
#include "runtime/clock/Tween.h"
#include "services/assets/AssetManager.h"
#include "services/bus/BoardNotifications.h"

namespace game {

rt::DisplayObject* UINarrationContainer::hitTest(rt::Point local) {
    rt::DisplayObject* hit = Container::hitTest(local);
    for (rt::DisplayObject* each = hit; each && each != this; each = each->parent())
        if (dynamic_cast<ContainerButton*>(each)) return hit;
    return nullptr;
}

void UIArrow::build() {
    UIAbstractElement::build();
    setTouchable(false);
    auto& image = add<rt::Image>(Singleton::assetManager().getTexture("qz_FTUE_arrow"));
    tween(image, 0.5).y(20).ease(rt::ease::SineInOut).endless().yoyo();
}

UIBalloon::UIBalloon(rt::Value data)
    : UIBuilderUIElement("tutorial_balloon", data["layout"].toString("FTUE_speech_layout")),
      _data(std::move(data)) {}

void UIBalloon::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("body", _body);
    b.need("image", _image);
    b.need("ftue_speechbubble", _bubble);
}

void UIBalloon::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    _body->setText(localized(_data["text"].toString()));
    if (_data.has("asset")) _image->setTexture(texture(_data["asset"].text()), rt::Image::Fit::KeepSize);
    if (_data.has("text_asset")) {
        const auto picture = rt::make<rt::Image>(texture(_data["text_asset"].text()));
        picture->alignPivot();
        addBelowText(picture, _body->y() + _body->height());
    }
    if (_data.has("text_sprite_layout")) {
        const auto element =
            rt::make<UIBuilderUIElement>(rt::Name(), _data["text_sprite_layout"].text(), Scaling::ToParent);
        element->alignPivot(0.5f, 0);
        addBelowText(element, _body->y() + _body->pivotY());
    }

    rt::Point shift = shiftBy("bubble_x_offset", "bubble_y_offset");
    if (Singleton::firstTryWinManager().enabled())
        shift = shift + shiftBy("bubble_x_offset_1tw", "bubble_y_offset_1tw");
    _image->setPosition(_image->position() + shift);
    playLayoutTweens("onOpen");
}

void UIBalloon::addBelowText(rt::Ref<rt::DisplayObject> extra, float y) {
    extra->setPosition(_body->x(), y);
    _bubble->setHeight(_bubble->height() + extra->height());
    _body->parent()->addChild(std::move(extra));
}

rt::Point UIBalloon::shiftBy(std::string_view xKey, std::string_view yKey) const {
    return {_data[xKey].toFloat(), _data[yKey].toFloat()};
}

void UIButton::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("buttonText", _buttonText);
    b.need("containerButton", _containerButton);
}

void UIButton::build() {
    UIBuilderUIElement::build();
    _buttonText->setText(localized(_textKey));
    tap(_containerButton, [] { bus().send(NotificationType::TAP); });
}

}  // namespace game
