#include "app/Match.h"

#include "app/startup/Game.h"
#include "app/startup/SplashScreen.h"
#include "app/watchers/NetStatusMonitor.h"
#include "data/Log.h"
#include "data/formats/Json.h"
#include "features/hub/MainMapScreen.h"
#include "features/navigation/UIManager.h"
#include "features/notifications/NotificationsManager.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/settings/HowToPlay.h"
#include "features/social/SocialInterface.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "runtime/net/Http.h"
#include "runtime/paint/TexturePage.h"
#include "runtime/sound/SoundSystem.h"
#include "runtime/touch/Keyboard.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/CrashUploader.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "services/device/Helpshift.h"
#include "services/device/HostMachine.h"
#include "services/device/InitOnlyExtensions.h"
#include "services/device/NEXManager.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/bridge/TryNative.h"
#include "services/device/crashes/Crashlytics.h"
#include "services/gs/GS.h"
#include "services/sound/Sounds.h"
#include "ui/developer/BasePopupDev.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("App");
constexpr std::string_view DESCRIPTOR_FILE = "app.json";
constexpr rt::Color STAGE_COLOR = 0x3a2699;
constexpr double LARGEST_ART_SCALE = 4;
constexpr std::int64_t EXIT_IN_BACKGROUND_MS = 900'000;
constexpr rt::Milliseconds PARTING_WORDS_MS = 250;  // for the last requests, once the window is closed

rt::Stage& stage() {
    return rt::runtime().stage();
}

// The scale at which the packer drew the art for this screen.
float artScale() {
    const double scale = rt::textToNumber(rt::runtime().package().read("art.scale").value_or("1"));
    return scale > 1 ? float(std::min(scale, LARGEST_ART_SCALE)) : 1;
}

// True on an Android phone if app.json switches this safeguard on; by default all are off.
bool androidAsksFor(std::string_view safeguard) {
    return PlatformUtil::isAndroid() && Singleton::gameConfig().descriptor[safeguard].toBool();
}

bool usesLegacyNotifications() {
    return !BootstrapConfig::getFeaturesConfig()->notification_revamp_enable;
}

bool isInTheMiddleOfALevel() {
    return Singleton::uiManager().activeScreenID() == ScreenID::GAME_MAIN_SCREEN &&
           !FLPopUpManager::getCurrentPopUp();
}

}  // namespace

void Match::build() {
    stage().setColor(STAGE_COLOR);
    rt::runtime().pages().setArtScale(artScale());
    fitStageToWindow();
    on(stage(), rt::WINDOW_RESIZE, [this] { fitStageToWindow(); });
    Singleton::service<LoadingTimeTracker>().timeStart();

    try {
        readDescriptor();
    } catch (const rt::LoadError& error) {
        return failToStart(error.what());
    }
    Singleton::service<AndroidSupport>();
    tryNative(
        [&] { NEXManager::instance().vantorMobile().setDisplayCutoutMode(DisplayCutoutMode::SHORT_EDGES); });
    _splash = stage().add<SplashScreen>();
    after(0, [this] { init(); });
}

void Match::ending() {
    if (rt::runtime().quitting()) rt::runtime().get<rt::Http>().finish(PARTING_WORDS_MS);
    _netStatusMonitor = nullptr;
    while (stage().numChildren() > 0) stage().childAt(0).dispose();
    Singleton::shutDown();
}

void Match::readDescriptor() {
    const std::optional<std::string> file = rt::runtime().package().read(DESCRIPTOR_FILE);
    if (!file)
        throw rt::LoadError("The package has no app.json. Start the game with ./play, which packs it.");

    rt::Value descriptor = rt::parseJson(*file, DESCRIPTOR_FILE);
    if (!_options.platform.empty()) descriptor.set("platform", _options.platform);
    if (!_options.server.empty()) descriptor.set("server", _options.server);
    if (const std::string server = descriptor["server"].toString(); !server.empty() && !server.ends_with('/'))
        descriptor.set("server", server + "/");
    findServer(descriptor["server"].toString());
    if (const std::string platform = descriptor["platform"].toString();
        !descriptor["platforms"].has(platform))
        throw rt::LoadError("app.json lists no platform \"" + platform + "\"");

    GameConfig& config = Singleton::gameConfig();
    config.loadConfigWithDescriptor(descriptor);
    config.languageOverride = _options.language;
    config.LAUNCHVARS = _options.launchVars;
}

