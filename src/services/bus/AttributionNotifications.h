// Milestones that AdjustManager reports to the attribution service.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<> ADX_SIGNUP{"ADXSignup"};
constexpr rt::Message<> ADX_SIGNUP2{"ADXSignup2"};
constexpr rt::Message<> ENTRANCE{"AdjustEntrance"};
constexpr rt::Message<> SOCIAL{"AdjustSocial"};

}  // namespace game::NotificationType
