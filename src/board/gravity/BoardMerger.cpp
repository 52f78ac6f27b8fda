// How pieces fall
//
// In the straight pass a piece falls down its column, through holes and through portals, and lower pieces go
// first so that each lands on what has already settled. Only when nothing falls or spawns that way does the
// diagonal pass let pieces slip round whatever is under them, to the left if they can.
//
// The diagonal pass sweeps over the rows from the top down, again and again until nothing slides any more.
// Two tables limit how much slides in one pass.
//
// The footprint keeps the pieces of a row from crossing each other's paths. These pieces are numbered in the
// order in which they fall. No piece may enter a cell if the last one that came through had a lower number.
//
// Frozen pieces stay where they are until the pass is over. Once a piece has slid, the sweep freezes the pile
// below the piece's old cell, and then the pile below each further cell that the sweep comes to. That way a
// gap is filled from the top of a pile, not from its foot.
#include "board/gravity/BoardMerger.h"

#include "board/gravity/AltitudeLocator.h"
#include "board/gravity/PortalUtil.h"

namespace game {
namespace {

constexpr std::int8_t UNTRODDEN = std::numeric_limits<std::int8_t>::max();

// A piece may slide back into the portal that it came from, and would fall for ever. So there are limits to a
// fall, and to the number of sweeps over the board.
constexpr int LONGEST_FALL = 2 * MAX_CELLS;
constexpr int MOST_SWEEPS = MAX_CELLS;

// A path keeps only its corners. The end of a jump through a portal always counts as a corner.
void extend(Path& path, Cell cell, Direction step, Direction lastStep) {
    if (step == lastStep && step != Direction::NONE) path.pop_back();
    path.push_back({std::int8_t(cell.x), std::int8_t(cell.y), step == Direction::NONE});
}

bool hasWall(const AbstractBoard& board, Cell cell, Direction side) {
    const GameObject* wall = board.getObject(cell, Layer::WALLS);
    return wall && wall->hasWallOn(side) && !wall->is(GameObjectType::VINE_PATH);
}

}  // namespace

bool BoardMerger::merge(GravityPass pass) {
    if (_board.isFull()) return false;
    if (pass == GravityPass::Diagonal) return slide();
    return PortalUtil::hasPortals(_board) ? fallThroughPortals() : fallStraight();
}

bool BoardMerger::fallStraight() {
    bool moved = false;
    for (int y = 1; y < _board.height(); ++y) {
        for (int x = 0; x < _board.width(); ++x) {
            const GameObject* below = _board.getObjectByKey(AbstractBoard::getKey(x, y - 1));
            if (!below || below->empty()) moved |= dropObject({x, y}, GravityPass::Straight);
        }
    }
    return moved;
}

bool BoardMerger::fallThroughPortals() {
    bool moved = false;
    for (const Cell cell : AltitudeLocator(_board).getPositionsByAltitude())
        moved |= dropObject(cell, GravityPass::Straight);
    return moved;
}

bool BoardMerger::slide() {
    Footprint footprint;
    footprint.positions.fill(UNTRODDEN);
    Frozen frozen;
    int sweeps = 0;
    while (sweeps < MOST_SWEEPS && sweep(footprint, frozen)) ++sweeps;
    return sweeps > 0;
}

bool BoardMerger::sweep(Footprint& footprint, Frozen& frozen) {
    bool moved = false;
    for (int y = _board.height() - 1; y >= 0; --y) {
        const FixedList<int, MAX_COLUMNS> columns = rowOrder(y);
        for (footprint.position = 0; footprint.position < columns.size(); ++footprint.position) {
            const Cell cell{columns[footprint.position], y};
            if (frozen[cell.key()]) continue;
            moved |= dropObject(cell, GravityPass::Diagonal, &footprint);
            if (moved) freezeBelow(cell, frozen);
        }
    }
    return moved;
}

// Returns the columns in the order in which the pieces of this row fall: those with a gap right below come
// first.
FixedList<int, MAX_COLUMNS> BoardMerger::rowOrder(int y) const {
    FixedList<int, MAX_COLUMNS> columns;
    for (const bool overGap : {true, false})
        for (int x = 0; x < _board.width(); ++x)
            if ((_board.getObject({x, y - 1}) == nullptr) == overGap) columns.push_back(x);
    return columns;
}

void BoardMerger::freezeBelow(Cell cell, Frozen& frozen) const {
    for (--cell.y; const GameObject* piece = _board.getObject(cell); --cell.y) {
        if (!piece->movable()) return;
        frozen[cell.key()] = true;
    }
}

bool BoardMerger::dropObject(Cell cell, GravityPass pass, Footprint* footprint) {
    GameObject* piece = _board.getObjectByKey(cell.key());
    if (!piece || !piece->movable()) return false;
    const Path path = findPath(cell, pass, footprint);
    if (!path.empty()) moveObject(*piece, path);
    return !path.empty();
}

void BoardMerger::moveObject(GameObject& piece, const Path& path, int distance) {
    if (_board.context().stage)
        _board.show(0, happened::Moved{piece.id(), piece.cell(), path, Motion::Fall, distance});
    _board.dropObject(piece, path.back().cell());
}

Path BoardMerger::getDropPath(Cell from, GravityPass pass) const {
    return findPath(from, pass, nullptr);
}

Path BoardMerger::findPath(Cell cell, GravityPass pass, Footprint* footprint) const {
    Path path;
    Direction lastStep = Direction::NONE;
    for (int steps = 0; steps < LONGEST_FALL && !path.full(); ++steps) {
        const Cell* outlet = PortalUtil::getPortalOutletFromInlet(cell, _board);
        if (!outlet && !canFallThrough(cell)) break;
        Direction step = outlet ? Direction::NONE : Direction::S;
        cell = outlet ? *outlet : cell.towards(Direction::S);
        if (outlet) lastStep = Direction::NONE;

        if (!isOpenSpot(cell, Direction::N)) {
            if (pass == GravityPass::Straight && isPassable(cell)) continue;
            step = pass == GravityPass::Diagonal ? wayAround(cell) : Direction::NONE;
            if (step == Direction::NONE) break;
            cell = cell.towards(step);
        }
        if (footprint) {
            std::int8_t& trodden = footprint->positions[cell.key()];
            if (trodden < footprint->position) return {};
            trodden = std::int8_t(footprint->position);
        }
        extend(path, cell, step, std::exchange(lastStep, step));
    }
    if (!path.empty() && path.front().y >= _board.height()) path.clear();
    return path;
}

Direction BoardMerger::wayAround(Cell taken) const {
    if (isSpawnLocation(taken) || PortalUtil::isPortalOutlet(taken, _board)) return Direction::NONE;
    for (const Direction side : {Direction::W, Direction::E})
        if (isOpenSpot(taken.towards(side), getOpposite(side))) return side;
    return Direction::NONE;
}

// Whether a piece can enter the cell from that side. A vine closes only the way into its cell; a thin wall
// also closes the way out.
bool BoardMerger::letsIn(const AbstractBoard& board, Cell cell, Direction side) {
    if (!board.usesLayer(Layer::WALLS)) return true;
    if (hasWall(board, cell, side)) return false;
    const GameObject* beyond = board.getObject(cell.towards(side), Layer::WALLS);
    return !beyond || !beyond->is(GameObjectType::THIN_WALL) || !beyond->hasWallOn(getOpposite(side));
}

bool BoardMerger::isOpenSpot(Cell cell, Direction side) const {
    if (cell.x < 0 || cell.x >= _board.width() || cell.y < 0) return false;
    return !_board.getObjectByKey(cell.key()) && letsIn(_board, cell, side);
}

bool BoardMerger::isPassable(Cell cell) const {
    const GameObject* piece = _board.getObject(cell);
    return piece && piece->empty() && letsIn(_board, cell, Direction::N);
}

bool BoardMerger::canFallThrough(Cell cell) const {
    if (!_board.usesLayer(Layer::WALLS)) return true;
    return !hasWall(_board, cell, Direction::S) && !hasWall(_board, cell.towards(Direction::S), Direction::N);
}

bool BoardMerger::isSpawnLocation(Cell cell) const {
    if (_board.spawners().empty()) return cell.y >= _board.height() - 1;
    return std::ranges::count(_board.spawners(), cell) > 0;
}

}  // namespace game
