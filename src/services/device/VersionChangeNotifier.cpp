#include "services/device/VersionChangeNotifier.h"

#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"

namespace game {
namespace {

constexpr int RECORD_VERSION = 0;

}  // namespace

void VersionChangeNotifier::build() {
    const std::string stored(Singleton::gs().recover(NAME)["currentVersion"].text());
    _isInstalled = stored.empty();
    _currentVersion = Singleton::gameConfig().VERSION;
    _previousVersion = _isInstalled ? _currentVersion : stored;

    const rt::Value versions =
        rt::Value::object({{"currentVersion", _currentVersion}, {"previousVersion", _previousVersion}});
    if (versionChanged()) bus().send(NotificationType::APP_VERSION_CHANGED, versions);
    Singleton::gs().persist(NAME, RECORD_VERSION, versions);
}

}  // namespace game
