// Finding matches
//
// Matches are found in the board's array of colour bytes, whose empty border makes bounds checks unnecessary.
// One branch-free sweep marks the cells where a line of three or a square begins; nearly always there is
// none, and the search is over. From each mark the connected pieces of that colour are gathered into a group.
// Every piece of the group is then asked which shape it lies in, and the best of these shapes names the whole
// match.
#include "board/match/BoardMatcher.h"

#include "board/model/GameObjectUtil.h"

#include <bitset>

namespace game {
namespace {

using MatchColors = AbstractBoard::MatchColors;
using Keys = FixedList<int, MAX_CELLS>;
using Marks = std::bitset<KEY_COUNT>;

constexpr int EAST = 1;
constexpr int NORTH = KEY_STRIDE;
constexpr int FIRST_KEY = Cell{0, 0}.key();
constexpr int KEY_SPAN = MAX_ROWS * KEY_STRIDE;

// The bitwise operators let the compiler test sixteen cells at a time.
inline bool beginsShape(const std::uint8_t* cell) {
    const std::uint8_t color = *cell;
    const bool east = cell[EAST] == color;
    const bool north = cell[NORTH] == color;
    const bool row = east & (cell[2 * EAST] == color);
    const bool column = north & (cell[2 * NORTH] == color);
    const bool square = east & north & (cell[NORTH + EAST] == color);
    return (color != 0) & (row | column | square);
}

// Whether a cell would lie in a line or a square if it had exchanged colours with the cell at FROM.
template <int FROM> inline bool matchesWithColorFrom(const std::uint8_t* cell) {
    const std::uint8_t color = cell[FROM];
    const auto same = [=](int offset) { return cell[offset == FROM ? 0 : offset] == color; };
    const auto startsWith = [&](int side) {
        return same(side) & (same(2 * side) | same(-side) | (same(NORTH) & same(NORTH + side)) |
                             (same(-NORTH) & same(side - NORTH)));
    };
    const bool inColumn =
        (same(NORTH) & (same(2 * NORTH) | same(-NORTH))) | (same(-NORTH) & same(-2 * NORTH));
    return (color != 0) & (startsWith(EAST) | startsWith(-EAST) | inColumn);
}

template <int STEP> inline bool swapMatches(const std::uint8_t* cell) {
    return matchesWithColorFrom<STEP>(cell) | matchesWithColorFrom<-STEP>(cell + STEP);
}

Keys connectedKeys(const MatchColors& colors, int start, Marks& seen) {
    Keys group{start};
    seen[start] = true;
    for (int i = 0; i < group.size(); ++i) {
        for (const int step : {-EAST, EAST, NORTH, -NORTH}) {
            const int next = group[i] + step;
            if (colors[next] != colors[start] || seen[next]) continue;
            seen[next] = true;
            group.push_back(next);
        }
    }
    return group;
}

// The unbroken line of one colour through a cell, along its row or its column.
struct Run {
    Run(const MatchColors& colors, int key, int step) : first(key), step(step) {
        for (; colors[first - step] == colors[key]; first -= step) ++index;
        while (colors[first + length * step] == colors[key]) ++length;
    }
    bool counts() const { return length >= 2; }
    bool atEnd() const { return index == 0 || index == length - 1; }
    int neighborStep() const { return index == 0 ? step : -step; }

    int first;
    int step;
    int index = 0;  // the position of the cell `key` in the run
    int length = 1;
};

// Builds the match of one group, on the board as it is or as it would be after a swap.
class MatchBuilder {
public:
    MatchBuilder(const AbstractBoard& board, const MatchColors& colors, std::pair<int, int> swapped = {})
        : _board(board), _colors(colors), _swapped(swapped) {}

