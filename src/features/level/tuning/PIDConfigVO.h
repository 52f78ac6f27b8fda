#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// The settings for one key: a colour, "spawner_" and a colour, or a type from a spawn table.
struct PIDObjectiveDef {
    PIDObjectiveDef() = default;
    PIDObjectiveDef(const rt::Value& data, const rt::Value& baseData);  // `data` overrides `baseData`

    std::string id;
    double dt = 0;
    double max = 0, min = 0;  // limits of the controller's output
    double kp = 0, kd = 0, ki = 0;
    double pidTargetCompletionFraction = 0;

    static const rt::FieldList& fields();
};

// The tuning of a level. Without objectives it changes nothing.
struct PIDLevelDef {
    PIDLevelDef() = default;
    PIDLevelDef(const rt::Value& data, std::string difficulty);

    void fromJSONObject(const rt::Value& data);
    rt::Value toJSONObject() const;  // assumes that all objectives have the same settings
    const PIDObjectiveDef* getObjective(std::string_view objectiveId) const;
    PIDObjectiveDef firstObjective() const { return objectives.empty() ? PIDObjectiveDef() : objectives[0]; }

    int id = 0;  // the level's id, if it has a tuning of its own
    std::string difficulty;
    std::vector<PIDObjectiveDef> objectives;
    double alpha = 0, beta = 0;  // parameters of the progression curve
};

struct PIDConfigVO {
    struct LevelRange {
        int minLevel = 0, maxLevel = 0;
        static const rt::FieldList& fields();
    };

    static Config<PIDConfigVO> get();

    const PIDLevelDef* getLevel(int levelId, bool forceResult = false) const;
    PIDLevelDef* getLevel(int levelId, bool forceResult = false) {
        return const_cast<PIDLevelDef*>(std::as_const(*this).getLevel(levelId, forceResult));
    }
    rt::Value toJSONObject() const;  // as the developers' editor saves it

    bool enabled = false;
    bool helpOnly = false;           // never makes a level harder
    int extraMoves = 5;              // the curve ends this many moves after the level's last move
    double maxWeightPercentage = 1;  // the controller's highest output multiplies a spawn weight by this
    double minWeightPercentage = 0;
    bool turnOffPidKeepPlaying = false;
    std::vector<LevelRange> levelRanges;
    rt::Value objectives = rt::Value::object();    // the objectives that all difficulties share
    rt::Value difficulties = rt::Value::object();  // each with the shared objectives filled in
    PIDLevelDef baseLevel;
    std::vector<PIDLevelDef> levels;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

struct PIDTuningConfigVO {
    static Config<PIDTuningConfigVO> get();

    rt::Value defaultConfigs, PIDTuning;
    std::string configVersion;
    bool gameReporting = false;

    static const rt::FieldList& fields();
};

}  // namespace game
