#include "ui/popups/GenericImagePopup.h"

namespace game {

GenericImagePopup::GenericImagePopup(rt::Name popupName, Content content, rt::Action callback)
    : UIBuilderPopup(popupName, "generic_with_image", BackKey::Closes), _content(std::move(content)),
      _callback(std::move(callback)) {}

void GenericImagePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("image", _image);
    b.need("header", _header);
    b.need("bodyText", _bodyText);
    b.need("buttonText", _buttonText);
    b.need("okButton", _okButton);
    b.need("button_close", _button_close);
    b.need("warning_text", _warning_text);
    b.need("warning_bg", _warning_bg);
}

void GenericImagePopup::init() {
    UIBuilderPopup::init();
    const rt::Size room = _image->box();
    _image->setTexture(texture(_content.texture));
    _image->alignPivot();
    const rt::Size picture = _image->box();
    _image->setScale(
        std::min(room.width / std::max(picture.width, 1.f), room.height / std::max(picture.height, 1.f)));

    _header->setText(_content.header);
    _bodyText->setText(_content.body);
    _buttonText->setText(_content.button.empty() ? localized("ok_button_label") : _content.button);
    _warning_bg->setVisible(false);
    _warning_text->setVisible(false);
    for (ContainerButton* button : {_okButton, _button_close}) {
        button->setVisible(_content.button != HIDDEN);
        tap(button, [this] { onExit(); });
    }
}

void GenericImagePopup::displayPopUpNoTween(rt::Action shown) {
    _tweenMotion = NoTween;
    displayPopUp(std::move(shown));
}

void GenericImagePopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (forceExit) UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

void GenericImagePopup::closePopUpFromBackButton() {
    forceExit = true;
    closePopUp();
}

void GenericImagePopup::onExit() {
    forceExit = true;
    closeThen(std::move(_callback));
}

}  // namespace game
