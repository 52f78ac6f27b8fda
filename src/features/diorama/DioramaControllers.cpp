#include "features/diorama/DioramaControllers.h"

namespace game {

DioramaControllers DioramaControllers::make() {
    const DioramaProgressionSettings settings = DioramaProgressionSettings::get();
    const Config<DioramaProgressionConfigVO> config = DioramaProgressionConfigVO::get();
    const int last = std::max(std::min(settings.maxSnapshotAvailable, int(config->dioramas.size())), 1);
    auto& progress = DioramaProgressionPersistence::getInstance();

    DioramaControllers made;
    made.model = rt::make<DioramasInMemory>(config, last, progress);
    made.chest =
        rt::make<ChestController>(DioramaChestPersistence::getInstance(), DioramaChestConfigVO::get());
    made.dev = rt::make<DioramaDEVController>(progress, made.model, last);
    made.diorama = rt::make<DioramaController>(progress, made.tracker, made.model, last);
    const Diorama& current = made.diorama->setCurrentDiorama();
    made.diorama->placeLeftOverStickers();
    made.contentUnlock = rt::make<DioramaContentUnlockController>(made.model, progress, last,
                                                                  settings.prevSnapshotNewContent, current);
    made.tutorial =
        rt::make<DioramaTutorialController>(made.model, DioramaTutorialPersistence::getInstance());
    made.dlc = rt::make<DioramaDLCHelper>();
    return made;
}

bool DioramaControllers::starsFillTheChest() const {
    return isTownDone() || dlc->isDioramaDLCEnabled || !dlc->isDioramaDownloaded(diorama->currentDiorama());
}

}  // namespace game
