#include "features/promotions/adverts/InterstitialAdManager.h"

#include "data/StringUtil.h"
#include "features/promotions/adverts/AdvertisementConfig.h"
#include "runtime/clock/TimeSource.h"
#include "services/analytics/TrackingManager.h"
#include "services/device/IronSource.h"
#include "services/device/PlatformUtil.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {
namespace {

using rt::Value;
using Text = std::string_view;

constexpr rt::Milliseconds DAY_IN_MILLISECONDS = 86'400'000;
constexpr Text FIRST_START = "firstStart", LAST_FIRST_START = "lastFirstStart";

bool isOnADesktop() {
    return PlatformUtil::getPlatform() == PlatformUtil::PLATFORM_DESKTOP;
}

Text segmentBy(const Value& lapsedPayer) {
    const User& user = Singleton::user();
    if (!lapsedPayer.empty() &&
        user.isLapsedPayer(lapsedPayer["value"].toDouble(), lapsedPayer["elapsedTime"].toInt64()))
        return AdPropertyType::LAPSED_PAYER;
    return user.isPayer() ? AdPropertyType::PAYER : AdPropertyType::NON_PAYER;
}

std::string refusal(Text key, std::int64_t found, std::int64_t wanted) {
    return rt::StringUtil::replace("%v0: false\n%v1 of %v2", key, found, wanted);
}

}  // namespace

Config<InterstitialAdsConfigVO> InterstitialAdsConfigVO::get() {
    return BootstrapConfig::getConfig<InterstitialAdsConfigVO>(ConfigsNames::INTERSTITIAL_ADS_CONFIG);
}

const rt::FieldList& InterstitialAdsConfigVO::fields() {
    static const rt::FieldList list{{"interstitials", &InterstitialAdsConfigVO::interstitials},
                                    {"lapsedPayer", &InterstitialAdsConfigVO::lapsedPayer}};
    return list;
}

void InterstitialAdManager::build() {
    Object::build();
    const Value saved = Singleton::localPersist().localData().interstitialSave["timesSeen"];
    for (const Text placement : PLACEMENTS) {
        auto& times = _timesSeen[std::string(placement)];
        for (const Value& time : saved[placement].elements()) times.push_back(time.toInt64());
    }
    decideFirstOpenInTheDay();

    IronSource& network = IronSource::instance();
    on(network, INTERSTITIAL_AD_SHOW_SUCCESS, [this] { onShown(); });
    for (const Event event : {INTERSTITIAL_AD_READY, INTERSTITIAL_AD_LOAD_FAILED})
        on(network, event, [this, event](const std::string& text) { onLoadEnded(event, text); });
    for (const Event event : {INTERSTITIAL_AD_OPEN, INTERSTITIAL_AD_CLOSED, INTERSTITIAL_AD_SHOW_SUCCESS,
                              INTERSTITIAL_AD_SHOW_FAIL, INTERSTITIAL_AD_CLICKED})
        on(network, event, [event](const std::string& text) { bus().send(event, text); });
}

void InterstitialAdManager::decideFirstOpenInTheDay() {
    using namespace UserData;
    Value record = Singleton::user().getFeatureData(F_ADS, DM_INTERSTITIAL);
    if (record[FIRST_START].toBool()) {
        record.set(FIRST_START, false);
    } else if (!record.has(LAST_FIRST_START) ||
               rt::now() - record[LAST_FIRST_START].toInt64() > DAY_IN_MILLISECONDS) {
        record.set(FIRST_START, true).set(LAST_FIRST_START, rt::now());
        _firstOpenInTheDay = true;
    } else {
        return;
    }
    Singleton::user().setFeatureData(F_ADS, DM_INTERSTITIAL, record);
}

// ---- loading and showing ----

bool InterstitialAdManager::isInterstitialLoaded() const {
    return IronSource::instance().isInterstitialReady();
}

bool InterstitialAdManager::loadInterstitial() {
    if (isOnADesktop() || isInterstitialLoaded()) return false;
    Singleton::trackingManager().appItemLoadStartAds(_placement);
    IronSource::instance().loadInterstitial();
    return true;
}

void InterstitialAdManager::onLoadEnded(const Event& event, const std::string& text) {
    bus().send(event, text);
    if (_placement.empty()) _placement = PLACEMENT_DEFAULT;
    Singleton::trackingManager().appItemLoadEndAds(
        _placement, event.name == INTERSTITIAL_AD_READY.name ? "true" : "false");
}

bool InterstitialAdManager::showInterstitial(Text placement) {
    if (!isInterstitialLoaded()) return false;
    _placement = placement;
    IronSource::instance().showInterstitial(placement);
    return isInterstitialLoaded();
}

