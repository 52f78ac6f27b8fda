// Tools for adverts: videos and interstitials.
#include "app/developer/settings/SettingScreen.h"
#include "app/developer/settings/SettingTool.h"
#include "features/promotions/adverts/AdvertisementConfig.h"
#include "features/promotions/adverts/InterstitialAdManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "runtime/controls/PickerList.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/PlatformUtil.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"
#include "services/gs/live/CCPAService.h"
#include "ui/developer/GenericTextViewPopup.h"

namespace game {
namespace {

IronSourceManager& adverts() {
    return Singleton::adVideoManager();
}

bool isDesktop() {
    return PlatformUtil::getPlatform() == PlatformUtil::PLATFORM_DESKTOP;
}

class CurrentConfig : public SettingTool {
    void build() override {
        SettingTool::build();
        createAndAddLabel("Current AD config: " + adverts().getCurrentAdsDef().id);
    }
};

// Shows the actual and the expected value of each rule for adverts.
class AdvertRules : public SettingTool {
    void build() override {
        SettingTool::build();
        std::vector<std::string> zones;
        for (const auto& [zone, rules] : adverts().getCurrentAdsDef().ads) zones.push_back(zone);
        _adPicker = &createAndAddPicker(std::move(zones));
        _adPicker->setName("zone");
        createAndAddButton("Test Ad Validation", [this] { report(); });
    }

    void report() {
        if (_adPicker->selectedIndex() < 0) return;
        const std::string zone = _adPicker->selectedItem();
        const std::tuple<Text, bool, bool> rules[]{
            {"IronSourceEnabled", adverts().isSupported(), true},
            {"AdsEnabled", FeaturesConfig::ADS_ENABLED(), true},
            {"AdLimitReached", adverts().adLimitReached(zone), false},
            {"AdLevelGatePassed", adverts().adLevelGateReached(zone), true},
            {"AdLevelWinstreakPassed", adverts().adWinStreakReached(zone), false},
            {"AdAvailable", adverts().isRewardedVideoAvailable(zone), true},
            {"CCPA Service", Singleton::gs().ccpaService().showAds(), true}};
        std::string text;
        for (const auto& [name, is, should] : rules)
            text.append(name)
                .append(is ? ": true" : ": false")
                .append(should ? " (Should be True)\n\n" : " (Should be False)\n\n");
        text.pop_back();
        rt::make<GenericTextViewPopup>(text)->displayPopUp();
    }

    rt::PickerList* _adPicker = nullptr;
};

class VideoTest : public SettingTool {
    void build() override {
        SettingTool::build();
        _zone = &createAndAddPicker({"DailyBonus", "PregameBooster", "QuestExtension", "UraniumStore", "OOL",
                                     "OOM", "PostGameBonus"});
        _zone->setName("video");
        createAndAddButton("Ad Test", [this] {
            if (!isDesktop())
                adverts().playVideo(nullptr, _zone->selectedItem(), {}, 1, IronSourceManager::TESTING);
        });
    }

    rt::PickerList* _zone = nullptr;
};

class InterstitialTools : public SettingTool {
    void build() override {
        SettingTool::build();
        createAndAddButton("Interstitial Load", [] { adverts().loadInterstitial(); });
        auto& ready = createAndAddCheck("Is Interstitial Ad Ready", adverts().isInterstitialLoaded());
        ready.setTouchable(false);
        for (const auto& change :
             {InterstitialAdManager::INTERSTITIAL_AD_READY, InterstitialAdManager::INTERSTITIAL_AD_CLOSED})
            on(bus(), change, [&ready] { ready.setSelected(adverts().isInterstitialLoaded()); });

        newLine();
        const auto& placements = InterstitialAdManager::PLACEMENTS;
        _placement = &createAndAddPicker({std::begin(placements), std::end(placements)});
        _placement->setName("placement");
        createAndAddButton("Interstitial Test",
                           [this] { adverts().showInterstitial(_placement->selectedItem()); });
        newLine();
        createAndAddCheck("Turn on/off interstitials devTools", adverts().devToolEnabled(), [](bool on) {
            adverts().setDevToolEnabled(on);
        }).setName("interstitialDevTools");
    }

    rt::PickerList* _placement = nullptr;
};

}  // namespace

void SettingScreen::createAndAddCurrentAdvertisementConfig() {
    if (!PlatformUtil::isSimulator()) addTool<CurrentConfig>();
}

void SettingScreen::createAdvertisementStatusDebug() {
    if (!PlatformUtil::isSimulator()) addTool<AdvertRules>();
}

void SettingScreen::createAndAddAdNetworkDebug() {
    addTool<VideoTest>();
}

void SettingScreen::createAndAddInterstitialTools() {
    if (!isDesktop()) addTool<InterstitialTools>();
}

}  // namespace game
