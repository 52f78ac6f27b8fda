#include "features/hub/MainMapScreen.h"

#include "board/session/GameController.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/events/EventManager.h"
#include "features/events/activation/FeaturesActivator.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/heist/HeistManager.h"
#include "features/hub/MainMapHUD.h"
#include "features/level/MatchStarter.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/level/popups/wheels/HardLevelWheel.h"
#include "features/level/round/ClosedLevel.h"
#include "features/level/round/OwedBonus.h"
#include "features/level/round/OwedWin.h"
#include "features/loading/LoadingGameScreen.h"
#include "features/loading/SceneLease.h"
#include "features/navigation/Afterimage.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "features/pages/IMainMapScreen.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/social/identity/SIWAManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/story/Narrative.h"
#include "features/tutorial/DioramaTutorialStep.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Input.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/DioramaNotifications.h"
#include "services/config/ConfigsModifier.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/PlatformUtil.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/player/UserCleanUp.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/LevelLoaderHelper.h"
#include "services/worlds/UserUtil.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

constexpr std::string_view TRACKED_ITEM = "mainMapScreen";
constexpr double WORTH_A_LOADING_SCREEN = 0.25;  // seconds; for a shorter wait the screen would only flash

// The level files of the player's world and of the few before it, from which quests draw their levels.
std::vector<std::string> levelFiles() {
    const int current = std::max(1, UserUtil::getEpisodeNum(Singleton::user().unlockedLevelId()));
    const int worlds = std::clamp(BootstrapConfig::getFeaturesConfig()->quest_pool_world_buffer, 1, current);
    std::vector<std::string> files;
    for (int back = 0; back < worlds; ++back)
        for (std::string& file : BootstrapConfig::getLevelDictionary().getLevelFiles(current - back))
            files.push_back(std::move(file));
    return files;
}

// After a player has left an event's level, makes the map's newest level the current one again.
void leaveTheEventsLevel() {
    const User& user = Singleton::user();
    if (Singleton::sessionFlags().minimapCurrentFlow.empty() && !user.hasLevel(user.currentMapLevel()))
        MatchStarter::standBefore(user.unlockedLevelId());
}

// Grants what the player is still owed. An owed win comes first, because it closes the round, unlocks the
// next level and decides the player's place on the map.
void settleWhatIsOwed() {
    OwedWin::settle();
    OwedBonus::settle();
    if (RoundRecord::isOpen()) RoundRecord::end(RoundRecord::Outcome::Left);
    HardLevelWheel::settle();
    Singleton::seasonalNarrativeManager().settleEndedSeasons();
    RaceEventSetup().settleAForgottenRace();
    Singleton::user().settleOwedUnlock();
    leaveTheEventsLevel();
}

void settleArrival() {
    // If this call switches to another variant of the configuration, these two managers must read it again.
    // All other code reads the configuration whenever it needs it.
    if (Singleton::configsModifier().tryEnableIfDeltaWasDelayed()) {
        Singleton::tutorialManager().init();
        Singleton::lifeManager().initFromConfig();
    }
    Singleton::crmManager().hideCRM();
    Singleton::gameConfig().reCalculateMaxEpisodes();
    if (!Singleton::networkAvailable()) bus().send(MainMapScreen::PROBE_NETWORK);
    settleWhatIsOwed();

    const UnlimitedBoosterManager& boosters = Singleton::unlimitedBoosterManager();
    if (Singleton::user().unlockedLevelId() >= boosters.levelGate() && boosters.levelGatePassed())
        bus().send(NotificationType::UPDATE_UNLIMITED_DELTA);
}

void resetLevelSessionFlags() {
    Singleton::sessionFlags().isNormalLevel = Singleton::sessionFlags().isEoCLevel = false;
}

// Loads the art of the savings jar and of the heist. On Android the heist's art is only loaded if a run is
// open or its loot is not paid yet.
void enqueueFeatureAssets() {
    const PiggyBankManager& jar = Singleton::service<PiggyBankManager>();
    if (jar.enabled() && jar.vessaDLCAvailable()) {
        Singleton::assetLoader().enqueueTemporaryScenes({"vessaSavingsV2"}, Sweep::Nothing);
        Singleton::skeletonAnimationManager().queueSkeletons({"vessas_savings_badge"});
    }
    HeistManager& heist = Singleton::heistManager();
    const bool isUnderWay = heist.hasSavedRun() || heist.isWinPopupOwed();
    if (isUnderWay || (heist.isHeistActive() && !PlatformUtil::isAndroid())) heist.enqueueAssets();
}

}  // namespace

