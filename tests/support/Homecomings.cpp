#include "support/Homecomings.h"

#include "../features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "features/album/StickerManager.h"
#include "features/events/EventRewardManager.h"
#include "features/story/Narrative.h"
#include "support/Player.h"
#include "support/Possessions.h"

#include <map>
#include <ranges>

namespace test {
namespace {

using namespace game;
using rt::Value;

// ---- the popups on the way, and the buttons that lead on; the back key closes all others ----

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
    {"MinimapPointsPopup", {"buttonStart"}},
    {"RetryRevampPopup", {"replayButton"}},
    {"GenericLevelFailedPopup", {"containerButtonReplay"}},
    {"TerritoryLevelFailedPopup", {"containerButtonReplay"}},
    {"TvtLevelFailedPopup", {"containerButtonReplay"}},
    {"BnBLevelFailedPopup", {"nextButton"}},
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
    {"race_event_intro_popup", {"okButton"}},  // if it is closed in another way, it opens at each visit
};

BaseUIBuilderPopup* openPopup() {
    BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
    return popup && popup->state() == BaseUIBuilderPopup::State::Open ? popup : nullptr;
}

class Answers {
public:
    explicit Answers(Player& game) : _game(game) {}

    void answer(BaseUIBuilderPopup& popup, const Buttons& buttons) {
        const rt::Ref<BaseUIBuilderPopup> keep(&popup);  // the popup may close by itself
        if (popup.name() == "race_event_main_popoup" && seesThePodium(popup)) return;
        if (const auto known = buttons.find(popup.name()); known != buttons.end()) {
            std::string reachable;
            const auto findOne = [&] {
                for (const std::string& button : known->second)
                    if (_game.waitFor(button, 0)) return reachable = button, true;
                return false;
            };
            if (!_game.waitUntil(findOne, 5)) return popup.closePopUp();
            _game.wait(0.5);  // until the button stands still
            if (_game.waitFor(reachable, 0)) _game.tap(reachable);
        } else if (std::exchange(_left, &popup) != &popup) {
            _game.press(rt::Key::Back);
        } else {
            popup.closePopUp();  // the back key did not close it
        }
    }

private:
    // The podium opens by itself, once the boats have sailed. A race that is still running has none.
    bool seesThePodium(const BaseUIBuilderPopup& race) {
        constexpr double SAILING = 10;
        return _game.waitUntil([&race] { return openPopup() != &race; }, SAILING);
    }

    Player& _game;
    const void* _left = nullptr;  // the popup that last got the back key; it may be gone
};

// ---- what the player owns ----

// How many stickers the player has drawn. A holo counts as one, because its saved number of copies may be too
// high: StickerDef::awardSticker raises it to the maximum once the player needs no more copies. A plain
// sticker that came after its holo also counts as one.
int stickersDrawn() {
    int count = 0;
    for (const StickerDef* sticker : Singleton::stickerManager().getStickersDefs()) {
        const StickerDef* holo =
            Singleton::stickerManager().getStickerDef(StickerDef::holoIdOf(sticker->id()));
        const bool isCountedForAll = holo && holo->isOwned() && holo->unlockedAt() <= sticker->unlockedAt();
        count += isCountedForAll ? 1 : sticker->duplicatedAmount();
    }
    return count;
}

// The Showboat's pot may still be on the table. It belongs to the player, since the event's end banks it.
void bankPots() {
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        event.bankPot();
        Singleton::eventRewardManager().settle(event);
    }
}

// What the player has, and the progress in each event that is still running. Says how many stickers there
// are, but not which, because they are drawn at random.
Value owned() {
    bankPots();
    Value all = possessions();
    all.set("stickers", stickersDrawn());
    for (const char* part : {"album", "drawn"}) all.remove(part);
    const User& user = Singleton::user();
    all.set("tokens", Singleton::seasonalNarrativeManager().getSeasonalTokensAmount())
        .set("coal", user.getCurrencyBalance("coal"))
        .set("savings", user.getCurrencyBalance("vessa_coins"))
        .set("level", user.unlockedLevelId());
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        const UserEventProgressVO reached = event.progress();
        const double points = std::max(reached.getScoreForEvent(event.type), double(reached.pointsCollected));
        all.set({event.id}, reached.currentProgress + reached.keys + points);
    }
    return all;
}

