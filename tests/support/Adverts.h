// Video adverts for tests that are about something else.
#pragma once
#include "data/formats/Json.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "services/GameConfig.h"
#include "services/config/BootstrapConfig.h"
#include "services/device/phone/Phone.h"

namespace test {

enum class Videos { AreWatched, AreClosedEarly, Fail, Show };

// Except with `Show`, a video ends within a few frames without being shown.
inline void videos(Videos what) {
    game::Phone::instance().alwaysAnswer("advert", what == Videos::AreWatched       ? "done"
                                                   : what == Videos::AreClosedEarly ? "close"
                                                                                    : "");
    game::Phone::script().failing.erase("showRewardedVideo");
    if (what == Videos::Fail) game::Phone::instance().fail("showRewardedVideo");
}

// The zone has videos at any level and without a cap, unless its properties say otherwise. The player watches
// each to its end. The game must have run for a moment, so that the privacy service has answered.
inline void offerVideos(std::string_view zone, std::string_view properties = "{}") {
    rt::Value rules = rt::parseJson(properties);
    if (!rules.has("numberOfImpressions")) rules.set("numberOfImpressions", 1000);
    game::BootstrapConfig& config = game::Singleton::bootstrapConfig();
    for (const char* name :
         {"NonPayerAdvertisementConfig", "PayerAdvertisementConfig", "LapsedPayerAdvertisementConfig"})
        config.store(name, rt::Value(config.stored(name)).set({"ads", zone}, rules));
    game::GameConfig& app = game::Singleton::gameConfig();
    if (!app.descriptor.has("platform")) app.descriptor.set("platform", "android");
    game::Singleton::adVideoManager().init();
    game::Singleton::adVideoManager().buildAdvertisementConfigs();
    videos(Videos::AreWatched);
}

}  // namespace test
