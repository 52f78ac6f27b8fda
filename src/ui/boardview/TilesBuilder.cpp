#include "ui/boardview/TilesBuilder.h"

#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/boardview/BoardGeometry.h"

namespace game {
namespace {

constexpr float FRAME = 14;   // width of the frame outside the cells
constexpr float CORNER = 22;  // width and height of a corner's drawing
constexpr float ROUNDING = CORNER - FRAME;
constexpr float SHADOW_REACH = 10, SHADOW_DROP = 10;
constexpr float SHADOW_BLUR = 20.f / 68;  // the drawing's soft margin, as a share of its solid square

constexpr std::array CLOCKWISE{Direction::N, Direction::E, Direction::S, Direction::W};

}  // namespace

struct TilesBuilder::Turned {
    bool playable(int right, int up) const {
        const Cell upward = Cell{}.towards(CLOCKWISE[quarters]);
        const Cell step{up * upward.x + right * upward.y, up * upward.y - right * upward.x};
        return tiles.isPlayable(cell + step);
    }
    rt::Matrix toBoard() const {  // from coordinates relative to the cell's middle
        return rt::Matrix::placing(tiles.areaOf(cell).center(), {}, 1, 1, float(quarters) * rt::PI / 2);
    }

    const TilesBuilder& tiles;
    Cell cell;
    int quarters;
};

TilesBuilder::TilesBuilder(const AbstractBoard& board)
    : _size{board.width(), board.height()}, _board(&board) {}

bool TilesBuilder::isPlayable(Cell cell) const {
    if (_board) return game::isPlayable(cell, *_board);
    return cell.x >= 0 && cell.y >= 0 && cell.x < _size.x && cell.y < _size.y;
}

rt::Rect TilesBuilder::areaOf(Cell cell) const {
    return {float(cell.x) * CELL, float(_size.y - 1 - cell.y) * CELL, CELL, CELL};
}

rt::Ref<rt::QuadBatch> TilesBuilder::buildTiles() {
    _batch = rt::make<rt::QuadBatch>();
    std::vector<Cell> playable;
    std::vector<Turned> sides;
    for (int x = 0; x < _size.x; ++x) {
        for (int y = 0; y < _size.y; ++y) {
            if (isPlayable({x, y})) playable.push_back({x, y});
            for (int quarters = 0; quarters < 4; ++quarters) sides.push_back({*this, {x, y}, quarters});
        }
    }
    for (const Cell cell : playable) addShadow(cell);
    for (const Cell cell : playable) addTile(cell);
    for (const Turned& side : sides) addEdge(side);
    for (const Turned& side : sides) addCorner(side);
    return std::move(_batch);
}

// Soft squares that touch add up to one even shadow. Cells in the middle need none, because tiles would cover
// it.
void TilesBuilder::addShadow(Cell cell) {
    const auto reach = [&](Direction side) { return isPlayable(cell.towards(side)) ? 0 : SHADOW_REACH; };
    const rt::Rect area = areaOf(cell);
    const auto solid =
        rt::Rect::between(area.x - reach(Direction::W), area.y - reach(Direction::N),
                          area.right() + reach(Direction::E), area.bottom() + reach(Direction::S));
    if (solid == area) return;
    const rt::Point blur{solid.width * SHADOW_BLUR, solid.height * SHADOW_BLUR};
    add("board_shadow", {solid.x - blur.x, solid.y - blur.y + SHADOW_DROP, solid.width + 2 * blur.x,
                         solid.height + 2 * blur.y});
}

void TilesBuilder::addTile(Cell cell) {
    add((cell.x + cell.y) % 2 == 0 ? "light_tile" : "dark_tile", areaOf(cell));
}

// Adds the frame along the top of the cell. It ends early where a corner takes over.
void TilesBuilder::addEdge(const Turned& side) {
    if (!side.playable(0, 0) || side.playable(0, 1)) return;
    const auto end = [&](int sense) {
        if (side.playable(sense, 1)) return HALF_CELL - CORNER + 1;
        return side.playable(sense, 0) ? HALF_CELL : HALF_CELL - ROUNDING + 1;
    };
    add("frame_edge", rt::Rect::between(-end(-1), -HALF_CELL - FRAME, end(1), -HALF_CELL), side.toBoard());
}

// Adds the corner at the top left: outside a playable cell that juts out, or inside a hole between two
// playable cells.
void TilesBuilder::addCorner(const Turned& side) {
    const bool left = side.playable(-1, 0), above = side.playable(0, 1);
    if (!side.playable(0, 0)) {
        if (left && above) add("frame_inner", {-HALF_CELL, -HALF_CELL, CORNER, CORNER}, side.toBoard());
    } else if (!left && !above && !side.playable(-1, 1)) {
        add("frame_corner", {-HALF_CELL - FRAME, -HALF_CELL - FRAME, CORNER, CORNER}, side.toBoard());
    }
}

void TilesBuilder::add(std::string_view textureName, const rt::Rect& target, const rt::Matrix& toBoard) {
    const rt::Texture texture = Singleton::assetManager().getTexture(textureName);
    const auto stretched = rt::Matrix::placing(target.origin(), {}, target.width / texture.width(),
                                               target.height / texture.height(), 0);
    _batch->add(texture, toBoard * stretched);
}

}  // namespace game
