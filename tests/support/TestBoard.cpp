/*
 * Turns pictures into a level record, plays it through a GameController and draws the board as
 * text again. The setters only collect parts; level() joins them, and load() hands the result to
 * the game once, so later changes to the level have no effect. start() loads and plays the opening
 * cascade, and the moves and pictures call it when needed. One table of letters, with the test's
 * own legend before it, serves both reading and drawing.
 */
#include "support/TestBoard.h"

#include "data/formats/Json.h"

#include <fstream>
#include <sstream>

namespace test {
namespace {

using namespace game;
using rt::Value;

// Serves as both the id of the definition and the type of the piece.
constexpr const char* FILLER = "filler";

struct Letter {
    char letter;
    const char* type;
    const char* color = "any";
};
constexpr Letter LETTERS[]{
    {'r', "match_object", "red"},
    {'g', "match_object", "green"},
    {'b', "match_object", "blue"},
    {'y', "match_object", "yellow"},
    {'p', "match_object", "purple"},
    {'o', "match_object", "orange"},
    {'?', "match_object"},
    {'-', "row_breaker", "red"},
    {'|', "column_breaker", "red"},
    {'@', "bomb_breaker", "red"},
    {'x', "x_breaker", "red"},
    {'^', "butterfly", "red"},
    {'*', "rainbow"},
    {'m', "magnet"},
    {'_', "empty"},
    {'#', "invisible_brick"},
    {'~', FILLER},
};

Value readDocument(const std::string& name) {
    std::ostringstream text;
    text << std::ifstream("content/config/" + name + ".json").rdbuf();
    return rt::parseJson(text.str(), name);
}

std::shared_ptr<const BoardConfig> makeConfig(BoardFeatures features, const Value& moreDefinitions) {
    Value objects = readDocument("GameObjectConfig");
    const unsigned flags = GameObjectFlags::MOVABLE | GameObjectFlags::BREAKABLE;
    // Filler can fall and break, but its colour "any" is not one that matches.
    objects.set({"definitions", FILLER},
                Value::object({{"type", FILLER}, {"color", "any"}, {"flags", flags}}));
    // These come last, so a test can redefine one of the game's pieces by using its id.
    for (const auto& [id, definition] : moreDefinitions.members())
        objects.set({"definitions", id}, definition);
    return std::make_shared<BoardConfig>(objects, readDocument("GameBoardConfig"), features);
}

std::vector<std::string> rowsOf(std::string_view picture) {
    // Starting with one row means that even an empty picture has a rows[0], which the constructor
    // reads.
    std::vector<std::string> rows(1);
    for (const char letter : picture) {
        if (letter == '/')
            rows.emplace_back();
        else
            rows.back() += letter;
    }
    return rows;
}

std::string sideBySide(std::string_view expected, std::string_view actual) {
    const std::vector<std::string> left = rowsOf(expected), right = rowsOf(actual);
    std::string text = "expected, and found:\n";
    // Runs to the longer of the two pictures, so that missing or surplus rows show as well.
    for (std::size_t i = 0; i < std::max(left.size(), right.size()); ++i)
        text +=
            "    " + (i < left.size() ? left[i] : "") + "    " + (i < right.size() ? right[i] : "") + "\n";
    return text;
}

bool describes(const Value& record, const GameObject& piece) {
    const Color color = colorNamed(record["color"].text());
    // The colour counts only if the record names one that can match; a record with "any" describes
    // the piece in whatever colour it has.
    return record["type"].text() == std::string_view(piece.type()) &&
           record["modifierType"].text() == std::string_view(piece.getModifierType()) &&
           (!isMatchColor(color) || color == piece.color());
}

}  // namespace

std::shared_ptr<const BoardConfig> boardConfig(BoardFeatures features, const Value& moreDefinitions) {
    // Built once and shared by the tests that ask for nothing special. Others get a config of
    // their own, for which both documents are read again.
    static const std::shared_ptr<const BoardConfig> usual = makeConfig({}, {});
    return features == BoardFeatures{} && moreDefinitions.empty() ? usual
                                                                  : makeConfig(features, moreDefinitions);
}

void RecordingStage::show(std::span<const Happening> happenings, PassShown shown) {
    // The span is only a view, so the pass is copied before shown() gives control back to the
    // board.
    passes.emplace_back(happenings.begin(), happenings.end());
    shown();
}

TestBoard::TestBoard(std::string_view picture)
    : _picture(picture), _game(std::make_unique<GameController>()) {
    const std::vector<std::string> rows = rowsOf(picture);
    // The first row sets the width: "grb/rgr" is 3 wide and 2 high.
    _level =
        Value::object({{"mode", "order_fulfillment"}, {"width", rows[0].size()}, {"height", rows.size()}});
    set("spawn_table", R"([{"type": "filler", "percent": 1}])").moves(20);
    // The game gets the address of a member. It stays valid because a TestBoard can be neither
    // copied nor moved; board() constructs it in the caller's place.
    _game->setStage(&_stage);
}

TestBoard::~TestBoard() = default;

// ---- the level ----

TestBoard& TestBoard::where(char letter, std::string_view type, std::string_view color, Value data) {
    _legend[letter] =
        Value::object({{"type", type}, {"color", color.empty() ? "any" : color}}).set("data", data);
    return *this;
}

TestBoard& TestBoard::whereRecord(char letter, std::string_view json) {
    _legend[letter] = rt::parseJson(json);
    return *this;
}

TestBoard& TestBoard::tiles(std::string_view picture) {
    _tiles.emplace_back(picture);
    return *this;
}

TestBoard& TestBoard::refill(std::string_view letters) {
    _refill += letters;
    return *this;
}

TestBoard& TestBoard::randomRefill(std::string_view colorLetters) {
    // Each letter gives its colour the same weight, 1. The empty spawn table then removes the
    // filler that the constructor put there.
    for (const char letter : colorLetters) _level.set({"colors", recordOf(letter)["color"].text()}, 1);
    return set("spawn_table", "[]");
}

TestBoard& TestBoard::withoutRefill() {
    _refills = false;
    return *this;
}

TestBoard& TestBoard::goal(std::string_view objectType, int value, std::string_view color) {
    Value goal = Value::object({{"type", "customer"}, {"object_type", objectType}, {"value", value}});
    if (!color.empty()) goal.set("color", color);
    // Adds to the goals so far, so several calls give several goals.
    _level.set("goals", Value(_level["goals"]).add(goal));
    return *this;
}

TestBoard& TestBoard::moves(int count) {
    _level.set("limit", Value::array({Value::object({{"type", "move"}, {"value", count}})}));
    return *this;
}

TestBoard& TestBoard::set(std::string_view levelField, std::string_view json) {
    _level.set(levelField, rt::parseJson(json));
    return *this;
}

TestBoard& TestBoard::define(std::string_view id, std::string_view json) {
    _definitions.set(id, rt::parseJson(json));
    return *this;
}

TestBoard& TestBoard::features(BoardFeatures features) {
    _features = features;
    return *this;
}

TestBoard& TestBoard::options(const RoundOptions& options) {
    _options = options;
    return *this;
}

TestBoard& TestBoard::seed(std::uint64_t seed) {
    _options.seed = seed;
    return *this;
}

Value TestBoard::recordOf(char letter) const {
    // The legend comes first, so `where` can also give a new meaning to a built-in letter.
    if (_legend.contains(letter)) return _legend.at(letter);
    const Letter* known = std::ranges::find(LETTERS, letter, &Letter::letter);
    if (known == std::end(LETTERS))
        throw std::invalid_argument(std::string("nothing explains the letter ") + letter);
    return Value::object({{"type", known->type}, {"color", known->color}});
}

// Maps each drawn cell to the index of its piece in `objects`, which grows across calls so that
// pieces and tiles share one numbering.
Value TestBoard::cellsOf(std::string_view picture, Value& objects) const {
    const std::vector<std::string> rows = rowsOf(picture);
    Value cells = Value::object();
    for (std::size_t row = 0; row < rows.size(); ++row) {
        for (std::size_t x = 0; x < rows[row].size(); ++x) {
            if (rows[row][x] == '.') continue;
            // Rows are drawn from the top, but y counts from the bottom: in a picture of 2 rows,
            // row 0 has y = 2 - 1 - 0 = 1. The size is taken before the piece is added, so it is
            // the index the piece will get.
            cells.set(Cell{int(x), int(rows.size() - 1 - row)}.position(), objects.size());
            objects.add(recordOf(rows[row][x]));
        }
    }
    return cells;
}

Value TestBoard::level() const {
    // Works on a copy, so that calling it twice does not add the refill or the walls twice.
    Value level = _level;
    Value objects = Value::array();
    level.set("objects", cellsOf(_picture, objects));
    for (std::size_t i = 0; i < _tiles.size(); ++i)
        level.set({"layers", std::to_string(i)}, cellsOf(_tiles[i], objects));
    if (!_refills) {  // without any spawner, each column would get fruit; so there is one, behind a wall
        const std::string corner = Cell{0, level["height"].toInt() - 1}.position();
        // The indices must match the order of the two adds below: after 6 objects, the wall is 6
        // and the spawner 7.
        level.set({"layers", "17", corner}, objects.size()).set({"layers", "18", corner}, objects.size() + 1);
        objects.add(rt::parseJson(R"({"type": "thin_wall", "data": ["top"]})"))
            .add(Value::object({{"type", "spawner"}}));
    }
    // The queue is filled from the last letter to the first, so what arrives first stands at its
    // end: "yob" is queued as b, o, y.
    for (auto letter = _refill.rbegin(); letter != _refill.rend(); ++letter)
        level.set("forced_spawn_queue", Value(level["forced_spawn_queue"]).add(recordOf(*letter)));
    if (!level.has("goals"))
        level.set("goals", rt::parseJson(R"([{"type": "customer", "object_type": "cow", "value": 9999}])"));
    return level.set("object_db", objects);
}

// ---- playing ----

TestBoard& TestBoard::load() {
    if (!_game->board().hasLevel())
        _game->loadLevel(LevelPlan::of(level(), boardConfig(_features, _definitions)), _options);
    return *this;
}

TestBoard& TestBoard::start() {
    // Loads even if the board turns out to have started, which costs nothing, since load() acts
    // only on a board without a level.
    if (load()._game->board().started()) return *this;
    _game->board().start();
    _game->advanceTime();
    return *this;
}

TestBoard& TestBoard::swap(int x, int y, Direction direction) {
    start()._game->swipe({x, y}, direction);
    _game->advanceTime();
    return *this;
}

TestBoard& TestBoard::hit(int x, int y, rt::Name source) {
    at(x, y).explode(0, nullptr, source);
    // explode() acts on one piece; the board must then be told to settle before time runs on.
    _game->board().resettle();
    _game->advanceTime();
    return *this;
}

// ---- looking ----

GameObject& TestBoard::at(int x, int y, int layer) {
    // After load() alone there is a level already, so this shows the pieces as laid out, before
    // the opening cascade.
    if (!_game->board().hasLevel()) start();
    GameObject* object = _game->board().getObject({x, y}, layer);
    if (!object)
        throw std::out_of_range("nothing lies at " + Cell{x, y}.position() + " in " + picture(layer));
    return *object;
}

char TestBoard::letterOf(const GameObject& piece) const {
    // The test's own letters win over the built-in ones, and the first that fits in order of
    // character is taken.
    for (const auto& [letter, record] : _legend)
        if (describes(record, piece)) return letter;
    for (const Letter& known : LETTERS) {
        // Only fruit is told apart by colour, so a blue bomb is drawn as '@' too.
        const bool isFruit = piece.is(GameObjectType::MATCH_OBJECT);
        if (std::string_view(piece.type()) == known.type &&
            (!isFruit || nameOf(piece.color()) == known.color))
            return known.letter;
    }
    // Marks a piece that no letter explains, so that a picture can still be drawn.
    return '!';
}

std::string TestBoard::picture(int layer) {
    if (!_game->board().hasLevel()) start();
    const Board& board = _game->board();
    std::string picture;
    for (int y = board.height() - 1; y >= 0; --y) {
        for (int x = 0; x < board.width(); ++x) {
            const GameObject* object = board.getObject({x, y}, layer);
            picture += object ? letterOf(*object) : '.';
        }
        if (y > 0) picture += '/';
    }
    return picture;
}

TestBoard& TestBoard::becomes(std::string_view expected, int layer, std::source_location place) {
    const std::string actual = picture(layer);
    // Pictures of different length are unequal, even where '?' is used. The failure is reported at
    // the caller's line and does not end the test.
    if (!std::ranges::equal(expected, actual,
                            [](char wanted, char found) { return wanted == '?' || wanted == found; }))
        ADD_FAILURE_AT(place.file_name(), int(place.line())) << sideBySide(expected, actual);
    return *this;
}

}  // namespace test
