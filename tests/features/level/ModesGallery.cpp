/*
 * Each exhibit pairs a name with a function that brings a screen of a special level up for the
 * gallery. Plain exhibits start a level and stop once its board has had time to settle, while
 * callout exhibits go on to open a BossCallout over a boss level. Levels are built inside the
 * lambdas, so nothing is built until an exhibit is shown.
 */
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "support/Gallery.h"
#include "support/ModeLevels.h"
#include "ui/cast/boss/BossCallout.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

// Starts from the hub and sends the level over the bus, so the board must be awaited before a
// caller opens anything on top of it.
void play(Player& game, const rt::Value& level) {
    game.toHub(6);
    test::bus().send(NotificationType::START_GAME, {readLevel(level)});
    game.waitForTheBoard();
    game.wait(3);
}

Exhibit callout(std::string name, std::string layout, std::vector<std::string> numberKeys = {}) {
    // Captured by copy, since the lambda outlives this function's parameters.
    const auto show = [layout, numberKeys](Player& game) {
        play(game, test::bossLevel());
        game.open<BossCallout>(BossCallout::Content{layout, 3, 0.8, numberKeys});
    };
    // The wait on leaving gives the callout time to play on before whatever follows.
    return {std::move(name), show, {.settleSeconds = 1, .leave = [](Player& game) { game.wait(4); }}};
}

const Exhibit TEBBIN{"boss_tebbin", [](Player& game) { play(game, test::bossLevel()); }};
const Exhibit OSTRICH{"boss_ostrich",
                      [](Player& game) { play(game, test::bossLevel("bossOstrich", "row")); }};
const Exhibit VOSSBERG{"boss_vossberg",
                       [](Player& game) { play(game, test::bossLevel("bossVossberg", "2x2")); }};
const Exhibit REAPER{"boss_reaper",
                     [](Player& game) { play(game, test::bossLevel("bossReaper", "scatter")); }};
const Exhibit FIRE{"kitchen_fire", [](Player& game) { play(game, test::fireLevel()); }};
const Exhibit RUNNER{"runner", [](Player& game) { play(game, test::runnerLevel()); }};
const Exhibit PATH{"path", [](Player& game) { play(game, test::pathLevel()); }};

const Exhibit READY = callout("boss_ready", "callout_ready");
const Exhibit FIGHT = callout("boss_fight", "callout_fight");
const Exhibit KNOCKOUT = callout("boss_knockout", "callout_ko");
const Exhibit GO = callout("boss_go", "boss_turn_callout");
const Exhibit ROUND = callout("boss_round", "round_number", {"callout_round_2"});
const Exhibit FINAL_ROUND = callout("boss_final_round", "callout_final_round", {"callout_round_3"});
const Exhibit MOVES = callout("boss_moves", "moves_number", {"callout_moves_2", "callout_moves_1"});

}  // namespace
