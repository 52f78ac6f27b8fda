#include "services/device/billing/StoreKit.h"

#include "data/formats/Json.h"
#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {
namespace {

using rt::Value;
using Event = StoreKitEvent;

bool isOfType(const Value& product, std::string_view type) {
    return product["type"].toString() == type;
}

bool isPaid(const Value& product) {
    return product["transaction"]["_purchaseState"].toString() == StoreKit::PURCHASE_STATUS_PURCHASED;
}

bool isAcknowledged(const Value& product) {
    return product["transaction"]["_acknowledged"].toBool();
}

bool isApples(const Value& product) {
    return product["transaction"]["vendor"] == StoreKitProduct::VENDOR_APPLE;
}

Value deferredAnalytics(const Value& product) {
    return Value::object({{"error_cd", "transaction_failure"},
                          {"error_desc", "PaymentPending"},
                          {"external_error_cd", Event::ERROR_CD_PAYMENT_PENDING}})
        .set("product_id", product["productIdentifier"])
        .set("store_transaction_id", product["transaction"]["_transactionIdentifier"]);
}

}  // namespace

StoreKit& StoreKit::instance() {
    return Singleton::service<StoreKit>();
}

StoreKit::Methods StoreKit::nativeMethods() {
    return {
        {"onEventReceived", told([this](const NativeArguments& given) { onEventReceived(given.text(0)); })}};
}

// ---- requests ----

void StoreKit::init(const std::vector<StoreKitProduct>& productIdentifiers, AutoConsume autoConsume) {
    StoreKit& kit = instance();
    kit._products = Value::object();
    kit._autoConsume = autoConsume;
    Value definitions = Value::array();
    for (const StoreKitProduct& product : productIdentifiers) definitions.add(product.definition());
    if (kit.contextAvailable()) return void(kit.call("init", {definitions, autoConsume.purchases}));

    const auto fake = kit._fake = std::make_shared<StoreKitFake>(kit);
    fake->init(definitions, autoConsume.purchases);
}

void StoreKit::purchase(Text productIdentifier) {
    StoreKit& kit = instance();
    if (!kit.ensureInitialized("purchase")) return;
    if (kit.contextAvailable()) return void(kit.call("purchase", {productIdentifier, 1}));
    if (kit.ensureFakeInitialized("purchase")) std::shared_ptr(kit._fake)->purchase(productIdentifier);
}

void StoreKit::consume(const Value& product) {
    StoreKit& kit = instance();
    if (!kit.ensureInitialized("consume")) return;
    if (!product.has("transaction")) return kit.dispatchError("Product is not purchased.");
    if (isOfType(product, StoreKitProduct::SUBSCRIPTION) && isAcknowledged(product))
        return kit.dispatchError("The Subscription has already been acknowledged",
                                 Event::ERROR_CD_ALREADY_ACKNOWLEDGED);
    if (!isPaid(product))
        return kit.dispatchError("Product payment is pending.", Event::ERROR_CD_PAYMENT_PENDING);

    const std::string id = product["productIdentifier"].toString();
    const std::string token = product["transaction"]["_purchaseToken"].toString();
    if (kit.contextAvailable()) return void(kit.call("consume", {id, token}));
    if (kit.ensureFakeInitialized("consume")) std::shared_ptr(kit._fake)->consume(id, token);
}

void StoreKit::openStore(Text appId) {
    StoreKit& kit = instance();
    if (kit.ensureInitialized("openStore") && kit.ensureContext()) kit.call("openStore", {appId});
}

void StoreKit::restore() {
    StoreKit& kit = instance();
    if (kit.ensureInitialized("restore") && kit.ensureContext()) kit.call("restore");
}

void StoreKit::checkSubscription(const Value& product) {
    StoreKit& kit = instance();
    if (kit.ensureInitialized("checkSubscription") && kit.ensureContext())
        kit.call("isSubscriptionActive", {product["productIdentifier"]});
}

void StoreKit::refreshPurchases() {
    if (instance().ensureContext()) instance().call("refreshPurchases");
}

// ---- products and transactions ----

Value StoreKit::products() {
    return instance().ensureInitialized("products") ? instance()._products : Value();
}

Value StoreKit::transactions() {
    if (!instance().ensureInitialized("transactions")) return {};
    Value list = Value::array();
    for (const auto& [id, product] : instance()._products.members())
        if (product.has("transaction")) list.add(product["transaction"]);
    return list;
}

