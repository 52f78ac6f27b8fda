#include "features/events/race/RaceEventSetup.h"

#include "features/events/race/RaceEventRewardsController.h"
#include "features/events/race/RaceRound.h"
#include "features/loading/OnDemandLoaderController.h"

namespace game {

using Instance = RaceEventInstanceFinder::Instance;

Instance RaceEventInstanceFinder::getActiveEventInstance() const {
    if (_race.isInProgress())
        if (const Instance own = getEventInstanceWithId(_race.getRaceEventId())) return own;
    return getActiveConfigEventInstance();
}

Instance RaceEventInstanceFinder::getActiveConfigEventInstance() const {
    const int level = _level.getUserCurrentLevel();
    for (const RaceEventInstanceVO& instance : _instances)
        if (isInWindow(instance) && level >= instance.minLevel) return instance;
    return {};
}

Instance RaceEventInstanceFinder::getEventInstanceWithId(int eventId) const {
    const auto found = std::ranges::find(_instances, eventId, &RaceEventInstanceVO::id);
    return found == _instances.end() ? Instance() : *found;
}

bool RaceEventInstanceFinder::isInWindow(const RaceEventInstanceVO& instance) const {
    const auto now = double(_time.getTime());
    return instance.startTime <= now && now < instance.endTime;
}

RequirementResult AlreadyInProgressRequirement::evaluate() const {
    if (!_race.isInProgress() || !_maxOvertime) return RequirementResult::CONTINUE;
    const Instance own = _finder.getEventInstanceWithId(_race.getRaceEventId());
    return own && own->endTime + *_maxOvertime > double(_time.getTime()) ? RequirementResult::TRUE
                                                                         : RequirementResult::CONTINUE;
}

void RaceEventActivator::init() {
    makeWayForTheNext();
    if (const Instance instance = _finder.getActiveEventInstance()) _race.setRaceEventId(instance->id);
}

// Clears the old race for a new one, if the old window is over and no round is open.
void RaceEventActivator::makeWayForTheNext() {
    if (!_race.isInProgress() || _race.isRoundActive()) return;
    const Instance next = _finder.getActiveConfigEventInstance();
    const Instance own = _finder.getEventInstanceWithId(_race.getRaceEventId());
    if (next && !(own && _finder.isInWindow(*own))) _race.clearRaceEvent();
}

RaceEventSetup::RaceEventSetup()
    : _race(RaceEventPersistence::getInstance()),
      _finder(RaceEventLiveConfigVO::get()->instances, _race, DEVICE_TIME, USER_LEVEL) {}

rt::Ref<IFeatureActivator> RaceEventSetup::createActivator(const IAssetLoaderProvider* loader) const {
    const Config<RaceEventConfigVO> config = RaceEventConfigVO::get();
    Requirements requirements;
    requirements.push_back(std::make_unique<ConfigEnabledRequirement>(*config));
    requirements.push_back(std::make_unique<IsDLCDownloadedRequirement>(DOWNLOADS, config->dlcAssets));
    requirements.push_back(
        std::make_unique<AlreadyInProgressRequirement>(_race, _finder, config->maxOvertime));
    requirements.push_back(std::make_unique<IsNetworkAvailableRequirement>(NETWORK));
    requirements.push_back(std::make_unique<IsEventInstanceActiveInConfigRequirement>(_finder));

    std::vector<std::string> scenes = config->assets;
    scenes.insert(scenes.end(), config->dlcAssets.begin(), config->dlcAssets.end());
    return rt::make<RaceEventActivator>(std::move(requirements), loader, std::move(scenes), _race, _finder);
}

bool RaceEventSetup::isActiveAndLoaded() {
    return isActive() &&
           Singleton::onDemandLoaderController().isSceneLoaded(RaceEventConfigVO::get()->assets);
}

int RaceEventSetup::levelsToGo() const {
    const Instance instance = _finder.getActiveEventInstance();
    return instance ? instance->amountOfLevels - _race.getUserLevelsBeaten() : 0;
}

void RaceEventSetup::onLevelWin() const {
    if (!_race.isInProgress() || !_race.isRoundActive() || levelsToGo() <= 0) return;
    _race.setUserLevelsBeaten(_race.getUserLevelsBeaten() + 1);
    if (levelsToGo() <= 0) _race.noteAllLevelsWon();
}

bool RaceEventSetup::canBeginARound() const {
    const Instance instance = _finder.getActiveEventInstance();
    return instance && _finder.isInWindow(*instance) && !_race.isRoundActive();
}

bool RaceEventSetup::isDecided() const {
    if (!_race.isInProgress() || !_race.isRoundActive()) return false;
    const double passed = double(DEVICE_TIME.getTime()) - _race.getRaceRoundInfo().startTime;
    return levelsToGo() <= 0 || std::ranges::count_if(_race.getBots(), [passed](const RaceBotVO& rival) {
                                    return rival.duration <= passed;
                                }) >= RaceEventConst::PODIUM_SIZE;
}

// The race may no longer be configured, but its record is enough to rank the racers.
void RaceEventSetup::settleAForgottenRace() {
    static const struct : IBotCreator {
        std::vector<RaceBotVO> getBots() const override { return {}; }
    } NOBODY_NEW;
    static const struct : INetworkProvider {
        bool isNetworkAvailable() const override { return true; }
    } WITH_OR_WITHOUT_A_NETWORK;
    if (!_race.isRoundActive() || !_race.hasWonAllLevels() || isActive()) return;
    RaceRoundWithBots round(_race, NOBODY_NEW, {}, {.amountOfLevels = _race.getUserLevelsBeaten()},
                            DEVICE_TIME, WITH_OR_WITHOUT_A_NETWORK);
    round.updateProgress();
    RaceEventRewardsController().payRace(round.getPlayerPosition());
    _race.clearRaceEvent();
}

}  // namespace game
