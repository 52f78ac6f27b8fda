#include "features/promotions/adverts/AdvertisementConfig.h"

#include "features/store/SubscriptionManager.h"
#include "runtime/Runtime.h"
#include "services/player/User.h"

namespace game {

const rt::FieldList& AdsDef::fields() {
    static const rt::FieldList list{
        {"id", &AdsDef::id},
        {"numberOfImpressions", &AdsDef::numberOfImpressions},
        {"timeCap", &AdsDef::timeCap},
        {"levelGate", &AdsDef::levelGate},
        {"maxWinStreak", &AdsDef::maxWinStreak},
        {"payerNumberOfImpressions", &AdsDef::payerNumberOfImpressions},
        {"payerTimeCap", &AdsDef::payerTimeCap},
        {"payerLevelGate", &AdsDef::payerLevelGate},
        {"chanceToViewAd", &AdsDef::chanceToViewAd},
        {"payerChanceToViewAd", &AdsDef::payerChanceToViewAd},
        {"payerMaxWinStreak", &AdsDef::payerMaxWinStreak},
        {"extensionTimer", &AdsDef::extensionTimer},
        {"payerExtensionTimer", &AdsDef::payerExtensionTimer},
        {"payerStoreReward", &AdsDef::payerStoreReward},
        {"storeReward", &AdsDef::storeReward},
        {"payerBoosterTypes", &AdsDef::payerBoosterTypes},
        {"boosterTypes", &AdsDef::boosterTypes},
        {"losesToTrigger", &AdsDef::losesToTrigger},
        {"payerLosesToTrigger", &AdsDef::payerLosesToTrigger},
        {"screensIds", &AdsDef::screensIds},
        {"tweenEffect", &AdsDef::tweenEffect},
        {"animationSpeed", &AdsDef::animationSpeed},
        {"payerImpressionsPerLevel", &AdsDef::payerImpressionsPerLevel},
        {"impressionsPerLevel", &AdsDef::impressionsPerLevel},
        {"dte_oom_ads_moves", &AdsDef::dte_oom_ads_moves},
        {"maxAdsPerSession", &AdsDef::maxAdsPerSession},
        {"payerMaxAdsPerSession", &AdsDef::payerMaxAdsPerSession},
        {"chance", &AdsDef::chance},
        {"payerChance", &AdsDef::payerChance},
        {"subscriptionChance", &AdsDef::subscriptionChance},
        {"subscriptionPayerChance", &AdsDef::subscriptionPayerChance},
        {"opportunityMethod", &AdsDef::opportunityMethod},
        {"goalsRemainingRatioForOpportunity2", &AdsDef::goalsRemainingRatioForOpportunity2},
        {"numberOfAttemptsBeforeAvailable", &AdsDef::numberOfAttemptsBeforeAvailable},
        {"defaultReward", &AdsDef::defaultReward}};
    return list;
}

void AdsDef::rollChance() const {
    if (chance.empty()) return;
    const rt::Value& odds =
        Singleton::subscriptionManager().isSubscriptionActive() ? subscriptionChance : chance;
    _rolled = odds.has("chance") && rt::runtime().random().uniform() < odds["chance"].toDouble();
}

Config<AdsConfigVO> AdsConfigVO::get() {
    return BootstrapConfig::getConfig<AdsConfigVO>(ConfigsNames::ADS_CONFIG);
}

const rt::FieldList& AdsConfigVO::fields() {
    static const rt::FieldList list{{"id", &AdsConfigVO::id},
                                    {"ab", &AdsConfigVO::ab},
                                    {"lapsedTime", &AdsConfigVO::lapsedTime},
                                    {"ads", &AdsConfigVO::ads}};
    return list;
}

void AdsConfigVO::afterRead(const rt::Value&) {
    for (auto& [zone, def] : ads) def.id = zone;
}

const AdsDef* AdsConfigVO::find(std::string_view zone) const {
    const auto found = ads.find(zone);
    return found == ads.end() ? nullptr : &found->second;
}

rt::Value AdsConfigVO::getAdvertisementProperty(std::string_view zone, std::string_view property) const {
    const AdsDef* def = find(zone);
    return def ? rt::writeRecord(*def)[property] : rt::Value();
}

// ---- who gets which rules ----

namespace {

class IAdvertisementRequirement {
public:
    IAdvertisementRequirement(const User& user, rt::Milliseconds lapsedTime)
        : _user(user), _lapsedTime(lapsedTime) {}
    virtual std::string_view getID() const = 0;
    virtual bool validateRequirement() const = 0;

protected:
    ~IAdvertisementRequirement() = default;
    bool isPayer() const { return _user.isPayer(); }
    bool isLapsed() const { return _user.isLapsedPayerV2(_lapsedTime); }

private:
    const User& _user;
    rt::Milliseconds _lapsedTime;
};

struct NonPayerAdvertisementRequirement final : IAdvertisementRequirement {
    using IAdvertisementRequirement::IAdvertisementRequirement;
    std::string_view getID() const override { return AdPropertyType::NON_PAYER; }
    bool validateRequirement() const override { return !isPayer(); }
};

struct PayerAdvertisementRequirement final : IAdvertisementRequirement {
    using IAdvertisementRequirement::IAdvertisementRequirement;
    std::string_view getID() const override { return AdPropertyType::PAYER; }
    bool validateRequirement() const override { return isPayer() && !isLapsed(); }
};

struct LapsedPayerAdvertisementRequirement final : IAdvertisementRequirement {
    using IAdvertisementRequirement::IAdvertisementRequirement;
    std::string_view getID() const override { return AdPropertyType::LAPSED_PAYER; }
    bool validateRequirement() const override { return isPayer() && isLapsed(); }
};

}  // namespace

// Exactly one of the three requirements holds for any player.
Config<AdvertisementConfigVO> AdvertisementConfigStrategy::getAdvertisementConfig() const {
    const rt::Milliseconds lapsedTime = rt::Value(_lapsedTime).toInt64();
    const NonPayerAdvertisementRequirement nonPayer(_user, lapsedTime);
    const PayerAdvertisementRequirement payer(_user, lapsedTime);
    const LapsedPayerAdvertisementRequirement lapsedPayer(_user, lapsedTime);
    const IAdvertisementRequirement* const requirements[] = {&nonPayer, &payer, &lapsedPayer};
    const auto met = std::ranges::find_if(requirements, &IAdvertisementRequirement::validateRequirement);
    return _configs.at((*met)->getID());
}

}  // namespace game
