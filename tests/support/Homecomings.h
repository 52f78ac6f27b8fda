// What a player owns depends on his wins alone
//
// He wins something, and the window is closed somewhere on the way: in the level, in its celebration, over
// any popup that follows, or at a quiet home. Later he comes back, and looks at what home has to tell. What
// he owns by then is compared with what he owns who saw everything before he closed it, and came back at the
// same moment. Nobody says what is owed; the two only have to agree.
//
// A new kind of prize is a row of `wins`, in Homecomings.cpp.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace test {

class Player;

struct Win {
    enum Place { InTown, BeyondTheMap };

    const char* name;
    int firstDay, lastDay;  // of its event, in the calendar's fortnight; he wins at noon of the first
    const char* door;       // the button at home that leads to its level
    Place place = InTown;
    std::vector<std::pair<const char*, const char*>> before = {};  // type -> what earlier wins have brought
    std::function<void(Player&)> preparation = {};  // at home, on the evening before if it `isOnTheEve`
    std::function<void(Player&)> deed = {};         // at home, where no level is to be won
    bool isOnTheEve = false, isRare = false;        // the latter needs --all-events
};
const std::vector<Win>& wins();

struct Return {
    const char* name;
    double days;  // after the win; or from noon of the event's last day
    enum Since { TheWin, TheEnd } since = TheWin;
    enum Way { Looks, WinsFirst } way = Looks;
    bool isServerAway = false;  // from before the win until he comes back
};
const std::vector<Return>& returns();

// All that differ, a line each. Of the steps at which the window is closed, only those whose names have that
// part.
std::vector<std::string> losses(const Win&, const std::vector<Return>& = returns(),
                                std::string_view step = {});

}  // namespace test
