#pragma once
#include <set>
#include <string>

namespace game {

// What home shows only when it loads: an event that has begun, the result of a contest, the day's wheel. An
// arrival takes all that waits then; whatever comes later is news, also for somebody who has left the window
// open for days.
class HomeNews {
public:
    void take();
    void takeWhatIsTold();  // by the arrival's popups, as soon as they are chosen
    bool hasCome();

private:
    std::set<std::string> _taken;
};

}  // namespace game
