#include "features/events/contests/TeamVsTeamFlowManager.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/Contests.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

using Progress = UserEventProgressVO;

void clearTheMap(Progress& progress) {
    progress.shownEventCheckLevels.clear();
    progress.claimedGoals.clear();
    progress.completedGoals.clear();
    progress.noRepetableClaimedGoals.clear();
    progress.currentProgress = progress.previousProgress = progress.tvtEndOfLevelsAmount = 0;
    progress.teamPicked = false;
    progress.checkForHardClose = false;  // else the next start counts the last round's win in this one
}

}  // namespace

void TeamVsTeamFlowManager::build() {
    RoundFlowManager::build();
    on(bus(), NotificationType::GROUP_UPDATED, [this](const AboutEvent& about) {
        if (about.id == _eventId) onGroupUpdated();
    });
    on(bus(), NotificationType::GROUP_CLAIM_REWARD, [this](const AboutEvent& about) {
        if (about.id == _eventId && std::exchange(_isClosing, false))
            tell(NotificationType::REWARDS_CLAIM_CONFIRMATION);
    });
    onGroupUpdated();
    if (event() && event()->tvt->user && event()->tvt->user->score() != 0 && isRoundValid() &&
        !event()->progress().completed)
        Progress::edit(_eventId, [](Progress& progress) { progress.teamPicked = true; });
}

EventDef* TeamVsTeamFlowManager::event() const {
    EventDef* event = Singleton::eventManager().editEvent(_eventId);
    return event && event->tvt && event->roundsModule ? event : nullptr;
}

void TeamVsTeamFlowManager::tell(const rt::Message<AboutEvent>& news) const {
    bus().send(news, {_eventId});
}

int TeamVsTeamFlowManager::getGroupIndex(std::string_view groupId) const {
    return event() ? event()->tvt->getGroupIndex(groupId) : -1;
}

bool TeamVsTeamFlowManager::isRoundValid() const {
    return !rounds() || rounds()->currentRound() == rounds()->previousRound();
}

TrackedTeams TeamVsTeamFlowManager::tracked(const EventDef& event) {
    TrackedTeams teams{.groupId = event.tvt->groupId,
                       .currentRound = event.progress().currentRoundIndex,
                       .rank = event.tvt->user ? event.tvt->user->rank : 0};
    for (const GSUserInfo& member : event.tvt->users)
        teams.mine.push_back({member.id, double(member.score())});
    for (const GSUserInfo& member : event.tvt->getUsersFromOpponentsId())
        teams.theirs.push_back({member.id, double(member.score())});
    return teams;
}

// ---- a round begins ----

// A group belongs to the round in which it was formed, and that round may be over when the group arrives.
// After a restart the cached group may be older than the player's record.
void TeamVsTeamFlowManager::onGroupUpdated() {
    if (!event()) return;
    EventTvtModule& teams = *event()->tvt;
    const double formed = teams.group.createdAt > 0 ? teams.group.createdAt : EventClock::now();
    const int round = rounds()->getRoundIndex(formed);
    const Progress before = event()->progress();
    if (!teams.groupId.empty() && before.lastGroupId != teams.groupId &&
        (before.lastGroupId.empty() || round >= before.previousRoundIndex)) {
        Progress::edit(_eventId, [&](Progress& progress) {
            if (round != progress.previousRoundIndex) clearTheMap(progress);
            progress.lastGroupId = teams.groupId;
            progress.completed = false;
            progress.previousRoundIndex = progress.currentRoundIndex = round;
        });
        if (!before.lastGroupId.empty()) teams.resetGSValues();
        tell(NotificationType::NEW_GROUP_OBTAINED);
    }
    placeLevels();
}

