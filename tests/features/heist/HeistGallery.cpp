/*
 * Sets up the heist's popups one by one, each in a fixed state and under a fixed name. An Exhibit
 * pairs that name with a function that takes a Player from the hub to the popup. These functions
 * share enterTheCellar, and those for the end of a run also call winSome, so that there is a run
 * with loot to show.
 */
#include "features/heist/popups/HeistAreYouSurePopup.h"
#include "features/heist/popups/HeistEndPopup.h"
#include "features/heist/popups/HeistEquipmentStore.h"
#include "features/heist/popups/HeistHelpPopup.h"
#include "features/heist/popups/HeistIntroPopup.h"
#include "features/heist/popups/HeistSeasonPopup.h"
#include "features/rewards/Rewards.h"
#include "play/InTheCellar.h"
#include "services/player/User.h"
#include "support/Gallery.h"
#include "support/Heist.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

// At home, with the heist's pictures and three bags.
HeistManager& enterTheCellar(Player& game) {
    // The first-time popup is recorded as shown before the cellar opens. The three bags come last,
    // on top of what the player has.
    game.toHub(60);
    Singleton::user().recordPopupShownTime("HeistFTUE");
    HeistManager& heist = test::openTheCellar();
    test::loadTheCellar(game);
    Singleton::user().addCurrency(3, "heist_bag", User::Source::Earned);
    return heist;
}

// Sets the floor and the loot directly and picks no door, so the same rewards are there each time.
// A run has to be started first, and its result is dropped on purpose.
void winSome(HeistManager& heist) {
    std::ignore = heist.startHeist();
    heist.setCurrentFloorLevel(7);
    for (const auto& [name, amount] : {std::pair{"coins", 38},
                                       {"uranium", 7},
                                       {"row_breaker", 1},
                                       {"component-uncommon", 1},
                                       {"column_breaker", 2}})
        heist.addRewardToBounty(rewardNamed(name, amount));
}

// The four popups about the end of a run differ only in their type, so each exhibit takes its own
// instance of this template as its function.
template <class Popup> void openInTheCellar(Player& game) {
    winSome(enterTheCellar(game));
    game.open<Popup>();
}

const Exhibit HUB{"heist_hub", [](Player& game) {
                      enterTheCellar(game);
                      game.open<HeistIntroPopup>();
                  }};
const Exhibit HUB_LATER{"heist_hub_later", [](Player& game) {
                            enterTheCellar(game);
                            // The time is in seconds: 30,000 puts the next free heist 8 hours and
                            // 20 minutes away.
                            test::makeTheNextFreeHeistCome(30'000);
                            game.open<HeistIntroPopup>();
                        }};

// The count is captured by value, because the function runs long after this call has returned.
// With 0 the first page stays open; with 3 the buttons oknext1, oknext2 and oknext3 are pressed in
// turn, which leads to the fourth.
auto turnThePages(int pages) {
    return [=](Player& game) {
        enterTheCellar(game);
        game.open<HeistHelpPopup>();
        for (int page = 1; page <= pages; ++page) game.press("oknext" + std::to_string(page));
    };
}
const Exhibit HELP_1{"heist_help_1", turnThePages(0)};
const Exhibit HELP_2{"heist_help_2", turnThePages(1)};
const Exhibit HELP_3{"heist_help_3", turnThePages(2)};
const Exhibit HELP_4{"heist_help_4", turnThePages(3)};

const Exhibit SEASON{"heist_season", [](Player& game) {
                         enterTheCellar(game);
                         game.open<HeistSeasonPopup>();
                     }};
const Exhibit MOMENT{"heist_moment", [](Player& game) {
                         enterTheCellar(game);
                         game.open<HeistSpecialMomentsPopup>(HeistSpecialMoment());
                     }};
const Exhibit STORE{"heist_store", [](Player& game) {
                        enterTheCellar(game);
                        game.open<HeistEquipmentStore>();
                    }};

const Exhibit LEAVE{"heist_leave", openInTheCellar<HeistAreYouSureWinPopup>};
const Exhibit GIVE_UP{"heist_give_up", openInTheCellar<HeistAreYouSureLosePopup>};
const Exhibit WON{"heist_won", openInTheCellar<HeistEndWinPopup>};
const Exhibit LOST{"heist_lost", openInTheCellar<HeistEndLosePopup>};

}  // namespace
