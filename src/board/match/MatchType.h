#pragma once
#include "data/Name.h"

#include <array>
#include <cstdint>

namespace game {

enum class MatchType : std::uint8_t {
    // Shapes found on the board, the best first.
    MATCH_6_7,
    MATCH_5,
    MATCH_T,
    MATCH_L,
    MATCH_4_SQUARE,
    MATCH_4_ROW,
    MATCH_4_COLUMN,
    MATCH_3,
    // A special piece swapped with another; a rainbow or a magnet also with a fruit.
    MATCH_MAGNET_MAGNET,
    MATCH_MAGNET_RAINBOW,
    MATCH_RAINBOW_DOUBLE,
    MATCH_RAINBOW_RAINBOW,
    MATCH_MAGNET_LINEBREAKER,
    MATCH_RAINBOW_LINEBREAKER,
    MATCH_RAINBOW_X,
    MATCH_MAGNET_X,
    MATCH_RAINBOW_BOMB,
    MATCH_MAGNET_BOMB,
    MATCH_LINEBREAKER_BOMB,
    MATCH_LINEBREAKER_X,
    MATCH_X_X,
    MATCH_BOMB_X,
    MATCH_BOMB_BOMB,
    MATCH_LINEBREAKER_LINEBREAKER,
    MATCH_MAGNET,
    MATCH_RAINBOW,
    MATCH_ROCKET_ROCKET,
    MATCH_ROCKET_XBREAKER,
    MATCH_ROCKET_RAINBOW,
    MATCH_ROCKET_BOMBBREAKER,
    MATCH_ROCKET_ROWBREAKER,
    MATCH_ROCKET_COLUMNBREAKER,
};

inline constexpr std::array<rt::Name, 32> MATCH_TYPE_NAMES{"match_7",
                                                           "match_5",
                                                           "match_T",
                                                           "match_L",
                                                           "match_4_square",
                                                           "match_4_row",
                                                           "match_4_column",
                                                           "match_3",
                                                           "match_magnet_magnet",
                                                           "match_magnet_rainbow",
                                                           "match_rainbow_double",
                                                           "match_rainbow_rainbow",
                                                           "match_magnet_linebreaker",
                                                           "match_rainbow_linebreaker",
                                                           "match_rainbow_x",
                                                           "match_magnet_x",
                                                           "match_rainbow_bomb",
                                                           "match_magnet_bomb",
                                                           "match_linebreaker_bomb",
                                                           "match_linebreaker_x",
                                                           "match_x_x",
                                                           "match_bomb_x",
                                                           "match_bomb_bomb",
                                                           "match_linebreaker_linebreaker",
                                                           "match_magnet",
                                                           "match_rainbow",
                                                           "match_rocket_rocket",
                                                           "match_rocket_xbreaker",
                                                           "match_rocket_rainbow",
                                                           "match_rocket_bombbreaker",
                                                           "match_rocket_rowbreaker",
                                                           "match_rocket_columnbreaker"};

constexpr rt::Name nameOf(MatchType type) {
    return MATCH_TYPE_NAMES[std::size_t(type)];
}

constexpr bool isPowerUpCombination(MatchType type) {
    return type > MatchType::MATCH_3;
}

// The rank among the shapes, 0 for the best; -1 for a combination.
constexpr int matchPriority(MatchType type) {
    return isPowerUpCombination(type) ? -1 : int(type);
}

// The place among the combinations; -1 for a shape.
constexpr int combinationIndex(MatchType type) {
    return isPowerUpCombination(type) ? int(type) - int(MatchType::MATCH_MAGNET_MAGNET) : -1;
}

}  // namespace game
