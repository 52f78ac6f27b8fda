// STAND-IN
// Level modes that have no rules of their own yet: their goals are counted as plain orders.
#pragma once
#include "board/definitions/GameObjectType.h"
#include "board/objectives/orders/OrderFulfillmentManager.h"

namespace game {

class BossBattleManager : public OrderFulfillmentManager {
public:
    explicit BossBattleManager(Board& board) : OrderFulfillmentManager(board, ObjectiveType::BOSS_BATTLE) {}
};

class KitchenFireObjectiveManager : public OrderFulfillmentManager {
public:
    explicit KitchenFireObjectiveManager(Board& board)
        : OrderFulfillmentManager(board, ObjectiveType::KITCHEN_FIRE) {}
};

class KRZDManager : public OrderFulfillmentManager {
public:
    explicit KRZDManager(Board& board) : OrderFulfillmentManager(board, ObjectiveType::KRZD) {}
};

}  // namespace game
