#pragma once
#include "features/social/FacebookManager.h"
#include "services/device/phone/Phone.h"
#include "support/Game.h"

namespace test {

// Signs in as a connect button does. `choice` is the player's answer on the social network's page.
inline void signIn(Game& game, const std::string& choice = "login") {
    game.phone().willAnswer("login", choice);
    bool ended = false;
    game::FacebookManager::instance().loginWithCallback(
        {.source = "a_test", .quiet = true}, [&](game::FacebookManager::Outcome) { ended = true; });
    EXPECT_TRUE(game.waitUntil([&] { return ended; }, 90));
    game.wait(2);
}

}  // namespace test