    bool build(int start, MatchCombo& match) {
        Marks seen;
        for (const int key : connectedKeys(_colors, start, seen))
            if (const std::optional<MatchType> type = takeSingleMatch(key, match))
                match.type = std::min(match.type, *type);
        if (match.matches.empty()) return false;
        match.matchPiece = std::ranges::max(
            match.matches, {}, [](const GameObject* piece) { return piece->location().lastMove; });
        return true;
    }

private:
    std::optional<MatchType> takeSingleMatch(int key, MatchCombo& match) {
        const Run row(_colors, key, EAST);
        const Run column(_colors, key, NORTH);
        const int longest = std::max(row.length, column.length);
        if (longest < 3) return takeSquare(key, row, column, match);

        const bool crossed = row.counts() && column.counts();
        const bool armAtThird =
            crossed && ((row.index == 2 && column.atEnd()) || (column.index == 2 && row.atEnd()));
        if (longest > 5 || (longest == 5 && armAtThird))
            return take({row, column}, MatchType::MATCH_6_7, match);
        if (longest == 5) return take({column.length == 5 ? column : row}, MatchType::MATCH_5, match);
        if (row.length >= 3 && column.length >= 3)
            return take({row, column},
                        row.atEnd() && column.atEnd() ? MatchType::MATCH_L : MatchType::MATCH_T, match);
        if (row.length == 4) return take({row}, MatchType::MATCH_4_ROW, match);
        if (column.length == 4) return take({column}, MatchType::MATCH_4_COLUMN, match);
        return take({row.length == 3 ? row : column}, MatchType::MATCH_3, match);
    }

    std::optional<MatchType> takeSquare(int key, const Run& row, const Run& column, MatchCombo& match) {
        if (!row.counts() || !column.counts()) return std::nullopt;
        const std::array corners{key, key + row.neighborStep(), key + column.neighborStep(),
                                 key + row.neighborStep() + column.neighborStep()};
        for (const int corner : corners)
            if (_colors[corner] != _colors[key] || GameObjectUtil::takesWholeColor(*pieceAt(corner)))
                return std::nullopt;
        for (const int corner : corners) take(corner, match);
        return MatchType::MATCH_4_SQUARE;
    }

    MatchType take(std::initializer_list<Run> runs, MatchType type, MatchCombo& match) {
        for (const Run& run : runs)
            for (int i = 0; i < run.length; ++i) take(run.first + i * run.step, match);
        return type;
    }

    void take(int key, MatchCombo& match) {
        if (_taken[key]) return;
        _taken[key] = true;
        match.matches.push_back(pieceAt(key));
    }

    GameObject* pieceAt(int key) const {
        if (key == _swapped.first) return _board.getObjectByKey(_swapped.second);
        return _board.getObjectByKey(key == _swapped.second ? _swapped.first : key);
    }

