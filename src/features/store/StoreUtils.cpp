#include "features/store/StoreUtils.h"

#include "features/store/platform/StoreWrapper.h"
#include "services/texts/MoneyText.h"

#include <cmath>

namespace game::StoreUtils {

rt::Value nativeProduct(std::string_view sku) {
    const IStore* store = StoreWrapper::store();
    const rt::Value products = store ? store->nativeProducts() : rt::Value();
    for (const rt::Value& product : products.elements())
        if (product["productIdentifier"].text() == sku) return product;
    return {};
}

std::string GetStoreValue(std::string_view sku, double price) {
    return nativeProduct(sku)["price"].toString(moneyText(price, "$"));
}

// Computed from the numbers, because a price in text form may have a decimal comma.
std::string GetStoreFakeValue(std::string_view sku, double price, double multiplier) {
    constexpr double SLACK = 1e-6;  // as a double, 19.99 * 100 is slightly below 1999
    const rt::Value product = nativeProduct(sku);
    const bool isLocal = product["localizedPrice"].toDouble() > 0;
    const double raised = (isLocal ? product["localizedPrice"].toDouble() : price) * multiplier;
    return moneyText(std::floor(raised * 100 + SLACK) / 100,
                     isLocal ? product["currencySymbol"].text() : "$");
}

}  // namespace game::StoreUtils
