// The names of boosters and of the offers to play on. The player's stock, the store, the levels and the
// analytics all use them.
#pragma once
#include "data/Name.h"

#include <algorithm>
#include <array>

namespace game::BoosterType {

// Chosen before a level
inline constexpr rt::Name MAGNET = "magnet";
inline constexpr rt::Name RAINBOW = "rainbow";
inline constexpr rt::Name DOUBLE_RAINBOW = "rainbow_double";
inline constexpr rt::Name X_BREAKER = "x_breaker";
inline constexpr rt::Name BUTTERFLY = "butterfly";
inline constexpr rt::Name PLUS_EXTRA_MOVES = "plus_extra_moves";  // a level may also put it on the bar

inline constexpr std::array PRE_GAME_BOOSTERS{MAGNET,    RAINBOW,   DOUBLE_RAINBOW,
                                              X_BREAKER, BUTTERFLY, PLUS_EXTRA_MOVES};

// Taken from the bar
inline constexpr rt::Name SINGLE_BLOCK_BREAKER = "single_block_breaker";
inline constexpr rt::Name ROW_BREAKER = "row_breaker";
inline constexpr rt::Name COLUMN_BREAKER = "column_breaker";
inline constexpr rt::Name SWAP_ANYWHERE = "swap_anywhere";
inline constexpr rt::Name BONUS_DETONATOR = "bonus_detonator";
inline constexpr rt::Name SHUFFLE_BOOSTER = "shuffle_booster";
inline constexpr rt::Name BOMB_BREAKER = "bomb_breaker";
inline constexpr rt::Name UNDO_MOVE_SPAM = "undo_move_spam";

inline constexpr std::array MID_GAME_BOOSTERS{SINGLE_BLOCK_BREAKER, ROW_BREAKER,     COLUMN_BREAKER,
                                              SWAP_ANYWHERE,        BONUS_DETONATOR, SHUFFLE_BOOSTER,
                                              BOMB_BREAKER,         UNDO_MOVE_SPAM};

// Sold when the moves run out. A constant that ends in _X is a prefix: the tier's number is added to it.
inline constexpr rt::Name KEEP_PLAYING = "keep_playing";
inline constexpr rt::Name KEEP_PLAYING_TIER_X = "keep_playing_tier_";
inline constexpr rt::Name KEEP_PLAYING_TIER_1 = "keep_playing_tier_1";
inline constexpr rt::Name KEEP_PLAYING_TIER_2 = "keep_playing_tier_2";
inline constexpr rt::Name KEEP_PLAYING_TIER_3 = "keep_playing_tier_3";
inline constexpr rt::Name KEEP_PLAYING_TIER_4 = "keep_playing_tier_4";
inline constexpr rt::Name KEEP_PLAYING_TIER_5 = "keep_playing_tier_5";
inline constexpr rt::Name KEEP_PLAYING_TIER_6 = "keep_playing_tier_6";
inline constexpr rt::Name KEEP_PLAYING_TIER_7 = "keep_playing_tier_7";
inline constexpr rt::Name KEEP_PLAYING_TIER_1_DISCOUNT = "keep_playing_tier_1_discount";
inline constexpr rt::Name KEEP_PLAYING_ADS_TIER_X = "keep_playing_ad_tier_";
inline constexpr rt::Name KEEP_PLAYING_ADS_TIER_1 = "keep_playing_ad_tier_1";
inline constexpr rt::Name KEEP_PLAYING_ADS_TIER_2 = "keep_playing_ad_tier_2";
inline constexpr rt::Name KEEP_PLAYING_ADS_TIER_3 = "keep_playing_ad_tier_3";

// The category in the player's stock: "pregame_booster" or "booster". Empty for any other name.
constexpr std::string_view getBoosterType(std::string_view boosterName) {
    const auto isIt = [boosterName](std::string_view listed) { return listed == boosterName; };
    if (std::ranges::any_of(PRE_GAME_BOOSTERS, isIt)) return "pregame_booster";
    return std::ranges::any_of(MID_GAME_BOOSTERS, isIt) ? "booster" : "";
}

}  // namespace game::BoosterType
