#include "features/events/modules/EventCollectionModule.h"

#include "features/events/EventClock.h"
#include "features/events/EventDef.h"
#include "features/events/EventRewardManager.h"
#include "features/quests/GenericQuestManager.h"
#include "services/Singleton.h"

namespace game {

void EventCollectionModule::belongTo(const std::string& questId) {
    specialEventId = questId;
    if (questObject.isObject()) questObject.set("id", questId);
}

// ---- the current quest ----

double EventCollectionModule::period() const {
    return std::max(std::ceil((EventClock::now() - baseTime) / questResetTime) - 1, 0.0);
}

double EventCollectionModule::questEndTime() const {
    return questResetTime > 0 ? baseTime + (period() + 1) * questResetTime : 0;
}

void EventCollectionModule::generateRandomQuest(const EventDef& event) {
    if (quests.empty()) return;
    const auto turnOf = [this](double count) { return int(std::fmod(count, double(quests.size()))); };
    Progress progress = Progress::of(specialEventId);
    const int stored = progress.questIndex;
    if (questResetTime > 0) {
        progress.questIndex = turnOf(period());
    } else if (stored < 0) {
        const double since = event.intervalTime > 0 ? (event.startTime - baseTime) / event.intervalTime : 0;
        progress.questIndex = turnOf(std::max(std::ceil(since) - 1, 0.0));
    }
    const bool wasDated = progress.currentRoundIndex >= 0;  // older versions saved only the quest's index
    const int today = int(period()), turn = progress.questIndex;
    if (questResetTime > 0 && (wasDated ? today != progress.currentRoundIndex : turn != stored)) {
        Singleton::eventRewardManager().payDailyChallenge(event);  // for the period that has ended
        progress = Progress::of(specialEventId);
        progress.questIndex = turn;
        std::erase(progress.completedGoals, rt::Value(specialEventId));
        std::erase(progress.claimedGoals, specialEventId);
        progress.collectionScore = progress.previousCollectionScore = 0;
    }
    const bool isDated = questResetTime <= 0 || std::exchange(progress.currentRoundIndex, today) == today;
    if (turn != stored || !isDated) progress.save();

    const Turn& quest = quests[std::size_t(turnOf(turn))];
    questObject.set("quest_type", quest.questType).set("target", quest.target);
    if (quest.targetAmount != 0) questObject.set("quantity", quest.targetAmount);
    questObject.set("miniMapRestricted", _countsEverywhere ? std::string() : event.id);
}

// ---- levels ----

bool EventCollectionModule::isLevelValid(const EventDef& event, const Progress&,
                                         const PlayedLevel& level) const {
    return level.id >= questObject["min_level"].toInt(1) &&
           (!questObject["mapOnly"].toBool() || level.flow.empty() || level.flow == event.id);
}

bool EventCollectionModule::changeRecord(Progress& ofTheEvent,
                                         const std::function<bool(Progress&)>& change) const {
    if (specialEventId == ofTheEvent.id) return change(ofTheEvent);
    Progress own = Progress::of(specialEventId);
    const bool changed = change(own);
    own.save();
    return changed;
}

bool EventCollectionModule::onLevelWin(const EventDef& event, Progress& ofTheEvent,
                                       const PlayedLevel&) const {
    Quest* quest = Singleton::questManager().getEventQuest(specialEventId);
    if (!quest || !quest->requirement()) return false;
    return changeRecord(ofTheEvent, [&](Progress& progress) {
        Requirement& requirement = *quest->requirement();
        // Only a streak's count may fall, after a lost level. If this quest counts no streak, and its count
        // is below the saved score, it was restarted at 0. The saved score is then added.
        if (!countsAStreak() && progress.collectionScore > requirement.count())
            requirement.setCount(requirement.count() + int(progress.collectionScore));
        const bool hadGained = progress.collectionScore != progress.previousCollectionScore;
        progress.previousCollectionScore = std::exchange(progress.collectionScore, requirement.count());
        completeWhatIsReached(event, progress, *quest);
        if (progress.currentPointSystem + 1 < std::ssize(pointSystem)) ++progress.currentPointSystem;
        return hadGained || progress.collectionScore != progress.previousCollectionScore;
    });
}

bool EventCollectionModule::onWinGrown(const EventDef& event, Progress& ofTheEvent,
                                       const PlayedLevel&) const {
    const Quest* quest = Singleton::questManager().getEventQuest(specialEventId);
    if (!quest || !quest->requirement()) return false;
    return changeRecord(ofTheEvent, [&](Progress& progress) {
        if (quest->requirement()->count() <= progress.collectionScore) return false;
        progress.collectionScore = quest->requirement()->count();
        completeWhatIsReached(event, progress, *quest);
        return true;
    });
}

void EventCollectionModule::completeWhatIsReached(const EventDef& event, Progress& progress,
                                                  const Quest& quest) const {
    if (quest.isComplete()) progress.complete(specialEventId);
    EventRewardManager::noteDailyChallenge(event, progress);
    for (const EventGoalDef& goal : event.getGoals())
        if (goal.amount <= progress.collectionScore) progress.complete(goal.id);
}

bool EventCollectionModule::onLevelFail(const EventDef&, Progress& ofTheEvent, const PlayedLevel&) const {
    Quest* quest = Singleton::questManager().getEventQuest(specialEventId);
    if (!quest || !quest->requirement() || !countsAStreak()) return false;
    return changeRecord(ofTheEvent, [&](Progress& progress) {
        progress.previousCollectionScore =
            std::exchange(progress.collectionScore, quest->requirement()->count());
        progress.currentPointSystem = 0;
        return true;
    });
}

// ---- reading ----

const rt::FieldList& EventCollectionModule::Turn::fields() {
    static const rt::FieldList list{
        {"questType", &Turn::questType}, {"target", &Turn::target}, {"targetAmount", &Turn::targetAmount}};
    return list;
}

const rt::FieldList& EventCollectionModule::fields() {
    using R = EventCollectionModule;
    static const rt::FieldList list{
        {"questObject", &R::questObject}, {"quests", &R::quests},
        {"baseTime", &R::baseTime},       {"questResetTime", &R::questResetTime},
        {"pointSystem", &R::pointSystem}, {"loadFromSavedData", &R::loadFromSavedData}};
    return list;
}

}  // namespace game
