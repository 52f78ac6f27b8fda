// STAND-IN
#pragma once
#include "ui/popups/GenericImagePopup.h"

namespace game::AwardBoosterFanfare {

// A gift of boosters in one sentence. Granting them is the caller's.
inline void show(std::string_view boosterName, int /*amount*/, std::string_view text, rt::Action ended) {
    const auto popup =
        rt::make<GenericImagePopup>("add_powerup_" + std::string(boosterName) + "_square", "", text);
    popup->setExitCallback(std::move(ended));
    popup->displayPopUp();
}

}  // namespace game::AwardBoosterFanfare
