#include "features/events/activation/FeaturesActivator.h"

#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/race/RaceEventSetup.h"

namespace game {

// The features start in this order.
std::vector<rt::Ref<IFeatureActivator>> FeaturesActivator::getFeatures() const {
    return {RaceEventSetup().createActivator(&_loader), CascadeSalesSetup::createActivator(&_loader)};
}

void FeaturesActivator::loadFeatures() {
    for (rt::Ref<IFeatureActivator>& feature : getFeatures())
        if (feature->isActive()) {
            feature->load();
            _loaded.push_back(std::move(feature));
        }
}

}  // namespace game
