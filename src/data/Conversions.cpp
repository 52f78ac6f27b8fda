// The one table of conversions. Documents come from designers, servers and old saves, which are not strict
// about kinds, so every kind converts to every other. `otherwise` is the default that the caller gives.
//
//   from            to bool              to a number                       to text
//   absent, null    `otherwise`          `otherwise`                       `otherwise`
//   bool            itself               1 or 0                            "true" or "false"
//   number          neither 0 nor NaN    itself                            the shortest that converts back
//   text            not empty            its number, 0 if blank, or NaN    itself
//   array           true                 NaN                               its elements, with commas
//   object          true                 NaN                               "[object Object]"
//
// `toInt` and `toInt64` round towards zero, and give 0 for NaN and the infinities. A number that is too large
// wraps around in `toInt`, and gives the nearest limit in `toInt64`.
#include "data/StringUtil.h"
#include "data/Value.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace rt {

static constexpr double NOT_A_NUMBER = std::numeric_limits<double>::quiet_NaN();

std::string numberToText(double number) {
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
    if (number == 0) return "0";
    const double size = std::abs(number);
    const auto written = [number](std::chars_format format) {
        char digits[40];
        return std::string(digits, std::to_chars(digits, std::end(digits), number, format).ptr);
    };
    if (size >= 1e-6 && size <= 0x1p53) return written(std::chars_format::fixed);

    std::string text = written(std::chars_format::scientific);  // "-1.25e-07"
    const std::size_t e = text.find('e');
    if (size < 1e-6 || size >= 1e21) return text[e + 2] == '0' ? text.erase(e + 2, 1) : text;
    const std::size_t length = std::size_t(std::stoi(text.substr(e + 1))) + (number < 0 ? 2 : 1);
    text.resize(e);
    std::erase(text, '.');
    text.resize(length, '0');
    return text;
}

double textToNumber(std::string_view text) {
    text = StringUtil::trim(text);
    if (text.empty()) return 0;

    const double sign = text.front() == '-' ? -1 : 1;
    if (text.front() == '-' || text.front() == '+') text.remove_prefix(1);
    if (text == "Infinity") return sign * std::numeric_limits<double>::infinity();
    if (text.find_first_of("0123456789.") != 0) return NOT_A_NUMBER;

    const bool hex = text.starts_with("0x") || text.starts_with("0X");
    if (hex) text.remove_prefix(2);
    double number = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] =
        std::from_chars(text.data(), end, number, hex ? std::chars_format::hex : std::chars_format::general);
    return error == std::errc() && stop == end ? sign * number : NOT_A_NUMBER;
}

bool Value::toBool(bool otherwise) const {
    switch (kind()) {
    case Kind::Absent:
    case Kind::Null: return otherwise;
    case Kind::Bool:
    case Kind::Int: return _data.integer != 0;
    case Kind::Double: return !std::isnan(_data.real);
    case Kind::Text: return !text().empty();
    default: return true;
    }
}

double Value::toDouble(double otherwise) const {
    switch (kind()) {
    case Kind::Absent:
    case Kind::Null: return otherwise;
    case Kind::Bool:
    case Kind::Int: return double(_data.integer);
    case Kind::Double: return _data.real;
    case Kind::Text: return textToNumber(text());
    default: return NOT_A_NUMBER;
    }
}

int Value::toInt(int otherwise) const {
    if (kind() == Kind::Int) return int(_data.integer);
    const double number = toDouble(otherwise);
    return std::isfinite(number) ? int(std::int64_t(std::fmod(number, 0x1p32))) : 0;
}

std::int64_t Value::toInt64(std::int64_t otherwise) const {
    if (isNothing()) return otherwise;
    if (kind() == Kind::Int) return _data.integer;
    const double number = toDouble();
    if (!std::isfinite(number)) return 0;
    if (number >= 0x1p63) return std::numeric_limits<std::int64_t>::max();
    return std::int64_t(std::max(number, -0x1p63));
}

std::string Value::toString(std::string_view otherwise) const {
    switch (kind()) {
    case Kind::Absent:
    case Kind::Null: return std::string(otherwise);
    case Kind::Bool: return _data.integer ? "true" : "false";
    case Kind::Int: return std::to_string(_data.integer);
    case Kind::Double: return numberToText(_data.real);
    case Kind::Text: return std::string(text());
    case Kind::Object: return "[object Object]";
    case Kind::Array: break;
    }
    std::string joined;
    for (const Value& element : elements()) joined.append(element.toString()).push_back(',');
    if (!joined.empty()) joined.pop_back();
    return joined;
}

}  // namespace rt