// Connects to the server at `address`. Without an address it starts one as a child process, except in two
// cases: a test keeps the server that it has set up, and on a virtual clock the game plays offline.
void Match::findServer(const std::string& address) {
    rt::Http& http = rt::runtime().get<rt::Http>();
    const std::string home(GS::HOME);
    if (address.empty() && http.hasRoute(home)) return;
    if (!address.empty() && !address.starts_with("https://") && !rt::isLoopback(address))
        throw rt::LoadError("The server's address must begin with https://, or be one of this machine: " +
                            address);
    if (!address.empty() || rt::runtime().options().time) return http.route(home, address);
    startOwnServer();
    if (!_localServer->address().empty()) watchOwnServer(1);
}

void Match::startOwnServer() {
    const rt::RuntimeOptions& options = rt::runtime().options();
    _localServer.emplace(options.storageFolder, options.packageFolder);
    rt::runtime().get<rt::Http>().route(std::string(GS::HOME), _localServer->address());
}

// Restarts the server if it ends before the game does, each time after a longer delay, up to a minute.
void Match::watchOwnServer(double secondsBetweenLooks) {
    after(secondsBetweenLooks, [this, secondsBetweenLooks] {
        if (!_localServer->hasEnded()) return watchOwnServer(secondsBetweenLooks);
        LOG.warn("The server has ended; starting it again");
        startOwnServer();
        watchOwnServer(std::min(2 * secondsBetweenLooks, 60.0));
    });
}

void Match::fitStageToWindow() {
    const rt::Size window = stage().windowSize();
    const StageSize size = GameConfig::getWrenlightStageSize(int(window.width), int(window.height));
    stage().setLogicalSize({float(size.width), float(size.height)});
}

void Match::init() {
    const VantorMobileWrapper& device = Singleton::vantorMobile();
    Singleton::devicePerformanceCapabilities().setMemoryValue(device.deviceInfo().deviceModel,
                                                              device.systemInformation().deviceMemoryRam);
    if (Singleton::devicePerformanceCapabilities().LOW_MEMORY) rt::runtime().pages().economise();
    Singleton::trackingManager().init();
    fixANR();

    on(stage(), rt::UNCAUGHT_ERROR, [this](const std::string& error) { uncaughtErrorHandler(error); });
    on(stage(), rt::ACTIVATE, [this] { onAppActivate(); });
    on(stage(), rt::DEACTIVATE, [this] { onAppDeactivate(); });
    on(stage(), rt::EXITING, [] { bus().send(NotificationType::EXITING); });
    on(stage(), rt::KEY_DOWN, [this](const rt::KeyPress& press, rt::Event& event) {
        if (press.key != rt::Key::Back) return;
        event.stop();
        if (!press.repeated) handleBackKeyPress();
    });
    initNetStatusMonitor();
    rt::runtime().keepAwake(true);
    if (Helpshift& helpDesk = Singleton::service<Helpshift>(); helpDesk.isAvailable())
        tryNative([&] { helpDesk.initSDK(); });

    Game& app = stage().add<Game>(*this);
    _app = app;
    app.start();
}

// A silent loop keeps an audio channel open: some phones stall when they have to open one anew.
void Match::fixANR() {
    if (!androidAsksFor("silentSoundLoop")) return;
    on(bus(), SoundAdded::MESSAGE, [](const SoundAdded& added) {
        rt::SoundGroup& silence = rt::runtime().get<rt::SoundSystem>().group("silence");
        if (added.soundName != Sounds::SOUND_PIECE_LANDING_01.text() || silence.has(added.soundName)) return;
        silence.add(added.soundName, added.soundFile);
        silence.play(added.soundName, {.volume = 0, .looping = true});
    });
}

