#include "features/story/AssetLoaderController.h"

#include "features/loading/LoadingOverlay.h"
#include "features/story/Vignettes.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/ServicesManager.h"
#include "services/assets/BaseAssetLoader.h"

namespace game {
namespace {

constexpr double LONGEST_OVERLAY_SECONDS = 5;
constexpr int NO_EPISODE = -1;

rt::Container& coverTheStage() {
    rt::Stage& stage = rt::runtime().stage();
    auto& cover = stage.add<rt::Container>();
    cover.setName(AssetLoaderController::OVERLAY_NAME);
    cover.add<rt::Quad>(stage.stageWidth(), stage.stageHeight()).setAlpha(0);
    const auto wheel = rt::make<LoadingOverlay>();
    wheel->setLoadingWheel(1, cover);
    wheel->showLoadingWheel();
    return cover;
}

}  // namespace

AssetLoaderController& AssetLoaderController::instance() {
    return Singleton::service<AssetLoaderController>();
}

void AssetLoaderController::loadScenesForVignettesOnDemand(rt::Action callBack, std::string_view vignetteKey,
                                                           Overlay overlay) {
    const rt::Weak<rt::Container> cover = overlay == Overlay::Shown ? &coverTheStage() : nullptr;
    const auto uncover = [cover] { cover.with([](rt::Container& shown) { shown.dispose(); }); };
    if (cover) after(LONGEST_OVERLAY_SECONDS, uncover);

    Singleton::service<VignetteDataManager>().enqueueAssets(NO_EPISODE, vignetteKey);
    Singleton::assetLoader().loadScenes(
        AssetLoaderCallersId::ASSET_LOADER_CONTROLLER_LOAD_SCENES_ON_DEMAND,
        [uncover, callBack = std::move(callBack)] {
            uncover();
            if (callBack) callBack();
        },
        LoadDelay::None);
}

}  // namespace game