void TeamVsTeamFlowManager::placeLevels() {
    const auto round = std::size_t(rounds()->currentRound());
    if (!event()->minimap || round >= rounds()->rounds.size() || rounds()->rounds[round].levelsFiles.empty())
        return;
    const rt::Value levels =
        Singleton::bootstrapConfig().getConfigDataByName(rounds()->rounds[round].levelsFiles);
    std::vector<EventGoalDef>& nodes = event()->minimap->goals;
    for (std::size_t i = 0; i < std::min(nodes.size(), levels.members().size()); ++i)
        nodes[i].level = rt::Value(levels.members()[i].key).toInt();
}

// ---- a round ends ----

void TeamVsTeamFlowManager::finishCurrentRound() {
    if (!event() || EventManager::waitsForItsLevel(*event())) return;
    const bool isTheLast = EventClock::now() >= event()->endTime;
    if (event()->progress().completed)  // already paid and acknowledged
        Contests::instance().getGroup(*event());
    else if (event()->tvt->finalRewards)
        rounds()->updateRound(EventClock::now());
    else if (!isTheLast && Singleton::networkAvailable())
        Contests::instance().calculateRewards(*event());
    bus().send(NotificationType::TVT_ROUND_END);
}

std::string TeamVsTeamFlowManager::claimOfTheRound(const EventDef& event) {
    return EventRewardManager::claimOf(
        event.id, std::string("round_").append(std::to_string(event.roundsModule->previousRound())));
}

Rewards TeamVsTeamFlowManager::rewardsOfTheRound(const EventDef& event) {
    const RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    if (!event.tvt || !event.roundsModule || !event.tvt->user || event.tvt->user->score() <= 0 ||
        rewards.isClaimed(claimOfTheRound(event)))
        return {};
    return event.roundsModule->getRoundRewards(event.roundsModule->previousRound(), event.tvt->user->rank,
                                               event.tvt->isWinning() ? RoundDef::Outcome::Won
                                                                      : RoundDef::Outcome::Lost);
}

void TeamVsTeamFlowManager::payRound() {
    RewardGeneralSystem& system = Singleton::rewardGeneralSystem();
    if (system.isClaimed(EventRewardManager::finalClaimOf(_eventId)))
        return;  // the last round is paid as the final prize
    const Rewards rewards = rewardsOfTheRound(*event());
    const std::string key = claimOfTheRound(*event());
    const auto granted = system.claim(key, rewards, _eventId);
    if (!granted) return;
    _claimToShow = key;
    UnseenPrizes::add({key, event()->title, _eventId, *granted});
    TrackingManager& tracking = Singleton::trackingManager();
    for (const RewardDef& reward : rewards) tracking.gameBonus(reward.name, reward.wholeAmount(), "event");
    tracking.teamProgress(event()->progress(), tracked(*event()));
    tracking.tvtRoundEnded(event()->progress(), tracked(*event()));
}

bool TeamVsTeamFlowManager::hasRewardsToShow() const {
    return !UnseenPrizes::goodsOf(_claimToShow).empty();
}

void TeamVsTeamFlowManager::beforeTheGroupChanges(const EventDef& event) {
    TeamVsTeamFlowManager& flow = Singleton::eventManager().teamVsTeamFlowManager(event);
    if (!flow.event() || event.progress().lastGroupId != event.tvt->groupId ||
        EventClock::now() < flow.rounds()->getRoundEndTime(flow.rounds()->previousRound()))
        return;
    flow.payRound();
    if (!flow.timesUpShown && flow.hasRewardsToShow()) flow.showRewards();
}

void TeamVsTeamFlowManager::closeRound() {
    if (!event()) return;
    _isClosing = true;
    if (!event()->tvt->finalRewards) return Contests::instance().calculateRewards(*event());
    payRound();
    Contests::instance().ackReward(*event());
}

void TeamVsTeamFlowManager::resetValuesForNewRound() {
    if (!event()) return;
    payRound();
    event()->tvt->resetGSValues();
    Progress::edit(_eventId, [](Progress& progress) {
        clearTheMap(progress);
        progress.completed = true;
    });
}

}  // namespace game
