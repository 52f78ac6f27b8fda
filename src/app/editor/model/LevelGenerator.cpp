#include "app/editor/model/LevelGenerator.h"

#include "app/editor/model/EditorText.h"
#include "board/definitions/GameObjectType.h"
#include "data/StringUtil.h"

namespace game {
namespace {

using rt::Value;

constexpr int MOST_ATTEMPTS = 101;
constexpr std::pair<std::string_view, std::string_view> LEVEL_STYLE_STARTING_VALUES[]{
    {"Corner", "0_0,0_7,8_0,8_7"},
    {"Digging", "3_0,5_0,3_4,5_4,3_0,4_0,3_7,4_7"},
    {"Corner_and_Middle", "0_0,0_7,8_0,8_7,2_2,2_5,6_2,6_5"},
};

Value anyFruit() {
    return Value::object({{"type", "match_object"}, {"color", "any"}});
}

Value obstacleOf(rt::Name type, Value color = {}, Value data = {}) {
    Value obstacle = Value::object({{"type", type.text()}});
    obstacle.set("color", std::move(color)).set("data", std::move(data));
    return obstacle.set("grow_min", 0.75)
        .set("grow_max", 0.75)
        .set("new_min", 0.25)
        .set("new_max", 0.25)
        .set("cycles", 5);
}

Cell cellOfKey(std::string_view key) {
    constexpr int FAR = 1000;
    const std::vector<std::string_view> parts = rt::StringUtil::split(key, '_');
    const auto numberAt = [&](std::size_t index) {
        return index < parts.size() ? std::clamp(EditorText::leadingNumber(parts[index]).toInt(), -FAR, FAR)
                                    : 0;
    };
    return {numberAt(0), numberAt(1)};
}

}  // namespace

std::string LevelGeneratorType::getStartingValues(std::string_view style) {
    for (const auto& [name, cells] : LEVEL_STYLE_STARTING_VALUES)
        if (name == style) return std::string(cells);
    return "";
}

Value LevelGeneratorType::OBSTACLE_LIST() {
    using namespace GameObjectType;
    return Value::object({
        {"empty", obstacleOf(EMPTY)},
        {"cow", obstacleOf(COW, {}, 10000)},
        {"sugar", obstacleOf(SUGAR, {}, 1)},
        {"creep", obstacleOf(CREEP)},
        {"muffin", obstacleOf(MUFFIN, {}, 3)},
        {"timelock", obstacleOf(CAGE_MOD)},
        {"color_changer", obstacleOf(COLOR_CHANGER, "any")},
        {"creep_spawner", obstacleOf(CREEP_SPAWNER)},
        {"fountain", obstacleOf(FOUNTAIN, "any", 0)},
        {"color_pie", obstacleOf(COLOR_PIE)},
        {"prize_box", obstacleOf(PRIZE_BOX, {}, "blaster")},
    });
}

const Value& LevelGenerator::createNewLayout(const LevelGeneratorDef* settings) {
    if (settings) _settings = *settings;
    _layout = Value::object();
    for (int x = 0; x < MAX_COLUMNS; ++x)
        for (int y = 0; y < MAX_ROWS; ++y) _layout.set(Cell{x, y}.position(), anyFruit());
    _growList.clear();
    for (const Value& obstacle : _settings.obstacleList.elements()) place(obstacle);
    return _layout;
}

const Value& LevelGenerator::rerollObstacles(const LevelGeneratorDef* settings) {
    if (_layout.isAbsent()) return createNewLayout(settings);
    if (settings) _settings = *settings;
    for (const std::string& key : EditorText::keysOf(_layout))
        if (_layout[key]["type"] != "empty") _layout.set(key, anyFruit());
    for (const Value& obstacle : _settings.obstacleList.elements())
        if (obstacle["type"] != "empty") place(obstacle);
    return _layout;
}

void LevelGenerator::place(const Value& obstacle) {
    Value piece;
    for (const char* key : {"type", "color", "data"}) piece.set(key, obstacle[key]);
    fillOneOf(_settings.startingValuesArray, piece);
    for (int cycle = 1, attempts = 0; cycle < obstacle["cycles"].toInt() && attempts < MOST_ATTEMPTS;
         ++attempts) {
        const double growWeight = drawWeight(obstacle["grow_min"], obstacle["grow_max"]);
        const double newWeight = drawWeight(obstacle["new_min"], obstacle["new_max"]);
        const bool grows = _random.uniform() * (newWeight + growWeight) > newWeight;
        cycle += fillOneOf(grows ? _growList : _settings.startingValuesArray, piece);
    }
}

// Returns NaN if the limits are no numbers, and then nothing ever grows.
double LevelGenerator::drawWeight(const Value& least, const Value& most) {
    return least == most ? least.toDouble(NAN) : _random.between(least.toDouble(NAN), most.toDouble(NAN));
}

bool LevelGenerator::fillOneOf(const std::vector<std::string>& keys, const Value& piece) {
    if (keys.empty()) return false;
    const std::string key = _random.pick(keys);
    if (_layout.has(key) && _layout[key]["type"] != "match_object") return false;
    _layout.set(key, piece);

    const Cell cell = cellOfKey(key), opposite{MAX_COLUMNS - 1 - cell.x, MAX_ROWS - 1 - cell.y};
    growFrom(cell);
    if (_settings.xSymmetry) _layout.set(Cell{cell.x, opposite.y}.position(), piece);
    if (_settings.ySymmetry) _layout.set(Cell{opposite.x, cell.y}.position(), piece);
    if (_settings.zSymmetry) _layout.set(opposite.position(), piece);
    return true;
}

// Growth never moves west into the first column, nor south into the bottom row.
void LevelGenerator::growFrom(Cell cell) {
    if (_settings.resetGrowList) _growList.clear();
    const auto add = [&](bool isInside, Direction direction) {
        if (isInside) _growList.push_back(cell.towards(direction).position());
    };
    add(cell.x + 1 < MAX_COLUMNS, Direction::E);
    add(cell.x - 1 > 0, Direction::W);
    add(cell.y + 1 < MAX_ROWS, Direction::N);
    add(cell.y - 1 > 0, Direction::S);
}

}  // namespace game
