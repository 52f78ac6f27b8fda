#pragma once
#include <set>
#include <string>

namespace game {

// Tells when home has to load again, because something has come that it only shows when it loads: an event
// that has begun, the result of a contest, the day's wheel. Each arrival at home remembers what was there.
class HomeNews {
public:
    void take();
    void takeWhatIsTold();  // adds what the arrival's popups show; call it once they are chosen
    bool hasCome();

private:
    std::set<std::string> _taken;
};

}  // namespace game
