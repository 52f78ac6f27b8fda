#include "features/events/activation/FeaturesActivator.h"

namespace game {

// In the order in which they start.
std::vector<rt::Ref<IFeatureActivator>> FeaturesActivator::getFeatures() const {
    return {};
}

void FeaturesActivator::loadFeatures() {
    for (rt::Ref<IFeatureActivator>& feature : getFeatures())
        if (feature->isActive()) {
            feature->load();
            _loaded.push_back(std::move(feature));
        }
}

}  // namespace game
