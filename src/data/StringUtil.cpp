#include "data/StringUtil.h"

#include <algorithm>
#include <cctype>

namespace rt::StringUtil {
namespace {

struct Folding {
    std::string_view letters;  // two bytes each
    std::string_view plain;
};

constexpr Folding FOLDINGS[] = {
    {"ŠŚ", "S"},      {"Œ", "Oe"},     {"ŽŻŹ", "Z"},  {"šś", "s"},    {"œ", "oe"},   {"žżź", "z"},
    {"ÀÁÂÃÄÅĄ", "A"}, {"Æ", "Ae"},     {"ÇĆ", "C"},   {"ÈÉÊË", "E"},  {"ÌÍÎÏ", "I"}, {"Ð", "D"},
    {"ÑŃ", "N"},      {"ÒÓÔÕÖØ", "O"}, {"ÙÚÛÜ", "U"}, {"ŸÝ", "Y"},    {"Þ", "Th"},   {"ß", "ss"},
    {"àáâãäåą", "a"}, {"æ", "ae"},     {"çć", "c"},   {"èéêëę", "e"}, {"ìíîï", "i"}, {"ð", "d"},
    {"ñń", "n"},      {"òóôõöø", "o"}, {"ùúûü", "u"}, {"ýÿ", "y"},    {"þ", "th"},   {"ł", "l"},
    {"Ł", "L"}};

const Value* argumentNamedAtStartOf(std::string_view text, std::span<const Value> arguments) {
    if (text.size() < 3 || !(text.starts_with("%v") || text.starts_with("%V"))) return nullptr;
    const auto index = std::size_t(text[2] - '0');
    return index <= 9 && index < arguments.size() && !arguments[index].isAbsent() ? &arguments[index]
                                                                                  : nullptr;
}

}  // namespace

// Fills all placeholders in one pass, so that a player's name that looks like a placeholder stays as it is.
std::string replaceWithArray(std::string_view text, std::span<const Value> arguments) {
    std::string filled;
    while (!text.empty()) {
        if (const Value* argument = argumentNamedAtStartOf(text, arguments)) {
            filled += argument->toString();
            text.remove_prefix(3);
        } else if (text.starts_with("\\n")) {
            filled += '\n';
            text.remove_prefix(2);
        } else {
            filled += text.front();
            text.remove_prefix(1);
        }
    }
    return filled;
}

std::string replaceAll(std::string_view text, std::string_view part, std::string_view replacement) {
    std::string result;
    for (std::size_t at; !part.empty() && (at = text.find(part)) != text.npos;) {
        result.append(text.substr(0, at)).append(replacement);
        text.remove_prefix(at + part.size());
    }
    return result.append(text);
}

std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    for (std::size_t at; (at = text.find(separator)) != text.npos; text.remove_prefix(at + 1))
        parts.push_back(text.substr(0, at));
    parts.push_back(text);
    return parts;
}

std::string_view trim(std::string_view text) {
    constexpr std::string_view BLANKS = " \t\r\n";
    text.remove_prefix(std::min(text.find_first_not_of(BLANKS), text.size()));
    return text.substr(0, text.find_last_not_of(BLANKS) + 1);
}

std::string firstLetterToUpperCase(std::string_view name) {
    std::string result(name);
    if (!result.empty()) result.front() = char(std::toupper(std::uint8_t(result.front())));
    return result;
}

std::string cleanSpecialChars(std::string_view text) {
    std::string folded(text);
    for (const auto& [letters, plain] : FOLDINGS)
        for (std::size_t i = 0; i < letters.size(); i += 2)
            folded = replaceAll(folded, letters.substr(i, 2), plain);
    return folded;
}

}  // namespace rt::StringUtil
