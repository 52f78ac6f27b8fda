// The app store's billing. No money is paid, but purchases are recorded as in a real store: each is saved
// before the game is told about it, and is reported at every start until the game has consumed it.
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/PlatformUtil.h"
#include "services/device/billing/StoreKitRecords.h"
#include "services/device/phone/Extension.h"
#include "services/texts/MoneyText.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

using rt::Value;
using Event = StoreKitEvent;
using Text = std::string_view;

constexpr rt::Milliseconds PAYING_LATER = 60'000;

// Returns the product's record. A real store has its own list of products; this one uses the game's
// documents.
Value listingOf(Text sku) {
    for (const rt::Name name : {ConfigsNames::STORE_CONFIG, ConfigsNames::CASCADE_SALES_STORE_CONFIG}) {
        const Value items = BootstrapConfig::getConfig(name);
        for (const auto& [key, item] : items.members())
            if (item["sku"] == sku) return item;
    }
    return {};
}

// Returns the amount for the payment's title. For a bundle, this is the amount of its first item.
Value amountIn(const Value& listing) {
    const Value& goods = listing["objects"];
    return listing.has("amount") || goods.elements().empty() ? listing["amount"]
                                                             : goods.elements()[0]["amount"];
}

Value productOf(Text sku, Text type, const Value& listing) {
    const double price = listing["costOverride"].toBool() ? listing["costOverride"].toDouble()
                         : listing.has("pricePerUnit")
                             ? listing["pricePerUnit"].toDouble()
                             : listing["price_per_unit"].toDouble() * listing["amount"].toInt();
    return Value::object({{"ProductId", sku},
                          {"Title", listing["display_name"].toString(listing["displayName"].toString())},
                          {"Amount", amountIn(listing)},
                          {"Description", listing["description"].toString()},
                          {"Price", moneyText(price, "$")},
                          {"PriceValue", price},
                          {"Currency", "USD"},
                          {"CurrencySymbol", "$"},
                          {"Country", "US"},
                          {"Type", type}});
}

// `order` is {number, product, time, due}. Its payment is pending until the time `due`. The receipt's members
// differ between the three stores, as on real phones.
Value receiptOf(Text sku, const Value& order) {
    const std::string id = "order-" + order["number"].toString();
    const std::string token = PlatformUtil::isAmazon() ? id : "token-" + order["number"].toString();
    Value details = Value::object({{"purchaseState", order["due"].toInt64() <= rt::now() ? "1" : "2"},
                                   {"purchaseToken", token},
                                   {"purchaseTime", order["time"]},
                                   {"signature", "pretend"},
                                   {"acknowledged", false}});
    if (PlatformUtil::isiOS())
        details.set("originalTransactionIdentifier", id).set("purchaseDate", order["time"]);
    return Value::object({{"productId", sku},
                          {"orderId", id},
                          {"consumeToken", token},
                          {"shouldTrack", true},
                          {"receipt", "receipt-" + order["number"].toString()},
                          {"receiptObjectJson", rt::toJson(details)}});
}

class PretendBilling : public Extension {
    Functions functions() override {
        return {{"init", does([this](Arguments given) { init(given[0]); })},
                {"purchase", does([this](Arguments given) { purchase(given.text(0)); })},
                {"consume", does([this](Arguments given) { consume(given.text(0), given.text(1)); })},
                {"restore", does([this](Arguments) { restore(); })},
                {"refreshPurchases", does([this](Arguments) { nameUnfinished(); })},
                {"openStore", does([this](Arguments) { report(Event::OPEN_STORE); })},
                {"isSubscriptionActive", does([this](Arguments given) {
                     report(Event::SUBSCRIPTION_CHECKED,
                            about(given.text(0)).set("SubscriptionStatus", false));
                 })},
                {"products", [this](Arguments) { return prices(); }}};
    }

    // A game that starts without a network asks again later. Its products must still be those of its start,
    // because its own catalogue is.
    void init(const Value& definitions) {
        if (std::exchange(_definitions, definitions) != definitions) readProducts();
        if (!isOnline()) return refuse(Event::INITIALIZE_FAIL, {}, Event::ERROR_CD_NETWORK);
        Value list = Value::array();
        for (const auto& [sku, product] : _products.members()) list.add(about(sku)["StorekitProduct"]);
        report(Event::INITIALIZE_SUCCESS, Value::object({{"StorekitProducts", list}}));
        for (const auto& [sku, order] : kept()["orders"].members())
            if (order["due"].toInt64() > rt::now() || PlatformUtil::isiOS()) nameWhenPaid(sku);
    }

    void readProducts() {
        _products = Value::object();
        for (const Value& definition : _definitions.elements()) {
            const auto parts = rt::StringUtil::split(definition.text(), ':');
            const Value listing = listingOf(parts[0]);
            if (!listing.isAbsent()) _products.set(parts[0], productOf(parts[0], parts.back(), listing));
        }
        // What is paid for must arrive, even if the game no longer sells it. Earlier versions saved an order
        // without its product.
        for (const auto& [sku, order] : kept()["orders"].members())
            if (!_products.has(sku))
                _products.set(sku, order.has("product") ? order["product"]
                                                        : productOf(sku, StoreKitProduct::CONSUMABLE, {}));
    }

