// The rules for video adverts: one record for each zone. Each kind of payer has its own set of records.
#pragma once
#include "services/config/BootstrapConfig.h"

#include <climits>

namespace game {

namespace AdPropertyType {
using Text = std::string_view;
constexpr Text TIME_CAP = "timeCap", NUMBER_OF_IMPRESSIONS = "numberOfImpressions";
constexpr Text LEVEL_GATE = "levelGate", MAX_WIN_STREAK = "maxWinStreak";
constexpr Text MAX_ADS_PER_SESSION = "maxAdsPerSession", CHANCE_TO_VIEW_AD = "chanceToViewAd";
constexpr Text STORE_REWARD = "storeReward", EXTENSION_TIMER = "extensionTimer";
constexpr Text LOSES_TO_TRIGGER = "losesToTrigger", BOOSTER_TYPES = "boosterTypes";
constexpr Text CHANCE = "chance", SUBSCRIPTION_CHANCE = "subscriptionChance";
constexpr Text IMPRESSIONS_PER_LEVEL = "impressionsPerLevel", DTE_OOM_ADS_MOVES = "dte_oom_ads_moves";
constexpr Text OPPORTUNITY_METHOD = "opportunityMethod", DEFAULT_REWARD = "defaultReward";
constexpr Text NUMBER_OF_ATTEMPS_BEFORE_AVAILABLE = "numberOfAttemptsBeforeAvailable";
constexpr Text GOALS_REMAINING_FOR_OPPORTUNITY_2 = "goalsRemainingRatioForOpportunity2";
constexpr Text PAYER = "payer", NON_PAYER = "nonPayer", LAPSED_PAYER = "lapsedPayer";
}  // namespace AdPropertyType

struct AdsDef {
    std::string id;

    // Caps and gates
    int numberOfImpressions = 0;    // the most videos within `timeCap`, or in all if there is no `timeCap`
    std::optional<double> timeCap;  // hours
    int levelGate = 0;              // the unlocked level must be above it
    int maxWinStreak = INT_MAX;
    int maxAdsPerSession = -1;
    double chanceToViewAd = 1;
    rt::Value chance, subscriptionChance;  // {"chance": 0.5}, or by hearts left: {"0LivesLeft": 1}

    // For the feature that offers the video
    int extensionTimer = 0, storeReward = 0;
    rt::Value boosterTypes, screensIds;
    int losesToTrigger = 0;
    bool tweenEffect = false;
    double animationSpeed = 0;
    int impressionsPerLevel = 0, dte_oom_ads_moves = 0;
    int opportunityMethod = 0, numberOfAttemptsBeforeAvailable = 0;
    std::optional<double> goalsRemainingRatioForOpportunity2;
    std::optional<std::string> defaultReward;

    // Older documents have these; nothing reads them.
    int payerNumberOfImpressions = 0, payerTimeCap = 0, payerLevelGate = 0, payerMaxWinStreak = INT_MAX;
    int payerExtensionTimer = 0, payerStoreReward = 0, payerLosesToTrigger = 0;
    int payerImpressionsPerLevel = 0, payerMaxAdsPerSession = -1;
    double payerChanceToViewAd = 1;
    rt::Value payerBoosterTypes, payerChance, subscriptionPayerChance;

    bool getChance() const { return _rolled; }  // decided at the last arrival at home
    void rollChance() const;
    void load(const rt::Value& jsonData) { rt::fromValue(jsonData, *this); }
    static const rt::FieldList& fields();

private:
    mutable bool _rolled = false;
};

// "AdsConfig", and the three documents for the kinds of payers.
struct AdsConfigVO {
    static Config<AdsConfigVO> get();

    std::string id;
    rt::Value ab;
    double lapsedTime = 0;  // milliseconds without a payment, after which a payer has lapsed
    std::map<std::string, AdsDef, std::less<>> ads;

    const AdsDef* find(std::string_view zone) const;
    rt::Value getAdvertisementProperty(std::string_view zone, std::string_view property) const;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};
using AdvertisementConfigVO = AdsConfigVO;

using AdvertisementConfigs = std::map<std::string_view, Config<AdvertisementConfigVO>>;  // by kind of payer

class AdvertisementConfigStrategy {
public:
    AdvertisementConfigStrategy(const User& user, AdvertisementConfigs configs, double lapsedTime)
        : _user(user), _configs(std::move(configs)), _lapsedTime(lapsedTime) {}

    Config<AdvertisementConfigVO> getAdvertisementConfig() const;  // for the player's kind of payer

private:
    const User& _user;
    AdvertisementConfigs _configs;
    double _lapsedTime;
};

class AdvertisementHelper {
public:
    AdvertisementHelper(const User& user, AdvertisementConfigs configs, double lapsedTime)
        : _strategy(user, std::move(configs), lapsedTime), _current(_strategy.getAdvertisementConfig()) {}

    const AdvertisementConfigVO& currentAdvertisementConfig() const { return *_current; }
    const AdvertisementConfigVO& choose() { return *(_current = _strategy.getAdvertisementConfig()); }
    rt::Value getAdvertisementProperty(std::string_view zone, std::string_view property) {
        return choose().getAdvertisementProperty(zone, property);
    }

private:
    AdvertisementConfigStrategy _strategy;
    Config<AdvertisementConfigVO> _current;
};

}  // namespace game
