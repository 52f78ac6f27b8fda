#pragma once
#include "data/formats/Json.h"
#include "features/story/Narrative.h"
#include "runtime/clock/TimeSource.h"

namespace test {

// Sets the members of `json` in "narrative" of "FeaturesConfig".
inline void setStorySettings(std::string_view json) {
    game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
    rt::Value features = config.stored("FeaturesConfig");
    for (const rt::Value changes = rt::parseJson(json); const auto& [key, value] : changes.members())
        features.set({"narrative", key}, value);
    config.store("FeaturesConfig", features);
}

// Lets the lantern story run between these times, in seconds from now, for players of any level.
inline game::SeasonalNarrativeManager& openSeasonalStory(double endsIn = 300'000, double startsIn = -1) {
    setStorySettings(R"({"seasonalMinLevel": 0})");
    game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
    const double now = double(rt::now());
    rt::Value season = config.stored("SeasonalNarrativeConfig")["seasons"][0];
    season.set("startTime", now + startsIn * 1000).set("endTime", now + endsIn * 1000);
    config.store("SeasonalNarrativeConfig", rt::Value().set("seasons", rt::Value::array({season})));
    return game::Singleton::seasonalNarrativeManager();
}

}  // namespace test
