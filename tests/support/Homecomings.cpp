#include "support/Homecomings.h"

#include "../features/events/SampleEvents.h"
#include "../features/heist/play/InTheCellar.h"
#include "../features/story/Theatre.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/story/Narrative.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "support/Player.h"
#include "support/Possessions.h"
#include "support/Quests.h"
#include "support/Race.h"
#include "ui/popups/NamedPopups.h"

#include <iostream>
#include <map>
#include <ranges>

namespace test {
namespace {

using namespace game;
using rt::Value;

constexpr int LEVEL = 93;
constexpr const char* TOWN = "nextLevelButton";

// Where a popup has one, it is pressed; any other popup is closed.
using Buttons = std::map<std::string_view, std::vector<std::string>>;

std::vector<std::string> nodes(std::string_view prefix, std::string_view button) {
    std::vector<std::string> names{"startButton"};
    for (int node = 0; node < 10; ++node)
        names.push_back(std::string(prefix) + std::to_string(node) + std::string(button));
    return names;
}

const Buttons TO_THE_LEVEL{
    {"FTUERevampPopup", {"buttonNext"}},
    {"PregameRevampPopup", {"button_next"}},
    {"EocIntroPopup", {"playBtn"}},
    {"EocPlayLevelPopup", {"button_next"}},
    {"EOCHudPopup", {"node"}},
    {"DizzyOffPlayLevelPopup", {"button_next"}},
    {"EventWetIntroPopup", {"playBtn"}},
    {"EventIntroPopup", {"playBtn"}},
    {"EventHelpPopup", {"playBtn"}},
    {"MiniMapDisplayPopup", nodes("node", "/containerButton")},
    {"MiniMapEventPlayLevelPopup", {"button_next"}},
    {"MinimapTerritoryPopup", nodes("node_", "")},
    {"EventTerritoryIntroPopup", {"playBtn"}},
    {"EventTerritoryHelpPopup", {"goButton"}},
    {"EventTerritoryHelp02Popup", {"goButton"}},
    {"TerritoryDisplayPopup", nodes("stall", "/nodeButton")},
    {"TerritoryPlayLevelPopup", {"button_next"}},
    {"EventTeamRoundStartPopup", {"button_next"}},
    {"EventTeamPickPopup", {"team02_button"}},
    {"TeamVsTeamPlayLevelPopup", {"button_next"}},
};

const Buttons HOME_AGAIN{
    {"ConfirmQuitGamePopUp", {"Quit_button"}},
    {"EventTeamConfirmQuitGamePopUp", {"Quit_button"}},
    {"HighRollersQuitPopup", {"giveup_button"}},
    {"BnBLevelFailedPopup", {"nextButton"}},
    {"PostGameRevampPopup", {"buttonMap"}},
    {"LevelCompletedBasePopup", {"button_next"}},
    {"EventTerritoryCompletePopup", {"button_next"}},
    {"TvtLevelCompletedPopup", {"button_next"}},
    {"EocLevelCompletedPopup", {"button_next"}},
    {"PointsEventWinPopup", {"button_next"}},
    {"CollectorWinPopup", {"button_next"}},
    {"EventEndRewardsPopup", {"claimButton"}},
    {"RaceEventPodiumPopup", {"tapAnywhereButton"}},
    {"FakeClaimPopup", {"okButton"}},
    {"HeistEndWinPopup", {"leaveButton"}},
    {"MinimapPointsPopup", {"button_close"}},
    {"race_event_intro_popup", {"okButton"}},  // who closes it unread meets it each time
};

// Which stickers he has drawn is up to chance. What was reached in an event counts until its prizes have been
// paid.
Value owned() {
    Value all = possessions();
    all.set("stickers", all["album"].toInt() + all["drawn"].toInt());
    for (const char* part : {"album", "drawn"}) all.remove(part);
    const User& user = Singleton::user();
    all.set("tokens", Singleton::seasonalNarrativeManager().getSeasonalTokensAmount())
        .set("coal", user.getCurrencyBalance("coal"))
        .set("savings", user.getCurrencyBalance("vessa_coins"))
        .set("level", user.unlockedLevelId());
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        const UserEventProgressVO reached = event.progress();
        all.set({event.id}, reached.currentProgress + reached.count + reached.keys +
                                reached.getScoreForEvent(event.type));
    }
    return all;
}

std::string difference(const Value& had, const Value& expected) {
    std::string text;
    const auto add = [&](std::string_view name) {
        if (had[name] == expected[name]) return;
        text.append(text.empty() ? "" : ", ").append(name).append(" ");
        text.append(rt::toJson(had[name])).append(", not ").append(rt::toJson(expected[name]));
    };
    for (const auto& [name, amount] : expected.members()) add(name);
    for (const auto& [name, amount] : had.members())
        if (!expected.has(name)) add(name);
    return text;
}

constexpr std::string_view IN_THE_LEVEL = "in the level", AT_HOME = "at home";

struct Homecoming {
    std::string step;
    const Return* back;
    Value owned;
};

// One evening of the player, who wins or gives the level up. Wherever the window is closed on the way, he
// comes back from there once for each return.
class Evening {
public:
    enum Deed { Wins, WinsWithoutServer, GivesUp };

