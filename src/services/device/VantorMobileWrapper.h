#pragma once
#include "services/device/mobile/VantorMobile.h"

namespace game {

// The device services in the form that the game uses: `Singleton::vantorMobile()`.
class VantorMobileWrapper : public VantorMobile {
public:
    static constexpr rt::Name NAME = "VantorMobileWrapper";

    TrackingStatus getAdNetworkTrackingStatus() const { return AdNetworkAuthTrackingStatus(); }
};

}  // namespace game
