#include "board/definitions/LevelPlan.h"

#include "board/definitions/GameObjectFlags.h"
#include "board/definitions/LevelDef.h"

#include <map>

namespace game {
namespace {

[[noreturn]] void refuse(const std::string& why) {
    throw rt::LoadError(why);
}

const GameObjectDef& requireDefinition(const BoardConfig& config, const CreateData& piece) {
    const GameObjectDef* ofType = config.anyDefinitionOf(piece.type);
    const bool rolled = piece.color == Color::NONE || piece.color == Color::ANY || isRandom(piece.color);
    if (!ofType || (!rolled && !ofType->inColor[std::size_t(piece.color)]))
        refuse("there is no piece \"" + std::string(piece.type) + "\" in the colour \"" +
               std::string(nameOf(piece.color)) + '"');
    return *ofType;
}

// Only pieces may be spawned: a tile lies on another layer, and would not fill the gap among the pieces.
void checkSpawnRules(const BoardConfig& config, const SpawnRules& rules) {
    const auto check = [&config](const CreateData& piece) {
        if (requireDefinition(config, piece).boardLayer != Layer::PIECES)
            refuse('"' + std::string(piece.type) + "\" cannot be spawned: it does not lie among the pieces");
    };
    for (const SpawnRules::Entry& entry : rules.spawn_table) check(entry.piece);
    for (const CreateData& piece : rules.forced_spawn_queue) check(piece);
}

void placeLayer(LevelPlan& plan, PieceData cells) {
    const std::span<const PieceData> objects = plan.record["object_db"].items();
    const std::size_t first = plan.placed.size();
    for (const PieceData& entry : cells.items()) {
        const std::optional<Cell> cell = Cell::parse(entry.key());
        if (!cell || cell->x < 0 || cell->y < 0 || cell->x >= plan.width || cell->y >= plan.height) continue;
        if (std::size_t(entry.asInt()) >= objects.size())
            refuse("cell " + cell->position() + " names no object");
        CreateData piece = CreateData::read(objects[entry.asInt()]);
        piece.cell = *cell;
        if (requireDefinition(*plan.config, piece).boardLayer == Layer::PIECES)
            plan.freeColor[cell->key()] = piece.color == Color::ANY || piece.color == Color::NONE;
        plan.placed.push_back(piece);
    }
    std::ranges::sort(plan.placed.begin() + long(first), plan.placed.end(), {},
                      [](const CreateData& piece) { return std::pair(piece.cell.x, piece.cell.y); });
}

void readSpawners(LevelPlan& plan) {
    plan.spawning = SpawnRules::read(plan.record);
    checkSpawnRules(*plan.config, plan.spawning);
    for (const CreateData& piece : plan.placed) {
        const rt::Name name = piece.data["name"].asName();
        if (piece.type != GameObjectType::SPAWNER || name.empty() || name == GameObjectType::EMPTY) continue;
        const bool hasOwnRules = piece.data.items().size() > 1;
        SpawnRules rules = SpawnRules::read(hasOwnRules ? piece.data : plan.record["spawners"][name]);
        checkSpawnRules(*plan.config, rules);
        plan.namedSpawners.push_back({piece.cell, std::move(rules)});
    }
}

void readRandomColors(LevelPlan& plan) {
    plan.randomColors = plan.spawning.colors;
    for (const PieceData& entry : plan.data.items()) {
        const rt::Name type = entry["type"].asName();
        if (type == rt::Name("random_chain")) plan.randomChain = entry["data"];
        if (type != rt::Name("random_colors")) continue;
        plan.randomColors = ColorConfig::removeEmptyColorsFromMap(ColorMap::read(entry));
        return;
    }
}

std::vector<LevelRequirementDef> readRequirements(PieceData records, const BoardConfig& config) {
    std::vector<LevelRequirementDef> requirements;
    for (const PieceData& record : records.items())
        requirements.emplace_back().fromJSONObject(record, config);
    return requirements;
}

// Refuses portals that make a fall endless. Only bricks stop a fall here: all other pieces may disappear.
void checkPortals(const LevelPlan& plan) {
    std::map<int, Cell> outlets;
    std::map<int, int> portalAtKey;
    std::bitset<KEY_COUNT> bricks;
    for (const CreateData& piece : plan.placed) {
        if (piece.type == GameObjectType::PORTAL_OUTLET) outlets[piece.data.asInt()] = piece.cell;
        if (piece.type == GameObjectType::PORTAL_INLET) portalAtKey[piece.cell.key()] = piece.data.asInt();
        if (piece.type == GameObjectType::INVISIBLE_BRICK) bricks[piece.cell.key()] = true;
    }
    for (const auto& [id, outlet] : outlets) {
        Cell cell = outlet;
        for (int steps = 0; cell.y >= 0 && !bricks[cell.key()]; ++steps) {
            if (steps > MAX_CELLS)
                refuse("pieces that leave portal " + std::to_string(id) + " would fall for ever");
            const auto inlet = portalAtKey.find(cell.key());
            const bool jumps = inlet != portalAtKey.end() && outlets.contains(inlet->second);
            cell = jumps ? outlets.at(inlet->second) : cell.towards(Direction::S);
        }
    }
}

// The bonus after a win takes time for every move that is left, so there must not be too many.
constexpr int HIGHEST_LIMIT = 9999;

void read(LevelPlan& plan) {
    plan.width = plan.record["width"].asInt();
    plan.height = plan.record["height"].asInt();
    if (plan.width < 1 || plan.width > MAX_COLUMNS || plan.height < 1 || plan.height > MAX_ROWS)
        refuse("no board is " + std::to_string(plan.width) + " by " + std::to_string(plan.height) + " cells");
    plan.mode = plan.record["mode"].asName();
    plan.data = plan.record["data"];
    plan.goals = readRequirements(plan.record["goals"], *plan.config);
    plan.limit = readRequirements(plan.record["limit"], *plan.config);
    for (const LevelRequirementDef& limit : plan.limit)
        if (limit.value > HIGHEST_LIMIT) refuse("no level has a limit of " + std::to_string(limit.value));
    for (const PieceData& score : plan.record["scores"].items()) plan.scores.push_back(score.asInt());

    placeLayer(plan, plan.record["objects"]);
    for (const PieceData& layer : plan.record["layers"].items())
        if (std::string_view(layer.key()) != std::to_string(Layer::PIECES)) placeLayer(plan, layer);
    readSpawners(plan);
    readRandomColors(plan);
    checkPortals(plan);
}

CreateData readSpawnEntry(PieceData entry) {
    CreateData piece = CreateData::read(entry);
    if (piece.type.empty()) piece.type = GameObjectType::MATCH_OBJECT;
    if (!piece.data.isNumber() && !piece.data.truthy()) piece.data = {};
    return piece;
}

}  // namespace

SpawnRules SpawnRules::read(PieceData record) {
    SpawnRules rules{.colors = ColorMap::read(record["colors"])};
    for (const PieceData& entry : record["spawn_table"].items())
        rules.spawn_table.push_back({readSpawnEntry(entry), std::max(entry["percent"].asNumber(), 0.0)});
    for (const PieceData& entry : record["forced_spawn_queue"].items())
        rules.forced_spawn_queue.push_back(readSpawnEntry(entry));
    return rules;
}

std::shared_ptr<const LevelPlan> LevelPlan::of(const LevelDef& level,
                                               std::shared_ptr<const BoardConfig> config) {
    auto plan = std::make_shared<LevelPlan>();
    plan->config = std::move(config);
    plan->numericId = level.numericId;
    plan->record = plan->store.keep(level.toJSONObject());
    try {
        read(*plan);
    } catch (const rt::LoadError& error) {
        throw rt::LoadError("level " + level.name() + ": " + error.what());
    }
    return plan;
}

std::shared_ptr<const LevelPlan> LevelPlan::of(const rt::Value& record,
                                               std::shared_ptr<const BoardConfig> config) {
    return of(readLevel(record), std::move(config));
}

PieceData LevelPlan::extraData(rt::Name type, int id, rt::Name key) const {
    const auto holdsSomething = [](PieceData member) {
        return member.isList() ? !member.items().empty() : member.given();
    };
    PieceData found;
    for (const PieceData& entry : data.items()) {
        if (entry["type"].asName() != type || !entry["id"].given() || entry["id"].asInt() != id) continue;
        if (key.empty() || holdsSomething(entry[key])) found = entry;
    }
    return found;
}

}  // namespace game
