#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// A calendar. Each goal is a day, and its prize can be claimed on that day. The event ignores levels.
struct EventLogInDef : EventModule {
    std::vector<EventGoalDef> goals;
    std::vector<std::string> specialPrizes;  // reward types; a missed day with one of them can be bought
    rt::Value missedDayStoreObject;

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override;
    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override { return false; }

    static const rt::FieldList& fields();
};

// The server's clock decides which day is today. Until its time is known, `getCurrentGoalDef` returns null.
class LoginEventManager {
public:
    const EventGoalDef* getCurrentGoalDef(const EventDef&) const;
    bool isRewardSpecial(const EventDef&, const EventGoalDef& day) const;
    bool anyUnclaimedSpecialRewards(const EventDef&) const;  // for today or an earlier day
};

}  // namespace game
