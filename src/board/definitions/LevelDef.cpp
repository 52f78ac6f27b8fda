#include "board/definitions/LevelDef.h"

#include "board/definitions/LevelDataConverter.h"
#include "data/Errors.h"
#include "data/ObjectUtil.h"
#include "data/formats/CSVUtil.h"
#include "data/formats/Json.h"

#include <algorithm>
#include <charconv>

namespace game {

using rt::Value;

namespace {

std::optional<int> wholeNumber(std::string_view digits) {
    int number = 0;
    const char* end = digits.data() + digits.size();
    const auto [stop, error] = std::from_chars(digits.data(), end, number);
    if (error != std::errc() || stop != end || number < 0) return std::nullopt;
    return number;
}

std::optional<LevelCell> cellNamed(std::string_view key) {
    const std::size_t separator = key.find('_');
    if (separator == key.npos) return std::nullopt;
    const auto column = wholeNumber(key.substr(0, separator));
    const auto row = wholeNumber(key.substr(separator + 1));
    if (!column || !row) return std::nullopt;
    return LevelCell{*column, *row};
}

Value writeLayer(const LevelLayer& layer) {
    Value cells = Value::object();
    for (const auto& [column, row, object] : layer)
        cells.set(std::to_string(column) + "_" + std::to_string(row), object);
    return cells;
}

}  // namespace

const rt::FieldList& SpawnDef::fields() {
    static const rt::FieldList list{{"type", &SpawnDef::type},
                                    {"color", &SpawnDef::color},
                                    {"data", &SpawnDef::data},
                                    {"percent", &SpawnDef::percent}};
    return list;
}

Value toValue(const SpawnDef& entry) {
    Value record = SpawnDef::fields().write(&entry);
    if (entry.color.empty()) record.remove("color");
    if (entry.percent == 0) record.remove("percent");
    return record;
}

const rt::FieldList& SpawnerDef::fields() {
    static const rt::FieldList list{{"name", &SpawnerDef::name},
                                    {"colors", &SpawnerDef::colors},
                                    {"spawn_table", &SpawnerDef::spawn_table},
                                    {"forced_spawn_queue", &SpawnerDef::forced_spawn_queue}};
    return list;
}

// `objects` and `layers` are not listed: afterRead reads them, because they refer to object_db.
const rt::FieldList& LevelDef::fields() {
    static const rt::FieldList list{{"numericId", &LevelDef::numericId},
                                    {"width", &LevelDef::width},
                                    {"height", &LevelDef::height},
                                    {"difficulty", &LevelDef::difficulty},
                                    {"title", &LevelDef::title},
                                    {"notes", &LevelDef::notes},
                                    {"background", &LevelDef::background},
                                    {"mode", &LevelDef::mode},
                                    {"vignette", &LevelDef::vignette},
                                    {"movesToTrigger", &LevelDef::movesToTrigger},
                                    {"numberOfBreakers", &LevelDef::numberOfBreakers},
                                    {"breakerToApply", &LevelDef::breakerToApply},
                                    {"editor_version", &LevelDef::editor_version},
                                    {"source", &LevelDef::source},
                                    {"sourceType", &LevelDef::sourceType},
                                    {"copiedFrom", &LevelDef::copiedFrom},
                                    {"colors", &LevelDef::colors},
                                    {"object_db", &LevelDef::object_db},
                                    {"spawn_table", &LevelDef::spawn_table},
                                    {"forced_spawn_queue", &LevelDef::forced_spawn_queue},
                                    {"spawners", &LevelDef::spawners},
                                    {"goals", &LevelDef::goals},
                                    {"limit", &LevelDef::limit},
                                    {"scores", &LevelDef::scores},
                                    {"boosters", &LevelDef::boosters},
                                    {"pregame_boosters", &LevelDef::pregame_boosters},
                                    {"data", &LevelDef::data}};
    return list;
}

void LevelDef::afterRead(const Value& record) {
    editor_version = runningVersion;
    for (const auto& [key, cells] : record["layers"].members()) {
        const auto id = wholeNumber(key);
        if (!id) throw rt::LoadError("layers: \"" + key + "\" is not the number of a layer");
        layers[*id] = readLayer(cells, "layers: " + key);
    }
    objects = readLayer(record["objects"], "objects");
}

// Older files hold the object itself in a cell, in place of its index.
LevelLayer LevelDef::readLayer(const Value& cells, const std::string& layerName) {
    if (!cells.isObject() && !cells.isNothing()) throw rt::LoadError(layerName + ": expected an object");
    LevelLayer layer;
    layer.reserve(cells.size());
    for (const auto& [key, object] : cells.members()) {
        if (object.isNull()) continue;
        auto cell = cellNamed(key);
        if (!cell) throw rt::LoadError(layerName + ": \"" + key + "\" is not <column>_<row>");
        cell->object = object.isObject()   ? getObjectIndexInDB(object)
                       : object.isNumber() ? object.toInt()
                                           : -1;
        if (cell->object < 0 || cell->object >= std::ssize(object_db))
            throw rt::LoadError(layerName + ": " + key + ": object_db has no entry " + rt::toJson(object));
        layer.push_back(*cell);
    }
    return layer;
}

std::string LevelDef::name() const {
    return std::to_string(numericId) + (title.empty() ? "" : "  (" + title + ")");
}

void LevelDef::setMoves(int moves) {
    if (limit.empty()) limit.push_back(Value::object({{"type", "move"}}));
    limit.front().set("value", moves);
}

int LevelDef::scoreThreshold(int score) const {
    constexpr int MOST_STARS = 3;
    int stars = std::min(MOST_STARS, int(scores.size()));
    while (stars > 0 && score < scores[stars - 1]) --stars;
    return stars;
}

const Value& LevelDef::findData(std::string_view type) const {
    static const Value NONE{};
    for (const Value& record : data)
        if (record["type"].text() == type) return record;
    return NONE;
}

std::vector<SpawnableObject> LevelDef::getSpawnableObjects() const {
    std::vector<SpawnableObject> spawnable;
    const auto addColoured = [&](const std::vector<SpawnDef>& table) {
        for (const SpawnDef& entry : table)
            if (!entry.type.empty() && !entry.color.empty()) spawnable.push_back({entry.type, entry.color});
    };
    for (const auto& [color, weight] : colors)
        if (weight > 0) spawnable.push_back({"match_object", color});
    addColoured(spawn_table);
    for (const auto& [spawnerName, spawner] : spawners) addColoured(spawner.spawn_table);
    return spawnable;
}

// Compares the JSON text too: the same keys in another order make another entry.
int LevelDef::getObjectIndexInDB(const Value& object) {
    const auto isSame = [&](const Value& known) {
        return known == object && rt::toJson(known) == rt::toJson(object);
    };
    const auto index = std::ranges::find_if(object_db, isSame) - object_db.begin();
    if (index == std::ssize(object_db)) object_db.push_back(object);
    return int(index);
}

void LevelDef::setTopAndBottomColors() {
    std::vector<ColorWeights::Entry> ranked(colors.begin(), colors.end());
    std::ranges::stable_sort(ranked, std::greater(), &ColorWeights::Entry::second);
    _topColors.clear();
    _bottomColors.clear();
    for (const auto& [color, weight] : ranked)
        (_topColors.size() < ranked.size() / 2 ? _topColors : _bottomColors)[color] = weight;
}

LevelDef LevelDef::clone() const {
    LevelDef copy = *this;
    copy.source = copy.sourceType = copy.copiedFrom = "";
    return copy;
}

Value LevelDef::toJSONObject() const {
    Value record = fields().write(this);
    record.set("objects", writeLayer(objects)).set("layers", Value::object());
    for (const auto& [id, layer] : layers) record.set({"layers", std::to_string(id)}, writeLayer(layer));
    return rt::ObjectUtil::sortedByKey(record);
}

std::string LevelDef::toCSV() const {
    std::string csv = "numericId," + std::to_string(numericId) + "\n";
    csv += "width,height\n" + std::to_string(width) + "," + std::to_string(height) + "\n";
    csv += "mode," + mode + "\n";
    const Value record = toJSONObject();
    for (const std::string key :
         {"colors", "goals", "limit", "scores", "boosters", "objects", "layers", "object_db"}) {
        const Value& part = record[key];
        csv += key + "\n" +
               (part.isArray() ? rt::CSVUtil::convertArray(part) : rt::CSVUtil::convertObject(part));
    }
    return csv;
}

LevelDef readLevel(const Value& record) {
    auto level = rt::readRecord<LevelDef>(record);
    LevelDataConverter::convert(level);
    return level;
}

}  // namespace game
