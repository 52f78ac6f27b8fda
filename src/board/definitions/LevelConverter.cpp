#include "board/definitions/LevelConverter.h"

#include "board/definitions/LevelDef.h"

#include <algorithm>

namespace game::LevelConverter {
namespace {

using rt::Value;
using Translation = std::pair<std::string_view, std::string_view>;

constexpr Translation MODES[] = {{"order_fulfillment", "order_fulfillment"},
                                 {"clear_juice", "clear_tiles"},
                                 {"popsicle", "collect_target"}};

constexpr Translation CUSTOMER_OF_COLOR[] = {{"red", "rasko"},      {"blue", "bibbo"},
                                             {"green", "orlo"},     {"orange", "fennick"},
                                             {"yellow", "nubbley"}, {"purple", "pellum"}};

constexpr std::string_view KEPT_KEYS[] = {
    "height",          "width", "background", "data",        "spawners", "colors",     "boosters",
    "title",           "limit", "notes",      "spawn_table", "scores",   "difficulty", "forced_spawn_queue",
    "pregame_boosters"};

Value translate(std::span<const Translation> table, const Value& foreign) {
    const auto found = std::ranges::find(table, foreign.text(), &Translation::first);
    return found == table.end() ? Value() : found->second;
}

// Gathers a level's distinct objects, and adds up the value of its cracker or popsicle goal.
class Conversion {
public:
    Conversion() {
        _level.object_db = {Value::object({{"color", "any"}, {"id", "empty"}, {"type", "empty"}})};
    }

    Value parseCells(const Value& cells) {
        Value indices = Value::object();
        for (const auto& [cell, object] : cells.members()) indices.set(cell, parseObject(object));
        return indices;
    }

    Value convertGoal(Value goal) const {
        const std::string counted = goal["object_type"].toString();
        if (counted == "match_object" && goal["type"].text() == "customer")
            goal.set("armature", translate(CUSTOMER_OF_COLOR, goal["color"]));
        if (counted == "cracker" || counted == "popsicle") {
            goal.set("armature", counted == "cracker" ? "zelvin_capsule" : "vessa");
            goal.set("type", "customer").set("value", _goalCount);
        }
        return goal;
    }

    Value objects() const { return rt::writeRecord(_level.object_db); }

private:
    int parseObject(const Value& object) {
        const std::string type = object["type"].toString(), color = object["color"].toString();
        const std::string id = color.empty() || color == "white" ? type : type + "_" + color;
        return _level.getObjectIndexInDB(Value::object({{"type", type},
                                                        {"id", id},
                                                        {"color", object["color"]},
                                                        {"data", parseData(type, object["data"])}}));
    }

    Value parseData(std::string_view type, const Value& data) {
        if (type == "popsicle") {
            constexpr std::size_t PREFIX = 4;  // drops "pop_" from "pop_2x1"
            ++_goalCount;
            const std::string_view index = data["index"].text();
            return index.substr(std::min(PREFIX, index.size()));
        }
        if (type != "cracker") return data;
        const int layers = std::max(data.toInt(), 1);
        _goalCount += layers;
        return layers - 1;
    }

    LevelDef _level;
    std::int64_t _goalCount = 0;
};

}  // namespace

std::optional<Value> QZConvert(const Value& level, int id) {
    const Value mode = translate(MODES, level["mode"]);
    if (mode.isAbsent()) return std::nullopt;

    Value record = Value::object({{"numericId", id},
                                  {"mode", mode},
                                  {"breakerToApply", ""},
                                  {"movesToTrigger", 0},
                                  {"numberOfBreakers", 0},
                                  {"vignette", nullptr},
                                  {"layers", Value::object()}});
    for (const std::string_view key : KEPT_KEYS) record.set(key, level[key]);

    Conversion conversion;
    record.set("objects", conversion.parseCells(level["objects"]));
    for (const auto& [layer, cells] : level["layers"].members())
        record.set({"layers", layer}, conversion.parseCells(cells));

    Value goals = Value::array();
    for (const Value& goal : level["goals"].elements()) goals.add(conversion.convertGoal(goal));
    return record.set("goals", goals).set("object_db", conversion.objects());
}

}  // namespace game::LevelConverter
