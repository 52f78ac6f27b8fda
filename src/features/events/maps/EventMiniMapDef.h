#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// An event that is played on a map of its own: a path of nodes, each a goal with a level and a prize.
struct EventMiniMapDef : EventModule {
    // ---- the path ----
    mutable std::vector<EventGoalDef> goals;  // parsedGoals keeps their rewards valid
    std::string dispLayout;
    std::string currency = "life";  // or "key"
    rt::Value keysStoreObject;
    bool saveProgress = true;  // else a loss leads back to the first node
    int rerunLevel = 0;        // the nodes of the first pass, if there is a second
    std::string mapAssetRerun;
    std::string replayableNodes;  // if not empty, the last node does not complete the event
    std::string hardLevels;       // the hard node's marker; without one there is no such node
    int hardLevelsLevel = -1;     // the hard node appears once so many goals are completed
    std::string linkedMapLayout;
    std::vector<std::string> mapLinks;
    std::vector<int> mapLinkAmounts;  // for each link, one past its last goal
    std::vector<std::string> majorCollections;
    std::optional<double> baseTime;
    std::vector<int> goalsAmount;  // blocks of goals, which take turns from one event to the next

    // ---- its pictures ----
    std::string nodeCovering, nodeCleanItem;
    std::string nodeKeyImage, unlockAnimation, unlockHoleImage;
    std::string grassCovering01, grassCovering02, grassCovering03;

    // ---- where levels are drawn, and where a rival contests the nodes ----
    std::vector<int> levelBank;
    double maxTerritoryPercentage = 0.8;
    std::string territoryHardLevel;
    std::vector<double> territoryTimes;  // milliseconds between two captures, and of a stun
    std::vector<std::string> territoryImages, territoryPlayerImages, territoryTexts;  // by status
    std::vector<double> difficultyPercentages;
    rt::Value animations;

    void setGoals(const EventDef&);  // once, when the event's times are known
    const std::vector<EventGoalDef>& parsedGoals() const;
    int rerunOffset(const Progress&) const;  // the goal for which the first node stands
    bool isTerritory() const { return !territoryTimes.empty(); }
    // All its nodes are behind the player, whatever a loss on the way has taken off the completed ones.
    bool isWalked(const Progress& progress) const { return progress.currentProgress >= double(goals.size()); }

    bool shouldDisplayBadge(const EventDef&, const Progress&) const override { return true; }
    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onWinGrown(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();

private:
    double getScoreFromMiniMap(int levelId) const;
    bool earnsKeys() const;

    mutable std::string _cacheMask;
};

// Replaces what the player cannot be given, unless nothing has changed since `mask` was noted.
void validateGoalRewards(std::vector<EventGoalDef>&, std::string& mask);

}  // namespace game
