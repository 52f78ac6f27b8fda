// A way (see main.cpp) begins with three choices: the road is what the player opens at home, the moment is
// how far they have come there, and the circumstance is what they lack or what happens meanwhile.
#pragma once
#include "support/Player.h"

namespace ways {

struct Road {
    std::string name;
    int day = 3;            // the day of the calendar's fortnight
    int level = 93;         // the player's next level
    std::string door;       // the button at home that leads there; if empty, all buttons are tried
    bool hasALevel = true;  // whether the door leads to a level
    std::string lesson;     // the type of the lesson that is due; if empty, lessons are off
    std::function<void(test::Player&)> preparation = {};
    // Wins a prize that cannot be won behind `door`, for example by watching an episode. Empty on most roads.
    std::function<void(test::Player&)> deed = {};
};
std::vector<Road> roads();  // all lessons, home, its pages, the kinds of levels, and all events

struct Moment {
    const char* name;
    bool isInTheLevel;
    void (*reach)(test::Player&);
};
std::vector<Moment> momentsOn(const Road&);

struct Circumstance {
    const char* name;
    bool hasHearts = true, hasCoins = true, hasServer = true;
    enum { Nothing, HeartsGrow, AnEventEnds } meanwhile = Nothing;  // happens once, while the player is away
    bool isInHaste = false;  // a tap may be followed at once by the back key

    void arrange(test::Player&) const;
};
extern const std::vector<Circumstance> CIRCUMSTANCES;

test::GameOptions optionsFor(const Road&);
void prepare(test::Player&, const Road&);  // ends at home, or on the board if the road's lesson is there

}  // namespace ways
