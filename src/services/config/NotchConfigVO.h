#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// The height of the notch of iOS models, as a share of the stage's height.
struct NotchConfigVO {
    rt::Value ab;
    std::vector<std::string> notchAdjustDevices;  // the models with the general notch
    double generalNotch = 0;
    rt::Value deviceSpecificNotch;  // model -> the height of its notch

    std::optional<float> getNotchAdjustment(std::string_view deviceName) const;  // in stage units

    static Config<NotchConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
