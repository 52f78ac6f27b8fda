#include "services/gs/expr/Coercions.h"

#include <algorithm>
#include <cmath>

namespace game::gs::Coercions {
namespace {

using rt::Value;

bool isCollection(const Value& value) {
    return value.isArray() || value.isObject();
}

}  // namespace

bool isInteger(const Value& value) {
    const double number = value.isNumber() ? value.toDouble() : NAN;
    return number >= INT32_MIN && number <= INT32_MAX && number == std::trunc(number);
}

std::int32_t wrapped(double number) {
    constexpr double RANGE = 4294967296.0;
    return std::isfinite(number) ? std::int32_t(std::int64_t(std::fmod(number, RANGE))) : 0;
}

double toNumber(const Value& value) {
    if (value.isAbsent()) return NAN;
    if (value.isText() || isCollection(value)) return rt::textToNumber(toText(value));
    return value.isBool() ? value.toBool() : value.toDouble();
}

std::string toText(const Value& value) {
    if (value.isNothing()) return value.isNull() ? "null" : "undefined";
    if (value.isBool()) return value.toBool() ? "true" : "false";
    if (value.isNumber()) return rt::numberToText(value.toDouble());
    if (value.isObject()) return "[object Object]";
    std::string text(value.text());
    for (const Value& element : value.elements()) {
        if (&element != value.elements().data()) text.push_back(',');
        if (!element.isNothing()) text.append(toText(element));
    }
    return text;
}

std::size_t lengthOf(std::string_view text) {
    std::size_t units = 0;
    for (const char byte : text) units += std::size_t((byte & 0xc0) != 0x80) + ((byte & 0xf8) == 0xf0);
    return units;
}

bool isTruthy(const Value& value) {
    if (value.isText()) return !value.text().empty();
    return isCollection(value) || std::abs(toNumber(value)) > 0;
}

bool toBoolean(const Value& value) {
    const auto is = [&value](std::string_view word) {
        return std::ranges::equal(value.text(), word, {}, [](char letter) { return char(letter | 0x20); });
    };
    return isTruthy(value) && !is("no") && !is("false");
}

bool isTrueAsResult(const Value& value) {
    constexpr std::string_view FALSE_TEXTS[] = {"false", "False", "0", "no", "No", "undefined"};
    if (value.isText()) return std::ranges::count(FALSE_TEXTS, value.text()) == 0;
    return !value.isNothing() && (isCollection(value) || toNumber(value) != 0);
}

bool equals(const Value& left, const Value& right) {
    if (left.isNumber())
        return (right.isNumber() || right.isNothing()) && left.toDouble() == right.toDouble();
    if (left.isNothing() || right.isNothing()) return left.isNothing() && right.isNothing();
    // Collections are equal only if they are the same object, whatever their contents.
    if (isCollection(left) && isCollection(right)) return left.sharesWith(right);
    if (left.isBool() || right.isBool() || right.isNumber()) return toNumber(left) == toNumber(right);
    return toText(left) == toText(right);
}

}  // namespace game::gs::Coercions
