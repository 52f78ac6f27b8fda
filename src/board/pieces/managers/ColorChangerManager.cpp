#include "board/pieces/managers/ColorChangerManager.h"

#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game {

bool ColorChangerManager::doPostMoveEffect() {
    constexpr int CHANGERS = GameObjectType::getLayerIdFromType(GameObjectType::COLOR_CHANGER);
    if (!_board.usesLayer(CHANGERS)) return false;

    bool painted = false;
    for (const GameObject* changer : _board.objects(CHANGERS)) {
        const Color color = changer->color();
        GameObject* piece = _board.getObject(changer->cell());
        if (!changer->is(GameObjectType::COLOR_CHANGER) || !isMatchColor(color)) continue;
        if (!piece || !GameObjectUtil::isMatchObject(*piece) || piece->color() == color) continue;

        piece->setColor(color);
        piece->showChange();
        painted = true;
    }
    return painted;
}

}  // namespace game
