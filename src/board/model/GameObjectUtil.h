#pragma once
#include "board/model/GameObject.h"

#include <optional>

namespace game {

class AbstractBoard;

namespace GameObjectUtil {

inline constexpr std::array powerupObjects{
    GameObjectType::BOMB_BREAKER,
    GameObjectType::COLUMN_BREAKER,
    GameObjectType::RAINBOW,
    GameObjectType::DOUBLE_RAINBOW,
    GameObjectType::ROW_BREAKER,
    GameObjectType::X_BREAKER,
    GameObjectType::MAGNET,
    GameObjectType::BUTTERFLY,
    GameObjectType::GENERIC_BOMB_BREAKER,
    GameObjectType::GENERIC_X_BREAKER,
};
inline constexpr std::array BLOCKERS_2x2{GameObjectType::DONUT, GameObjectType::BROWNIE_PLATE};

inline bool isPowerup(const GameObject& object) {
    return object.definition().isPowerup;
}
inline bool isMatchObject(const GameObject& object) {
    return object.definition().isMatchObject;
}
bool takesWholeColor(const GameObject&);  // a magnet, a rainbow or a double rainbow
bool isColoredFruit(const GameObject&);   // also a bee or a peanut, but no special piece
bool standsOnDoubler(const GameObject&);

// ---- goals ----
bool matchesObject(const LevelRequirementDef&, const GameObject*);
bool canMeetObjective(const GameObject&);

// ---- searches in the pieces layer; holes are skipped ----
GameObject* getFirstBreakableElementRow(const AbstractBoard&, int y);
GameObject* getLastBreakableElementRow(const AbstractBoard&, int y);
GameObject* getFirstBreakableElementColumn(const AbstractBoard&, int x);
GameObject* getLastBreakableElementColumn(const AbstractBoard&, int x);
bool hasObject(rt::Name type, const AbstractBoard&, int layer = Layer::PIECES);
ObjectList findAll(rt::Name type, const AbstractBoard&, Color = Color::NONE);
ObjectList getObjectsAbove(const GameObject&);  // with null for a cell without a piece
bool hasObjectsAbove(const GameObject&);

// ---- pixels from the board's top left corner; y grows downwards ----
inline constexpr int CELL_PIXELS = 68;
struct BoardPoint {
    double x = 0;
    double y = 0;
};
inline constexpr BoardPoint PIVOT_POINT{CELL_PIXELS / 2, CELL_PIXELS / 2};

double fromXGridToX(double xGrid);  // the centre of the cell
double fromYGridToY(double yGrid, const AbstractBoard&);
int fromXToXGrid(double x);
int fromYToYGrid(double y, const AbstractBoard&);
Cell cellUnder(BoardPoint, const AbstractBoard&);

Direction swipeDirection(BoardPoint movement);                               // NONE for three pixels or less
GameObject* getSwipeObject(const GameObject& touched, BoardPoint movement);  // the neighbour on that side
ObjectList getAllSwipedObjects(GameObject& touched, std::span<const BoardPoint> points);

}  // namespace GameObjectUtil
}  // namespace game
