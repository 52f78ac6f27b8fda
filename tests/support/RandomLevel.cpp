/*
 * Builds a random but repeatable level from a seed. LevelMaker draws every choice from one
 * generator, so adding, removing or moving a draw changes the levels that existing seeds give. It
 * picks a size, colours and some kinds of piece, fills the board with fruit, scatters the kinds
 * over it, and then adds the layout of the mode, spawn rules, goals and settings. Records of
 * pieces collect in one list, and the cells of the level refer to them by index.
 */
#include "support/RandomLevel.h"

#include "data/formats/Json.h"
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;
using rt::Value;

constexpr std::array MODES{"order_fulfillment", "clear_tiles", "collect_target", "dig", "path", "boss_battle",
                           "kitchen_fire",      "krzd"};
constexpr std::array ATTACKS{"column", "row", "2x2", "scatter", ""};
constexpr std::array WAYS{"left", "right", "up", "down"};
constexpr std::array WALL_SIDES{"left", "right", "top", "bottom"};
// Includes extremes: 0x0 covers no cell, and 9x9 is more than a small board can hold.
constexpr std::array SIZES{"1x1", "2x2", "2x3", "3x3", "1x2", "0x0", "9x9"};
constexpr std::array BLASTS{"row", "column", "x"};
constexpr std::array GIFTS{"match_object", "bomb_breaker", "butterfly",  "rainbow",
                           "muffin",       "bee",          "snail_shell"};
constexpr std::array SPECIALS{"row_breaker", "column_breaker", "bomb_breaker", "x_breaker",
                              "butterfly",   "rainbow",        "magnet",       "rainbow_double"};

class LevelMaker {
public:
    explicit LevelMaker(std::uint64_t seed) : _random(seed) {}

    // The order of steps is part of the result. Later pieces replace earlier ones in the same cell
    // and layer, so fruit comes first and the mode's layout after the scattered pieces.
    Value make() {
        // Four levels in five measure at least 6 each way. The rest may be as small as a single
        // cell.
        const bool large = _random.chance(0.8);
        _width = large ? between(6, MAX_COLUMNS) : between(1, MAX_COLUMNS);
        _height = large ? between(6, MAX_ROWS) : between(1, MAX_ROWS);
        _level = Value::object({{"mode", _random.pick(MODES)}, {"width", _width}, {"height", _height}});
        _level.set("scores", Value::array({1000, 5000, 20000}));
        chooseColors();
        chooseKinds();
        fillWithFruit();
        for (const GameObjectDef* kind : _kinds) scatter(*kind);
        if (_random.chance(0.2)) layTrack("conveyor_belt");
        if (_level["mode"].text() == "path") layPath();
        if (_level["mode"].text() == "boss_battle") layRing();
        if (_level["mode"].text() == "kitchen_fire") layFires();
        if (_level["mode"].text() == "krzd") hideRunner();
        if (_random.chance(0.15)) placePortals();
        // Must follow the layouts, because layPath and layFires add kinds that the spawn rules
        // have to include.
        const Value rules = spawnRules();
        for (const auto& [name, list] : rules.members()) _level.set(name, list);
        setGoals();
        // Comes after hideRunner, which may already have put an entry in "data".
        addRecordsOfPieces();
        // The list goes in last, when every piece has been recorded.
        return _level.set("object_db", _objects);
    }

private:
    // Both ends are included: between(4, 6) adds 0, 1 or 2 to 4. It needs high to be no less than
    // low.
    int between(int low, int high) { return low + _random.below(high - low + 1); }
    Cell anyCell() { return {_random.below(_width), _random.below(_height)}; }
    const GameObjectDef& anyKind() { return *_random.pick(_kinds); }

    // Takes the first few match colours, usually 4 to 6 of them. About 3 levels in 100 get 0 to 3
    // colours, and with 0 the level has no "colors" at all.
    void chooseColors() {
        const int count = _random.chance(0.97) ? between(4, 6) : between(0, 3);
        for (int i = 0; i < count; ++i)
            _level.set({"colors", nameOf(ColorConfig::MATCH_COLORS[i])}, between(2, 3));
    }

    // Half the results are "any", a tenth "random2", and the rest one of the first four colours. A
    // level with fewer colours can therefore have pieces in a colour it does not list.
    std::string_view anyColor() {
        if (_random.chance(0.5)) return "any";
        return _random.chance(0.2) ? "random2" : nameOf(ColorConfig::MATCH_COLORS[_random.below(4)]);
    }

