#include "services/gs/core/Format.h"

#include "data/DataUtils.h"

#include <charconv>
#include <ctime>

namespace game::gs {
namespace {

using rt::Value;

constexpr int MOST_DIRECTIVES = 10'001;
constexpr int MOST_DECIMALS = 20;
constexpr std::string_view DIGITS = "0123456789";
constexpr std::string_view WORD = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";
constexpr std::string_view LETTERS = "abcdfhijmopsuwxyzABCDFHIJMOPSUWXYZ";

std::string_view take(std::string_view& text, std::string_view allowed,
                      std::size_t most = std::string::npos) {
    const std::string_view taken = text.substr(0, std::min(text.find_first_not_of(allowed), most));
    text.remove_prefix(taken.size());
    return taken;
}

bool namesItsValues(std::string_view format) {
    for (std::size_t at = 0; (at = format.find("%(")) != format.npos;) {
        format.remove_prefix(at + 2);
        take(format, " ");
        if (take(format, WORD).empty()) continue;
        take(format, " ");
        if (format.starts_with(')')) return true;
    }
    return false;
}

struct Directive {
    std::string_view name, width, precision;
    char letter = 0;
    std::string_view rest;
};

std::optional<Directive> directiveAt(std::string_view text) {
    Directive directive;
    if (!take(text, "(", 1).empty()) {
        directive.name = take(text, WORD);
        if (directive.name.size() < 2 || take(text, ")", 1).empty()) return std::nullopt;
    }
    directive.width = take(text, DIGITS, 2);
    if (!take(text, ".", 1).empty() && (directive.precision = take(text, DIGITS)).empty())
        return std::nullopt;
    const std::string_view letter = take(text, LETTERS, 1);
    if (letter.empty()) return std::nullopt;
    directive.letter = letter.front();
    directive.rest = text;
    return directive;
}

std::string padded(std::string text, std::string_view width) {
    const auto wanted = std::size_t(Value(width).toInt());
    const char filling = width.size() == 2 && width.front() == '0' ? '0' : ' ';
    return text.size() < wanted ? text.insert(0, wanted - text.size(), filling) : text;
}

std::string withDecimals(double number, std::string_view precision) {
    if (!std::isfinite(number)) return rt::numberToText(number);
    const int decimals = int(std::min<double>(rt::textToNumber(precision), MOST_DECIMALS));
    char digits[400];
    return {digits, std::to_chars(digits, std::end(digits), number, std::chars_format::fixed, decimals).ptr};
}

std::string inBase(int number, int base) {
    char digits[16];
    return {digits, std::to_chars(digits, std::end(digits), number, base).ptr};
}

std::string partOfDate(char letter, const Value& moment) {
    const std::time_t seconds = moment.toInt64() / 1000;
    std::tm date{};
    if (!moment.isNumber() || !localtime_r(&seconds, &date)) return {};
    switch (letter) {
    case 'D': return std::to_string(date.tm_mday);
    case 'Y': return std::to_string(date.tm_year + 1900);
    case 'y': return std::to_string(date.tm_year % 100 + 100).substr(1);
    case 'm': return std::to_string(date.tm_mon + 1);
    case 'H': return std::to_string(date.tm_hour);
    case 'I': return std::to_string((date.tm_hour + 11) % 12 + 1);
    case 'p': return date.tm_hour >= 12 ? "p.m" : "a.m";
    case 'M': return std::to_string(date.tm_min);
    case 'S': return std::to_string(date.tm_sec);
    case 'c': {
        char text[64];
        return {text, std::strftime(text, sizeof text, "%a %b %e %H:%M:%S GMT%z %Y", &date)};
    }
    default: return {};
    }
}

std::string converted(const Directive& directive, const Value& given) {
    const Value value = given.isNothing() ? "" : given;
    switch (directive.letter) {
    case 's': return padded(rt::DataUtils::toString(value), directive.width);
    case 'f':
        return padded(directive.precision.empty() ? value.toString()
                                                  : withDecimals(value.toDouble(), directive.precision),
                      directive.width);
    case 'd': return padded(std::to_string(value.toInt()), directive.width);
    case 'o': return "0" + inBase(value.toInt(), 8);
    case 'x': return "0x" + inBase(value.toInt(), 16);
    default: return partOfDate(directive.letter, value);
    }
}

}  // namespace

std::string vsprintf(std::string_view format, std::span<const Value> arguments) {
    const bool named = namesItsValues(format);
    const auto argument = [&](std::size_t index) {
        return index < arguments.size() ? arguments[index] : Value();
    };
    std::string text;
    for (std::size_t count = 0, at = 0; count < MOST_DIRECTIVES && (at = format.find('%')) != format.npos;) {
        const auto directive = directiveAt(format.substr(at + 1));
        text += format.substr(0, directive ? at : at + 1);
        format = directive ? directive->rest : format.substr(at + 1);
        if (!directive) continue;
        text += converted(*directive, named ? argument(0)[directive->name] : argument(count));
        ++count;
    }
    return text.append(format);
}

}  // namespace game::gs
