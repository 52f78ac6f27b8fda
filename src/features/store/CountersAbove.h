#pragma once
#include "runtime/core/Object.h"

namespace rt {
class DisplayObject;
}

namespace game {

class MainMapTopElement;

// The top bar over a popup's dimming, for as long as the popup wants it.
class CountersAbove {
public:
    CountersAbove() = default;
    CountersAbove(const CountersAbove&) = delete;
    ~CountersAbove();

    void show(rt::DisplayObject& popup, std::string_view screenVisual);
    void ignoreTaps();  // else its coins lead to the store
    void remove();

    // Shown until the counter's next update.
    void showCoins(int);
    void showHearts(int);

private:
    rt::Weak<MainMapTopElement> _bar;
};

}  // namespace game
