#include "features/social/SignInPopups.h"

namespace game {

void QuestionPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("header", _header);
    b.need("body", _body);
    b.need("yesText", _yesText);
    b.need("noText", _noText);
    b.need("yesButton", _yesButton);
    b.need("noButton", _noButton);
}

void QuestionPopup::init() {
    UIBuilderPopup::init();
    _header->setText(localized(_keys.header));
    _body->setText(localized(_keys.body));
    _yesText->setText(localized(_keys.yes));
    _noText->setText(localized(_keys.no));
    tap(_noButton, [this] { closePopUp(); });
    tap(_yesButton, [this] {
        _saidYes = true;
        closePopUp();
    });
}

void QuestionPopup::onExitCallback() {
    UIBuilderPopup::onExitCallback();
    _answer(_saidYes);
}

SaveYourProgressPopup::SaveYourProgressPopup(std::function<void()> connect)
    : QuestionPopup("SaveYourProgressPopup",
                    {"sign_in_label", "sign_in_body", "sign_in_label", "not_now_label"},
                    [connect = std::move(connect)](bool yes) {
                        if (yes) connect();
                    }) {}

}  // namespace game
