// STAND-IN
#pragma once
#include "runtime/controls/Group.h"
#include "runtime/navigation/Screen.h"

namespace game {

// A few switches for trying the game out.
class SettingScreen : public rt::Screen {
private:
    void initialize() override;
    void layout(rt::Size) override;
    void addButton(std::string_view name, std::string_view label, rt::Action);

    rt::Group* _buttons = nullptr;
};

}  // namespace game
