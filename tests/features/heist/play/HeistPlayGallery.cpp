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

const std::map<std::string, std::string> CAUGHT{{"HeistConfig", ALWAYS_THE_TRAP}},
    SAFE{{"HeistConfig", NEVER_THE_TRAP}};

const Exhibit VAULT{"heist_vault", onFloor(1), {.documents = SAFE, .settleSeconds = 0.3}};
const Exhibit DOORS{"heist_doors", onFloor(7), {.documents = SAFE, .settleSeconds = 8}};
const Exhibit HINT{"heist_hint", onFloor(4), {.documents = SAFE, .settleSeconds = 3}};
const Exhibit PRIZE{"heist_prize", onFloor(7, 1), {.documents = SAFE, .settleSeconds = 1.2}};
const Exhibit REVEALED{"heist_revealed", onFloor(7, 1), {.documents = SAFE, .settleSeconds = 2.3}};
const Exhibit GOLD{"heist_gold", onFloor(10, 2), {.documents = SAFE, .settleSeconds = 2}};
const Exhibit TRAP{"heist_trap", onFloor(7, 3), {.documents = CAUGHT, .settleSeconds = 2.2}};
const Exhibit OFFER{"heist_offer", onFloor(7, 3), {.documents = CAUGHT, .settleSeconds = 5}};
const Exhibit NAILED_UP{"heist_nailed_up",
                        [](Player& game) {
                            onFloor(7, 3)(game);
                            game.press("keepPlayingButton");
                            game.wait(4);
                        },
                        {.documents = CAUGHT}};

}  // namespace
