// What the heist looks like, and the hints that it gives.
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleDefs.h"
#include "features/heist/HeistManager.h"
#include "features/heist/HeistRecord.h"
#include "features/loading/SceneLease.h"
#include "features/rewards/Rewarder.h"
#include "runtime/Runtime.h"
#include "services/assets/DLCManager.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

namespace game {
namespace {

constexpr const char *USUAL_SCENE = "heist_default", *REGULAR_SCENE = "heist_regular",
                     *SOUNDS = "sounds-map_heist";

std::vector<rt::Name> rigsOf(const HeistConfigVO::ByRole& armatures) {
    std::vector<rt::Name> rigs;
    for (const auto& [role, rig] : armatures) rigs.push_back(rt::Name::of(rig));
    return rigs;
}

}  // namespace

// ---- hints ----

// The first heist, and the first of each day, have hints of their own. All other hints are about a golden
// vault nearby: each is certain to be shown the first time, and later only by chance.
std::string HeistManager::getTooltipKey(bool firstKey) {
    constexpr rt::Milliseconds DAY = 86'400'000;
    const rt::Milliseconds now = rt::now();
    const auto config = heistConfigVO();
    StateMapper record = heistRecord();
    const auto lastShown = [&](Text hint) { return record.get({HEIST_HINTS, hint}); };
    const auto show = [&](Text hint) {
        record.set({HEIST_HINTS, hint}, now);
        return config->hints.get(hint);
    };
    if (lastShown(HEIST_FIRST_TIME_TOOLTIP).isNothing()) return show(HEIST_FIRST_TIME_TOOLTIP);
    if (firstKey && std::abs(now - lastShown(HEIST_INTRO_TOOLTIP).toInt64()) >= DAY)
        return show(HEIST_INTRO_TOOLTIP);

    const int season = currentEventIndex(), floor = getCurrentFloorLevel();
    const bool isLucky = rt::runtime().random().chance(config->randomTooltipPercentage);
    const auto showNowAndAgain = [&](Text hint) {
        return isLucky || lastShown(hint).isNothing() ? show(hint) : "";
    };
    const auto aboutGold = [&](int vault, Text jackpot, Text golden) {
        const bool isJackpot = _events->getFloorRarity(season, vault) == HeistEvents::JACKPOT;
        const std::string hint = isJackpot ? showNowAndAgain(jackpot) : "";
        return hint.empty() ? showNowAndAgain(golden) : hint;
    };
    if (_events->isGoldenVault(season, floor))
        return aboutGold(floor, HEIST_JACKPOT_TOOLTIP, HEIST_GOLDEN_TOOLTIP);
    if (_events->isGoldenVault(season, floor + 1))
        return aboutGold(floor + 1, HEIST_NEAR_JACKPOT_TOOLTIP, HEIST_NEAR_GOLDEN_TOOLTIP);
    if (_events->isGoldenVault(season, floor - 1)) return showNowAndAgain(HEIST_BETTER_REWARDS_TOOLTIP);
    return "";
}

// ---- the skin ----

std::string HeistManager::skinScene() const {
    const std::string skin = heistConfigVO()->heistSkin;
    const bool isThere = !skin.empty() && Singleton::dlcManager().isHeistSkinDownloaded(skin);
    return isThere ? "heist_" + skin : USUAL_SCENE;
}

bool HeistManager::isSkinAvailable() const {
    return skinScene() != USUAL_SCENE;
}

std::string HeistManager::layoutOf(Text screen, Text defaultLayout) const {
    const std::string layout = isSkinAvailable() ? heistConfigVO()->heistLayoutSkin.get(screen) : "";
    return layout.empty() ? std::string(defaultLayout) : layout;
}

HeistConfigVO::ByRole HeistManager::armatures() const {
    return isSkinAvailable() ? heistConfigVO()->heistArmatureSkin : heistConfigVO()->heistArmatureDefault;
}

std::string HeistManager::armatureOf(Text role) const {
    const std::string rig = armatures().get(role);
    return rig.empty() ? heistConfigVO()->heistArmatureDefault.get(role) : rig;
}

// ---- loading ----

void HeistManager::enqueueAssets() {
    BaseAssetLoader& loader = Singleton::assetLoader();
    loader.enqueueTemporaryScenes({USUAL_SCENE, REGULAR_SCENE, skinScene()}, Sweep::Nothing);
    loader.enqueuePermanentScenes({SOUNDS});
    SkeletonAnimationManager& rigs = Singleton::skeletonAnimationManager();
    rigs.queueSkeletons(rigsOf(heistConfigVO()->heistArmatureDefault));
    if (isSkinAvailable()) rigs.queueSkeletons(rigsOf(armatures()));
    if (hasSavedRun() || isWinPopupOwed()) loadOnDemandAssets();
}

std::vector<std::string> HeistManager::getHeistAssets() const {
    return {REGULAR_SCENE, SOUNDS, skinScene()};
}

bool HeistManager::areHeistAssetsLoaded() const {
    return std::ranges::all_of(getHeistAssets(), [](const std::string& scene) {
        return Singleton::assetLoader().sceneExists(scene);
    });
}

void HeistManager::loadOnDemandAssets() {
    Rewards shown = _bounty;
    shown.insert(shown.end(), floorRewards.begin(), floorRewards.end());
    keepPicturesOf(std::move(shown));
}

void HeistManager::unloadNotWonCollectibles() {
    keepPicturesOf(_bounty);
}

void HeistManager::unloadAllCollectibles() {
    _collectibles = nullptr;
}

void HeistManager::keepPicturesOf(Rewards rewards) {
    Scenes scenes;
    for (const RewardDef& reward : rewards) {
        if (reward.type != Rewarder::REWARD_COLLECTION_STICKER) continue;
        if (const StickerDef* sticker = Singleton::stickerManager().getStickerDef(reward.name))
            scenes.push_back(sticker->atlas());
    }
    _collectibles = scenes.empty() ? nullptr : SceneLease::loadedAtOnce(scenes);
}

std::vector<std::string> HeistManager::getCurrentEventFeaturedComponentRewards() const {
    const auto components = ComponentConfigVO::get();
    std::vector<std::string> sets;
    for (const std::string& reward : getCurrentEventFeaturedRewards())
        if (const ComponentDef* component = components->definitions.find(reward))
            sets.push_back(component->collectible_id);
    return sets;
}

}  // namespace game
