#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// Every level won in a row is a step up a ladder of goals, and a loss leads back to its foot.
struct EventWinStreakDef : EventModule {
    static constexpr std::string_view WIN = "win", LOSE = "lose";
    static constexpr std::string_view DEFAULT_ART = "default";

    std::vector<EventGoalDef> goals;
    std::string rewardPoolID;  // its entries fill the goals' "pool_item"s, each streak going on from the last
    std::vector<rt::Value> rewardPool, currentRewards;
    bool minimapCounts = true;      // levels of other events count too
    rt::Value inGameRewards;        // its keys name the rewards that act within a level
    std::vector<double> positions;  // of each goal on the meter, 0 to 1
    // The first of each is for a streak that has reached no goal.
    std::vector<std::string> trucks, vipTrucks, particleTrucks, vipParticleTrucks, mcTrucks, dbTrucks;
    bool map_hideMugshot = false;

    int goalsReachedBy(double wins) const;
    static bool hasNewsOfAGoal(const EventDef&);  // the player has reached a goal and has not been told
    static std::string_view lastLevelResult(const EventDef&);  // empty once the player has been shown it

    const std::vector<rt::Value>& getCurrentRewards();  // what the pool has not handed out yet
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
