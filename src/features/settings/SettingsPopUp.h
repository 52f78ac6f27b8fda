#pragma once
#include "board/definitions/LevelDef.h"
#include "features/settings/AudioSettingsPopup.h"

namespace game {

// The settings within a level, which also pause it: the switches, support, how to play, and the way home.
class SettingsPopUp : public AudioSettingsPopup {
public:
    static constexpr rt::Name NAME = "SettingsPopUp";
    explicit SettingsPopUp(LevelDef level)
        : AudioSettingsPopup(NAME, "settings_revamp_popup"), _level(std::move(level)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void tintBackground();

    LevelDef _level;
    ContainerButton *_setting_support_button = nullptr, *_setting_help_button = nullptr;
    ContainerButton *_setting_home_button = nullptr, *_button_close = nullptr, *_resumeButton = nullptr;
};

}  // namespace game
