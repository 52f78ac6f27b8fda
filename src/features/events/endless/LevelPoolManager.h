#pragma once
#include "runtime/core/Object.h"

#include <vector>

namespace game {

struct EventDef;

// Picks the level that an event beyond the end of the map offers next.
class LevelPoolManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LevelPoolManager";
    static constexpr std::string_view RANDOM_LEVEL = "randomLevel", LAST_UNLOCKED_LEVEL = "lastUnlockedLevel";
    static constexpr std::string_view DTE_LEVEL = "dteLevel";
    static LevelPoolManager& instance();

    int generateLevelBasedOfType(const EventDef&, std::string_view type);  // 0: there is none

private:
    void build() override;
    int drawRandomLevel(const EventDef&);

    std::vector<int> _mapLevels;  // those that have not been drawn in this run
};

}  // namespace game
