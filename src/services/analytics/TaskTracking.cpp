// Reports how tasks, such as quests, start, progress and end. Reports that need a feature's data are in
// features/tracking.
#include "runtime/clock/TimeSource.h"
#include "services/analytics/AnalyticsHooks.h"
#include "services/analytics/Logging.h"
#include "services/analytics/TrackingManager.h"

namespace game {

using namespace AnalyticsHooks;
using rt::Value;

namespace {

std::int64_t millisecondsSince(std::int64_t time) {
    return rt::now() - time;
}

Value aboutQuest(const TrackedQuest& quest) {
    return Value::object({{"event_id", "quest"}, {"task_id", quest.id}, {"task_req_qty", quest.target}});
}

Value aboutStory(const std::string& narrativeId, int cost) {
    return Value::object({{"event_id", "narrative"},
                          {"sub_event_id", narrativeId},
                          {"current_narrative", narrativeId},
                          {"task_id", "narrative"},
                          {"task_req_qty", cost}});
}

}  // namespace

std::string TrackedSeason::getNarrativeId() const {
    const Chapter &inEpisode = episodes.at(episode), &inScene = inEpisode.inside.at(scene);
    return id + "_" + inEpisode.id + "_" + inScene.id + "_" + inScene.inside.at(part).id;
}

std::string TrackedSeason::getNextNarrativeId() const {
    const Chapter &inEpisode = episodes.at(episode), &inScene = inEpisode.inside.at(scene);
    if (part + 1 < inScene.inside.size())
        return id + "_" + inEpisode.id + "_" + inScene.id + "_" + inScene.inside[part + 1].id;
    if (scene + 1 < inEpisode.inside.size())
        return id + "_" + inEpisode.id + "_" + inEpisode.inside[scene + 1].id + "_1";
    if (episode + 1 < episodes.size()) return id + "_" + episodes[episode + 1].id + "_1_1";
    Logging::logToKibana({"[TrackingManager] Warning: getNarrativeId out of index for season " + id +
                          ". Tried to access to " + std::to_string(episode + 1) + "_" +
                          std::to_string(scene + 1) + "_" + std::to_string(part + 1)});
    return {};
}

void TrackingManager::taskStart(Map map) {
    pushAndFlush(TASK_START, map.set("level_cd", levelCd()));
}

void TrackingManager::taskUpdate(Map map) {
    pushAndFlush(TASK_UPDATE, map);
}

void TrackingManager::taskEnd(Map map) {
    pushAndFlush(TASK_END, map.set("level_cd", levelCd()));
}

void TrackingManager::rateStart(Map map) {
    pushToTrackingLib(TASK_START, map.set("level_cd", levelCd()));
}

void TrackingManager::ratingUpdate(Map map) {
    pushToTrackingLib(TASK_UPDATE, map);
}

void TrackingManager::dioramaRevampStart(Map map) {
    pushAndFlush(TASK_START, map);
}

void TrackingManager::eocUserRank(int userRank, int userScore, bool endOfRound) {
    Map map = Map::object({{"event_id", "eoc_event"}, {"score", userScore}, {"rank", userRank + 1}});
    if (endOfRound) map.set("sub_event_id", "eoc_event_end");
    pushToTrackingLib(TASK_UPDATE, map);
}

void TrackingManager::questStart(const TrackedQuest& quest) {
    taskStart(aboutQuest(quest));
}

void TrackingManager::questProgress(const TrackedQuest& quest) {
    Map map = aboutQuest(quest).set("level_cd", levelCd()).set("comp_rate", quest.progress * 100);
    if (quest.progress >= 1) map.set("tot_time", double(millisecondsSince(quest.logStartTime)) / 1000);
    taskUpdate(map);
}

void TrackingManager::narrativeStart(const TrackedSeason& season) {
    taskStart(aboutStory(season.getNarrativeId(), 0));
}

void TrackingManager::narrativeProgress(const TrackedSeason& season, int ctaCost) {
    Map map = aboutStory(season.getNextNarrativeId(), ctaCost).set("level_cd", levelCd());
    map.set("tot_time", millisecondsSince(season.startTime)).set("comp_rate", season.completePercent);
    taskUpdate(map.set("has_read_before", season.timesCompleted));
}

void TrackingManager::heistStart(bool isFree) {
    taskStart(Map::object({{"event_id", "heist"}, {"task_req_qty", isFree ? 0 : 1}, {"task_id", "heist"}}));
}

void TrackingManager::heistProgress(const Value& data) {
    taskUpdate(Map::object({{"event_id", "heist"},
                            {"task_id", "heist"},
                            {"sub_event_id", data["floor"]},
                            {"tot_time", data["totalTime"]},
                            {"task_req_qty", data["coinsSpend"]},
                            {"comp_rate", share(data["floor"].toDouble(), data["maxFloor"].toDouble())},
                            {"result_type", data["lose"].toBool() ? "lose" : "win"},
                            {"level_cd", levelCd()}}));
}

}  // namespace game
