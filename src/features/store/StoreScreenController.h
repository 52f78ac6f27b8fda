#pragma once
#include "features/rewards/LootTable.h"

namespace game {

// The rules that the store's pages, popups and tutorials share.
struct StoreScreenController {
    static bool isExpanded();  // true: one list; false: two tabs

    static bool shouldShowFreeBox();  // true also while the box is not ready
    static std::optional<LootTable> getFreeBoxDefinition();
    static double millisecondsUntilFreeBox(std::string_view boxId);  // 0 or less: the box is ready

    static bool isTutorialAvailable(std::string_view id);
};

}  // namespace game
