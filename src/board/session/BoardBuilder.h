#pragma once

namespace rt {
class Value;
}

namespace game {

class Board;
struct LevelDef;

// Fills a board from a level, and saves a board as a level.
namespace BoardBuilder {

void build(Board&);  // creates the pieces of the board's level; the board must be empty
void save(const Board&, LevelDef&);

// Only the pieces, without the other layers: {objects: [{type, xGrid, yGrid, color}]}.
rt::Value toJSONObject(const Board&);
void fromJSONObject(Board&, const rt::Value&);

}  // namespace BoardBuilder
}  // namespace game
