// STAND-IN
#pragma once

namespace game::FeaturesActivator {

// Neither the race nor the cascade of offers has scenes to enqueue.
inline void loadFeatures() {}

}  // namespace game::FeaturesActivator
