#include "services/config/NotchConfigVO.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace game {

std::optional<float> NotchConfigVO::getNotchAdjustment(std::string_view deviceName) const {
    const float stageHeight = rt::runtime().stage().stageHeight();
    if (std::ranges::count(notchAdjustDevices, deviceName)) return float(generalNotch) * stageHeight;
    if (deviceSpecificNotch.has(deviceName)) return deviceSpecificNotch[deviceName].toFloat() * stageHeight;
    return std::nullopt;
}

Config<NotchConfigVO> NotchConfigVO::get() {
    return BootstrapConfig::getConfig<NotchConfigVO>(ConfigsNames::NOTCH_CONFIG);
}

const rt::FieldList& NotchConfigVO::fields() {
    static const rt::FieldList list{{"ab", &NotchConfigVO::ab},
                                    {"notchAdjustDevices", &NotchConfigVO::notchAdjustDevices},
                                    {"generalNotch", &NotchConfigVO::generalNotch},
                                    {"deviceSpecificNotch", &NotchConfigVO::deviceSpecificNotch}};
    return list;
}

}  // namespace game
