#include "board/pieces/classes/SurpriseBoxObject.h"

#include "board/session/Board.h"

namespace game {
namespace {

PieceData settingOf(const GameObject& box, rt::Name key) {
    if (!box.data().given() || box.data().asInt() < 0) return {};
    return box.board().level().extraData(box.type(), box.data().asInt(), key)[key];
}

void leaveReward(const GameObject& box, PieceData reward) {
    Board& board = box.board();
    const rt::Name type = reward["type"].asName();
    if (!board.config().anyDefinitionOf(type)) return;
    const Color color = colorNamed(reward["color"].asName());
    const bool exists = color != Color::NONE && board.config().definitionForTypeAndColor(type, color);
    board.addObject(
        board.factory().createModel(
            {.type = type, .color = exists ? color : Color::ANY, .cell = box.cell(), .data = reward["data"]}),
        {Arrival::Surprise});
}

}  // namespace

void SurpriseBoxObject::setData(GameObject& box, PieceData) const {
    const PieceData layer = settingOf(box, "layer");
    box.explodeCount = layer.given() ? std::max(0, box.explodeNum - std::max(0, layer.asInt()))
                                     : box.settings().layered.explodeCount;
}

void SurpriseBoxObject::doExplode(GameObject& box, rt::Name source) const {
    if (box.layerCount() >= 0) return box.explodeComponents();
    PieceClass::doExplode(box, source);
    const std::span<const PieceData> spawnObjects = settingOf(box, "objects").items();
    if (spawnObjects.empty()) return;
    box.board().clock().at(box.animationOffset(), [&box, reward = box.board().random().pick(spawnObjects)] {
        leaveReward(box, reward);
    });
}

}  // namespace game
