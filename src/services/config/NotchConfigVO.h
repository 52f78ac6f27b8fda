#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// How much of the top of the stage the notch of an iOS model takes, as a share of the stage's height.
struct NotchConfigVO {
    rt::Value ab;
    std::vector<std::string> notchAdjustDevices;  // the models that take the general notch
    double generalNotch = 0;
    rt::Value deviceSpecificNotch;  // model -> its own notch

    std::optional<float> getNotchAdjustment(std::string_view deviceName) const;  // in stage pixels

    static Config<NotchConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
