#include "board/model/GameObjectUtil.h"

#include "board/session/Board.h"

namespace game::GameObjectUtil {
namespace {

constexpr double HALF_CELL = CELL_PIXELS / 2;
constexpr double SHORTEST_SWIPE = 3;

GameObject* firstPieceFrom(const AbstractBoard& board, Cell cell, Direction direction) {
    for (; board.contains(cell); cell = cell.towards(direction))
        if (GameObject* piece = board.getObject(cell); piece && !piece->isHole()) return piece;
    return nullptr;
}

bool canMatchObjectId(const LevelRequirementDef& goal, const GameObject& object) {
    for (const rt::Name& type : object.goalTypes())
        if (type == goal.object_type) return true;
    return object.hasModifier() && object.getModifierType() == goal.type;
}

}  // namespace

bool takesWholeColor(const GameObject& piece) {
    return piece.is(GameObjectType::RAINBOW) || piece.is(GameObjectType::MAGNET) ||
           piece.is(GameObjectType::DOUBLE_RAINBOW);
}

bool isColoredFruit(const GameObject& piece) {
    return piece.matchable() && isMatchColor(piece.color()) && !isPowerup(piece);
}

bool standsOnDoubler(const GameObject& piece) {
    const AbstractBoard& board = piece.board();
    const GameObject* tile =
        board.usesLayer(Layer::DOUBLERS) ? board.getObject(piece.cell(), Layer::DOUBLERS) : nullptr;
    return tile && tile->is(GameObjectType::MATCH_DOUBLER);
}

bool matchesObject(const LevelRequirementDef& goal, const GameObject* object) {
    if (!object) return false;
    const bool anyColor = goal.color == Color::NONE || goal.color == Color::ANY;
    return (anyColor || goal.color == object->color()) && canMatchObjectId(goal, *object);
}

bool canMeetObjective(const GameObject& object) {
    if (object.hasModifier() && object.checkFlag(GameObjectFlags::EXPLODABLE)) return false;
    return object.explodeCount >= object.explodeNum || object.settings().collectible.repeatable;
}

GameObject* getFirstBreakableElementRow(const AbstractBoard& board, int y) {
    return firstPieceFrom(board, {0, y}, Direction::E);
}

GameObject* getLastBreakableElementRow(const AbstractBoard& board, int y) {
    return firstPieceFrom(board, {board.width() - 1, y}, Direction::W);
}

GameObject* getFirstBreakableElementColumn(const AbstractBoard& board, int x) {
    return firstPieceFrom(board, {x, 0}, Direction::N);
}

GameObject* getLastBreakableElementColumn(const AbstractBoard& board, int x) {
    return firstPieceFrom(board, {x, board.height() - 1}, Direction::S);
}

bool hasObject(rt::Name type, const AbstractBoard& board, int layer) {
    return std::ranges::any_of(board.objects(layer),
                               [type](const GameObject* object) { return object->is(type); });
}

ObjectList findAll(rt::Name type, const AbstractBoard& board, Color color) {
    ObjectList found;
    for (GameObject* piece : board.objects())
        if (piece->is(type) && (color == Color::NONE || piece->color() == color)) found.push_back(piece);
    return found;
}

ObjectList getObjectsAbove(const GameObject& object) {
    const AbstractBoard& board = object.board();
    ObjectList above;
    for (Cell cell = object.cell().towards(Direction::N); board.contains(cell); ++cell.y)
        if (!board.isHole(cell)) above.push_back(board.getObject(cell));
    return above;
}

bool hasObjectsAbove(const GameObject& object) {
    return !getObjectsAbove(object).empty();
}

double fromXGridToX(double xGrid) {
    return xGrid * CELL_PIXELS + HALF_CELL;
}

double fromYGridToY(double yGrid, const AbstractBoard& board) {
    return (board.height() - yGrid - 1) * CELL_PIXELS + HALF_CELL;
}

int fromXToXGrid(double x) {
    return int((x - HALF_CELL) / CELL_PIXELS);
}

int fromYToYGrid(double y, const AbstractBoard& board) {
    return int(board.height() - 1 - (y - HALF_CELL) / CELL_PIXELS);
}

Cell cellUnder(BoardPoint point, const AbstractBoard& board) {
    return {int(std::floor(point.x / CELL_PIXELS)),
            board.height() - 1 - int(std::floor(point.y / CELL_PIXELS))};
}

Direction swipeDirection(BoardPoint movement) {
    if (std::hypot(movement.x, movement.y) <= SHORTEST_SWIPE) return Direction::NONE;
    if (std::abs(movement.y) > std::abs(movement.x)) return movement.y > 0 ? Direction::S : Direction::N;
    return movement.x > 0 ? Direction::E : Direction::W;
}

GameObject* getSwipeObject(const GameObject& touched, BoardPoint movement) {
    const Direction direction = swipeDirection(movement);
    return direction == Direction::NONE ? nullptr
                                        : touched.board().getObject(touched.cell().towards(direction));
}

ObjectList getAllSwipedObjects(GameObject& touched, std::span<const BoardPoint> points) {
    const AbstractBoard& board = touched.board();
    ObjectList swiped{&touched};
    for (const BoardPoint point : points)
        if (GameObject* piece = board.getObject(cellUnder(point, board)); piece && !swiped.full())
            swiped.pushIfAbsent(piece);
    return swiped;
}

}  // namespace game::GameObjectUtil
