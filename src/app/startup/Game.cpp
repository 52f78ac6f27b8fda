#include "app/startup/Game.h"

#include "app/Match.h"
#include "app/developer/Console.h"
#include "app/developer/WrenlightDebug.h"
#include "app/editor/fulltest/LevelTest.h"
#include "app/startup/ClockMender.h"
#include "app/startup/InitGameServices.h"
#include "app/startup/StartupChores.h"
#include "app/watchers/LowMemoryManager.h"
#include "app/watchers/StorageWatcher.h"
#include "data/Log.h"
#include "features/loading/LoadingGameScreen.h"
#include "features/navigation/Afterimage.h"
#include "features/notifications/NotificationsManager.h"
#include "features/notifications/PushNotificationPopup.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/ConfigPopupManager.h"
#include "features/promotions/DeepLink.h"
#include "features/quests/DailyBonusManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "features/store/StoreManager.h"
#include "features/title/TitleBackground.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/net/Http.h"
#include "runtime/text/StatsBox.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/AdjustManager.h"
#include "services/analytics/LoggingManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetLoaderCallersId.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/ConfigsModifier.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ReadBundle.h"
#include "services/config/ThemeManager.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"
#include "services/gs/core/SystemServices.h"
#include "services/gs/crm/CustomerRelationshipManager.h"
#include "services/texts/FontsManager.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/LevelLoaderHelper.h"
#include "ui/UIBuilder.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/phone/PhoneSheet.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Startup");
constexpr std::string_view INITIAL_SCREEN = "InitialScreen";
constexpr std::string_view SUPPORT_URLS[] = {"vantorQuenzel:/support", "vantorquenzel:/support"};
constexpr int FIRST_WORLD = 1;

// The analytics number the steps of the start in two different ways.
struct TrackedStep {
    int stepId;
    int recordNumber;
    const char* what;
};
constexpr TrackedStep SINGLETON_SETUP{1, 1, "Start loading"};
constexpr TrackedStep LOADING_COMPLETE{5, 6, "End loading"};
constexpr TrackedStep LOADING_SCREEN_COMPLETED{7, 7, "Loading screen completed"};
constexpr TrackedStep PLAY_BUTTON_CLICK{6, 8, "Press play button OR (Intro video completed or skipped)"};

struct Milestone {
    double fraction;
    TrackedStep step;
};
constexpr Milestone MILESTONES[] = {{0.2, {0, 2, "20% loading complete"}},
                                    {0.4, {0, 3, "40% loading complete"}},
                                    {0.6, {0, 4, "60% loading complete"}},
                                    {0.8, {0, 5, "80% loading complete"}}};

void track(const TrackedStep& step) {
    Singleton::trackingManager().gameTutorialstep(step.stepId, {step.recordNumber, "Loading app", step.what});
}

BuildConfig chooseBuildConfig(const LaunchOptions& options) {
    BuildConfig build = BuildConfig::createReleaseBuildConfig();
    if (Singleton::gameConfig().VENDOR == VendorFlag::AMAZON)
        build = BuildConfig::createReleaseAmazonBuildConfig();
    if (options.developer) build = BuildConfig::createNormalBuildConfig();
    build.CONSOLE_ENABLE = options.developer;
    build.MOBILE_BUILD = !PlatformUtil::isWeb();
    return build;
}

void queueSheets() {
    Singleton::trackingManager().appItemLoadStart(INITIAL_SCREEN);
    TitleBackground::queueAssets();  // first, so that they are decoded while the rest is loaded
    Singleton::assetLoader().enqueuePermanentZlibSpritesheets();
    if (const std::string season = Singleton::themeManager().currentSeasonalName(); !season.empty())
        Singleton::assetLoader().enqueuePermanentScenes({"seasonal_" + season});
}

// Without the fruit and the popups' panels, the game cannot run, and could not even show an error later.
void requireSheets() {
    for (const std::string& file : Singleton::assetManager().damagedFiles())
        if (file.starts_with("spritesheets/perm-"))
            throw rt::LoadError(file + " is damaged. Start the game with ./play, which packs it again.");
}

void queueSoundsAndParticles() {
    requireSheets();
    Singleton::assetLoader().enqueuePermanentZlib();
    Singleton::assetLoader().enqueueParticles();
}

void parseParticles() {
    try {
        Singleton::particleEffects().parsePresets();
    } catch (const rt::LoadError& error) {
        LOG.error("There will be no particles: %s", error.what());
    }
}

