#include "board/definitions/GameObjectComponentType.h"

#include <algorithm>
#include <array>

namespace game {
namespace {

constexpr std::array<rt::Name, COMPONENT_TYPE_COUNT> NAMES{
    "location",
    "animation",
    "collectible",
    "breaker",
    "morph",
    "empty",
    "goal_threshold",
    "kill_breaker",
    "proximity_explode",
    "obstruction",
    "collection_target",
    "controllable",
    "countdown",
    "creep",
    "molecule",
    "spawn_on_explode",
    "clearable",
    "layered",
    "sprite_class",
    "view_text",
    "particle",
    "frame_reel",
    "animated_effect",
    "bulge_effect",
    "sfx",
};
static_assert(NAMES[std::size_t(ComponentType::SFX)] == "sfx", "each component has its name, in their order");

}  // namespace

rt::Name nameOf(ComponentType type) {
    return NAMES[std::size_t(type)];
}

std::optional<ComponentType> componentTypeNamed(rt::Name name) {
    const auto found = std::ranges::find(NAMES, name);
    if (found == NAMES.end()) return std::nullopt;
    return ComponentType(found - NAMES.begin());
}

}  // namespace game
