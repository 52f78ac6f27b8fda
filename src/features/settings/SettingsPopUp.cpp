#include "features/settings/SettingsPopUp.h"

#include "features/promotions/PopupFlowManager.h"
#include "services/sound/Sounds.h"

namespace game {

void SettingsPopUp::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("panel", _panel);
    b.need("closeButton", _closeButton);
    b.need("musicButton", _musicButton);
    b.need("musicOff", _musicOff);
    b.need("soundButton", _soundButton);
    b.need("soundOff", _soundOff);
    b.need("levelButtons", _levelButtons);
    b.need("homeButton", _homeButton);
    b.need("resumeButton", _resumeButton);
}

void SettingsPopUp::init() {
    constexpr float HEIGHT_OF_LEVEL_BUTTONS = 120;
    UIBuilderPopup::init();
    showSwitches();
    if (_place == Place::Home) {
        _levelButtons->setVisible(false);
        _panel->setHeight(_panel->height() - HEIGHT_OF_LEVEL_BUTTONS);
    }

    tap(_closeButton, [this] { closePopUp(); });
    tap(_resumeButton, [this] { closePopUp(); });
    tap(_homeButton, [this] { closeThen([] { Singleton::popupFlowManager().showQuitLevelPopup(); }); });
    tap(_musicButton, [this] {
        Singleton::soundManager().toggleMusic();
        showSwitches();
    });
    tap(_soundButton, [this] {
        Singleton::soundManager().toggleSound();
        showSwitches();
    });
}

void SettingsPopUp::showSwitches() {
    _musicOff->setVisible(!Singleton::soundManager().isMusicOn());
    _soundOff->setVisible(!Singleton::soundManager().isSoundOn());
}

}  // namespace game
