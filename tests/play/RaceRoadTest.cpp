// The regatta's prizes, for players who close the game after they have won the race, or before they have seen
// their place.
#include "../features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "features/events/race/RaceEventPersistence.h"
#include "services/device/phone/Phone.h"
#include "support/Player.h"

using namespace game;
using namespace test;

namespace {

constexpr int LEVEL = 62;
constexpr double HOUR = 3600;

struct Moment {
    const char* popup;  // is open when the game is killed
    double hoursAway;
};

// Lets the boats sail, and taps the podium.
void takeWhatTheRaceBrings(Player& game) {
    for (int quiet = 0; quiet < 12; game.wait(0.5)) {
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        quiet = popup ? 0 : quiet + 1;
        if (!popup || popup->state() != BaseUIBuilderPopup::State::Open) continue;
        if (popup->name() == "RaceEventPodiumPopup")
            game.press("RaceEventPodiumPopup/tapAnywhereButton");
        else if (popup->name() == "race_event_main_popoup")
            game.waitUntil([popup] { return FLPopUpManager::getCurrentPopUp() != popup; }, 5);
        if (FLPopUpManager::getCurrentPopUp() == popup) popup->closePopUp();
    }
}

// Even the fastest rival needs six hours, so this player is always first.
TEST(RaceRoad, whoever_was_first_is_paid_as_the_first_whenever_he_comes_back) {
    for (const auto& [popup, hoursAway] : {Moment{"", 0}, Moment{"", 30}, Moment{"PostGameRevampPopup", 30},
                                           Moment{"", 24 * 7}, Moment{"PostGameRevampPopup", 24 * 45}}) {
        SCOPED_TRACE(std::string(popup) + " " + std::to_string(hoursAway));
        Player game({.ground = onDay(10)});
        for (int starts = 0; starts < 2; ++starts) {  // the first start fetches the day's events
            game.restart();
            game.toHub(LEVEL);
        }
        game.press("race_event_intro_popup/okButton");
        ASSERT_TRUE(game.waitUntil([] { return RaceEventPersistence::getInstance().isRoundActive(); }));
        RaceEventPersistence::getInstance().setTutorialSeen(true);
        RaceEventPersistence::getInstance().setUserLevelsBeaten(14);
        game.restart();
        game.toHub(LEVEL);
        closeWhatComes(game);

        game.enterFromTheHub();
        game.winWithTheFirstMove();
        if (*popup) {
            ASSERT_TRUE(game.waitToSee(popup, 90));
        }
        const int coins = Player::coins();
        game.kill([&] { game.runtime().time().advance(hoursAway * HOUR); });
        game.toHub(LEVEL + 1);
        takeWhatTheRaceBrings(game);
        EXPECT_GE(Player::coins(), coins + 40);
    }
}

// The player may close the introduction, and begin at the badge.
TEST(RaceRoad, a_second_regatta_at_an_open_window_is_introduced_too_and_shows_its_podium) {
    Player game({.ground = onDay(10)});
    game.restart();  // now the game knows the calendar
    game.toHub(LEVEL);
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    race.setTutorialSeen(true);
    const auto invites = [&game] {
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        if (popup && popup->name() == "race_event_intro_popup") return true;
        if (popup && popup->state() == BaseUIBuilderPopup::State::Open) popup->closePopUp();
        return false;
    };
    for (const bool readsIt : {true, false}) {
        ASSERT_TRUE(game.waitUntil(invites, 60)) << readsIt;
        if (readsIt) {
            game.press("race_event_intro_popup/okButton");
        } else {
            game.press(rt::Key::Back);
            closeWhatComes(game);
            game.press("RaceEventBadge");
            game.press("RaceEventStartRacePopup/goButton");
        }
        ASSERT_TRUE(game.waitUntil([&race] { return race.isRoundActive(); }));
        closeWhatComes(game);
        race.setUserLevelsBeaten(14);
        game.enterFromTheHub();
        game.winWithTheFirstMove();
        game.press("PostGameRevampPopup/buttonMap");
        EXPECT_TRUE(game.waitToSee("RaceEventPodiumPopup", 60)) << readsIt;
        takeWhatTheRaceBrings(game);
        EXPECT_FALSE(race.isRoundActive());
        game.runtime().step(5 * 24 * HOUR);  // the next regatta begins on day 15
    }
}

// A link from outside then waits behind the introduction, and also invites to the race, which has begun.
TEST(RaceRoad, a_second_invitation_leads_to_the_running_race) {
    Player game({.ground = onDay(10)});
    game.restart();  // now the game knows the calendar
    game.toHub(LEVEL);
    RaceEventPersistence::getInstance().setTutorialSeen(true);
    ASSERT_TRUE(game.waitFor("race_event_intro_popup/okButton", 60));
    game.runtime().enterBackground();
    game.runtime().enterForeground();
    Phone::instance().openUrl("hollowmere://Hollowmere?action=openEvent&event=RE");
    game.press("race_event_intro_popup/okButton");
    ASSERT_TRUE(game.waitToSee("race_event_main_popoup"));
    game.wait(2);
    FLPopUpManager::getCurrentPopUp()->closePopUp();
    game.press("RaceEventStartRacePopup/goButton");
    game.wait(2);
    EXPECT_TRUE(game.shows("race_event_main_popoup"));
}

TEST(RaceRoad, an_invitation_left_open_over_the_end_begins_no_race) {
    Player game({.ground = onDay(11)});
    game.restart();  // now the game knows the calendar
    game.toHub(LEVEL);
    ASSERT_TRUE(game.waitFor("race_event_intro_popup/okButton", 60));
    game.runtime().enterBackground();
    game.runtime().step(24 * HOUR);
    game.runtime().enterForeground();
    game.press("race_event_intro_popup/okButton");
    EXPECT_TRUE(game.waitToSee("RaceEventFinishedPopup")) << game.tree();
    EXPECT_FALSE(RaceEventPersistence::getInstance().isRoundActive());
}

}  // namespace
