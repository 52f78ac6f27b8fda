#include "board/model/Direction.h"

#include <algorithm>

namespace game {
namespace {

constexpr std::array<std::string_view, 9> NAMES{"", "N", "S", "E", "W", "NE", "NW", "SE", "SW"};
constexpr std::array<std::string_view, 9> RELATIVE_NAMES{"", "top", "bottom", "right", "left"};

Direction find(const std::array<std::string_view, 9>& names, std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? Direction::NONE : Direction(found - names.begin());
}

}  // namespace

Direction directionNamed(std::string_view name) {
    if (name == "up") return Direction::N;
    if (name == "down") return Direction::S;
    const Direction cardinal = find(NAMES, name);
    return cardinal != Direction::NONE ? cardinal : getCardinal(name);
}

std::string_view nameOf(Direction direction) {
    return NAMES[std::size_t(direction)];
}

Direction getCardinal(std::string_view relative) {
    return find(RELATIVE_NAMES, relative);
}

std::string_view getRelative(Direction direction) {
    return RELATIVE_NAMES[std::size_t(direction)];
}

}  // namespace game
