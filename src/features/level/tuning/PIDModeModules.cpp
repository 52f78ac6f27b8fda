#include "features/level/tuning/PIDModeModules.h"

#include "board/definitions/LevelDef.h"
#include "board/objectives/boss/BossBattleManager.h"
#include "board/objectives/runner/KRZDManager.h"
#include "board/session/Board.h"
#include "data/StringUtil.h"

namespace game {
namespace {

// What a goal counts, and what has to spawn for it.
constexpr std::pair<std::string_view, std::string_view> OBJECTIVE_TABLE[] = {
    {"seed_fruit", "seed"}, {"muffin", "muffin"}, {"honey", "bee"}, {"path_end", "path_gems"}};

bool servesGoal(std::string_view type, std::string_view goalType) {
    return type == goalType || std::ranges::count(OBJECTIVE_TABLE, std::pair(goalType, type));
}

bool isColorFromSpawner(std::string_view key) {
    return rt::StringUtil::split(key, '_').front() == "spawner";
}

std::string_view getColorWithoutSpawnerIndex(std::string_view key) {
    const auto parts = rt::StringUtil::split(key, '_');
    return parts.size() > 1 ? parts[1] : "";
}

bool lists(const ColorMap& colors, Color color) {
    return std::ranges::count(colors, color, &ColorMap::Entry::color);
}

}  // namespace

void PIDAbstractModeModule::setPidLevelDef(PIDLevelDef tuning) {
    _pidLevelDef = std::move(tuning);
    _totalMoves = _level.moves() + _config->extraMoves;
    for (PIDObjectiveDef& objective : _pidLevelDef.objectives) objective.dt = 1.0 / _totalMoves;
    registerKeys();
}

void PIDAbstractModeModule::registerKey(const std::string& key, double originalWeight) {
    const PIDObjectiveDef* objective = _pidLevelDef.getObjective(key);
    if (!objective) return;
    _manager.registerPIDController(key, _pidLevelDef.alpha, _pidLevelDef.beta, *objective);
    _originalWeights[key] = originalWeight;
}

std::vector<std::string> PIDAbstractModeModule::spawnableTypes() const {
    std::vector<std::string> types;
    for (const SpawnDef& entry : _level.spawn_table) types.push_back(entry.type);
    for (const auto& [name, spawner] : _level.spawners)
        for (const SpawnDef& entry : spawner.spawn_table) types.push_back(entry.type);
    return types;
}

void PIDAbstractModeModule::calculate() {
    for (const auto& [key, original] : _originalWeights) {
        const double output = calculateOutput(goalOf(key), key);
        applyWeightChanges(key, _config->helpOnly ? std::max(output, 0.0) : output);
    }
}

void PIDAbstractModeModule::reset() {
    for (const auto& [key, original] : _originalWeights) applyWeightChanges(key, 0);
}

// The goal whose progress decides the weight of `key`: the goal that asks for it, or else the last goal.
const LevelRequirementDef* PIDAbstractModeModule::goalOf(std::string_view key) const {
    for (const LevelRequirementDef& goal : _board.goals)
        if (nameOf(goal.color) == key || servesGoal(key, goal.object_type.text())) return &goal;
    return _board.goals.empty() ? nullptr : &_board.goals.back();
}

double PIDAbstractModeModule::calculateOutput(const LevelRequirementDef* levelReq, const std::string& key) {
    return levelReq && levelReq->value > 0 ? step(key, double(levelReq->current) / levelReq->value) : 0;
}

double PIDAbstractModeModule::step(const std::string& key, double completion) {
    return _manager.calculate(key, _board.matchManager().move(), _totalMoves, completion);
}

double PIDAbstractModeModule::calculateFinalWeight(double output, double objectiveMaxValue,
                                                   double originalWeight) const {
    const double reach = originalWeight * _config->maxWeightPercentage - originalWeight;
    return std::max(originalWeight + output * reach / (objectiveMaxValue != 0 ? objectiveMaxValue : 1), 0.0);
}

void PIDAbstractModeModule::applyWeightChanges(const std::string& key, double output) {
    const PIDObjectiveDef* objective = _pidLevelDef.getObjective(key);
    if (!objective || !_board.hasLevel()) return;
    const double original = _originalWeights.get(key);
    const double weight = calculateFinalWeight(output, objective->max, original);

    if (_level.colors.contains(key)) {
        _board.spawning.colors.set(colorNamed(key), weight);
        return noteChange(key, original, weight);
    }
    if (isColorFromSpawner(key)) {
        const Color color = colorNamed(getColorWithoutSpawnerIndex(key));
        for (SpawnRules& rules : _board.spawnerRules)
            if (lists(rules.colors, color)) rules.colors.set(color, weight);
        return;
    }
    const auto weighTable = [&](SpawnRules& tuned, const SpawnRules& designed) {
        for (std::size_t i = 0; i < designed.spawn_table.size(); ++i) {
            const auto& [piece, originalValue] = designed.spawn_table[i];
            if (piece.type.text() != key) continue;
            tuned.spawn_table[i].percent = calculateFinalWeight(output, objective->max, originalValue);
            noteChange(key, originalValue, tuned.spawn_table[i].percent);
        }
    };
    weighTable(_board.spawning, _board.level().spawning);
    for (std::size_t i = 0; i < _board.spawnerRules.size(); ++i)
        weighTable(_board.spawnerRules[i], _board.level().namedSpawners[i].rules);
}

void PIDAbstractModeModule::noteChange(const std::string& key, double original, double change) {
    _changes.set(key, rt::Value::object({{"original", original}, {"change", change}}));
}

void PIDOrderFulfillmentModule::registerKeys() {
    const std::vector<std::string> types = spawnableTypes();
    for (const rt::Value& goal : _level.goals) {
        if (const std::string color = goal["color"].toString(); !color.empty()) {
            registerKey(color, _level.colors.get(color));
            continue;
        }
        const std::string wanted = goal["object_type"].toString();
        auto type = std::ranges::find(types, wanted);
        if (type == types.end())
            type = std::ranges::find_if(types,
                                        [&](const std::string& each) { return servesGoal(each, wanted); });
        if (type != types.end()) registerKey(*type, 0);
    }
}

void PIDTopColorsModule::registerKeys() {
    LevelDef level = _level;
    level.setTopAndBottomColors();
    for (const auto& [color, weight] : level.topColors()) {
        registerKey(color, weight);
        for (const auto& [name, spawner] : level.spawners) {
            if (!spawner.colors.contains(color)) continue;
            registerKey("spawner_" + color, spawner.colors.get(color));
            break;
        }
    }
    for (const std::string& type : spawnableTypes()) registerKey(type, 0);
}

void PIDBossModule::registerKeys() {
    PIDTopColorsModule::registerKeys();
    for (const rt::Value& goal : _level.goals)
        _totalMoves += goal["moves_to_award"].toInt(goal["data"]["moves_to_award"].toInt());
}

double PIDBossModule::calculateOutput(const LevelRequirementDef*, const std::string& key) {
    const auto* boss = dynamic_cast<const BossBattleManager*>(&_board.objectiveManager());
    if (!boss || boss->knockouts() >= std::ssize(_level.goals)) return 0;
    const int taken = tilesOfRounds(std::size_t(boss->knockouts())) + boss->userControlledTiles();
    return step(key, double(taken) / std::max(tilesOfRounds(_level.goals.size()), 1));
}

int PIDBossModule::tilesOfRounds(std::size_t rounds) const {
    int tiles = 0;
    for (const rt::Value& goal : std::span(_level.goals).first(rounds)) tiles += goal["value"].toInt();
    return tiles;
}

double PIDKRZDModule::calculateOutput(const LevelRequirementDef*, const std::string& key) {
    auto* runner = dynamic_cast<KRZDManager*>(&_board.objectiveManager());
    return runner ? step(key, runner->calculateGoalsRemainingRatio()) : 0;
}

}  // namespace game
