#pragma once

namespace rt {
class Value;
}

namespace game {

class Board;
struct LevelDef;

// From a level to the contents of a board, and back.
namespace BoardBuilder {

void build(Board&);  // creates the pieces of the board's level; the layers must be empty
void save(const Board&, LevelDef&);

// The pieces layer alone: {objects: [{type, xGrid, yGrid, color}]}.
rt::Value toJSONObject(const Board&);
void fromJSONObject(Board&, const rt::Value&);

}  // namespace BoardBuilder
}  // namespace game
