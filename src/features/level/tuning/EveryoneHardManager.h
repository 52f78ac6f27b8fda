#pragma once
#include "features/level/config/LevelFlowConfigs.h"

namespace game {

struct LevelDef;

// Gives the player fewer moves in two cases: in the newest level for some time after a new world was
// unlocked, and in a level that an event's map marks as hard.
class EveryoneHardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EveryoneHardManager";

    bool canApply(const LevelDef&) const;
    int getMovesToReduce(const LevelDef* = nullptr) const;
    std::optional<EveryoneHardStageVO> getCurrentStage() const;
};

}  // namespace game
