#include "features/store/StoreScreenController.h"

#include "features/store/StoreManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

namespace game {

bool StoreScreenController::isExpanded() {
    return BootstrapConfig::getFeaturesConfig()->storeVariant == StoreManager::STORE_VARIANT_EXPANDED;
}

bool StoreScreenController::shouldShowFreeBox() {
    const Config<FeaturesConfigVO> features = BootstrapConfig::getFeaturesConfig();
    return features->freeBoxEnabled && Singleton::user().unlockedLevelId() >= features->freeBoxMinLevel;
}

std::optional<LootTable> StoreScreenController::getFreeBoxDefinition() {
    const Config<LootConfigVO> loot = LootConfigVO::get();
    const LootTable* table = loot->definitions.find(StoreManager::FREE_BOX_ID);
    return table ? std::optional(*table) : std::nullopt;
}

double StoreScreenController::millisecondsUntilFreeBox(std::string_view boxId) {
    return Singleton::user().getBoxTimer(boxId, StoreManager::FREE_BOX_TIMER_ID) - double(rt::now());
}

bool StoreScreenController::isTutorialAvailable(std::string_view id) {
    const Config<FeaturesConfigVO> features = BootstrapConfig::getFeaturesConfig();
    return id == (isExpanded() ? "FTUE_EXPANDED_STORE" : "FTUE_STORE") && features->storeTutorial &&
           features->freeBoxEnabled && getFreeBoxDefinition() &&
           millisecondsUntilFreeBox(StoreManager::FREE_BOX_ID) <= 0;
}

}  // namespace game
