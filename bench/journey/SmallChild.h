// A small child who has got hold of the phone
//
// It presses what looks like a button, two at once, in the middle of a change or not at all where it meant
// to; it drags, turns the phone, lets it lie for hours and switches it off. Now and then it does by chance
// what the traveller would do, and so gets everywhere. Each time that the owner takes the phone back the game
// must be in order, and lead home.
#pragma once
#include "Traveller.h"

#include <deque>

namespace journey {

class SmallChild {
public:
    SmallChild(Traveller& owner, std::uint64_t seed) : _phone(owner), _whim(seed) {}
    void play(double minutes);  // throws a runtime_error that ends with what it did last

private:
    void doAnything();
    void pressAButton();
    void pressTwoAtOnce();
    void pressAnywhere();
    void drag();
    void pressTheBackKey();
    void turnThePhone();
    void putItAway();
    void switchItOff();
    void doAsTheOwnerWould();

    void giveItBack();
    void lookAtThePopups();
    void lookAtThePurse();
    [[noreturn]] void complain(const std::string& of);

    struct Button {
        std::string what;
        rt::Point place;
    };
    std::optional<Button> anyButton();  // that a finger can reach
    rt::Point anyPoint();
    void note(std::string deed);

    Traveller& _phone;
    rt::Random _whim;
    rt::Milliseconds _begun = 0;
    double _secondsAway = 0;
    std::deque<std::string> _deeds;
    int _stretches = 0;
};

}  // namespace journey
