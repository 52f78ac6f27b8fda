// Everything that the quests need to know about live events.
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/quests/GenericQuestManager.h"
#include "services/SessionFlagsVO.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

#include <algorithm>

namespace game {
namespace {

using namespace EventTypes;
using rt::Value;

constexpr std::string_view LEAGUE_QUEST = "weekendLeagueQuest";

EventManager& events() {
    return Singleton::eventManager();
}

bool isCurrentGoal(const EventDef& map, int level) {
    const auto node = std::size_t(map.progress().currentProgress);
    return map.minimap && node < map.getGoals().size() && map.getGoals()[node].level == level;
}

bool isOutOfTheLeague() {
    const EventDef* league =
        events().getActiveEvent(EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_SUBTYPE_WEEKEND_LEAGUE);
    return league && league->pvp && league->pvp->user && league->pvp->user->weekendLeagueDisqualified;
}

}  // namespace

// ---- requirements ----

bool Requirement::isLevelValid(int level) const {
    const User& user = Singleton::user();
    const LevelDef* played = BootstrapConfig::getLevelDictionary().find(level);
    if (!played || (_def.id == LEAGUE_QUEST && isOutOfTheLeague())) return false;

    const std::string& flow = Singleton::sessionFlags().minimapCurrentFlow;
    const EventDef* map = events().getActiveEventById(flow);
    const EventDef* ground = map ? map : events().getActiveEventById(played->source);
    if (_def.progression && level < user.unlockedLevelId() && !user.isUserAtEOC())
        return map && isCurrentGoal(*map, level);
    if (ground && ground->kind().hasNodes()) return false;  // on a trail or on Market Day

    const std::string& onlyIn = _def.miniMapRestricted;
    const bool isOffTheMainMap = !flow.empty() || !played->source.empty();
    const bool isElsewhere = !onlyIn.empty() && onlyIn != played->source && onlyIn != flow;
    if (!isElsewhere && !(_def.mapOnly && isOffTheMainMap)) return true;

    return ground && ground->composite && std::ranges::count(ground->composite->eventsIds, onlyIn);
}

double Requirement::pointsForANewLevel() {
    const EventDef* contest = events().getActiveEvent(EVENT_TYPE_PLAYER_VS_PLAYER);
    if (!contest || !contest->collection || contest->collection->pointSystem.empty()) return 1;
    const std::vector<double>& points = contest->collection->pointSystem;
    return points[std::size_t(std::clamp(contest->progress().currentPointSystem, 0, int(points.size()) - 1))];
}

std::optional<int> Requirement::triesInItsEvent(int level) {
    const LevelDef* def = BootstrapConfig::getLevelDictionary().find(level);
    if (!def || def->source.empty()) return std::nullopt;
    return UserEventProgressVO::of(def->source).levelTries[level];
}

void Quest::publishBoosts() {
    events().syncSocialData();
}

// ---- the manager ----

// Restores the saved quests of live events. An event registers its quest again when it becomes active.
void GenericQuestManager::restoreEventQuests() {
    const Value saved = Singleton::user().eventQuests();
    for (const auto& [id, record] : saved.members()) {
        const EventDef* event = events().getEvent(id);
        if (!event || !event->getQuestObject().isObject() || record.empty() || _eventQuests.contains(id))
            continue;
        const QuestVO def = QuestVO::from(event->getQuestObject());
        if (def.episode_num > Singleton::user().currentMaxEpisode()) continue;
        const auto quest = rt::make<Quest>(def);
        quest->loadFromSave(record);
        _eventQuests[id] = quest;
    }
}

void GenericQuestManager::addEventQuest(Text id, const QuestVO& def) {
    const auto quest = rt::make<Quest>(def);
    const EventDef* event = events().getEvent(id);
    const UserEventProgressVO progress = UserEventProgressVO::of(id);
    if (Requirement* requirement = quest->requirement()) {
        const bool hasRivals = event && event->fakePvp;
        if (!hasRivals && event && event->collection && event->collection->loadFromSavedData)
            requirement->loadFromSave(Singleton::user().eventQuests()[id]["requirement"]);
        requirement->setCount(hasRivals ? progress.pvpScore : progress.collectionScore);
    }
    _eventQuests[id] = quest;
    _questsDefs.push_back(def);
    quest->setBoostEndTime(Value(progress.questBoostEndTime).toInt64());
}

// An event's quest may count other things than levels, such as opened boxes. The event then treats each of
// them like a won level.
void GenericQuestManager::matchLiveEvents(const QuestTrackers& trackers) {
    std::vector<std::string> wins;
    for (const EventDef& event : events().getActiveEvents()) {
        const Value& quest = event.getQuestObject();
        for (const QuestTracker& tracker : trackers)
            if (quest["quest_type"] == tracker.questType && quest["target"] == tracker.objectType &&
                !events().isEventComplete(event))
                wins.push_back(event.id);
    }
    for (const std::string& id : wins)
        if (const EventDef* event = events().getActiveEventById(id))
            event->onLevelWin(Singleton::user().unlockedLevelId(), "");
}

}  // namespace game
