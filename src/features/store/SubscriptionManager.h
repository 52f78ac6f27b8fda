// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// No subscription is on sale. One that a developer grants stays on this device.
class SubscriptionManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "SubscriptionManager";

    bool isSubscriptionActive() const { return subscription().isObject(); }
    rt::Value getSubscriptionData(std::string_view perk) const { return subscription()["perks"][perk]; }
    bool isSubscriptionZoneActive(std::string_view zone) const { return subscription()["zones"].has(zone); }
    std::int64_t expiry() const { return subscription()["expiry"].toInt64(); }  // seconds since 1970

    // {"perks": {"extend_lives_cap": {"amount": 8}}, "zones": {"hearth": true}}; null ends it.
    void grant(rt::Value subscription);

private:
    static const rt::Value& subscription();
};

}  // namespace game
