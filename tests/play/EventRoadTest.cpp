// Live events as a player meets them, on the real screens.
#include "../features/events/SampleEvents.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <gtest/gtest.h>

using namespace game;
using namespace test;

namespace {

// The names of all that came, until home stays quiet.
std::vector<std::string> closeWhatComes(Player& game) {
    std::vector<std::string> names;
    for (int quiet = 0; quiet < 8 && names.size() < 30; game.wait(0.5)) {
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        quiet = popup ? 0 : quiet + 1;
        if (!popup || popup->state() >= BaseUIBuilderPopup::State::Closing) continue;
        names.push_back(popup->name());
        popup->closePopUp();
    }
    return names;
}

void makeEasy(int levelId) {
    BootstrapConfig::getLevelDictionary().find(levelId)->setMoves(200);
}

void winTheLevel(Player& game) {
    game.command("autoplay");
    ASSERT_TRUE(game.waitToSee("PostGameRevampPopup", Player::A_LONG_LEVEL)) << game.tree();
}

const EventDef& streak() {
    const EventDef* event = Singleton::eventManager().getActiveEvent("WSE");
    if (!event) throw std::runtime_error("no streak runs");
    return *event;
}

TEST(EventRoad, without_a_server_a_win_brings_a_truck_to_the_next_level_and_quitting_in_it_loses_the_streak) {
    Player game({.documents = {{"EventsConfig", rt::Value::object()}}});
    game.server().down();
    game.toHub(26);
    closeWhatComes(game);
    makeEasy(26);
    game.enterFromTheHub();
    winTheLevel(game);
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("EventWinStreakPopup", 30));
    EXPECT_THAT(closeWhatComes(game),
                testing::IsSupersetOf({"EventWinStreakPopup", "EventWinStreakUpgradePopup"}));
    EXPECT_EQ(streak().progress().currentProgress, 1);

    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    EXPECT_TRUE(game.waitToSee("streakTruck", 30));
    game.swipeOnce();
    game.wait(3);

    game.restart();
    game.toHub(27);
    EXPECT_EQ(streak().progress().currentProgress, 0);
    EXPECT_THAT(game.complaints(), testing::Not(testing::Contains(testing::HasSubstr("texture"))));
}

TEST(EventRoad, the_calendar_decides_on_which_days_the_streak_runs) {
    for (const auto& [day, runs] : {std::pair{1, true}, {4, false}, {14, true}}) {
        Player game({.ground = onDay(day)});
        game.toHub(80);
        game.restart();
        game.toHub(80);
        closeWhatComes(game);
        const EventDef* event = Singleton::eventManager().getActiveEvent("WSE");
        EXPECT_EQ(event != nullptr, runs) << day;
        EXPECT_TRUE(!event || event->endTime <= EventDef::now() + 3 * DAY) << day;
        EXPECT_THAT(game.complaints(), testing::IsEmpty()) << day;
    }
}

}  // namespace
