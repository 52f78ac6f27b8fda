#include "SmallChild.h"

#include "runtime/display/Stage.h"
#include "runtime/touch/Input.h"
#include "services/texts/TimeFormat.h"
#include "support/Possessions.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <gtest/gtest.h>

namespace journey {
namespace {

using namespace game;

constexpr int DEEDS_AT_A_STRETCH = 60, DEEDS_REMEMBERED = 25;
constexpr double LONGEST_PAUSE_SECONDS = 1.5;
constexpr rt::Size UPRIGHT{640, 1136};
constexpr rt::Size WINDOWS[] = {UPRIGHT, {500, 1100}, {768, 1024}, {1136, 640}, {320, 480}, {1080, 2340}};

}  // namespace

void SmallChild::play(double minutes) {
    _begun = rt::now();
    _secondsAway = 0;
    while (double(rt::now() - _begun) / 1000 - _secondsAway < minutes * 60) {
        for (int deed = 0; deed < DEEDS_AT_A_STRETCH; ++deed) doAnything();
        giveItBack();
    }
}

void SmallChild::doAnything() {
    struct Whim {
        double share;
        void (SmallChild::*act)();
    };
    constexpr Whim WHIMS[] = {{0.10, &SmallChild::pressTwoAtOnce}, {0.08, &SmallChild::pressAnywhere},
                              {0.08, &SmallChild::drag},           {0.07, &SmallChild::pressTheBackKey},
                              {0.02, &SmallChild::turnThePhone},   {0.02, &SmallChild::putItAway},
                              {0.005, &SmallChild::switchItOff},   {0.22, &SmallChild::doAsTheOwnerWould},
                              {1, &SmallChild::pressAButton}};
    double mood = _whim.uniform();
    const auto* whim = WHIMS;
    while ((mood -= whim->share) >= 0) ++whim;
    (this->*whim->act)();

    // Half of the time, the child goes on while the screen is still changing.
    _phone.wait(_whim.chance(0.5) ? _whim.between(0, 0.2) : _whim.between(0, LONGEST_PAUSE_SECONDS));
    if (_phone.runtime().quitting()) {
        note("has ended the game");
        _phone.restart();
    }
    if (const std::string fault = _phone.worstComplaint(); !fault.empty()) complain(fault);
}

// ---- its hands ----

std::optional<SmallChild::Button> SmallChild::anyButton() {
    std::vector<rt::DisplayObject*> all;
    test::walk(_phone.stage(), [&](rt::DisplayObject& object, int) {
        if (object.showsHandCursor()) all.push_back(&object);
    });
    _whim.shuffle(all);
    for (rt::DisplayObject* button : all)
        if (const auto place = _phone.reachablePointOf(*button))
            return Button{test::describe(*button), *place};
    return std::nullopt;
}

rt::Point SmallChild::anyPoint() {
    const rt::Size stage = _phone.stage().size();
    return {float(_whim.uniform()) * stage.width, float(_whim.uniform()) * stage.height};
}

void SmallChild::pressAButton() {
    const auto button = anyButton();
    if (!button) return pressAnywhere();
    note("presses " + button->what);
    _phone.tap(button->place);
}

// Presses both buttons within one frame, one after the other or with two fingers.
void SmallChild::pressTwoAtOnce() {
    const auto one = anyButton(), other = anyButton();
    if (!one || !other) return pressAnywhere();
    note("presses at once " + one->what + " and " + other->what);
    rt::Input& input = _phone.runtime().input();
    input.press(one->place);
    const bool withTwoFingers = _whim.chance(0.5);
    if (!withTwoFingers) input.release(one->place);
    input.press(other->place, 1);
    if (withTwoFingers) input.release(one->place);
    input.release(other->place, 1);
    _phone.runtime().step();
}

void SmallChild::pressAnywhere() {
    const rt::Point point = anyPoint();
    note("taps at " + std::to_string(int(point.x)) + "," + std::to_string(int(point.y)));
    _phone.tap(point);
}

void SmallChild::drag() {
    const auto button = anyButton();
    const rt::Point from = button && _whim.chance(0.5) ? button->place : anyPoint();
    const rt::Point to = anyPoint();
    note("drags from " + std::to_string(int(from.x)) + "," + std::to_string(int(from.y)) + " to " +
         std::to_string(int(to.x)) + "," + std::to_string(int(to.y)));
    _phone.swipe(from, to, _whim.between(0, 0.6));
}

void SmallChild::pressTheBackKey() {
    note("presses the back key");
    _phone.press(rt::Key::Back);
}

void SmallChild::turnThePhone() {
    const rt::Size window = _whim.pick(WINDOWS);
    note("turns the phone to " + std::to_string(int(window.width)) + " x " +
         std::to_string(int(window.height)));
    _phone.resize(int(window.width), int(window.height));
}

void SmallChild::putItAway() {
    constexpr double HOURS[] = {0, 0.01, 0.5, 3, 9, 24};
    const double hours = _whim.pick(HOURS);
    note("puts it away for " + std::to_string(hours) + " hours");
    _phone.waitInTheBackground(hours * 3600);
    _secondsAway += hours * 3600;
}

void SmallChild::switchItOff() {
    note("switches it off");
    _phone.kill();
}

void SmallChild::doAsTheOwnerWould() {
    note("does as the owner would");
    _phone.today = {};
    _phone.followAHabit();
}

// ---- the owner takes it back ----

void SmallChild::giveItBack() {
    constexpr double REST_SECONDS = 5, PATIENCE_SECONDS = 240, GLANCE_SECONDS = 0.5;
    note("gives it back");
    _phone.resize(int(UPRIGHT.width), int(UPRIGHT.height));
    _phone.wait(REST_SECONDS);
    lookAtThePopups();
    lookAtThePurse();
    _phone.photograph("given_back_" + std::to_string(++_stretches));

    const auto popup = [] { return Singleton::inited() ? FLPopUpManager::getCurrentPopUp() : nullptr; };
    const auto leave = [this](std::string_view button) {
        const rt::DisplayObject* found = _phone.find(button);
        return found && found->showsHandCursor() && _phone.pressIfReachable(button);
    };
    for (double waited = 0; !_phone.isAtHome() || popup() || !_phone.waitFor("nextLevelButton", 0);
         waited += GLANCE_SECONDS) {
        if (waited > PATIENCE_SECONDS) complain("nothing leads home");
        note(std::string("(the way home: ") + std::string(_phone.screen()) + ", " +
             (popup() ? popup()->getPopupName().text() : "no popup") + ")");
        if (_whim.chance(0.3)) {  // some popups offer no way back
            _phone.wait(1);       // a button that costs something works only once it has been seen
            _whim.chance(0.5) ? void(_phone.followAHabit()) : pressAButton();
        } else if (!leave("setting_home_button") && !leave("Quit_button"))
            popup() ? void(_phone.dismiss()) : _phone.press(rt::Key::Back);
        _phone.wait(GLANCE_SECONDS);
        if (_phone.runtime().quitting()) _phone.restart();
        if (const std::string fault = _phone.worstComplaint(); !fault.empty()) complain(fault);
    }
    _phone.wait(1);
    _phone.photograph("then_at_home_" + std::to_string(_stretches));
    note("is given it again, at home");
}

void SmallChild::lookAtThePopups() {
    if (!Singleton::inited()) return;
    std::set<std::string> seen;
    for (const auto& object : FLPopUpManager::getAllPopUps()) {
        const auto* popup = dynamic_cast<BaseUIBuilderPopup*>(object.get());
        if (popup && popup->state() == BaseUIBuilderPopup::State::Open &&
            !seen.insert(popup->getPopupName().text()).second)
            complain(std::string(popup->getPopupName().text()) + " shows twice");
    }
}

void SmallChild::lookAtThePurse() {
    if (!Singleton::inited()) return;
    for (const rt::Value owned = test::possessions(); const auto& [name, count] : owned.members())
        if (count.toInt() < 0) complain("there are " + std::to_string(count.toInt()) + " " + name);
}

void SmallChild::note(std::string deed) {
    const double seconds = double(rt::now() - _begun) / 1000;
    _deeds.push_back(TimeFormat::formatTimeColon(seconds) + " " + std::move(deed));
    if (_deeds.size() > DEEDS_REMEMBERED) _deeds.pop_front();
}

void SmallChild::complain(const std::string& of) {
    std::string last;
    for (const std::string& deed : _deeds) last += "\n    " + deed;
    _phone.giveUp(of + last);
}

}  // namespace journey
