#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// A pot. Each win pays into it; the player then banks it, or bets it on the next level, whose loss empties
// it.
struct EventPointCollectorDef : EventModule {
    static constexpr std::string_view ADD_ASSIGNMENT = "add", EQUAL_ASSIGNMENT = "equal";

    double pointsMultiplier = 0;
    int streakCap = 0;     // how many bets the pot allows
    int pointsMinCap = 0;  // what a win pays without a bet
    std::string pointAssignmentMethod;

    // The pot of this run, which changes while the event's settings do not. A restart finds what it needs of
    // it in the player's record.
    mutable int totalPoints = 0;
    mutable int temporaryPoints = 0;    // what the next win pays
    mutable int pointsAccumulated = 0;  // what the last one paid
    mutable int tierId = 1;             // one more than the bets so far

    int pointsMaxCap() const;  // a pot of this size or more can only be banked
    int nextWinPays() const;   // if the present pot is bet
    void applyMultiplier() const;
    void applyPoints(const PlayedLevel&) const;
    void resetPointsAmount() const;
    void takePotOf(const EventPointCollectorDef&) const;
    void restorePot(const EventDef&, Progress&) const;  // after a restart
    bool bankPot(Progress&) const;                      // at the event's end; false if there is none

    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value&) { resetPointsAmount(); }
};

}  // namespace game