    const AbstractBoard& _board;
    const MatchColors& _colors;
    std::pair<int, int> _swapped;
    Marks _taken;
};

enum class Kind : std::uint8_t { Other, Plain, Row, Column, Bomb, X, Rocket, Rainbow, Magnet, DoubleRainbow };

Kind kindOf(const GameObject& piece) {
    using namespace GameObjectType;
    static constexpr std::pair<rt::Name, Kind> KINDS[]{
        {MATCH_OBJECT, Kind::Plain}, {PATH_GEMS, Kind::Plain},
        {ROW_BREAKER, Kind::Row},    {COLUMN_BREAKER, Kind::Column},
        {BOMB_BREAKER, Kind::Bomb},  {X_BREAKER, Kind::X},
        {BUTTERFLY, Kind::Rocket},   {RAINBOW, Kind::Rainbow},
        {MAGNET, Kind::Magnet},      {DOUBLE_RAINBOW, Kind::DoubleRainbow},
    };
    for (const auto& [type, kind] : KINDS)
        if (piece.is(type)) return kind;
    return GameObjectUtil::isColoredFruit(piece) ? Kind::Plain : Kind::Other;
}

// Two pieces in either order. If their kinds differ, `one` is the kind that comes later in the enum.
struct Combination {
    Kind one;
    Kind other;
    MatchType type;
};
constexpr Combination COMBINATIONS[]{
    {Kind::Row, Kind::Row, MatchType::MATCH_LINEBREAKER_LINEBREAKER},
    {Kind::Column, Kind::Row, MatchType::MATCH_LINEBREAKER_LINEBREAKER},
    {Kind::Column, Kind::Column, MatchType::MATCH_LINEBREAKER_LINEBREAKER},
    {Kind::Bomb, Kind::Row, MatchType::MATCH_LINEBREAKER_BOMB},
    {Kind::Bomb, Kind::Column, MatchType::MATCH_LINEBREAKER_BOMB},
    {Kind::Bomb, Kind::Bomb, MatchType::MATCH_BOMB_BOMB},
    {Kind::X, Kind::Row, MatchType::MATCH_LINEBREAKER_X},
    {Kind::X, Kind::Column, MatchType::MATCH_LINEBREAKER_X},
    {Kind::X, Kind::Bomb, MatchType::MATCH_BOMB_X},
    {Kind::X, Kind::X, MatchType::MATCH_X_X},
    {Kind::Rocket, Kind::Row, MatchType::MATCH_ROCKET_ROWBREAKER},
    {Kind::Rocket, Kind::Column, MatchType::MATCH_ROCKET_COLUMNBREAKER},
    {Kind::Rocket, Kind::Bomb, MatchType::MATCH_ROCKET_BOMBBREAKER},
    {Kind::Rocket, Kind::X, MatchType::MATCH_ROCKET_XBREAKER},
    {Kind::Rocket, Kind::Rocket, MatchType::MATCH_ROCKET_ROCKET},
    {Kind::Rainbow, Kind::Plain, MatchType::MATCH_RAINBOW},
    {Kind::Rainbow, Kind::Row, MatchType::MATCH_RAINBOW_LINEBREAKER},
    {Kind::Rainbow, Kind::Column, MatchType::MATCH_RAINBOW_LINEBREAKER},
    {Kind::Rainbow, Kind::Bomb, MatchType::MATCH_RAINBOW_BOMB},
    {Kind::Rainbow, Kind::X, MatchType::MATCH_RAINBOW_X},
    {Kind::Rainbow, Kind::Rocket, MatchType::MATCH_ROCKET_RAINBOW},
    {Kind::Rainbow, Kind::Rainbow, MatchType::MATCH_RAINBOW_RAINBOW},
    {Kind::Magnet, Kind::Plain, MatchType::MATCH_MAGNET},
    {Kind::Magnet, Kind::Row, MatchType::MATCH_MAGNET_LINEBREAKER},
    {Kind::Magnet, Kind::Column, MatchType::MATCH_MAGNET_LINEBREAKER},
    {Kind::Magnet, Kind::Bomb, MatchType::MATCH_MAGNET_BOMB},
    {Kind::Magnet, Kind::X, MatchType::MATCH_MAGNET_X},
    {Kind::Magnet, Kind::Rainbow, MatchType::MATCH_MAGNET_RAINBOW},
    {Kind::Magnet, Kind::Magnet, MatchType::MATCH_MAGNET_MAGNET},
};

}  // namespace

bool BoardMatcher::hasMatches(const MatchColors& colors) {
    std::uint8_t any = 0;
    for (int i = 0; i < KEY_SPAN; ++i) any |= beginsShape(&colors[FIRST_KEY + i]);
    return any;
}

bool BoardMatcher::hasMatchAt(const MatchColors& colors, int key) {
    return matchesWithColorFrom<0>(&colors[key]);
}

BoardMatcher::MatchingSwaps BoardMatcher::findMatchingSwaps(const MatchColors& colors) {
    // A copy, so that the compiler knows that writing the results does not change the colours.
    const MatchColors own = colors;
    MatchingSwaps swaps{};
    for (int key = FIRST_KEY; key < FIRST_KEY + KEY_SPAN; ++key)
        swaps.north[key] = swapMatches<NORTH>(&own[key]);
    for (int key = FIRST_KEY; key < FIRST_KEY + KEY_SPAN; ++key)
        swaps.east[key] = swapMatches<EAST>(&own[key]);
    return swaps;
}

// Matches are reported in the order of their groups' lowest keys.
void BoardMatcher::getAllMatchesOnBoard(std::vector<MatchCombo>& matches) const {
    matches.clear();
    const MatchColors& colors = _board.matchColors();
    if (!hasMatches(colors)) return;

    std::array<bool, KEY_SPAN> begins;
    for (int i = 0; i < KEY_SPAN; ++i) begins[i] = beginsShape(&colors[FIRST_KEY + i]);
    Marks seen;
    Keys starts;
    for (int i = 0; i < KEY_SPAN; ++i)
        if (begins[i] && !seen[FIRST_KEY + i])
            starts.push_back(std::ranges::min(connectedKeys(colors, FIRST_KEY + i, seen)));
    std::ranges::sort(starts);
    for (const int start : starts)
        if (MatchCombo match; MatchBuilder(_board, colors).build(start, match)) matches.push_back(match);
}

std::optional<MatchCombo> BoardMatcher::getMatchOnObject(const GameObject& piece) const {
    MatchCombo match;
    if (!piece.matchable() || _board.getObject(piece.cell()) != &piece) return std::nullopt;
    if (!MatchBuilder(_board, _board.matchColors()).build(piece.key(), match)) return std::nullopt;
    match.matchPieceTarget = piece.cell();
    return match;
}

std::optional<MatchCombo> BoardMatcher::getMatchAfterSwap(GameObject& moved, const GameObject& other) const {
    MatchColors colors = _board.matchColors();
    std::swap(colors[moved.key()], colors[other.key()]);
    MatchCombo match;
    if (!hasMatchAt(colors, other.key())) return std::nullopt;
    if (!MatchBuilder(_board, colors, {moved.key(), other.key()}).build(other.key(), match))
        return std::nullopt;
    match.matchPiece = &moved;
    match.matchPieceTarget = other.cell();
    return match;
}

ObjectList BoardMatcher::getConnectedObjects(const GameObject& piece) const {
    ObjectList group;
    if (!piece.matchable() || _board.getObject(piece.cell()) != &piece) return group;
    Marks seen;
    for (const int key : connectedKeys(_board.matchColors(), piece.key(), seen))
        group.push_back(_board.getObjectByKey(key));
    if (group.size() == 1) group.clear();
    return group;
}

bool BoardMatcher::matchColor(const GameObject* one, const GameObject* other) {
    return one && other && one->matchable() && other->matchable() && one->color() == other->color();
}

std::optional<MatchType> BoardMatcher::combinationOf(const GameObject& first, const GameObject& second) {
    const auto [other, one] = std::minmax({kindOf(first), kindOf(second)});
    if (other == Kind::Other || (other == Kind::Plain && one < Kind::Rainbow)) return std::nullopt;
    if (one == Kind::DoubleRainbow) return MatchType::MATCH_RAINBOW_DOUBLE;
    for (const Combination& combination : COMBINATIONS)
        if (combination.one == one && combination.other == other) return combination.type;
    return std::nullopt;
}

std::optional<MatchCombo> BoardMatcher::getSwappedObjectsMatch(GameObject& moved, GameObject& other) const {
    const std::optional<MatchType> type = combinationOf(moved, other);
    if (!type) return std::nullopt;

    MatchCombo match{.type = *type, .matches = {&moved, &other}};
    if (*type == MatchType::MATCH_RAINBOW_X && other.is(GameObjectType::X_BREAKER))
        std::swap(match.matches[0], match.matches[1]);
    const bool otherCarries = other.is(GameObjectType::MAGNET) || other.is(GameObjectType::ROCKET);
    match.matchPiece = match.matches[otherCarries ? 1 : 0];
    return match;
}

}  // namespace game