    void purchase(const std::string& sku) {
        if (!isOnline()) return refuse(Event::PURCHASE_FAIL, sku, Event::ERROR_CD_NETWORK);
        if (!_products.has(sku))
            return refuse(Event::PURCHASE_FAIL, sku, Event::ERROR_CD_PRODUCT_UNAVAILABLE);
        if (kept()["orders"].has(sku))
            return refuse(Event::PURCHASE_FAIL, sku, Event::ERROR_CD_EXISTING_PURCHASE_PENDING);

        const std::string title = _products[sku]["Title"].toString();
        TextManager& texts = Singleton::textManager();
        ask({.kind = "payment",
             .title = texts.hasKey(title) ? texts.getText(title, _products[sku]["Amount"]) : title,
             .rows = {{rt::StringUtil::replace(text("phone_card"), _products[sku]["Price"]),
                       text("phone_cloud_payment")}},
             .choices = {"pay", "later", "decline", "cancel"},
             .picture = "pay_card"},
            [this, sku](const Answer& answer) { settle(sku, answer.choice); });
    }

    void settle(const std::string& sku, Text choice) {
        if (choice == "cancel") return refuse(Event::PURCHASE_FAIL, sku, Event::ERROR_CD_USER_CANCELLED);
        if (choice == "decline") return refuse(Event::PURCHASE_FAIL, sku, Event::ERROR_CD_PAYMENT_DECLINED);
        if (!isOnline()) return refuse(Event::PURCHASE_FAIL, sku, Event::ERROR_CD_NETWORK);

        // The number must differ from every earlier one, even if the saved file was lost.
        const std::int64_t number = std::max(kept()["lastOrder"].toInt64() + 1, rt::now());
        const Value order = Value::object({{"number", number},
                                           {"product", _products[sku]},
                                           {"time", rt::now()},
                                           {"due", choice == "later" ? rt::now() + PAYING_LATER : 0}});
        keep("lastOrder", number);
        keep("orders", Value(kept()["orders"]).set(sku, order));
        report(Event::PURCHASE_SUCCESS, about(sku));
        if (choice == "later") nameWhenPaid(sku);
    }

    void consume(const std::string& sku, Text token) {
        if (!isOnline()) return refuse(Event::CONSUME_FAIL, sku, Event::ERROR_CD_NETWORK);
        const Value consumed = about(sku);
        if (consumed["StorekitProduct"]["Receipt"]["consumeToken"] != token)
            return refuse(Event::CONSUME_FAIL, sku, Event::ERROR_CD_PRODUCT_UNAVAILABLE);
        keep("orders", Value(kept()["orders"]).set(sku, {}));
        report(Event::CONSUME_SUCCESS, consumed);
    }

    void restore() {
        if (!isOnline()) return refuse(Event::RESTORE_FAIL, {}, Event::ERROR_CD_NETWORK);
        nameUnfinished();
        report(Event::RESTORE_SUCCESS);
        ask({.kind = "restored", .title = text("phone_restored"), .choices = {"close"}},
            [](const Answer&) {});
    }

    void nameUnfinished() {
        for (const auto& [sku, order] : kept()["orders"].members())
            report(Event::PENDING_PURCHASE, about(sku));
    }

    void nameWhenPaid(const std::string& sku) {
        const rt::Milliseconds left =
            std::max<std::int64_t>(kept()["orders"][sku]["due"].toInt64() - rt::now(), 0);
        later(
            [this, sku] {
                if (kept()["orders"][sku]["due"].toInt64() > rt::now()) return nameWhenPaid(sku);
                if (kept()["orders"].has(sku)) report(Event::PENDING_PURCHASE, about(sku));
            },
            double(left) / 1000);
    }

    // The game reports a purchase at this price, so an open order keeps the one that was paid.
    Value prices() {
        Value prices = Value::object();
        for (const auto& [sku, product] : _products.members()) {
            const Value ordered = kept()["orders"][sku]["product"];
            prices.set(sku, StoreKitLegacy::toLegacyProduct(ordered.isObject() ? ordered : product));
        }
        return prices;
    }

    // ---- events for the game ----

    Value about(Text sku) {
        Value product = _products[sku];
        if (product.isAbsent()) return Value::object();
        if (const Value& order = kept()["orders"][sku]; order.isObject())
            product.set("Receipt", receiptOf(sku, order)).set("UserId", "pretend");
        return Value::object({{"StorekitProduct", product}});
    }

    void refuse(const Event::Type& type, Text sku, Text code) {
        report(type, about(sku).set("FailureReason", code));
    }

    void report(const Event::Type& type, const Value& payload = Value::object()) {
        tell("onEventReceived",
             {rt::toJson(Value::object({{"Event", type.name.text()}, {"Data", rt::toJson(payload)}}))});
    }

    Value _definitions, _products;
};

const Extensions::Entry<PretendBilling> ENTRY{"com.tollgarth.storekit", "billing", Form::Bridge, PHONES};

}  // namespace
}  // namespace game
