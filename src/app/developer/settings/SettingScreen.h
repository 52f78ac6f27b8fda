// The developers' settings
//
// One long page of tools that change the running game: they act at once and ask for no confirmation.
// SettingScreen.cpp has the page's table, and the tools themselves are in the files beside it, by topic. Most
// values show as they were when the page was built; leaving and coming back reads them anew.
#pragma once
#include "runtime/controls/ScrollContainer.h"
#include "runtime/navigation/Screen.h"

namespace game {

class SettingScreen : public rt::Screen {
private:
    struct Entry;
    using Operation = void (SettingScreen::*)();

    void initialize() override;
    void layout(rt::Size) override;
    static std::span<const Entry> page();
    void init();  // builds the page, or builds it anew
    void addButton(std::string_view label, Operation);
    template <class Tool, class... Args> void addTool(Args&&... args) {
        _container->content().add<Tool>(std::forward<Args>(args)...);
    }

    // ---- PlayerTools.cpp ----
    void createAndAddUnlockInputs();
    void addOrRemoveBoosters();
    void createAndAddRewardPicker();
    void createAndAddLifeInputs();
    void stopInfiniteLives();
    void createAndAddCurrencyTools();
    void createPayingUserScreenIdentifiersToggle();
    void onResetStarterPack();
    void onResetDailyBonus();
    void onResetFreeBox();

    // ---- EventTools.cpp ----
    void createAndAddEventDebug();
    void breakdownCompositeEvents();
    void groupEventsTool();
    void createAndAddRaceEventTools();
    void createAndAddCascadeSalesTools();

    // ---- ContentTools.cpp ----
    void createAndAddStickersTools();
    void onWipeQuestProgress();
    void onCompleteQuest();
    void createAndAddVignetteInputs();
    void createAndAddNarrativeTools();
    void onDioramaTools();

    // ---- AdvertTools.cpp ----
    void createAndAddCurrentAdvertisementConfig();
    void createAdvertisementStatusDebug();
    void createAndAddAdNetworkDebug();
    void createAndAddInterstitialTools();

    // ---- SystemTools.cpp ----
    void onShowAllDeltas();
    void onShowGeneralInformation();
    void onShowDLCInfo();
    void createLoadingScreenIdentifiersToggle();
    void createAndAddEHToggle();
    void createAndAddLostLifeAdToggle();
    void onShowZivuzodeduOffer();
    void onSubscriptionExpirationOverride();
    void onShowAvatarsTools();
    void createAndAddSimpleLocalNotifications();
    void createAndAddCustomLocalNotifications();
    void onTestException();
    void onNonFatalException();
    void createAndAddShowConfig();
    void testSIWA();
    void onMemoryAllocationTool();
    void onForceANR();
    void createRatingConditionCheck();

    rt::ScrollContainer* _container = nullptr;
};

}  // namespace game
