#pragma once

// A piece has the flags of its modifier while it carries one, else those of its definition; never both.
namespace game::GameObjectFlags {

inline constexpr unsigned SPLASHABLE = 1;          // a splasher may recolour it
inline constexpr unsigned EXPLODE_FROM_MATCH = 2;  // on a modifier: its piece hits neighbours when matched
inline constexpr unsigned EMPTY = 4;               // pieces fall straight through its cell
inline constexpr unsigned OBSTACLE = 8;
inline constexpr unsigned BREAKABLE = 16;  // special pieces and boosters can break it
inline constexpr unsigned MATCHABLE = 32;
inline constexpr unsigned MOVABLE = 64;        // the piece falls
inline constexpr unsigned INTERACTABLE = 128;  // the player may swap it
inline constexpr unsigned EXPLODABLE = 256;    // the modifier takes the explosion in the piece's place

}  // namespace game::GameObjectFlags