    Evening(const Win& win, Deed deed, const std::vector<Return>& returns, std::string_view step)
        : _win(win), _deed(deed), _returns(returns), _step(step) {}

    // The first are those from a quiet home, when he has seen everything.
    std::vector<Homecoming> play() {
        arrive();
        if (_deed == WinsWithoutServer) _game.server().down();
        if (_deed == GivesUp) {
            walkToTheLevel();
            _game.swipeOnce();
            _game.waitForTheBoard();
            closeHere(IN_THE_LEVEL, [this] {
                _game.press("qz_settings");
                _game.press("setting_home_button");
                goHome();
            });
            return std::move(_homecomings);
        }
        if (_win.deed) {
            _win.deed(_game);
        } else {
            walkToTheLevel();
            _game.winWithTheFirstMove();
        }
        closeHere("in the celebration", [this] { goHome(); });
        return std::move(_homecomings);
    }

private:
    void arrive() {
        if (_win.isRare) _game.server().content("calendarSettings", R"({"allEvents": true})");
        _game.toHub(LEVEL);
        if (_win.place == Win::BeyondTheMap) finishTheMap();
        comeHome();
        comeHome();  // the first time he hears of the day's events
        if (_win.preparation) _win.preparation(_game);
        if (_win.isOnTheEve) _game.runtime().time().advance(24 * 3600);
        for (const auto& [type, progress] : _win.before) changeProgress(idOf(type), progress);
        comeHome();
    }

    void comeHome() {
        _game.restart();
        _game.pressPlay();
        closeWhatComes(_game);
    }

    static std::string idOf(std::string_view type) {
        const EventDef* event = Singleton::eventManager().getActiveEvent(type);
        if (!event) throw std::runtime_error(std::string("no event runs of the type ").append(type));
        return event->id;
    }

    static BaseUIBuilderPopup* openPopup() {
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        return popup && popup->state() == BaseUIBuilderPopup::State::Open ? popup : nullptr;
    }

    // None once home stays quiet.
    BaseUIBuilderPopup* nextPopup() {
        _game.wait(0.5);
        for (double quiet = 0, waited = 0; quiet < 4; _game.wait(0.5)) {
            if (BaseUIBuilderPopup* popup = openPopup(); popup && !isOfTheCelebration(popup->name()))
                return popup;
            const bool isBusy = FLPopUpManager::getCurrentPopUp() || !_game.shows("MainMapHUD");
            quiet = isBusy ? 0 : quiet + 0.5;
            if ((waited += 0.5) > 120) getStuck("home");
        }
        return nullptr;
    }

    // These come and go by themselves.
    static bool isOfTheCelebration(std::string_view popup) {
        return popup == "SkipButtonPopup" || popup == "LevelEndSlider";
    }

