#include "features/events/maps/EventMiniMapDef.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/territory/TerritoryEventLevelFlowManager.h"
#include "services/SessionFlagsVO.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

#include <numeric>

namespace game {
namespace {

using namespace EventTypes;

// The stops of a trail are its goals, and have no amount. The goals of a map with a rival count nodes.
double nodesAfterAWin(const EventDef& event) {
    return TerritoryEventLevelFlowManager::nodeCountAfterAWin(event.progress());
}

double firefliesAfterAWin(const EventDef& event) {
    if (!event.pointCollector) return 0;
    EventPointCollectorDef pot = *event.pointCollector;
    pot.applyPoints({.flow = event.id});
    return event.progress().count + pot.totalPoints;
}

const EventKinds::Entry TRAILS{
    EVENT_TYPE_LIMITED_TIME_MINIMAP,
    {.road = EventKind::Trail, .countAfterAWin = nodesAfterAWin, .open = [](const EventDef& event) {
         Singleton::eventManager().mapFlowOf(event).showMapPopup();
     }}};
const EventKinds::Entry JARS{
    EVENT_TYPE_COLLECT_POINTS,
    {.road = EventKind::Run, .countAfterAWin = firefliesAfterAWin, .home = "MinimapPointsPopup"}};

const std::string& mapFlow() {
    return Singleton::sessionFlags().minimapCurrentFlow;
}

}  // namespace

void validateGoalRewards(std::vector<EventGoalDef>& goals, std::string& mask) {
    if (goals.empty()) return;
    const RewardGeneralSystem& system = Singleton::rewardGeneralSystem();
    const std::string now = system.getCacheMask();
    if (std::exchange(mask, now) == now) return;
    for (EventGoalDef& goal : goals) {
        if (goal.written.empty()) goal.written = goal.rewards;
        goal.rewards = system.validateRewardFromRewards(goal.written, Rewarder::SRC_EVENT);
    }
}

void EventMiniMapDef::setGoals(const EventDef& event) {
    if (goalsAmount.empty()) return;
    const double length = event.endTime - event.startTime;
    const double turns = baseTime && length > 0 ? std::ceil((event.startTime - *baseTime) / length) : 1;
    const auto block = std::ptrdiff_t(std::fmod(std::max(turns, 1.0), double(goalsAmount.size())));
    const auto place = [this](std::ptrdiff_t blocks) {
        const int before = std::reduce(goalsAmount.begin(), goalsAmount.begin() + blocks);
        return goals.begin() + std::clamp(before, 0, int(goals.size()));
    };
    goals = std::vector(place(block), std::max(place(block), place(block + 1)));
    goalsAmount.clear();
}

const std::vector<EventGoalDef>& EventMiniMapDef::parsedGoals() const {
    validateGoalRewards(goals, _cacheMask);
    return goals;
}

int EventMiniMapDef::rerunOffset(const Progress& progress) const {
    return progress.currentProgress >= rerunLevel ? rerunLevel : 0;
}

bool EventMiniMapDef::earnsKeys() const {
    return currency == EventManager::CURRENCY_TYPE_KEY && mapFlow().empty();
}

bool EventMiniMapDef::isLevelValid(const EventDef& event, const Progress&, const PlayedLevel&) const {
    return mapFlow() == event.id || earnsKeys();
}

bool EventMiniMapDef::onLevelWin(const EventDef& event, Progress& progress, const PlayedLevel& level) const {
    if (earnsKeys()) {
        User& user = Singleton::user();
        user.setKeyLevelValue(RoundRecord::current().mapLevel(), user.getLevelStars(level.id), event.id);
        progress.keys = user.getKeyTotalAmount(event.id);
        return true;
    }
    if (event.kind().isForTeams()) progress.tvtScore += getScoreFromMiniMap(level.id);
    if (!levelBank.empty()) MinimapEventLevelFlowManager::remember(progress, level.id);
    Singleton::eventManager().mapFlowOf(event).completeGoals(event, progress);
    progress.checkForHardClose = true;
    return true;
}

bool EventMiniMapDef::onWinGrown(const EventDef& event, Progress& progress, const PlayedLevel& level) const {
    const int before = progress.keys;  // the bonus may still add stars; each is a key
    return earnsKeys() && onLevelWin(event, progress, level) && progress.keys != before;
}

bool EventMiniMapDef::onLevelFail(const EventDef& event, Progress& progress, const PlayedLevel& level) const {
    if (mapFlow() != event.id) return false;
    const bool atHardNode = !hardLevels.empty() && event.isHardNode(level.id);
    if (atHardNode) {
        Singleton::eventManager().setHardLevel(event, EventManager::HardNode::Move);
        progress.eventModPosition = event.progress().eventModPosition;
    }
    if (!saveProgress) {
        progress.currentProgress = 0;
        progress.shownEventCheckLevels.clear();
        ++progress.totalResets;
    }
    const bool forATeam = event.kind().isForTeams();
    if (forATeam) {
        progress.claimedGoals.clear();
        progress.completedGoals.clear();
    }
    return atHardNode || !saveProgress || forATeam;
}

double EventMiniMapDef::getScoreFromMiniMap(int levelId) const {
    double score = 0;
    for (const EventGoalDef& goal : goals) {
        const auto points = std::ranges::find_if(goal.rewards, [](const RewardDef& reward) {
            return reward.type == Rewarder::REWARD_TEAM_VS_TEAM_POINTS;
        });
        if (goal.level == levelId && points != goal.rewards.end()) score = points->amount;
    }
    return score;
}

const rt::FieldList& EventMiniMapDef::fields() {
    using R = EventMiniMapDef;
    static const rt::FieldList list{{"goals", &R::goals},
                                    {"dispLayout", &R::dispLayout},
                                    {"currency", &R::currency},
                                    {"keysStoreObject", &R::keysStoreObject},
                                    {"saveProgress", &R::saveProgress},
                                    {"rerunLevel", &R::rerunLevel},
                                    {"mapAssetRerun", &R::mapAssetRerun},
                                    {"replayableNodes", &R::replayableNodes},
                                    {"hardLevels", &R::hardLevels},
                                    {"hardLevelsLevel", &R::hardLevelsLevel},
                                    {"linkedMapLayout", &R::linkedMapLayout},
                                    {"mapLinks", &R::mapLinks},
                                    {"mapLinkAmounts", &R::mapLinkAmounts},
                                    {"majorCollections", &R::majorCollections},
                                    {"nodeCovering", &R::nodeCovering},
                                    {"nodeCleanItem", &R::nodeCleanItem},
                                    {"nodeKeyImage", &R::nodeKeyImage},
                                    {"unlockAnimation", &R::unlockAnimation},
                                    {"unlockHoleImage", &R::unlockHoleImage},
                                    {"grassCovering01", &R::grassCovering01},
                                    {"grassCovering02", &R::grassCovering02},
                                    {"grassCovering03", &R::grassCovering03},
                                    {"baseTime", &R::baseTime},
                                    {"goalsAmount", &R::goalsAmount},
                                    {"levelBank", &R::levelBank},
                                    {"maxTerritoryPercentage", &R::maxTerritoryPercentage},
                                    {"territoryHardLevel", &R::territoryHardLevel},
                                    {"territoryTimes", &R::territoryTimes},
                                    {"territoryImages", &R::territoryImages},
                                    {"territoryPlayerImages", &R::territoryPlayerImages},
                                    {"territoryTexts", &R::territoryTexts},
                                    {"difficultyPercentages", &R::difficultyPercentages},
                                    {"animations", &R::animations}};
    return list;
}

}  // namespace game
