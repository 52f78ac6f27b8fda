#include "Start.h"

#include "../tests/features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "features/tutorial/TutorialManager.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/LifeManager.h"
#include "support/Homecomings.h"
#include "support/ShippedLevels.h"

namespace ways {

using namespace game;
using test::Player;

// A road for each lesson and each card. Those of one level share a road if they begin behind the same door.
static std::vector<Road> lessons() {
    static const std::map<std::string, const char*> DOORS{{"map", ""},
                                                          {"trigger", "collectionsTab"},
                                                          {"pregame", "nextLevelButton"},
                                                          {"level", "nextLevelButton"},
                                                          {"card", "nextLevelButton"}};
    std::vector<Road> all;
    const auto add = [&all](const std::string& name, const std::string& type, int level) {
        const auto door = DOORS.find(type);
        const auto leadsThere = [&](const Road& road) {
            return road.level == level && road.door == door->second;
        };
        if (door == DOORS.end() || std::ranges::any_of(all, leadsThere)) return;
        all.push_back({.name = "lesson " + name, .level = level, .door = door->second, .lesson = type});
    };
    const std::string folder = "content/config/tutorial/";
    const rt::Value tutorials = test::levelsIn(folder + "TutorialConfig.json")["tutorial"];
    for (const auto& [id, entry] : tutorials.members())
        add(id, entry["type"].toString(), entry["level"].toInt());
    const rt::Value cards = test::levelsIn(folder + "FTUEConfig.json")["levels"];
    for (const auto& [level, card] : cards.members())
        add(card["ftue"].toString(), "card", rt::Value(level).toInt());
    return all;
}

std::vector<Road> roads() {
    std::vector<Road> all = lessons();  // first, as most are short and leave time for the others
    all.insert(all.end(), {{.name = "home", .day = 12, .hasALevel = false},
                           {.name = "album", .door = "collectionsTab", .hasALevel = false},
                           {.name = "theatre", .door = "narrativeTab", .hasALevel = false},
                           {.name = "friends", .door = "socialTab", .hasALevel = false},
                           {.name = "shop", .door = "storeTab", .hasALevel = false},
                           {.name = "early level", .level = 5, .door = "nextLevelButton"},
                           {.name = "level", .level = 33, .door = "nextLevelButton"},
                           {.name = "hard level", .day = 13, .level = 95, .door = "nextLevelButton"}});
    for (const test::Win& win : test::wins())
        all.push_back({.name = win.name,
                       .day = win.firstDay,
                       .door = win.door,
                       .hasALevel = !win.deed,
                       .preparation = win.preparation,
                       .deed = win.deed});
    return all;
}

// ---- how far the player has come ----

static void makeAMove(Player& game) {
    test::bus().send(NotificationType::TUTORIAL_SKIP);  // a lesson allows only its own move
    game.swipeOnce();
    game.waitForTheBoard();
}

std::vector<Moment> momentsOn(const Road& road) {
    static const Moment AT_THE_DOOR{"at the door", false, [](Player&) {}};
    if (road.deed) return {{"won", false, nullptr}};
    if (!road.lesson.empty() && road.level > 1) return {{"due", false, [](Player&) {}}};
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

// ---- what the player has ----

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
    test::GameOptions options{
        .ground = test::onDay(road.day), .tutorials = !road.lesson.empty(), .homeTutorial = road.level == 1};
    options.ground.storageFolder = "save";
    return options;
}

// Home begins one lesson at each visit, and the road's lesson may come last.
static void skipOtherLessons(Player& game, const Road& road) {
    const auto anotherBegins = [&] {
        const TutorialManager& lessons = Singleton::tutorialManager();
        return game.waitUntil([&] { return lessons.started(); }, 10) &&
               (lessons.currentType() != road.lesson || lessons.tutorial()->level != road.level);
    };
    while (anotherBegins()) {
        test::bus().send(NotificationType::TUTORIAL_SKIP);
        test::comeHome(game);
    }
}

void prepare(Player& game, const Road& road) {
    if (road.level == 1) {  // the game itself leads a new player into level 1
        game.pressPlay();
        test::closeWhatComes(game);
        return;
    }
    game.toHub(road.level);
    for (int visits = 0; visits < 2; ++visits) test::comeHome(game);  // the first loads the day's events
    if (road.preparation) road.preparation(game);
    test::comeHome(game);
    if (road.lesson.empty()) return;
    skipOtherLessons(game, road);
    if (road.lesson != "level" && road.lesson != "card") return;  // only these two begin on the board
    game.press(road.door);
    game.press("PregameRevampPopup/button_next");
}

}  // namespace ways
