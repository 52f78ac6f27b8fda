// Saves that players have today must open tomorrow.
//
// `after_thirty_days` is one that bench/journey has played. In the last minutes he bought a bundle, won
// hearts and rainbows without end for two hours, and closed the window before a gift that he had not taken
// yet. It stays as it is. Whoever renames a saved member also reads the old name, and then these goods are
// there again.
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
