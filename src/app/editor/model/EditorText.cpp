#include "app/editor/model/EditorText.h"

#include "board/definitions/LevelDef.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"

#include <charconv>

namespace game::EditorText {

rt::Value leadingNumber(std::string_view text) {
    text = rt::StringUtil::trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    const bool isNumber = std::from_chars(text.data(), text.data() + text.size(), number).ec == std::errc();
    return isNumber ? rt::Value(number) : rt::Value(nullptr);
}

rt::Value parse(std::string_view text) {
    if (text.empty()) return {};
    const double number = rt::textToNumber(text);
    return std::isfinite(number) ? rt::Value(number) : rt::tryParseJson(text).value_or(text);
}

std::string show(const rt::Value& value) {
    return value.isNothing() || value.isText() ? value.toString() : rt::toJson(value);
}

std::vector<int> levelsIn(std::string_view ranges, const std::map<int, LevelDef>& levels) {
    const auto numberOf = [](std::string_view text) {
        const double number = std::abs(rt::textToNumber(text));
        return std::isnan(number) ? 0 : int(std::min(number, double(INT32_MAX)));
    };
    std::vector<int> ids;
    for (const std::string_view part : rt::StringUtil::split(ranges, ',')) {
        const std::vector<std::string_view> ends = rt::StringUtil::split(part, '-');
        const int first = numberOf(ends[0]), last = ends.size() > 1 ? numberOf(ends[1]) : first;
        for (auto level = levels.lower_bound(first); level != levels.end() && level->first <= last; ++level)
            ids.push_back(level->first);
    }
    return ids;
}

std::vector<std::string> textsOf(const rt::Value& list) {
    std::vector<std::string> texts;
    for (const rt::Value& element : list.elements()) texts.push_back(element.toString());
    return texts;
}

std::vector<std::string> keysOf(const rt::Value& record) {
    std::vector<std::string> keys;
    for (const auto& [key, value] : record.members()) keys.push_back(key);
    return keys;
}

std::vector<std::string> sortedIgnoringCase(std::vector<std::string> texts) {
    const auto small = [](unsigned char letter) { return std::tolower(letter); };
    std::ranges::stable_sort(texts, [&](const std::string& a, const std::string& b) {
        return std::ranges::lexicographical_compare(a, b, {}, small, small);
    });
    return texts;
}

}  // namespace game::EditorText
