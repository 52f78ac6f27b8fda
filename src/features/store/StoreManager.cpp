#include "features/store/StoreManager.h"

#include "features/rewards/LootTable.h"
#include "features/rewards/Rewarder.h"
#include "features/store/ConfirmedPayments.h"
#include "features/store/Payments.h"
#include "features/store/PurchasePopupsFlow.h"
#include "features/store/PurchaseTracking.h"
#include "features/store/StoreUtils.h"
#include "features/store/platform/FulfilledTransactions.h"
#include "features/store/platform/StoreWrapper.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/PlatformUtil.h"
#include "services/gs/GS.h"
#include "services/player/HeartRebalanceConfigVO.h"
#include "services/player/User.h"
#include "services/texts/MoneyText.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;

std::optional<AbstractStoreObject> itemFrom(const std::string& key, const Value& record) {
    try {
        return rt::readRecord<AbstractStoreObject>(record);
    } catch (const rt::LoadError& error) {
        rt::getLogger("Store").error("The item \"%s\" is not sold: %s", key.c_str(), error.what());
        return std::nullopt;
    }
}

// The records of cascade sales use other names for the price and the title.
Value asStoreRecord(Value sale) {
    constexpr std::pair<const char*, const char*> SPELLINGS[] = {{"pricePerUnit", "costOverride"},
                                                                 {"displayName", "display_name"}};
    for (const auto& [theirs, ours] : SPELLINGS)
        if (sale.has(theirs)) sale.set(ours, Value(sale[theirs]));
    return sale.set("currency_type", StoreManager::DOLLARS).set("source", StoreManager::CASCADE_SALE);
}

std::string_view storePlatform() {
    using namespace PlatformUtil;
    const std::string_view platform = getPlatform();
    if (platform == PLATFORM_ANDROID || platform == PLATFORM_AMAZON || platform == PLATFORM_IOS)
        return platform;
    return isWeb() ? StoreFactory::PLATFORM_FACEBOOK : StoreFactory::PLATFORM_FAKE;
}

}  // namespace

StoreManager& Singleton::storeManager() {
    return service<StoreManager>();
}

// ---- the catalogue ----

StoreManager::Catalogue StoreManager::Catalogue::read() {
    Catalogue catalogue;
    const Value items = BootstrapConfig::getConfig(ConfigsNames::STORE_CONFIG);
    for (const auto& [key, record] : items.members())
        if (const auto item = itemFrom(key, record)) catalogue.add(*item);

    catalogue.cascadeSales = BootstrapConfig::getConfig(ConfigsNames::CASCADE_SALES_STORE_CONFIG);
    for (const auto& [key, record] : catalogue.cascadeSales.members())
        if (const auto item = record.has("sku") ? itemFrom(key, asStoreRecord(record)) : std::nullopt)
            catalogue.add(*item);
    return catalogue;
}

void StoreManager::Catalogue::add(AbstractStoreObject item) {
    if (item.isForRealMoney()) forRealMoney.push_back({item});
    if (item.type == LIFE)
        life = {std::move(item)};
    else
        byType[item.type].push_back(item);
}

const StoreManager::Catalogue& StoreManager::catalogue() const {
    if (!_catalogue) _catalogue = Catalogue::read();
    return *_catalogue;
}

void StoreManager::init() {
    _catalogue.reset();
    std::vector<StoreProduct> products;
    for (const CurrencyStoreObject& item : catalogue().forRealMoney)
        if (!item.sku.empty()) products.push_back({item.sku, std::string(StoreProduct::CONSUMABLE)});

    Singleton::subscriptionManager();  // created first, so that it hears the billing start
    _transactions = rt::Ref(&Singleton::service<FulfilledTransactions>());
    StoreWrapper::initStore(std::move(products), storePlatform(), _transactions.get(),
                            guarded([this](const StoreEvent& event) { onPurchaseSuccess(event); }));
    Singleton::purchasePopupsFlow().init();  // listens after StoreManager, which gives the goods
    PlatformUtil::isWeb() ? Singleton::service<PurchaseTrackingFacebook>()
                          : Singleton::service<PurchaseTracking>();
    Singleton::service<ConfirmedPayments>().completePendingTransactions();
}

const std::vector<AbstractStoreObject>& StoreManager::getStoreItems(Text type) const {
    static const std::vector<AbstractStoreObject> NONE;
    const auto found = catalogue().byType.find(type);
    return found == catalogue().byType.end() ? NONE : found->second;
}

std::optional<AbstractStoreObject> StoreManager::getStoreItem(Text type, Text name) const {
    if (type == LIFE) return life();
    const auto& items = getStoreItems(type);
    const auto found = std::ranges::find(items, name, &AbstractStoreObject::name);
    return found == items.end() ? std::nullopt : std::optional(*found);
}

