// What one gesture too many costs
//
// A player in a hurry taps once more than they mean to, and hits what has appeared meanwhile. Or they press
// the back key twice, or go on swiping fruit while a popup comes. So after each tap and each press of that
// key, one copy of the game stops there, and others do one of these things. The player must own no less in
// the others than in the first.
#include "Belongings.h"
#include "Explorer.h"

#include "data/formats/Json.h"
#include "runtime/touch/Input.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <filesystem>
#include <fstream>

namespace ways {

void Explorer::hurry(const Deed& deed, const Place& from, const Way& way) {
    if (!isNew(from.name + deed.name())) return;
    branch({from.name, from.name, way.deeds, way.length}, [&] {
        _game.wait(1);  // the player looks at the screen before the first gesture
        act(deed);
        swipeOn(way, 2);
        const std::optional<rt::Input::Tap>& tap = _game.runtime().input().lastTap();
        double waited = 0;
        for (const double seconds : {0.05, 0.1, 0.25, 0.4, 0.6, 0.8}) {
            _game.wait(seconds - std::exchange(waited, seconds));
            Gestures gestures;
            const auto add = [&](const std::string& second, const std::function<void()>& gesture) {
                const std::string both = deed.name() + ", then " + second;
                if (isNew(both + std::to_string(seconds))) gestures[both] = gesture;
            };
            if (tap && deed.kind != Deed::PressTheBackKey)
                if (const std::string button = buttonAt(tap->at); !button.empty())
                    add(button, [&] { _game.tap(tap->at); });
            if (const auto* popup = game::FLPopUpManager::getCurrentPopUp())
                add("the back key at " + popup->name(), [&] { _game.press(rt::Key::Back); });
            compare(gestures, way, seconds);
        }
    });
}

// Swipes to and fro over each button that is there, or appears within `most` seconds.
void Explorer::swipeOn(const Way& way, double most) {
    constexpr double STEP = 0.2, PAUSE = 0.25;  // seconds
    static constexpr float CELL = 64;
    branch({}, [&] {
        const rt::Rect board = rt::Rect::of(_game.stage().size()).inflated(-CELL);
        std::map<std::string, int> seen;  // for how many steps each button was there
        for (double waited = 0; waited < most; waited += STEP, _game.wait(STEP)) {
            std::map<std::string, rt::Point> buttons;
            for (float y = board.y; y < board.bottom(); y += CELL)
                for (float x = board.x; x < board.right(); x += CELL)
                    buttons.emplace(buttonAt({x, y}), rt::Point{x, y});
            Gestures gestures;
            for (const auto& [button, place] : buttons) {
                const int steps = seen[button]++;
                if (button.empty() || (steps != 0 && steps != 2) || !isNew(button + std::to_string(steps)))
                    continue;
                gestures["swipes over " + button] = [this, place] {
                    for (const rt::Point side : {rt::Point{CELL, 0}, {0, -CELL}}) {
                        _game.swipe(place, place + side);
                        _game.wait(PAUSE);
                        _game.swipe(place + side, place);
                        _game.wait(PAUSE);
                    }
                };
            }
            compare(gestures, way, waited);
        }
    });
}

void Explorer::compare(const Gestures& gestures, const Way& way, double seconds) {
    if (gestures.empty()) return;
    const rt::Value meant = belongingsAfter([] {});
    const std::string when = way.deeds + ", after " + std::to_string(int(seconds * 1000)) + " ms";
    for (const auto& [name, gesture] : gestures)
        if (const std::string loss = lossBetween(meant, belongingsAfter(gesture)); !loss.empty())
            tell({"a gesture too many", "a gesture too many", when, way.length, false, name + ": " + loss});
}

// Does the deed in a copy of the game, and returns what the player owns there once nothing moves any more.
rt::Value Explorer::belongingsAfter(const std::function<void()>& deed) {
    const auto file = std::filesystem::absolute("belongings.json");
    std::filesystem::remove(file);
    ++_limits.steps;
    branch({}, [&] {
        deed();
        settle();
        std::ofstream(file) << rt::toJson(belongings());
    });
    std::string line;
    std::getline(std::ifstream(file), line);
    return line.empty() ? rt::Value::object() : rt::parseJson(line);
}

bool Explorer::isNew(const std::string& deed) {
    return !(*_limits.tried)[std::hash<std::string>()(deed) % _limits.tried->size()].exchange(true);
}

}  // namespace ways
