#include "features/navigation/UIManager.h"

#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/ScreenShake.h"
#include "features/story/Narrative.h"
#include "features/story/Vignettes.h"
#include "services/ScreenID.h"
#include "services/ServicesManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/worlds/EpisodeDef.h"
#include "services/worlds/UserUtil.h"
#include "ui/boardview/animation/AnimationManager.h"

namespace game {
namespace {

constexpr int FIRST_WORLD_WITH_AN_OUTRO = 2;

// The world whose last level the player has just won, if any.
std::optional<int> finishedWorld(const NextLevelDef& level) {
    const User& user = Singleton::user();
    const int world = UserUtil::getEpisodeNum(user.unlockedLevelId());
    if (world < FIRST_WORLD_WITH_AN_OUTRO) return std::nullopt;

    if (user.isUserAtEOC()) return level.source == "" ? std::optional(world) : std::nullopt;
    return UserUtil::enteredNewEpisode(user.unlockedLevelId()) ? std::optional(world - 1) : std::nullopt;
}

// The story scene that is due now; empty if there is none.
std::string dueOutro(const NextLevelDef& level) {
    if (!BootstrapConfig::getFeaturesConfig()->vignettesEnabled || Singleton::narrativeManager().switchedOn())
        return {};
    const std::optional<int> world = finishedWorld(level);
    const Config<EpisodesConfigVO> worlds = BootstrapConfig::getEpisodeConfig();
    const EpisodeDef* episode = world ? worlds->find(*world) : nullptr;
    if (!episode) return {};

    const std::string& outro = episode->outro_vignette;
    const bool isDue = Singleton::vignetteManager().checkVignetteEnabled(outro) &&
                       !Singleton::user().getVignetteWatched(outro);
    return isDue ? outro : "";
}

}  // namespace

UIManager& Singleton::uiManager() {
    return service<UIManager>();
}

void UIManager::build() {
    _shake = rt::make<ScreenShake>();
}

void UIManager::init(rt::Container& container) {
    on(bus(), NotificationType::EXIT_GAME, [this] { exit(); });
    on(bus(), NotificationType::NEXT_LEVEL, [this](const NextLevelDef& level) { onNextLevel(level); });
    on(bus(), NotificationType::SHOW_OLD_MAP_SCREEN, [this] { _rootScreen.lock()->showDevMapScreen(); });
    on(bus(), NotificationType::SHOW_MAIN_MAP_SCREEN, [this] { _rootScreen.lock()->showMainMapScreen(); });

    // The first screen is built when the root screen reaches the stage, and may already need `_rootScreen`.
    const rt::Ref<RootScreen> root = rt::make<RootScreen>();
    _rootScreen = root;
    container.addChild(root);
    _shake->setTarget(container);
}

RootScreen* UIManager::rootScreen() const {
    return _rootScreen.get();
}

std::string_view UIManager::activeScreenID() const {
    return _rootScreen ? rootScreen()->activeScreenID() : "";
}

void UIManager::clearActiveScreen() {
    _rootScreen.with([](RootScreen& root) { root.clearActiveScreen(); });
}

void UIManager::resetMainScreen() {
    clearActiveScreen();
    _rootScreen.with([](RootScreen& root) { root.showMainMapScreen(); });
}

void UIManager::shakeScreen(double magnitude, double seconds) {
    _shake->add(magnitude, seconds);
}

void UIManager::exit() {
    Singleton::animationManager().reset();
    const SessionFlagsVO& flags = Singleton::sessionFlags();
    const rt::Ref<RootScreen> root = _rootScreen.lock();
    if (!flags.aiMode && !flags.levelFastTest) return root->showMainMapScreen();

    Singleton::gameController().reset();
    root->showMapEditorScreen();
}

void UIManager::onNextLevel(const NextLevelDef& level) {
    const std::string outro = dueOutro(level);
    if (outro.empty()) return exitToNextLevel();

    if (!Singleton::eventManager().getActiveEvents().empty()) {
        Singleton::user().setVignetteMirrorDLCWatched(outro);
        return exitToNextLevel();
    }
    rt::make<VignettePopup>(outro, guarded([this] { exitToNextLevel(); }))->displayPopUp();
    Singleton::user().setVignetteWatched(outro);
}

void UIManager::exitToNextLevel() {
    exit();
    _rootScreen.lock()->nextLevel();
}

std::string_view ScreenID::active() {
    return Singleton::uiManager().activeScreenID();
}

bool Sounds::levelIsUp() {
    return ScreenID::active() == ScreenID::GAME_MAIN_SCREEN;
}

}  // namespace game
