// One level as the level files describe it. To read one: `readLevel(rt::parseJson(text))`.
//
// The level dictionary holds each loaded level once. A round plays its own copy, so that tuning its colours
// or moves never reaches the next attempt.
#pragma once
#include "data/Record.h"

#include <map>

namespace game {

using ColorWeights = rt::OrderedMap<double>;  // colour name -> weight; 0 keeps a colour from spawning

// An entry of a spawn table or of a forced spawn queue.
struct SpawnDef {
    std::string type;
    std::string color;  // empty when the entry names no colour
    rt::Value data;
    double percent = 0;  // its share of all spawns, as a fraction of 1

    static const rt::FieldList& fields();
    friend rt::Value toValue(const SpawnDef&);
};

// What a named spawner releases. The `data` of a spawner piece has the same form.
struct SpawnerDef {
    std::string name;
    ColorWeights colors;
    std::vector<SpawnDef> spawn_table;
    std::vector<SpawnDef> forced_spawn_queue;

    static const rt::FieldList& fields();
};

// In a file: "<column>_<row>": object.
struct LevelCell {
    int column = 0;
    int row = 0;
    int object = 0;  // an index into object_db

    bool operator==(const LevelCell&) const = default;
};
using LevelLayer = std::vector<LevelCell>;

struct SpawnableObject {
    std::string object_type;
    std::string color;

    bool operator==(const SpawnableObject&) const = default;
};

struct LevelDef {
    static inline std::string runningVersion;  // the game's version, set at startup

    enum { DIFF_EASY, DIFF_MED, DIFF_MED2, DIFF_HARD, DIFF_HARD2, DIFF_SUPERHARD, DIFF_SUPERHARD2 };
    enum { VISMOD_NONE, VISMOD_HARD, VISMOD_SUPERHARD };

    int numericId = 0;
    int width = 0;
    int height = 0;
    int difficulty = DIFF_EASY;
    std::string title;
    std::string notes;
    std::string background;
    std::string mode;
    std::string vignette;  // a story clip for the first time that the level is started

    // The boss's attacks: the moves from one to the next, their size, and their kind, such as "row"
    int movesToTrigger = 3;
    int numberOfBreakers = 1;
    std::string breakerToApply;
    std::string editor_version = runningVersion;  // always the running version, whatever the file has

    std::string source;      // the id of the live event that is playing this level
    std::string sourceType;  // the type of that event
    std::string copiedFrom;  // the level whose content is played in place of this one's

    ColorWeights colors;
    LevelLayer objects;                // layer 14, which holds the pieces
    std::map<int, LevelLayer> layers;  // the other layers, by number
    std::vector<rt::Value> object_db;  // {type, id, color, data, modifierType, modifierData}
    std::vector<SpawnDef> spawn_table;
    std::vector<SpawnDef> forced_spawn_queue;  // the last entry spawns first
    rt::OrderedMap<SpawnerDef> spawners;
    std::vector<rt::Value> goals;  // {type, object_type, color, value, armature, ...}
    std::vector<rt::Value> limit;  // {type, value}
    std::vector<int> scores;       // for one, two and three stars
    std::vector<std::string> boosters;
    std::vector<std::string> pregame_boosters;  // empty: the usual ones
    std::vector<rt::Value> data;                // further records, each with a `type`

    std::string name() const;
    int moves() const { return limit.empty() ? 0 : limit.front()["value"].toInt(); }
    void setMoves(int);
    std::string firstArmature() const { return goals.empty() ? "" : goals.front()["armature"].toString(); }
    int scoreThreshold(int score) const;  // the stars that this score earns
    const rt::Value& objectOf(const LevelCell& cell) const { return object_db[cell.object]; }
    const rt::Value& findData(std::string_view type) const;  // the first record of that type, or absent
    std::vector<SpawnableObject> getSpawnableObjects() const;

    int getObjectIndexInDB(const rt::Value& object);  // appends the object if it is new

    // The top colours are the half with the highest weights, rounded down: two of five.
    void setTopAndBottomColors();
    const ColorWeights& topColors() const { return _topColors; }
    const ColorWeights& bottomColors() const { return _bottomColors; }

    LevelDef clone() const;          // a copy without `source`, `sourceType` and `copiedFrom`
    rt::Value toJSONObject() const;  // its keys in ascending order
    std::string toCSV() const;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& record);
    friend rt::Value toValue(const LevelDef& level) { return level.toJSONObject(); }

private:
    LevelLayer readLayer(const rt::Value& cells, const std::string& layerName);

    ColorWeights _topColors;
    ColorWeights _bottomColors;
};

// A level record, checked and cleaned up for play. Throws a LoadError that names the faulty member.
LevelDef readLevel(const rt::Value& record);

}  // namespace game
