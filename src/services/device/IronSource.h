#pragma once
#include "services/device/bridge/ExtensionBinding.h"

namespace game {

// The advert network. Without its extension every call throws. Listen to `instance()`; the data of each event
// is a text.
class IronSource : public ExtensionBinding {
public:
    static constexpr rt::Name NAME = "IronSource";
    using Text = std::string_view;
    using Event = rt::Message<std::string>;
    static constexpr Event VIDEO_OPENED{"onRewardedVideoAdOpened"}, VIDEO_CLOSED{"onRewardedVideoAdClosed"};
    static constexpr Event VIDEO_STARTED{"onRewardedVideoAdStarted"}, VIDEO_ENDED{"onRewardedVideoAdEnded"};
    static constexpr Event VIDEO_REWARDED{"onRewardedVideoAdRewarded"},
        VIDEO_CLICKED{"onRewardedVideoAdClicked"};
    static constexpr Event VIDEO_SHOW_FAILED{"onRewardedVideoAdShowFailed"};
    static constexpr Event VIDEO_AVAILABILITY_CHANGED{"onRewardedVideoAvailabilityChanged"};
    static constexpr Event INTERSTITIAL_SHOW_FAILED{"onInterstitialAdShowFailed"};

    IronSource() : ExtensionBinding("com.tollgarth.adverts", "IronSource") {}
    static IronSource& instance();

    void setMetaData(Text key, Text value) { call("setMetaData", {key, value}); }
    void setUserId(Text id) { call("setUserId", {id}); }
    void shouldTrackNetworkState(bool track) { call("shouldTrackNetworkState", {track}); }
    void init(Text appKey, const rt::Value& adUnits) { call("init", {appKey, adUnits}); }
    void validateIntegration() { call("validateIntegration"); }
    void registerAppForAdNetworkAttribution() { call("registerAppForAdNetworkAttribution"); }
    void onPause() { call("onPause"); }
    void onResume() { call("onResume"); }

    bool isRewardedVideoAvailable() { return call("isRewardedVideoAvailable"); }
    bool isRewardedVideoPlacementCapped(Text placement) {
        return call("isRewardedVideoPlacementCapped", {placement});
    }
    void showRewardedVideo(Text placement) { show("showRewardedVideo", placement, VIDEO_SHOW_FAILED); }

    bool isInterstitialReady() { return call("isInterstitialReady"); }
    void loadInterstitial() { call("loadInterstitial"); }
    void showInterstitial(Text placement) { show("showInterstitial", placement, INTERSTITIAL_SHOW_FAILED); }

private:
    bool call(Text function, const NativeArguments& = {});
    void show(Text function, Text placement, const Event& failure);
    void onOtherStatus(const StatusEvent&) override;
};

}  // namespace game
