#include "features/store/rows/CoinListRows.h"

#include "features/store/popups/StorePopUp.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LifeManager.h"
#include "services/texts/TextManager.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"

#include <cmath>

namespace game {

static constexpr std::pair<std::string_view, std::string_view> PICTURE_OF_BUNDLE[] = {
    {"hugebundle", "bundle_huge"},
    {"largebundle", "bundle_large"},
    {"mediumbundle", "bundle_medium"},
    {"smallbundle", "bundle_small"},
    {"minibundle", "bundle_tiny"}};

void CoinListRow::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("pictures", _pictures);
    b.need("amount", _amount);
    b.need("buttonText", _buttonText);
    b.need("containerButton", _containerButton);
}

void CoinListRow::sell(CurrencyStoreObject item) {
    _item = std::move(item);
    _buttonText->setText(_item.getFormatCurrency());
    _containerButton->useTracking = false;
    tap(_containerButton, [this] {
        for (rt::Container* above = parent(); above; above = above->parent())
            if (auto* popup = dynamic_cast<StorePopUp*>(above)) return popup->buy(_item);
    });
}

rt::DisplayObject* CoinListRow::showOnly(std::string_view picture) {
    for (const auto& child : _pictures->children()) child->setVisible(child->name() == picture);
    return _pictures->childByName(picture);
}

void StoreRow::init(CurrencyStoreObject pack, float listWidth) {
    const float inALine = std::max(1.f, std::floor(listWidth / width()));
    scaleToWidth(listWidth / inALine - StorePopUp::OVERLAP_PIXELS * inALine);

    // A first purchase brings unlimited hearts with any pack, a later one only with the cheapest pack that
    // reaches the minimum price.
    const LifeManager& hearts = Singleton::lifeManager();
    const double price = std::round(pack.cost() * 100) / 100;
    pack.grantsUnlimitedLives =
        hearts.infiniteAvailableForFirstPurchase() || (hearts.infiniteAvailableForPurchaseBonus(price) &&
                                                       !hearts.infiniteAvailableForPurchaseBonus(price - 1));
    part(*_sprite, "button_gold").setVisible(pack.grantsUnlimitedLives);
    part(*_sprite, "button_green").setVisible(!pack.grantsUnlimitedLives);

    showOnly("coinstore_icon_" + std::to_string(pack.amount));
    _amount->setText(Singleton::textManager().getText(pack.description.substr(0, pack.description.find(". ")),
                                                      pack.amount));
    sell(std::move(pack));
}

void StoreBundleElement::bind(rt::Binder& b) {
    CoinListRow::bind(b);
    b.need("discountAmount", _discountAmount);
}

void StoreBundleElement::init(const CurrencyStoreObject& bundle) {
    showOnly({});
    for (const auto& [name, picture] : PICTURE_OF_BUNDLE) {
        auto* shown = name == bundle.name ? dynamic_cast<rt::Container*>(showOnly(picture)) : nullptr;
        if (shown && (name == "hugebundle" || name == "largebundle")) addSparkles(*shown);
    }
    _amount->setText(std::to_string(bundle.amount));
    _discountAmount->setText(Singleton::textManager().getText("offer_discount", bundle.discountAmount));
    _discountAmount->parent()->setVisible(bundle.discountAmount > 0);
    sell(bundle);
}

void StoreBundleElement::addSparkles(rt::Container& picture) {
    const rt::Point middle = part(picture, "bundle_icon").bounds().center();
    ParticleField* field = &picture.add<ParticleField>();
    field->run(ParticleField::POPUP);
    Singleton::particleEffects().activatePresetEffects(*field, middle, {"gameStoreChest_particles"});
    on(bus(), NotificationType::START_SCROLLING_SCREEN, [field] { field->stop(); });
    on(bus(), NotificationType::STORE_SCREEN_TAB_OPEN, [field] { field->run(ParticleField::POPUP); });
}

}  // namespace game
