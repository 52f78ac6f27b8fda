#pragma once
#include "runtime/core/Object.h"

#include <map>
#include <vector>

namespace game {

struct EventDef;

// Chooses an event's next level from "LevelDifficultyConfig". A lost level comes again. Otherwise the level's
// difficulty depends on the player's rank and last wins, and the level just won is never chosen.
class LevelDynamicTuning : public rt::Object {
public:
    static constexpr rt::Name NAME = "LevelDynamicTuning";
    static LevelDynamicTuning& instance();

    int getLevelByDTE(const EventDef&);
    const std::vector<int>& getMapLevels();  // levels that the player had reached when this was first called

    static void onLevelStart(std::string_view eventId, int levelId);
    static void onLevelComplete(std::string_view eventId, int levelId);

private:
    int pickFromPool(const EventDef&, const std::vector<int>& suitable, int justWon);

    std::vector<int> _mapLevels;
    std::map<std::string, std::vector<int>> _pools;  // by event id; levels found unsuitable are removed
};

}  // namespace game
