#include "features/store/PurchaseTracking.h"

#include "features/store/StoreManager.h"
#include "services/ScreenID.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/analytics/purchases/MTXTrackingData.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/device/social/Facebook.h"
#include "services/gs/core/APIError.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game {

using rt::Value;

void PurchaseTracking::build() {
    Object::build();
    on(bus(), NotificationType::PURCHASE_SUCCESS, [this](const GrantedPurchase& sale) {
        onPurchaseSuccess(rt::readRecord<AbstractStoreObject>(sale.storeObject), sale.product);
    });
}

Value PurchaseTracking::productDetails(const AbstractStoreObject& item) {
    Value items = Value::array();
    const auto add = [&](std::string_view type, double quantity) {
        items.add(Value::object({{"type", type}, {"quantity", quantity}}));
    };
    const bool isBundle = item.type == StoreManager::BUNDLE;
    for (const auto& [type, name, amount, asset, assetOverride] : item.objects) {
        const bool isTimed =
            type == StoreManager::UNLIMITED_LIVES || type == StoreManager::UNLIMITED_BOOSTERS;
        if (isBundle && !name.empty()) add(name, isTimed ? 1 : amount);
    }
    add(isBundle ? StoreManager::COINS : std::string_view(item.name), item.amount);

    const User& user = Singleton::user();
    Value details = Value::object({{"items", items}, {"level_cd", user.unlockedLevelId()}, {"room_id", 0}});
    if (ScreenID::active() == ScreenID::MAP_MAIN_SCREEN) return details;
    const int level = RoundRecord::current().mapLevel();
    return details.set("room_id", level).set("round_id", user.getLevelValue(User::ATTEMPTS, level));
}

void PurchaseTracking::onPurchaseSuccess(const AbstractStoreObject& item, const Value& product) {
    const Value& transaction = product["transaction"];
    if (transaction["vendor"] == "fake" || !transaction["shouldTrack"].toBool()) return;
    try {
        using Store = MTXTrackingData::Store;
        MTXTrackingData revenue = MTXTrackingData::createWithTransaction(
            transaction, PlatformUtil::isAmazon() ? Store::Amazon : Store::OfThePlatform);
        revenue.productDetails = productDetails(item);
        Singleton::trackingManager().trackMTX(item.sku, revenue);
    } catch (const APIError& error) {
        StoreManager::iapAuditLogger.warn("The revenue of %s is not reported: %s", item.sku.c_str(),
                                          error.what());
    }
}

void PurchaseTrackingFacebook::onPurchaseSuccess(const AbstractStoreObject& item, const Value& purchase) {
    const Value& price = purchase[purchase.has("purchase_price") ? "purchase_price" : "purchasePrice"];
    Singleton::trackingManager().trackMTX(item.sku, {.productId = purchase["productIdentifier"].toString(),
                                                     .productDetails = productDetails(item),
                                                     .responseCode = purchase["signedRequest"].toString(),
                                                     .storeTransactionId = purchase["paymentID"].toString(),
                                                     .loccurrCd = price["currency"].toString(),
                                                     .loccurrVal = price["amount"].toString(),
                                                     .facebookId = Facebook::instance().userId()});
}

}  // namespace game
