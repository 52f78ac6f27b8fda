#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Switches avatars on and off. Also sets how many levels of each mode, and against each boss, the player has
// won: these numbers earn avatars.
class DEVAvatarsTools : public FormPopup {
public:
    DEVAvatarsTools();

private:
    void build() override;
    void addGoal(std::string_view name);
    rt::TextInput& addNumber(std::string_view label, int value, int least, rt::Function<void(int)> changed);
};

}  // namespace game
