// A small child who has got hold of the phone
//
// The child presses whatever looks like a button, sometimes two at once, while the screen changes, or beside
// the target. The child also drags, turns the phone, puts it away for hours and switches it off, and now and
// then does what the traveller would do, and so gets everywhere. Each time the owner takes the phone back,
// the game must still work and lead home.
#pragma once
#include "Traveller.h"

#include <deque>

namespace journey {

class SmallChild {
public:
    SmallChild(Traveller& owner, std::uint64_t seed) : _phone(owner), _whim(seed) {}
    void play(double minutes);  // throws a runtime_error that ends with the child's last deeds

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
    std::optional<Button> anyButton();  // a button that a finger can reach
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
