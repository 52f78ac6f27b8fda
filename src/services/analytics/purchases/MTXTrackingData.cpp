#include "services/analytics/purchases/MTXTrackingData.h"

#include "services/ServicesManager.h"
#include "services/device/PlatformUtil.h"
#include "services/device/billing/StoreKit.h"
#include "services/gs/core/APIError.h"

namespace game {
namespace {

constexpr std::pair<std::string_view, std::string_view> CURRENCIES[] = {
    {"$", "USD"}, {"€", "EUR"}, {"£", "GBP"}, {"¥", "JPY"}, {"₩", "KRW"}, {"₽", "RUB"}, {"R$", "BRL"}};

std::string base64(std::string_view bytes) {
    constexpr std::string_view DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (; !bytes.empty(); bytes.remove_prefix(std::min<std::size_t>(3, bytes.size()))) {
        std::uint32_t group = 0;
        for (std::size_t i = 0; i < 3; ++i)
            group = group << 8 | (i < bytes.size() ? std::uint8_t(bytes[i]) : 0);
        for (std::size_t i = 0; i < 4; ++i)
            text += i <= bytes.size() ? DIGITS[group >> (18 - 6 * i) & 63] : '=';
    }
    return text;
}

void takePrice(MTXTrackingData& data) {
    const rt::Value products = StoreKit::instance().call("products").value;
    if (products.isNothing()) throw APIError("StoreKit NEX is not available");
    const rt::Value& product = products[data.productId];
    if (product.isNothing()) throw APIError("Unable to find product id " + data.productId);
    data.loccurrVal = product["localizedPrice"].toString();
    data.loccountryCd = product["countryCode"].toString();
    data.loccurrCd = product["currencyCode"].toString();
    for (const auto& [symbol, code] : CURRENCIES)
        if (data.loccurrCd.empty() && product["currencySymbol"] == symbol) data.loccurrCd = code;
}

}  // namespace

const rt::FieldList& MTXTrackingData::fields() {
    using M = MTXTrackingData;
    static const rt::FieldList list{{"productId", &M::productId},
                                    {"productDetails", &M::productDetails},
                                    {"quantity", &M::quantity},
                                    {"responseCode", &M::responseCode},
                                    {"storeTransactionId", &M::storeTransactionId},
                                    {"loccountryCd", &M::loccountryCd},
                                    {"loccurrCd", &M::loccurrCd},
                                    {"loccurrVal", &M::loccurrVal},
                                    {"isAmazon", &M::isAmazon},
                                    {"facebookId", &M::facebookId},
                                    {"extraValues", &M::extraValues}};
    return list;
}

void MTXTrackingData::setQuantity(int count) {
    if (count < 1) throw APIError("invalid MTX tracking quantity: " + std::to_string(count));
    quantity = count;
}

MTXTrackingData MTXTrackingData::createWithTransaction(const rt::Value& transaction, Store store) {
    const auto text = [&](std::string_view key) { return transaction[key].toString(); };
    const std::string platform(PlatformUtil::isWeb() ? PlatformUtil::PLATFORM_WEB
                                                     : PlatformUtil::getPlatformForDLC());
    MTXTrackingData data{.productId = text("productIdentifier"), .isAmazon = store == Store::Amazon};
    if (data.isAmazon && !PlatformUtil::isAndroid())
        throw APIError("marked as an Amazon transaction but platform detected is " + platform);

    if (PlatformUtil::isAndroid()) {
        data.responseCode = text(data.isAmazon ? "_userId" : "_signature");
        data.storeTransactionId = text(data.isAmazon ? "_purchaseToken" : "_signedData");
    } else if (PlatformUtil::isiOS()) {
        data.responseCode = text("_receipt").starts_with('{') ? base64(text("_receipt")) : text("_receipt");
        data.storeTransactionId = text("_transactionIdentifier");
    } else {
        throw APIError("invalid platform " + platform);
    }
    takePrice(data);
    return data;
}

}  // namespace game
