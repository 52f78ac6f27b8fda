#pragma once
#include "board/stage/BoardListener.h"
#include "ui/cast/customers/CustomerView.h"

namespace game {

class Board;
class KitchenFireObjectiveManager;

// The cook whose kitchen is on fire. Extinguishers fly to the fires, and his bubble shows how many still
// burn. His order is complete when the last fire is out.
class KitchenFireView : public CustomerView, private BoardListener {
public:
    KitchenFireView(const LevelRequirementDef& goal, int number, rt::Name armature, Board&);

    void animateObjectCollected(const GameObjectDef* piece) override;
    void takeBack(int collected) override;

private:
    void customerEnterComplete() override;
    void onBoardReady() override { countFires(); }
    void showFires();
    void countFires();

    const KitchenFireObjectiveManager& _fires;
    int _shown = 0;
};

}  // namespace game
