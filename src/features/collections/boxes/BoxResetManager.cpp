#include "features/collections/boxes/BoxResetManager.h"

#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

namespace game {

BoxResetManager& Singleton::boxResetManager() {
    return service<BoxResetManager>();
}

const rt::FieldList& BoxesToReset::fields() {
    static const rt::FieldList list{{"boxesToReset", &BoxesToReset::boxesToReset}};
    return list;
}

void BoxResetManager::build() {
    AbstractPersistableObject::build();
    on(bus(), NotificationType::ACTIVATE, [this] { checkTimePassed(); });
}

void BoxResetManager::addBoxToReset(const std::string& boxId) {
    if (_data.boxesToReset.emplace(boxId, double(rt::now())).second) store();
}

void BoxResetManager::checkTimePassed(double currentTime) {
    const double now = currentTime > 0 ? currentTime : double(rt::now());
    const double rest = BootstrapConfig::getFeaturesConfig()->boxResetTime;
    for (const auto& [boxId, since] : std::map(_data.boxesToReset)) {
        if (now - since < rest) continue;
        Singleton::user().setBoxPurchases(boxId, 0);
        _data.boxesToReset.erase(boxId);
        store();
    }
}

}  // namespace game
