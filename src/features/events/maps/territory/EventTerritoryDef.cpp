#include "features/events/maps/territory/EventTerritoryDef.h"

#include "data/MathUtil.h"
#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/maps/territory/TerritoryEnemyManager.h"
#include "runtime/Runtime.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/EventNotifications.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

const EventKinds::Entry MARKETS{
    EventTypes::EVENT_TYPE_TERRITORY,
    {.road = EventKind::Market,
     .countAfterAWin = [](const EventDef& event) { return event.progress().count + 1; },
     .home = "TerritoryDisplayPopup",
     .intro = "EventTerritoryIntroPopup",
     .opensByLink = true}};

// The rival and the countdown of each territory event.
class Territories : public rt::Object {
public:
    static constexpr rt::Name NAME = "Territories";
    struct Running {
        rt::Ref<TerritoryEnemyManager> rival;
        rt::Ref<TextFieldTimerUtil> countdown;
    };

    static Territories& instance() { return Singleton::service<Territories>(); }
    Running of(const std::string& eventId) const {
        const auto found = _running.find(eventId);
        return found == _running.end() ? Running() : found->second;
    }

    // All rivals have the same key in the saved data, so only the newest one is saved.
    void addRival(const EventDef& event) {
        for (const auto& [id, earlier] : _running) earlier.rival->stopSaving();
        _running[event.id].rival = rt::make<TerritoryEnemyManager>(event);
    }

    void resetValues(const EventDef& event) {
        Running& running = _running.at(event.id);
        running.rival->init();
        const auto justAfter = rt::Milliseconds(event.territory->roundEndTime(event, EventClock::now())) + 1;
        if (running.countdown) return running.countdown->setEndTime(justAfter);
        running.countdown = rt::make<TextFieldTimerUtil>(justAfter);
        on(*running.countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this, id = event.id] { endRound(id); });
    }

private:
    void endRound(const std::string& eventId) {
        const EventDef* market = Singleton::eventManager().getEvent(eventId);
        if (!market || !market->territory) return;
        // `territoryTime` is the round's end, as calculated when the round began. If the device's clock was
        // ahead at that time, the round ends later than this countdown, so the countdown starts again.
        if (EventClock::now() < market->progress().territoryTime) return resetValues(*market);
        if (EventManager::waitsForItsLevel(*market))
            return void(after(1, [this, eventId] { endRound(eventId); }));
        market->territory->onRoundEnd(*market);
    }

    std::map<std::string, Running> _running;
};

std::vector<int> withoutLevelsOf(int owner, std::vector<int> levels, const UserEventProgressVO& progress) {
    for (const rt::Value& node : progress.territoryNodes)
        if (node["owner"] == owner) std::erase(levels, node["level"].toInt());
    return levels;
}

}  // namespace

// ---- rounds ----

double EventTerritoryDef::lengthOfARound(const EventDef& event) const {
    return roundDuration > 0 ? roundDuration : std::max(event.endTime - event.startTime, 1.0);
}

int EventTerritoryDef::roundId(const EventDef& event, double time) const {
    const double played = std::min(time, event.endTime) - event.startTime;
    return played > 0 ? int(std::ceil(played / lengthOfARound(event))) : 0;
}

double EventTerritoryDef::roundEndTime(const EventDef& event, double time) const {
    return event.startTime + roundId(event, time) * lengthOfARound(event);
}

const std::vector<EventGoalDef>& EventTerritoryDef::parsedGoals(const EventDef& event) const {
    static const std::vector<EventGoalDef> NONE;
    const double setUpUntil = event.progress().territoryTime;
    const auto round = std::size_t(roundId(event, setUpUntil > 0 ? setUpUntil : EventClock::now()));
    if (round == 0 || roundGoals.empty()) return NONE;
    const std::size_t list = std::min(round, roundGoals.size()) - 1;
    validateGoalRewards(roundGoals[list], _cacheMasks[list]);
    return roundGoals[list];
}

bool EventTerritoryDef::roundCompleted(const EventDef& event) const {
    return event.progress().completedGoals.size() == parsedGoals(event).size();
}

TerritoryEnemyManager* EventTerritoryDef::enemyManager(const EventDef& event) {
    return Territories::instance().of(event.id).rival.get();
}

TextFieldTimerUtil* EventTerritoryDef::timerUtil(const EventDef& event) {
    return Territories::instance().of(event.id).countdown.get();
}

void EventTerritoryDef::init(const EventDef& event) const {
    Progress progress = event.progress();
    if (progress.territoryNodes.empty()) {
        progress.territoryNodes.assign(std::size_t(std::max(levelByMap, 0)),
                                       rt::Value::object({{"level", 0}, {"owner", OWNER_NOBODY}}));
        setLevelNodes(event, progress);
        progress.save();
    }
    if (!enemyManager(event)) Territories::instance().addRival(event);
    if (progress.territoryTime < roundEndTime(event, EventClock::now())) return onRoundEnd(event);
    Territories::instance().resetValues(event);
}

