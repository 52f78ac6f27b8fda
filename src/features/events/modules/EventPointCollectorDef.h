#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

// A pot. Each win adds to it. Then the player either saves ("banks") the pot, or bets it on the next level;
// if they lose that level, the pot is empty.
struct EventPointCollectorDef : EventModule {
    static constexpr std::string_view ADD_ASSIGNMENT = "add", EQUAL_ASSIGNMENT = "equal";

    double pointsMultiplier = 0;
    int streakCap = 0;     // the maximum number of bets
    int pointsMinCap = 0;  // points for a win without a bet
    std::string pointAssignmentMethod;

    // The current pot. It is `mutable`, because events are passed as const. After a restart it is restored
    // from the player's record.
    mutable int totalPoints = 0;
    mutable int temporaryPoints = 0;    // points for the next win
    mutable int pointsAccumulated = 0;  // points from the last win
    mutable int tierId = 1;             // number of bets so far, plus one

    int pointsMaxCap() const;  // a pot of this size or more can only be banked
    int nextWinPays() const;   // if the current pot is bet
    void applyMultiplier() const;
    void applyPoints(const PlayedLevel&) const;
    void resetPointsAmount() const;
    void takePotOf(const EventPointCollectorDef&) const;
    void restorePot(const EventDef&, Progress&) const;  // after a restart
    bool bankPot(Progress&) const;                      // at the event's end; false without a pot

    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value&) { resetPointsAmount(); }
};

}  // namespace game
