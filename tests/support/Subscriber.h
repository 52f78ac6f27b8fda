#pragma once
#include "features/store/SubscriptionManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"

namespace test {

// Replaces SubscriptionManager, so that a test can see what subscribers get. Subscriptions are switched off
// in the game, so SubscriptionManager itself would end the subscription at once.
// `grant` installs this class. After a restart of the services, call `install`.
class Subscriber : public game::SubscriptionManager {
public:
    static constexpr rt::Name NAME = "Subscriber";
    static void install() {
        game::Singleton::servicesManager().setConfig({{"SubscriptionManager", "Subscriber"}});
    }

    // {"perks": {"extend_lives_cap": {"amount": 8}}, "zones": {"hearth": true}}; null ends the subscription.
    static void grant(rt::Value subscription) {
        install();
        game::Singleton::gs().persist(NAME, 0, std::move(subscription));
        game::bus().send(game::NotificationType::SUBSCRIPTION_STATE_CHANGED);
    }

    void injectDependencies(game::ServicesManager&) override {}
    bool isSubscriptionActive() override { return granted().isObject(); }
    bool isSubscriptionZoneActive(std::string_view zone) const override {
        return granted()["zones"].has(zone);
    }
    rt::Value getSubscriptionData(std::string_view perk, Expired) const override {
        return granted()["perks"][perk];
    }

private:
    static const rt::Value& granted() { return game::Singleton::gs().recover(NAME); }
};

inline const game::ServiceClass<Subscriber> SUBSCRIBER_CLASS;

}  // namespace test
