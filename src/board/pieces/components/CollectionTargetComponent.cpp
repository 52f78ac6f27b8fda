#include "board/pieces/components/CollectionTargetComponent.h"

#include "board/session/Board.h"

#include <charconv>

namespace game {
namespace {

int readLength(std::string_view text) {
    int length = 0;
    std::from_chars(text.data(), text.data() + text.size(), length);
    return std::clamp(length, 0, MAX_COLUMNS);
}

Cell readSize(PieceData data) {
    const std::string_view text = (data.isRecord() ? data["index"] : data).asName();
    const std::size_t cross = text.find('x');
    if (cross == text.npos) return {};
    return {readLength(text.substr(0, cross)), readLength(text.substr(cross + 1))};
}

bool isTarget(const GameObject& piece) {
    return piece.isActive(ComponentType::COLLECTION_TARGET) && piece.data().given();
}

void dropBareCells(GameObject& target) {
    std::bitset<KEY_COUNT>& covered = target.state.occupiedKeys;
    for (int key = 0; key < KEY_COUNT; ++key)
        if (covered[key] && !target.board().getObjectByKey(key, Layer::OBSTRUCTIONS)) covered.reset(key);
    if (covered.none()) target.explode();
}

void removeOverlapped(const GameObject& placed) {
    for (GameObject* other : placed.board().objects(placed.boardLayer()))
        if (other->cell() != placed.cell() && (other->state.occupiedKeys & placed.state.occupiedKeys).any())
            placed.board().removeObject(*other);
}

}  // namespace

Cell CollectionTargetComponent::sizeOf(const GameObject& target) {
    return readSize(target.data());
}

Cell CollectionTargetComponent::sizeOf(PieceData data) {
    return readSize(data);
}

bool CollectionTargetComponent::coversSeveralCells(const GameObject& piece) {
    if (!isTarget(piece)) return false;
    const Cell size = sizeOf(piece);
    return size.x * size.y > 1;
}

void CollectionTargetComponent::onIceRemoved(const GameObject& obstruction) {
    Board& board = obstruction.board();
    if (!board.mayHave(ComponentType::COLLECTION_TARGET) || board.options().editor) return;
    board.forEachObject([&](GameObject& piece) {
        if (!isTarget(piece)) return;
        uncover(piece, obstruction);
        if (!piece.exploded) dropBareCells(piece);
    });
}

void CollectionTargetComponent::uncover(GameObject& target, const GameObject& cover) {
    target.state.occupiedKeys.reset(cover.key());
    if (target.state.occupiedKeys.none()) target.explode(cover.animationOffset());
}

void CollectionTargetComponent::setData(GameObject& target, PieceData data) const {
    const Cell size = readSize(data);
    target.state.occupiedKeys.reset();
    for (int column = 0; column < size.x; ++column)
        for (int row = 0; row < size.y; ++row)
            if (const Cell cell = target.cell() + Cell{column, -row}; target.board().contains(cell))
                target.state.occupiedKeys.set(cell.key());
    if (!target.board().options().editor) return;
    removeOverlapped(target);
    target.board().bus().send(&BoardListener::onCollectTargetAdded, target);
}

void CollectionTargetComponent::onMoved(GameObject& target, Cell from) const {
    onTargetMoved(target, from.key(), target.key());
}

void CollectionTargetComponent::onTargetMoved(GameObject& target, int oldKey, int newKey) {
    std::bitset<KEY_COUNT>& covered = target.state.occupiedKeys;
    if (covered[oldKey]) covered.reset(oldKey).set(newKey);
}

}  // namespace game
