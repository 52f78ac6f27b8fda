#include "features/events/EventRewardManager.h"

#include "data/Log.h"
#include "features/album/AlbumConfig.h"
#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/contests/BattleRoyalRoundsFlowManager.h"
#include "features/events/contests/Contests.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/events/popups/RewardScreenEffect.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/Reward.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/RewardNotifications.h"
#include "services/gs/GS.h"
#include "services/player/User.h"

namespace game {

using namespace EventTypes;
using Progress = UserEventProgressVO;

EventRewardManager& Singleton::eventRewardManager() {
    return service<EventRewardManager>();
}

namespace {

constexpr std::string_view DAILY_CHALLENGE = "_2";  // the id of the challenge's record ends with this

bool isStreak(const EventDef& event) {
    return event.kind().stake == EventKind::Streak;
}

// Takes the higher score, as the server's may lag behind the device's.
void completeMilestones(const EventDef& event, Progress& progress) {
    if (!event.pvp || !event.pvp->user) return;
    const GSUserInfo& player = *event.pvp->user;
    const double own = progress.getScoreForEvent(event.type) - player.initialVal;
    for (const EventGoalDef& milestone : event.getGoals())
        if (milestone.amount <= std::max(double(player.score()), own)) progress.complete(milestone.id);
}

// A streak pays only the highest goal reached.
std::vector<EventGoalDef> unpaidGoalsOf(const EventDef& event, const Progress& progress) {
    std::vector<EventGoalDef> reached = event.getGoals();
    std::erase_if(reached, [&](const EventGoalDef& goal) { return !event.goalConditionMet(goal, progress); });
    return isStreak(event) && !reached.empty() ? std::vector{reached.back()} : reached;
}

// On a team's map, a node pays its rewards only once in a round. When it is won again, only its team points
// are returned. Paying these does nothing, as the win has already added them to the score.
Rewards prizeOf(const EventDef& event, const EventGoalDef& goal, Progress& progress) {
    Rewards goods = goal.rewards;
    if (isStreak(event))
        std::erase_if(goods, [&event](const RewardDef& it) { return !event.rewardConditionMet(it); });
    if (event.tvt && std::ranges::count(progress.noRepetableClaimedGoals, goal.id) > 0)
        std::erase_if(goods,
                      [](const RewardDef& it) { return it.type != Rewarder::REWARD_TEAM_VS_TEAM_POINTS; });
    else if (event.tvt)
        progress.noRepetableClaimedGoals.push_back(goal.id);

    if (event.kind().road == EventKind::Trail && event.minimap && event.getGoals().back().id == goal.id)
        for (const std::string& id : event.achievementRewardsIds)
            if (const auto trophy =
                    Singleton::rewardGeneralSystem().validateRewardFromId(id, Rewarder::SRC_EVENT))
                goods.push_back(*trophy);
    return goods;
}

// The goal's team points and the rewards really granted, with sticker packs still closed.
Rewards contentsOfTheChest(const EventGoalDef& goal, const Rewards& paid) {
    Rewards shown = goal.rewards;
    std::erase_if(shown, [](const RewardDef& it) { return it.type != Rewarder::REWARD_TEAM_VS_TEAM_POINTS; });
    for (const RewardDef& reward : paid) {
        const auto pack = std::ranges::find(shown, reward.parent, &RewardDef::name);
        if (reward.parent.empty())
            shown.push_back(reward);
        else if (pack != shown.end())
            ++pack->amount;
        else
            shown.push_back(rewardNamed(reward.parent, 1));
    }
    return shown;
}

void claim(Progress& progress, const std::string& goalId) {
    if (!progress.hasClaimed(goalId)) progress.claimedGoals.push_back(goalId);
    progress.prizes.erase(goalId);
}

// A league's prize depends on the round that the player has reached. Eliminated players are paid while the
// league still runs.
std::optional<EventRewardManager::FinalResult> resultOfTheLeague(const EventDef& league) {
    if (!league.pvp || !league.pvp->user || !league.pvp->realResponse || !league.roundsModule) return {};
    const GSUserInfo& player = *league.pvp->user;
    const bool isOut = player.weekendLeagueDisqualified;
    if (!isOut && (!league.expired || !league.pvp->finalRewards)) return {};
    const int round = Singleton::eventManager().battleRoyalFlowManager(league).getRoundIdOfDisqualifiedUser();
    if (round == -1) return {};
    const auto outcome = !isOut && player.rank == 0 ? RoundDef::Outcome::Won : RoundDef::Outcome::Lost;
    return EventRewardManager::FinalResult{
        player.score() > 0 ? league.roundsModule->getRoundRewards(round, player.rank, outcome) : Rewards(),
        player.rank, player.score(), round};
}

bool isDecided(const EventDef& event) {
    return EventClock::isOver(event) || (event.leaderboard && event.leaderboard->hasEnded) ||
           (event.isWeekendLeague() && event.pvp && event.pvp->user &&
            event.pvp->user->weekendLeagueDisqualified);
}

std::optional<EventRewardManager::FinalResult> resultOfTheContest(const EventDef& event) {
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
    return EventRewardManager::FinalResult{*rewards, player.rank, player.score(), {}};
}

// A prize may contain replacements for rewards for which the player had no room. To compare two prizes, this
// makes the same replacements in both.
std::map<std::string, double> asForAFullPocket(const Rewards& goods) {
    std::map<std::string, double> amounts;
    for (const RewardDef& reward : goods) {
        const RewardRule* rule = RewardRules::find(reward.type);
        const auto other = rule && rule->room
                               ? Singleton::rewardGeneralSystem().validateRewardFromId(rule->otherwise)
                               : std::nullopt;
        amounts[other ? other->name : reward.name] += reward.amount * (other ? other->amount : 1);
    }
    return amounts;
}

// Leaves out rewards that were paid earlier, when the event only seemed to be over.
Rewards withoutThose(const std::vector<rt::Value>& earlier, Rewards due) {
    Rewards before;
    std::ranges::transform(earlier, std::back_inserter(before), &RewardDef::fromJSONObject);
    if (asForAFullPocket(before) == asForAFullPocket(due)) return {};
    for (const RewardDef& paid : before) {
        const auto same = std::ranges::find(due, paid.name, &RewardDef::name);
        if (same != due.end()) same->amount -= paid.amount;
    }
    std::erase_if(due, [](const RewardDef& reward) { return reward.amount <= 0; });
    return due;
}

}  // namespace

// ---- paying ----

// Does nothing for a finished contest in which the player has no score. Their record of it may have been
// deleted, with the list of paid goals, so the goals would be paid again.
bool EventRewardManager::note(const EventDef& event, Progress& progress) {
    if (event.standings() && EventClock::now() >= event.endTime && !event.tookPart()) return false;
    const std::size_t completed = progress.completedGoals.size(), noted = progress.prizes.size();
    completeMilestones(event, progress);
    for (const EventGoalDef& goal : unpaidGoalsOf(event, progress)) {
        if (progress.prizes.contains(goal.id)) continue;
        const Rewards goods = prizeOf(event, goal, progress);
        progress.prizes[goal.id] =
            rt::writeRecord(Prize{claimOf(event.id, goal.id), event.title, event.id, goods});
    }
    return progress.completedGoals.size() != completed || progress.prizes.size() != noted;
}

EventRewardManager::GoalIds EventRewardManager::payRecord(const std::string& recordId,
                                                          const EventDef* event) {
    Progress progress = Progress::of(recordId);
    if (progress.prizes.empty()) return {};
    Singleton::gs().saveSoon();
    const rt::OrderedMap<rt::Value> owed = progress.prizes;
    GoalIds paid;
    const bool ofAStreak = event && isStreak(*event);
    // A goal may have been reset since the player reached it, for example by a new round. It is then not
    // marked as claimed, because the player can reach it again.
    for (const auto& [goalId, prize] : owed) {
        if (ofAStreak || progress.hasCompleted(goalId)) claim(progress, goalId);
        progress.prizes.erase(goalId);
        paid.push_back(goalId);
    }
    if (ofAStreak) progress.completedGoals.clear();
    progress.save();

    const bool isAContest = event && event->standings();
    for (const auto& [goalId, saved] : owed) {
        std::optional<Prize> prize = Prize::from(saved);
        if (!prize) continue;
        if (event && event->leaderboard && event->id == recordId)
            Singleton::trackingManager().eocRewardsReceived({.id = goalId, .rewards = prize->goods},
                                                            event->id);
        std::erase_if(prize->goods, [](const RewardDef& reward) { return !canBeShown(reward); });
        if (!prize->goods.empty())
            rt::getLogger("audit.claim").info("%s, %s", prize->key.c_str(), recordId.c_str());
        prize->goods = Singleton::rewardGeneralSystem().claimRewards(
            prize->goods, isAContest ? recordId : goalId, isAContest ? Tracking::Off : Tracking::On);
        UnseenPrizes::add(*prize);
    }
    return paid;
}

EventRewardManager::GoalIds EventRewardManager::settle(const EventDef& event) {
    Progress progress = event.progress();
    if (note(event, progress)) progress.save();
    const GoalIds paid = payRecord(event.id, &event);
    if (!isDecided(event) || !event.tookPart()) return paid;
    payDailyChallenge(event);
    payEnding(event);
    return paid;
}

// A sticker pack of the same size as in the shop.
RewardDef EventRewardManager::prizeOfTheDay() {
    constexpr const char* PACK = "extra_pack";
    const auto loot = LootConfigVO::get();
    for (const rt::Value& row : loot->store.elements())
        if (row["sticker_pack_id"].text() == AlbumSettings::packDisplayName(PACK))
            return rewardNamed(PACK, row["quantity_rolled"].toInt());
    return rewardNamed(PACK, 1);
}

void EventRewardManager::noteDailyChallenge(const EventDef& event, Progress& progress) {
    const std::string id = progress.id;
    if (!event.secondaryCollection || event.secondaryCollection->specialEventId != id) return;
    if (progress.hasCompleted(id) && !progress.hasClaimed(id) && !progress.prizes.contains(id))
        progress.prizes[id] =
            rt::writeRecord(Prize{claimOf(id, id), "event_dizzyoff_daily", event.id, {prizeOfTheDay()}});
}

void EventRewardManager::payDailyChallenge(const EventDef& event) {
    if (!event.secondaryCollection) return;
    Progress progress = Progress::of(event.secondaryCollection->specialEventId);
    noteDailyChallenge(event, progress);
    if (progress.prizes.empty()) return;
    progress.save();
    payRecord(progress.id, &event);
}

void EventRewardManager::settleAll() {
    const EventManager& events = Singleton::eventManager();
    const rt::Value records = Singleton::user().eventsMapper.getRootObject();
    for (const auto& [id, record] : records.members()) {
        const std::string owner = id.ends_with(DAILY_CHALLENGE) ? id.substr(0, id.size() - 2) : id;
        if (const EventDef* event = events.getConfiguredEvent(id))
            settle(*event);
        else if (events.gsChecks() && !events.getConfiguredEvent(owner))
            payRecord(id);
    }
}

Rewards EventRewardManager::claimGoalRewards(const EventDef& event, std::string_view goalId) {
    Progress progress = event.progress();
    const EventGoalDef* goal = event.getGoal(goalId);
    if (!event.enabled || progress.hasClaimed(goalId) || !goal || goal->rewards.empty()) return {};
    const Rewards rewards = prizeOf(event, *goal, progress);
    claim(progress, goal->id);
    Singleton::gs().saveSoon();
    progress.save();
    return Singleton::rewardGeneralSystem().claimRewards(rewards, goalId);
}

// ---- showing ----

EventRewardManager::GoalIds EventRewardManager::goalsToShow(const EventDef& event) {
    const GoalIds paid = settle(event);
    GoalIds unseen;
    for (const EventGoalDef& goal : event.getGoals())
        if (std::ranges::count(paid, goal.id) > 0 ||
            !UnseenPrizes::goodsOf(claimOf(event.id, goal.id)).empty())
            unseen.push_back(goal.id);
    return unseen;
}

void EventRewardManager::openChest(const std::string& eventId, const std::string& goalId,
                                   double durationScale) {
    const EventDef* event = Singleton::eventManager().getConfiguredEvent(eventId);
    if (!event) return;
    const EventGoalDef* goal = event->getGoal(goalId);
    if (!goal) return RewardScreenEffect::startReward(*event, goalId, nullptr, durationScale);
    EventGoalDef chest = *goal;
    const std::string claim = claimOf(eventId, goalId);
    if (const Rewards paid = UnseenPrizes::goodsOf(claim); !paid.empty() || event->tvt)
        chest.rewards = contentsOfTheChest(*goal, paid);
    UnseenPrizes::forget(claim);
    RewardScreenEffect::startReward(*event, goalId, &chest, durationScale);
}

void EventRewardManager::checkForEventRewards(const EventDef& event) {
    for (const std::string& goalId : goalsToShow(event))
        UnseenPrizes::show(claimOf(event.id, goalId), {.eventId = event.id});
}

void EventRewardManager::showMilestones(const EventDef& event) {
    double delay = 0;
    for (const std::string& goalId : goalsToShow(event)) {
        after(delay, [id = event.id, goalId] { openChest(id, goalId); });
        delay += SECONDS_AN_EFFECT;
    }
}

void EventRewardManager::showReward(const EventDef& event, double duration,
                                    MinimapEventLevelFlowManager* minimapFlowManager) {
    const Progress progress = event.progress();
    GoalIds entries = goalsToShow(event);
    Rewards stickers;  // from packs, which are opened after the chests
    for (const std::string& goalId : entries)
        std::ranges::copy_if(UnseenPrizes::goodsOf(claimOf(event.id, goalId)), std::back_inserter(stickers),
                             [](const RewardDef& given) { return !given.parent.empty(); });
    const bool leadsHome = progress.completed && event.minimap && !event.tvt && minimapFlowManager;
    if (progress.completed) entries.emplace_back(COMPLETE);
    if (leadsHome) minimapFlowManager->addMiniMapEventListener();
    if (Singleton::eventManager().hasRoundEnded(event)) {  // its map is about to close
        entries.clear();
        stickers.clear();
    }

    double delay = 0;
    for (const std::string& entry : entries) {
        after(delay,
              [id = event.id, entry, scale = duration / SECONDS_AN_EFFECT] { openChest(id, entry, scale); });
        delay += duration;
    }
    _show = after(delay, [this, stickers, leadsHome] {
        const auto openPacks = [stickers] { Rewarder::showRewardPopups(stickers); };
        if (leadsHome && !stickers.empty()) once(bus(), NotificationType::MAP_READY, openPacks);
        bus().send(NotificationType::REWARD_ANIMATION_FINISHED);
        if (!leadsHome) openPacks();
    });
}

// ---- the end of a contest ----

std::optional<EventRewardManager::FinalResult> EventRewardManager::finalResultOf(const EventDef& event) {
    std::optional<FinalResult> result =
        event.isWeekendLeague() ? resultOfTheLeague(event) : resultOfTheContest(event);
    // Only an unpaid prize is validated: once it is paid, the player may have no room to get it again.
    const std::vector<rt::Value> paid = event.progress().endingPaid;
    const RewardGeneralSystem& system = Singleton::rewardGeneralSystem();
    if (result && paid.empty()) result->rewards = system.validateRewardFromRewards(result->rewards);
    if (!result || paid.empty() || !system.isClaimed(finalClaimOf(event.id))) return result;
    result->rewards.clear();
    std::ranges::transform(paid, std::back_inserter(result->rewards), &RewardDef::fromJSONObject);
    return result;
}

std::string_view EventRewardManager::eventOfClaim(std::string_view key) {
    if (!key.starts_with(CLAIMS)) return {};
    return key.substr(CLAIMS.size(), key.rfind('/') - CLAIMS.size());
}

bool EventRewardManager::payEnding(const EventDef& event) {
    RewardGeneralSystem& system = Singleton::rewardGeneralSystem();
    const std::string key = finalClaimOf(event.id);
    if (!event.standings() || system.isClaimed(key)) return true;
    const std::optional<FinalResult> result = finalResultOf(event);
    if (!result) return false;
    const std::vector<rt::Value> earlier = event.progress().endingPaid;
    const Rewards due = earlier.empty() ? result->rewards : withoutThose(earlier, result->rewards);
    const auto granted = system.claim(key, due, event.id);
    Progress::edit(event.id, [&](Progress& progress) {
        std::ranges::transform(due, std::back_inserter(progress.endingPaid), &RewardDef::toJSONObject);
        if (result->round)
            progress.claimedGoals.push_back(std::string("round_").append(std::to_string(*result->round)));
    });
    const bool isARace = event.type == EVENT_TYPE_LEADERBOARD_FIRST;
    UnseenPrizes::add({key, isARace ? "event_dizzyoff_board_youfirst" : event.title, event.id,
                       granted.value_or(Rewards())});
    if (event.pvp) Singleton::trackingManager().highRollersEventEnd(event, result->rank, result->score);
    return true;
}

void EventRewardManager::showEnding(const EventDef& event, RewardShow show) {
    UnseenPrizes::show(finalClaimOf(event.id), std::move(show));
    noteEndingAsShown(event);
}

void EventRewardManager::noteEndingAsShown(const EventDef& event) {
    const bool isPaid = Singleton::rewardGeneralSystem().isClaimed(finalClaimOf(event.id));
    if (!isPaid && !isDecided(event)) return;  // the event has not ended after all
    Contests::instance().processFinalRewards(event);
    Progress::edit(event.id, [](Progress& progress) { progress.shownCompleted = true; });
}

void EventRewardManager::takeBackEnding(const EventDef& event) {
    for (const EventDef& part : event.subEvents()) takeBackEnding(part);
    if (isDecided(event)) return;
    const std::string key = finalClaimOf(event.id);
    const bool isClaimed = Singleton::rewardGeneralSystem().isClaimed(key);
    // Keeps a team's unclaimed result: it may be that of a finished round, whose prize is still to be paid.
    if (isClaimed || !event.tvt) Contests::instance().forgetResult(event);
    Progress progress = event.progress();
    const bool isWon = !event.winstreak && progress.completedGoals.size() >= event.getGoals().size();
    if (!event.tvt && progress.completed && !isWon) {
        progress.completed = false;
        progress.save();
    }
    if (!isClaimed) return;
    Singleton::rewardGeneralSystem().forgetClaims([&key](std::string_view claim) { return claim == key; });
    progress.shownCompleted = false;
    std::erase(progress.claimedGoals, Contests::markOfTheEnd(event));
    const auto& rounds = event.roundsModule;
    if (event.tvt && rounds && EventClock::now() >= rounds->getRoundEndTime(rounds->previousRound())) {
        // The final prize has paid for the round that is over, so that round is marked as paid.
        Singleton::rewardGeneralSystem().claim(TeamVsTeamFlowManager::claimOfTheRound(event), {}, event.id);
        progress.endingPaid.clear();
    }
    progress.save();
}

}  // namespace game
