#include "features/social/popups/FacebookFriendElement.h"

#include "features/social/pictures/Portrait.h"

namespace game {

void FacebookFriendElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("friendButton", _friendButton);
    b.need("portraitBackground", _portraitBackground);
    b.need("portraitImage", _portraitImage);
    b.need("vipCrownImage", _vipCrownImage);
    b.need("nameText", _nameText);
    b.need("heartAsk", _heartAsk);
    b.need("heartSend", _heartSend);
    b.need("checkImage", _checkImage);
}

void FacebookFriendElement::build() {
    UIBuilderUIElement::build();
    _heartAsk->setVisible(_wish == Hearts::Ask);
    _heartSend->setVisible(_wish == Hearts::Send);
    _nameText->setText(_friend.name);
    _vipCrownImage->setVisible(_friend.vip);
    _portraitBackground->setTexture(texture(Portrait::frameFor(_friend)), rt::Image::Fit::KeepSize);
    Portrait::show(_friend, *_portraitImage);
    setSelected(false);
    tap(_friendButton, [this] { setSelected(!selected()); });
}

}  // namespace game
