#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// For any popup that keeps the player waiting: closes it on "hideLoadingPopup", or after half a minute.
void leaveOnceLoaded(BaseUIBuilderPopup&, rt::Scope& ofThePopup);

// A turning wheel.
class LoadingPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "LoadingPopup";

    LoadingPopup() : UIBuilderPopup(NAME, "loading_popup", BackKey::Ignored) {}

private:
    void init() override {
        UIBuilderPopup::init();
        leaveOnceLoaded(*this, scope());
    }
};

}  // namespace game
