#include "features/events/cascade/CascadeSalesSetup.h"

#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/loading/OnDemandLoaderController.h"

#include <algorithm>

namespace game {

const CascadeSalesInstanceVO* CascadeSalesInstanceFinder::getActiveEventInstance() const {
    const rt::Milliseconds now = _time.getTime();
    const int level = _user.getUserCurrentLevel();
    const auto& instances = CascadeSalesInstances::all();
    const auto found = std::ranges::find_if(instances, [&](const CascadeSalesInstanceVO& instance) {
        return instance.isRunningAt(now) && instance.minLevel <= level && !instance.sales.empty();
    });
    return found == instances.end() ? nullptr : &*found;
}

void CascadeSalesActivator::init() {
    if (const CascadeSalesInstanceVO* instance = CascadeSalesSetup::getActiveEventInstance())
        CascadeSalesPersistence::getInstance().recoverData(*instance);
}

rt::Ref<IFeatureActivator> CascadeSalesSetup::createActivator(const IAssetLoaderProvider* loader) {
    const Config<CascadeSalesConfigVO> config = CascadeSalesConfigVO::get();
    Requirements requirements;
    requirements.push_back(std::make_unique<ConfigEnabledRequirement>(*config));
    requirements.push_back(std::make_unique<IsDLCDownloadedRequirement>(DOWNLOADS, config->assets));
    requirements.push_back(std::make_unique<AllDLCDownloadedRequirement>(STICKER_DOWNLOADS));
    requirements.push_back(std::make_unique<IsCascadeSalesInstanceActive>(CascadeSalesInstanceFinder()));
    return rt::make<CascadeSalesActivator>(std::move(requirements), loader, config->assets);
}

bool CascadeSalesSetup::isActiveAndLoaded() {
    return isActive() &&
           Singleton::onDemandLoaderController().isSceneLoaded(CascadeSalesConfigVO::get()->assets);
}

}  // namespace game
