#include "features/social/popups/InviteItem.h"

#include "features/social/SocialInterface.h"
#include "features/social/pictures/Portrait.h"
#include "runtime/Runtime.h"

namespace game {

void InviteItem::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("fname", _fname);
    b.need("portrait", _portrait);
    b.need("portraitBackground", _portraitBackground);
    b.need("vipCrown", _vipCrown);
    b.need("pin_red", _pin_red);
    b.need("pin_blue", _pin_blue);
    b.need("pin_green", _pin_green);
    b.need("heartButton", _heartButton);
    b.need("heartCheck", _heartCheck);
    b.need("mailButton", _mailButton);
    b.need("mailCheck", _mailCheck);
    b.need("request_lives_icon", _request_lives_icon);
    b.need("request_lives_icon_checked", _request_lives_icon_checked);
}

void InviteItem::init(const Friend& person, Purpose purpose) {
    _friend = person;
    _purpose = purpose;
    _fname->setText(Singleton::socialInterface().isFacebookConnected() ? firstWordOf(person.name)
                                                                       : person.name);
    _vipCrown->setVisible(person.vip);
    _portraitBackground->setTexture(texture(Portrait::frameFor(person)), rt::Image::Fit::KeepSize);
    Portrait::show(person, *_portrait);
    pinUp();
    for (ContainerButton* button :
         {_heartButton, _mailButton, _request_lives_icon, _request_lives_icon_checked})
        tap(button, [this] { setSelected(!_selected); });
    update();
}

void InviteItem::pinUp() {
    constexpr float STEEPEST = 0.3f;
    rt::Random& random = rt::runtime().random();
    rt::DisplayObject* const pins[] = {_pin_red, _pin_blue, _pin_green};
    for (rt::DisplayObject* pin : pins) pin->setVisible(false);
    rt::DisplayObject& pin = *pins[random.below(std::size(pins))];
    pin.setVisible(true);
    pin.setRotation(float(random.uniform() * 2 - 1) * STEEPEST);
}

void InviteItem::setSelected(bool selected) {
    _selected = selected;
    update();
}

void InviteItem::update() {
    const bool asks = _purpose == Purpose::AskForHeart;
    _request_lives_icon->setVisible(asks && !_selected);
    _request_lives_icon_checked->setVisible(asks && _selected);
    _heartButton->setVisible(_purpose == Purpose::SendHeart);
    _heartCheck->setVisible(_selected);
    _mailButton->setVisible(_purpose == Purpose::Invite);
    _mailCheck->setVisible(_selected);
}

rt::Ref<rt::DisplayObject> InviteItemFactory::createScrollItem(std::string_view instanceName) {
    const auto item = rt::make<InviteItem>();
    item->setName(instanceName);
    return item;
}

}  // namespace game