IMainMapScreen* MainMapScreen::currentScreen() const {
    return _hud ? _hud->currentScreen() : nullptr;
}

void MainMapScreen::initialize() {
    _wordOfAClosedLevel = ClosedLevel::word();
    settleArrival();
    _mapLayer = &add<rt::Container>();
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { _isOutOfDate = true; });
    load();
}

void MainMapScreen::layout(rt::Size box) {
    _hud->resize(box);
}

void MainMapScreen::ending() {
    _loadingScreen.with([](LoadingGameScreen& screen) { screen.dispose(); });
    Screen::ending();
}

void MainMapScreen::load() {
    _phase.end();
    _news.take();
    _hasArrived = false;
    _hud = rt::make<MainMapHUD>();
    showLoadingScreen();
    Singleton::gameController().loadingGame = false;
    enqueueAssets();
    resetLevelSessionFlags();
    Singleton::trackingManager().appItemLoadStart(TRACKED_ITEM);
    Singleton::assetLoader().loadScenes(AssetLoaderCallersId::MAP_SCREEN_LOAD_ASSETS,
                                        _phase.guarded([this] { onLoadingComplete(); }), LoadDelay::None);
}

void MainMapScreen::showLoadingScreen() {
    auto& screen = rt::runtime().stage().add<LoadingGameScreen>();
    _loadingScreen = screen;
    tween(screen, 0.15).from(rt::Property::Alpha, 0).delay(WORTH_A_LOADING_SCREEN);
    _phase.on(Singleton::assetLoader(), BaseAssetLoader::ON_PROGRESS, [this](double progress) {
        _loadingScreen.with([&](LoadingGameScreen& shown) { shown.updateProgress(progress); });
    });
    bus().send(NotificationType::LOADING_GAME_SCREEN_ADDED_TO_SCREEN);
}

void MainMapScreen::enqueueAssets() {
    BaseAssetLoader& loader = Singleton::assetLoader();
    SkeletonAnimationManager& skeletons = Singleton::skeletonAnimationManager();

    Scenes scenes = _hud->assetsToLoad();
    if (Singleton::narrativeManager().enabled()) scenes.insert(scenes.begin(), "narrative");
    Singleton::mysteryBoxLoaderController().unloadAllSets();
    Scenes spared = SceneLease::heldBeside(scenes);  // scenes still used by a popup above home
    spared.emplace_back("uiMap");
    loader.enqueueTemporaryScenes(scenes, Sweep::Others, spared);
    loader.enqueueTemporaryJSON({"CostumeLookup"});
    loader.enqueueTemporaryZlibSpritesheets("uiMap");
    if (Singleton::service<AvatarsManager>().enabled()) loader.enqueuePermanentScenes({"Avatars"});
    if (Singleton::firstTryWinManager().enabled()) loader.enqueuePermanentScenes({"firstTryWinRevamp"});

    skeletons.unloadAllArmatures();
    enqueueFeatureAssets();
    skeletons.queueSkeletons({"stickerPack", "stickerPackExtra", "stickerPackMystery",
                              "stickerPackSuperMystery", "stickerPackUltraMystery", "orlo"});
    skeletons.queueSkeletons(_hud->skeletonsToLoad());
    LevelLoaderHelper::getInstance().enqueueLevels(levelFiles());
    Singleton::eventManager().init(EventManager::Scenes::OnlyQueue);
    Singleton::eventManager().loadSkeletons();
    _features = rt::make<FeaturesActivator>(ASSET_LOADER);
    _features->loadFeatures();
}

