#include "features/store/StoreUtils.h"

#include "features/store/platform/StoreWrapper.h"
#include "services/texts/LocalizationUtil.h"

#include <algorithm>
#include <cmath>

namespace game::StoreUtils {
namespace {

struct MoneyStyle {
    std::string_view language, thousands, point;
    bool symbolLast;
};

constexpr MoneyStyle ENGLISH{"en", ",", ".", false};
constexpr MoneyStyle STYLES[] = {{"de", ".", ",", true}, {"es", ".", ",", true}, {"it", ".", ",", true},
                                 {"da", ".", ",", true}, {"fr", " ", ",", true}, {"ru", " ", ",", true},
                                 {"sv", " ", ",", true}, {"fi", " ", ",", true}, {"nb", " ", ",", true},
                                 {"pt", ".", ",", false}};

std::string format(double amount, std::string_view symbol, const MoneyStyle& style) {
    const std::int64_t cents = amount > 0 ? std::llround(std::min(amount, 1e15) * 100) : 0;
    std::string text = std::to_string(cents / 100);
    for (std::size_t end = text.size(); end > 3; end -= 3) text.insert(end - 3, style.thousands);
    text.append(style.point).append(std::to_string(100 + cents % 100), 1);
    return style.symbolLast ? text + " " + std::string(symbol) : std::string(symbol) + text;
}

}  // namespace

rt::Value nativeProduct(std::string_view sku) {
    const IStore* store = StoreWrapper::store();
    const rt::Value products = store ? store->nativeProducts() : rt::Value();
    for (const rt::Value& product : products.elements())
        if (product["productIdentifier"].text() == sku) return product;
    return {};
}

std::string formatMoney(double amount, std::string_view symbol) {
    const std::string language = LocalizationUtil::mapLanguageAndLocale().substr(0, 2);
    const auto style = std::ranges::find(STYLES, language, &MoneyStyle::language);
    return format(amount, symbol, style == std::end(STYLES) ? ENGLISH : *style);
}

std::string formatDollars(double amount) {
    return format(amount, "$", ENGLISH);
}

std::string GetStoreValue(std::string_view sku, double price) {
    return nativeProduct(sku)["price"].toString(formatMoney(price, "$"));
}

// From the numbers: a price's text may have a comma for its point.
std::string GetStoreFakeValue(std::string_view sku, double price, double multiplier) {
    constexpr double SLACK = 1e-6;  // 4.99 is a hair less than that in binary
    const rt::Value product = nativeProduct(sku);
    const bool isLocal = product["localizedPrice"].toDouble() > 0;
    const double raised = (isLocal ? product["localizedPrice"].toDouble() : price) * multiplier;
    return formatMoney(std::floor(raised * 100 + SLACK) / 100,
                       isLocal ? product["currencySymbol"].text() : "$");
}

}  // namespace game::StoreUtils
