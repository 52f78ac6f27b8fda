// The advert network, which shows the town's posters in turn. If the player closes a poster before its time
// is up, there is no reward.
#include "services/device/HostMachine.h"
#include "services/device/phone/Extension.h"

namespace game {
namespace {

constexpr double VIDEO_SECONDS = 5, INTERSTITIAL_SECONDS = 3;
constexpr const char* POSTERS[] = {"advert_bakery", "advert_boats"};

class PretendAdverts : public Extension {
    Functions functions() override {
        const auto takes = [this](void (PretendAdverts::*work)()) {
            return [this, work](Arguments) { return (this->*work)(), true; };
        };
        return {{"setMetaData", nothing()},
                {"setUserId", nothing()},
                {"shouldTrackNetworkState", nothing()},
                {"init", takes(&PretendAdverts::start)},
                {"validateIntegration", nothing()},
                {"registerAppForAdNetworkAttribution", nothing()},
                {"onPause", nothing()},
                {"onResume", nothing()},
                {"isRewardedVideoAvailable", [this](Arguments) { return _started && isOnline(); }},
                {"isRewardedVideoPlacementCapped", answers(false)},
                {"showRewardedVideo", takes(&PretendAdverts::showVideo)},
                {"isInterstitialReady", [this](Arguments) { return _interstitialLoaded; }},
                {"loadInterstitial", takes(&PretendAdverts::loadInterstitial)},
                {"showInterstitial", takes(&PretendAdverts::showInterstitial)}};
    }

    void start() {
        if (std::exchange(_started, true)) return;
        on(HostMachine::instance(), HostMachine::NETWORK_CHANGE,
           [this] { raise("onRewardedVideoAvailabilityChanged", isOnline() ? "true" : "false"); });
    }

    void showVideo() {
        if (!_started || !isOnline()) return raise("onRewardedVideoAdShowFailed", "No video is available");
        raise("onRewardedVideoAdOpened");
        raise("onRewardedVideoAdStarted");
        ask(poster(VIDEO_SECONDS), [this](const Answer& answer) {
            if (answer.choice == "done") {
                raise("onRewardedVideoAdEnded");
                for (int time = Phone::script().tellsTwice ? 2 : 1; time > 0; --time)
                    raise("onRewardedVideoAdRewarded");
            }
            raise("onRewardedVideoAdClosed");
        });
    }

    void loadInterstitial() {
        later([this] {
            _interstitialLoaded = _started && isOnline();
            raise(_interstitialLoaded ? "onInterstitialAdReady" : "onInterstitialAdLoadFailed");
        });
    }

    // Right after this call, the game asks `isInterstitialReady`, and takes `false` for a failure. So the
    // answer stays `true` until the advert opens.
    void showInterstitial() {
        later([this] {
            if (!std::exchange(_interstitialLoaded, false) || !isOnline())
                return raise("onInterstitialAdShowFailed");
            raise("onInterstitialAdOpened");
            raise("onInterstitialAdShowSucceeded");
            ask(poster(INTERSTITIAL_SECONDS), [this](const Answer&) { raise("onInterstitialAdClosed"); });
        });
    }

    Question poster(double seconds) {
        return {.kind = "advert",
                .choices = {"done", "close"},
                .countdown = seconds,
                .poster = POSTERS[_shown++ % std::size(POSTERS)]};
    }

    bool _started = false, _interstitialLoaded = false;
    std::size_t _shown = 0;
};

const Extensions::Entry<PretendAdverts> ENTRY{"com.tollgarth.adverts", "adverts", Form::Direct, PHONES};

}  // namespace
}  // namespace game
