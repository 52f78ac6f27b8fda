#include "features/promotions/EndOfContentPopup.h"

#include "features/promotions/CRMManager.h"
#include "services/config/ThemeManager.h"
#include "ui/DisplayUtils.h"

namespace game {

namespace {
constexpr rt::Color COLOR_WITHOUT_THEME = DisplayUtils::combineRGB(19, 136, 179);
}

void EndOfContentPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("buybutton", _buybutton);
}

void EndOfContentPopup::init() {
    UIBuilderPopup::init();
    tap(_buybutton, [this] { closePopUp(); });
    if (!_backgrounds.quadSprite || !_backgrounds.orderFulfillmentMode) return;
    const bool themed = ThemeConfigVO::get()->themes["popups_icons"].has("normal");
    _backgrounds.orderFulfillmentMode->setVisible(true);
    _backgrounds.orderFulfillmentMode->setTint(themed ? ThemeManager::getColorOf("popups_icons", "normal")
                                                      : COLOR_WITHOUT_THEME);
}

void EndOfContentPopup::onExitCallback() {
    Singleton::crmManager().endOfContent();
    UIBuilderPopup::onExitCallback();
}

}  // namespace game
