#pragma once
#include "data/formats/Json.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"

namespace test {

inline void play(Player& game, const game::LevelDef& level) {
    bus().send(game::NotificationType::START_GAME, {level});
    game.waitForTheBoard();
    game.wait(0.5);
}

// Level 12 with these boosters on its bar, ready for a tap. With an allowance, the level lends unlimited
// boosters.
inline void playWith(Player& game, std::vector<std::string> boosters, std::string_view allowance = {}) {
    game.toLevel(12);
    game::LevelDef level = *game::BootstrapConfig::getLevelDictionary().find(12);
    level.boosters = std::move(boosters);
    level.data = {};
    if (!allowance.empty()) level.data = {rt::parseJson(allowance).set("type", "unlimited_booster")};
    play(game, level);
}

}  // namespace test
