#include "features/events/modules/EventWinStreakDef.h"

#include "features/events/EventDef.h"
#include "features/events/EventKind.h"
#include "features/events/EventRewardManager.h"
#include "features/rewards/LootTable.h"
#include "services/Singleton.h"
#include "services/device/CrashUploader.h"
#include "services/player/Components.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

void showTheLastLevel(const EventDef& event, bool) {
    const std::string result(EventWinStreakDef::lastLevelResult(event));
    if (result.empty()) return;
    NamedPopups::queueOnce(event.kind().home, {.eventId = event.id, .subject = result});
    Singleton::eventRewardManager().checkForEventRewards(event);
}

const EventKinds::Entry STREAKS{EventTypes::EVENT_TYPE_WIN_STREAK,
                                {.stake = EventKind::Streak,
                                 .home = "EventWinStreakPopup",
                                 .showNews = showTheLastLevel,
                                 .newsShowPrizes = true,
                                 .isInPregame = false,
                                 .canBeCompleted = false}};

}  // namespace

int EventWinStreakDef::goalsReachedBy(double wins) const {
    int reached = int(goals.size());
    while (reached > 0 && goals[std::size_t(reached - 1)].amount > wins) --reached;
    return reached;
}

bool EventWinStreakDef::hasNewsOfAGoal(const EventDef& event) {
    if (!event.winstreak || lastLevelResult(event) != WIN) return false;
    const Progress progress = event.progress();
    return event.winstreak->goalsReachedBy(progress.currentProgress) >
           event.winstreak->goalsReachedBy(progress.previousProgress);
}

std::string_view EventWinStreakDef::lastLevelResult(const EventDef& event) {
    const Progress progress = event.progress();
    if (progress.previousProgress == progress.currentProgress) return {};
    return progress.previousProgress < progress.currentProgress ? WIN : LOSE;
}

// ---- levels ----

bool EventWinStreakDef::isLevelValid(const EventDef&, const Progress& progress,
                                     const PlayedLevel& level) const {
    return !progress.completed && (level.id == level.frontier || (minimapCounts && !level.flow.empty()));
}

bool EventWinStreakDef::onLevelWin(const EventDef& event, Progress& progress,
                                   const PlayedLevel& level) const {
    const bool isANewLevel = level.id >= event.minLevel && level.id != progress.lastWinstreakLevel;
    if (progress.completed || !(isANewLevel || (minimapCounts && !level.flow.empty()))) return false;
    // If the last loss has not been shown yet, only this win will be shown.
    progress.previousProgress = std::min(progress.previousProgress, progress.currentProgress);
    // Wins after the last goal are not shown, unless an earlier win still has to be shown.
    const bool isNews = progress.previousProgress < progress.currentProgress ||
                        goalsReachedBy(progress.currentProgress) < std::ssize(goals);
    ++progress.currentProgress;
    if (!isNews) progress.previousProgress = progress.currentProgress;
    progress.lastWinstreakLevel = level.id;
    progress.completedGoals.push_back(rt::Value::object());
    progress.claimedGoals.clear();
    return true;
}

bool EventWinStreakDef::onLevelFail(const EventDef& event, Progress& progress,
                                    const PlayedLevel& level) const {
    if (progress.completed) return false;
    progress.count = progress.currentProgress;
    progress.playedLevels.push_back(level.id);
    if (event.type != EventTypes::EVENT_TYPE_WIN_STREAK) return true;
    progress.currentProgress = 0;
    progress.completedGoals.clear();
    progress.claimedGoals.clear();
    ++progress.totalResets;
    return true;
}

// ---- the pool ----

const std::vector<rt::Value>& EventWinStreakDef::getCurrentRewards() {
    if (!currentRewards.empty()) return currentRewards;
    const User& user = Singleton::user();
    if (user.getLootPoolProgress(rewardPoolID) == 0) validateAndFixRewardPoolProgress();
    const int position = user.getLootPoolProgress(rewardPoolID);
    currentRewards.assign(rewardPool.begin() + std::clamp(position, 0, int(rewardPool.size())),
                          rewardPool.end());
    if (!currentRewards.empty()) return currentRewards;

    std::string complaint = "GetCurrentRewards failed, ";
    complaint.append(rewardPoolID)
        .append(!LootConfigVO::get()->lootPools.has(rewardPoolID) ? " rewardPool is null "
                : rewardPool.empty()                              ? " rewardPool is empty "
                                     : " rewardPool exists, but is not getting a value ");
    if (position != 0) complaint.append(" poolStartIndex is ").append(std::to_string(position));
    Singleton::crashUploader().uploadErrorCustomText(complaint);
    return currentRewards;
}

void EventWinStreakDef::validateAndFixRewardPoolProgress() const {
    const auto firstMissing = std::ranges::find_if_not(
        rewardPool, [](const rt::Value& entry) { return ownsComponent(entry["name"].text()); });
    updateLootPoolIndex(int(firstMissing - rewardPool.begin()) -
                        Singleton::user().getLootPoolProgress(rewardPoolID));
}

void EventWinStreakDef::updateLootPoolIndex(int completeGoals) const {
    if (rewardPool.empty() || completeGoals == 0) return;
    User& user = Singleton::user();
    user.setLootPoolProgress(rewardPoolID, std::min(user.getLootPoolProgress(rewardPoolID) + completeGoals,
                                                    int(rewardPool.size())));
}

// ---- reading ----

const rt::FieldList& EventWinStreakDef::fields() {
    using R = EventWinStreakDef;
    static const rt::FieldList list{{"goals", &R::goals},
                                    {"rewardPool", &R::rewardPoolID},
                                    {"minimapCounts", &R::minimapCounts},
                                    {"inGameRewards", &R::inGameRewards},
                                    {"positions", &R::positions},
                                    {"trucks", &R::trucks},
                                    {"vipTrucks", &R::vipTrucks},
                                    {"particleTrucks", &R::particleTrucks},
                                    {"vipParticleTrucks", &R::vipParticleTrucks},
                                    {"mcTrucks", &R::mcTrucks},
                                    {"dbTrucks", &R::dbTrucks},
                                    {"map_hideMugshot", &R::map_hideMugshot}};
    return list;
}

void EventWinStreakDef::afterRead(const rt::Value& document) {
    if (rewardPoolID.empty()) return;
    rewardPool = rt::readRecord<std::vector<rt::Value>>(LootConfigVO::get()->lootPools[rewardPoolID]);
    std::vector<rt::Value> rest = getCurrentRewards();
    goals.clear();
    for (const rt::Value& goal : document["goals"].elements())
        goals.push_back(EventGoalDef::from(goal, &rest));
}

}  // namespace game
