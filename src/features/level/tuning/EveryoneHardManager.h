#pragma once
#include "features/level/config/LevelFlowConfigs.h"

namespace game {

struct LevelDef;

// Takes moves away: from the newest level for a while after a new world was entered, and from the level that
// an event's map marks as hard.
class EveryoneHardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EveryoneHardManager";

    bool canApply(const LevelDef&) const;
    int getMovesToReduce(const LevelDef* = nullptr) const;
    std::optional<EveryoneHardStageVO> getCurrentStage() const;
};

}  // namespace game
