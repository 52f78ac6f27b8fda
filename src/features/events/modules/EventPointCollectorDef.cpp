#include "features/events/modules/EventPointCollectorDef.h"

#include "features/events/EventDef.h"
#include "features/events/EventKind.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {
namespace {

int wholePoints(double points) {
    return points > 0 ? int(std::min<double>(points, std::numeric_limits<int>::max())) : 0;
}

int multiplierOfAttempt(int attempt) {
    return Singleton::firstTryWinManager().getRewardMultiplierByStars(
        FirstTryWinManager::getStarsByWinAttempt(attempt));
}

}  // namespace

int EventPointCollectorDef::pointsMaxCap() const {
    const int baseCap = wholePoints(std::pow(pointsMultiplier, streakCap));
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    if (!firstTry.enabled()) return baseCap;

    const int level = Singleton::user().unlockedLevelId();
    int pot =
        totalPoints != 0 ? totalPoints : multiplierOfAttempt(firstTry.getLevelAttemptFinalValue(level, 1));
    if (wholePoints(pot * pointsMultiplier) <= pot) return baseCap;  // no bet could increase the pot
    while (pot * pointsMultiplier <= baseCap) pot = wholePoints(pot * pointsMultiplier);
    return pot;
}

int EventPointCollectorDef::nextWinPays() const {
    return totalPoints < pointsMinCap ? pointsMinCap : wholePoints(totalPoints * pointsMultiplier);
}

void EventPointCollectorDef::applyMultiplier() const {
    temporaryPoints = wholePoints(totalPoints * pointsMultiplier);
    ++tierId;
}

// The number of tries only matters on the main map, not for an event's own levels.
void EventPointCollectorDef::applyPoints(const PlayedLevel& level) const {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    if (firstTry.enabled() && totalPoints == 0 && level.flow.empty())
        temporaryPoints *= multiplierOfAttempt(firstTry.getLevelAttempt(level.id));
    pointsAccumulated = std::exchange(temporaryPoints, pointsMinCap);
    if (pointAssignmentMethod == ADD_ASSIGNMENT) totalPoints += pointsAccumulated;
    if (pointAssignmentMethod == EQUAL_ASSIGNMENT) totalPoints = pointsAccumulated;
}

void EventPointCollectorDef::resetPointsAmount() const {
    pointsAccumulated = totalPoints = 0;
    temporaryPoints = pointsMinCap;
    tierId = 1;
}

void EventPointCollectorDef::takePotOf(const EventPointCollectorDef& other) const {
    totalPoints = other.totalPoints;
    temporaryPoints = other.temporaryPoints;
    pointsAccumulated = other.pointsAccumulated;
    tierId = other.tierId;
}

// After a restart, a pot from the main map is kept if it is below the maximum, so that the player can bet it.
// A pot from an event's own levels is banked, because the restart has ended the run. There is one exception:
// OwedWin (features/level/round) may still have to add a win to that pot. It sets `minimapCurrentFlow` while
// it does so, and the pot is banked afterwards.
void EventPointCollectorDef::restorePot(const EventDef& event, Progress& progress) const {
    if (progress.count == progress.pointsCollected || !progress.lastLevelWon) return;
    const int pot = progress.collectorTotalPoints;
    const bool isStaked = event.kind().stake == EventKind::Pot
                              ? pointsMaxCap() > pot
                              : Singleton::sessionFlags().minimapCurrentFlow == event.id;
    totalPoints = pot;
    temporaryPoints = wholePoints(pot * pointsMultiplier);
    if (!isStaked) bankPot(progress);
}

// The pot is banked even if the event ends during the level on which it was bet. But if the game is closed
// during that level, the pot is lost: after the restart `totalPoints` is 0, and the saved pot only counts if
// the last level was won.
bool EventPointCollectorDef::bankPot(Progress& progress) const {
    if (progress.count == progress.pointsCollected) return false;
    const int won = progress.lastLevelWon ? progress.collectorTotalPoints : 0;
    progress.count += totalPoints > 0 ? totalPoints : won;
    progress.pointsCollected = wholePoints(progress.count);
    resetPointsAmount();
    return true;
}

bool EventPointCollectorDef::onLevelWin(const EventDef&, Progress& progress, const PlayedLevel& level) const {
    applyPoints(level);
    progress.pointsCollected = wholePoints(progress.count + pointsAccumulated);
    progress.collectorTotalPoints = totalPoints;
    progress.lastLevelWon = true;
    return true;
}

bool EventPointCollectorDef::onLevelFail(const EventDef&, Progress& progress, const PlayedLevel&) const {
    resetPointsAmount();
    progress.pointsCollected = wholePoints(progress.count);
    return true;
}

const rt::FieldList& EventPointCollectorDef::fields() {
    using R = EventPointCollectorDef;
    static const rt::FieldList list{{"pointsMultiplier", &R::pointsMultiplier},
                                    {"streakCap", &R::streakCap},
                                    {"pointsMinCap", &R::pointsMinCap},
                                    {"pointAssignmentMethod", &R::pointAssignmentMethod}};
    return list;
}

}  // namespace game
