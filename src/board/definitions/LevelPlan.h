#pragma once
#include "board/definitions/BoardConfig.h"
#include "board/definitions/CreateData.h"
#include "board/definitions/LevelRequirementDef.h"

#include <bitset>
#include <memory>
#include <vector>

namespace game {

struct LevelDef;

// What a spawn point releases.
struct SpawnRules {
    struct Entry {
        CreateData piece;
        double percent;  // a fraction of 1; if the entries add up to less, the rest is plain fruit
    };

    static SpawnRules read(PieceData);

    std::vector<Entry> spawn_table;
    ColorMap colors;
    std::vector<CreateData> forced_spawn_queue;  // the last entry spawns first
};

// A level, checked and made ready for play. Constant, so that boards on many threads can play it at once.
struct LevelPlan {
    struct NamedSpawner {
        Cell cell;
        SpawnRules rules;
    };

    // Both throw a LoadError that tells what is wrong with the level.
    static std::shared_ptr<const LevelPlan> of(const LevelDef&, std::shared_ptr<const BoardConfig>);
    static std::shared_ptr<const LevelPlan> of(const rt::Value& record, std::shared_ptr<const BoardConfig>);

    // The last entry of `data` with that type and id, and with a member `key` if a key is given.
    PieceData extraData(rt::Name type, int id, rt::Name key = {}) const;

    std::shared_ptr<const BoardConfig> config;
    int numericId = 0;
    int width = 0;
    int height = 0;
    rt::Name mode;
    std::vector<CreateData> placed;    // the pieces first, then the other layers
    std::bitset<KEY_COUNT> freeColor;  // cells whose piece may have any colour
    std::vector<LevelRequirementDef> goals;
    std::vector<LevelRequirementDef> limit;
    std::vector<int> scores;
    SpawnRules spawning;
    std::vector<NamedSpawner> namedSpawners;
    ColorMap randomColors;
    PieceData randomChain;
    PieceData data;
    PieceData record;  // the whole level, as LevelDef::toJSONObject gives it
    PieceDataStore store;
};

}  // namespace game
