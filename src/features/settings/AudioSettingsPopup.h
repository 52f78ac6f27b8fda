#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// The common part of the settings at home and those in a level: the switches for music and for sounds.
class AudioSettingsPopup : public UIBuilderPopup {
protected:
    AudioSettingsPopup(rt::Name popupName, std::string_view layoutName)
        : UIBuilderPopup(popupName, layoutName, BackKey::Closes) {}

    void bind(rt::Binder&) override;
    void init() override;

    // Spreads the visible objects evenly round `middle`, so that hidden ones leave no gap.
    static void closeRanks(const std::vector<rt::DisplayObject*>&, rt::Point middle, float pitch);

private:
    struct Switch {
        ContainerButton *on = nullptr, *off = nullptr;
    };
    static void show(const Switch&, bool isOn);
    void flip(const Switch&, bool isOn);

    Switch _music, _sound;
};

}  // namespace game
