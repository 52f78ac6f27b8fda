// What a player finds at home each morning
//
// The player spins the wheel, closes every other popup, looks round, and wins one level. At night the window
// may stay open; a player who starts the game afresh each morning must find the same:
//
//     const test::Stay afresh = test::live({.days = 4}, {Night::Closed});
//     EXPECT_THAT(test::differences(afresh, test::live({.days = 4}, {Night::AtHome})), IsEmpty());
#pragma once
#include <set>
#include <string>
#include <vector>

namespace test {

enum class Night {
    Closed,  // until the next morning; in all other cases the window stays open
    AtHome,
    InAPopup,
    OnAPage,  // other than home
    Minimised,
};

struct Mornings {
    int utcOffsetMinutes = 0;
    int days = 15;    // from the calendar's first day
    int level = 100;  // high enough for every event
};

struct Stay {
    std::vector<std::set<std::string>> mornings;  // what home showed, and which events a win advanced
    std::set<std::string> popups;                 // introductions and prizes, on whatever day they came
};

Stay live(const Mornings&, const std::vector<Night>& nights);  // repeats `nights` until all days are over

// A line for each thing that only one of the two players has found.
std::vector<std::string> differences(const Stay& afresh, const Stay& open);

}  // namespace test
