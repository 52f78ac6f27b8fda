#pragma once
#include "features/level/tuning/PIDManager.h"

namespace game {

class Board;
struct LevelDef;
struct LevelRequirementDef;
struct SpawnRules;

// Steers the weights of one round. A subclass says which keys its mode has, and how far the player has come;
// this one by itself has no key.
class PIDAbstractModeModule {
public:
    PIDAbstractModeModule(const LevelDef& level, Board& board, Config<PIDConfigVO> config)
        : _level(level), _board(board), _config(std::move(config)) {}
    virtual ~PIDAbstractModeModule() = default;

    const PIDLevelDef& pidLevelDef() const { return _pidLevelDef; }
    void setPidLevelDef(PIDLevelDef);  // every key starts afresh

    void calculate();
    void reset();
    const rt::Value& getValues() const { return _changes; }  // key -> {original, change}

protected:
    virtual void registerKeys() {}
    virtual double calculateOutput(const LevelRequirementDef* levelReq, const std::string& key);

    void registerKey(const std::string& key, double originalWeight);  // if the tuning has it
    double step(const std::string& key, double completion);
    std::vector<std::string> spawnableTypes() const;

    const LevelDef& _level;  // as designed: only the board's weights are written
    Board& _board;
    int _totalMoves = 0;

private:
    const LevelRequirementDef* goalOf(std::string_view key) const;
    double calculateFinalWeight(double output, double objectiveMaxValue, double originalWeight) const;
    void applyWeightChanges(const std::string& key, double output);
    void noteChange(const std::string& key, double original, double change);

    const Config<PIDConfigVO> _config;
    PIDLevelDef _pidLevelDef;
    PIDManager _manager;
    rt::OrderedMap<double> _originalWeights;
    rt::Value _changes = rt::Value::object();
};

// Steers what the customers have ordered.
class PIDOrderFulfillmentModule : public PIDAbstractModeModule {
public:
    using PIDAbstractModeModule::PIDAbstractModeModule;

protected:
    void registerKeys() override;
};

// Steers the heavier colours, which make matches more likely, and whatever the spawn tables hold.
class PIDTopColorsModule : public PIDAbstractModeModule {
public:
    using PIDAbstractModeModule::PIDAbstractModeModule;

protected:
    void registerKeys() override;
};

class PIDBossModule : public PIDTopColorsModule {
public:
    using PIDTopColorsModule::PIDTopColorsModule;

protected:
    void registerKeys() override;
    double calculateOutput(const LevelRequirementDef*, const std::string& key) override;

private:
    int tilesOfRounds(std::size_t rounds) const;
};

class PIDKRZDModule : public PIDTopColorsModule {
public:
    using PIDTopColorsModule::PIDTopColorsModule;

protected:
    double calculateOutput(const LevelRequirementDef*, const std::string& key) override;
};

}  // namespace game
