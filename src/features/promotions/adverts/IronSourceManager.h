// Videos that the player asks for
//
// A feature offers one in its zone, and pays when it has been watched:
//
//     IronSourceManager& ads = Singleton::adVideoManager();
//     if (ads.setUpAdOpportunity(OOL_ZONE_KEY)) showTheButton();
//     ...
//     ads.playVideo([] { giveAHeart(); }, OOL_ZONE_KEY, "life", 1);
//
// A video pays at most once, after playVideo has returned, and then sends "rewardVideoSuccess"; one that is
// closed early or cannot be shown sends "rewardVideoFail". Each video counts towards its zone's cap as soon
// as it opens. canShowAd draws a random number and sends a report, so never call it in every frame.
#pragma once
#include "services/ServicesManager.h"
#include "services/gs/state/Persistence.h"

#include <set>

namespace game {

struct AdsConfigVO;
struct AdsDef;
class AdvertisementHelper;
class InterstitialAdManager;
class OutOfMovesHelper;
class PreFailAdHelper;

class IronSourceManager : public IService, private Persistable {
public:
    static constexpr rt::Name NAME = "IronSourceManager";
    using Text = std::string_view;
    using Seconds = std::int64_t;

    static constexpr Text OOL_ZONE_KEY = "OOL", OOM_ZONE_KEY = "OOM";
    static constexpr Text URANIUM_ZONE_KEY = "UraniumStore", PEARLS_ZONE_KEY = "PearlsStore";
    static constexpr Text PREGAME_BOOSTER_ZONE_KEY = "PregameBooster",
                          POST_GAME_BONUS_ZONE_KEY = "PostGameBonus";
    static constexpr Text LIFE_LOST_ZONE_KEY = "LifeLostAd", LIFE_LOST_COIN_ZONE_KEY = "LifeLostCoin";
    static constexpr Text DAILY_BONUS_ZONE_KEY = "DailyBonus", DAILY_LOGIN_LOST = "DailyLoginLost";
    static constexpr Text QUEST_EXTENSION_ZONE_KEY = "QuestExtension",
                          QUEST_REWARD_BOOST = "QuestRewardBoost";
    static constexpr Text QUEST_FINISH = "QuestFinish", FTW_RESET = "ftwReset";
    static constexpr Text AD_IRONSOURCE_NAME = "IronSource";
    static constexpr Text TESTING = "testing";  // the origin of a video that a developer tries out
    static constexpr int ADS_PER_SESSION_DISABLED_CODE = -1;

    static constexpr rt::Message<> INTERSTITIAL_CLOSED{"onInterstitialAdClosed"};
    static constexpr rt::Message<> INTERSTITIAL_SHOW_FAILED{"onInterstitialAdShowFailed"};

    IronSourceManager();
    void injectDependencies(ServicesManager&) override;
    void init();  // call it when the player leaves the title screen
    bool isSupported() const { return _inited; }

    // ---- offering ----
    bool canShowAd(Text zone);
    // Like canShowAd. If true, the zone is now the current one, and its offer has been reported as shown.
    bool setUpAdOpportunity(Text zone);
    void setCurrentZone(Text zone) { _currentZone = zone; }
    rt::Value getAdPropertyConfig(Text zone, Text property);  // by the rules for this kind of payer
    const AdsConfigVO& getCurrentAdsDef();
    bool getChance(Text zone);  // as decided at the last arrival at home
    // Defined in level/keepplaying/OutOfMovesHelper.cpp.
    OutOfMovesHelper& adHelper();
    PreFailAdHelper& adHelper_OOM();

    // ---- playing ----
    // Without a zone, plays a video of the current zone. False if the network was not asked for one.
    bool playVideo(rt::Action paid = nullptr, Text zone = {}, Text rewardName = {}, int rewardAmount = 1,
                   Text origin = {});
    bool adPlaying() const { return _adPlaying; }

    // ---- each rule by itself ----
    bool adZoneAvailable(Text zone);  // whether there is a video, ignoring the caps
    virtual bool isRewardedVideoAvailable(Text zone);
    bool adLimitReached(Text zone, Seconds currentTimestamp = 0);
    bool adLevelGateReached(Text zone);
    bool adWinStreakReached(Text zone);
    bool adLimitPerSessionReached(Text zone);
    bool adChance(Text zone);
    bool criteriaPassed(Text zone);
    void buildAdvertisementConfigs();  // reads the rules; `init` calls it

    // ---- interstitials; see InterstitialAdManager ----
    bool interstitialConditionsMeet(Text placement = {});
    bool isInterstitialLoaded() const;
    bool loadInterstitial();
    bool showInterstitial(Text placement = {});
    std::string getInterstitialLog() const;
    bool devToolEnabled() const;
    void setDevToolEnabled(bool);

protected:
    ~IronSourceManager() override;
    virtual bool hasANetwork() const;
    virtual void startNetwork();  // throws if it fails
    virtual bool needsTheNetwork() const { return true; }
    virtual void showVideo();

    void onOpened();
    void onRewarded();
    void onClosed();
    void giveUpRequest();
    void onShowFailed();

private:
    struct Request {
        rt::Action paid;
        std::string zone, origin, rewardName;
        int rewardAmount = 1;
    };

    void beginSession();
    void listenToTheNetwork();
    AdvertisementHelper& rules();
    const AdsDef& rulesOf(Text zone);
    bool advertsAllowed() const;
    bool isWithinCaps(Text zone);
    void prune(Seconds now);
    void countForCriteria(Text zone);

    std::string_view defaultKey() const override {
        return "com.fernlight.match.controller.IronSourceManager";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return rt::writeRecord(_Timestamps); }

    bool _inited = false, _criteriaEnabled = false;
    std::unique_ptr<AdvertisementHelper> _advertisementHelper;
    rt::Ref<InterstitialAdManager> _interstitials;

    std::string _currentZone;
    std::optional<Request> _unpaid;  // the requested video, until the player gets its reward
    bool _requested = false, _adPlaying = false;
    rt::Handle _patience;        // timeout of a request
    std::int64_t _openedAt = 0;  // milliseconds since the start
    int _adTime = 0;             // seconds; known when the video has closed

    std::map<std::string, std::vector<Seconds>, std::less<>> _Timestamps;  // when videos opened, oldest first
    std::map<std::string, int, std::less<>> _adsViewedInSession;
    std::set<std::string, std::less<>> _videoAdSeen;  // zones of videos seen since home or the level loaded
    rt::Scope _chances{*this};
    PersistenceHandle _handle;
};

}  // namespace game
