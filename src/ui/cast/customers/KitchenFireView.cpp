#include "ui/cast/customers/KitchenFireView.h"

#include "board/objectives/fire/KitchenFireObjectiveManager.h"
#include "board/session/Board.h"
#include "services/sound/SoundIds.h"
#include "ui/cast/customers/SpeechBubble.h"

namespace game {

KitchenFireView::KitchenFireView(const LevelRequirementDef& goal, int number, rt::Name armature, Board& board)
    : CustomerView(goal, number, armature, "KitchenFireView"),
      _fires(static_cast<KitchenFireObjectiveManager&>(board.objectiveManager())) {
    listenTo(board.context().bus);
}

void KitchenFireView::customerEnterComplete() {
    CustomerView::customerEnterComplete();
    showFires();
}

void KitchenFireView::takeBack(int collected) {
    CustomerView::takeBack(collected);
    if (_bubble) showFires();
}

void KitchenFireView::showFires() {
    _shown = int(_fires.burningFires().size());
    _bubble->setQuantity(_shown);
}

void KitchenFireView::animateObjectCollected(const GameObjectDef* piece) {
    if (!piece || piece->type != GameObjectType::EXTINGUISHER)
        return CustomerView::animateObjectCollected(piece);
    playSound(SoundIds::SOUND_PIECE_LANDING_01);
    countFires();
    if (hasArrived()) react(REACT_RAINBOW);
}

// Counts down to 1. The number becomes 0 when the piece of the last fire has flown to the cook.
void KitchenFireView::countFires() {
    const int left = std::max(int(_fires.burningFires().size()), 1);
    if (!_bubble || isComplete()) return;
    for (; _shown > left; --_shown) _bubble->reduceQuantity();
}

}  // namespace game
