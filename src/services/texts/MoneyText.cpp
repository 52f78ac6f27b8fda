#include "services/texts/MoneyText.h"

#include "services/texts/LocalizationUtil.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace game {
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

std::string moneyText(double amount, std::string_view symbol) {
    const std::string language = LocalizationUtil::mapLanguageAndLocale().substr(0, 2);
    const auto style = std::ranges::find(STYLES, language, &MoneyStyle::language);
    return format(amount, symbol, style == std::end(STYLES) ? ENGLISH : *style);
}

std::string dollarsText(double amount) {
    return format(amount, "$", ENGLISH);
}

}  // namespace game
