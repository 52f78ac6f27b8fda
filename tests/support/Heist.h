#pragma once
#include "data/formats/Json.h"
#include "features/heist/HeistManager.h"
#include "features/heist/HeistRecord.h"
#include "runtime/clock/TimeSource.h"

namespace test {

// Sets the members of `json` in a configuration document.
inline void changeDocument(std::string_view name, std::string_view json) {
    game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
    rt::Value document = config.stored(name);
    for (const rt::Value changes = rt::parseJson(json); const auto& [key, value] : changes.members())
        document.set(key, value);
    config.store(name, document);
}

// Opens the cellar for players of any level.
inline game::HeistManager& openTheCellar(std::string_view changes = "{}") {
    changeDocument("HeistConfig", changes);
    changeDocument("HeistConfig", R"({"active": true, "levelGate": 0})");
    return game::Singleton::heistManager();
}

inline void makeTheNextFreeHeistCome(double secondsFromNow) {
    game::heistRecord().set(game::UserData::DM_FREE_EQUIPMENT_TIME,
                            rt::now() + rt::Milliseconds(secondsFromNow * 1000));
}

}  // namespace test
