// STAND-IN
#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A question with a green and a blue answer. The back key and any other way out count as no.
class QuestionPopup : public UIBuilderPopup {
public:
    struct Keys {
        std::string_view header, body, yes, no;
    };
    QuestionPopup(rt::Name popupName, Keys keys, rt::Function<void(bool yes)> answer)
        : UIBuilderPopup(popupName, "question_popup", BackKey::Closes), _keys(keys),
          _answer(std::move(answer)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onExitCallback() override;

    Keys _keys;
    rt::Function<void(bool)> _answer;
    bool _saidYes = false;
    rt::TextField* _header = nullptr;
    rt::TextField* _body = nullptr;
    rt::TextField* _yesText = nullptr;
    rt::TextField* _noText = nullptr;
    ContainerButton* _yesButton = nullptr;
    ContainerButton* _noButton = nullptr;
};

class SaveYourProgressPopup : public QuestionPopup {
public:
    explicit SaveYourProgressPopup(std::function<void()> connect);
};

}  // namespace game
