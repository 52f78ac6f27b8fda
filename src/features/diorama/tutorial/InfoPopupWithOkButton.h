#pragma once

#include "ui/ContainerButton.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A popup for any layout with an "okButton", which closes it.
class InfoPopupWithOkButton : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "InfoPopupWithOkButton";
    static constexpr std::string_view DIORAMA_HELP = "snapshots_FTUE_popup";

    explicit InfoPopupWithOkButton(std::string_view popupLayout, rt::Action closeCallback = nullptr,
                                   rt::Name className = NAME)
        : UIBuilderPopup(className, popupLayout, BackKey::Closes) {
        setExitCallback(std::move(closeCallback));
    }

private:
    void bind(rt::Binder& b) override {
        UIBuilderPopup::bind(b);
        b.need("okButton", _okButton);
    }
    void init() override {
        UIBuilderPopup::init();
        tap(_okButton, [this] { closePopUp(); });
    }

    ContainerButton* _okButton = nullptr;
};

}  // namespace game
