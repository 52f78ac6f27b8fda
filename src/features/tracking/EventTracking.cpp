#include "features/events/EventManager.h"
#include "features/events/race/RaceEventTracking.h"
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsHooks.h"
#include "services/analytics/TrackingManager.h"

namespace game {

using namespace AnalyticsHooks;
using rt::Value;

namespace {

using Member = TrackedTeams::Member;

Value aboutEvent(const std::string& id) {
    return Value::object({{"event_id", "event"}, {"task_id", id}});
}

bool isBot(const Member& member) {
    return member.id.find("BOT") != std::string::npos;
}

struct Team {
    explicit Team(const std::vector<Member>& members) {
        for (const Member& member : members) (isBot(member) ? scoreByBots : scoreByPlayers) += member.score;
        if (!members.empty())
            shareOfPlayers = 1 - double(std::ranges::count_if(members, isBot)) / double(members.size());
    }
    double score() const { return scoreByBots + scoreByPlayers; }

    double scoreByBots = 0, scoreByPlayers = 0, shareOfPlayers = 0;
};

}  // namespace

void TrackingManager::addActiveEvents(Map& values) {
    Value events = Value::array();
    for (const EventDef& event : Singleton::eventManager().getActiveEvents())
        if (!event.expired) events.add(event.getTrackingData());
    if (const Value race = RaceEventTracking::activeRace(); race.isObject()) events.add(race);
    values.set("activeEvents", events);
}

void TrackingManager::eventStarted(const EventDef& event) {
    pushToTrackingLib(
        TASK_START,
        aboutEvent(event.id).set("task_req_qty", event.getGoals().size()).set("level_cd", levelCd()));
}

void TrackingManager::eventGoalCompleted(const EventDef& event, Text goalId) {
    const std::size_t goals = event.getGoals().size(), completed = event.progress().completedGoals.size();
    Map map = aboutEvent(event.id).set("sub_event_id", goalId).set("level_cd", levelCd());
    pushToTrackingLib(
        TASK_UPDATE,
        map.set("task_req_qty", goals).set("comp_rate", share(double(completed), double(goals))));
}

void TrackingManager::eocRewardsReceived(const EventGoalDef& goal, Text eventId) {
    for (const RewardDef& reward : goal.rewards)
        pushValidated(GAME_BONUS, Map::object({{"event_id", "eoc_event"},
                                               {"reward_type", reward.name},
                                               {"reward_amount", reward.amount},
                                               {"source", eventId}}));
}

void TrackingManager::highRollersEventEnd(const EventDef& event, int userRank, int userScore) {
    pushToTrackingLib(TASK_UPDATE, aboutEvent(event.id).set("score", userScore).set("rank", userRank + 1));
}

void TrackingManager::teamPicked(const EventDef& event, Text teamId, const TrackedTeams& teams) {
    pushToTrackingLib(TASK_UPDATE, aboutEvent(event.id)
                                       .set("level_cd", levelCd())
                                       .set("sub_event_id", teamId)
                                       .set("team_id", teams.groupId));
}

void TrackingManager::teamProgress(const UserEventProgressVO& progress, const TrackedTeams& teams) {
    if (!Singleton::eventManager().getActiveEventById(progress.id)) return;
    const Team mine(teams.mine);
    Map map = aboutEvent(progress.id).set("level_cd", levelCd());
    if (progress.currentProgress > -1) map.set("levels_played", progress.currentProgress);
    if (progress.tvtScore != 0) map.set("event_score", progress.tvtScore);
    taskUpdate(map.set("score_by_bots", mine.scoreByBots).set("score_by_players", mine.scoreByPlayers));
}

void TrackingManager::tvtRoundEnded(const UserEventProgressVO& progress, const TrackedTeams& teams) {
    if (!Singleton::eventManager().getActiveEventById(progress.id)) return;
    const Team mine(teams.mine), theirs(teams.theirs);
    Map map = Map::object({{"event_id", progress.id},
                           {"event_round", teams.currentRound},
                           {"team_id", teams.groupId},
                           {"rank", teams.rank},
                           {"my_team_average_players", mine.shareOfPlayers},
                           {"opponent_team_average_players", theirs.shareOfPlayers}});
    if (!teams.mine.empty() && isBot(teams.mine.front())) map.set("top_one_id", teams.mine.front().score);
    if (mine.score() != theirs.score())
        map.set("sub_event_type_id",
                mine.score() < theirs.score() ? "pvp_event_end_lose" : "pvp_event_end_win");
    pushToTrackingLib(GAME_END, withActiveEvents(map));
}

}  // namespace game
