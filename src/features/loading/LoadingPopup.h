#pragma once
#include "data/Log.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A turning wheel that keeps the player waiting until "hideLoadingPopup", or until it has taken too long.
class LoadingPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "LoadingPopup";

    LoadingPopup() : UIBuilderPopup(NAME, "loading_popup", BackKey::Ignored) {}

private:
    static constexpr int PATIENCE_SECONDS = 30;

    void init() override {
        UIBuilderPopup::init();
        once(bus(), NotificationType::HIDE_LOADING_POPUP, [this] { onExit(); });
        after(PATIENCE_SECONDS, [this] {
            rt::getLogger("LoadingPopup").error("Nobody ended the loading wheel");
            onExit();
        });
    }
};

}  // namespace game
