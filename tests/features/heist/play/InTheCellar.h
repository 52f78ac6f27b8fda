// A run of the heist on a chosen floor.
#pragma once
#include "features/heist/HeistManager.h"
#include "features/heist/play/HeistPlayPopup.h"
#include "services/assets/BaseAssetLoader.h"
#include "support/Player.h"

#include <string>

namespace test {

constexpr const char
    *ALWAYS_THE_TRAP = R"({"fixedRewardSystemVossbergPercentage": {"baseChance": 100}, "avoidVossberg": []})",
    *NEVER_THE_TRAP = R"({"fixedRewardSystemVossbergPercentage": {"baseChance": 0}})";

inline game::HeistManager& heist() {
    return game::Singleton::heistManager();
}

inline void loadTheCellar(Player& game) {
    heist().enqueueAssets();
    game::Singleton::assetLoader().loadScenes(
        "InTheCellar", [] {}, game::LoadDelay::None);
    game.waitUntil([] { return heist().areHeistAssetsLoaded(); });
    game.wait(0.2);
}

inline void showTheRun(Player& game) {
    loadTheCellar(game);
    game.open<game::HeistPlayPopup>();
}

// Starts a heist, and shows it on that floor.
inline void enterTheCellar(Player& game, int floor) {
    game.toHub(60);
    if (!heist().startHeist()) throw std::runtime_error("the heist lets nobody in");
    heist().setCurrentFloorLevel(floor);
    heist().heistStateManager().begin();
    showTheRun(game);
}

inline void tapDoor(Player& game, int door) {
    game.press("doorContainer" + std::to_string(door) + "/doorButton");
}

}  // namespace test
