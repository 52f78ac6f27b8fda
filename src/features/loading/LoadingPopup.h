#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A turning wheel that keeps the player waiting until "hideLoadingPopup".
class LoadingPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "LoadingPopup";

    LoadingPopup() : UIBuilderPopup(NAME, "loading_popup", BackKey::Ignored) {}

private:
    void init() override {
        UIBuilderPopup::init();
        once(bus(), NotificationType::HIDE_LOADING_POPUP, [this] { onExit(); });
    }
};

}  // namespace game