std::optional<AbstractStoreObject> StoreManager::getStoreObjectBySku(Text sku) const {
    for (const auto& [type, items] : catalogue().byType)
        for (const AbstractStoreObject& item : items)
            if (!sku.empty() && item.sku == sku) return item;
    return std::nullopt;
}

std::optional<CurrencyStoreObject> StoreManager::getStoreObject(Text sku) const {
    for (const CurrencyStoreObject& item : catalogue().forRealMoney)
        if (!sku.empty() && item.sku == sku) return item;
    return std::nullopt;
}

std::optional<CurrencyStoreObject> StoreManager::getCascadeSale(Text name) const {
    const Value& record = cascadeSales()[name];
    if (!record.has("sku")) return std::nullopt;
    const auto item = itemFrom(std::string(name), asStoreRecord(record));
    return item ? std::optional(CurrencyStoreObject{*item}) : std::nullopt;
}

bool StoreManager::isCascadeSaleNew(Text name) const {
    return !cascadeSales().has(name) &&
           BootstrapConfig::getConfig(ConfigsNames::CASCADE_SALES_STORE_CONFIG).has(name);
}

std::string StoreManager::getFormatCurrency(const AbstractStoreObject& item) {
    const Value product = PlatformUtil::isSimulator() ? Value() : StoreUtils::nativeProduct(item.sku);
    return product["price"].toString(dollarsText(item.cost()));
}

// ---- real money ----

void StoreManager::onPurchaseSuccess(const StoreEvent& event) {
    if (Singleton::inited()) return fulfil(event.product);
    _held.push_back(event.product);
}

void StoreManager::grantHeldPurchases() {
    for (const Value& product : std::exchange(_held, {})) fulfil(product);
}

void StoreManager::fulfil(const Value& product) {
    const std::string sku = product["productIdentifier"].toString(), id = IStorePersistence::idOf(product);
    if (!id.empty() && _transactions->exists(id)) return;
    Payments& payments = Payments::instance();
    const std::optional<Payments::Order> order = payments.orderFor(sku);
    if (!order) return iapAuditLogger.error("Paid for, but not in the catalogue: \"%s\"", sku.c_str());

    Singleton::gs().saveSoon();  // one save must hold both the goods and the transaction's id
    if (!id.empty()) _transactions->save(Value(product["transaction"]).set(IStorePersistence::ID, id));
    const CurrencyStoreObject& item = order->item;
    const int before = Singleton::user().getCurrencyBalance(COINS);
    if (order->marksBundleBought) Singleton::user().setBundleBought(item.shortName());
    item.buy();
    bus().send(NotificationType::PURCHASE_SUCCESS, {.storeObject = item.toJSONObject(), .product = product});
    iapAuditLogger.info("fulfillment(%s, %d, %d, %d)", item.type.c_str(), before, item.amount,
                        Singleton::user().getCurrencyBalance(COINS));
    payments.onGranted(sku);
}

// ---- what other code looks up in the catalogue ----

std::optional<RewardDef> goodsNamed(std::string_view word) {
    using namespace Rewarder;
    const StoreManager& store = Singleton::storeManager();
    for (const std::string_view type : {REWARD_BOOSTER, REWARD_PREGAME_BOOSTER, REWARD_CURRENCY})
        if (const auto item = store.getStoreItem(type, word))
            return RewardDef{std::string(type), std::string(word), item->asset};
    if (word != REWARD_LIFE) return std::nullopt;
    return RewardDef{std::string(word), std::string(word), store.life() ? store.life()->asset : "heart"};
}

std::vector<AbstractStoreObject> HeartRebalanceConfigVO::infiniteLivesStoreObjects() const {
    std::vector<AbstractStoreObject> bundles;
    for (const std::string& name : bundlesNames)
        if (const auto item = Singleton::storeManager().getStoreItem(StoreManager::UNLIMITED_LIVES, name))
            bundles.push_back(*item);
    return bundles;
}

bool User::isLapsedPayer(double dollars, Milliseconds elapsedTime) const {
    bool hasPaid = false;
    const Value purchases = getPurchases();
    for (const auto& [key, record] : purchases.members()) {
        const auto item = Singleton::storeManager().getStoreObjectBySku(record["sku"].text());
        if (!item || item->currency_type != StoreManager::DOLLARS || item->cost() < dollars) continue;
        if (double(rt::now()) < record["last_purchase_ut"].toDouble() + double(elapsedTime)) return false;
        hasPaid = true;
    }
    return hasPaid;
}

void User::resetStarterPack() {
    set(STARTERPACK_TIME, {});
    starterPackTime();
    const auto& bundles = Singleton::storeManager().getStoreItems(StoreManager::BUNDLE);
    if (std::ssize(bundles) > GameConfig::STARTERPACK_BUNDLE)
        _bundleMapper.set({bundles[GameConfig::STARTERPACK_BUNDLE].shortName()}, false);
}

}  // namespace game
