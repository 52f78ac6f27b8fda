#pragma once
#include <array>
#include <cstdint>
#include <string_view>

namespace game {

// A side of a cell, or the way from one cell to the next. North is up, towards higher rows.
enum class Direction : std::uint8_t { NONE, N, S, E, W, NE, NW, SE, SW };

inline constexpr std::array SIDES{Direction::N, Direction::S, Direction::E, Direction::W};

constexpr Direction getOpposite(Direction direction) {
    using enum Direction;
    constexpr std::array OPPOSITES{NONE, S, N, W, E, SW, SE, NW, NE};
    return OPPOSITES[std::size_t(direction)];
}

// A set of sides is the sum of their bits.
constexpr unsigned bitOf(Direction side) {
    return side == Direction::NONE ? 0 : 1u << (unsigned(side) - 1);
}

Direction directionNamed(std::string_view);        // such as "SW", "left" or "up"; NONE if unknown
std::string_view nameOf(Direction);                // "N"
Direction getCardinal(std::string_view relative);  // only "top", "right", "bottom" and "left"
std::string_view getRelative(Direction);           // empty for the diagonals

}  // namespace game
