#include "board/gravity/AltitudeLocator.h"

#include "board/gravity/PortalUtil.h"

namespace game {

FixedList<Cell, MAX_CELLS> AltitudeLocator::getPositionsByAltitude() {
    FixedList<Cell, MAX_CELLS> cells;
    for (int x = 0; x < _board.width(); ++x)
        for (int y = 0; y < _board.height(); ++y) cells.push_back({x, y});
    std::ranges::sort(cells, {}, [this](Cell cell) { return std::tuple(altitudeOf(cell), cell.x, cell.y); });
    return cells;
}

int AltitudeLocator::altitudeOf(Cell cell) {
    int& altitude = _altitudes[cell.key()];
    if (altitude != 0) return altitude;
    altitude = cell.y + 1;  // set first, so that a loop of portals ends here
    if (const std::optional<Cell> successor = successorOf(cell)) altitude = altitudeOf(*successor) + 1;
    return altitude;
}

std::optional<Cell> AltitudeLocator::successorOf(Cell cell) const {
    if (const Cell* outlet = PortalUtil::getPortalOutletFromInlet(cell, _board)) return *outlet;
    const Cell below = cell.towards(Direction::S);
    const GameObject* piece = _board.getObject(below);
    if (below.y < 0 || (piece && !piece->movable() && !piece->empty())) return std::nullopt;
    return below;
}

}  // namespace game
