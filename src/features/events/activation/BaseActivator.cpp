#include "features/events/activation/BaseActivator.h"

#include "services/Singleton.h"
#include "services/bus/NotificationType.h"

namespace game {

bool BaseActivator::isActive() const {
    for (const auto& requirement : _requirements) {
        const RequirementResult result = requirement->evaluate();
        if (result != RequirementResult::CONTINUE) return result == RequirementResult::TRUE;
    }
    return true;
}

void BaseActivator::load() {
    rt::require(_loader, "a feature was loaded by an activator that can only be asked");
    _loader->load(_assetsToLoad);
    once(bus(), NotificationType::MAP_READY, [this] { onLoadFinish(); });
}

void BaseActivator::onLoadFinish() {
    init();
    dispose();
}

}  // namespace game
