#include "features/promotions/adverts/IronSourceManager.h"

#include "features/promotions/CriteriaManager.h"
#include "features/promotions/adverts/AdvertisementConfig.h"
#include "features/promotions/adverts/FacebookAdvertisementManager.h"
#include "features/promotions/adverts/InterstitialAdManager.h"
#include "features/store/platform/FacebookCloudServiceManager.h"
#include "runtime/Runtime.h"
#include "services/GameConfig.h"
#include "services/analytics/Logging.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/CrashUploader.h"
#include "services/device/IronSource.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/gs/live/CCPAService.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/LocalPersist.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/sound/Sounds.h"
#include "services/texts/TimeFormat.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {
namespace {

using rt::Value;
using Ads = IronSourceManager;
using Text = std::string_view;
using namespace NotificationType;
using namespace UserData;

constexpr Text COUNTED_ZONES[] = {Ads::OOL_ZONE_KEY,
                                  Ads::URANIUM_ZONE_KEY,
                                  Ads::QUEST_EXTENSION_ZONE_KEY,
                                  Ads::PREGAME_BOOSTER_ZONE_KEY,
                                  Ads::DAILY_BONUS_ZONE_KEY,
                                  Ads::OOM_ZONE_KEY,
                                  Ads::POST_GAME_BONUS_ZONE_KEY,
                                  Ads::LIFE_LOST_ZONE_KEY,
                                  Ads::QUEST_REWARD_BOOST,
                                  Ads::DAILY_LOGIN_LOST,
                                  Ads::QUEST_FINISH,
                                  Ads::FTW_RESET};

// Interstitial placements, each with the zone of a video. Players who have just watched that video do not get
// the interstitial.
constexpr std::pair<Text, Text> ZONE_OF_PLACEMENT[] = {
    {InterstitialAdManager::PLACEMENT_POST_GAME, Ads::POST_GAME_BONUS_ZONE_KEY},
    {InterstitialAdManager::PLACEMENT_PRE_GAME, Ads::PREGAME_BOOSTER_ZONE_KEY},
    {InterstitialAdManager::PLACEMENT_RETRY, Ads::OOL_ZONE_KEY}};

constexpr double LONGEST_WAIT = 30;  // seconds, for a video to open

std::string deviceToken() {
    return Singleton::vantorMobile().deviceInfo().deviceToken;
}

Value criteriaRecordOf(Text zone) {
    const Value record = Singleton::user().getFeatureData(F_ADS, zone);
    if (!record.isNothing()) return record;
    return Value::object({{"numberOfImpressions", 0}, {"timeCap", 0}, {"adsInSession", 0}});
}

// In the player's state, "features.Ads" has a record for each zone of videos, and the record "interstitial"
// for adverts between levels.
const SavedMembers ADVERTS{"features.Ads",
                           {{"*", Take::Further},
                            {"*.timeCap", Take::Further, When::Due},
                            {"interstitial.lastFirstStart", Take::Further, When::Done}}};
// On the device, each zone has a list of the times at which its videos opened.
const DeviceMoments LATELY{"com.fernlight.match.controller.IronSourceManager", {{"*.*", When::Done}}};
const DeviceMoments IN_THE_CLOUD{"com.fernlight.match.controller.FacebookAdvertisementManager",
                                 {{"*.*", When::Done}}};

}  // namespace

IronSourceManager& Singleton::adVideoManager() {
    if (FacebookAdvertisementManager* cloud = facebookCloudServiceManager().facebookAdManager())
        return *cloud;
    return service<IronSourceManager>();
}

// ---- starting ----

IronSourceManager::IronSourceManager() {
    for (const Text zone : COUNTED_ZONES) _Timestamps[std::string(zone)];
}

IronSourceManager::~IronSourceManager() = default;

void IronSourceManager::injectDependencies(ServicesManager&) {
    _handle = Singleton::gs().persistence().registerObject(*this);
}

void IronSourceManager::recover(std::string_view, int, const Value& blob) {
    for (auto& [zone, times] : _Timestamps)
        for (const Value& time : blob[zone].elements()) times.push_back(time.toInt64());
}

