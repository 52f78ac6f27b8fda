#include "Traveller.h"

#include "runtime/touch/Input.h"
#include "services/ScreenID.h"
#include "services/player/User.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <gtest/gtest.h>

namespace journey {
namespace {

using namespace game;

constexpr double GLANCE_SECONDS = 0.25, PATIENCE_SECONDS = 120;
constexpr double QUIET_EVENING_SECONDS = 8;  // with nothing left to do
constexpr rt::Milliseconds DAY = 86'400'000, LONGEST_DAY = 14 * 3'600'000;

std::multimap<Urge, Habit::Act>& habits() {
    static std::multimap<Urge, Habit::Act> all;
    return all;
}

std::map<std::string, Habit::Act, std::less<>>& popupHabits() {
    static std::map<std::string, Habit::Act, std::less<>> all;
    return all;
}

BaseUIBuilderPopup* topmostPopup() {
    return Singleton::inited() ? FLPopUpManager::getCurrentPopUp() : nullptr;
}

bool follow(Urge urge, Traveller& player) {
    const auto [first, last] = habits().equal_range(urge);
    return std::any_of(first, last, [&](const auto& habit) { return habit.second(player); });
}

}  // namespace

Habit::Habit(Urge urge, Act act) {
    habits().emplace(urge, act);
}

Habit::Habit(std::string popupName, Act act) {
    popupHabits().emplace(std::move(popupName), act);
}

Traveller::Traveller(test::GroundOptions ground, std::string picturesFolder)
    : Player({.ground = ground,
              .documents = {{"EventsConfig", rt::Value::object()}},  // with the packaged streak
              .tutorials = true}),
      _whim(ground.seed), _picturesFolder(std::move(picturesFolder)), _morning(runtime().time().now()) {}

// ---- the day ----

const Day& Traveller::liveADay() {
    today = {};
    _wasAtHome = false;
    for (double idle = 0;; idle += GLANCE_SECONDS) {
        wait(GLANCE_SECONDS);
        observe();
        if (followAHabit()) idle = 0;

        if (!complaints().empty()) giveUp("the log says: " + complaints().front());
        if (testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed()) giveUp("a tap went wrong");
        if (idle > QUIET_EVENING_SECONDS && !wantsToPlay() && isAtHome() && !topmostPopup() &&
            !runtime().input().locked())
            break;
        if (idle > PATIENCE_SECONDS) giveUp("there is no way on");
        if (runtime().time().now() - _morning > LONGEST_DAY) giveUp("he goes round in circles");
    }
    photograph("home_at_level_" + std::to_string(_level));
    return today;
}

void Traveller::sleep() {
    _morning += DAY;
    runtime().enterBackground();
    runtime().step(double(_morning - runtime().time().now()) / 1000);
    restart();
}

bool Traveller::hasRunOutOfLevels() {
    return Singleton::inited() && Singleton::user().isUserAtEOC();
}

bool Traveller::followAHabit() {
    if (follow(Urge::Now, *this)) return true;
    if (const BaseUIBuilderPopup* popup = topmostPopup()) {
        if (popup->state() != BaseUIBuilderPopup::State::Open) return false;
        const auto habit = popupHabits().find(popup->getPopupName().text());
        return habit != popupHabits().end() ? habit->second(*this) : pressLargestButton();
    }
    return (isAtHome() && follow(Urge::Visit, *this)) || follow(Urge::Play, *this);
}

void Traveller::observe() {
    if (!Singleton::inited()) return;
    const int coinsBefore = std::exchange(_coins, coins());
    if (coinsBefore >= 0) today.coinsEarned += std::max(0, _coins - coinsBefore);
    const int level = Singleton::user().unlockedLevelId() + hasRunOutOfLevels();
    today.wins += level - std::exchange(_level, level);

    if (std::exchange(_wasAtHome, isAtHome()) != isAtHome()) {
        _hasAsked = false;
        _unaskedAtThisArrival = 0;
    }
    BaseUIBuilderPopup* popup = topmostPopup();
    if (!popup || popup == _lastPopup.get()) return;
    _lastPopup = popup;
    const std::string name = popup->getPopupName().text();
    if (isAtHome() && !_hasAsked) {
        today.unaskedPopups.push_back(name);
        today.mostUnaskedAtOneArrival = std::max(today.mostUnaskedAtOneArrival, ++_unaskedAtThisArrival);
    }
    wait(1);  // he reads it first
    photograph(name);
}

void Traveller::photograph(std::string_view what) {
    if (_picturesFolder.empty() || !_photographed.emplace(what).second) return;
    savePicture(_picturesFolder + "/" + std::to_string(1000 + _photographed.size()).substr(1) + "_" +
                std::string(what) + ".png");
}

void Traveller::giveUp(const std::string& why) {
    photograph("stuck");
    const BaseUIBuilderPopup* popup = topmostPopup();
    throw std::runtime_error("at level " + std::to_string(_level) +
                             (popup ? std::string(", in ") + popup->getPopupName().text() : "") + ", " + why);
}

// ---- his hands ----

bool Traveller::chance(double share) {
    constexpr std::uint64_t STEPS = 1000;
    return double(_whim.next() % STEPS) < share * STEPS;
}

bool Traveller::isAtHome() const {
    return Singleton::inited() && screen() == ScreenID::MAIN_MAP_SCREEN;
}

bool Traveller::pressIfReachable(std::string_view button) {
    if (!waitFor(button, 0)) return false;
    tap(button);
    return true;
}

bool Traveller::visit(std::string_view button) {
    const bool pressed = pressIfReachable(button);
    _hasAsked |= pressed;
    return pressed;
}

bool Traveller::pressLargestButton() {
    std::optional<rt::Point> place;
    float largest = 0;
    test::walk(*topmostPopup(), [&](rt::DisplayObject& object, int) {
        const rt::Rect box = object.showsHandCursor() ? object.globalBounds() : rt::Rect();
        if (box.width * box.height <= largest) return;
        if (const auto reachable = reachablePointOf(object)) {
            place = reachable;
            largest = box.width * box.height;
        }
    });
    // One without buttons may want a tap anywhere; whether that helped shows only later.
    tap(place.value_or(rt::Rect::of(stage().size()).center()));
    return place.has_value();
}

bool Traveller::dismiss() {
    std::optional<rt::Point> place;
    test::walk(*topmostPopup(), [&](rt::DisplayObject& object, int) {
        if (object.showsHandCursor() && object.name().find("lose") != std::string::npos && !place)
            place = reachablePointOf(object);
    });
    place ? tap(*place) : press(rt::Key::Back);
    return place.has_value();
}

void Traveller::waitInTheBackground(double seconds) {
    runtime().enterBackground();
    runtime().step(seconds);
    runtime().enterForeground();
}

}  // namespace journey
