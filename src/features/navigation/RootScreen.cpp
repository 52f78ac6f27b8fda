#include "features/navigation/RootScreen.h"

#include "features/events/EventManager.h"
#include "features/loading/LoadingTipsElement.h"
#include "features/navigation/Afterimage.h"
#include "features/navigation/UIManager.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/device/CrashUploader.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr double RESIZE_SETTLING_SECONDS = 0.05;

bool isBrandNewPlayer() {
    const User& user = Singleton::user();
    return user.unlockedLevelId() == 1 && user.getLevelScore(1) == 0 && user.tutorialLevelCompleted() <= 1;
}

void offerLives(const OutOfLife& request) {
    NamedPopups::queue("OutOfLivesPopUp", {.subject = request.minimap ? "minimap_event" : "event"});
}

}  // namespace

void RootScreen::initialize() {
    _navigator = &add<rt::ScreenNavigator>();
    on(*_navigator, rt::TRANSITION_COMPLETE, [] { bus().send(NotificationType::MAP_TRANSITION_COMPLETE); });
    on(rt::runtime().stage(), rt::RESIZE, [this] {
        after(RESIZE_SETTLING_SECONDS, [this] {
            if (rt::DisplayObject* screen = _navigator->activeScreen()) screen->setScale(1);
        });
    });
    addScreens();
    showFirstScreen();
    on(bus(), NotificationType::OUT_OF_LIFE, &offerLives);
}

void RootScreen::addScreens() {
    _navigator->addScreen(ScreenID::TAB_SCREEN, &makeTabScreen);
    _navigator->addScreen(ScreenID::GAME_MAIN_SCREEN, [this] { return makeLevelScreen(_lastLevel); });
    _navigator->addScreen(ScreenID::MAIN_MAP_SCREEN, &makeHub);
}

void RootScreen::showFirstScreen() {
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(Singleton::user().currentLevelId());
    if (!isBrandNewPlayer() || !level) return showMainMapScreen();

    Singleton::tutorialManager().forceOnStartLevel();
    startGame(*level);
}

std::string_view RootScreen::activeScreenID() const {
    return _navigator ? std::string_view(_navigator->activeScreenID()) : "";
}

void RootScreen::startGame(const LevelDef& level, bool replay) {
    _lastLevel = level;
    if (_navigator->activeScreen()) Afterimage::leave();
    if (!startOnTheLevelScreen(level, replay)) show(ScreenID::GAME_MAIN_SCREEN);
}

void RootScreen::nextLevel() {
    if (activeScreenID() == ScreenID::MAIN_MAP_SCREEN) return;
    bus().send(NotificationType::REQUEST_START_GAME);
}

void RootScreen::showMainMapScreen() {
    if (activeScreenID() == ScreenID::GAME_MAIN_SCREEN) Afterimage::leave();
    show(ScreenID::MAIN_MAP_SCREEN);
}

void RootScreen::showDevMapScreen() {
    show(ScreenID::TAB_SCREEN);
}

void RootScreen::invalidateActiveScreen() {
    if (auto* screen = dynamic_cast<rt::Control*>(_navigator->activeScreen())) screen->invalidate();
}

void RootScreen::show(std::string_view screenID) {
    if (activeScreenID() == screenID) return;
    _navigator->showScreen(screenID);
    Singleton::crashUploader().pushScreenId(screenID);
}

std::optional<TipOccasion> LoadingTipsElement::occasion() {
    const RootScreen* root = Singleton::uiManager().rootScreen();
    if (!root) return std::nullopt;
    const std::string& mapEvent = Singleton::sessionFlags().minimapCurrentFlow;
    return TipOccasion{.unlockedLevel = Singleton::user().unlockedLevelId(),
                       .screenID = std::string(root->activeScreenID()),
                       .levelMode = root->lastLevel().mode,
                       .mapEventId = Singleton::eventManager().isActive(mapEvent) ? mapEvent : "",
                       .hasDownloadedPictures =
                           bool(Singleton::assetManager().getTextureAtlas("loadingTips_v1-0"))};
}

}  // namespace game
