#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// "InterstitialAdsConfig". A placement that it does not list shows an advert every time.
struct InterstitialAdsConfigVO {
    static Config<InterstitialAdsConfigVO> get();

    // Placement -> its rules. Their members "payer", "nonPayer" and "lapsedPayer" add rules for these
    // players. The rules of "General" apply to every listed placement as well.
    rt::Value interstitials;
    rt::Value lapsedPayer;  // {value: dollars, elapsedTime: milliseconds}

    static const rt::FieldList& fields();
};

// Adverts between levels: decides whether one may show at a placement, and remembers when each was shown.
// Repeats the advert network's events on the bus, where callers wait for the advert to close or fail.
class InterstitialAdManager : public rt::Object {
public:
    using Text = std::string_view;
    static constexpr Text PLACEMENT_DEFAULT = "DefaultInterstitial", PLACEMENT_POST_GAME = "Postgame";
    static constexpr Text PLACEMENT_PRE_GAME = "Pregame", PLACEMENT_RETRY = "TryAgain";
    static constexpr Text PLACEMENTS[] = {PLACEMENT_DEFAULT, PLACEMENT_POST_GAME, PLACEMENT_RETRY,
                                          PLACEMENT_PRE_GAME};
    static constexpr Text PLACEMENTS_GENERAL = "General";

    using Event = rt::Message<std::string>;
    static constexpr Event INTERSTITIAL_AD_READY{"onInterstitialAdReady"};
    static constexpr Event INTERSTITIAL_AD_LOAD_FAILED{"onInterstitialAdLoadFailed"};
    static constexpr Event INTERSTITIAL_AD_OPEN{"onInterstitialAdOpened"};
    static constexpr Event INTERSTITIAL_AD_CLOSED{"onInterstitialAdClosed"};
    static constexpr Event INTERSTITIAL_AD_SHOW_SUCCESS{"onInterstitialAdShowSucceeded"};
    static constexpr Event INTERSTITIAL_AD_SHOW_FAIL{"onInterstitialAdShowFailed"};
    static constexpr Event INTERSTITIAL_AD_CLICKED{"onInterstitialAdClicked"};

    bool isInterstitialLoaded() const;
    bool loadInterstitial();  // true if a load was started
    bool conditionsMeet(Text placement = {});
    bool showInterstitial(Text placement = {});

    std::string loggingData;  // why the last advert was allowed or not, for developers
    bool devToolEnabled = false;

private:
    using Milliseconds = std::int64_t;

    void build() override;
    void decideFirstOpenInTheDay();
    void onLoadEnded(const Event&, const std::string& text);
    void onShown();
    bool passes(const rt::Value& rules, Text name);
    std::optional<std::string> refusalBy(const rt::Value& rules, Text name);
    std::vector<Milliseconds> timesOf(Text name) const;  // views at a placement, or all views; oldest first
    void forgetTimesBefore(Milliseconds, Text name);
    void save() const;

    std::map<std::string, std::vector<Milliseconds>> _timesSeen;
    std::string _placement;
    int _lastLevelsPlayedInSessionSeen = 0, _lastLosePopupSeenInSession = 0;
    bool _firstOpenInTheDay = false;
};

}  // namespace game
