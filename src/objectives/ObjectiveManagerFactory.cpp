#include "objectives/ObjectiveManagerFactory.h"

#include "objectives/orders/OrderFulfillmentManager.h"
#include "objectives/path/PathObjectiveManager.h"

namespace game::ObjectiveManagerFactory {

std::unique_ptr<IObjectiveManager> createManagerByLevelMode(rt::Name mode, Board& board) {
    using namespace ObjectiveType;
    if (mode == ORDER_FULFILLMENT || mode == CLEAR_TILES || mode == COLLECT_TARGET || mode == DIG)
        return std::make_unique<OrderFulfillmentManager>(board, mode);
    if (mode == PATH) return std::make_unique<PathObjectiveManager>(board);
    throw rt::LoadError("Invalid level mode specified");
}

}  // namespace game::ObjectiveManagerFactory
