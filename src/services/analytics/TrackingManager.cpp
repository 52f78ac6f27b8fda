#include "services/analytics/TrackingManager.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/device/VersionChangeNotifier.h"

namespace game {

void TrackingManager::sessionData(std::string_view, std::string_view, std::string_view, std::string_view) {
    const VersionChangeNotifier& version = Singleton::service<VersionChangeNotifier>();
    const char* type = version.isInstalled() ? "IN" : version.versionChanged() ? "UP" : "NONE";
    record("SESSION_DATA", {{"session_type", type}});
}

void TrackingManager::record(std::string_view event, std::initializer_list<rt::Value::Member> parameters) {
    const rt::Value entry = rt::Value::object(parameters).set("event", event);
    rt::getLogger("Analytics").debug("%s", rt::toJson(entry).c_str());
    send(RECORDED, entry);
}

void LoadingTimeTracker::timeStart() {
    _start = rt::runtime().time().sinceStart();
}

std::int64_t LoadingTimeTracker::msSinceStart() const {
    return rt::runtime().time().sinceStart() - _start;
}

}  // namespace game
