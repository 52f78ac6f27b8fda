// Saves that players have today must open tomorrow.
//
// The save `after_thirty_days` comes from bench/journey. In its last minutes the player bought a bundle, won
// unlimited hearts and rainbows for two hours, and closed the window before they had taken a gift. Never
// change this save. If you rename a saved member, read the old name, too, so that nothing is lost.
#include "data/formats/Json.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/Possessions.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace game;

TEST(OldSaves, of_a_month_open_whole_also_when_they_come_back_from_the_server) {
    const test::TempFolder folder;
    std::filesystem::copy("tests/play/saves/after_thirty_days", folder / "store");
    test::Player player({.ground = {.storageFolder = folder.path(), .now = 1'800'964'900'000}});
    for (const bool isReinstalled : {false, true}) {
        SCOPED_TRACE(isReinstalled ? "from the server" : "from the device");
        if (isReinstalled) player.reinstall();
        player.pressPlay();
        player.wait(20);
        EXPECT_EQ(test::possessions(), rt::parseJson(R"({
            "coins": 940, "gems": 5, "stars": 14, "pearls": 236, "boosters": 65, "home": 60, "scenes": 6,
            "album": 46, "drawn": 158, "components": 72, "storyBeats": 40, "specialBeats": 9})"));
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 200);
        EXPECT_TRUE(Singleton::lifeManager().infiniteActive());
        EXPECT_TRUE(Singleton::unlimitedBoosterManager().isActive("rainbow"));
    }
}
