#pragma once
#include "data/Name.h"

#include <cstdint>
#include <optional>

namespace game {

// A hit reaches a piece's components in this order. SPAWN_ON_EXPLODE, for one, must read the hit count before
// LAYERED lets the layers grow back.
enum class GameObjectComponentType : std::uint8_t {
    LOCATION,
    ANIMATION,
    COLLECTIBLE,
    BREAKER,
    MORPH,
    EMPTY,
    GOAL_THRESHOLD,
    KILL_BREAKER,
    PROXIMITY_EXPLODE,
    OBSTRUCTION,
    COLLECTION_TARGET,
    CONTROLLABLE,
    COUNTDOWN,
    CREEP,
    MOLECULE,
    SPAWN_ON_EXPLODE,
    CLEARABLE,
    LAYERED,
    // These only describe how the piece looks and sounds; the rules ignore them.
    SPRITE_CLASS,
    VIEW_TEXT,
    PARTICLE,
    FRAME_REEL,
    ANIMATED_EFFECT,
    BULGE_EFFECT,
    SFX,
};
using ComponentType = GameObjectComponentType;
inline constexpr int COMPONENT_TYPE_COUNT = int(ComponentType::SFX) + 1;

using ComponentMask = std::uint32_t;

constexpr ComponentMask bitOf(ComponentType type) {
    return ComponentMask(1) << int(type);
}

rt::Name nameOf(ComponentType);
std::optional<ComponentType> componentTypeNamed(rt::Name);

}  // namespace game
