#include "data/NumberRanges.h"

#include "data/StringUtil.h"

#include <charconv>
#include <optional>

namespace rt {
namespace {

constexpr int LARGEST = 10'000;  // so that a typing error in a document cannot fill the memory

std::optional<int> wholeNumber(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || number > LARGEST) return std::nullopt;
    return number;
}

}  // namespace

std::vector<int> numbersIn(std::string_view ranges) {
    std::vector<int> numbers;
    for (const std::string_view item : StringUtil::split(ranges, ',')) {
        const std::vector<std::string_view> ends = StringUtil::split(item, '-');
        const auto first = wholeNumber(ends.front());
        const auto last = ends.size() > 1 ? wholeNumber(ends[1]) : first;
        if (!first || !last) continue;
        for (int number = *first; number <= *last; ++number) numbers.push_back(number);
    }
    return numbers;
}

}  // namespace rt