void IronSourceManager::init() {
    if (_inited) return;
    beginSession();
    if (!hasANetwork()) return;
    try {
        startNetwork();
        Singleton::gs().update();
        buildAdvertisementConfigs();
        _inited = true;
    } catch (const std::runtime_error& error) {
        Logging::logToKibana({"AdMediation not supported."});
        Logging::logToKibana({std::string("<Error> ").append(error.what())});
        Singleton::crashUploader().uploadErrorException(error.what());
    }
}

// Not in the constructor: the sounds use this service while the player's state may still be loading.
void IronSourceManager::beginSession() {
    _criteriaEnabled = BootstrapConfig::getFeaturesConfig()->criteriaAdsEnabled;
    User& user = Singleton::user();
    for (const Text zone : COUNTED_ZONES)
        if (Value record = user.getFeatureData(F_ADS, zone); !record.isNothing())
            user.setFeatureData(F_ADS, zone, record.set(DM_ADS_IN_SESSION, 0));
}

bool IronSourceManager::hasANetwork() const {
    return IronSource::instance().contextAvailable();
}

void IronSourceManager::startNetwork() {
    IronSource& network = IronSource::instance();
    const GameConfig& game = Singleton::gameConfig();
    network.setMetaData("Meta_IS_CacheFlag", "IMAGE");
    network.setUserId(Singleton::vantorMobile().deviceInfo().judi);
    network.shouldTrackNetworkState(true);
    network.init(game.descriptor["advertAppKeys"][game.VENDOR].text(),
                 Value::array({"rewardedvideo", "interstitial"}));
    network.validateIntegration();
    listenToTheNetwork();
    _interstitials = rt::make<InterstitialAdManager>();

    on(bus(), APP_BACKGROUND_STATUS,
       [](bool away) { away ? IronSource::instance().onPause() : IronSource::instance().onResume(); });
    on(bus(), MAP_READY, [this] { _videoAdSeen.clear(); });
    on(bus(), LEVEL_LOADED, [this] { _videoAdSeen.clear(); });
    if (PlatformUtil::isiOS()) network.registerAppForAdNetworkAttribution();
}

void IronSourceManager::listenToTheNetwork() {
    IronSource& network = IronSource::instance();
    on(network, IronSource::VIDEO_OPENED, [this] { onOpened(); });
    on(network, IronSource::VIDEO_STARTED, [this] { _adPlaying = true; });
    on(network, IronSource::VIDEO_REWARDED, [this] { onRewarded(); });
    on(network, IronSource::VIDEO_CLOSED, [this] { onClosed(); });
    on(network, IronSource::VIDEO_SHOW_FAILED, [this] { onShowFailed(); });
    on(network, IronSource::VIDEO_AVAILABILITY_CHANGED, [this](const std::string& available) {
        Singleton::trackingManager().appItemLoadStartAds(_currentZone);
        Singleton::trackingManager().appItemLoadEndAds(_currentZone, available);
    });
}

void IronSourceManager::buildAdvertisementConfigs() {
    using namespace AdPropertyType;
    const auto read = [](rt::Name name) { return BootstrapConfig::getConfig<AdvertisementConfigVO>(name); };
    const AdvertisementConfigs configs{{PAYER, read("PayerAdvertisementConfig")},
                                       {NON_PAYER, read("NonPayerAdvertisementConfig")},
                                       {LAPSED_PAYER, read("LapsedPayerAdvertisementConfig")}};
    _advertisementHelper = std::make_unique<AdvertisementHelper>(Singleton::user(), configs,
                                                                 configs.at(LAPSED_PAYER)->lapsedTime);
    _chances.end();
    _chances.on(bus(), MAP_READY, [configs] {
        for (const auto& [segment, config] : configs)
            for (const auto& [zone, def] : config->ads) def.rollChance();
    });
}

// ---- offering ----

AdvertisementHelper& IronSourceManager::rules() {
    if (!_advertisementHelper) buildAdvertisementConfigs();
    return *_advertisementHelper;
}

const AdsDef& IronSourceManager::rulesOf(Text zone) {
    static const AdsDef NO_VIDEOS{};
    const AdsDef* def = rules().choose().find(zone);
    return def ? *def : NO_VIDEOS;
}

Value IronSourceManager::getAdPropertyConfig(Text zone, Text property) {
    return rules().getAdvertisementProperty(zone, property);
}

