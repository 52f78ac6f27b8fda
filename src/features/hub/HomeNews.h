#pragma once
#include <set>
#include <string>

namespace game {

// What home shows only when it loads: an event that has begun, the result of a contest, the day's wheel. An
// arrival marks all that is there as taken; whatever comes later is news, also if the game stays open for
// days.
class HomeNews {
public:
    void take();
    void takeWhatIsTold();  // what the arrival's popups show; call once they are chosen
    bool hasCome();

private:
    std::set<std::string> _taken;
};

}  // namespace game
