#include "Explorer.h"

#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/touch/Input.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "support/Campaign.h"
#include "support/Tutorials.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <iostream>
#include <ranges>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace ways {

using namespace game;
using test::Player;
namespace fs = std::filesystem;

namespace {

constexpr int LONGEST_WAYS[] = {2, 4, 7, 11};  // in deeds: each round tries longer ways
constexpr unsigned MOST_SECONDS_A_DEED = 120;  // in real time

void waitForOtherThreads() {  // fork does not copy other threads
    while (std::distance(fs::directory_iterator("/proc/self/task"), fs::directory_iterator()) > 1)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

}  // namespace

Explorer::Explorer(test::Player& game, const Road& road, const Circumstance& circumstance,
                   const Limits& limits)
    : _game(game), _road(road), _circumstance(circumstance), _limits(limits) {}

Place Explorer::begin(const Moment& moment) {
    if (!moment.reach) _road.deed(_game);
    _circumstance.arrange(_game);
    if (moment.reach) moment.reach(_game);
    if (_limits.tried && moment.isInTheLevel) swipeOn({"the last move"}, 14);
    if (testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed())
        throw std::runtime_error("this beginning was not reached");
    return settle();
}

std::vector<Find> Explorer::explore(const Moment& moment) {
    branch({.to = "the beginning"}, [&] {
        const Place place = begin(moment);
        tell({.to = place.name, .arrives = place.isFree()});
        for (const int length : LONGEST_WAYS) {
            _longest = length;
            _chart.forgetEntries();
            walkOn(place, {});
        }
    });
    // Second taps are tried without `goAstray`, so that a row of similar places would pass for a dead end.
    return _chart.finds(_limits.tried ? Chart::DeadEnds::Ignored : Chart::DeadEnds::Reported);
}

void Explorer::follow(const Moment& moment, std::string_view way, const std::string& pictures) {
    Place place = begin(moment);
    for (int number = 0;; ++number) {
        _game.savePicture(pictures + "/" + std::to_string(number) + ".png");
        std::cout << number << ": " << place.name << std::endl;
        const std::vector<Deed> deeds = deedsAt(place, {});
        const auto next = std::ranges::find_if(
            deeds, [&](const Deed& deed) { return (std::string(way) + ",").starts_with(deed.name() + ","); });
        if (next == deeds.end()) return;
        way.remove_prefix(std::min(way.size(), next->name().size() + 2));
        place = act(*next, place);
    }
}

// ---- walking ----

void Explorer::walkOn(const Place& place, const Way& way) {
    if (way.length >= _longest || !_chart.enter(place.name, way.length)) return;
    for (const Deed& deed : deedsAt(place, way)) {
        if (Clock::now() > _limits.end) return;
        Way further{way.deeds + (way.length > 0 ? ", " : "") + deed.name(), way.length + 1,
                    way.hasBeenAway || deed.kind == Deed::StayAway};
        if (_limits.tried) hurry(deed, place, further);
        branch({place.name, "there", further.deeds, further.length}, [&] { take(deed, place, further); });
    }
    tell({.from = place.name, .length = way.length});
    if (!_limits.tried && !_chart.leadsOn(place.name))
        branch({place.name, "there", way.deeds, way.length}, [&] { goAstray(place, way); });
}

// Some places look alike, such as the floors of the heist's cellar, or a popup that shows one prize after the
// other. walkOn takes them for one place, and stops at the second floor or prize. But often only the last one
// leads on. So this function plays at random until it reaches a place that leads on.
void Explorer::goAstray(Place place, Way way) {
    const std::string from = place.name;
    const rt::Milliseconds end = rt::now() + 600'000;  // of the game's time
    way.hasBeenAway = true;
    while (rt::now() < end && !_chart.leadsOn(place.name)) {
        if (Clock::now() > _limits.end)
            return tell({from, "a place that nobody has seen", way.deeds, way.length});
        std::vector<Deed> choice = deedsAt(place, way);
        if (!place.buttons.empty())
            std::erase_if(choice, [](const Deed& deed) { return deed.kind != Deed::Tap; });
        alarm(MOST_SECONDS_A_DEED);
        act(choice[_chance() % choice.size()]);
        place = settle();
    }
    if (!_chart.leadsOn(place.name)) return;
    way.deeds += " and so on";
    ++way.length;
    tell({from, place.name, way.deeds, way.length, place.isFree()});
    if (!place.isFree()) walkOn(place, way);
}

void Explorer::take(const Deed& deed, const Place& from, Way way) {
    ++_limits.steps;
    const std::size_t complaints = _game.complaints().size();
    const Place place = act(deed, from);
    const Step step{from.name, place.name, way.deeds, way.length, place.isFree(), faultSince(complaints)};
    if (!_limits.tried && step.arrives && !_chart.knows(from.name, place.name))
        branch(step, [&] {
            Step vain = step;
            vain.fault = place.isHome ? "home does not answer" : "the board does not answer";
            if (!answers(place)) tell(vain);
        });
    tell(step);
    if (!place.isFree()) walkOn(place, way);
}

// Calls `rest` in a copy of the game, so that this game stays as it is. Waits for the copy, and notes all
// that the copy has found.
void Explorer::branch(Step ifItBreaks, const std::function<void()>& rest) {
    waitForOtherThreads();
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe is left");
    const fs::path folder = fs::absolute("copy");
    const pid_t copy = fork();
    if (copy == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        alarm(MOST_SECONDS_A_DEED);
        close(ends[0]);
        if (_parent >= 0) close(_parent);
        _parent = ends[1];
        fs::create_directory(folder);
        fs::copy("save", folder / "save", fs::copy_options::recursive);
        fs::current_path(folder);
        try {
            rest();
        } catch (const std::exception& error) {
            ifItBreaks.fault = error.what();
            tell(ifItBreaks);
        }
        _exit(0);
    }
    alarm(0);  // the copy has its own alarm
    close(ends[1]);
    FILE* const told = fdopen(ends[0], "r");
    char* line = nullptr;
    for (std::size_t room = 0; getline(&line, &room, told) > 0;) tell(Step::of(line));
    std::free(line);
    std::fclose(told);
    int status = 0;
    waitpid(copy, &status, 0);
    if (status != 0) {
        ifItBreaks.fault = WTERMSIG(status) == SIGALRM ? "the game hangs" : "the game crashes";
        tell(ifItBreaks);
    }
    std::error_code ignored;
    fs::remove_all(folder, ignored);
}

void Explorer::tell(const Step& step) {
    _chart.add(step);
    if (_parent < 0) return;
    const std::string line = step.line() + "\n";
    for (std::size_t sent = 0; sent < line.size();) {
        const ssize_t part = write(_parent, line.data() + sent, line.size() - sent);
        if (part <= 0) _exit(1);
        sent += std::size_t(part);
    }
}

// ---- what the player does ----

std::string Deed::name() const {
    switch (kind) {
    case Tap: return button;
    case TapInHaste: return button + " and the back key at once";
    case TapAsACampaignOpens: return button + " as a campaign opens";
    case TapAnywhere: return "a tap anywhere";
    case DoAsShown: return "what the lesson shows";
    case PressTheBackKey: return "the back key";
    case Wait: return "some patience";
    case StayAway: return "a long absence";
    }
    return {};
}

std::vector<Deed> Explorer::deedsAt(const Place& place, const Way& way) {
    std::vector<Deed> deeds;
    for (const std::string& button : place.buttons) {
        if (place.isHome && !_road.door.empty() && button.find(_road.door) == button.npos) continue;
        deeds.push_back({Deed::Tap, button});
        if (_circumstance.isInHaste) deeds.push_back({Deed::TapInHaste, button});
        if (place.isHome) deeds.push_back({Deed::TapAsACampaignOpens, button});
    }
    if (_limits.tried) std::erase_if(deeds, [](const Deed& deed) { return deed.kind != Deed::Tap; });
    std::ranges::shuffle(deeds, _chance);
    // If there is nothing to tap at home, the road's button (Road::door) has not appeared yet.
    if (place.isHome && deeds.empty()) deeds.push_back({Deed::Wait});
    if (place.isHome) return deeds;
    deeds.insert(deeds.begin(), {Deed::PressTheBackKey});
    if (!test::openInTheTutorial().empty()) deeds.push_back({Deed::DoAsShown});
    if (place.buttons.empty()) deeds.push_back({Deed::TapAnywhere});
    if (_limits.tried) return deeds;
    if (!place.isABoard) deeds.push_back({Deed::Wait});
    if (!place.isABoard && !way.hasBeenAway && _circumstance.meanwhile != Circumstance::Nothing)
        deeds.push_back({Deed::StayAway});
    return deeds;
}

// Repeats the deed while nothing changes, as one popup may show many prizes in turn.
Place Explorer::act(const Deed& deed, const Place& from) {
    int tries = deed.kind == Deed::TapAnywhere ? 3
                : deed.kind != Deed::Tap       ? 1
                : from.buttons.size() > 1      ? (_limits.tried ? 1 : 3)
                                               : 40;
    while (true) {
        alarm(MOST_SECONDS_A_DEED);
        act(deed);
        const Place place = settle();
        if (place.name != from.name || --tries == 0) return place;
    }
}

void Explorer::act(const Deed& deed) {
    rt::DisplayObject* button = deed.button.empty() ? nullptr : buttonNamed(deed.button);
    if (!button && !deed.button.empty()) return;  // the button has gone
    const rt::Point point =
        button ? *_game.reachablePointOf(*button) : rt::Rect::of(_game.stage().size()).center();
    switch (deed.kind) {
    case Deed::Tap:
    case Deed::TapAnywhere: return _game.tap(point);
    case Deed::TapInHaste:
        _game.tap(point);
        _game.wait(0.1);
        return _game.press(rt::Key::Back);
    case Deed::DoAsShown: return doAsShown();
    case Deed::PressTheBackKey: return _game.press(rt::Key::Back);
    case Deed::Wait: return _game.wait(12);
    case Deed::StayAway: return stayAway();
    case Deed::TapAsACampaignOpens:
        _game.runtime().input().press(point);
        test::showCampaign();
        _game.runtime().input().release(point);
        _game.wait(3);
        Singleton::crmManager().pressBackKey();
    }
}

void Explorer::doAsShown() {
    const std::vector<rt::Point> open = test::openInTheTutorial();
    if (!open.empty()) open.size() == 2 ? _game.swipe(open[0], open[1]) : _game.tap(open[0]);
}

void Explorer::stayAway() {
    double seconds = 40 * 60;  // long enough for all hearts to grow
    if (_circumstance.meanwhile == Circumstance::AnEventEnds) {
        const EventDef* flow = Singleton::eventManager().flowEvent();
        double end = flow ? flow->endTime : 1e15;
        for (const EventDef& event : Singleton::eventManager().getActiveEvents())
            if (!flow) end = std::min(end, event.endTime);
        seconds = std::clamp((end - double(rt::now())) / 1000 + 5, 5.0, 14 * 86'400.0);
    }
    _game.runtime().enterBackground();
    _game.runtime().step(seconds);
    _game.runtime().enterForeground();
}

// Home or a board may look right, and still not react to the player.
bool Explorer::answers(const Place& place) {
    if (place.isTheDesktop) return true;
    const auto hasAnswered = [&] {
        if (place.isHome) {
            if (_game.waitFor("nextLevelButton")) _game.tap("nextLevelButton");
            return _game.waitUntil([] { return FLPopUpManager::getCurrentPopUp(); }, 15);
        }
        const int before = Player::board().matchManager().move();
        _game.swipeOnce();
        return _game.waitUntil([&] { return Player::board().matchManager().move() != before; }, 8);
    };
    if (hasAnswered()) return true;
    if (place.isABoard) _game.press(rt::Key::Back);  // closes a tutorial's card, or puts a selected tool back
    return settle().name != place.name || hasAnswered();  // another page of home is an answer, too
}

// Returns the first fault that was logged after the first `count` complaints; empty if there is none.
// "Nothing followed" and "Nobody ended" are faults, too: no feature had opened the next popup, or closed the
// loading popup, so the game had to go on by itself.
std::string Explorer::faultSince(std::size_t count) const {
    for (const std::string& complaint : _game.complaints() | std::views::drop(count))
        for (const char* fault : {"Nothing followed", "Nobody ended", "Uncaught error"})
            if (complaint.starts_with(fault)) return complaint;
    return {};
}

// ---- what shows ----

// Waits until nothing moves any more. A place that offers nothing may still be changing to another.
Place Explorer::settle() {
    constexpr double STILL = 1, MOST = 36;  // seconds
    const auto isInMotion = [this] {
        return _game.runtime().input().locked() ||
               std::ranges::any_of(FLPopUpManager::getAllPopUps(),
                                   [](const rt::Ref<rt::DisplayObject>& object) {
                                       const auto popup = object.as<BaseUIBuilderPopup>();
                                       return popup && popup->state() != BaseUIBuilderPopup::State::Open;
                                   });
    };
    Place place;
    double still = 0;
    for (double waited = 0; waited < MOST; waited += 0.5) {
        _game.wait(0.5);
        if (_game.runtime().quitting()) return {.name = "the desktop", .isTheDesktop = true};
        still = isInMotion() ? 0 : still + 0.5;
        if (still < STILL) continue;
        const std::string before = std::exchange(place, look()).name;
        if (place.offersAnything() && place.name == before) return place;
    }
    return place;
}

// The object's path, which begins at the nearest parent that is named after a class.
static std::string nameOf(const rt::DisplayObject& object) {
    std::string name;
    for (const rt::DisplayObject* at = &object; at; at = at->parent()) {
        if (at->name().empty()) continue;
        name = at->name() + (name.empty() ? "" : "/" + name);
        if (std::isupper(static_cast<unsigned char>(at->name().front()))) break;
    }
    return name;
}

static std::string withoutNumbers(std::string name) {
    std::erase_if(name, [](unsigned char letter) { return std::isdigit(letter); });
    return name;
}

Place Explorer::look() {
    constexpr int MOST_ALIKE = 3;  // how many buttons of a long row are tried
    Place place{.name = std::string(_game.screen())};
    std::set<std::string> names;
    std::map<std::string, int> alike;
    test::walk(_game.stage(), [&](rt::DisplayObject& object, int) {
        if (!object.showsHandCursor() && !object.hasListener(rt::TAPPED.name)) return;
        const std::string name = nameOf(object);
        if (names.contains(name) || alike[withoutNumbers(name)] >= MOST_ALIKE) return;
        if (!_game.reachablePointOf(object)) return;
        ++alike[withoutNumbers(name)];
        names.insert(name);
    });
    place.buttons.assign(names.begin(), names.end());

    if (Player::hearts() == 0) place.name += " without hearts";
    const auto popups = FLPopUpManager::getAllPopUps();
    for (const auto& popup : popups) place.name += ", " + popup->name();
    const game::TutorialDef* lesson = Singleton::tutorialManager().tutorial();
    if (lesson) place.name += ", " + lesson->id;
    for (const char* speech : {"tutorial_balloon", "tutorialText"}) {  // tells a lesson's steps apart
        if (!_game.shows(speech)) continue;
        place.name += " \"" + _game.textOf(speech) + '"';
        place.isTaught = true;
    }
    if (popups.empty() && !lesson && !Singleton::crmManager().hasPopup()) {
        Board& board = Player::board();
        place.isHome =
            std::ranges::any_of(names, [](const auto& it) { return it.ends_with("nextLevelButton"); });
        const bool isPlayable =
            _game.shows("board") && board.interactable() && board.matchManager().playing();
        (isPlayable ? place.isABoard : place.isALostBoard) = _game.screen() == ScreenID::GAME_MAIN_SCREEN;
    }
    if (place.isFree()) return place;
    place.name += " (" + std::to_string(FLPopUpManager::queueLength()) + " in the queue):";
    for (const std::string& name : names) place.name += " " + name;
    return place;
}

rt::DisplayObject* Explorer::buttonNamed(const std::string& name) {
    rt::DisplayObject* found = nullptr;
    test::walk(_game.stage(), [&](rt::DisplayObject& object, int) {
        if (found || (!object.showsHandCursor() && !object.hasListener(rt::TAPPED.name))) return;
        if (nameOf(object) == name && _game.reachablePointOf(object)) found = &object;
    });
    return found;
}

std::string Explorer::buttonAt(rt::Point point) {
    if (_game.runtime().input().locked()) return {};
    for (rt::DisplayObject* object = _game.stage().hitTest(point); object; object = object->parent())
        if (object->showsHandCursor() || object->hasListener(rt::TAPPED.name)) return nameOf(*object);
    return {};
}

}  // namespace ways