void queueFirstWorld() {
    UIBuilder::applyControlTheme();
    rt::runtime().setIcon(Singleton::assetManager().getTexture("piece_red"));
    Singleton::configsModifier().tryEnable();  // again, as in a first start the server has only answered now
    BootstrapConfig::getEpisodeConfig();
    LevelLoaderHelper::getInstance().enqueueLevels(
        BootstrapConfig::getLevelDictionary().getLevelFiles(FIRST_WORLD));
}

constexpr std::array LOAD_STEPS{queueSheets, queueSoundsAndParticles, parseParticles, queueFirstWorld};

// The game may not have the device's language, so the services are told which one it uses.
void tellTheLanguage() {
    const std::string& spoken = Singleton::gameConfig().language;
    if (Singleton::gs().services().get<gs::SystemServices>().gameLocale() != spoken)
        Singleton::gs().setGameLocale(spoken);
}

}  // namespace

void Game::runStage(const std::function<void()>& stage) {
    try {
        stage();
    } catch (const std::runtime_error& error) {
        _loading.end();
        _match.failToStart(error.what());
    }
}

void Game::start() {
    _match.startLoadingEffects();
    Singleton::gameConfig().init();
    rt::runtime().get<rt::Http>().setDefaultIdleTimeout(GameConfig::URL_TIMEOUT * 1000);

    TrackingManager& tracking = Singleton::trackingManager();
    tracking.sessionStarted();
    tracking.startSession();
    tracking.appInitStart();

    Singleton::buildConfig() = chooseBuildConfig(_match.options());
    Singleton::preGSInitializedSetup();

    BaseAssetLoader& loader = Singleton::assetLoader();
    loader.enqueueXMLLayout({TitleBackground::layoutName(), "QZ_GameboardLayout"});
    loader.enqueueTemporaryScenes({"loadingAssetsStartingApp"});
    loader.enqueuePermanentScenes({"loadingAssets"});
    loader.enqueueConfigJSON();
    loader.enqueueFonts();
    loader.loadScenes(AssetLoaderCallersId::STARTING_APP,
                      guarded([this] { runStage([this] { loadScenesStartingAppCompleted(); }); }),
                      LoadDelay::None);
}

void Game::loadScenesStartingAppCompleted() {
    FontsManager::init();
    _configuration = readBundle(Singleton::assetManager());
    awaitConfiguration();
}

// Another thread reads the configuration, and the game looks in every frame whether it is done. On a virtual
// clock it blocks instead, so that every run takes the same number of frames.
void Game::awaitConfiguration() {
    const bool isRead = _configuration.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    if (!isRead && !rt::runtime().time().isVirtual()) {
        _loading.after(0, [this] { runStage([this] { awaitConfiguration(); }); });
        return;
    }
    Singleton::bootstrapConfig().init(_configuration.get());
    startClient(InitGameServices::Client::AsDescribed);
}

void Game::startClient(InitGameServices::Client client) {
    auto ready = guarded([this, client](bool started) {
        runStage([&] {
            if (started || client == InitGameServices::Client::Alone) return gsCallback(started);
            LOG.warn("The game services did not start; playing offline");
            Singleton::setNetworkAvailable(false);
            startClient(InitGameServices::Client::Alone);
        });
    });
    rt::make<InitGameServices>(std::move(ready), client)->execute();
}

void Game::gsCallback(bool started) {
    putStoredMomentsRight();
    watchTheClock(scope());
    Singleton::setGsInited();
    Singleton::gs().setIdentifier("store", PlatformUtil::getStore(PlatformUtil::PLATFORM_ANDROID));
    if (started) tellTheLanguage();
    if (!BootstrapConfig::getFeaturesConfig()->notification_revamp_enable)
        Singleton::notificationsManager().coreInit();
    Singleton::deltaHandlerManager().onConfigChange();
    Singleton::postGSInitializedSetup();

    Singleton::trackingManager().gameBalance();
    track(SINGLETON_SETUP);
    Singleton::trackingManager().initListeners();

    Singleton::vantorMobile().listenForLinks(scope(), &onOpenFromURL);
    StartupChores::startAttribution();
    showLoadingScreen();
    finishLoad();
    StartupChores::registerWithAdNetwork();
    Singleton::loggingManager().logInKibana("loadingInfo");
}

void Game::showLoadingScreen() {
    auto& screen = rt::runtime().stage().add<LoadingGameScreen>(LoadingGameScreen::Role::Title);
    _loadingGameScreen = screen;
    once(screen, rt::COMPLETE, [this] { onStartUp(); });
    bus().send(NotificationType::LOADING_GAME_SCREEN_ADDED_TO_SCREEN);
}

