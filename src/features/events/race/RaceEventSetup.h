// When the race takes place
//
// A race takes place in a window of time from the configuration (an "instance"), for players who have
// unlocked its `minLevel`. It has one round after the other (RaceRound.h). It is *in progress* from the first
// arrival at home in that window until the last round is over. That may be some time after the window,
// because a round that has begun can still be finished.
//
//     if (RaceEventSetup::isActive()) ...
//     const auto instance = RaceEventSetup().getInstanceFinder().getActiveEventInstance();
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

    Instance getActiveEventInstance() const;        // the race in progress, else one whose window is open
    Instance getActiveConfigEventInstance() const;  // a race whose window is open for this player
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

// Starts the race when the player is at home.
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
    static bool isActiveAndLoaded();  // false until home has loaded the race's art
    void onLevelWin() const;          // moves the player one level forward, up to the finish
    bool canBeginARound() const;      // false during a round, and after the race's window
    bool isDecided() const;           // the round is over, but the player has not seen the result
    void settleAForgottenRace();      // pays the prize of a finished round that no badge or popup leads to

private:
    int levelsToGo() const;  // 0 if there is no race now

    RaceEventPersistence& _race;
    RaceEventInstanceFinder _finder;
};

}  // namespace game
