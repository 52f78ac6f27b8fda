#pragma once
#include "features/level/tuning/PIDManager.h"

namespace game {

class Board;
struct LevelDef;
struct LevelRequirementDef;
struct SpawnRules;

// Adjusts how often colours and pieces spawn in one round. A subclass for a game mode registers the keys (the
// colours and pieces to adjust), and measures how far the player has come. The base class adjusts nothing.
class PIDAbstractModeModule {
public:
    PIDAbstractModeModule(const LevelDef& level, Board& board, Config<PIDConfigVO> config)
        : _level(level), _board(board), _config(std::move(config)) {}
    virtual ~PIDAbstractModeModule() = default;

    const PIDLevelDef& pidLevelDef() const { return _pidLevelDef; }
    void setPidLevelDef(PIDLevelDef);  // resets every key

    void calculate();
    void reset();
    const rt::Value& getValues() const { return _changes; }  // key -> {original, change (the new weight)}

protected:
    virtual void registerKeys() {}
    virtual double calculateOutput(const LevelRequirementDef* levelReq, const std::string& key);

    void registerKey(const std::string& key, double originalWeight);  // ignored if the key has no settings
    double step(const std::string& key, double completion);
    std::vector<std::string> spawnableTypes() const;

    const LevelDef& _level;  // never changed: the new weights are written to the board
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

// Adjusts the pieces that the customers have ordered.
class PIDOrderFulfillmentModule : public PIDAbstractModeModule {
public:
    using PIDAbstractModeModule::PIDAbstractModeModule;

protected:
    void registerKeys() override;
};

// Adjusts everything in the spawn tables, and the half of the level's colours that spawn most often.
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
