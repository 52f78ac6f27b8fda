#pragma once
#include "runtime/core/Object.h"

#include <vector>

namespace game {

struct EventDef;

// Chooses the next level of an event for players at the end of the map.
class LevelPoolManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LevelPoolManager";
    static constexpr std::string_view RANDOM_LEVEL = "randomLevel", LAST_UNLOCKED_LEVEL = "lastUnlockedLevel";
    static constexpr std::string_view DTE_LEVEL = "dteLevel";
    static LevelPoolManager& instance();

    int generateLevelBasedOfType(const EventDef&, std::string_view type);  // 0 if there is none

private:
    void build() override;
    int drawRandomLevel(const EventDef&);

    std::vector<int> _mapLevels;  // those not yet chosen since the game started
};

}  // namespace game