std::string difference(const Value& had, const Value& expected) {
    std::string text;
    const auto compare = [&](std::string_view name) {
        if (had[name] == expected[name]) return;
        text.append(text.empty() ? "" : ", ").append(name).append(" ").append(rt::toJson(had[name]));
        text.append(", not ").append(rt::toJson(expected[name]));
    };
    for (const auto& [name, amount] : expected.members()) compare(name);
    for (const auto& [name, amount] : had.members())
        if (!expected.has(name)) compare(name);
    return text;
}

// ---- an evening: a win, and closing the window at each step ----

constexpr std::string_view IN_THE_LEVEL = "in the level", AT_HOME = "at home";

struct Homecoming {
    std::string step;  // at which the window was closed
    const Return* back;
    Value owned;
};

class Evening {
public:
    enum Course { Wins, WinsWithoutServer, GivesUp };

    Evening(const Win& win, Course course, const std::vector<Return>& returns, std::string_view step)
        : _win(win), _course(course), _returns(returns), _step(step) {}

    // Lists what the player owned after coming back, for each step and each `Return`. The first entries are
    // the controls, for a player who had seen everything, and closed the window at home.
    std::vector<Homecoming> play() {
        _game.toHub(LEVEL);
        for (int visits = 0; visits < 2; ++visits) comeHome(_game);  // the first one loads the day's events
        if (_win.preparation) _win.preparation(_game);
        comeHome(_game);
        if (_course == WinsWithoutServer) _game.server().down();
        _course == GivesUp ? giveUp() : win();
        return std::move(_homecomings);
    }

private:
    void win() {
        _win.deed ? _win.deed(_game) : winALevel();
        closeHere("in the celebration", [this] { goHome(); });
    }

    // Uses up all moves, because moves that are left bring a bonus, which is up to chance.
    void winALevel() {
        walkToTheLevel();
        _game.swipeOnce();
        _game.waitForTheBoard();
        MatchManager& round = Player::board().matchManager();
        round.setMove(round.move() + round.moveLeft());
        if (round.playing()) round.forceFanfare();
        _game.wait(1);
    }

    void giveUp() {
        walkToTheLevel();
        _game.swipeOnce();
        _game.waitForTheBoard();
        closeHere(IN_THE_LEVEL, [this] {
            _game.press("qz_settings");
            _game.press("setting_home_button");
            goHome();
        });
    }

    void walkToTheLevel() {
        test::walkToTheLevel(_game, _win.door, [this](BaseUIBuilderPopup& popup) { meet(popup); });
    }

    void goHome() {
        while (BaseUIBuilderPopup* popup = nextPopup()) {
            if (std::exchange(_last, popup) == popup) {  // the last answer did not close this popup
                answer(*popup, HOME_AGAIN);
                continue;
            }
            return closeHere("over " + popup->name(), [&] {
                answer(*popup, HOME_AGAIN);
                goHome();
            });
        }
        _homeAt = rt::now();
        closeHere(AT_HOME, [] {});
    }

    // Closes the window at this step, and lets the player come back once for each `Return` that applies.
    // Before that, `playOn` plays the rest of the evening, which closes the window at each later step in the
    // same way. `Game::kill` then brings back the state of this step.
    void closeHere(std::string_view name, const std::function<void()>& playOn) {
        const std::string step(name);
        Singleton::gs().saveSoon();  // as the program does when its window is closed
        _game.runtime().step();
        _game.kill(playOn);
        const bool isControl = step == AT_HOME && _course != WinsWithoutServer;
        const bool isAsked = step.find(_step) != step.npos;
        for (const Return& back : _returns) {
            if (!isControl && (!isAsked || back.isServerAway != (_course == WinsWithoutServer))) continue;
            if (_course == GivesUp && back.way == Return::WinsFirst)
                continue;  // in the cup, this player may get a different level than the control
            _game.kill([&] { _homecomings.push_back({step, &back, comeBack(back)}); });
        }
    }

    Value comeBack(const Return& back) {
        constexpr double A_MINUTE = 60'000;
        const auto since = double(back.since == Return::TheWin ? _homeAt : onDay(_win.lastDay).now);
        _game.server().up();
        _game.restart((std::max(since + back.days * DAY, _homeAt + A_MINUTE) - double(rt::now())) / 1000);
        _game.pressPlay();
        if (back.way == Return::WinsFirst) winALevel();
        lookRound();
        for (int visits = 0; visits < 2; ++visits) {  // an arrival opens only one or two popups
            _game.restart(600);
            _game.pressPlay();
            lookRound();
        }
        return owned();
    }

