#include "features/settings/SettingsPopUp.h"

#include "features/promotions/PopupFlowManager.h"
#include "features/settings/HowToPlay.h"
#include "services/config/ThemeManager.h"
#include "services/device/PlatformUtil.h"

namespace game {

void SettingsPopUp::bind(rt::Binder& b) {
    AudioSettingsPopup::bind(b);
    b.need("setting_support_button", _setting_support_button);
    b.need("setting_help_button", _setting_help_button);
    b.need("setting_home_button", _setting_home_button);
    b.need("button_close", _button_close);
    b.maybe("resumeButton", _resumeButton);
}

void SettingsPopUp::init() {
    constexpr float BUTTON_PITCH = 232;
    AudioSettingsPopup::init();
    tintBackground();
    _setting_home_button->setEnabled(_level.numericId != 1);
    _setting_help_button->setEnabled(HowToPlay::hasCards());
    _setting_help_button->setVisible(_setting_help_button->enabled());
    closeRanks({_setting_support_button, _setting_help_button},
               rt::lerp(_setting_support_button->position(), _setting_help_button->position(), 0.5f),
               BUTTON_PITCH);

    tap(_button_close, [this] { closePopUp(); });
    tap(_resumeButton, [this] { closePopUp(); });
    tap(_setting_support_button, [] { PlatformUtil::sendToCS(); });
    tap(_setting_help_button, [this] { closeThen([] { HowToPlay::instance().init(); }); });
    tap(_setting_home_button, [this] {
        closeThen([level = _level] { Singleton::popupFlowManager().showConfirmQuitGamePopup(level); });
    });
}

void SettingsPopUp::tintBackground() {
    rt::Container* pattern = _backgrounds.orderFulfillmentMode;
    if (!_backgrounds.quadSprite || !pattern) return;
    pattern->setVisible(true);
    for (const auto& picture : pattern->children())
        picture->setTint(ThemeManager::getColorOf(ThemeManager::BASE, "popups_icons"));
}

}  // namespace game
