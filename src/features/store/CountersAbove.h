#pragma once
#include "runtime/core/Object.h"

namespace rt {
class DisplayObject;
}

namespace game {

class MainMapTopElement;

// Shows the top bar in front of a popup, until `remove` is called or this object is destroyed.
class CountersAbove {
public:
    CountersAbove() = default;
    CountersAbove(const CountersAbove&) = delete;
    ~CountersAbove();

    void show(rt::DisplayObject& popup, std::string_view screenVisual);
    void ignoreTaps();  // otherwise a tap on the coins opens the store
    void remove();

    // Change only the number on display, until the game next updates the counters.
    void showCoins(int);
    void showHearts(int);

private:
    rt::Weak<MainMapTopElement> _bar;
};

}  // namespace game
