#pragma once
#include "board/definitions/PieceData.h"

#include <cstdint>

namespace game {

enum class ModifierType : std::uint8_t { NONE, CAGE, SPINACH, CHOCOLATE, CRYO_CHAMBER, MORPH };
inline constexpr int MODIFIER_TYPE_COUNT = int(ModifierType::MORPH) + 1;

rt::Name nameOf(ModifierType);  // "timelock"; empty for NONE

// For names in levels and spawn tables. Throws a LoadError for all but the four that a level may use.
ModifierType modifierTypeNamed(rt::Name);

// What lies over one piece. How it behaves is up to its AbstractGameObjectModifier.
struct Modifier {
    ModifierType type = ModifierType::NONE;
    bool swapSeen = false;
    bool open = false;
    std::uint8_t powerups = 0;  // what a leaf holds: bit n is SpinachModifier::POWERUPS[n]
    int explodeNum = 0;
    int explodeCount = 0;
    PieceData data;
};

}  // namespace game
