#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Switches avatars on and off, and sets how many levels of each kind the player has won.
class DEVAvatarsTools : public FormPopup {
public:
    DEVAvatarsTools();

private:
    void build() override;
    void addGoal(std::string_view name);
    rt::TextInput& addNumber(std::string_view label, int value, int least, rt::Function<void(int)> changed);
};

}  // namespace game
