#pragma once
#include "features/events/contests/GSUserInfo.h"
#include "features/events/modules/EventModule.h"

namespace game {

// Goals whose rewards are what the player could be given now. A goal keeps its address when they change.
class ValidatedGoals {
public:
    void set(std::vector<EventGoalDef> written);
    const std::vector<EventGoalDef>& get() const;

private:
    std::vector<EventGoalDef> _written;
    mutable std::vector<EventGoalDef> _validated;
    mutable std::optional<std::string> _mask;
};

// What the modules of all contests have: who stands where, and what a score and a rank pay.
struct Standings : EventModule {
    std::optional<GSUserInfo> user;       // none until the server has placed the player
    GSUsers users;                        // the best first
    std::vector<int> rankPlacement;       // the last rank of each tier
    std::vector<float> positions;         // of the two ends of the bar after a win
    std::optional<Rewards> finalRewards;  // none until they are known

    const std::vector<EventGoalDef>& milestoneRewards() const { return _milestones.get(); }
    virtual Rewards getRewardsForRank(int rank) const;
    std::vector<int> tierBounds() const;  // `rankPlacement`, the winner's first
    std::optional<std::size_t> tierOf(int rank) const;

    static const rt::FieldList& fields();

protected:
    // From the server's tables: [{<scoreKey>, rewards}], and [{from, to, rewards}] with `to` left out.
    void readMilestones(const rt::Value& table, std::string_view scoreKey, std::string_view idPrefix);
    ValidatedGoals _milestones;
    rt::Value _rankTable;
};

Rewards validatedRewards(const rt::Value& asTheServerWritesThem);

}  // namespace game
