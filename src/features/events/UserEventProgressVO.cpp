#include "features/events/UserEventProgressVO.h"

#include "features/events/EventKind.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {

namespace {

using Progress = UserEventProgressVO;

// If a list was saved as something else, drops only the list, not the whole record.
rt::Value withoutMisshapenLists(rt::Value stored) {
    static const rt::Value SHAPE = rt::writeRecord(Progress{});
    for (const auto& [name, shape] : SHAPE.members())
        if ((shape.isArray() || shape.isObject()) && stored[name].kind() != shape.kind()) stored.remove(name);
    if (!stored["pvpUpdatedFakeUsers"].isNumber()) stored.remove("pvpUpdatedFakeUsers");
    return stored;
}

}  // namespace

Progress Progress::from(const rt::Value& saved) {
    return saved.isObject() ? rt::readRecord<Progress>(withoutMisshapenLists(saved)) : Progress{};
}

Progress Progress::of(std::string_view eventId) {
    Progress progress = from(Singleton::user().getEventProgress(eventId));
    progress.id = eventId;
    return progress;
}

void Progress::edit(std::string_view eventId, const std::function<void(Progress&)>& change) {
    Progress progress = of(eventId);
    change(progress);
    progress.save();
}

bool Progress::markAsShown(std::string_view eventId, const std::string& popupMark) {
    if (of(eventId).hasShown(popupMark)) return false;
    edit(eventId, [&popupMark](Progress& progress) { progress.shownPopups.push_back(popupMark); });
    return true;
}

void Progress::save() const {
    Singleton::user().setEventProgress(toJSONObject());
}

double Progress::getScoreForEvent(std::string_view type) const {
    const auto score = EventKind::of(type).score;
    return score ? this->*score : 0;
}

void Progress::setScoreForEvent(std::string_view type, double score) {
    if (const auto field = EventKind::of(type).score) this->*field = score;
}

bool Progress::hasCompleted(std::string_view goalId) const {
    return std::ranges::count(completedGoals, goalId, &rt::Value::text) > 0;
}

bool Progress::hasClaimed(std::string_view goalId) const {
    return std::ranges::count(claimedGoals, goalId) > 0;
}

void Progress::complete(std::string_view goalId) {
    if (!hasCompleted(goalId)) completedGoals.emplace_back(goalId);
}

bool Progress::hasShown(std::string_view popupMark) const {
    return std::ranges::count(shownPopups, popupMark) > 0;
}

void Progress::checkForCorruptData() {
    if (std::isnan(pvpScore)) pvpScore = 1;
    if (std::isnan(pvpUpdatedFakeUsers)) pvpUpdatedFakeUsers = -1;
    for (double* number :
         {&currentProgress, &previousProgress, &count, &previousPvpScore, &territoryTime, &tvtScore,
          &collectionScore, &previousCollectionScore, &questBoostEndTime, &questDuration}) {
        if (std::isnan(*number)) *number = 0;
    }
}

rt::Value Progress::toJSONObject() const {
    rt::Value stored = rt::writeRecord(*this);
    if (std::isnan(pvpUpdatedFakeUsers)) stored.set("pvpUpdatedFakeUsers", -1);
    return stored;
}

const rt::FieldList& Progress::TunedLevels::fields() {
    using R = Progress::TunedLevels;
    static const rt::FieldList list{{"levelDifficulty", &R::levelDifficulty}, {"levelId", &R::levelId}};
    return list;
}

const rt::FieldList& Progress::fields() {
    using R = Progress;
    static const rt::FieldList list{{"id", &R::id},
                                    {"newEvent", &R::newEvent},
                                    {"levelIdPlayed", &R::levelIdPlayed},
                                    {"lastWinstreakLevel", &R::lastWinstreakLevel},
                                    {"currentProgress", &R::currentProgress},
                                    {"previousProgress", &R::previousProgress},
                                    {"checkForHardClose", &R::checkForHardClose},
                                    {"lastLevelWon", &R::lastLevelWon},
                                    {"lastProgressShown", &R::lastProgressShown},
                                    {"goalsReset", &R::goalsReset},
                                    {"count", &R::count},
                                    {"completed", &R::completed},
                                    {"keys", &R::keys},
                                    {"shownCompleted", &R::shownCompleted},
                                    {"pvpScore", &R::pvpScore},
                                    {"previousPvpScore", &R::previousPvpScore},
                                    {"pvpSeenLeadboard", &R::pvpSeenLeadboard},
                                    {"pvpUpdatedFakeUsers", &R::pvpUpdatedFakeUsers},
                                    {"eventModPosition", &R::eventModPosition},
                                    {"shownHardLevels", &R::shownHardLevels},
                                    {"territoryStatus", &R::territoryStatus},
                                    {"territoryTime", &R::territoryTime},
                                    {"territoryRoundIndex", &R::territoryRoundIndex},
                                    {"roundPlayed", &R::roundPlayed},
                                    {"vsGameAttempts", &R::vsGameAttempts},
                                    {"pointsCollected", &R::pointsCollected},
                                    {"collectorTotalPoints", &R::collectorTotalPoints},
                                    {"tvtScore", &R::tvtScore},
                                    {"tvtEndOfLevel", &R::tvtEndOfLevel},
                                    {"tvtEndOfLevelsAmount", &R::tvtEndOfLevelsAmount},
                                    {"collectionScore", &R::collectionScore},
                                    {"previousCollectionScore", &R::previousCollectionScore},
                                    {"questIndex", &R::questIndex},
                                    {"totalResets", &R::totalResets},
                                    {"wonLastLevel", &R::wonLastLevel},
                                    {"oldLevelPlayed", &R::oldLevelPlayed},
                                    {"questBoostEndTime", &R::questBoostEndTime},
                                    {"questDuration", &R::questDuration},
                                    {"eventShowed", &R::eventShowed},
                                    {"registered", &R::registered},
                                    {"weekendLeagueRoundId", &R::weekendLeagueRoundId},
                                    {"currentPointSystem", &R::currentPointSystem},
                                    {"previousRoundIndex", &R::previousRoundIndex},
                                    {"currentRoundIndex", &R::currentRoundIndex},
                                    {"teamPicked", &R::teamPicked},
                                    {"lastGroupId", &R::lastGroupId},
                                    {"progressMade", &R::progressMade},
                                    {"completedGoals", &R::completedGoals},
                                    {"claimedGoals", &R::claimedGoals},
                                    {"noRepetableClaimedGoals", &R::noRepetableClaimedGoals},
                                    {"prizes", &R::prizes},
                                    {"endingPaid", &R::endingPaid},
                                    {"playedLevels", &R::playedLevels},
                                    {"levelPool", &R::levelPool},
                                    {"pvpFakeUsers", &R::pvpFakeUsers},
                                    {"pvpRealUsers", &R::pvpRealUsers},
                                    {"shownEventCheckLevels", &R::shownEventCheckLevels},
                                    {"territoryNodes", &R::territoryNodes},
                                    {"shownPopups", &R::shownPopups},
                                    {"completedDTELevels", &R::completedDTELevels},
                                    {"losedDTELevels", &R::losedDTELevels},
                                    {"levelTries", &R::levelTries},
                                    {"boosterBots", &R::boosterBots}};
    return list;
}

}  // namespace game
