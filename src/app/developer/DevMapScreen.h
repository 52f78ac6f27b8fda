#pragma once

#include "runtime/controls/Label.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/navigation/Screen.h"

namespace game {

// Starts any level that the player may play. It has a button for each world, and for each level of the chosen
// world.
class DevMapScreen : public rt::Screen {
private:
    void initialize() override;
    void layout(rt::Size) override;
    void addWorlds();
    void showWorld(int world);

    rt::Label* _lives = nullptr;
    rt::Group* _worldButtons = nullptr;
    rt::ScrollContainer* _levels = nullptr;
    rt::Scope _shownWorld{*this};
};

}  // namespace game
