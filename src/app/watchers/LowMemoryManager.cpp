#include "app/watchers/LowMemoryManager.h"

#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "services/device/VantorMobileWrapper.h"

namespace game {
namespace {

constexpr rt::Milliseconds QUIET_TIME = 60'000;

}  // namespace

void LowMemoryManager::registerWarningEvent() {
    on(Singleton::vantorMobile(), VantorMobileWrapper::EVENT_LOW_MEMORY_WARNING,
       [this] { onLowMemoryWarning(); });
}

void LowMemoryManager::onLowMemoryWarning() {
    const rt::Milliseconds now = rt::sinceStart();
    if (now < _lastCleanup + QUIET_TIME) return;
    _lastCleanup = now;

    Singleton::trackingManager().lowMemory(++Singleton::gameConfig().lowMemoryWarningCount);
    Singleton::devicePerformanceCapabilities().LOW_MEMORY = true;
    Singleton::devicePerformanceCapabilities().PARTICLES_ENABLED = false;
}

}  // namespace game
