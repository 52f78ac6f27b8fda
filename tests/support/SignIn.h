#pragma once
#include "features/social/FacebookManager.h"
#include "services/device/phone/Phone.h"
#include "support/Game.h"

namespace test {

// As from a connect button, with the player's answer to the network; until it has ended.
inline void signIn(Game& game, const std::string& choice = "login") {
    game.phone().willAnswer("login", choice);
    bool ended = false;
    game::FacebookManager::instance().loginWithCallback(
        {.source = "a_test", .quiet = true}, [&](game::FacebookManager::Outcome) { ended = true; });
    EXPECT_TRUE(game.waitUntil([&] { return ended; }, 90));
    game.wait(2);
}

}  // namespace test
