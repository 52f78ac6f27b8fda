#include "features/store/PurchaseItemPopUp.h"

#include "features/rewards/RewardElement.h"
#include "services/config/ThemeManager.h"
#include "services/player/User.h"
#include "services/sound/SoundIds.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

constexpr double COUNT_DOWN_SECONDS = 0.5;

// The parts of the layout that show these items. Any other item shows its own picture in "icon_other".
constexpr std::pair<std::string_view, std::string_view> ICON_OF_ITEM[] = {
    {"row_breaker", "icon_toycrossbow"},
    {"single_block_breaker", "icon_spacedisplacer"},
    {"column_breaker", "icon_bulletbreaker"},
    {"plus_extra_moves", "icon_plus5moves"},
    {"rainbow", "icon_rainbow"},
    {"rainbow_double", "icon_rainbowdouble"}};

}  // namespace

PurchaseItemPopUp* PurchaseItemPopUp::testInstance() {
    return dynamic_cast<PurchaseItemPopUp*>(FLPopUpManager::getCurrentPopUp());
}

void PurchaseItemPopUp::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("icons", _icons);
    b.need("header", _header);
    b.need("buyText", _buyText);
    b.need("booster_amount_text", _booster_amount_text);
    b.need("explanation", _explanation);
    b.need("Buy_button", _Buy_button);
    b.need("button_close", _button_close);
}

void PurchaseItemPopUp::init() {
    UIBuilderPopup::init();
    _header->setText(localized("purchase_item_title"));
    _buyText->setText(Singleton::textManager().getText("purchase_for_v0", _item.price()));
    _booster_amount_text->setText(amountText(_item.amount));
    _explanation->setText(localized(_item.name) + "\n" + localized(_item.name + "_desc"));
    showIcon();
    if (rt::Container* background = _backgrounds.orderFulfillmentMode) {
        background->setVisible(true);
        for (const auto& child : background->children())
            child->setTint(ThemeManager::getColorOf(ThemeManager::BASE, "popups_icons"));
    }
    tap(_Buy_button, [this] { onBuy(); });
    tap(_button_close, [this] { onExit(); });
}

void PurchaseItemPopUp::showIcon() {
    const auto own =
        std::ranges::find(ICON_OF_ITEM, _item.name, &std::pair<std::string_view, std::string_view>::first);
    const bool hasOwn = own != std::end(ICON_OF_ITEM);
    for (const auto& icon : _icons->children())
        icon->setVisible(icon->name() == (hasOwn ? own->second : "icon_other"));
    if (!hasOwn) RewardElement::showIcon(part<rt::Image>(*_icons, "icon_other"), _item.asset);
}

void PurchaseItemPopUp::postInit() {
    UIBuilderPopup::postInit();
    _topBar.show(*this, "events");
    _topBar.ignoreTaps();
}

void PurchaseItemPopUp::onBuy() {
    if (isClosing() || std::exchange(_agreed, true)) return;
    onButtonClick("buy");
    const int coins = Singleton::user().getCurrencyBalance("coins");
    if (_item.currency_type != "coins" || coins < _item.price()) return closePopUp();

    playSound(SoundIds::SOUND_COINS_PURCHASED);
    tween(COUNT_DOWN_SECONDS).count(coins, coins - _item.price(), [this](double left) {
        _topBar.showCoins(int(left));
    });
    after(COUNT_DOWN_SECONDS, [this] { closePopUp(); });
}

void PurchaseItemPopUp::onExitCallback() {
    _topBar.remove();
    UIBuilderPopup::onExitCallback();
    if (const auto decided = std::move(_decided)) decided(_agreed);
}

}  // namespace game
