#include "features/level/tuning/PIDConfigVO.h"

namespace game {

using rt::Value;

PIDObjectiveDef::PIDObjectiveDef(const Value& data, const Value& baseData) {
    fields().read(baseData, this);
    fields().read(data, this);
}

const rt::FieldList& PIDObjectiveDef::fields() {
    using T = PIDObjectiveDef;
    static const rt::FieldList list{{"dt", &T::dt},
                                    {"max", &T::max},
                                    {"min", &T::min},
                                    {"kp", &T::kp},
                                    {"kd", &T::kd},
                                    {"ki", &T::ki},
                                    {"pidTargetCompletionFraction", &T::pidTargetCompletionFraction}};
    return list;
}

PIDLevelDef::PIDLevelDef(const Value& data, std::string difficulty) : difficulty(std::move(difficulty)) {
    fromJSONObject(data);
}

void PIDLevelDef::fromJSONObject(const Value& data) {
    alpha = data["alpha"].toDouble();
    beta = data["beta"].toDouble();
    objectives.clear();
    for (const auto& [key, overrides] : data["objectives"].members())
        objectives.emplace_back(overrides, data).id = key;
}

Value PIDLevelDef::toJSONObject() const {
    Value data = Value::object({{"alpha", alpha}, {"beta", beta}});
    const Value settings = rt::writeRecord(firstObjective());
    for (const auto& [name, setting] : settings.members()) data.set(name, setting);
    Value keys = Value::object();
    for (const PIDObjectiveDef& objective : objectives) keys.set(objective.id, Value::object());
    return data.set("objectives", keys);
}

const PIDObjectiveDef* PIDLevelDef::getObjective(std::string_view objectiveId) const {
    const auto found = std::ranges::find(objectives, objectiveId, &PIDObjectiveDef::id);
    return found == objectives.end() ? nullptr : &*found;
}

Config<PIDConfigVO> PIDConfigVO::get() {
    return BootstrapConfig::getConfig<PIDConfigVO>(ConfigsNames::PID_CONFIG);
}

const rt::FieldList& PIDConfigVO::LevelRange::fields() {
    static const rt::FieldList list{{"minLevel", &LevelRange::minLevel}, {"maxLevel", &LevelRange::maxLevel}};
    return list;
}

const rt::FieldList& PIDConfigVO::fields() {
    using T = PIDConfigVO;
    static const rt::FieldList list{{"enabled", &T::enabled},
                                    {"extraMoves", &T::extraMoves},
                                    {"minWeightPercentage", &T::minWeightPercentage},
                                    {"maxWeightPercentage", &T::maxWeightPercentage},
                                    {"levelRanges", &T::levelRanges},
                                    {"turnOffPidKeepPlaying", &T::turnOffPidKeepPlaying},
                                    {"helpOnly", &T::helpOnly},
                                    {"objectives", &T::objectives},
                                    {"difficulties", &T::difficulties}};
    return list;
}

void PIDConfigVO::afterRead(const Value& document) {
    for (const auto& [name, difficulty] : document["difficulties"].members())
        for (const auto& [key, shared] : objectives.members())
            if (!difficulty["objectives"].has(key)) difficulties.set({name, "objectives", key}, shared);

    const auto tuningNamed = [this](const std::string& name) {
        return PIDLevelDef(difficulties[name], name);
    };
    baseLevel = tuningNamed(document["baseLevel"].toString());
    levels.clear();
    for (const auto& [level, name] : document["levels"].members())
        levels.emplace_back(tuningNamed(name.toString())).id = Value(level).toInt();
}

const PIDLevelDef* PIDConfigVO::getLevel(int levelId, bool forceResult) const {
    if (const auto own = std::ranges::find(levels, levelId, &PIDLevelDef::id); own != levels.end())
        return &*own;
    const bool inRange = std::ranges::any_of(levelRanges, [levelId](const LevelRange& range) {
        return range.minLevel <= levelId && levelId <= range.maxLevel;
    });
    return inRange || forceResult ? &baseLevel : nullptr;
}

// When the document is read, afterRead() adds the shared objectives to every difficulty. So an objective of
// a difficulty is saved only if it has settings there, or is not shared.
Value PIDConfigVO::toJSONObject() const {
    Value document = fields().write(this);
    for (const auto& [name, difficulty] : difficulties.members()) {
        for (const auto& [key, overrides] : difficulty["objectives"].members())
            if (overrides.size() == std::size_t(overrides.has("id")) && objectives.has(key))
                document.remove({"difficulties", name, "objectives", key});
        if (document["difficulties"][name]["objectives"].empty())
            document.remove({"difficulties", name, "objectives"});
    }
    Value assigned = Value::object();
    for (const PIDLevelDef& level : levels) assigned.set(std::to_string(level.id), level.difficulty);
    return document.set("baseLevel", baseLevel.difficulty).set("levels", assigned);
}

Config<PIDTuningConfigVO> PIDTuningConfigVO::get() {
    return BootstrapConfig::getConfig<PIDTuningConfigVO>(ConfigsNames::PID_TUNING_CONFIG);
}

const rt::FieldList& PIDTuningConfigVO::fields() {
    using T = PIDTuningConfigVO;
    static const rt::FieldList list{{"defaultConfigs", &T::defaultConfigs},
                                    {"configVersion", &T::configVersion},
                                    {"gameReporting", &T::gameReporting},
                                    {"PIDTuning", &T::PIDTuning}};
    return list;
}

}  // namespace game
