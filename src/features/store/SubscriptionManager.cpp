#include "features/store/SubscriptionManager.h"

#include "features/store/StoreManager.h"
#include "features/store/platform/FulfilledTransactions.h"
#include "features/store/popups/SubscriptionPopup.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/device/billing/StoreKitWrapper.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/LocalPersist.h"
#include "services/player/SavedMembers.h"

#include <cmath>

namespace game {
namespace {

using rt::Value;
using namespace NotificationType;

constexpr double TEST_PERIOD = 300'000, WITHOUT_A_TRANSACTION = 600'000;

const DeviceMoments CLUB{"com.fernlight.match.subscriptions.SubscriptionManager", {{"*", When::Noted}}};

double expiryBy(const Value& transaction) {
    if (transaction.isNothing()) return rt::now() + WITHOUT_A_TRANSACTION;
    if (!SubscriptionConfigVO::subscription_test_purchase())
        return transaction["subscriptionExpirationDate"].toDouble();
    const double bought = transaction["transactionDate"].toDouble();
    return bought + std::max(1.0, std::ceil((rt::now() - bought) / TEST_PERIOD)) * TEST_PERIOD;
}

}  // namespace

// ---- records ----

const rt::FieldList& SubscriptionDef::fields() {
    using Def = SubscriptionDef;
    static const rt::FieldList list{{"active", &Def::active},
                                    {"sku", &Def::sku},
                                    {"transactionDate", &Def::transactionDate},
                                    {"currentDateTime", &Def::currentDateTime},
                                    {"expirationDateTime", &Def::expirationDateTime},
                                    {"rewards", &Def::rewards}};
    return list;
}

Config<SubscriptionConfigVO> SubscriptionConfigVO::get() {
    return BootstrapConfig::getConfig<SubscriptionConfigVO>("SubscriptionConfig");
}

const rt::FieldList& SubscriptionConfigVO::fields() {
    using VO = SubscriptionConfigVO;
    static const rt::FieldList list{{"checkOnlineTime", &VO::checkOnlineTime},
                                    {"subscriptionAvailable", &VO::subscriptionAvailable},
                                    {"subscriptionZone", &VO::subscriptionZone},
                                    {"coinstore_vip_bundle_min_level", &VO::coinstore_vip_bundle_min_level},
                                    {"coinstore_vip_for_payers", &VO::coinstore_vip_for_payers},
                                    {"coinstore_vip_for_non_payers", &VO::coinstore_vip_for_non_payers},
                                    {"logs_for_subscription", &VO::logs_for_subscription}};
    return list;
}

bool SubscriptionConfigVO::subscription_test_purchase() {
    return Singleton::localPersist().localData().subscription_test_purchase;
}

void SubscriptionConfigVO::set_subscription_test_purchase(bool on) {
    Singleton::localPersist().edit([on](LocalData& data) { data.subscription_test_purchase = on; });
}

// ---- the service ----

SubscriptionManager& Singleton::subscriptionManager() {
    return service<SubscriptionManager>();
}

void SubscriptionManager::injectDependencies(ServicesManager& services) {
    on(bus(), STORE_BUY, [this](const StoreSale& sale) { onStoreBuy(sale); });
    on(bus(), ACTIVATE, [this] {
        startTimer();
        checkOnlineState();
    });
    on(bus(), DEACTIVATE, [this] { _timer.cancel(); });
    on(bus(), LOADING_SCREEN_ACTIVE, [this](bool shows) { _mayCheck = !shows; });
    _handle = Singleton::gs().persistence().registerObject(*this);
    on(services.getService<StoreKitWrapper>().instance(), StoreKitEvent::INITIALIZE_SUCCESS, [this] {
        _extensionReady = true;
        startTimer();
        if (Singleton::lifeManager().inited()) checkOnlineState();
    });
}

void SubscriptionManager::recover(std::string_view, int, const Value& blob) {
    _subscription = rt::readRecord<SubscriptionDef>(blob);
}

void SubscriptionManager::startTimer() {
    _timer.cancel();
    if (_extensionReady) _timer = everyMs(1000, [this] { checkOnlineState(); });
}

Value SubscriptionManager::getSubscriptionData(std::string_view type, Expired includeExpired) const {
    if (!_subscription.active && includeExpired == Expired::LeftOut) return {};
    for (const Value& perk : _subscription.rewards)
        if (perk["type"] == type) return perk;
    return {};
}

bool SubscriptionManager::isSubscriptionActive() {
    if (_subscription.active) deactivate();
    return false;
}

bool SubscriptionManager::isSubscriptionZoneActive(std::string_view zone) const {
    return std::ranges::count(SubscriptionConfigVO::get()->subscriptionZone, zone) > 0;
}

void SubscriptionManager::onStoreBuy(const StoreSale& sale) {
    if (sale.type != StoreManager::SUBSCRIPTION) return;
    const Value& transaction = sale.transactionData;
    _subscription.expirationDateTime = expiryBy(transaction);
    _subscription.transactionDate =
        transaction.isNothing() ? rt::now() : transaction["transactionDate"].toDouble();
    if (transaction["shouldTrack"].toBool())
        rt::make<SubscriptionPopup>(rt::readRecord<CurrencyStoreObject>(sale.item))->pushToQueue();
    _subscription.rewards = rt::readRecord<std::vector<Value>>(sale.item["objects"]);
    _subscription.sku = sale.item["sku"].toString();
    _subscription.currentDateTime = rt::now();
    activate();
}

void SubscriptionManager::activate() {
    _subscription.active = true;
    Singleton::gs().persistence().persistAll();
    tellFriends(std::int64_t(_subscription.expirationDateTime));
    _awaitingTheme.cancel();
    _awaitingTheme = once(bus(), THEME_ASSETS_LOADED, [] { bus().send(SUBSCRIPTION_STATE_CHANGED, true); });
    Singleton::themeManager();  // creates the manager, which listens from then on
    bus().send(CHECK_FOR_THEME_ASSETS);
}

void SubscriptionManager::deactivate() {
    _subscription.active = false;
    _subscription.expirationDateTime = 0;
    Singleton::gs().persistence().persistAll();
    bus().send(SUBSCRIPTION_STATE_CHANGED, false);
}

void SubscriptionManager::checkOnlineState() {
    if (!_extensionReady || !_mayCheck) return;
    const Config<SubscriptionConfigVO> config = SubscriptionConfigVO::get();
    if (rt::now() - _lastCheck < config->checkOnlineTime ||
        !std::ranges::count(config->subscriptionAvailable, PlatformUtil::getPlatform()))
        return;

    _lastCheck = rt::now();
    const Value products = StoreKit::products();
    bool anyIsHeld = false;
    for (const AbstractStoreObject& item :
         Singleton::storeManager().getStoreItems(StoreManager::SUBSCRIPTION)) {
        if (products[item.sku]["transaction"].empty()) continue;
        anyIsHeld = true;
        renew(item, products[item.sku]);
    }
    if (!anyIsHeld) deactivate();
}

// Gives the goods of a payment only once, although every check finds the payment again, and StoreManager may
// have handled it too.
void SubscriptionManager::renew(const AbstractStoreObject& item, const Value& product) {
    const Value& transaction = product["transaction"];
    const bool onTrial = PlatformUtil::isAndroid() && product["isFreeTrial"].toBool();
    const double expiry =
        transaction[onTrial ? "_subscriptionFreeTrialExpirationDate" : "_subscriptionExpirationDate"]
            .toDouble();
    const double date = transaction["_transactionDate"].toDouble();
    const std::string id = IStorePersistence::idOf(product);
    auto& fulfilled = Singleton::service<FulfilledTransactions>();
    const bool isKnown =
        fulfilled.exists(id) || (item.sku == _subscription.sku && date == _subscription.transactionDate);
    if (isKnown || expiry == _subscription.expirationDateTime) return;

    Singleton::gs().saveSoon();
    if (!id.empty()) fulfilled.save(Value(transaction).set(IStorePersistence::ID, id));
    CurrencyStoreObject{item}.buy(
        {}, Value::object(
                {{"subscriptionExpirationDate", expiry}, {"transactionDate", date}, {"shouldTrack", false}}));
}

}  // namespace game
