#pragma once
#include "runtime/core/Object.h"

namespace game {

// Nobody has a subscription.
class SubscriptionManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "SubscriptionManager";

    bool isSubscriptionActive() const { return false; }
    rt::Value getSubscriptionData(std::string_view /*perk*/) const { return {}; }  // {amount}
    bool isSubscriptionZoneActive(std::string_view /*zone*/) const { return false; }
};

}  // namespace game
