#include "ui/popups/GenericPopup.h"

namespace game {

GenericPopup::GenericPopup(std::string_view headerText, std::string_view body, std::string_view buttonString,
                           rt::Action callback)
    : UIBuilderPopup(NAME, "generic_popup", BackKey::Closes), _headerString(headerText), _bodyString(body),
      _buttonString(buttonString), _callback(std::move(callback)) {}

void GenericPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("header", _header);
    b.need("body", _body);
    b.need("buttonText", _buttonText);
    b.need("okButton", _okButton);
}

void GenericPopup::init() {
    UIBuilderPopup::init();
    _header->setText(_headerString);
    _body->setText(_bodyString);
    if (_buttonString == HIDDEN) return _okButton->setVisible(false);
    _buttonText->setText(_buttonString.empty() ? localized("ok_button_label") : _buttonString);
    tap(this, [this] { closeThen(std::move(_callback)); });
}

}  // namespace game
