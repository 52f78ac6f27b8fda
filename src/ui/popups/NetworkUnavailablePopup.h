#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game {

class NetworkUnavailablePopup : public GenericImagePopup {
public:
    static constexpr rt::Name NAME = "NetworkUnavailablePopup";

    explicit NetworkUnavailablePopup(rt::Action callback = nullptr, std::string_view bodyKey = "");

    void closePopUpFromBackButton() override { onExit(); }

private:
    static void markShown();  // defined in features/promotions/PopupAnswers.cpp
};

}  // namespace game