    // Each kind is as likely as any other, however many colours it comes in.
    void chooseKinds() {
        std::vector<const GameObjectDef*> all;
        // A coloured kind has a definition for each colour, so only the red one is kept to stand
        // for all of them.
        for (const GameObjectDef& definition : boardConfig()->definitions())
            if (!definition.isColored || definition.color == Color::RED) all.push_back(&definition);
        // Nine levels in ten get 1 to 7 picks and the others 30. The same kind may be picked
        // twice; it is then scattered twice and has two chances in the spawn rules.
        for (int count = _random.chance(0.9) ? between(1, 7) : 30; count > 0; --count)
            _kinds.push_back(_random.pick(all));
    }

    // Returns data of a random shape, whether or not it suits the piece. Cases 0 to 4 come up once
    // in seven each, and a small number twice in seven.
    Value anyData() {
        switch (_random.below(7)) {
        case 0: return _random.pick(WAYS);
        case 1: return _random.pick(SIZES);
        case 2: return Value::array({_random.pick(WALL_SIDES), _random.pick(WALL_SIDES)});
        case 3: return between(-2, 12);
        case 4: return nullptr;
        default: return between(0, 3);
        }
    }

    // The pool may be empty and the counts may be 0, so a machine can have nothing to spawn.
    Value machineSettings() {
        const auto chosen = [](Value item) { return Value::object({{"selectedItem", item}}); };
        Value pool = Value::array();
        for (int count = between(0, 3); count > 0; --count)
            pool.add(Value::object({{"gameObject", chosen(_random.pick(GIFTS))},
                                    {"gameObjectColor", chosen(anyColor())},
                                    {"itemScore", Value::object({{"text", between(0, 3)}})}}));
        return Value::object({{"fireMolecule", between(0, 4)},
                              {"startTransMachineAt", between(0, 3)},
                              {"moleculesToSpawn", between(0, 6)},
                              {"startMoleculeAt", between(0, 4)},
                              {"gameObjectData", pool}});
    }

    // Cannons, bombs and boxes refer to their settings by number. Adds settings 0 and 1 for each type.
    void addRecordsOfPieces() {
        // Starts from the entries already there, because the set at the end replaces the whole
        // list.
        Value records = _level.has("data") ? _level["data"] : Value::array();
        for (const int id : {0, 1}) {
            const auto record = [id](const char* type) {
                return Value::object({{"type", type}, {"id", id}});
            };
            const auto gift = [this] {
                // Half the gifts come from the fixed list and half from the kinds of this level,
                // which may include tiles.
                return _random.chance(0.5) ? _random.pick(GIFTS) : anyKind().type.text();
            };
            records.add(record("spinach_cannon")
                            .set("turns_to_shoot", between(0, 4))
                            .set("splats_per_shot", between(0, 4))
                            .set("spawn_rainbow", _random.chance(0.5))
                            .set("spawn_bomb", _random.chance(0.5)));
            records.add(
                record("cherry_bomb")
                    .set("objects",
                         Value::array({Value::object({{"types", gift()}, {"asset", "M80_icon_powerup"}})})));
            records.add(record("surprise_box")
                            .set("layer", between(-1, 3))
                            .set("objects",
                                 Value::array({Value::object({{"type", gift()}, {"color", anyColor()}})})));
        }
        _level.set("data", records);
    }

    // Gives each type the shape of data it expects, picked by name. Any type without a rule of its
    // own gets a number from 0 to 2, or no data in 3 cases out of 10.
    Value dataFor(const GameObjectDef& kind) {
        const std::string_view type = kind.type;
        // One piece in twenty gets data meant for any type at all, so mismatched data turns up
        // too.
        if (_random.chance(0.05)) return anyData();
        if (type == "conveyor_belt" || type == "path_chase") return _random.pick(WAYS);
        if (type == "thin_wall") return Value::array({_random.pick(WALL_SIDES)});
        // spawnRules calls pieceOf, which comes back here, so rules can be nested. A nested
        // spawner gets rules only half the time, and few kinds are listed at each level, which
        // keeps the nesting short.
        if (type == "spawner") return _random.chance(0.5) ? spawnRules().set("name", "a") : Value();
        if (type == "object_spinner") return Value::object({{"index", _random.pick(SIZES)}});
        if (type.starts_with("vine"))
            return Value::object(
                {{"index", between(0, 5)}, {"direction", Value::array({_random.pick(WALL_SIDES)})}});
        if (type.starts_with("rocket_pop"))
            return Value::object(
                {{"index", _random.pick(SIZES)}, {"direction", Value::array({_random.pick(BLASTS)})}});
        if (type == "snail_shell_spawner")
            return Value::object(
                {{"turnsToSpawn", between(0, 3)}, {"maxSnailAmount", Value::array({between(0, 4)})}});
        if (type == "trans_machine") return machineSettings();
        if (kind.componentMask & bitOf(ComponentType::COLLECTION_TARGET)) return _random.pick(SIZES);
        return _random.chance(0.3) ? Value() : Value(between(0, 2));
    }

