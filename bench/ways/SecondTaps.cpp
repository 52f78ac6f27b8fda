// What one tap too many costs
//
// A player in a hurry taps once more than they mean to, and hits what has appeared meanwhile. So wherever a
// tap brings something else under the finger, one copy of the game stops there, and another taps again. The
// player must own no less in the second copy than in the first.
#include "Belongings.h"
#include "Explorer.h"

#include "data/formats/Json.h"

#include <filesystem>
#include <fstream>

namespace ways {

void Explorer::tapTwice(const Deed& deed, const Place& from, const Way& way) {
    rt::DisplayObject* button = buttonNamed(deed.button);
    if (!button || !isNew(from.name + deed.button)) return;
    const rt::Point finger = *_game.reachablePointOf(*button);
    branch({from.name, from.name, way.deeds, way.length}, [&] {
        _game.wait(1);  // the player looks at the screen before the first tap
        _game.tap(finger);
        double waited = 0;
        for (const double seconds : {0.1, 0.25, 0.4, 0.6, 0.8}) {
            _game.wait(seconds - std::exchange(waited, seconds));
            const std::string second = buttonAt(finger);
            const std::string taps = deed.button + ", then " + second;
            if (second.empty() || !isNew(taps + std::to_string(seconds))) continue;
            compare(taps, way, seconds, [&] { _game.tap(finger); });
        }
    });
}

// A player may go on swiping after the last move. This swipes over each button that appears then.
void Explorer::swipeOn() {
    constexpr double MOST = 14, STEP = 0.2;  // seconds
    constexpr float CELL = 64;
    branch({}, [&] {
        const rt::Rect board = rt::Rect::of(_game.stage().size()).inflated(-CELL);
        std::map<std::string, int> seen;  // for how many steps each button was there
        for (double waited = 0; waited < MOST; waited += STEP, _game.wait(STEP)) {
            std::map<std::string, rt::Point> buttons;
            for (float y = board.y; y < board.bottom(); y += CELL)
                for (float x = board.x; x < board.right(); x += CELL)
                    buttons.emplace(buttonAt({x, y}), rt::Point{x, y});
            for (const auto& [button, place] : buttons) {
                const int steps = seen[button]++;
                if (button.empty() || (steps != 0 && steps != 2) || !isNew(button + std::to_string(steps)))
                    continue;
                compare("a swipe over " + button, {"the last move"}, waited, [&] {
                    _game.swipe(place, {place.x + CELL, place.y});
                });
            }
        }
    });
}

void Explorer::compare(const std::string& taps, const Way& way, double seconds,
                       const std::function<void()>& secondTap) {
    const std::string loss = lossBetween(belongingsAfter([] {}), belongingsAfter(secondTap));
    if (loss.empty()) return;
    const std::string when = way.deeds + ", after " + std::to_string(int(seconds * 1000)) + " ms";
    tell({"a tap too many", "a tap too many", when, way.length, false, taps + ": " + loss});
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
