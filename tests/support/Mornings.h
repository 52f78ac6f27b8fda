// What a player finds at home each morning
//
// He turns the wheel, closes whatever else comes, looks round, and wins one level. At night he leaves the
// window as he likes; whoever starts the game afresh each morning finds the same:
//
//     const test::Stay afresh = test::live({.days = 4}, {Night::Closed});
//     EXPECT_THAT(test::differences(afresh, test::live({.days = 4}, {Night::AtHome})), IsEmpty());
#pragma once
#include <set>
#include <string>
#include <vector>

namespace test {

enum class Night {
    Closed,  // and started again in the morning; in the others the window stays open
    AtHome,
    InAPopup,
    OnAPage,  // other than home
    Minimised,
};

struct Mornings {
    int utcOffsetMinutes = 0;
    int days = 15;    // from the first of the calendar
    int level = 100;  // far enough for every event
};

struct Stay {
    std::vector<std::set<std::string>> mornings;  // what was there, and what the first win counted for
    std::set<std::string> popups;  // what came to introduce or to pay; on which day is a matter of room
};

Stay live(const Mornings&, const std::vector<Night>& nights);  // which take turns

// A line for each thing that only one of the two has found.
std::vector<std::string> differences(const Stay& afresh, const Stay& open);

}  // namespace test
