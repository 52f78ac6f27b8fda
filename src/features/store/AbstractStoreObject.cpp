#include "features/store/AbstractStoreObject.h"

#include "data/StringUtil.h"
#include "features/store/Payments.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreUtils.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/player/LifeManager.h"
#include "services/texts/MoneyText.h"

#include <algorithm>
#include <cmath>

namespace game {

using rt::Value;

const rt::FieldList& AbstractStoreObject::Content::fields() {
    static const rt::FieldList list{{"type", &Content::type},
                                    {"name", &Content::name},
                                    {"amount", &Content::amount},
                                    {"asset", &Content::asset},
                                    {"assetOverride", &Content::assetOverride}};
    return list;
}

const rt::FieldList& AbstractStoreObject::fields() {
    using Item = AbstractStoreObject;
    static const rt::FieldList list{{"type", &Item::type},
                                    {"name", &Item::name},
                                    {"display_name", &Item::display_name},
                                    {"price_per_unit", &Item::price_per_unit},
                                    {"currency_type", &Item::currency_type},
                                    {"amount", &Item::amount},
                                    {"description", &Item::description},
                                    {"asset", &Item::asset},
                                    {"sku", &Item::sku},
                                    {"variations", &Item::variations},
                                    {"currentVariation", &Item::currentVariation},
                                    {"rewards", &Item::rewards},
                                    {"costOverride", &Item::costOverride},
                                    {"visible", &Item::visible},
                                    {"objects", &Item::objects},
                                    {"grantsUnlimitedLives", &Item::grantsUnlimitedLives},
                                    {"source", &Item::source},
                                    {"fromAd", &Item::fromAd},
                                    {"discountAmount", &Item::discountAmount},
                                    {"typeVariant", &Item::typeVariant},
                                    {"suppressCoinStore", &Item::suppressCoinStore},
                                    {"freeTrialDuration", &Item::freeTrialDuration},
                                    {"startTime", &Item::startTime},
                                    {"endTime", &Item::endTime}};
    return list;
}

bool AbstractStoreObject::enabled() const {
    const double now = double(rt::now());
    return visible && (startTime == -1 || startTime <= now) && (endTime == -1 || now < endTime);
}

int AbstractStoreObject::price() const {
    const double whole = std::floor(cost() + 0.5);
    return whole > 0 ? int(std::min<double>(whole, std::numeric_limits<int>::max())) : 0;
}

bool AbstractStoreObject::isForRealMoney() const {
    return currency_type == StoreManager::DOLLARS || type == StoreManager::CURRENCY ||
           type == StoreManager::BUNDLE || type == StoreManager::SUBSCRIPTION;
}

std::string_view AbstractStoreObject::shortName() const {
    const auto parts = rt::StringUtil::split(sku, '.');
    return parts.size() > 3 ? parts[3] : "";
}

std::string AbstractStoreObject::getFormatCurrency(double price) const {
    return StoreUtils::GetStoreValue(sku, price != 0 ? price : cost());
}

std::string AbstractStoreObject::getFormatCurrencyWithDiscount(double price) const {
    const double share = 1 - discountAmount / 100.0;
    const Value product = StoreUtils::nativeProduct(sku);
    if (product.isAbsent()) return dollarsText(price != 0 ? price : cost() * share);
    const double local = product["localizedPrice"].toDouble();
    return local > 0 ? moneyText(local * share, product["currencySymbol"].text())
                     : product["price"].toString();
}

bool AbstractStoreObject::buy(const Purchase& purchase) const {
    AbstractStoreObject sold = *this;
    if (purchase.buyCostOverride > 0) sold.costOverride = purchase.buyCostOverride;
    if (!StoreManager::canExecute(sold)) return false;
    if (!fromAd) {
        bus().send(NotificationType::STORE_BUY, {.type = sold.type,
                                                 .currency_type = sold.currency_type,
                                                 .item = sold.toJSONObject(),
                                                 .mtx = purchase.mtxValues,
                                                 .transactionData = purchase.transactionData});
    }
    return StoreManager::execute(sold);
}

void CurrencyStoreObject::requestPayment(rt::Function<void(PaymentOutcome)> answer) const {
    Payments::instance().request({*this}, std::move(answer));
}

void CurrencyStoreObject::buy(Value mtxValues, Value transactionData) const {
    const bool success = AbstractStoreObject::buy({0, std::move(mtxValues), std::move(transactionData)});
    const CurrencyPurchase outcome{.success = success, .sku = sku, .suppressStore = suppressCoinStore};
    if (grantsUnlimitedLives) Singleton::lifeManager().onCurrencyPurchaseComplete(outcome);
    bus().send(NotificationType::CURRENCY_PURCHASE_COMPLETED, outcome);
}

int LifeStoreObject::getAmountToMax() {
    LifeManager& hearts = Singleton::lifeManager();
    return std::max(hearts.maxNumLife() - hearts.numLife(), 0);
}

const rt::FieldList& StoreObjectDef::fields() {
    static const rt::FieldList list{AbstractStoreObject::fields(),
                                    {{"bundle_id", &StoreObjectDef::bundle_id}}};
    return list;
}

std::string StoreObjectDef::platformSku() const {
    std::string id = sku;
    if (PlatformUtil::isAndroid())
        std::ranges::transform(id, id.begin(),
                               [](unsigned char letter) { return char(std::tolower(letter)); });
    return id;
}

}  // namespace game
