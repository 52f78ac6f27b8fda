#pragma once

namespace game {

struct LevelDef;

// Updates a level from an older editor: goals get a customer's figure, and portals a layer of their own.
namespace LevelDataConverter {
void convert(LevelDef&);
}

}  // namespace game
