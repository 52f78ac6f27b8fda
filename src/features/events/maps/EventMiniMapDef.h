#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// An event that is played on a map of its own: a path of nodes, each a goal with a level and a prize.
struct EventMiniMapDef : EventModule {
    // ---- the path ----
    mutable std::vector<EventGoalDef> goals;  // parsedGoals() replaces rewards that the player cannot receive
    std::string dispLayout;
    std::string currency = "life";  // or "key"
    rt::Value keysStoreObject;
    bool saveProgress = true;  // if false, a loss leads back to the first node
    int rerunLevel = 0;        // if not 0, the map has this many nodes; a rerun uses the later goals
    std::string mapAssetRerun;
    std::string replayableNodes;  // if not empty, the last node does not complete the event
    std::string hardLevels;       // the hard node's marker; if empty, there is no hard node
    int hardLevelsLevel = -1;     // the hard node appears after this many completed goals
    std::string linkedMapLayout;
    std::vector<std::string> mapLinks;
    std::vector<int> mapLinkAmounts;  // for each part of a linked map, the number of goals up to its end
    std::vector<std::string> majorCollections;
    std::optional<double> baseTime;
    std::vector<int> goalsAmount;  // sizes of the blocks of `goals`; each run uses the next block

    // ---- its pictures ----
    std::string nodeCovering, nodeCleanItem;
    std::string nodeKeyImage, unlockAnimation, unlockHoleImage;
    std::string grassCovering01, grassCovering02, grassCovering03;

    // ---- the levels of its nodes, and the rival who takes nodes ----
    std::vector<int> levelBank;
    double maxTerritoryPercentage = 0.8;
    std::string territoryHardLevel;
    // Milliseconds: first the time between two captures, then the time for which the rival is stunned.
    std::vector<double> territoryTimes;
    std::vector<std::string> territoryImages, territoryPlayerImages, territoryTexts;  // by status
    std::vector<double> difficultyPercentages;
    rt::Value animations;

    void setGoals(const EventDef&);  // call it once, when the event's times are known
    const std::vector<EventGoalDef>& parsedGoals() const;
    int rerunOffset(const Progress&) const;  // index of the first node's goal: 0, or `rerunLevel` in a rerun
    bool isTerritory() const { return !territoryTimes.empty(); }
    // True if the player has passed all nodes, even if a later loss has made some incomplete again.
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

// Replaces rewards that the player cannot receive. Does nothing if `mask` shows that this is already done.
void validateGoalRewards(std::vector<EventGoalDef>&, std::string& mask);

}  // namespace game
