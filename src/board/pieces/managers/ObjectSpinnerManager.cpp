#include "board/pieces/managers/ObjectSpinnerManager.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/pieces/managers/MovementTileManager.h"
#include "board/session/Board.h"

#include <charconv>

namespace game {
namespace {

constexpr int SPINNERS = GameObjectType::getLayerIdFromType(GameObjectType::OBJECT_SPINNER);
constexpr double TURNS_AFTER = 0.1;

}  // namespace

int ObjectSpinnerManager::sizeOf(PieceData spinner) {
    const std::string_view index = spinner["index"].asName();
    int size = 2;
    std::from_chars(index.data(), index.data() + index.size(), size);
    return std::clamp(size, 0, MAX_COLUMNS);
}

bool ObjectSpinnerManager::turnsClockwise(PieceData spinner) {
    const std::span<const PieceData> directions = spinner["direction"].items();
    return (directions.empty() ? spinner : directions.front()).asName() != rt::Name("counter_clockwise");
}

bool ObjectSpinnerManager::onMoveComplete() {
    if (!_board.usesLayer(SPINNERS)) return false;
    bool turned = false;
    for (const GameObject* tile : _board.objects(SPINNERS))
        if (tile->is(GameObjectType::OBJECT_SPINNER)) turned |= turn(*tile);
    return turned;
}

ObjectSpinnerManager::Ring ObjectSpinnerManager::clockwiseRing(Cell topLeft, int side) {
    Ring ring;
    Cell cell = topLeft;
    for (const Direction along : {Direction::E, Direction::S, Direction::W, Direction::N})
        for (int i = 1; i < side; ++i) {
            ring.push_back(cell);
            cell = cell.towards(along);
        }
    return ring;
}

// Turns the rings from the inside out. A spinner of odd size is shown turning even if none of its rings can.
bool ObjectSpinnerManager::turn(const GameObject& spinner) {
    const int size = sizeOf(spinner.data());
    bool turned = false;
    for (int inset = size / 2 - 1; inset >= 0; --inset) {
        Ring ring = clockwiseRing(spinner.cell() + Cell{inset, -inset}, size - 2 * inset);
        if (isHeld(ring, Layer::PIECES)) continue;
        if (!turnsClockwise(spinner.data())) std::ranges::reverse(ring);
        turnRing(ring);
        turned = true;
    }
    if (turned || size % 2 != 0) {
        spinner.showChange();
        _board.show(0, happened::Sound{.name = "hm_sfx_object_spinner", .multiple = false});
    }
    return turned;
}

// Whether this layer of the ring cannot turn, because something in it cannot be carried. If the pieces cannot
// turn, the ring's other layers do not turn either.
bool ObjectSpinnerManager::isHeld(const Ring& ring, int layer) const {
    return std::ranges::any_of(ring, [&](Cell cell) {
        const GameObject* piece = _board.getObject(cell, layer);
        return !_board.contains(cell) || (piece && !MovementTileManager::canRide(*piece));
    });
}

void ObjectSpinnerManager::turnRing(const Ring& ring) {
    for (const int layer : GameObjectType::LAYERS_TO_MOVE) {
        if (!_board.usesLayer(layer) || isHeld(ring, layer)) continue;
        ObjectList riders;
        for (const Cell cell : ring) riders.push_back(_board.getObject(cell, layer));
        for (int i = 0; i < ring.size(); ++i)
            if (riders[i])
                ObjectBreakerUtil::moveObjectTo(*riders[i], ring[(i + 1) % ring.size()], TURNS_AFTER);
    }
}

}  // namespace game
