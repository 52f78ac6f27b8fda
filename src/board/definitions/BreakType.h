#pragma once
#include "data/Name.h"

#include <array>
#include <cstdint>

namespace game {

// The shape in which a special piece breaks its surroundings.
enum class BreakType : std::uint8_t {
    DEFAULT,
    COLUMN,
    ROW,
    CROSS,
    X,
    SMALL_X,
    BOMB_X,
    EIGHT_DIRECTION,
    BIG_CROSS,
    BIG_BOMB,
    BOMB,
    SMALL_BOMB,
    RAINBOW,
    DOUBLE_RAINBOW,
    DOUBLE_RAINBOW_BOOST,
    ROW_BREAKER_BOOST,
    COLUMN_BREAKER_BOOST,
    SINGLE_BLOCK_BREAKER_BOOST,
    MAGNET,
    DOUBLE_MAGNET,
    BUTTERFLY,
};

inline constexpr std::array<rt::Name, 21> BREAK_TYPE_NAMES{"default",
                                                           "column",
                                                           "row",
                                                           "cross",
                                                           "x",
                                                           "smallX",
                                                           "bombX",
                                                           "eightDirection",
                                                           "bigCross",
                                                           "bigBomb",
                                                           "bomb",
                                                           "smallBomb",
                                                           "rainbow",
                                                           "doubleRainbow",
                                                           "doubleRainbowBoost",
                                                           "rowBreakerBoost",
                                                           "columnBreakerBoost",
                                                           "singleBlockBreakerBoost",
                                                           "magnet",
                                                           "doubleMagnet",
                                                           "butterfly"};

constexpr rt::Name nameOf(BreakType shape) {
    return BREAK_TYPE_NAMES[std::size_t(shape)];
}

// Returns DEFAULT, which breaks nothing, for an unknown name.
constexpr BreakType breakTypeNamed(rt::Name name) {
    for (std::size_t i = 0; i < BREAK_TYPE_NAMES.size(); ++i)
        if (BREAK_TYPE_NAMES[i] == name) return BreakType(i);
    return BreakType::DEFAULT;
}

}  // namespace game
