// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

class OutOfMovesHelper;
class PreFailAdHelper;

// Adverts: there are none to show, unless a test fills the fields.
class IronSourceManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "IronSourceManager";
    static constexpr rt::Message<> INTERSTITIAL_CLOSED{"onInterstitialAdClosed"};
    static constexpr rt::Message<> INTERSTITIAL_SHOW_FAILED{"onInterstitialAdShowFailed"};

    void init() {}
    OutOfMovesHelper& adHelper();
    PreFailAdHelper& adHelper_OOM();

    void loadInterstitial() {}
    bool interstitialConditionsMeet(std::string_view /*placement*/) { return interstitialLoaded; }
    bool showInterstitial(std::string_view /*placement*/) { return std::exchange(interstitialLoaded, false); }
    std::string getInterstitialLog() const { return {}; }

    bool setUpAdOpportunity(std::string_view zone) { return canShowAd(zone); }
    bool getChance(std::string_view zone) const { return zones.has(zone); }
    bool adZoneAvailable(std::string_view zone) const { return zones.has(zone); }
    bool canShowAd(std::string_view zone) const { return zones.has(zone); }
    rt::Value getAdPropertyConfig(std::string_view zone, std::string_view property) const {
        return zones[zone][property];
    }
    void playVideo(const rt::Action& paid, std::string_view zone, std::string_view reward, int amount);

    bool adPlaying = false, interstitialLoaded = false, devToolEnabled = false, videosFail = false;
    rt::Value zones;  // those that have a video -> their properties
};

}  // namespace game