    void answer(BaseUIBuilderPopup& popup, const Buttons& buttons) {
        const rt::Ref<BaseUIBuilderPopup> keep(&popup);
        _popups.push_back(popup.name());
        if (const auto known = buttons.find(popup.name()); known != buttons.end()) {
            std::string_view reachable;
            const auto isReachable = [&](std::string_view button) { return _game.waitFor(button, 0); };
            const auto findOne = [&] {
                const auto found = std::ranges::find_if(known->second, isReachable);
                if (found != known->second.end()) reachable = *found;
                return !reachable.empty();
            };
            if (_game.waitUntil(findOne, 5)) {
                _game.wait(0.5);  // until it stands still
                if (isReachable(reachable)) _game.tap(reachable);
                return;
            }
        }
        if (std::exchange(_lastAnswered, &popup) != &popup) return _game.press(rt::Key::Back);
        popup.closePopUp();
    }

    [[noreturn]] void getStuck(const std::string& way) {
        std::string last;
        for (const std::string& popup : _popups | std::views::reverse | std::views::take(5))
            last = popup + " " + last;
        throw std::runtime_error("there is no way " + way + " after " + last);
    }

    void walkToTheLevel() {
        for (double waited = 0; !_game.shows("board"); _game.wait(0.5), waited += 0.5) {
            if (waited > 90) getStuck("to the level");
            if (BaseUIBuilderPopup* popup = openPopup())
                answer(*popup, TO_THE_LEVEL);
            else if (!FLPopUpManager::getCurrentPopUp() && _game.waitFor(_win.door, 0))
                _game.tap(_win.door);
        }
        _game.waitForTheBoard();
    }

    // Through all that comes, until home stays quiet.
    void goHome() {
        while (BaseUIBuilderPopup* popup = nextPopup()) {
            if (std::exchange(_lastPopup, popup) == popup) {
                answer(*popup, HOME_AGAIN);
                continue;
            }
            closeHere("over " + popup->name(), [&] {
                answer(*popup, HOME_AGAIN);
                goHome();
            });
            return;
        }
        _homeAt = rt::now();
        closeHere(AT_HOME, [] {});
    }

    bool isAsked(std::string_view step) const { return step.find(_step) != step.npos; }

    // First the player sees the rest. Then the window turns out to have been closed here.
    void closeHere(std::string_view name, const std::function<void()>& playOn) {
        const std::string step(name);
        Singleton::gs().saveSoon();  // as the program does when its window is closed
        _game.runtime().step();
        _game.kill(playOn);
        for (const Return& back : _returns) {
            const bool isControl = step == AT_HOME && _deed != WinsWithoutServer;
            if (!isControl && (!isAsked(step) || back.isServerAway != (_deed == WinsWithoutServer))) continue;
            _game.kill([&] { _homecomings.push_back({step, &back, comeBack(back)}); });
        }
    }

