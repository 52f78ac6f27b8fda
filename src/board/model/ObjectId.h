#pragma once
#include <cstdint>
#include <functional>

namespace game {

// Identifies a piece. Unlike a pointer, an id may be kept after the piece has gone: `board.find(id)` then
// returns null, because no other piece of the board ever gets the same id.
struct ObjectId {
    std::uint32_t index = 0;
    std::uint32_t generation = 0;

    explicit operator bool() const { return generation != 0; }
    auto operator<=>(const ObjectId&) const = default;
};

}  // namespace game

template <> struct std::hash<game::ObjectId> {
    std::size_t operator()(game::ObjectId id) const { return std::size_t(id.generation) << 32 | id.index; }
};
