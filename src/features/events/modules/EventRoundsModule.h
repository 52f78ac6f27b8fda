#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// How many players a round eliminates.
struct RoundDisqualifyDef {
    std::string disqualifyType;  // "fixed", "percentage" (a share, 0 to 1) or "leaveAlive"
    double disqualifyAmount = 0;

    int eliminatedAfter(int eliminatedBefore, int groupSize) const;
    static const rt::FieldList& fields();
};

struct RoundDef {
    static constexpr const char *DISQUALIFY_DEF = "disqualifyDef", *DISQUALIFY_LESS_DEF = "disqualifyLessDef";

    struct RewardRow {
        int from = 0, to = 9'999'999;  // ranks count from 0, and `to` is exclusive
        bool win = false;
        rt::Value rewards;
        static const rt::FieldList& fields();
    };
    enum class Outcome { Lost, Won };

    double duration = 0;
    double buffer = 0;  // the time at its start in which the teams gather
    std::vector<RewardRow> roundRewards;
    std::string levelsFiles;
    RoundDisqualifyDef disqualifyDef, disqualifyLessDef;  // the second for a group that is at its minimum

    Rewards getRoundRewards(int rank = 0, Outcome = Outcome::Lost) const;
    static const rt::FieldList& fields();
};

// Splits an event's time into rounds. Which one the player is in stands in the record: `currentRound` is that
// of the clock when it was last looked at, `previousRound` the last whose start has been dealt with. While
// they differ, no level counts.
struct EventRoundsModule : EventModule {
    static constexpr const char* ROUNDS = "rounds";

    std::vector<RoundDef> rounds;

    void belongTo(const EventDef&);

    int currentRound() const { return Progress::of(_eventId).currentRoundIndex; }
    int previousRound() const { return Progress::of(_eventId).previousRoundIndex; }
    void updateRound(double time) const;
    void updatePreviousRound() const;

    int getRoundIndex(double time) const;
    double getRoundEndTime(int round) const;
    double getRoundBufferEndTime(int round) const;
    Rewards getRoundRewards(int round, int rank = 0, RoundDef::Outcome = RoundDef::Outcome::Lost) const;

    bool isLevelValid(const EventDef&, const Progress& progress, const PlayedLevel&) const override {
        return progress.previousRoundIndex == progress.currentRoundIndex;
    }

    static const rt::FieldList& fields();

private:
    bool hasRound(int round) const { return round >= 0 && round < std::ssize(rounds); }

    std::string _eventId;
    double _start = 0, _end = 0;
};

}  // namespace game
