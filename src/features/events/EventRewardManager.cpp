#include "features/events/EventRewardManager.h"

#include "features/events/EventManager.h"
#include "features/events/contests/Contests.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/rewards/RewardScreenEffect.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/RewardNotifications.h"
#include "services/gs/GS.h"

namespace game {

using namespace EventTypes;
using Progress = UserEventProgressVO;

EventRewardManager& Singleton::eventRewardManager() {
    return service<EventRewardManager>();
}

void EventRewardManager::checkForEventRewards(const EventDef& event, Rewarder::GoalShow show) {
    if (event.leaderboard) Contests::instance().awardMilestoneRewards(event, show);
    const std::vector<EventGoalDef>& goals = event.getGoals();
    const auto highest = std::find_if(goals.rbegin(), goals.rend(), [&event](const EventGoalDef& goal) {
        return event.goalConditionMet(goal);
    });
    if (highest == goals.rend()) return;

    Singleton::gs().saveSoon();
    Progress::edit(event.id, [&](Progress& progress) {
        if (event.type == EVENT_TYPE_WIN_STREAK) progress.completedGoals.clear();
        if (!progress.hasClaimed(highest->id)) progress.claimedGoals.push_back(highest->id);
    });
    Rewarder::calculateEventRewards(event, *highest, show);
}

Rewards EventRewardManager::claimGoalRewards(const EventDef& event, std::string_view goalId) {
    Progress progress = event.progress();
    const Rewards* promised = event.getRewardDefs(goalId);
    if (!event.enabled || progress.hasClaimed(goalId) || !promised || promised->empty()) return {};

    RewardGeneralSystem& system = Singleton::rewardGeneralSystem();
    Rewards rewards = *promised;
    progress.claimedGoals.emplace_back(goalId);
    if (event.tvt && std::ranges::count(progress.noRepetableClaimedGoals, goalId) > 0)
        std::erase_if(rewards,
                      [](const RewardDef& it) { return it.type != Rewarder::REWARD_TEAM_VS_TEAM_POINTS; });
    else if (event.tvt)
        progress.noRepetableClaimedGoals.emplace_back(goalId);

    if (event.type == EVENT_TYPE_LIMITED_TIME_MINIMAP && event.minimap &&
        event.minimap->goals.back().id == goalId)
        for (const std::string& id : event.achievementRewardsIds)
            if (const auto trophy = system.validateRewardFromId(id, Rewarder::SRC_EVENT))
                rewards.push_back(*trophy);

    Singleton::gs().saveSoon();
    progress.save();
    return system.claimRewards(rewards, goalId);
}

void EventRewardManager::claimReachedGoals(const EventDef& event) {
    for (const rt::Value& goal : event.progress().completedGoals) claimGoalRewards(event, goal.text());
}

void EventRewardManager::showReward(const EventDef& event, double duration,
                                    MinimapEventLevelFlowManager* minimapFlowManager) {
    const Progress progress = event.progress();
    std::vector<std::string> entries;
    for (const rt::Value& goal : progress.completedGoals)
        if (goal.isText() && !progress.hasClaimed(goal.text())) entries.push_back(goal.toString());
    Rewards stickers;  // out of packs, which are opened when the chests have shown them
    for (const std::string& goalId : entries)
        std::ranges::copy_if(claimGoalRewards(event, goalId), std::back_inserter(stickers),
                             [](const RewardDef& given) { return !given.parent.empty(); });
    const bool leadsHome = progress.completed && event.minimap && !event.tvt && minimapFlowManager;
    if (progress.completed) entries.emplace_back(COMPLETE);
    if (leadsHome) minimapFlowManager->addMiniMapEventListener();
    if (Singleton::eventManager().hasRoundEnded(event)) entries.clear();  // its map is about to be cleared

    double delay = 0;
    for (const std::string& entry : entries) {
        after(delay, [id = event.id, entry, scale = duration / SECONDS_AN_EFFECT] {
            if (const EventDef* shown = Singleton::eventManager().getEvent(id))
                RewardScreenEffect::startReward(*shown, entry, nullptr, scale);
        });
        delay += duration;
    }
    after(delay, [this, stickers, leadsHome] {
        rt::EventDispatcher& bus = Singleton::notificationDispatcher();
        const auto openPacks = [stickers] { Rewarder::showRewardPopups(stickers); };
        if (leadsHome && !stickers.empty()) once(bus, NotificationType::MAP_READY, openPacks);
        bus.send(NotificationType::REWARD_ANIMATION_FINISHED);
        if (!leadsHome) openPacks();
    });
}

// ---- the end of a contest ----

void EventRewardManager::showMilestones(const EventDef& event) {
    double delay = 0;
    for (const EventGoalDef& milestone : Contests::instance().awardUnclaimedMilestonesRewards(event.id)) {
        after(delay,
              [id = event.id, milestone] { Contests::instance().showDelayedRewardsPopup(id, milestone); });
        delay += SECONDS_AN_EFFECT;
    }
}

std::optional<EventRewardManager::FinalResult> EventRewardManager::finalResultOf(const EventDef& event) {
    const Standings* standings = event.standings();
    if (!standings) return {};
    const GSUserInfo player = standings->user.value_or(GSUserInfo());
    std::optional<Rewards> rewards = standings->finalRewards;
    if (!rewards) return {};
    if (event.tvt && event.roundsModule) rewards = TeamVsTeamFlowManager::rewardsOfTheRound(event);
    for (const std::string& id : event.achievementRewardsIds) {
        const auto trophy = Singleton::rewardGeneralSystem().validateRewardFromId(id, Rewarder::SRC_EVENT);
        if (trophy && player.rank == 0 && (event.pvp || event.fakePvp)) rewards->push_back(*trophy);
    }
    return FinalResult{*rewards, player.rank, player.score()};
}

std::string_view EventRewardManager::eventOfClaim(std::string_view key) {
    if (!key.starts_with(CLAIMS)) return {};
    return key.substr(CLAIMS.size(), key.rfind('/') - CLAIMS.size());
}

bool EventRewardManager::payEnding(const EventDef& event) {
    RewardGeneralSystem& system = Singleton::rewardGeneralSystem();
    if (!event.standings() || system.isClaimed(finalClaimOf(event.id))) return true;
    const std::optional<FinalResult> result = finalResultOf(event);
    if (!result) return false;
    system.claim(finalClaimOf(event.id), result->rewards, event.id);
    Contests::instance().processFinalRewards(event);
    if (event.pvp) Singleton::trackingManager().highRollersEventEnd(event, result->rank, result->score);
    return true;
}

}  // namespace game
