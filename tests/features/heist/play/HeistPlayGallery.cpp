#include "InTheCellar.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using namespace test;

auto onFloor(int floor, int doorToPick = -1) {
    return [=](Player& game) {
        enterTheCellar(game, floor);
        if (floor > 1) heist().setBountyData({rewardNamed("coins", 12), rewardNamed("uranium", 2)});
        if (doorToPick >= 0) tapDoor(game, doorToPick);
    };
}

void leaveTheCellar(Player& game) {
    game.wait(8);
    const bool caught = heist().heistStateManager().currentState() == HeistStateManager::State::KeepPlaying;
    game.press(caught ? "keepPlayingLeaveButton" : "bounceButton");
    game.press(caught ? "HeistAreYouSureLosePopup/exitButton" : "HeistAreYouSureWinPopup/exitButton");
}

ExhibitOptions after(double seconds, const char* config = NEVER_THE_TRAP) {
    return {.documents = {{"HeistConfig", config}}, .settleSeconds = seconds, .leave = leaveTheCellar};
}

const Exhibit VAULT{"heist_vault", onFloor(2), after(0.3)};
const Exhibit DOORS{"heist_doors", onFloor(7), after(8)};
const Exhibit HINT{"heist_hint", onFloor(4), after(3)};
const Exhibit PRIZE{"heist_prize", onFloor(7, 1), after(1.2)};
const Exhibit REVEALED{"heist_revealed", onFloor(7, 1), after(2.3)};
const Exhibit GOLD{"heist_gold", onFloor(10, 2), after(2)};
const Exhibit TRAP{"heist_trap", onFloor(7, 3), after(2.2, ALWAYS_THE_TRAP)};
const Exhibit OFFER{"heist_offer", onFloor(7, 3), after(5, ALWAYS_THE_TRAP)};
const Exhibit NAILED_UP{"heist_nailed_up",
                        [](Player& game) {
                            onFloor(7, 3)(game);
                            game.press("keepPlayingButton");
                            game.wait(4);
                        },
                        after(2, ALWAYS_THE_TRAP)};

}  // namespace
