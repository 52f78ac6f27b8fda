// When there is a race
//
// A race runs in a window of the configuration, its instance, for players who are far enough. It is *in
// progress* from the first arrival at home within that window until the last round is over, which may be some
// time after the window: a round that was begun can be finished, and offline too.
//
//     if (RaceEventSetup::isActive()) ...
//     const std::optional<RaceEventInstanceVO> instance =
//     RaceEventSetup().getInstanceFinder().getActiveEventInstance();
#pragma once
#include "features/events/activation/BaseActivator.h"
#include "features/events/race/RaceConfig.h"
#include "features/events/race/RaceEventPersistence.h"

namespace game {

class RaceEventInstanceFinder {
public:
    using Instance = std::optional<RaceEventInstanceVO>;

    RaceEventInstanceFinder(std::vector<RaceEventInstanceVO> instances, const RaceEventPersistence& race,
                            const ITimeProvider& time, const IUserLevelProvider& level)
        : _instances(std::move(instances)), _race(race), _time(time), _level(level) {}

    Instance getActiveEventInstance() const;        // that of the race in progress, else the one below
    Instance getActiveConfigEventInstance() const;  // one whose window is open to the player now
    Instance getEventInstanceWithId(int eventId) const;
    bool isInWindow(const RaceEventInstanceVO&) const;

private:
    std::vector<RaceEventInstanceVO> _instances;
    const RaceEventPersistence& _race;
    const ITimeProvider& _time;
    const IUserLevelProvider& _level;
};

class AlreadyInProgressRequirement : public IRequirement {
public:
    AlreadyInProgressRequirement(const RaceEventPersistence& race, RaceEventInstanceFinder finder,
                                 std::optional<double> maxOvertime, const ITimeProvider& time = DEVICE_TIME)
        : _race(race), _finder(std::move(finder)), _maxOvertime(maxOvertime), _time(time) {}
    RequirementResult evaluate() const override;

private:
    const RaceEventPersistence& _race;
    RaceEventInstanceFinder _finder;
    std::optional<double> _maxOvertime;
    const ITimeProvider& _time;
};

class IsEventInstanceActiveInConfigRequirement : public IRequirement {
public:
    explicit IsEventInstanceActiveInConfigRequirement(RaceEventInstanceFinder finder)
        : _finder(std::move(finder)) {}
    RequirementResult evaluate() const override {
        return continueIf(_finder.getActiveConfigEventInstance().has_value());
    }

private:
    RaceEventInstanceFinder _finder;
};

// Puts the race in progress once the player is home.
class RaceEventActivator : public BaseActivator {
public:
    RaceEventActivator(Requirements requirements, const IAssetLoaderProvider* loader,
                       std::vector<std::string> assetsToLoad, RaceEventPersistence& race,
                       RaceEventInstanceFinder finder)
        : BaseActivator(std::move(requirements), loader, std::move(assetsToLoad)), _race(race),
          _finder(std::move(finder)) {}
    void init() override;

private:
    void makeWayForTheNext();

    RaceEventPersistence& _race;
    RaceEventInstanceFinder _finder;
};

class RaceEventSetup {
public:
    RaceEventSetup();
    rt::Ref<IFeatureActivator> createActivator(const IAssetLoaderProvider* loader = nullptr) const;
    const RaceEventInstanceFinder& getInstanceFinder() const { return _finder; }

    static bool isActive() { return RaceEventSetup().createActivator()->isActive(); }
    static bool isActiveAndLoaded();  // one that begins while the player is at home has no pictures yet
    void onLevelWin() const;          // moves the player on, up to the finish
    bool canBeginARound() const;      // false in extra time, when only the last one may be finished
    bool isDecided() const;           // the player or three rivals have finished; the result is not shown yet
    void settleAForgottenRace();      // pays a won race that no badge or popup leads to any more

private:
    int levelsToGo() const;  // 0 if no race is configured

    RaceEventPersistence& _race;
    RaceEventInstanceFinder _finder;
};

}  // namespace game
