#pragma once

namespace game {

struct LevelDef;

// Brings a level from an older editor up to date: every goal gets a figure, and portals their own layer.
namespace LevelDataConverter {
void convert(LevelDef&);
}

}  // namespace game