    void lookRound() {
        while (BaseUIBuilderPopup* popup = nextPopup()) answer(*popup, HOME_AGAIN);
    }

    // ---- popups ----

    // Null once home stays quiet.
    BaseUIBuilderPopup* nextPopup() {
        constexpr double QUIET = 4, PATIENCE = 120;
        _game.wait(0.5);
        for (double quiet = 0, waited = 0; quiet < QUIET; _game.wait(0.5), waited += 0.5) {
            BaseUIBuilderPopup* popup = openPopup();
            if (popup && popup->name() != "SkipButtonPopup" && popup->name() != "LevelEndSlider")
                return popup;
            const bool isBusy = FLPopUpManager::getCurrentPopUp() || !_game.shows("MainMapHUD");
            quiet = isBusy ? 0 : quiet + 0.5;
            if (waited > PATIENCE) getStuck("home");
        }
        return nullptr;
    }

    void answer(BaseUIBuilderPopup& popup, const Buttons& buttons) {
        meet(popup);
        _answers.answer(popup, buttons);
    }

    void meet(BaseUIBuilderPopup& popup) {
        _answered.push_back(popup.name());
        if (_win.reads) _win.reads(popup);
    }

    [[noreturn]] void getStuck(const std::string& way) const {
        std::string last;
        for (const std::string& popup : _answered | std::views::reverse | std::views::take(5))
            last = popup + " " + last;
        throw std::runtime_error("there is no way " + way + " after " + last);
    }

    static constexpr int LEVEL = 93;

    const Win& _win;
    const Course _course;
    const std::vector<Return>& _returns;
    const std::string_view _step;
    std::vector<Homecoming> _homecomings;
    rt::Milliseconds _homeAt = 0;
    std::vector<std::string> _answered;
    const void* _last = nullptr;  // the latest popup on the way home; it may be gone
    Player _game{{.ground = onDay(_win.firstDay),
                  .documents = {// no daily wheel, and none after Hard levels: their prizes are random
                                {"FeaturesConfig", Value::object({{"dailyBonusMinLevel", 9999}})},
                                {"HardLevelConfig", Value::object({{"definitions", Value::object()}})}}}};
    Answers _answers{_game};
};

}  // namespace

void comeHome(Player& game) {
    game.restart();
    game.pressPlay();
    closeWhatComes(game);
}

void walkToTheLevel(Player& game, std::string_view door,
                    const std::function<void(BaseUIBuilderPopup&)>& meets) {
    Answers answers(game);
    std::string last;
    const auto isThere = [&game] { return game.shows("board") && Player::board().matchManager().playing(); };
    for (double waited = 0; !isThere(); game.wait(0.5), waited += 0.5) {
        if (waited > 90) throw std::runtime_error("there is no way to the level after " + last);
        game.runtime().random() = rt::Random(1);  // the same level has the same board
        if (BaseUIBuilderPopup* popup = openPopup()) {
            last = popup->name();
            if (meets) meets(*popup);
            answers.answer(*popup, TO_THE_LEVEL);
        } else if (!FLPopUpManager::getCurrentPopUp() && game.waitFor(door, 0)) {
            game.tap(door);
        }
    }
    game.waitForTheBoard();
}

std::vector<std::string> losses(const Win& win, const std::vector<Return>& returns, std::string_view step) {
    std::vector<std::string> lines;
    bool hasBeenTried = false;
    const auto compare = [&](const std::vector<Homecoming>& some, const std::vector<Homecoming>& controls) {
        for (const auto& [closed, back, has] : some) {
            hasBeenTried |= closed.find(step) != closed.npos;
            const std::string lost =
                difference(has, std::ranges::find(controls, back, &Homecoming::back)->owned);
            if (lost.empty()) continue;
            lines.push_back(std::string(win.name).append(", closed ").append(closed));
            lines.back().append(", back ").append(back->name).append(": ").append(lost);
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
    if (!hasBeenTried)
        throw std::runtime_error(std::string("there is no such return from \"").append(step) + '"');
    return lines;
}

}  // namespace test