    Value comeBack(const Return& back) {
        const rt::Milliseconds noon = onDay(back.since == Return::TheEnd ? _win.lastDay : _win.firstDay).now;
        const auto then = std::max(noon + rt::Milliseconds(back.days * DAY), _homeAt + 60'000);
        _game.server().up();
        _game.restart(double(then - rt::now()) / 1000);
        _game.pressPlay();
        if (back.way == Return::WinsFirst) {
            walkToTheLevel();
            _game.winWithTheFirstMove();
        }
        for (int visits = 0; visits < 3; ++visits) {
            if (visits > 0) {
                _game.restart(600);
                _game.pressPlay();
            }
            lookRound();
        }
        return owned();
    }

    void lookRound() {
        while (BaseUIBuilderPopup* popup = nextPopup()) answer(*popup, HOME_AGAIN);
    }

    const Win& _win;
    const Deed _deed;
    const std::vector<Return>& _returns;
    const std::string_view _step;
    std::vector<Homecoming> _homecomings;
    std::vector<std::string> _popups;  // that were answered
    const void *_lastPopup = nullptr, *_lastAnswered = nullptr;
    rt::Milliseconds _homeAt = 0;
    Player _game{{.ground = onDay(_win.firstDay - _win.isOnTheEve),
                  .documents = {{"FeaturesConfig", Value::object({{"dailyBonusMinLevel", 9999}})}}}};
};

}  // namespace

// ---- what some need besides ----

static void enterTheLeague(Player& game) {
    game.press("WLBadge");
    game.press("WeekendLeaguePreEventPopup/purchaseButton");
    game.press("WeekendLeaguePreEventPopup/registerButton");
    game.wait(3);
}

static void leadTheRace(Player& game) {
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    race.setTutorialSeen(true);
    game.press("RaceEventBadge");
    game.press("goButton");
    game.press("playButton");
    game.wait(4);
    closeWhatComes(game);
    race.setUserLevelsBeaten(14);
}

static void leaveOneToDo(Quest* quest) {
    if (quest && quest->requirement())
        quest->requirement()->setCount(quest->requirement()->targetAmount() - 1);
}

static void nearlyDoTheQuests(Player&) {
    for (const auto& quest : startTheFirstQuests().activeQuests) leaveOneToDo(quest.get());
    Singleton::user().updateQuests();
}

static void nearlyDoTheLanternsQuests(Player&) {
    NarrativeQuestManager& quests = Singleton::seasonalNarrativeManager().questManager();
    for (const std::string_view difficulty : NarrativeQuestManager::DIFFICULTIES)
        leaveOneToDo(quests.getQuest(difficulty));
}

static void watchAnEpisode(Player& game) {
    constexpr int END = 99;
    bus().send(NotificationType::CHANGE_CURRENT_SCREEN, "narrative");
    game.wait(1);
    watchFrom(game, {0, END, END});
    turnPage(game, 2);
    game.tap("claimButton");
}

static void leaveWithTheLoot(Player& game) {
    game.press("HeistBadge");
    game.press("HeistIntroPopup/playTheHeistButton");
    tapDoor(game, 0);
    game.press("bounceButton");
    game.press("HeistAreYouSureWinPopup/exitButton");
    game.waitToSee("HeistEndWinPopup");
}

static void openTheMorningPost(Player& game) {
    Singleton::popupFlowManager().eventPlayPopup(*Singleton::eventManager().getActiveEvent("LIE"));
    game.press("EventCalendarPopup/claimBtn");
}

static void openABoxOfTheCatch(Player& game) {
    Singleton::user().addCurrency(49, "coal", User::Source::Earned);
    NamedPopups::queue("EventMysteryBoxPopup",
                       {.eventId = Singleton::eventManager().getActiveEvent("MBE")->id});
    game.press("mboxSmallBtn");
}

static void winForTheJar(Player& game) {
    NamedPopups::queue("MinimapPointsPopup",
                       {.eventId = Singleton::eventManager().getActiveEvent("CPE")->id});
    game.press("buttonStart");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.wait(3);
    game.winWithTheFirstMove();
}

const std::vector<Win>& wins() {
    static const std::vector<Win> all{
        {"river", 1, 3, "WNWBadge"},
        {"hill", 8, 10, "BNBBadge", Win::InTown, {{"LTM", R"({"keys": 30})"}}},
        {"carts", 11, 12, "WNWBadge"},
        {"market", 4, 5, "ETTBadge", Win::InTown, {{"ETT", R"({"count": 1})"}}},
        {"delivery run", 1, 3, TOWN},
        {"harvest", 4, 5, TOWN},
        {"harvest's milestone",
         4,
         5,
         TOWN,
         Win::InTown,
         {{"COE", R"({"pvpScore": 499, "previousPvpScore": 499})"}}},
        {"pie", 6, 7, TOWN},
        {"pie's milestone",
         6,
         7,
         TOWN,
         Win::InTown,
         {{"PVP", R"({"collectionScore": 13, "currentProgress": 5})"}}},
        {"tug", 6, 7, "TVTBadge"},
        {"showboat", 11, 12, TOWN},
        {"showboat's milestone", 11, 12, TOWN, Win::InTown, {{"HRE", R"({"count": 15})"}}},
        {.name = "league",
         .firstDay = 13,
         .lastDay = 14,
         .door = TOWN,
         .preparation = enterTheLeague,
         .isOnTheEve = true},
        {"party", 4, 7, TOWN, Win::BeyondTheMap},
        {"party's milestone",
         4,
         7,
         TOWN,
         Win::BeyondTheMap,
         {{"EOC", R"({"collectionScore": 46, "currentProgress": 17})"}}},
        {"cup", 8, 14, TOWN, Win::BeyondTheMap, {{"DRO", R"({"shownPopups": ["FTUE"]})"}}},
        {"cup's milestone",
         8,
         14,
         TOWN,
         Win::BeyondTheMap,
         {{"DRO", R"({"collectionScore": 46, "currentProgress": 17, "shownPopups": ["FTUE"]})"}}},
        {"cup's race",
         8,
         14,
         TOWN,
         Win::BeyondTheMap,
         {{"DRO", R"({"shownPopups": ["FTUE"]})"}, {"FIR", R"({"collectionScore": 49})"}}},
        {.name = "regatta", .firstDay = 10, .lastDay = 11, .door = TOWN, .preparation = leadTheRace},
        {.name = "quests", .firstDay = 1, .lastDay = 1, .door = TOWN, .preparation = nearlyDoTheQuests},
        {.name = "lanterns",
         .firstDay = 8,
         .lastDay = 10,
         .door = TOWN,
         .preparation = nearlyDoTheLanternsQuests},
        {.name = "story", .firstDay = 1, .lastDay = 1, .door = TOWN, .deed = watchAnEpisode},
        {.name = "heist", .firstDay = 1, .lastDay = 1, .door = TOWN, .deed = leaveWithTheLoot},
        {.name = "post",
         .firstDay = 1,
         .lastDay = 5,
         .door = TOWN,
         .deed = openTheMorningPost,
         .isRare = true},
        {.name = "catch", .firstDay = 6, .lastDay = 7, .door = TOWN, .deed = openABoxOfTheCatch},
        {.name = "firefly",
         .firstDay = 13,
         .lastDay = 14,
         .door = TOWN,
         .deed = winForTheJar,
         .isRare = true},
    };
    return all;
}

const std::vector<Return>& returns() {
    static const std::vector<Return> all{
        {"at once", 0},
        {"at once, and wins first", 0, Return::TheWin, Return::WinsFirst},
        {"the next morning", 0.8},
        {"the next morning, and wins first", 0.8, Return::TheWin, Return::WinsFirst},
        {"after the end", 0.6, Return::TheEnd},
        {"after the end, with no server till then", 0.6, Return::TheEnd, Return::Looks, true},
        {"two weeks later", 14},
        {"45 days later", 45},
    };
    return all;
}

std::vector<std::string> losses(const Win& win, const std::vector<Return>& returns, std::string_view step) {
    std::vector<std::string> lines;
    const auto compare = [&](const std::vector<Homecoming>& some, const std::vector<Homecoming>& controls) {
        for (const Homecoming& one : some) {
            const Homecoming& control = *std::ranges::find(controls, one.back, &Homecoming::back);
            const std::string lost = difference(one.owned, control.owned);
            if (lost.empty()) continue;
            lines.push_back(std::string(win.name)
                                .append(", closed ")
                                .append(one.step)
                                .append(", back ")
                                .append(one.back->name)
                                .append(": ")
                                .append(lost));
        }
    };
    const std::vector<Homecoming> sawAll = Evening(win, Evening::Wins, returns, step).play();
    compare(sawAll, sawAll);
    if (std::ranges::count(returns, true, &Return::isServerAway))
        compare(Evening(win, Evening::WinsWithoutServer, returns, step).play(), sawAll);
    if (!win.deed && IN_THE_LEVEL.find(step) != step.npos) {
        const std::vector<Homecoming> gaveUp = Evening(win, Evening::GivesUp, returns, step).play();
        compare(gaveUp, gaveUp);
    }
    return lines;
}

}  // namespace test
