#pragma once
#include "ui/popups/GenericImagePopup.h"
#include "ui/popups/GenericPopup.h"

namespace game {

struct RewardDef;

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

class PrivacyPolicyPopup : public GenericPopup {
public:
    explicit PrivacyPolicyPopup(rt::Action accepted);
};

class OutOfLivesPopUp : public GenericImagePopup {
public:
    static constexpr rt::Name NAME = "OutOfLivesPopUp";

    explicit OutOfLivesPopUp(std::string_view origin);
    const std::string& origin() const { return _origin; }

private:
    std::string _origin;
};

// Shows a reward; granting it is the caller's.
class RewardPopup : public GenericImagePopup {
public:
    explicit RewardPopup(const RewardDef&);
};

// A story scene in one sentence: the text with the scene's key.
class VignettePopup : public GenericPopup {
public:
    VignettePopup(std::string_view key, rt::Action closed);
};

}  // namespace game