void Game::finishLoad() {
    const BuildConfig& build = Singleton::buildConfig();
    Singleton::storeManager().init();
    Singleton::service<ConfigPopupManager>().init();
    Singleton::service<AdjustManager>().init();
    Singleton::intermediateSetup();
    Singleton::dailyBonusManager().tryRefresh();
    if (build.CRM_ENABLE) Singleton::crmManager().init();
    if (build.FACEBOOK_ENABLE) Singleton::socialInterface().init();

    _gsInitComplete = true;
    _loading.on(Singleton::assetLoader(), BaseAssetLoader::ON_PROGRESS,
                [this](double fraction) { onProgress(fraction); });
    loadSceneComplete();
    Singleton::postSetup();
}

void Game::loadSceneComplete() {
    if (_loadStep < int(LOAD_STEPS.size())) {
        LOAD_STEPS[_loadStep++]();
        Singleton::assetLoader().loadScenes(
            AssetLoaderCallersId::GAME_LOAD_SCENE_COMPLETE,
            _loading.guarded([this] { runStage([this] { loadSceneComplete(); }); }), LoadDelay::None);
        return;
    }
    _loading.end();
    track(LOADING_COMPLETE);
    _loadingAssetsComplete = true;
    completeActions();
}

void Game::onProgress(double fractionOfStep) {
    const double fraction = (_loadStep - 1 + fractionOfStep) / LOAD_STEPS.size();
    if (_milestonesReported < std::size(MILESTONES) && fraction >= MILESTONES[_milestonesReported].fraction)
        track(MILESTONES[_milestonesReported++].step);
    _loadingGameScreen.with([&](LoadingGameScreen& screen) { screen.updateProgress(fraction); });
}

void Game::completeActions() {
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    levels.loadLevelFilesToLevelDict(levels.getLevelFiles(FIRST_WORLD));
    Singleton::trackingManager().appItemLoadEnd(INITIAL_SCREEN);
    AskLocalNotificationsManager::registerPrompt();

    _loadingGameScreen.with([&](LoadingGameScreen& screen) {
        screen.completeLoad(guarded([this] { _match.removeSplashScreen(); }));
    });
    track(LOADING_SCREEN_COMPLETED);

    rt::runtime().stage().add<PhoneSheet>();
    Singleton::service<StorageWatcher>().start();
    Singleton::service<LowMemoryManager>().registerWarningEvent();
    Singleton::trackingManager().flush();
    Singleton::service<LoadingTimeTracker>().timeStop();

    StartupChores::forgetStalePurchaseTime();
    StartupChores::startCrashReporter();
    StartupChores::countStartForQuantitySales();
    bus().send(NotificationType::CHECK_FOR_THEME_ASSETS);
    StartupChores::askForAdTrackingConsent();
    if (Singleton::gameConfig().EXCEPTION_CONSOLE_ENABLED && _match.options().developer)
        Singleton::service<WrenlightDebug>().install();
    if (_match.options().developer) LevelTest::get().checkTesting();
    if (!_match.options().url.empty()) onOpenFromURL(_match.options().url);
}

void Game::onStartUp() {
    Singleton::service<LoadingTimeTracker>().timeStart();
    track(PLAY_BUTTON_CLICK);

    auto& container = add<rt::Container>();
    _loadingGameScreen.with([](LoadingGameScreen& screen) {
        Afterimage::leave();
        screen.dispose();
    });
    Singleton::init(container);
    if (Singleton::buildConfig().CONSOLE_ENABLE) rt::runtime().stage().add<Console>();
    if (Singleton::buildConfig().SHOW_STATS) rt::StatsBox::show();

    StartupChores::startLocalNotifications();
    StartupChores::reportSession();
    if (!Singleton::socialInterface().isFacebookConnected()) VantorIdentityManager::instance().startup();
}

void Game::onOpenFromURL(std::string_view url) {
    if (std::ranges::count(SUPPORT_URLS, url)) return PlatformUtil::sendToCS();

    if (GS& client = Singleton::gs(); client.isInitialized()) client.crm().onDeeplink(std::string(url));
    const std::string_view URL_VANTOR_HM_ACTION = Singleton::gameConfig().descriptor["deepLinkPrefix"].text();
    if (URL_VANTOR_HM_ACTION.empty() || url.find(URL_VANTOR_HM_ACTION) == url.npos) return;
    DeepLinkCommand::getInstance().init(url);
    bus().send(NotificationType::DEEP_LINK_EXECUTE);
}

}  // namespace game
