#include "features/settings/AudioSettingsPopup.h"

#include "runtime/clock/Tween.h"
#include "services/sound/Sounds.h"

namespace game {

void AudioSettingsPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("setting_music_on_button", _music.on);
    b.need("setting_music_off_button", _music.off);
    b.need("setting_volume_on_button", _sound.on);
    b.need("setting_volume_off_button", _sound.off);
}

void AudioSettingsPopup::init() {
    UIBuilderPopup::init();
    show(_music, Singleton::soundManager().isMusicOn());
    show(_sound, Singleton::soundManager().isSoundOn());
    for (ContainerButton* button : {_music.on, _music.off})
        tap(button, [this] {
            Singleton::soundManager().toggleMusic();
            flip(_music, Singleton::soundManager().isMusicOn());
        });
    for (ContainerButton* button : {_sound.on, _sound.off})
        tap(button, [this] {
            Singleton::soundManager().toggleSound();
            flip(_sound, Singleton::soundManager().isSoundOn());
        });
}

void AudioSettingsPopup::show(const Switch& pair, bool isOn) {
    pair.on->setVisible(isOn);
    pair.on->setEnabled(isOn);
    pair.off->setVisible(!isOn);
    pair.off->setEnabled(!isOn);
}

// The two buttons look like one switch, whose knob slides over.
void AudioSettingsPopup::flip(const Switch& pair, bool isOn) {
    constexpr float KNOB_OFF_CENTRE = 30;
    show(pair, isOn);
    const float end = isOn ? KNOB_OFF_CENTRE : -KNOB_OFF_CENTRE;
    if (rt::DisplayObject* knob = (isOn ? pair.on : pair.off)->find("knob"))
        tween(*knob, 0.2).from(rt::Property::X, -end).x(end).ease(rt::ease::BackOut);
}

void AudioSettingsPopup::closeRanks(const std::vector<rt::DisplayObject*>& row, rt::Point middle,
                                    float pitch) {
    const auto shows = [](const rt::DisplayObject* member) { return member && member->visible(); };
    float x = middle.x - pitch * float(std::ranges::count_if(row, shows) - 1) / 2;
    for (rt::DisplayObject* member : row)
        if (shows(member)) member->setPosition(std::exchange(x, x + pitch), middle.y);
}

}  // namespace game