const AdsConfigVO& IronSourceManager::getCurrentAdsDef() {
    return rules().currentAdvertisementConfig();
}

bool IronSourceManager::getChance(Text zone) {
    return rulesOf(zone).getChance();
}

bool IronSourceManager::canShowAd(Text zone) {
    if (_criteriaEnabled && criteriaPassed(zone)) return true;
    return advertsAllowed() && isWithinCaps(zone) && isRewardedVideoAvailable(zone);
}

bool IronSourceManager::setUpAdOpportunity(Text zone) {
    if (!canShowAd(zone)) return false;
    _currentZone = zone;
    Singleton::trackingManager().appItemShowed(zone);
    return true;
}

bool IronSourceManager::adZoneAvailable(Text zone) {
    return advertsAllowed() && isRewardedVideoAvailable(zone);
}

bool IronSourceManager::advertsAllowed() const {
    return _inited && Singleton::gs().ccpaService().showAds() && FeaturesConfig::ADS_ENABLED();
}

bool IronSourceManager::isWithinCaps(Text zone) {
    return !adLimitReached(zone) && adLevelGateReached(zone) && !adWinStreakReached(zone) &&
           !adLimitPerSessionReached(zone) && adChance(zone);
}

bool IronSourceManager::isRewardedVideoAvailable(Text zone) {
    if (!_inited) return false;
    TrackingManager& tracking = Singleton::trackingManager();
    tracking.appItemLoadStartAds(zone);
    const bool available = IronSource::instance().isRewardedVideoAvailable();
    const bool capped = IronSource::instance().isRewardedVideoPlacementCapped(
        _currentZone.empty() ? zone : Text(_currentZone));
    tracking.appItemLoadEndAds(zone, available ? "true" : "false");
    return available && !capped;
}

bool IronSourceManager::adLimitReached(Text zone, Seconds currentTimestamp) {
    prune(currentTimestamp != 0 ? currentTimestamp : TimeFormat::timestamp());
    const auto opened = _Timestamps.find(zone);
    return opened == _Timestamps.end() || std::ssize(opened->second) >= rulesOf(zone).numberOfImpressions;
}

void IronSourceManager::prune(Seconds now) {
    std::size_t dropped = 0;
    for (auto& [zone, times] : _Timestamps) {
        const std::optional<double> hours = times.empty() ? std::nullopt : rulesOf(zone).timeCap;
        if (hours)
            dropped += std::erase_if(
                times, [&](Seconds time) { return double(time) + *hours * 3600 < double(now); });
    }
    if (dropped > 0) _handle.persist();
}

bool IronSourceManager::adLevelGateReached(Text zone) {
    return Singleton::user().unlockedLevelId() > rulesOf(zone).levelGate;
}

bool IronSourceManager::adWinStreakReached(Text zone) {
    return rulesOf(zone).maxWinStreak < Singleton::localPersist().localData().winStreak;
}

bool IronSourceManager::adLimitPerSessionReached(Text zone) {
    const int most = rulesOf(zone).maxAdsPerSession;
    return most != ADS_PER_SESSION_DISABLED_CODE && _adsViewedInSession[std::string(zone)] >= most;
}

bool IronSourceManager::adChance(Text zone) {
    const double chance = rulesOf(zone).chanceToViewAd;
    return chance >= 1 || rt::runtime().random().uniform() < chance;
}

bool IronSourceManager::criteriaPassed(Text zone) {
    if (Singleton::user().getFeatureData(F_ADS, zone).isNothing())
        Singleton::user().setFeatureData(F_ADS, zone, criteriaRecordOf(zone));
    return Singleton::criteriaManager().isValidCriteria(CriteriaTypes::ADS, zone).toBool();
}

// ---- playing ----

bool IronSourceManager::playVideo(rt::Action paid, Text zone, Text rewardName, int rewardAmount,
                                  Text origin) {
    if (_adPlaying || _requested) return false;
    if (!zone.empty()) _currentZone = zone;
    Singleton::trackingManager().appItemClicked(_currentZone, gs::playerAlias(), deviceToken());
    if (needsTheNetwork() && !Singleton::networkAvailable()) {
        rt::make<NetworkUnavailablePopup>()->displayPopUp();
        return false;
    }
    if (!_inited) {
        bus().send(REWARD_VIDEO_FAIL);
        return false;
    }
    _unpaid = {std::move(paid), _currentZone, origin.empty() ? _currentZone : std::string(origin),
               std::string(rewardName), rewardAmount};
    _requested = true;
    _patience = after(LONGEST_WAIT, [this] { giveUpRequest(); });
    showVideo();
    if (_criteriaEnabled && origin != TESTING) countForCriteria(_currentZone);
    return true;
}

