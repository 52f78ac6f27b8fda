// What was hit where and when, read from the happenings of a test board.
#pragma once
#include "support/TestBoard.h"

namespace test {

using TimedHit = std::pair<double, game::happened::Hit>;

// Returns the hits on pieces of this layer, from the first pass that has any.
inline std::vector<TimedHit> firstWave(TestBoard& board, int layer = game::Layer::PIECES) {
    std::vector<TimedHit> hits;
    for (const auto& pass : board.stage().passes) {
        for (const game::Happening& happening : pass) {
            const auto* hit = std::get_if<game::happened::Hit>(&happening.what);
            if (hit && hit->piece.definition->boardLayer == layer) hits.emplace_back(happening.time, *hit);
        }
        if (!hits.empty()) break;
    }
    return hits;
}

// Top row first: 'x' where the first wave hit a piece, '.' elsewhere.
inline std::string pictureOfFirstWave(TestBoard& board) {
    std::string picture = board.picture();
    std::ranges::replace_if(
        picture, [](char letter) { return letter != '/'; }, '.');
    for (const auto& [time, hit] : firstWave(board))
        picture[(board->height() - 1 - hit.piece.cell.y) * (board->width() + 1) + hit.piece.cell.x] = 'x';
    return picture;
}

// -1 for a cell that the first wave did not hit.
inline double timeOfHit(TestBoard& board, game::Cell cell) {
    for (const auto& [time, hit] : firstWave(board))
        if (hit.piece.cell == cell) return time;
    return -1;
}

inline int hitsOnType(TestBoard& board, rt::Name type) {
    return int(std::ranges::count(board.stage().all<game::happened::Hit>(), type,
                                  [](const TimedHit& hit) { return hit.second.piece.type(); }));
}

// A board of pieces that break but never match, with `middle` in its middle row, from the middle column on.
inline std::string field(std::string_view middle, int side = 7) {
    std::string picture;
    for (int row = 0; row < side; ++row) picture += std::string(side, '~') + '/';
    picture.pop_back();
    return picture.replace(side / 2 * (side + 1) + side / 2, middle.size(), middle);
}

// `match` matches three red fruit in the top row, above the piece 'P'. It can be called again and again, as
// long as that piece does not move.
class BesideAMatch : public TestBoard {
public:
    explicit BesideAMatch(std::string_view picture = "rrgr/_P__") : TestBoard(picture) {}

    BesideAMatch& match() {
        using namespace game;
        start();
        for (int x = 0; x < 4; ++x)
            (*this)->addObject((*this)->factory().createModel(
                {GameObjectType::MATCH_OBJECT, x == 2 ? Color::GREEN : Color::RED, {x, 1}}));
        swap(3, 1, Left);
        return *this;
    }
    int matchesUntilGone(int patience = 6) {
        const game::ObjectId piece = at(1, 0).id();
        for (int matches = 1; matches <= patience; ++matches) {
            match();
            if (!(*this)->find(piece)) return matches;
        }
        return NEVER;
    }
    static constexpr int NEVER = -1;
};

}  // namespace test
