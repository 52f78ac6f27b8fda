#include "board/pieces/managers/PumpkinManager.h"

#include "board/model/GameObjectUtil.h"
#include "board/pieces/classes/PumpkinObject.h"
#include "board/session/GameController.h"

namespace game {

PumpkinManager::PumpkinManager(Board& board) : _board(board) {
    listenTo(board.bus());
}

PumpkinManager& PumpkinManager::of(Board& board) {
    return static_cast<PumpkinManager&>(*board.controller().getSpecialObjectManager(PUMPKIN));
}

void PumpkinManager::init() {
    reset();
    for (const GameObject* pumpkin : GameObjectUtil::findAll(GameObjectType::PUMPKIN, _board))
        _pumpkins[std::size_t(pumpkin->color())] = pumpkin->id();
}

void PumpkinManager::onExplode(const GameObject& piece) {
    if (piece.boardLayer() != Layer::PIECES) return;
    for (const ObjectId id : _pumpkins)
        if (GameObject* pumpkin = _board.find(id)) PumpkinObject::doVineExplosion(*pumpkin, piece);
}

ObjectList PumpkinManager::vineOf(const GameObject& pumpkin) const {
    ObjectList vine;
    if (_pumpkins[std::size_t(pumpkin.color())] != pumpkin.id()) return vine;
    for (GameObject* wall : _board.objects(Layer::WALLS)) {
        const bool isVine = wall->is(GameObjectType::VINE) || wall->is(GameObjectType::VINE_PATH);
        if (isVine && wall->color() == pumpkin.color()) vine.push_back(wall);
    }
    std::ranges::sort(vine, {}, [](const GameObject* segment) {
        return std::pair(segment->data()["index"].asInt(), segment->key());
    });
    return vine;
}

}  // namespace game
