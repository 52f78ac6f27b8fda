#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A message with a picture. closeAllPopUps leaves it open: only the player and "force_close_popups" close it.
// `callback` runs afterwards, except after the back key.
class GenericImagePopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "GenericImagePopup";
    static constexpr std::string_view HIDDEN = "hidden";  // as the button's text, it hides the buttons

    GenericImagePopup(std::string_view texture, std::string_view headerText, std::string_view body,
                      std::string_view buttonString = "", rt::Action callback = nullptr)
        : GenericImagePopup(
              NAME,
              {std::string(texture), std::string(headerText), std::string(body), std::string(buttonString)},
              std::move(callback)) {}

    bool forceExit = false;  // closePopUp does nothing unless this is true

    void displayPopUpNoTween(rt::Action shown = nullptr);
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void closePopUpFromBackButton() override;
    void onExit() override;

protected:
    struct Content {
        std::string texture, header, body, button;
    };
    GenericImagePopup(rt::Name popupName, Content, rt::Action callback);

    void bind(rt::Binder&) override;
    void init() override;

    ContainerButton* _okButton = nullptr;
    ContainerButton* _button_close = nullptr;
    rt::TextField* _warning_text = nullptr;
    rt::DisplayObject* _warning_bg = nullptr;

private:
    Content _content;
    rt::Action _callback;
    rt::Image* _image = nullptr;
    rt::TextField* _header = nullptr;
    rt::TextField* _bodyText = nullptr;
    rt::TextField* _buttonText = nullptr;
};

}  // namespace game
