/*
 * Builds the two tables behind the homecoming tests: what a player can win, and when and how they
 * come back. A row of wins() carries its calendar days and a button, and may add a preparation
 * that sets up the event's progress beforehand, or a deed that replaces the walk to the level. The
 * rows store functions that look up their event only when they run, so building the table needs no
 * running event. Preparations run at home, and some restart the program or move the clock.
 */
#include "../features/events/SampleEvents.h"
#include "../features/heist/play/InTheCellar.h"
#include "../features/story/Theatre.h"
#include "features/events/race/RaceEventPersistence.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "support/Homecomings.h"
#include "support/Quests.h"
#include "ui/popups/NamedPopups.h"

namespace test {
namespace {

using namespace game;
using Deed = std::function<void(Player&)>;

constexpr const char* TOWN = "nextLevelButton";

// Throws instead of returning null, so a row whose days do not fit its event stops with the
// event's type in the message.
const EventDef& running(std::string_view type) {
    const EventDef* event = Singleton::eventManager().getActiveEvent(type);
    if (!event) throw std::runtime_error(std::string("no event runs of the type ").append(type));
    return *event;
}

// ---- preparations ----

Deed having(const char* type, const char* progress) {
    // The lambda copies the two pointers, not the text, so callers must pass strings that outlive
    // the table, such as literals.
    return [=](Player&) { changeProgress(running(type).id, progress); };
}

// The progress is written after the restart in comeHome, and the event is looked up only then, so
// both belong to the program in which the player goes on.
Deed beyondTheMap(const char* type, const char* progress) {
    return [=](Player& game) {
        finishTheMap();
        comeHome(game);
        changeProgress(running(type).id, progress);
    };
}

// The race is an event inside the "DRO" composite, so its id is taken from there. The composite
// itself starts with empty progress, which keeps this row apart from the cup's milestone.
void leadTheCupsRace(Player& game) {
    beyondTheMap("DRO", "{}")(game);
    changeProgress(running("DRO").composite->getEventByType("FIR")->id, R"({"collectionScore": 49})");
}

// The tutorial flag has to be set before the badge is pressed. The beaten levels are written last,
// once the race was entered and its popups are closed.
void leadTheRegatta(Player& game) {
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    race.setTutorialSeen(true);
    game.press("RaceEventBadge");
    game.press("goButton");
    game.press("playButton");
    game.wait(4);
    closeWhatComes(game);
    race.setUserLevelsBeaten(14);
}

// The row starts at noon of day 12. Advancing 24 hours brings the player to day 13, which is still
// within the row's last day, 14.
void enterTheLeague(Player& game) {
    game.press("WLBadge");
    game.press("WeekendLeaguePreEventPopup/purchaseButton");
    game.press("WeekendLeaguePreEventPopup/registerButton");
    game.wait(3);
    game.runtime().time().advance(24 * 3600);  // the league begins tomorrow
}

// A target of 5 gives a count of 4, so one more step completes the quest. A null quest, or one
// without a requirement, is left as it is.
void leaveOneToDo(Quest* quest) {
    if (quest && quest->requirement())
        quest->requirement()->setCount(quest->requirement()->targetAmount() - 1);
}

void nearlyDoTheQuests(Player&) {
    for (const auto& quest : startTheFirstQuests().activeQuests) leaveOneToDo(quest.get());
    Singleton::user().updateQuests();
}

// Takes one quest for each difficulty. leaveOneToDo accepts null, so a difficulty without a quest
// does no harm.
void nearlyDoTheLanternsQuests(Player&) {
    NarrativeQuestManager& quests = Singleton::seasonalNarrativeManager().questManager();
    for (const std::string_view difficulty : NarrativeQuestManager::DIFFICULTIES)
        leaveOneToDo(quests.getQuest(difficulty));
}

// The setting must be on the server before the visits, since each visit is a restart that can load
// it.
void hearOfRareEvents(Player& game) {
    game.server().content("calendarSettings", R"({"allEvents": true})");
    for (int visits = 0; visits < 2; ++visits) comeHome(game);
}

// ---- deeds: other ways to win something ----

void watchAnEpisode(Player& game) {
    constexpr int END = 99;
    bus().send(NotificationType::CHANGE_CURRENT_SCREEN, "narrative");
    game.wait(1);
    watchFrom(game, {0, END, END});
    turnPage(game, 2);
    game.tap("claimButton");
}

// Ends while HeistEndWinPopup is open, so the prize is on the screen when the deed is over.
void leaveWithTheLoot(Player& game) {
    Singleton::user().recordPopupShownTime("HeistFTUE");  // else the heist's rules open first
    game.press("HeistBadge");
    if (game.waitFor("HeistSeasonPopup", 2)) game.press("HeistSeasonPopup/playButton");  // shown once
    game.press("HeistIntroPopup/playTheHeistButton");
    tapDoor(game, 0);
    game.press("bounceButton");
    game.press("HeistAreYouSureWinPopup/exitButton");
    game.waitToSee("HeistEndWinPopup");
}

void openTheMorningPost(Player& game) {
    Singleton::popupFlowManager().eventPlayPopup(running("LIE"));
    game.press("EventCalendarPopup/claimBtn");
}

void openABoxOfTheCatch(Player& game) {
    Singleton::user().addCurrency(49, "coal", User::Source::Earned);
    NamedPopups::queue("EventMysteryBoxPopup", {.eventId = running("MBE").id});
    game.press("mboxSmallBtn");
}

// Plays the level to its win within the deed, because a row with a deed does not go through its
// door.
void winForTheJar(Player& game) {
    NamedPopups::queue("MinimapPointsPopup", {.eventId = running("CPE").id});
    game.press("buttonStart");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.wait(3);
    game.winWithTheFirstMove();
}

}  // namespace

// The list is built at the first call and then shared, so references to its rows stay valid. In
// rows with a deed but no preparation, the empty braces fill the preparation's place; without them
// the deed would be taken for a preparation.
const std::vector<Win>& wins() {
    static const std::vector<Win> all{
        {"river", 13, 17, "WNWBadge"},
        {"hill", 8, 10, "BNBBadge", having("LTM", R"({"keys": 30})")},
        {"carts", 11, 12, "WNWBadge"},
        {"market", 4, 5, "ETTBadge", having("ETT", R"({"count": 1})")},
        {"delivery run", 13, 17, TOWN},
        {"harvest", 4, 5, TOWN},
        {"harvest's milestone", 4, 5, TOWN, having("COE", R"({"pvpScore": 499, "previousPvpScore": 499})")},
        {"pie", 6, 7, TOWN},
        {"pie's milestone", 6, 7, TOWN, having("PVP", R"({"collectionScore": 13, "currentProgress": 5})")},
        {"tug", 6, 7, "TVTBadge"},
        {"showboat", 11, 12, TOWN},
        {"showboat's milestone", 11, 12, TOWN, having("HRE", R"({"count": 15})")},
        {"league", 12, 14, TOWN, enterTheLeague},
        {"party", 4, 7, TOWN, beyondTheMap("EOC", "{}")},
        {"party's milestone", 4, 7, TOWN, beyondTheMap("EOC", R"({"collectionScore": 46})")},
        {"cup", 8, 14, TOWN, beyondTheMap("DRO", "{}")},
        {"cup's milestone", 8, 14, TOWN, beyondTheMap("DRO", R"({"collectionScore": 46})")},
        {"cup's race", 8, 14, TOWN, leadTheCupsRace},
        {"regatta", 10, 11, TOWN, leadTheRegatta},
        {"quests", 1, 1, TOWN, nearlyDoTheQuests},
        {"lanterns", 8, 10, TOWN, nearlyDoTheLanternsQuests},
        {"story", 1, 1, TOWN, {}, watchAnEpisode},
        {"heist", 1, 1, TOWN, {}, leaveWithTheLoot},
        {"post", 1, 5, TOWN, hearOfRareEvents, openTheMorningPost},
        {"firefly", 13, 14, TOWN, hearOfRareEvents, winForTheJar},
        {"catch", 6, 7, TOWN, {}, openABoxOfTheCatch}};
    return all;
}

// Builds a new list at each call, so filtering affects no other caller. An empty part is found in
// every name and keeps all rows, "no server" keeps two, and a part that matches nothing gives an
// empty list.
std::vector<Return> returns(std::string_view part) {
    // Days are fractions of 24 hours. Counted from noon, 0.8 is 19.2 hours, or 7:12 the next
    // morning, and 0.6 after the last noon is 14.4 hours, or 2:24 in the night after the event's
    // last day.
    std::vector<Return> some{
        {"at once", 0},
        {"at once, and wins first", 0, Return::TheWin, Return::WinsFirst},
        {"the next morning", 0.8},
        {"the next morning, and wins first", 0.8, Return::TheWin, Return::WinsFirst},
        {"the next morning, with no server till then", 0.8, Return::TheWin, Return::Looks, true},
        {"after the end", 0.6, Return::TheLastNoon},
        {"after the end, with no server till then", 0.6, Return::TheLastNoon, Return::Looks, true},
        {"two weeks later", 14},  // the next event of that kind is running
        {"45 days later", 45}};
    std::erase_if(some,
                  [part](const Return& back) { return std::string_view(back.name).find(part) == part.npos; });
    return some;
}

}  // namespace test
