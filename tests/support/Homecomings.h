// What a player owns depends on his wins alone
//
// He wins something, and the window is closed somewhere on the way: in the level, in its celebration, over
// any popup that follows, or at a quiet home. Later he comes back, and looks at what home has to tell. What
// he owns by then is compared with what he owns who saw everything before he closed it, and came back at the
// same moment. Nobody says what is owed; the two only have to agree.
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
    int firstDay, lastDay;  // of its event, in the calendar's fortnight; he comes at noon of the first
    const char* door;       // the button at home that leads to its level
    std::function<void(Player&)> preparation = {};              // at home
    std::function<void(Player&)> deed = {};                     // where no level is to be won, also at home
    std::function<void(game::BaseUIBuilderPopup&)> reads = {};  // each popup, before he answers it
};
const std::vector<Win>& wins();

struct Return {
    const char* name;
    double days;  // after he was home again, or after noon of the event's last day
    enum Since { TheWin, TheLastNoon } since = TheWin;
    enum Way { Looks, WinsFirst } way = Looks;
    bool isServerAway = false;  // from before the win until he comes back
};
std::vector<Return> returns(std::string_view partOfTheName = {});

// All that differ, a line each. Of the steps at which the window is closed, those whose names have that part.
std::vector<std::string> losses(const Win&, const std::vector<Return>&, std::string_view partOfTheStep = {});

void comeHome(Player&);  // starts the program anew, and closes what comes
// From home, through whatever lies between the door and the board. He meets each popup before he answers it.
void walkToTheLevel(Player&, std::string_view door,
                    const std::function<void(game::BaseUIBuilderPopup&)>& meets = {});

}  // namespace test
