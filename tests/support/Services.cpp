/*
 * Starts configuration first and the player's saved state after it, on the runtime that Ground
 * provides. The constructor and restart share start(), so both go through the same steps.
 */
#include "support/Services.h"

#include "data/formats/Json.h"
#include "services/GameConfig.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/gs/GS.h"

namespace test {

using game::Singleton;

Services::Services(GroundOptions options) : Ground(std::move(options)) {
    start();
}

void Services::start() {
    Singleton::gameConfig().language = "en-US";
    Singleton::bootstrapConfig().init();
    const char* descriptor =
        R"({"version": 2, "gameId": "test", "appVersion": "1.0", "osVersion": "13", "deviceIdentifier": "a",
            "store": "android", "state0": {"wallet": {"coins": {"soft": 90}}}})";
    Singleton::gs().init(rt::parseJson(descriptor), [](bool) {});
    Singleton::deltaHandlerManager().setGsInited(true);
}

void Services::restart(double secondsAway) {
    restartRuntime();
    // The clock moves once the new runtime exists and before the services start, so that they wake
    // at the later time.
    runtime().time().advance(secondsAway);
    start();
}

void Services::backendSends(std::string_view deltas) {
    Singleton::gs().setConfig(rt::parseJson(deltas));
}

}  // namespace test
