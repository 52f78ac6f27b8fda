#include "board/objectives/ObjectiveManagerFactory.h"

#include "board/objectives/boss/BossBattleManager.h"
#include "board/objectives/fire/KitchenFireObjectiveManager.h"
#include "board/objectives/orders/OrderFulfillmentManager.h"
#include "board/objectives/path/PathObjectiveManager.h"
#include "board/objectives/runner/KRZDManager.h"

namespace game::ObjectiveManagerFactory {

std::unique_ptr<IObjectiveManager> createManagerByLevelMode(rt::Name mode, Board& board) {
    using namespace ObjectiveType;
    if (mode == ORDER_FULFILLMENT || mode == CLEAR_TILES || mode == COLLECT_TARGET || mode == DIG)
        return std::make_unique<OrderFulfillmentManager>(board, mode);
    if (mode == PATH) return std::make_unique<PathObjectiveManager>(board);
    if (mode == BOSS_BATTLE) return std::make_unique<BossBattleManager>(board);
    if (mode == KITCHEN_FIRE) return std::make_unique<KitchenFireObjectiveManager>(board);
    if (mode == KRZD) return std::make_unique<KRZDManager>(board);
    throw rt::LoadError("Invalid level mode specified");
}

}  // namespace game::ObjectiveManagerFactory