// First pays the goals that the player has reached, because the next round resets them.
void EventTerritoryDef::onRoundEnd(const EventDef& event) const {
    Singleton::eventRewardManager().settle(event);
    Progress::edit(event.id, [&](Progress& progress) {
        progress.count = 0;
        progress.claimedGoals.clear();
        progress.completedGoals.clear();
        progress.territoryTime = roundEndTime(event, EventClock::now());
        for (rt::Value& node : progress.territoryNodes) node.set("owner", OWNER_NOBODY);
        setLevelNodes(event, progress);
    });
    if (TerritoryEnemyManager* rival = enemyManager(event)) {
        rival->dispose();
        Territories::instance().resetValues(event);
    }
    bus().send(NotificationType::TERRITORY_ROUND_END);
}

// ---- levels ----

int EventTerritoryDef::getDifficultyByProgress(double count) const {
    for (const rt::Value& step : difficultyCurve.elements())
        if (step["progress"].isNumber() && step["progress"].toDouble() <= count)
            return step["difficulty"].toInt();
    return -1;
}

std::vector<int> EventTerritoryDef::getLevelsByDifficulty(const EventDef& event, int difficulty) {
    if (event.levelFiles.empty()) return {};
    std::map<int, std::vector<int>> pools;
    const rt::Value file = Singleton::bootstrapConfig().getConfigDataByName(event.levelFiles.front());
    for (const auto& [id, record] : file.members())
        if (const LevelDef* level = BootstrapConfig::getLevelDictionary().find(rt::Value(id).toInt()))
            pools[level->difficulty].push_back(level->numericId);
    const auto nearest = std::ranges::min_element(
        pools, {}, [difficulty](const auto& pool) { return std::abs(pool.first - difficulty); });
    return nearest == pools.end() ? std::vector<int>() : nearest->second;
}

// Gives a new level to each stall without an owner. A win takes all stalls with the same level, so levels
// only repeat if there are too few of this difficulty.
void EventTerritoryDef::setLevelNodes(const EventDef& event, Progress& progress) const {
    const std::vector<int> pool = getLevelsByDifficulty(event, getDifficultyByProgress(progress.count));
    if (pool.empty()) return;
    std::vector<int> candidates = withoutLevelsOf(OWNER_YOU, pool, progress);
    for (rt::Value& node : progress.territoryNodes) {
        if (node["owner"] != OWNER_NOBODY) continue;
        if (candidates.empty()) candidates = pool;
        const int level = rt::runtime().random().pick(candidates);
        node.set("level", level);
        std::erase(candidates, level);
    }
}

std::optional<int> EventTerritoryDef::getLevelForEnemy(const EventDef& event,
                                                       const Progress& progress) const {
    int special = 0;
    for (const rt::Value& step : difficultyCurve.elements())
        if (step["progress"].text() == "special") special = step["difficulty"].toInt();
    const std::vector<int> pool = getLevelsByDifficulty(event, special);
    const std::vector<int> candidates = withoutLevelsOf(OWNER_RIVAL, pool, progress);
    return rt::MathUtil::randomSelect(rt::runtime().random(), candidates.empty() ? pool : candidates);
}

int EventTerritoryDef::countOwnedBy(const Progress& progress, int owner) {
    return int(std::ranges::count_if(progress.territoryNodes,
                                     [owner](const rt::Value& node) { return node["owner"] == owner; }));
}

bool EventTerritoryDef::onLevelWin(const EventDef& event, Progress& progress,
                                   const PlayedLevel& level) const {
    if (progress.territoryRoundIndex != roundId(event, progress.territoryTime)) return false;
    ++progress.count;
    progress.roundPlayed = true;
    for (rt::Value& node : progress.territoryNodes) {
        const bool isWon = node["level"] == level.id;
        if (isWon && node["owner"] == OWNER_RIVAL) bus().send(NotificationType::STUN_ENEMY);
        if (isWon) node.set("owner", OWNER_YOU);
        node.set("recentlyClaimed", isWon);
    }
    for (const EventGoalDef& goal : parsedGoals(event)) {
        if (goal.amount > progress.count || progress.hasCompleted(goal.id)) continue;
        progress.complete(goal.id);
        Singleton::trackingManager().eventGoalCompleted(event, goal.id);
    }
    setLevelNodes(event, progress);
    return true;
}

const rt::FieldList& EventTerritoryDef::fields() {
    using R = EventTerritoryDef;
    static const rt::FieldList list{{"levelByMap", &R::levelByMap},
                                    {"imageOwnerNobody", &R::imageOwnerNobody},
                                    {"imageOwnerYou", &R::imageOwnerYou},
                                    {"imageOwnerRival", &R::imageOwnerRival},
                                    {"difficultyCurve", &R::difficultyCurve},
                                    {"offlineCaptureTime", &R::offlineCaptureTime},
                                    {"onlineCaptureTime", &R::onlineCaptureTime},
                                    {"stunDuration", &R::stunDuration},
                                    {"maxControlPercentage", &R::maxControlPercentage},
                                    {"enemyTruckSelection", &R::enemyTruckSelection},
                                    {"roundDuration", &R::roundDuration},
                                    {"roundGoals", &R::roundGoals}};
    return list;
}

}  // namespace game
