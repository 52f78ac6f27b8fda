#include "services/device/billing/StoreKitRecords.h"

#include "data/StringUtil.h"
#include "data/formats/Json.h"

#include <stdexcept>

namespace game {
namespace {

using rt::Value;
using Text = std::string_view;

constexpr std::pair<Text, Text> PRODUCT_FIELDS[] = {{"productIdentifier", "ProductId"},
                                                    {"localizedTitle", "Title"},
                                                    {"localizedDescription", "Description"},
                                                    {"localizedPrice", "PriceValue"},
                                                    {"price", "Price"},
                                                    {"introductoryPrice", "IntroductoryPrice"},
                                                    {"localizedIntroductoryPrice", "IntroductoryPriceValue"},
                                                    {"introductoryPricePeriod", "IntroductoryPricePeriod"},
                                                    {"introductoryPriceCycles", "IntroductoryPriceCycles"},
                                                    {"currencyCode", "Currency"},
                                                    {"currencySymbol", "CurrencySymbol"},
                                                    {"countryCode", "Country"},
                                                    {"type", "Type"},
                                                    {"isFreeTrial", "IsFreeTrial"}};

enum Vendors { APPLE = 1, GOOGLE = 2, AMAZON = 4, ALL = 7 };
enum class From { Receipt, Parsed, Product };

struct ReceiptField {
    Text field;
    From from;
    Text key;
    int vendors;
};

constexpr ReceiptField RECEIPT_FIELDS[] = {
    {"productIdentifier", From::Receipt, "productId", ALL},
    {"shouldTrack", From::Receipt, "shouldTrack", ALL},
    {"_transactionIdentifier", From::Receipt, "orderId", ALL},
    {"_receipt", From::Receipt, "receipt", ALL},
    {"_purchaseToken", From::Receipt, "consumeToken", APPLE},
    {"_purchaseToken", From::Parsed, "purchaseToken", GOOGLE | AMAZON},
    {"_transactionDate", From::Parsed, "purchaseDate", APPLE},
    {"_transactionDate", From::Parsed, "purchaseTime", GOOGLE | AMAZON},
    {"_purchaseState", From::Parsed, "purchaseState", ALL},
    {"_subscriptionExpirationDate", From::Parsed, "subscriptionExpirationDate", APPLE | GOOGLE},
    {"_originalTransactionIdentifier", From::Parsed, "originalTransactionIdentifier", APPLE},
    {"_originalTransactionDate", From::Parsed, "originalPurchaseDate", APPLE},
    {"_cancellationDate", From::Parsed, "cancellationDate", APPLE},
    {"_signedData", From::Receipt, "receipt", GOOGLE | AMAZON},
    {"_packageName", From::Parsed, "packageName", GOOGLE | AMAZON},
    {"_signature", From::Parsed, "signature", GOOGLE | AMAZON},
    {"_notificationId", From::Parsed, "purchaseToken", GOOGLE | AMAZON},
    {"_acknowledged", From::Parsed, "acknowledged", GOOGLE | AMAZON},
    {"_autoRenewing", From::Parsed, "autoRenewing", GOOGLE},
    {"_subscriptionFreeTrialExpirationDate", From::Parsed, "subscriptionFreeTrialExpirationDate", GOOGLE},
    {"_userId", From::Product, "UserId", AMAZON}};

}  // namespace

StoreKitProduct::StoreKitProduct(Text identifier, Text type) : _definition(identifier) {
    if (identifier.empty()) throw std::invalid_argument("Empty or null Storekit product id");
    if (type != CONSUMABLE && type != NON_CONSUMABLE && type != SUBSCRIPTION)
        throw std::invalid_argument("Unknown Storekit product type for " + _definition);
    _definition.append(":").append(type);
}

std::string StoreKitEvent::stringify() const {
    const Value record =
        Value::object({{"Event", type},
                       {"Data", data},
                       {"Error", error.empty() ? Value(nullptr) : Value(error)},
                       {"ErrorCode", errorCode},
                       {"AnalyticsParams", analyticsParams.isAbsent() ? nullptr : analyticsParams}});
    const std::string twoWide = rt::toJson(record, rt::JsonLayout::Pretty);
    std::string fourWide;
    for (const Text line : rt::StringUtil::split(rt::StringUtil::trim(twoWide), '\n'))
        fourWide.append(line.find_first_not_of(' '), ' ').append(line).append("\n");
    fourWide.pop_back();
    return fourWide;
}

Value StoreKitLegacy::toLegacyProducts(const Value& list) {
    Value products = Value::object();
    for (const Value& product : list.elements())
        products.set(product["ProductId"].toString(), toLegacyProduct(product));
    return products;
}

Value StoreKitLegacy::toLegacyProduct(const Value& product) {
    if (product["isFake"].toBool()) return product;
    Value record = Value::object();
    for (const auto& [field, key] : PRODUCT_FIELDS) record.set(field, product[key]);
    if (product["Receipt"].isObject()) record.set("transaction", toLegacyReceipt(product));
    return record;
}

Value StoreKitLegacy::toLegacyReceipt(const Value& product) {
    const Value& receipt = product["Receipt"];
    const Value parsed = rt::parseJson(receipt["receiptObjectJson"].text(), "a receipt");
    const Vendors vendor = parsed["originalTransactionIdentifier"].toBool() ? APPLE
                           : receipt["orderId"] != receipt["consumeToken"]  ? GOOGLE
                                                                            : AMAZON;
    Value transaction = Value::object({{"_updateId", 0},
                                       {"vendor", vendor == APPLE    ? StoreKitProduct::VENDOR_APPLE
                                                  : vendor == GOOGLE ? StoreKitProduct::VENDOR_GOOGLE
                                                                     : StoreKitProduct::VENDOR_AMAZON}});
    for (const auto& [field, from, key, vendors] : RECEIPT_FIELDS)
        if (vendors & vendor)
            transaction.set(field, (from == From::Receipt  ? receipt
                                    : from == From::Parsed ? parsed
                                                           : product)[key]);
    return transaction;
}

}  // namespace game