void Match::initNetStatusMonitor() {
    const std::string server = Singleton::gameConfig().descriptor["server"].toString();
    if (!rt::runtime().options().offScreen && !server.empty() && !rt::isLoopback(server))
        HostMachine::instance().followMachineNetwork();
    _netStatusMonitor = rt::make<NetStatusMonitor>();
    on(bus(), MainMapScreen::PROBE_NETWORK, [this] { _netStatusMonitor->ping(); });
    // The client goes on sending what the server has missed, so it notices first when the server is back.
    on(Singleton::gs(), ConnectionStatusEvent::CONNECTION_STATUS_CHANGED,
       [this](const ConnectionStatusEvent& status) {
           if (status.connectionAvailable && !_netStatusMonitor->isOnline()) _netStatusMonitor->ping();
       });
    on(*_netStatusMonitor, NetStatusMonitor::NETWORK_STATUS_CHANGED, &Singleton::setNetworkAvailable);
    on(bus(), NotificationType::NETWORK_STATUS_CHANGED, [](bool available) {
        if (!available || !Singleton::inited()) return;
        Singleton::popupFlowManager().resetNetworkUnavailablePopup();
        Singleton::socialInterface().refresh();
    });
}

void Match::startLoadingEffects() {
    _splash.with([](SplashScreen& splash) { splash.startLoadingEffects(); });
}

void Match::removeSplashScreen() {
    _splash.with([](SplashScreen& splash) { splash.dispose(); });
}

void Match::failToStart(std::string_view reason) {
    _failure = reason;
    LOG.error("The game cannot start: %s", _failure.c_str());
    removeSplashScreen();
    stage().add<StartFailureScreen>(_failure);
}

void Match::handleBackKeyPress() {
    const rt::Ref<Game> app = _app.lock();
    if (!app || !app->startupComplete()) return;

    if (BasePopupDev::removeTopmost()) return;
    CRMManager& crm = Singleton::crmManager();
    if (crm.hasPopup() && !crm.hasMapBadge()) return crm.pressBackKey();
    Singleton::service<HowToPlay>().closeAll();
    if (FLPopUpManager::pressBackKey()) return;
    bus().send(NotificationType::ANDROID_BACK_PRESSED);
}

void Match::onAppActivate() {
    Singleton::setAppActive(true);
    _fixANRTimeout.cancel();
    TrackingManager& tracking = Singleton::trackingManager();
    tracking.sessionStarted();
    tracking.flush();
    tracking.startSession();

    Singleton::setAppInBackground(false);
    if (Singleton::postInited()) {
        if (usesLegacyNotifications()) Singleton::notificationsManager().onAppActivate();
        bus().send(NotificationType::ACTIVATE);
        Singleton::soundManager().activate();
    }
    _netStatusMonitor->ping();
}

// The runtime has already stopped the frame clock, all tweens and the drawing.
void Match::onAppDeactivate() {
    Singleton::setAppActive(false);
    endSession();
    _fixANRTimeout.cancel();
    if (androidAsksFor("exitInBackground"))
        _fixANRTimeout = afterMs(EXIT_IN_BACKGROUND_MS, [] { rt::runtime().quit(); });

    Singleton::setAppInBackground(true);
    if (!Singleton::postInited()) return;
    if (usesLegacyNotifications()) Singleton::notificationsManager().onAppDeactivate();
    bus().send(NotificationType::DEACTIVATE);
    Singleton::soundManager().deactivate();
    if (PlatformUtil::isAndroid() && isInTheMiddleOfALevel()) bus().send(NotificationType::FORCE_PAUSE);
}

void Match::endSession() {
    TrackingManager& tracking = Singleton::trackingManager();
    tracking.endSession();
    tracking.flush();
    tracking.libEndSession();
}

// The runtime has already logged the error, and the game continues.
void Match::uncaughtErrorHandler(const std::string& error) {
    Singleton::crashUploader().uploadErrorException(error);
    if (Singleton::gameConfig().CRASHLYTICS_ENABLED) Singleton::service<CrashlyticsManager>().error(error);
}

}  // namespace game
