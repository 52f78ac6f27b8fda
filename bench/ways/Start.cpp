#include "Start.h"

#include "../tests/features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "services/player/LifeManager.h"
#include "support/Homecomings.h"

namespace ways {

using namespace game;
using test::Player;

std::vector<Road> roads() {
    std::vector<Road> all{{.name = "home", .day = 12, .hasALevel = false},
                          {.name = "album", .door = "collectionsTab", .hasALevel = false},
                          {.name = "theatre", .door = "narrativeTab", .hasALevel = false},
                          {.name = "friends", .door = "socialTab", .hasALevel = false},
                          {.name = "shop", .door = "storeTab", .hasALevel = false},
                          {.name = "early level", .level = 5, .door = "nextLevelButton"},
                          {.name = "level", .level = 33, .door = "nextLevelButton"},
                          {.name = "hard level", .day = 13, .level = 95, .door = "nextLevelButton"}};
    for (const test::Win& win : test::wins())
        all.push_back({.name = win.name,
                       .day = win.firstDay,
                       .door = win.door,
                       .hasALevel = !win.deed,
                       .preparation = win.preparation,
                       .deed = win.deed});
    return all;
}

// ---- how far he has come ----

static void makeAMove(Player& game) {
    game.swipeOnce();
    game.waitForTheBoard();
}

std::vector<Moment> momentsOn(const Road& road) {
    static const Moment AT_THE_DOOR{"at the door", false, [](Player&) {}};
    if (road.deed) return {{"won", false, nullptr}};
    if (!road.hasALevel) return {AT_THE_DOOR};
    return {AT_THE_DOOR,
            {"on the board", true, [](Player&) {}},
            {"won", true,
             [](Player& game) {
                 makeAMove(game);
                 MatchManager& round = Player::board().matchManager();
                 round.setMove(round.move() + round.moveLeft());
                 if (round.playing()) round.forceFanfare();
             }},
            {"lost", true,
             [](Player& game) {
                 makeAMove(game);
                 Player::board().matchManager().forceLose();
             }},
            {"given up", true,
             [](Player& game) {
                 makeAMove(game);
                 game.press("qz_settings");
                 game.press("setting_home_button");
             }},
            {"left", true, [](Player& game) {
                 makeAMove(game);
                 game.kill();
                 game.pressPlay();
             }}};
}

// ---- what he has with him ----

const std::vector<Circumstance> CIRCUMSTANCES{
    {.name = "with all he needs", .meanwhile = Circumstance::AnEventEnds},
    {.name = "without hearts", .hasHearts = false, .meanwhile = Circumstance::HeartsGrow},
    {.name = "without coins", .hasHearts = false, .hasCoins = false},
    {.name = "without a server", .hasHearts = false, .hasCoins = false, .hasServer = false},
    {.name = "in haste", .isInHaste = true}};

void Circumstance::arrange(Player& game) const {
    User& user = Singleton::user();
    if (hasCoins)
        user.addCurrency(2000, "coins", User::Source::Earned);
    else
        (void)user.spendCurrency(Player::coins(), "coins");
    if (!hasHearts) Singleton::lifeManager().setNumLife(0);
    if (!hasServer) game.server().down();
}

test::GameOptions optionsFor(const Road& road) {
    test::GameOptions options{.ground = test::onDay(road.day)};
    options.ground.storageFolder = "save";
    return options;
}

void prepare(Player& game, const Road& road) {
    game.toHub(road.level);
    for (int visits = 0; visits < 2; ++visits) test::comeHome(game);  // the first hears of the day's events
    if (road.preparation) road.preparation(game);
    test::comeHome(game);
}

}  // namespace ways
