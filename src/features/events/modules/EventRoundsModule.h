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
    double buffer = 0;  // time for forming the teams, at the start of the round
    std::vector<RewardRow> roundRewards;
    std::string levelsFiles;
    RoundDisqualifyDef disqualifyDef, disqualifyLessDef;  // `disqualifyLessDef` is for the smallest groups

    Rewards getRoundRewards(int rank = 0, Outcome = Outcome::Lost) const;
    static const rt::FieldList& fields();
};

// Splits an event's time into rounds. When a round ends, `currentRound` changes to the next one. In a team
// event, `previousRound` only follows when the player has a team for the new round; until then, the event
// ignores levels. In other events, both change together.
struct EventRoundsModule : EventModule {
    static constexpr const char* ROUNDS = "rounds";

    std::vector<RoundDef> rounds;

    void belongTo(const EventDef&);

    int currentRound() const { return Progress::of(_eventId).currentRoundIndex; }
    int previousRound() const { return Progress::of(_eventId).previousRoundIndex; }
    void updateRound(double time) const;
    void updatePreviousRound() const;
    bool isTimeUp() const;  // in the round for which the player's levels count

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
