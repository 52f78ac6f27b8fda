#pragma once
#include "features/events/activation/Requirements.h"
#include "runtime/core/Object.h"

namespace game {

class IFeatureActivator : public rt::Object {
public:
    virtual bool isActive() const = 0;  // checked at each call
    virtual void load() = 0;            // adds its scenes to the next load of the home page
    virtual void onLoadFinish() = 0;
    virtual void init() = 0;
    virtual void dispose() = 0;
};

// Switches one feature on. A subclass defines in `init` what the feature does when the player is at home.
class BaseActivator : public IFeatureActivator {
public:
    // Without a loader, only `isActive` may be called.
    BaseActivator(Requirements requirements, const IAssetLoaderProvider* loader,
                  std::vector<std::string> assetsToLoad)
        : _requirements(std::move(requirements)), _loader(loader), _assetsToLoad(std::move(assetsToLoad)) {}

    bool isActive() const override;  // the first TRUE or FALSE among the requirements decides
    void load() override;
    void onLoadFinish() override;
    void init() override {}
    void dispose() override {}

private:
    Requirements _requirements;
    const IAssetLoaderProvider* _loader;
    std::vector<std::string> _assetsToLoad;
};

}  // namespace game
