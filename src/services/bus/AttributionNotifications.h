// Install-attribution milestones.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> ADX_SIGNUP{"ADXSignup"};
constexpr rt::Message<rt::Value> ADX_SIGNUP2{"ADXSignup2"};
constexpr rt::Message<rt::Value> ENTRANCE{"AdjustEntrance"};
constexpr rt::Message<rt::Value> SOCIAL{"AdjustSocial"};

}  // namespace game::NotificationType
