#pragma once
#include <set>
#include <string>

namespace game {

// Some news only shows when home loads: an event that has begun, the result of a contest, the day's wheel.
// Each arrival at home remembers what was there, so that home can load again when there is more.
class HomeNews {
public:
    void take();
    void takeWhatIsTold();  // call it once the arrival's popups are chosen: what they show is no longer news
    bool hasCome();

private:
    std::set<std::string> _taken;
};

}  // namespace game
