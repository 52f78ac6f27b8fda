#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"

namespace test {

// The cascade sale runs, for players of any level. It starts for them when they next come home.
inline void openTheFalls(double startSeconds = -9000, double endSeconds = 600) {
    const auto fromNow = [](double seconds) { return rt::now() + rt::Milliseconds(seconds * 1000); };
    auto& falls = game::CascadeSalesInstances::all().front();
    falls.minLevel = 0;
    falls.startTime = fromNow(startSeconds);
    falls.endTime = fromNow(endSeconds);
}

// Loads the sale's art for a player who is already at home when the sale begins.
inline void loadTheFalls() {
    game::Singleton::assetLoader().enqueueOnDemandScene({"cascadeSale"});
}

}  // namespace test
