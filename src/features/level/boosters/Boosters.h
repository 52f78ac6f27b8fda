// STAND-IN
// The booster bar is empty.
#pragma once
#include "data/Value.h"
#include "runtime/display/Container.h"

#include <algorithm>
#include <vector>

namespace game {

class BoostsElement : public rt::Container {
public:
    enum class Mode { Normal, Unlimited };
    struct Stock {
        Mode mode;
        rt::Value amounts;  // by booster type
        int moveInterval = 0, usesPerMove = 0;
    };
    BoostsElement(const Stock&, const std::vector<std::string>& /*ofTheLevel*/) {}
    void update() {}
};

// The boosters of a level. One can be picked up and put down again, but none has an effect.
class BoosterManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "BoosterManager";

    // While the player holds one, the board takes no swipe and no tap, and shows no hint.
    void selectBooster(rt::Name type);
    void cancelBooster() { selectBooster({}); }
    rt::Name currentBooster() const;  // none again when the round is over

    int preGameBoostersUsed = 0;

private:
    rt::Name _selected;
};

}  // namespace game
