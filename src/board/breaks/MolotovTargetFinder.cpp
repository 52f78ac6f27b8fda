#include "board/breaks/MolotovTargetFinder.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/pieces/components/RuleComponents.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr std::array LAYERS_TO_CLEAR{15, 4, 6, 8, 10, 12, 14};
constexpr int TRIES_UNDER_COVER = 20;

struct Buried {
    rt::Name type;
    rt::Name coverId;
};
constexpr Buried BURIED[]{
    {GameObjectType::SKIDDER, GameObjectType::GREASE},
    {GameObjectType::POPSICLE, "ice"},
    {GameObjectType::POPSICLE_OTHER, "ice"},
    {GameObjectType::COLLECT_TARGET, "ice"},
    {GameObjectType::ROCKET_POP, "ice"},
    {GameObjectType::ROCKET_POP_OTHER, "ice"},
};

bool isHeldByBoss(const GameObject& tile) {
    return ControllableComponent::controlledBy(tile) == Controller::Boss;
}

}  // namespace

// Asks each candidate for targets until it gives no new one, because some candidates lead to several pieces.
// For example, the piece in the top left cell of a buried suitcase leads to the pieces in all cells of the
// suitcase.
void MolotovTargetFinder::findMolotovTarget(int count) {
    _targets.clear();
    for (GameObject* candidate : _objectsPool)
        while (_targets.size() < count) {
            GameObject* target = getMolotovTarget(*candidate);
            if (!isFree(target)) break;
            _targets.push_back(target);
        }
    if (_targets.size() < count) ObjectBreakerUtil::goalBasedSort(_objectsPool, _board);
    for (GameObject* target : _targets) {
        GameObject** place = std::ranges::find(_objectsPool, target);
        std::rotate(_objectsPool.begin(), place, place + 1);
    }
}

bool MolotovTargetFinder::isFree(GameObject* piece) const {
    return piece && !_targets.contains(piece) && _objectsPool.contains(piece);
}

// The first goal tells what kind of level this is.
GameObject* MolotovTargetFinder::getMolotovTarget(GameObject& candidate) const {
    if (_board.goals.empty()) return nullptr;
    const rt::Name wanted = _board.goals.front().object_type;
    if (wanted == GameObjectType::PATH_END) return getMolotovPathTarget(candidate);
    for (const Buried& buried : BURIED)
        if (buried.type == wanted) return getMolotovUnderLayerTarget(candidate, buried.coverId);
    return getMolotovDefaultObjective(candidate);
}

GameObject* MolotovTargetFinder::getMolotovDefaultObjective(GameObject& candidate) const {
    for (const int layer : LAYERS_TO_CLEAR) {
        const GameObject* object = _board.getObjectByKey(candidate.key(), layer);
        if (!object) continue;
        for (const LevelRequirementDef& goal : _board.goals) {
            if (!object->is(goal.object_type) || !_board.objectiveManager().takesNow(goal)) continue;
            const auto hasGoalColor = [&](const GameObject& piece) { return piece.color() == goal.color; };
            if (object->is(GameObjectType::MATCH_OBJECT)) {
                if (hasGoalColor(*object)) return searchSameObjectWithMolecules(candidate, hasGoalColor);
            } else if (object->is(GameObjectType::CONTROLLABLE_TILE)) {
                if (isHeldByBoss(*object)) return searchSameObjectWithMolecules(candidate, isHeldByBoss);
            } else {
                return &candidate;
            }
        }
    }
    return nullptr;
}

GameObject* MolotovTargetFinder::getMolotovPathTarget(GameObject& candidate) const {
    const auto isGem = [](const GameObject& piece) { return piece.is(GameObjectType::PATH_GEMS); };
    if (!isGem(candidate) || std::ranges::all_of(_board.goals, &LevelRequirementDef::isComplete))
        return nullptr;
    return searchSameObjectWithMolecules(candidate, isGem);
}

// The board stores a buried object, such as a suitcase, only in the object's top left cell. If the candidate
// is in that cell, returns a random piece from any cell of the object that is still covered; otherwise null.
GameObject* MolotovTargetFinder::getMolotovUnderLayerTarget(const GameObject& candidate,
                                                            rt::Name coverId) const {
    const GameObject* buried = _board.getObjectByKey(candidate.key(), Layer::TARGETS);
    if (!buried || !buried->is(_board.goals.front().object_type)) return nullptr;

    const Cell size = CollectionTargetComponent::sizeOf(*buried);
    const auto drawOffset = [&](int length) {
        return std::max(0, int(std::lround(_board.random().uniform() * length)) - 1);
    };
    for (int i = 0; i < TRIES_UNDER_COVER; ++i) {
        const Cell cell = candidate.cell() + Cell{drawOffset(size.x), -drawOffset(size.y)};
        const GameObject* cover = _board.getObject(cell, Layer::OBSTRUCTIONS);
        GameObject* piece = _board.getObject(cell);
        if (cover && cover->definition().id == coverId && isFree(piece)) return piece;
    }
    return nullptr;
}

// Returns a random piece that serves the goal and carries a molecule, or `found` if there is none.
template <class Serves>
GameObject* MolotovTargetFinder::searchSameObjectWithMolecules(GameObject& found, Serves serves) const {
    if (!_board.mayHave(ComponentType::MOLECULE)) return &found;
    ObjectList marked;
    for (GameObject* piece : _objectsPool)
        if (piece->hasComponentOfType(ComponentType::MOLECULE) && serves(*piece) && isFree(piece))
            marked.push_back(piece);
    return marked.empty() ? &found : _board.random().pick(marked);
}

}  // namespace game
