// The timed features of the home page: the race and the cascade of offers. Each time the player comes home,
// the active ones load together with the page, and start when it is ready. Until then, keep this object.
#pragma once
#include "features/events/activation/BaseActivator.h"

namespace game {

class FeaturesActivator : public rt::Object {
public:
    explicit FeaturesActivator(const IAssetLoaderProvider& loader) : _loader(loader) {}

    void loadFeatures();
    std::vector<rt::Ref<IFeatureActivator>> getFeatures() const;

private:
    const IAssetLoaderProvider& _loader;
    std::vector<rt::Ref<IFeatureActivator>> _loaded;
};

}  // namespace game
