// Which season of the heist is on, and what its floors hold.
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/BootstrapConfig.h"

#include <map>

namespace game {

// A row of a pool: what may lie behind a door.
struct HeistPoolEntry {
    std::string rewardId;  // of "RewardsConfig", or "component-rare" for any component of that rarity
    rt::Value quantity;    // 3, or "5-10"
    int weightNormalVault = 0, weightGoldenVault = 0;
    std::string rarity;       // one of HeistRewardRarityTypes
    std::string replacement;  // names a list in "RewardsReplacementConfig"
    static const rt::FieldList& fields();
};
using HeistPool = std::vector<HeistPoolEntry>;

namespace HeistRewardRarityTypes {
constexpr std::string_view COMMON = "common", UNCOMMON = "uncommon", RARE = "rare", SUPER_RARE = "super_rare",
                           UNIQUE = "unique";
}

// The document "HeistEventsConfig".
struct HeistEventsConfigVO {
    struct Season {
        bool enabled = false;
        std::optional<double> startTime, endTime;  // milliseconds since 1970, both inclusive
        std::string tableId;
        std::string seasonId;  // the season's name has the text key "heist_<seasonId>"
        std::vector<std::string> featuredRewards;
        static const rt::FieldList& fields();
    };
    struct Floor {
        std::string rewardId;     // the id of a pool
        std::string floorRarity;  // "gold" and "jackpot" make a golden vault
        static const rt::FieldList& fields();
    };
    // A key lists floors, such as "1-4,6". If two keys contain the same floor, the later entry is used.
    using Table = rt::OrderedMap<Floor>;

    std::vector<Season> events;  // the first is the default, and always on
    rt::OrderedMap<Table> tables;
    rt::OrderedMap<HeistPool> rewardsPools;

    static Config<HeistEventsConfigVO> get();
    static const rt::FieldList& fields();
};

class HeistEvents : public rt::Object {
public:
    using Text = std::string_view;
    static constexpr Text FLOOR_RARITY = "floorRarity", TABLE_ID = "tableId", REWARD_ID = "rewardId",
                          GOLD = "gold", JACKPOT = "jackpot", FEATURED_REWARDS = "featuredRewards",
                          SEASON = "seasonId", DEFAULT_TABLE = "default";
    using Floor = HeistEventsConfigVO::Floor;

    void parseTables();  // call after a change of the document, or its tables stay as they were

    bool isEventValid(int index) const;
    int getCurrentValidEventIndex() const;  // may change in the middle of a run
    std::string getSeasonKey(int index) const;
    std::vector<std::string> getFeaturedRewards(int index) const;

    bool isGoldenVault(int index, int floor) const;
    std::string getFloorRarity(int index, int floor) const;  // empty: there is no such floor
    HeistPool getPoolObject(int index, int floor, Text table = {}) const;

    // `excludeRewards` are rows of the pool that lie behind other doors; the row drawn is added.
    std::optional<HeistRewardDef> getRewardsForEventByFloor(int index, int floor,
                                                            std::vector<int>& excludeRewards,
                                                            bool golden = false, Text table = {}) const;

private:
    void build() override;
    const Floor* findFloor(int index, int floor, Text table = {}) const;

    std::map<std::string, std::map<int, Floor>, std::less<>> _floors;  // by table
};

}  // namespace game
