// What a player owns depends on their wins alone
//
// The player wins something, or gives up a level, and the window is closed somewhere on the way: in the
// level, in its celebration, over any popup that follows, or at home after the last one. Later they come
// back, and close every popup that home shows. What they own by then is compared with a control: the same
// player, who saw everything before closing the window, and came back at the same moment. The test does not
// know what is owed; the two only have to agree.
//
// HomecomingsTable.cpp has the wins and the returns. A new kind of prize is a row there.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {
class BaseUIBuilderPopup;
}

namespace test {

class Player;

struct Win {
    const char* name;
    int firstDay, lastDay;  // its event's days in the calendar; the test starts at noon of the first
    const char* door;       // the button at home that leads to its level
    std::function<void(Player&)> preparation = {};              // at home
    std::function<void(Player&)> deed = {};                     // at home, instead of going through `door`
    std::function<void(game::BaseUIBuilderPopup&)> reads = {};  // called with each popup before it is closed
};
const std::vector<Win>& wins();

struct Return {
    const char* name;
    double days;  // since the player came home after the win, or since noon of the event's last day
    enum Since { TheWin, TheLastNoon } since = TheWin;
    enum Way { Looks, WinsFirst } way = Looks;
    bool isServerAway = false;  // from before the win until the player comes back
};
std::vector<Return> returns(std::string_view partOfTheName = {});

// Closes the window at each step whose name contains `partOfTheStep`, such as "in the celebration". Returns a
// line for each difference from the control.
std::vector<std::string> losses(const Win&, const std::vector<Return>&, std::string_view partOfTheStep = {});

void comeHome(Player&);  // restarts the program, and closes every popup
// From home or a lost level, through every popup on the way to the next board. `meets` gets each popup before
// it is closed.
void walkToTheLevel(Player&, std::string_view door,
                    const std::function<void(game::BaseUIBuilderPopup&)>& meets = {});

}  // namespace test
