#include "board/match/BoardSwapper.h"

#include "board/match/BoardMatcher.h"
#include "board/model/GameObjectUtil.h"

namespace game {
namespace {

using GameObjectUtil::isPowerup;
using GameObjectUtil::takesWholeColor;

bool needsNoMatch(const GameObject& moved, const GameObject& other) {
    if (isPowerup(moved) && isPowerup(other)) return true;
    if (BoardMatcher::combinationOf(moved, other)) return true;
    return takesWholeColor(moved) &&
           (other.is(GameObjectType::FOUNTAIN) || other.is(GameObjectType::FOUNTAIN_HONEY));
}

}  // namespace

bool BoardSwapper::isWalled(const GameObject& piece, Direction side) const {
    const GameObject* wall = _board.getObject(piece.cell(), Layer::WALLS);
    return wall && wall->hasWallOn(side) && !wall->is(GameObjectType::VINE_PATH);
}

bool BoardSwapper::canSwap(const GameObject& moved, const GameObject& other, Direction direction) const {
    if (!moved.hasLocation() || !other.hasLocation() || !moved.interactable() || !other.interactable())
        return false;
    return !_board.usesLayer(Layer::WALLS) ||
           (!isWalled(moved, direction) && !isWalled(other, getOpposite(direction)));
}

bool BoardSwapper::testSwap(const GameObject& moved, const GameObject& other, Direction direction) const {
    if (!canSwap(moved, other, direction)) return false;
    if (moved.hasModifier(ModifierType::CAGE) || other.hasModifier(ModifierType::CAGE)) return false;
    if (needsNoMatch(moved, other)) return true;

    AbstractBoard::MatchColors colors = _board.matchColors();
    std::swap(colors[moved.key()], colors[other.key()]);
    return BoardMatcher::hasMatches(colors);
}

void BoardSwapper::swap(GameObject& moved, GameObject& other) {
    _board.show(0, happened::Moved{moved.id(), moved.cell(), {PathPoint::at(other.cell())}, Motion::Swap});
    _board.show(0, happened::Moved{other.id(), other.cell(), {PathPoint::at(moved.cell())}, Motion::Swap});
    _board.exchange(moved, other);
}

void BoardSwapper::swapFailed(const GameObject& moved, const GameObject& other) {
    _board.show(0, happened::SwapFailed{moved.id(), other.cell()});
    _board.show(0, happened::SwapFailed{other.id(), moved.cell()});
}

}  // namespace game
