// STAND-IN
#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Music and sounds on or off; in a level also the way out of it.
class SettingsPopUp : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "SettingsPopUp";
    enum class Place { Home, Level };
    explicit SettingsPopUp(Place place)
        : UIBuilderPopup(NAME, "settings_popup", BackKey::Closes), _place(place) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showSwitches();

    Place _place;
    ContainerButton *_closeButton = nullptr, *_musicButton = nullptr, *_soundButton = nullptr;
    ContainerButton *_homeButton = nullptr, *_resumeButton = nullptr;
    rt::DisplayObject *_panel = nullptr, *_levelButtons = nullptr, *_musicOff = nullptr, *_soundOff = nullptr;
};

}  // namespace game
