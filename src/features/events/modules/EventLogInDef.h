#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// A calendar. Each goal is a day, and its prize can be claimed on that day. No level counts.
struct EventLogInDef : EventModule {
    std::vector<EventGoalDef> goals;
    std::vector<std::string> specialPrizes;  // reward types; a missed day with one of them can be bought
    rt::Value missedDayStoreObject;

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override;
    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override { return false; }

    static const rt::FieldList& fields();
};

// Days follow the server's clock. Until its time is known, no day counts as today.
class LoginEventManager {
public:
    const EventGoalDef* getCurrentGoalDef(const EventDef&) const;
    bool isRewardSpecial(const EventDef&, const EventGoalDef& day) const;
    bool anyUnclaimedSpecialRewards(const EventDef&) const;  // for today or an earlier day
};

}  // namespace game
