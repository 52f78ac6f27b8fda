#include "features/social/popups/ThemedPopup.h"

#include "services/config/ThemeManager.h"

namespace game {

void ThemedPopup::init() {
    constexpr std::string_view THEME = "popups_icons", COLOR = "normal";
    constexpr rt::Color WITHOUT_A_THEME = 0x1388b3;
    UIBuilderPopup::init();
    if (!_backgrounds.quadSprite || !_backgrounds.orderFulfillmentMode) return;
    _backgrounds.orderFulfillmentMode->setVisible(true);
    _backgrounds.orderFulfillmentMode->setTint(ThemeConfigVO::get()->themes[THEME].has(COLOR)
                                                   ? ThemeManager::getColorOf(THEME, COLOR)
                                                   : WITHOUT_A_THEME);
}

}  // namespace game