    Value pieceOf(const GameObjectDef& kind) {
        Value piece =
            Value::object({{"type", kind.type.text()}, {"color", anyColor()}}).set("data", dataFor(kind));
        if (_random.chance(0.05)) piece.set("modifierType", _random.pick(GameObjectType::MODIFIERS).text());
        // Drawn apart from the modifier, so a piece can have modifier data without a modifier.
        if (_random.chance(0.7))
            piece.set("modifierData", _random.chance(0.3) ? Value("open") : Value(between(1, 4)));
        return piece;
    }

    // Stores the piece and points the cell at it. Pieces go under "objects", and everything else
    // goes under "layers" by layer number. A second piece in the same cell and layer takes over
    // the reference, while the first record stays in the list unused.
    void putRecord(Cell cell, const Value& piece) {
        // The type must be one the board's configuration knows, since the layer is read from its
        // definition.
        const int layer = boardConfig()->anyDefinitionOf(rt::Name::of(piece["type"].text()))->boardLayer;
        if (layer == Layer::PIECES)
            _level.set({"objects", cell.position()}, _objects.size());
        else
            _level.set({"layers", std::to_string(layer), cell.position()}, _objects.size());
        // Has to come after the reference is set: the size before adding is the index of the new
        // record, so the first piece gets 0.
        _objects.add(piece);
    }

    void put(Cell cell, std::string_view type, Value data = {}) {
        putRecord(cell, Value::object({{"type", type}, {"color", "any"}}).set("data", data));
    }

    void fillWithFruit() {
        // Both are settled once for the whole level. One level in ten leaves about 30% of its
        // cells empty, and three in ten turn about 15% of the fruit into special pieces.
        const double gaps = _random.chance(0.1) ? 0.3 : 0;
        const double specials = _random.chance(0.3) ? 0.15 : 0;
        for (int x = 0; x < _width; ++x)
            for (int y = 0; y < _height; ++y)
                if (!_random.chance(gaps))
                    put({x, y}, _random.chance(specials) ? _random.pick(SPECIALS) : "match_object");
    }

    void scatter(const GameObjectDef& kind) {
        const int cells = _width * _height;
        // The upper limit grows with the board: on 36 cells, up to 4 for a piece and 18 for a
        // tile. On 4 cells the division by 8 gives 0, so the limit is raised to 1.
        for (int count = between(1, std::max(1, cells / (kind.boardLayer == Layer::PIECES ? 8 : 2)));
             count > 0; --count) {
            const Cell cell = anyCell();
            putRecord(cell, pieceOf(kind));
            // These two kinds cover two by two cells. The scattered piece is the corner, and the
            // others, with data 0, go to its right, in row y - 1 and diagonally. Without room for
            // all of them, the corner stands alone.
            if (kind.type == GameObjectType::DONUT || kind.type == GameObjectType::BROWNIE_PLATE)
                for (const Cell part : {Cell{1, 0}, Cell{0, -1}, Cell{1, -1}})
                    if (cell.y > 0 && cell.x + 1 < _width) put(cell + part, kind.type, 0);
        }
    }

    // Lays the track along one row. Its last tile may lead back to the first.
    int layTrack(const std::string& type) {
        const int y = _random.below(_height);
        for (int x = 0; x < _width; ++x) put({x, y}, type, "right");
        if (_random.chance(0.6)) {
            // The track runs to the right, so the wrap starts in the last column and ends in the
            // first. Both carry the number 1, which links them.
            put({_width - 1, y}, type + "_wrap_start", 1);
            put({0, y}, type + "_wrap_end", 1);
        }
        return y;
    }

    // Puts the character at the start of the track and the goal at its end. It relies on the row
    // that layTrack returns.
    void layPath() {
        const int y = layTrack("path_chase");
        put({0, y}, "path_character");
        put({_width - 1, y}, "path_end");
        _level.set(
            "goals",
            rt::parseJson(
                R"([{"type": "path", "object_type": "path_end", "value": 1, "path_movement": "path_gems"}])"));
        // Makes gems one of the level's kinds, so that spawnRules lets them fall in. The goal
        // moves the character by these gems.
        _kinds.push_back(boardConfig()->anyDefinitionOf(GameObjectType::PATH_GEMS));
    }

    // Sets one goal, or a few of the same kind. Each has the settings of every mode.
    void setGoalsOfMode(std::string_view objectType, int highestValue) {
        Value goals = Value::array();
        for (int count = between(1, 3); count > 0; --count)
            goals.add(Value::object({{"object_type", objectType},
                                     {"value", between(1, highestValue)},
                                     {"moves_to_award", between(0, 3)},
                                     {"percent_to_flood", between(0, 110)},
                                     {"layer_to_flood", between(0, 2)},
                                     {"moves_till_run", between(0, 5)}}));
        _level.set("goals", goals);
    }