void MainMapScreen::onLoadingComplete() {
    _phase.end();
    BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(levelFiles());
    Singleton::eventManager().eventAssetsLoadComplete();
    Singleton::skeletonAnimationManager().processLoadedSkeletons();
    Singleton::trackingManager().appItemLoadEnd(TRACKED_ITEM);
    _loadingScreen.with([](LoadingGameScreen& screen) {
        screen.completeLoad();
        screen.dispose();
    });
    UserCleanUp::runIfDue();
    bus().send(NotificationType::PRE_MAP_READY);

    _hud->init(rt::runtime().stage().size());
    _mapLayer->addChild(*_hud);
    if (std::string page = std::exchange(_returnTo, {});
        !page.empty() && page != MainMapScreenTypes::DIORAMA_SCREEN)
        _phase.once(bus(), NotificationType::DIORAMA_SCREEN_FLOW_ENDED, [page] {
            if (!Singleton::tutorialManager().started())  // the tutorial points at parts of home
                bus().send(NotificationType::CHANGE_CURRENT_SCREEN, page);
        });
    bus().send(NotificationType::MAP_READY);
    ClosedLevel::tell(std::exchange(_wordOfAClosedLevel, {}));
    _phase.on(Singleton::gs(), GS::STATE_CHANGE, [this] { onSocialConnect(); });
    const auto keepUpAtOnce = [this] { _phase.after(0, [this] { keepUp(); }); };
    // If a contest's result arrives after the popups were chosen, it counts as news, and home loads again to
    // show it.
    _phase.once(bus(), NotificationType::ARRIVAL_POPUPS_CHOSEN, [this] { _news.takeWhatIsTold(); });
    _phase.once(bus(), NotificationType::DIORAMA_SCREEN_FLOW_ENDED, [this, keepUpAtOnce] {
        _hasArrived = true;
        keepUpAtOnce();
    });
    _phase.on(bus(), NotificationType::POPUP_QUEUE_EMPTY, keepUpAtOnce);
    _phase.every(1, [this] { keepUp(); });
}

// Loads home again when there is something new (the game may stay open overnight) or when the backend has
// restored progress, but never while the player is busy. One exception: restored progress interrupts a
// beginner's tutorial.
void MainMapScreen::keepUp() {
    const bool isTaught =
        _isOutOfDate && dynamic_cast<DioramaTutorialStep*>(FLPopUpManager::getCurrentPopUp());
    const bool hasPopups = FLPopUpManager::getCurrentPopUp() || FLPopUpManager::queueLength() > 0;
    if (isInUse() || (hasPopups && !isTaught) || !(_isOutOfDate || _hasArrived)) return;
    Singleton::popupFlowManager().renewExpiredQuests();
    if (!_isOutOfDate && !_news.hasCome()) return;
    if (isTaught) FLPopUpManager::closeAllPopUps();
    settleArrival();
    arriveAgain();
}

bool MainMapScreen::isInUse() const {
    const bool isAtHome =
        currentScreen() && currentScreen()->getScreenId() == MainMapScreenTypes::DIORAMA_SCREEN;
    return !isAtHome || Singleton::crmManager().hasPopup() || Singleton::tutorialManager().started() ||
           !Singleton::sessionFlags().minimapCurrentFlow.empty() || Singleton::gameController().loadingGame ||
           rt::runtime().input().locked();
}

void MainMapScreen::onSocialConnect() {
    if (!Singleton::socialInterface().isFacebookConnected() && !Singleton::siwaManager().isAppleConnected())
        return;
    // Home is built for the new account, then the player is returned to the page where they signed in.
    _returnTo = currentScreen() ? currentScreen()->getScreenId() : "";
    arriveAgain();
}

void MainMapScreen::arriveAgain() {
    _isOutOfDate = false;
    Afterimage::leave();
    _hud->dispose();
    _hud = nullptr;
    load();
}

rt::Ref<rt::DisplayObject> RootScreen::makeHub() {
    return rt::make<MainMapScreen>();
}

bool PopupFlowManager::isAtHome() {
    RootScreen* root = Singleton::uiManager().rootScreen();
    const auto* hub = root ? dynamic_cast<MainMapScreen*>(root->navigator().activeScreen()) : nullptr;
    return hub && hub->currentScreen() &&
           hub->currentScreen()->getScreenId() == MainMapScreenTypes::DIORAMA_SCREEN;
}

}  // namespace game
