// All texts are UTF-8.
#pragma once
#include "data/Value.h"

#include <array>
#include <vector>

namespace rt::StringUtil {

// Fills "%v0" to "%v9", and turns a written \n into a line break. A placeholder without an argument stays.
std::string replaceWithArray(std::string_view text, std::span<const Value> arguments);

// `replace(texts.getText("level_number"), 12)`
template <class... Arguments> std::string replace(std::string_view text, const Arguments&... arguments) {
    return replaceWithArray(text, std::array<Value, sizeof...(Arguments)>{Value(arguments)...});
}

std::string replaceAll(std::string_view text, std::string_view part, std::string_view replacement);
inline std::string numbered(std::string_view name, std::size_t number) {  // "prize2"
    return std::string(name).append(std::to_string(number));
}
std::vector<std::string_view> split(std::string_view text, char separator);  // keeps empty parts
std::string_view trim(std::string_view);

std::string firstLetterToUpperCase(std::string_view name);  // for identifiers: ASCII only
std::string cleanSpecialChars(std::string_view);            // "Łódź" becomes "Lodz"

}  // namespace rt::StringUtil
