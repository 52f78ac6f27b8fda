#include "features/store/popups/StorePopUp.h"

#include "features/promotions/CRMManager.h"
#include "features/store/BundlePurchase.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/RowFactories.h"
#include "features/store/StoreManager.h"
#include "features/store/SubscriptionManager.h"
#include "features/store/rows/CoinListRows.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using rt::Value;

constexpr std::string_view KNOWN_BUNDLES[] = {"vipbundle",    "smallbundle", "minibundle",
                                              "mediumbundle", "largebundle", "hugebundle"};

// A rule with "history" shows its bundle only to players who have bought it before. "lastPurchaseLess" is the
// longest time since then, in milliseconds.
bool admits(const Value& rule) {
    if (!rule["history"].toBool()) return true;
    const Value purchases = Singleton::user().getPurchases();
    for (const auto& [key, record] : purchases.members()) {
        if (key.find(rule["name"].text()) == key.npos) continue;
        return !rule["lastPurchaseLess"].toBool() ||
               rt::now() < record["last_purchase_ut"].toInt64() + rule["lastPurchaseLess"].toInt64();
    }
    return false;
}

std::vector<std::string> filterList(const FeaturesConfigVO& features) {
    std::vector<std::string> names;
    if (features.bundleInStore["enabled"].toBool()) {
        for (const Value& name : features.bundleInStore["bundleNames"].elements())
            if (std::ranges::count(KNOWN_BUNDLES, name.text())) names.push_back(name.toString());
    } else if (features.bundleFilter["enabled"].toBool()) {
        for (const Value& rule : features.bundleFilter["bundles"].elements())
            if (admits(rule)) names.push_back(rule["name"].toString());
    } else {
        names.assign(std::begin(KNOWN_BUNDLES), std::end(KNOWN_BUNDLES));
    }
    if (!Singleton::subscriptionManager().validForPurchase())
        std::erase(names, StorePopUp::BUNDLE_VIP_PREFIX);
    return names;
}

}  // namespace

StoreRow* StorePopUp::testBuyInstance() {
    for (const auto& shown : FLPopUpManager::getAllPopUps())
        if (const auto store = shown.as<StorePopUp>()) return store->_lastCoinRow;
    return nullptr;
}

void StorePopUp::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("button_close", _button_close);
    b.need("more_offers", _more_offers);
    b.need("scroll_backdrop", _scroll_backdrop);
    b.need("gradient_scale3", _gradient_scale3);
    b.need("newerList", _newerList);  // used by RevampStorePopup, which has the same layout
}

void StorePopUp::init() {
    UIBuilderPopup::init();
    const Config<FeaturesConfigVO> features = BootstrapConfig::getFeaturesConfig();
    const bool allAtOnce = features->bundleInStore["enabled"].toBool();
    const bool hasBundles = features->show_coinstore_bundle &&
                            Singleton::user().unlockedLevelId() >= features->coinstore_bundle_min_level;
    _newerList->setVisible(false);
    addList();
    _more_offers->setVisible(hasBundles);
    if (hasBundles) {
        _filterList = filterList(*features);
        chooseBundles();
        addBundleRow(0);
    }
    addCoinRows();
    tap(_button_close, [this] { closePopUp(); });
    tap(_more_offers, [this] { showMoreOffers(); });
    if (allAtOnce) showMoreOffers();
}

void StorePopUp::addList() {
    rt::Container& holder = *_gradient_scale3->parent();
    const rt::Arrangement rows{.kind = rt::Arrangement::Flow,
                               .gap = OVERLAP_PIXELS,
                               .padding = {OVERLAP_PIXELS, OVERLAP_PIXELS, OVERLAP_PIXELS, OVERLAP_PIXELS},
                               .hAlign = rt::HAlign::Center};
    _list =
        &holder.addChildAt(rt::make<ScrollingContainer>(Singleton::service<StoreRowFactory>().lend(), rows),
                           holder.indexOf(*_gradient_scale3));
    _list->setOptions({.horizontal = false, .scrollBar = false});
    const rt::Rect place = _scroll_backdrop->boundsIn(holder);
    _list->setPosition(place.x, place.y);
    _list->setSize(place.width, place.height);
}

void StorePopUp::chooseBundles() {
    for (const std::string_view type : {StoreManager::BUNDLE, StoreManager::SUBSCRIPTION}) {
        for (const AbstractStoreObject& item : Singleton::storeManager().getStoreItems(type)) {
            if (!std::ranges::count(_filterList, item.name)) continue;
            if (item.visible && item.amount >= _minAmount)
                _bundleData[item.name] = {item};
            else if (type == StoreManager::BUNDLE)
                std::erase(_filterList, item.name);
        }
    }
    if (!_bundleData.contains(std::string(BUNDLE_VIP_PREFIX))) std::erase(_filterList, BUNDLE_VIP_PREFIX);
}

void StorePopUp::addBundleRow(std::size_t position) {
    if (position >= _filterList.size() || !_bundleData.contains(_filterList[position])) return;
    auto& row = static_cast<StoreBundleElement&>(
        *_list->addScrollItem("bundle_instance_" + std::to_string(position)));
    row.init(_bundleData[_filterList[position]]);
    _list->content().setChildIndex(row, _bundleRows++);
}

void StorePopUp::showMoreOffers() {
    _more_offers->setVisible(false);
    for (std::size_t position = 1; position < _filterList.size(); ++position) addBundleRow(position);
}

void StorePopUp::addCoinRows() {
    for (int position = 0;
         const auto& pack : Singleton::storeManager().getStoreItems(StoreManager::CURRENCY)) {
        const std::string name = "storerow_instance_" + std::to_string(position++);
        if (pack.amount < _minAmount || !pack.visible || pack.name != StoreManager::COINS) continue;
        _lastCoinRow = static_cast<StoreRow*>(_list->addScrollItem(name));
        _lastCoinRow->init({pack}, _list->width());
    }
}

void StorePopUp::buy(const CurrencyStoreObject& item) {
    if (isClicked) return;
    isClicked = reportPurchaseTap(item);
    if (isClicked) closeThen([item] { item.requestPayment(); });
}

void StorePopUp::closePopUp(rt::Action closed, TweenMotion motion) {
    if (!isClosing()) bus().send(NotificationType::CONTINUED);
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

void StorePopUp::onExitCallback() {
    UIBuilderPopup::onExitCallback();
    Singleton::crmManager().coinsStoreClosed();
    Singleton::purchaseFlowManager().leave(PurchaseFlowManager::Store::Coins);
}

}  // namespace game