    // Draws as many random cells as the board has. Cells repeat, so some tiles are replaced and
    // other cells usually get none.
    void layRing() {
        for (int count = _width * _height; count > 0; --count)
            put(anyCell(), "controllable_tile", _random.chance(0.8) ? "boss" : "user");
        for (int count = between(0, 4); count > 0; --count) put(anyCell(), "shield");
        _level.set("breakerToApply", _random.pick(ATTACKS));
        _level.set("movesToTrigger", between(0, 3)).set("numberOfBreakers", between(0, 10));
        setGoalsOfMode("controllable_tile", 25);
    }

    void layFires() {
        for (int count = between(0, 8); count > 0; --count) put(anyCell(), "fire");
        // Extinguishers are added even when no fire was placed, so that they can fall in later.
        _kinds.push_back(boardConfig()->anyDefinitionOf(GameObjectType::EXTINGUISHER));
        setGoalsOfMode("fire", 1);
    }

    void hideRunner() {
        for (int count = between(0, _width * _height); count > 0; --count)
            put(anyCell(), "grease", between(0, 1));
        put(anyCell(), "skidder", _random.pick(SIZES));
        if (_random.chance(0.5))
            _level.set(
                "data",
                Value::array({Value::object(
                    {{"type", "skidders"}, {"3x2", true}, {"2x3", true}, {"3x1", _random.chance(0.5)}})}));
        setGoalsOfMode("skidder", 2);
    }

    // Makes one to three pairs, with ids that count down to 0. Inlet and outlet share an id, and
    // their cells are drawn separately.
    void placePortals() {
        for (int id = between(0, 2); id >= 0; --id) {
            put(anyCell(), "portal_inlet", id);
            put(anyCell(), "portal_outlet", id);
        }
    }

    // Lists what may fall in from above, drawing a new piece for each entry. Both lists may end up
    // empty.
    Value spawnRules() {
        Value table = Value::array(), queue = Value::array();
        for (const GameObjectDef* kind : _kinds) {
            // Tiles and other layers do not fall in, so only kinds on the piece layer count.
            if (kind->boardLayer != Layer::PIECES) continue;
            // These two always get an entry with a fixed share of 0.3, since the path and fire
            // modes depend on them. The random entry below may come on top of it.
            if (kind->type == GameObjectType::PATH_GEMS || kind->type == GameObjectType::EXTINGUISHER)
                table.add(pieceOf(*kind).set("percent", 0.3));
            if (_random.chance(0.25)) table.add(pieceOf(*kind).set("percent", _random.between(0, 0.1)));
            if (_random.chance(0.1)) queue.add(pieceOf(*kind));
        }
        return Value::object({{"spawn_table", table}, {"forced_spawn_queue", queue}});
    }

    // Some levels ask for so much that their pieces have time to spread, hatch and get in each other's way.
    void setGoals() {
        const bool lengthy = _random.chance(0.4);
        Value goals = _level.has("goals") ? _level["goals"] : Value::array();
        // Goals set by the mode are kept as they are. Otherwise there are 1 to 5, except for about
        // 2 levels in 100 that have none.
        for (int count = goals.empty() && _random.chance(0.98) ? between(1, 5) : 0; count > 0; --count) {
            const bool fruit = _random.chance(0.6);
            goals.add(Value::object({
                {"type", "customer"},
                {"object_type", fruit ? "match_object" : anyKind().type.text()},
                {"color", fruit ? anyColor() : "any"},
                {"value", between(0, fruit ? 30 : 4) * (lengthy ? 8 : 1)},
            }));
        }
        _level.set("goals", goals);
        // A lengthy level asks for up to 240 fruit or 32 other pieces and gets 20 to 40 moves.
        // Others get 0 to 25 moves, and one level in a hundred has no limit.
        if (_random.chance(0.99))
            _level.set("limit",
                       Value::array({Value::object(
                           {{"type", "move"}, {"value", lengthy ? between(20, 40) : between(0, 25)}})}));
    }

    rt::Random _random;
    int _width = 0;
    int _height = 0;
    // Points at definitions that the board's configuration owns. Repeats are allowed and make a
    // kind more common.
    std::vector<const GameObjectDef*> _kinds;
    Value _level;
    // Only ever grows. Removing or reordering records would break the indexes already stored in
    // the level.
    Value _objects = Value::array();
};

}  // namespace

Value randomLevel(std::uint64_t seed) {
    return LevelMaker(seed).make();
}

}  // namespace test
