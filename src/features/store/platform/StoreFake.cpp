#include "features/store/platform/StoreFake.h"

#include "data/formats/Json.h"
#include "runtime/clock/TimeSource.h"

namespace game {

static constexpr std::string_view MADE_UP_PRODUCT = R"({
    "countryCode": "FK", "currencyCode": "fake", "currencySymbol": "$", "type": "0", "isFreeTrial": false,
    "introductoryPrice": "", "introductoryPriceCycles": 0, "introductoryPricePeriod": 0,
    "localizedTitle": "is 1.00 because is fake", "localizedDescription": "is fake",
    "localizedPrice": "1.00", "price": "$ 1.00",
    "transaction": {
        "_acknowledged": false, "_autoRenewing": false, "_notificationId": "fake",
        "_packageName": "air.com.vantor.fake", "_purchaseState": 1, "_purchaseToken": "fake",
        "_receipt": "fake", "_signature": "fake", "_signedData": "fake",
        "_subscriptionExpirationDate": 0, "_subscriptionFreeTrialExpirationDate": 0,
        "_transactionIdentifier": "FAKE", "_updateId": 0, "shouldTrack": true, "vendor": "fake"}})";

void StoreFake::purchase(std::string_view sku) {
    dispatchEventWith(StoreEvent::PURCHASE_REQUESTED);
    dispatchEventWith(StoreEvent::PURCHASE_FULFILLED,
                      rt::parseJson(MADE_UP_PRODUCT)
                          .set("productIdentifier", sku)
                          .set({"transaction", "productIdentifier"}, sku)
                          .set({"transaction", "transactionDate"}, rt::now()));
}

}  // namespace game