bool StoreKit::isSubscriptionActive(const Value& product) {
    if (!instance().ensureInitialized("isSubscriptionActive") || !instance().ensureContext()) return false;
    const Value& transaction = product["transaction"];
    const bool isGoogles = transaction["vendor"] == StoreKitProduct::VENDOR_GOOGLE;
    if (!isOfType(product, StoreKitProduct::SUBSCRIPTION) || !(isGoogles || isApples(product))) return false;
    const bool onTrial = isGoogles && product["isFreeTrial"].toBool();
    return transaction[onTrial ? "_subscriptionFreeTrialExpirationDate" : "_subscriptionExpirationDate"]
               .toDouble() > double(rt::now());
}

bool StoreKit::ensureInitialized(Text operation) {
    if (!_initialized) dispatchError(std::string("StoreKit not initialized. From: ").append(operation));
    return _initialized;
}

bool StoreKit::ensureContext() {
    if (!contextAvailable()) dispatchError("Context unavailable.");
    return contextAvailable();
}

bool StoreKit::ensureFakeInitialized(Text operation) {
    if (!_fake) dispatchError(std::string("Fake StoreKit not initialized. From: ").append(operation));
    return bool(_fake);
}

// ---- the billing's events ----

void StoreKit::onEventReceived(Text envelope) {
    try {
        decode(rt::parseJson(envelope, "the billing's answer"));
    } catch (const std::runtime_error& error) {
        dispatchError(error.what());
    }
}

void StoreKit::decode(const Value& envelope) {
    if (envelope["Event"].text().empty()) throw rt::LoadError("The billing's answer names no event");
    const Value payload = rt::parseJson(envelope["Data"].toString("null"), "the billing's data");
    Event event{.type = envelope["Event"].toString(),
                .error = envelope["Error"].toString(envelope["Message"].toString())};
    if (event.is(Event::INITIALIZE_SUCCESS)) return onInitialized(std::move(event), payload);

    event.errorCode = payload["FailureReason"].toString(Event::ERROR_CD_UNKNOWN);
    const Value product = StoreKitLegacy::toLegacyProduct(payload["StorekitProduct"]);
    if (event.is(Event::PURCHASE_SUCCESS)) {
        event.data = product;
        onPurchased(event);
    } else if (product.empty()) {
        // The phone named no product, so the event is sent with an empty record.
    } else if (event.is(Event::PENDING_PURCHASE)) {
        return processPendingPurchase(product);
    } else if (event.is(Event::CONSUME_SUCCESS)) {
        event.data = product;
        remember(Value(product).set("transaction", {}));
    } else if (event.is(Event::PURCHASE_FAIL) || event.is(Event::CONSUME_FAIL) ||
               event.is(Event::PURCHASE_FROM_STORE) || event.is(Event::SUBSCRIPTION_CHECKED)) {
        event.data = product;
        event.subscriptionStatus = payload["SubscriptionStatus"].toBool();
        remember(product);
    }
    dispatchEvent(event);
}

void StoreKit::onInitialized(Event event, const Value& payload) {
    _products = StoreKitLegacy::toLegacyProducts(payload["StorekitProducts"]);
    _initialized = true;
    event.data = Value::array();
    for (const auto& [id, product] : _products.members()) event.data.add(product);
    dispatchEvent(event);
    // Look for unfinished purchases. Apple's billing reports them in separate events, so skip its products.
    for (const Value& product : event.data.elements())
        if (!isApples(product)) processPendingPurchase(product);
}

void StoreKit::onPurchased(Event& event) {
    const Value& product = event.data;
    remember(product);
    if (!isPaid(product)) {
        event.type = Event::PURCHASE_DEFERRED.name.text();
        event.analyticsParams = deferredAnalytics(product);
    } else if (_autoConsume.purchases && !product["isFake"].toBool() &&  // StoreKitFake consumes by itself
               (isOfType(product, StoreKitProduct::CONSUMABLE) ||
                (!isApples(product) && !isAcknowledged(product)))) {
        consume(product);
    }
}

void StoreKit::processPendingPurchase(const Value& product) {
    if (!isPaid(product) || (!isOfType(product, StoreKitProduct::CONSUMABLE) && isAcknowledged(product)))
        return;
    remember(product);
    if (_autoConsume.pendingPurchases) return consume(product);
    dispatchEvent({.type = Event::PENDING_PURCHASE.name.text(), .data = product});
}

void StoreKit::remember(const Value& product) {
    if (product.has("productIdentifier")) _products.set(product["productIdentifier"].toString(), product);
}

void StoreKit::dispatchEvent(const Event& event) {
    send(Event::Type{rt::Name::of(event.type)}, event);
}

void StoreKit::dispatchError(std::string text, Text code) {
    dispatchEvent(
        {.type = Event::ERROR.name.text(), .error = std::move(text), .errorCode = std::string(code)});
}

}  // namespace game
