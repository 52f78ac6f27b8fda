#pragma once

namespace game {

struct LevelDef;

// Updates a level from an older editor: goals without a customer get one, and portals move to layer 16.
namespace LevelDataConverter {
void convert(LevelDef&);
}

}  // namespace game
