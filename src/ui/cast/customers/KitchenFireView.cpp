#include "ui/cast/customers/KitchenFireView.h"

#include "board/objectives/orders/Customer.h"
#include "services/sound/SoundIds.h"

namespace game {

void KitchenFireView::animateObjectCollected(const GameObjectDef* piece) {
    if (!piece || piece->type != GameObjectType::EXTINGUISHER)
        return CustomerView::animateObjectCollected(piece);
    playSound(SoundIds::SOUND_PIECE_LANDING_01);
    if (hasArrived()) react(REACT_RAINBOW);
}

}  // namespace game
