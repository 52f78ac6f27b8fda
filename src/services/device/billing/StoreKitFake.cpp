#include "services/device/billing/StoreKitFake.h"

#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "runtime/clock/TimeSource.h"
#include "services/device/billing/StoreKit.h"

namespace game {

using rt::Value;

void StoreKitFake::init(const Value& definitions, bool autoConsume) {
    _autoConsume = autoConsume;
    Value records = Value::array();
    for (const Value& definition : definitions.elements()) {
        const auto parts = rt::StringUtil::split(definition.text(), ':');
        const Value record = Value::object({{"isFake", true},
                                            {"ProductId", parts[0]},
                                            {"productIdentifier", parts[0]},
                                            {"productType", parts.size() > 1 ? Value(parts[1]).toInt() : 0}});
        _products.set(parts[0], record);
        records.add(record);
    }
    answer(StoreKitEvent::INITIALIZE_SUCCESS, Value::object({{"StorekitProducts", records}}));
}

void StoreKitFake::purchase(std::string_view id) {
    if (!_products.has(id)) return answer(StoreKitEvent::PURCHASE_FAIL, nullptr, "Product not found.");
    if (_products[id].has("transaction"))
        return answer(StoreKitEvent::PURCHASE_FAIL, nullptr, "Product already purchased.");

    const std::string token = std::to_string(rt::now());
    _products.set(
        {id, "transaction"},
        Value::object({{"_purchaseToken", token}, {"_purchaseState", StoreKit::PURCHASE_STATUS_PURCHASED}}));
    answerWithProduct(StoreKitEvent::PURCHASE_SUCCESS, id);
    if (_autoConsume && _products[id]["productType"] == 0) consume(id, token);
}

void StoreKitFake::consume(std::string_view id, std::string_view token) {
    const Value& transaction = _products[id]["transaction"];
    const std::string_view refusal = !_products.has(id)                       ? "Product not found."
                                     : transaction.isAbsent()                 ? "Product not purchased."
                                     : transaction["_purchaseToken"] != token ? "Invalid purchase token."
                                                                              : "";
    if (!refusal.empty()) return answer(StoreKitEvent::CONSUME_FAIL, nullptr, refusal);
    answerWithProduct(StoreKitEvent::CONSUME_SUCCESS, id);
    _products.remove({id, "transaction"});
}

void StoreKitFake::answerWithProduct(const StoreKitEvent::Type& type, std::string_view id) {
    answer(type, Value::object({{"StorekitProduct", _products[id]}}));
}

void StoreKitFake::answer(const StoreKitEvent::Type& type, const Value& payload, std::string_view message) {
    Value envelope = Value::object({{"Event", type.name.text()}, {"Data", rt::toJson(payload)}});
    if (!message.empty()) envelope.set("Error", message);
    _facade.onEventReceived(rt::toJson(envelope));
}

}  // namespace game
