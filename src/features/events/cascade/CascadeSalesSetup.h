#pragma once
#include "features/events/activation/BaseActivator.h"
#include "features/events/cascade/CascadeSalesConfig.h"

namespace game {

// Finds the run that is open to the player. If there are several, it is the first in the configuration.
class CascadeSalesInstanceFinder {
public:
    explicit CascadeSalesInstanceFinder(const ITimeProvider& time = DEVICE_TIME,
                                        const IUserLevelProvider& user = USER_LEVEL)
        : _time(time), _user(user) {}
    const CascadeSalesInstanceVO* getActiveEventInstance() const;

private:
    const ITimeProvider& _time;
    const IUserLevelProvider& _user;
};

class IsCascadeSalesInstanceActive : public IRequirement {
public:
    explicit IsCascadeSalesInstanceActive(const CascadeSalesInstanceFinder& finder) : _finder(finder) {}
    RequirementResult evaluate() const override { return continueIf(_finder.getActiveEventInstance()); }

private:
    CascadeSalesInstanceFinder _finder;
};

// Loads the player's progress when the home page is ready.
class CascadeSalesActivator : public BaseActivator {
public:
    using BaseActivator::BaseActivator;
    void init() override;
};

namespace CascadeSalesSetup {

rt::Ref<IFeatureActivator> createActivator(const IAssetLoaderProvider* = nullptr);
inline bool isActive() {
    return createActivator()->isActive();
}
bool isActiveAndLoaded();  // false for a sale that begins while home is open, as its pictures are missing
inline const CascadeSalesInstanceVO* getActiveEventInstance() {
    return CascadeSalesInstanceFinder().getActiveEventInstance();
}

}  // namespace CascadeSalesSetup

}  // namespace game
