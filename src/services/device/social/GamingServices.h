// The social network's gaming services. Every callback gets one object, with a member `error` if the request
// has failed. Without the extension the callback gets an empty object at once. If the native call itself
// fails, it throws a NativeError.
#pragma once
#include "services/device/bridge/NativeLibrary.h"

namespace game {

struct LocalNotification {
    static constexpr std::uint32_t MAX_SECONDS_ALLOWED = 864'000;

    LocalNotification(std::string title, std::string body, std::string mediaUri, double seconds,
                      const rt::Value& payload = {});

    rt::Value validate() const;  // {errors}, or empty if all is well
    rt::Value obj() const;

    std::string title, body, mediaUri;
    std::uint32_t timeInterval;  // a time in the past becomes a huge number, and is refused
    std::optional<std::string> payload;
};

class GamingService {
public:
    using Text = std::string_view;
    using Callback = std::function<void(const rt::Value&)>;

    explicit GamingService(const NativeLibrary* bridge) : _bridge(bridge) {}  // null, or must outlive this

protected:
    rt::Value call(Text function, const NativeArguments& = {}) const;
    void ask(Text function, Callback, const rt::Value& subject = {}) const;

    const NativeLibrary* _bridge;
};

class InAppPurchases : public GamingService {
public:
    using GamingService::GamingService;

    void onReady(Callback callback) const { ask("gg_cg_iap_onReady", callback); }
    void getCatalog(Callback callback) const { ask("gg_cg_iap_getCatalog", callback); }
    // The callback gets the purchases under the keys "0", "1", ...
    void getPurchases(Callback callback) const { ask("gg_cg_iap_getPurchases", callback); }
    void purchase(Text productId, Callback callback) const { ask("gg_cg_iap_purchase", callback, productId); }
    void consumePurchase(Text purchaseToken, Callback callback) const {
        ask("gg_cg_iap_consumePurchase", callback, purchaseToken);
    }
};

class InAppAds : public GamingService {
public:
    using GamingService::GamingService;

    void loadRewardedVideo(Text placementId, Callback callback) const {
        ask("gg_cg_ads_loadRewardedVideo", callback, placementId);
    }
    void showRewardedVideo(Text placementId, Callback callback) const {
        ask("gg_cg_ads_showRewardedVideo", callback, placementId);
    }
    void loadInterstitialAd(Text placementId, Callback callback) const {
        ask("gg_cg_ads_loadInterstitialAd", callback, placementId);
    }
    void showInterstitialAd(Text placementId, Callback callback) const {
        ask("gg_cg_ads_showInterstitialAd", callback, placementId);
    }
};

class CloudGames : public GamingService {
public:
    using GamingService::GamingService;

    void init() const { call("gg_cg_init"); }
    bool initialized() const { return call("gg_cg_initialized").toBool(); }
    // Absent if no notification has opened the game. Throws a LoadError if the payload is not JSON.
    rt::Value openingNotificationPayload() const;
    void scheduleLocalNotification(const LocalNotification&, Callback = nullptr) const;

    const InAppAds ads{_bridge};
    const InAppPurchases iap{_bridge};
};

class GamingServices : public GamingService {
public:
    using GamingService::GamingService;

    struct Upload {
        bool isVideo = false, shareOnComplete = false;
    };

    bool isConnected() const { return call("gg_isConnected").toBool(); }
    void uploadMedia(Text title, Text path, Upload how) const {
        call("gg_uploadMedia", {title, path, how.isVideo, how.shareOnComplete});
    }

    const CloudGames cloudGames{_bridge};
};

}  // namespace game
