#include "features/level/screen/LevelLoader.h"

#include "board/session/GameController.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/level/screen/GameplayArmatureLoader.h"
#include "features/level/screen/LevelScenery.h"
#include "features/loading/LoadingGameScreen.h"
#include "features/story/Narrative.h"
#include "features/story/Vignettes.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/config/GameConfigVO.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/LevelLoaderHelper.h"
#include "services/worlds/UserUtil.h"
#include "ui/cast/LevelCast.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"

namespace game {
namespace {

constexpr std::string_view TRACKED_ITEM = "gameScreen";

// A level outside the worlds uses the first world's picture.
std::string pictureOfTheWorld(const LevelDef& level, std::string_view picture) {
    const int world = UserUtil::getEpisodeNum(level.numericId);
    const bool hasItsOwn = world >= 1 && world <= BootstrapConfig::getGameConfig()->maxOTAEpisodes &&
                           Singleton::sessionFlags().minimapCurrentFlow.empty();
    return std::string(picture) + std::to_string(hasItsOwn ? world : 1);
}

std::string windowTextureOf(const LevelDef& level) {
    struct Window {
        std::string_view mode, armature, texture;
    };
    constexpr Window WINDOWS[] = {
        {"krzd", "", "window_bg_krzd"},
        {"boss_battle", "", "window_boss_1"},
        {"clear_tiles", "", "window_capsule_1"},
        {"collect_target", "vessa", "window_bg_hotdog"},
        {"collect_target", "quillon", "window_bg_quillon"},
        {"collect_target", "", "backup_background"},
        {"path", "", "window_bg_pathmode"},
    };
    if (const EventDef* flow = Singleton::eventManager().flowEvent(); flow && !flow->backgroundImage.empty())
        return flow->backgroundImage;
    for (const auto& [mode, armature, texture] : WINDOWS)
        if (mode == level.mode && level.firstArmature().starts_with(armature)) return std::string(texture);
    return pictureOfTheWorld(level, "window_bg_");
}

Scenes scenesOf(const LevelDef& level) {
    Scenes scenes{"game", "firstTryWinRevamp", "mode_" + level.mode, pictureOfTheWorld(level, "wall_")};
    if (level.mode == "order_fulfillment" || level.mode == "dig" || level.mode == "kitchen_fire" ||
        level.mode == "clear_tiles")
        scenes.push_back(pictureOfTheWorld(level, "window_bg_"));
    const auto seasons = Singleton::seasonalNarrativeManager().getAvailableSeasonalNarratives();
    for (const SeasonalRef& season : seasons) scenes.push_back("narrativeSeasonal_" + season->skin);
    if (!seasons.empty()) scenes.push_back("narrative");
    if (std::ranges::any_of(level.object_db,
                            [](const rt::Value& object) { return object["type"] == "trans_machine"; }))
        scenes.push_back("gameObjTransMachine");
    return scenes;
}

void unloadArmatures() {
    Singleton::skeletonAnimationManager().unloadAllArmatures();
    AssetManager& assets = Singleton::assetManager();
    for (const std::string& atlas : assets.getTextureAtlasNames())
        if (atlas.find("skelrigs_map_") != atlas.npos) assets.removeTextureAtlas(atlas);
}

}  // namespace

LevelPlace LevelLoader::placeOf(const LevelDef& level) {
    return {windowTextureOf(level), pictureOfTheWorld(level, "window_bg_"),
            pictureOfTheWorld(level, "wall_")};
}

void LevelLoader::enqueueVignettesAfter(const LevelDef& level) {
    if (level.numericId % LEVELS_PER_EPISODE == 0)
        Singleton::service<VignetteDataManager>().enqueueAssets(level.numericId / LEVELS_PER_EPISODE);
}

void LevelLoader::loadRewardSetsOfEvents() {
    MysteryBoxLoaderController& sets = Singleton::mysteryBoxLoaderController();
    sets.unloadAllSets();
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        const bool isAnotherMap =
            event.kind().road == EventKind::Trail && event.id != Singleton::sessionFlags().minimapCurrentFlow;
        if (Singleton::eventManager().isEventComplete(event) || isAnotherMap) continue;
        for (const EventGoalDef& goal : event.getGoals()) sets.loadSetsOf(goal.rewards);
    }
}

void LevelLoader::load(const LevelDef& level, const LevelCast& cast, rt::Action loaded) {
    Singleton::gameController().loadingGame = true;
    BaseAssetLoader& loader = Singleton::assetLoader();
    unloadArmatures();
    loader.enqueueTemporaryScenes(scenesOf(level));
    Singleton::skeletonAnimationManager().queueSkeletons(
        GameplayArmatureLoader::getArmaturesForLevel(level, cast));
    cast.enqueueAssets();
    Singleton::skeletonAnimationManager().queueSkeletons({SkeletonAnimationName::STICKER_PACK_EXTRA});
    Singleton::eventManager().loadSkeletons();
    enqueueNextWorld(level);

    _loading = true;
    Singleton::trackingManager().appItemLoadStart(TRACKED_ITEM);
    loader.loadScenes(AssetLoaderCallersId::GAME_MAIN_SCREEN_LOAD_ASSETS,
                      guarded([this, loaded = std::move(loaded)] {
                          finish();
                          loaded();
                      }),
                      LoadDelay::None);
    if (_loading) showLoadingScreen();
}

void LevelLoader::enqueueNextWorld(const LevelDef& level) {
    const int nextWorld = UserUtil::getEpisodeNum(level.numericId + 1);
    if (nextWorld == UserUtil::getEpisodeNum(level.numericId) ||
        nextWorld > Singleton::user().currentMaxEpisode())
        return;
    _nextLevelFiles = BootstrapConfig::getLevelDictionary().getLevelFiles(nextWorld);
    LevelLoaderHelper::getInstance().enqueueLevels(_nextLevelFiles);
}

void LevelLoader::showLoadingScreen() {
    constexpr double WORTH_A_SCREEN = 0.2;  // for a shorter wait the loading screen would only flash
    auto& screen = rt::runtime().stage().add<LoadingGameScreen>();
    _loadingScreen = screen;
    tween(screen, 0.15).from(rt::Property::Alpha, 0).delay(WORTH_A_SCREEN);
    on(Singleton::assetLoader(), BaseAssetLoader::ON_PROGRESS, [this](double progress) {
        _loadingScreen.with([&](LoadingGameScreen& shown) { shown.updateProgress(progress); });
    });
    bus().send(NotificationType::LOADING_GAME_SCREEN_ADDED_TO_SCREEN);
    bus().send(NotificationType::MAP_LOADING);
}

void LevelLoader::finish() {
    _loading = false;
    Singleton::trackingManager().appItemLoadEnd(TRACKED_ITEM);
    BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(std::exchange(_nextLevelFiles, {}));
    Singleton::skeletonAnimationManager().processLoadedSkeletons();
    _loadingScreen.with([](LoadingGameScreen& screen) {
        screen.completeLoad();
        screen.dispose();
    });
}

void LevelLoader::ending() {
    _loadingScreen.with([](LoadingGameScreen& screen) { screen.dispose(); });
}

}  // namespace game
