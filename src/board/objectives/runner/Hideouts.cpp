#include "board/objectives/runner/Hideouts.h"

#include "board/gravity/BoardMerger.h"
#include "board/model/GameObjectUtil.h"
#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/session/Board.h"
#include "data/Value.h"

namespace game {
namespace {

using namespace GameObjectType;

struct HeadPosition {
    Cell size, offset;
};
constexpr HeadPosition HEAD_POS_LOOKUP[]{
    {{2, 3}, {0, 0}}, {{3, 1}, {2, 0}}, {{3, 2}, {2, 0}}, {{2, 2}, {1, 0}}};

constexpr std::array<rt::Name, 6> NEVER_OVER_A_RUNNER{DONUT,         BROWNIE_PLATE,  "color_pie",
                                                      "color_pie_5", DOUBLE_RAINBOW, RAINBOW};

// Stores the data of runners: a text such as "3x2" for each size. A piece does not own its data, but points
// to it.
class SizeKeys {
public:
    SizeKeys() {
        for (int columns = 0; columns <= MAX_COLUMNS; ++columns)
            for (int rows = 0; rows <= MAX_COLUMNS; ++rows)
                _keys[columns][rows] = _store.keep(std::to_string(columns) + "x" + std::to_string(rows));
    }
    PieceData of(Cell size) const { return _keys[size.x][size.y]; }

private:
    PieceDataStore _store;
    PieceData _keys[MAX_COLUMNS + 1][MAX_COLUMNS + 1];
};
const SizeKeys SIZE_KEYS;  // built when the program starts, so that no move allocates memory

// A runner could not be caught under a piece that hits never remove, such as a fountain.
bool mayHideUnder(const Board& board, Cell cell) {
    const GameObject* piece = board.getObject(cell);
    if (!piece || piece->isHole() || std::ranges::count(NEVER_OVER_A_RUNNER, piece->type())) return false;
    if (piece->settings().layered.repeatable) return false;
    if (!(piece->definition().flags & GameObjectFlags::BREAKABLE)) return false;
    return !board.getObject(cell, getLayerIdFromType(CONVEYOR_BELT)) &&
           !board.getObject(cell, getLayerIdFromType(BUSH_BLOCKER));
}

// No piece falls through the runner's head. If his body lies in the cell below the head, new pieces must be
// able to slide into that cell from the side.
bool canRefillUnderHead(const Board& board, const Hideout& hideout) {
    const Cell head = hideout.headCell(), below = head.towards(Direction::S);
    if (!std::ranges::count(hideout.cells(), below)) return true;
    return std::ranges::any_of(std::array{Direction::W, Direction::E}, [&](Direction side) {
        const GameObject* pile = board.getObject(head.towards(side));
        return pile && !pile->isHole() && BoardMerger::letsIn(board, below, side);
    });
}

// The head takes the place of a piece, which must not be a special piece that the player has earned.
bool isPossible(const Board& board, const Hideout& hideout) {
    const GameObject& corner = *board.getObject(hideout.origin);
    if (!corner.is(MATCH_OBJECT) || corner.hasModifier(ModifierType::CRYO_CHAMBER)) return false;
    return std::ranges::all_of(hideout.cells(), [&](Cell cell) { return mayHideUnder(board, cell); }) &&
           canRefillUnderHead(board, hideout) &&
           !GameObjectUtil::isPowerup(*board.getObject(hideout.headCell()));
}

int weightObstructions(const Board& board, const Hideout& hideout) {
    int hits = 0;
    for (const Cell cell : hideout.cells()) {
        const GameObject* cover = board.getObject(cell, Layer::OBSTRUCTIONS);
        if (cell != hideout.headCell() && cover && cover->hasComponentOfType(ComponentType::OBSTRUCTION))
            hits += cover->layerCount() + 1;
    }
    return hits;
}

FixedList<Hideout, MAX_CELLS> getPossibleSpawnLocations(const Board& board, Cell size) {
    FixedList<Hideout, MAX_CELLS> places;
    for (const GameObject* piece : board.objects())
        if (const Hideout hideout{piece->cell(), size}; isPossible(board, hideout)) places.push_back(hideout);
    return places;
}

}  // namespace

Hideout Hideout::of(const GameObject& runner) {
    return {runner.cell(), CollectionTargetComponent::sizeOf(runner)};
}

Cell Hideout::headCell() const {
    const auto found = std::ranges::find(HEAD_POS_LOOKUP, size, &HeadPosition::size);
    return found == std::end(HEAD_POS_LOOKUP) ? origin : origin + found->offset;
}

rt::Name Hideout::headType() const {
    return size == Cell{2, 3} ? SKIDDER_HEAD_SIDEWAYS : SKIDDER_HEAD;
}

PieceData Hideout::sizeKey() const {
    return SIZE_KEYS.of(size);
}

FixedList<Cell, MAX_COLUMNS * MAX_COLUMNS> Hideout::cells() const {
    FixedList<Cell, MAX_COLUMNS * MAX_COLUMNS> footprint;
    for (int column = 0; column < size.x; ++column)
        for (int row = 0; row < size.y; ++row) footprint.push_back(origin + Cell{column, -row});
    return footprint;
}

std::optional<Hideout> findBestHideout(const Board& board, Cell size) {
    const auto places = getPossibleSpawnLocations(board, size);
    if (places.empty()) return std::nullopt;
    return *std::ranges::max_element(places, {},
                                     [&](const Hideout& place) { return weightObstructions(board, place); });
}

bool hasGreaseOverKRZD(const Board& board, const Hideout& hideout) {
    return std::ranges::any_of(hideout.cells(), [&](Cell cell) {
        const GameObject* cover = board.getObject(cell, Layer::OBSTRUCTIONS);
        return cover && cover->is(GREASE);
    });
}

}  // namespace game
