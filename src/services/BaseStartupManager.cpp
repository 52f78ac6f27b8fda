#include "services/BaseStartupManager.h"

#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"

namespace game {

void BaseStartupManager::start() {
    _waiting.end();
    if (const rt::Ref<ICommand> finished = std::exchange(_running, nullptr))
        Singleton::trackingManager().appItemLoadEnd(finished->className());
    if (_pending.empty()) return send(rt::COMPLETE);

    const rt::Ref<ICommand> next = _running = _pending.front();
    _pending.pop_front();
    _waiting.on(*next, rt::COMPLETE, [this] { start(); });
    next->execute();
}

}  // namespace game
