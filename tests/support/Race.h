#pragma once
#include "features/events/race/RaceEventSetup.h"
#include "runtime/clock/TimeSource.h"
#include "services/assets/BaseAssetLoader.h"

namespace test {

// A race for players of any level, with its tutorial seen. Its art loads at the next arrival at home.
inline void openTheRegatta(double startSeconds = -3600, double endSeconds = 200'000, int levels = 15) {
    const auto now = double(rt::now());
    const game::RaceEventLiveConfigVO regatta{
        {{1, now + startSeconds * 1000, now + endSeconds * 1000, 0, levels}}};
    game::Singleton::bootstrapConfig().store("RaceEventLiveConfig", rt::writeRecord(regatta));
    game::RaceEventPersistence::getInstance().setTutorialSeen(true);
}

// Loads the race's art for a player who is already at home when the race begins.
inline void loadTheRegatta() {
    game::Singleton::assetLoader().enqueueOnDemandScene({"raceEvent", "sounds-raceEvent"});
}

inline void beginARound() {
    game::RaceEventPersistence::getInstance().setRaceRoundInfo({true, double(rt::now())}, 1);
}

}  // namespace test
