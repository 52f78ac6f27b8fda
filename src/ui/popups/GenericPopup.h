#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A message with one button. The texts are shown as they are, without a translation. `callback` runs when the
// player has closed the popup.
class GenericPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "GenericPopup";
    static constexpr std::string_view HIDDEN = "hidden";  // as the button's text, it hides the button

    GenericPopup(std::string_view headerText, std::string_view body, std::string_view buttonString = "",
                 rt::Action callback = nullptr);

    void closePopUpFromBackButton() override { closeThen(std::move(_callback)); }

protected:
    void bind(rt::Binder&) override;
    void init() override;

private:
    std::string _headerString, _bodyString, _buttonString;
    rt::Action _callback;
    rt::TextField* _header = nullptr;
    rt::TextField* _body = nullptr;
    rt::TextField* _buttonText = nullptr;
    ContainerButton* _okButton = nullptr;
};

}  // namespace game
