/*
 * Finds the kinds of piece in a level's JSON and makes a copy of the level without one of them.
 * Cells hold indices into object_db, so the code goes from cell to entry to type, and from there
 * to a kind through one table that both the listing and the removal use. Spawn tables and goals
 * name types directly and go through the same table. An empty kind stands for whatever is not a
 * kind, and is dropped when a list is finished.
 */
#include "support/levels/LevelPieces.h"

#include "board/definitions/GameObjectType.h"
#include "board/model/Cell.h"

#include <algorithm>
#include <map>

namespace test {
namespace {

using rt::Value;

// Types that are not a kind of their own, and the kind to which they belong. An empty name means none.
const std::map<std::string_view, std::string_view> KIND_OF_TYPE{
    {"match_object", ""},
    {"empty", ""},
    {"invisible_brick", ""},
    {"target", ""},
    {"dirt", ""},
    {"collectible_dirt", ""},
    {"controllable_tile", ""},
    {"skidder", ""},
    {"grease", ""},
    {"fire", ""},
    {"extinguisher", ""},
    {"path_gems", ""},
    {"path_character", ""},
    {"path_end", ""},
    {"path_chase", ""},
    {"path_chase_wrap_start", ""},
    {"path_chase_wrap_end", ""},
    {"blood_orange_rind", "blood_orange_slice"},
    {"chocolate_modifier", "chocolate_fountain"},
    {"color_pie_5", "color_pie"},
    {"column_breaker", "row_breaker"},
    {"conveyor_belt_wrap_end", "conveyor_belt"},
    {"conveyor_belt_wrap_start", "conveyor_belt"},
    {"fountain_path_gems_target", "fountain_path_gems"},
    {"obstruction", "ice"},
    {"peanut_butter", "peanut"},
    {"popsicle_other", "popsicle"},
    {"portal_inlet", "portal"},
    {"portal_outlet", "portal"},
    {"rocket_pop_other", "rocket_pop"},
    {"seed", "seed_fruit"},
    {"snail_blocker", "snail_head"},
    {"snail_spawn_blocker", "snail_shell_spawner"},
    {"spinach", "spinach_cannon"},
    {"spring_target", "spring"},
    {"trans_machine_molecule", "trans_machine"},
    {"vine", "pumpkin"},
    {"vine_path", "pumpkin"},
    {"yogurt_cup", "yogurt"},
};

constexpr const char* CHUTE = "chute";

// A type that isn't in the table is its own kind. So \"vine\" gives \"pumpkin\", \"dirt\" gives an
// empty name, and \"pumpkin\" stays as it is.
std::string kindOfType(std::string_view type) {
    const auto found = KIND_OF_TYPE.find(type);
    return std::string(found == KIND_OF_TYPE.end() ? type : found->second);
}

// A plain spawn point is part of the outline. One that has its own list of pieces to spawn is a chute.
std::string kindOf(const Value& object) {
    if (object["type"].text() != "spawner") return kindOfType(object["type"].text());
    return object["data"]["name"].text().empty() ? "" : CHUTE;
}

std::string kindOfModifier(const Value& object) {
    return kindOfType(object["modifierType"].text());
}

Value spawnedWithout(const Value& table, const std::string& kind) {
    Value rest = Value::array();
    for (const Value& entry : table.elements())
        if (kindOfType(entry["type"].text()) != kind) rest.add(entry);
    return rest;
}

void stopSpawning(Value& rules, const std::string& kind) {
    // Only tables that exist are rewritten, so the level doesn't gain empty ones.
    for (const char* table : {"spawn_table", "forced_spawn_queue"})
        if (rules.has(table)) rules.set(table, spawnedWithout(rules[table], kind));
}

void addSpawned(const Value& rules, std::set<std::string>& kinds) {
    for (const char* table : {"spawn_table", "forced_spawn_queue"})
        for (const Value& entry : rules[table].elements()) kinds.insert(kindOfType(entry["type"].text()));
}

// Compares the type itself, not its kind, so portal outlets can be found apart from inlets. A cell
// is listed once for each layer in which it has this type.
std::vector<std::string> tilesOf(const Value& level, std::string_view type) {
    std::vector<std::string> found;
    for (const auto& [layer, cells] : level["layers"].members())
        for (const auto& [cell, index] : cells.members())
            if (level["object_db"][index.toInt()]["type"].text() == type) found.push_back(cell);
    return found;
}

// Without portals, fruit drops in where it used to come out of them.
void feedFromAbove(Value& level, const Value& original) {
    // The index that the new entry will get when it is appended below: with 12 entries, 0 to 11,
    // it is 12.
    const int spawner = int(level["object_db"].size());
    // Read from the original, because the level has already lost its portals by now.
    std::vector<std::string> cells = tilesOf(original, "portal_outlet");
    // A level without spawners gets fruit in every column. The spawners that are added here would end that,
    // so each column gets a spawner, too.
    if (tilesOf(original, "spawner").empty())
        for (int x = 0; x < level["width"].toInt(); ++x)
            cells.push_back(game::Cell{x, level["height"].toInt() - 1}.position());
    level.set("object_db", Value(level["object_db"]).add(Value::object({{"type", "spawner"}})));
    // All these cells share the one new entry.
    for (const std::string& cell : cells)
        level.set({"layers", std::to_string(game::Layer::SPAWNERS), cell}, spawner);
}

}  // namespace

std::set<std::string> kindsIn(const Value& level) {
    std::set<std::string> kinds;
    // Each placed piece can count twice: for its own kind and for the modifier on it.
    const auto addCells = [&](const Value& cells) {
        for (const auto& [cell, index] : cells.members()) {
            const Value& object = level["object_db"][index.toInt()];
            kinds.insert(kindOf(object));
            kinds.insert(kindOfModifier(object));
        }
    };
    addCells(level["objects"]);
    for (const auto& [layer, cells] : level["layers"].members()) addCells(cells);
    addSpawned(level, kinds);
    for (const auto& [name, rules] : level["spawners"].members()) addSpawned(rules, kinds);
    for (const Value& goal : level["goals"].elements()) kinds.insert(kindOfType(goal["object_type"].text()));
    // \"powerups\" is what a goal calls special pieces in general, not a kind that could be
    // removed.
    for (const char* noKind : {"", "powerups"}) kinds.erase(noKind);
    return kinds;
}

std::set<std::string> kindsToMiss(const Value& level) {
    std::set<std::string> kinds = kindsIn(level);
    for (const Value& goal : level["goals"].elements()) {
        // A goal protects the whole kind: one that asks for vines keeps the pumpkin off this list.
        kinds.erase(kindOfType(goal["object_type"].text()));
        if (goal["object_type"].text() == "powerups")
            std::erase_if(kinds, [](const std::string& kind) {
                return kind.ends_with("_breaker") || kind.starts_with("rainbow") || kind == "butterfly";
            });
    }
    if (level["mode"].text() == "collect_target") kinds.erase("ice");  // in this mode, ice hides the targets
    return kinds;
}

Value withoutKind(Value level, const std::string& kind) {
    // The loops below walk this copy while the level itself changes. The span of objects points
    // into it as well.
    const Value original = level;
    const std::span<const Value> objects = original["object_db"].elements();
    // Takes the kind out of the layers only. Cells under \"objects\" stay, and their entries turn
    // into fruit below. A chute keeps its cell, since fruit must still come out there.
    for (const auto& [layer, cells] : original["layers"].members())
        for (const auto& [cell, index] : cells.members())
            if (kind != CHUTE && kindOf(objects[std::size_t(index.toInt())]) == kind)
                level.remove({"layers", layer, cell});

    Value changed = Value::array();
    // Entries are changed in place and never dropped, since every cell refers to them by index.
    for (Value object : objects) {
        if (kindOfModifier(object) == kind) {
            object.remove("modifierType");
            object.remove("modifierData");
        }
        if (kindOf(object) == kind) {
            // For a chute this is enough: without the name in its data, it counts as a plain spawn
            // point.
            object.remove("data");
            if (kind != CHUTE) object.set("type", "match_object").set("color", "any");
        }
        changed.add(object);
    }
    level.set("object_db", changed);

    stopSpawning(level, kind);
    // Named spawners have tables of their own, besides those of the level.
    for (const auto& [name, rules] : original["spawners"].members()) {
        Value rest = rules;
        stopSpawning(rest, kind);
        level.set({"spawners", name}, rest);
    }
    // Has to come last: it appends an entry to object_db, which would be lost if the changed list
    // were set afterwards.
    if (kind == "portal") feedFromAbove(level, original);
    return level;
}

}  // namespace test
