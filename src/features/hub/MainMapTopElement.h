// STAND-IN
#pragma once
#include "runtime/display/Container.h"

namespace game {

// The counters above a popup. It shows none.
class MainMapTopElement : public rt::Container {
public:
    explicit MainMapTopElement(float /*width*/) {}
    void setScreenVisual(std::string_view /*hubScreen*/) {}
};

}  // namespace game
