#include "features/loading/LoadingGameScreen.h"

#include "features/loading/LoaderMeter.h"
#include "features/loading/LoadingGameScreenBackground.h"
#include "features/loading/LoadingTipsElement.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/SIWAManager.h"
#include "features/title/TitleScreenUIElement.h"
#include "features/title/TitleSignIn.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/layers/UINarrationManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/LoggingManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/DLCManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/texts/LocalizationUtil.h"
#include "services/worlds/EpisodeDef.h"
#include "services/worlds/UserUtil.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr std::string_view LOAD_TIME_REPORTS[] = {"GameStart_PlayEnabled", "HitPlay_FirstScene"};
constexpr float METER_Y_WITHOUT_TIP = 0.8f;  // a share of the stage's height
constexpr float TIP_ABOVE_METER = 100;

struct LoadHistory : rt::Object {
    static constexpr rt::Name NAME = "LoadHistory";
    rt::Weak<LoadingGameScreen> latestScreen;
    std::size_t loadsReported = 0;
};

void reportLoadTime() {
    std::size_t& reported = Singleton::service<LoadHistory>().loadsReported;
    if (reported == std::size(LOAD_TIME_REPORTS)) return;
    const std::int64_t milliseconds = Singleton::service<LoadingTimeTracker>().msSinceStart();
    Singleton::trackingManager().loadingTimesTracking(LOAD_TIME_REPORTS[reported++], milliseconds);
}

// Moves the player on if a new world was released after they had won every level of the earlier ones.
void stepIntoNewWorld() {
    User& user = Singleton::user();
    const int unlocked = user.unlockedLevelId();
    if (user.currentMapLevel() != unlocked - 1 || unlocked % LEVELS_PER_EPISODE != 1) return;

    const int mapLevel = std::min(unlocked, Singleton::gameConfig().maxEpisodes() * LEVELS_PER_EPISODE);
    const Config<EpisodesConfigVO> worlds = BootstrapConfig::getEpisodeConfig();
    const EpisodeDef* world = worlds->find(UserUtil::getEpisodeNum(mapLevel));
    user.setCurrentMapLevel(mapLevel);
    user.setCurrentLevelId(world && world->levelMap.contains(mapLevel) ? world->levelMap.at(mapLevel)
                                                                       : mapLevel);
}

bool isBrandNewPlayer() {
    const User& user = Singleton::user();
    return user.unlockedLevelId() == 1 && user.tutorialLevelCompleted() == 0 &&
           !user.getVignetteWatched("v_world1_intro") &&
           !user.getFeatureData("Misc", "introVideoWatched").toBool();
}

bool isPrivacyNoticeDue() {
    if (Singleton::user().privacyPolicyAccepted()) return false;
    if (!Singleton::networkAvailable()) return LocalizationUtil::isEULocale();
    return BootstrapConfig::getFeaturesConfig()->show_privacy_policy;
}

TitleScreenUIElement::Player kindOfPlayer() {
    using enum TitleScreenUIElement::Player;
    const bool connected =
        Singleton::socialInterface().isFacebookConnected() || Singleton::siwaManager().isAppleConnected();
    return connected ? Connected : NotConnected;
}

}  // namespace

LoadingGameScreen* LoadingGameScreen::instance() {
    return Singleton::service<LoadHistory>().latestScreen.get();
}

void LoadingGameScreen::build() {
    Container::build();
    setName(_role == Role::Title ? "titleScreen" : NAME.text());
    Singleton::service<LoadHistory>().latestScreen = this;
    Singleton::narrationManager().reset();
    Singleton::tutorialManager().complete(TutorialManager::QUEST);
    _role == Role::Title ? stepIntoNewWorld() : showLoadingVisuals();
}

void LoadingGameScreen::ending() {
    bus().send(NotificationType::LOADING_SCREEN_ACTIVE, false);
    Singleton::service<LoadingTimeTracker>().timeStop();
    Container::ending();
}

void LoadingGameScreen::showLoadingVisuals() {
    _background = &add<rt::Container>();
    if (const std::optional<LoadingTipDef> tip = LoadingTipsElement::chooseTip()) {
        _tip = add<LoadingTipsElement>(*tip);
        _tip.get()->alignPivot(0.5f, 1);
    }
    _meter = add<LoaderMeter>();
    _meter.get()->alignPivot();

    layOutLoadingVisuals();
    on(rt::runtime().stage(), rt::RESIZE, [this] { layOutLoadingVisuals(); });
}

void LoadingGameScreen::layOutLoadingVisuals() {
    const rt::Size stage = rt::runtime().stage().size();
    LoadingGameScreenBackground::createBackground(*_background);
    const rt::Ref<LoaderMeter> meter = _meter.lock();
    if (!meter) return;

    meter->setPosition(stage.width / 2, stage.height * METER_Y_WITHOUT_TIP);
    _tip.with([&](rt::DisplayObject& tip) {
        meter->setY((stage.height + tip.height() + TIP_ABOVE_METER - meter->height() / 2) / 2);
        tip.setPosition(meter->x(), meter->y() - TIP_ABOVE_METER);
    });
}

void LoadingGameScreen::updateProgress(double progress) {
    _meter.with([&](LoaderMeter& meter) { meter.update(progress); });
}

void LoadingGameScreen::completeLoad(rt::Action removeSplash) {
    _removeSplash = std::move(removeSplash);
    Singleton::trackingManager().appInitEnd();
    bus().send(NotificationType::APP_INIT_END);

    _meter.with([](rt::DisplayObject& meter) { meter.dispose(); });
    _tip.with([](rt::DisplayObject& tip) { tip.dispose(); });
    if (_background) _background->setVisible(isBrandNewPlayer());

    isBrandNewPlayer() ? checkPrivacy() : placeButtons();
    reportLoadTime();
}

void LoadingGameScreen::checkPrivacy() {
    if (!isPrivacyNoticeDue()) return placeButtons();
    NamedPopups::queue("PrivacyPolicyPopup", {.onConfirm = guarded([this] { placeButtons(); })});
}

void LoadingGameScreen::placeButtons() {
    if (_role != Role::Title) return;
    if (_removeSplash) _removeSplash();
    LoadingGameScreenBackground::createTitleBackground(*this);

    _signIn = rt::make<TitleSignIn>();
    on(*_signIn, rt::COMPLETE, [this] { leave(); });
    const auto play = [this] {
        Singleton::loggingManager().logInKibana("loadingInfo");
        leave();
    };
    add<TitleScreenUIElement>(kindOfPlayer(), guarded(play), guarded([this] { _signIn->start(); }));
    Singleton::soundManager().playMapMusic();

    bus().send(NotificationType::PLAY_BUTTON_ADDED);
    on(bus(), NotificationType::ANDROID_BACK_PRESSED, [] {
        if (!FLPopUpManager::getCurrentPopUp()) NamedPopups::queue("ConfirmQuitGamePopUp");
    });
    Singleton::dlcManager().initDLC();
}

void LoadingGameScreen::leave() {
    Singleton::executeInForeground(guarded([this] { send(rt::COMPLETE); }));
}

}  // namespace game
