// The Pier Club, a subscription that is switched off
//
// No store offers it. If a payment for it arrives all the same, the player gets the goods and becomes a
// member, but the next call of `isSubscriptionActive` ends the membership. ThemeManager calls it at once.
#pragma once
#include "services/config/BootstrapConfig.h"
#include "services/gs/state/Persistence.h"

namespace game {

struct AbstractStoreObject;
struct StoreSale;

namespace SubscriptionType {
constexpr std::string_view EXTEND_LIVES_CAP = "extend_lives_cap", LIVES_RENEWAL_TIMER = "lives_renewal_timer";
constexpr std::string_view PLUS_MOVES = "level_add_extra_move";
constexpr std::string_view TRUCK_VIP = "truck_vip", MYSTERY_BOX_VIP = "mystery_box_vip";
}  // namespace SubscriptionType

// Times are milliseconds since 1970.
struct SubscriptionDef {
    bool active = false;
    std::string sku;
    double transactionDate = 0, currentDateTime = 0, expirationDateTime = 0;
    std::vector<rt::Value> rewards;  // the perks: {type, amount}

    static const rt::FieldList& fields();
};

struct SubscriptionConfigVO {
    static Config<SubscriptionConfigVO> get();
    static constexpr std::string_view ZONE_LOADING = "loading", ZONE_TRUCK = "truck",
                                      ZONE_SLIDEOUT = "slideOut", ZONE_TOP_HUD = "topHud",
                                      ZONE_LEADERBOARD = "leaderboard", ZONE_DAILY_WHEEL = "dailyWheel",
                                      ZONE_NOTICEBOARD = "noticeBoard";

    double checkOnlineTime = 0;                      // milliseconds between two checks of the billing
    std::vector<std::string> subscriptionAvailable;  // the platforms on which the billing is checked
    std::vector<std::string> subscriptionZone;       // the zones that look different for a member
    int coinstore_vip_bundle_min_level = 0;
    bool coinstore_vip_for_payers = false, coinstore_vip_for_non_payers = false,
         logs_for_subscription = false;

    static bool subscription_test_purchase();  // a developer's switch: subscriptions last five minutes
    static void set_subscription_test_purchase(bool);
    static const rt::FieldList& fields();
};

class ISubscriptionManager {
public:
    virtual const SubscriptionDef& actualSubscription() const = 0;
    enum class Expired { LeftOut, Included };
    virtual rt::Value getSubscriptionData(std::string_view type, Expired = Expired::LeftOut) const = 0;
    virtual bool isSubscriptionActive() = 0;
    virtual bool isSubscriptionZoneActive(std::string_view zone) const = 0;
    virtual void checkOfflineState(double time) = 0;

protected:
    ~ISubscriptionManager() = default;
};

class SubscriptionManager : public IService, public ISubscriptionManager, private Persistable {
public:
    static constexpr rt::Name NAME = "SubscriptionManager";

    void injectDependencies(ServicesManager&) override;

    const SubscriptionDef& actualSubscription() const override { return _subscription; }
    rt::Value getSubscriptionData(std::string_view type, Expired = Expired::LeftOut) const override;
    bool isSubscriptionActive() override;
    bool isSubscriptionZoneActive(std::string_view zone) const override;
    void checkOfflineState(double) override {}

    bool validForPurchase() const { return false; }
    void checkOnlineState();

private:
    void startTimer();
    void onStoreBuy(const StoreSale&);
    void renew(const AbstractStoreObject&, const rt::Value& product);
    void activate();
    void tellFriends(std::int64_t endTime) const;  // defined in social/data/SocialDataManager.cpp
    void deactivate();

    std::string_view defaultKey() const override {
        return "com.fernlight.match.subscriptions.SubscriptionManager";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return rt::writeRecord(_subscription); }

    SubscriptionDef _subscription;
    bool _extensionReady = false, _mayCheck = false;
    double _lastCheck = 0;
    rt::Handle _timer, _awaitingTheme;
    PersistenceHandle _handle;
};

}  // namespace game