void IronSourceManager::showVideo() {
    IronSource::instance().showRewardedVideo(_currentZone);
}

void IronSourceManager::countForCriteria(Text zone) {
    Value record = criteriaRecordOf(zone);
    for (const Key counter : {DM_NUMBER_OF_IMPRESSIONS, DM_ADS_IN_SESSION})
        record.set(counter, record[counter].toInt() + 1);
    Singleton::user().setFeatureData(F_ADS, zone, record);
    bus().send(CHECK_AD_IMPRESSIONS,
               {.id = std::string(zone), .impressions = record[DM_NUMBER_OF_IMPRESSIONS].toInt()});
}

void IronSourceManager::onOpened() {
    _requested = false;
    _patience.cancel();
    _adPlaying = true;
    _adTime = 0;
    _openedAt = rt::sinceStart();
    if (const auto opened = _Timestamps.find(_unpaid ? _unpaid->zone : _currentZone);
        opened != _Timestamps.end())
        opened->second.push_back(TimeFormat::timestamp());
    _handle.persist();
    Singleton::soundManager().deactivate();
}

// Reports that the requested video did not open. If it opens later anyway, the player still gets the reward.
void IronSourceManager::giveUpRequest() {
    _patience.cancel();
    if (std::exchange(_requested, false)) bus().send(REWARD_VIDEO_FAIL);
}

// Some networks report the reward only after the video has closed.
void IronSourceManager::onRewarded() {
    const std::optional<Request> request = std::exchange(_unpaid, std::nullopt);
    if (!request) return;
    _adPlaying = false;
    _videoAdSeen.insert(request->zone);
    ++_adsViewedInSession[request->zone];
    if (request->paid) {
        Singleton::gs().saveSoon();
        request->paid();
        Singleton::trackingManager().gameBonusAd({request->rewardName, request->rewardAmount,
                                                  gs::playerAlias(), deviceToken(), request->origin,
                                                  "success", request->zone, _adTime});
    }
    bus().send(REWARD_VIDEO_SUCCESS);
}

void IronSourceManager::onClosed() {
    if (_requested) return giveUpRequest();  // the video never opened
    _adTime = int((rt::sinceStart() - _openedAt) / 1000);
    const bool wasUnpaid = std::exchange(_adPlaying, false);
    if (!Singleton::appInBackground()) Singleton::soundManager().activate();
    if (wasUnpaid) bus().send(REWARD_VIDEO_FAIL);
}

void IronSourceManager::onShowFailed() {
    _requested = false;
    _patience.cancel();
    _unpaid.reset();
    if (_adPlaying) return onClosed();
    bus().send(REWARD_VIDEO_FAIL);
}

// ---- interstitials ----

bool IronSourceManager::interstitialConditionsMeet(Text placement) {
    for (const auto& [place, zone] : ZONE_OF_PLACEMENT)
        if (place == placement && _videoAdSeen.contains(zone)) return false;
    return _interstitials && _interstitials->conditionsMeet(placement);
}

bool IronSourceManager::isInterstitialLoaded() const {
    return _interstitials && _interstitials->isInterstitialLoaded();
}

bool IronSourceManager::loadInterstitial() {
    return _interstitials && _interstitials->loadInterstitial();
}

bool IronSourceManager::showInterstitial(Text placement) {
    return _interstitials && _interstitials->showInterstitial(placement);
}

std::string IronSourceManager::getInterstitialLog() const {
    return _interstitials ? _interstitials->loggingData : "";
}

bool IronSourceManager::devToolEnabled() const {
    return _interstitials && _interstitials->devToolEnabled;
}

void IronSourceManager::setDevToolEnabled(bool enabled) {
    if (_interstitials) _interstitials->devToolEnabled = enabled;
}

}  // namespace game
