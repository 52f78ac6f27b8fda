#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// Each win in a row is a step towards the next goal. After a loss the player starts again.
struct EventWinStreakDef : EventModule {
    static constexpr std::string_view WIN = "win", LOSE = "lose";
    static constexpr std::string_view DEFAULT_ART = "default";

    std::vector<EventGoalDef> goals;
    // Each "pool_item" in the goals' rewards stands for the next entry of this pool. The next streak event
    // continues where this one ends.
    std::string rewardPoolID;
    std::vector<rt::Value> rewardPool, currentRewards;
    bool minimapCounts = true;      // levels of other events count too
    rt::Value inGameRewards;        // {reward: true} for the rewards that are used within a level
    std::vector<double> positions;  // where each goal is on the meter, 0 to 1
    // In each list, the first entry is for a streak that has not reached any goal.
    std::vector<std::string> trucks, vipTrucks, particleTrucks, vipParticleTrucks, mcTrucks, dbTrucks;
    bool map_hideMugshot = false;

    int goalsReachedBy(double wins) const;
    static bool hasNewsOfAGoal(const EventDef&);               // a goal was reached, but not shown
    static std::string_view lastLevelResult(const EventDef&);  // empty after it was shown

    const std::vector<rt::Value>& getCurrentRewards();  // the entries of the pool that are still left
    void validateAndFixRewardPoolProgress() const;
    void updateLootPoolIndex(int completeGoals) const;

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override { return true; }
    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game