void InterstitialAdManager::onShown() {
    if (_placement.empty()) _placement = PLACEMENT_DEFAULT;
    Singleton::trackingManager().appItemLoadEndShow(_placement);
    _timesSeen[std::exchange(_placement, "")].push_back(rt::now());
    _lastLevelsPlayedInSessionSeen = Singleton::user().levelsPlayedInSession;
    _lastLosePopupSeenInSession = Singleton::user().losePopupSeenInSession;
    save();
}

void InterstitialAdManager::save() const {
    Singleton::localPersist().edit(
        [this](LocalData& data) { data.interstitialSave.set("timesSeen", rt::writeRecord(_timesSeen)); });
}

// ---- the rules ----

bool InterstitialAdManager::conditionsMeet(Text placement) {
    if (isOnADesktop()) return false;
    if (!isInterstitialLoaded()) {
        loggingData = "Nothing Loaded";
        return false;
    }
    if (placement.empty()) placement = PLACEMENT_DEFAULT;
    const Config<InterstitialAdsConfigVO> config = InterstitialAdsConfigVO::get();
    if (const Value& rules = config->interstitials[placement]; !rules.isAbsent()) {
        loggingData.assign(placement).append(":\n");
        if (!passes(rules, placement)) return false;
        loggingData += "\nGeneral:\n";
        if (!passes(config->interstitials[PLACEMENTS_GENERAL], PLACEMENTS_GENERAL)) return false;
        const Text segment = segmentBy(config->lapsedPayer);
        loggingData.append("\n").append(segment).append(":\n");
        if (!passes(rules[segment], placement)) return false;
    }
    loggingData += "All Conditions: true";
    return true;
}

bool InterstitialAdManager::passes(const Value& rules, Text name) {
    if (rules.empty()) return true;
    const std::optional<std::string> refused = refusalBy(rules, name);
    loggingData.append(refused.value_or("AllCheck: true")).append("\n");
    return !refused;
}

std::optional<std::string> InterstitialAdManager::refusalBy(const Value& rules, Text name) {
    const User& user = Singleton::user();
    const auto of = [&](Text key) { return rules[key].toInt64(); };
    const int unlocked = user.unlockedLevelId();
    const int levels = user.levelsPlayedInSession - _lastLevelsPlayedInSessionSeen;
    const int losses = user.losePopupSeenInSession - _lastLosePopupSeenInSession;
    const Milliseconds installed = user.getInstallTimestamp() * 1000;

    if (!rules["enabled"].toBool(true)) return "enabled: false";
    if (unlocked < of("minLevel")) return refusal("minLevel", unlocked, of("minLevel"));
    if (rules.has("maxLevel") && of("maxLevel") <= unlocked)
        return refusal("maxLevel", unlocked, of("maxLevel"));
    if (_lastLevelsPlayedInSessionSeen != 0 && levels < of("levelsPlayed"))
        return refusal("levelsPlayed", levels, of("levelsPlayed"));
    if (losses < of("loseLevelCount")) return refusal("loseLevelCount", losses, of("loseLevelCount"));
    if (rules.has("minAge") && rt::now() < installed + of("minAge"))
        return refusal("minAge", rt::now(), installed + of("minAge"));
    if (rules.has("maxAge") && rt::now() > installed + of("maxAge"))
        return refusal("maxAge", rt::now(), installed + of("maxAge"));
    if (rules["adsOnFirstSession"].toBool() && _firstOpenInTheDay) return "adsOnFirstSession: false";
    if (const auto times = timesOf(name);
        rules.has("adInterval") && !times.empty() && rt::now() <= times.back() + of("adInterval"))
        return refusal("adInterval", rt::now(), times.back() + of("adInterval"));
    if (!rules.has("refreshCap") || !rules.has("numberOfImpressions")) return std::nullopt;

    forgetTimesBefore(rt::now() - of("refreshCap"), name);
    if (std::ssize(timesOf(name)) < of("numberOfImpressions")) return std::nullopt;
    return "refreshCap & numberOfImpressions: false";
}

std::vector<rt::Milliseconds> InterstitialAdManager::timesOf(Text name) const {
    std::vector<Milliseconds> all;
    for (const auto& [placement, times] : _timesSeen)
        if (name == placement || name == PLACEMENTS_GENERAL)
            all.insert(all.end(), times.begin(), times.end());
    std::ranges::sort(all);
    return all;
}

void InterstitialAdManager::forgetTimesBefore(Milliseconds oldest, Text name) {
    for (auto& [placement, times] : _timesSeen)
        if (name == placement || name == PLACEMENTS_GENERAL)
            std::erase_if(times, [oldest](Milliseconds time) { return time < oldest; });
    save();
}

}  // namespace game
