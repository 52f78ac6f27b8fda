#include "board/model/BoardUtils.h"

#include "board/model/AbstractBoard.h"
#include "board/model/GameObjectUtil.h"

namespace game {

GameObjectFilter GameObjectFilter::operator!() const {
    GameObjectFilter opposite = *this;
    opposite._negated = !_negated;
    return opposite;
}

GameObjectFilter GameObjectFilter::onLayer(int layer) const {
    GameObjectFilter moved = *this;
    if (layer > 0) moved._layer = layer;
    return moved;
}

bool GameObjectFilter::apply(const GameObject& object) const {
    return test(object) != _negated;
}

bool GameObjectFilter::test(const GameObject& object) const {
    switch (_test) {
    case Test::Type: return std::ranges::count(_types, object.type()) > 0;
    case Test::Component: return object.hasComponentOfType(ComponentType(_setting));
    case Test::Modifier: return object.hasModifier();
    case Test::Flag: return object.checkFlag(_setting);
    case Test::OtherColor: return object.color() != Color(_setting);
    case Test::CryoChamber: return object.hasModifier(ModifierType::CRYO_CHAMBER);
    }
    return false;
}

GameObjectFilter GameObjectTypeFilter(std::span<const rt::Name> types) {
    GameObjectFilter filter(GameObjectFilter::Test::Type);
    filter._types = types;
    return filter;
}

GameObjectFilter GameObjectTypeFilter(const rt::Name& type) {
    return GameObjectTypeFilter(std::span(&type, 1));
}

GameObjectFilter HasComponentFilter(ComponentType type) {
    return GameObjectFilter(GameObjectFilter::Test::Component, unsigned(type));
}

GameObjectFilter HasModifierFilter() {
    return GameObjectFilter(GameObjectFilter::Test::Modifier);
}

GameObjectFilter GameObjectBreakableFilter() {
    return GameObjectFilter(GameObjectFilter::Test::Flag, GameObjectFlags::BREAKABLE);
}

GameObjectFilter GameObjectMatchableFilter() {
    return GameObjectFilter(GameObjectFilter::Test::Flag, GameObjectFlags::MATCHABLE);
}

GameObjectFilter ColorFilter(Color excluded) {
    return GameObjectFilter(GameObjectFilter::Test::OtherColor, unsigned(excluded));
}

GameObjectFilter CryoChamberFilter() {
    return GameObjectFilter(GameObjectFilter::Test::CryoChamber);
}

namespace BoardUtils {
namespace {

bool isTargetable(const GameObject& object) {
    return !object.empty() && !object.hasComponentOfType(ComponentType::MOLECULE) &&
           !object.hasComponentOfType(ComponentType::MORPH);
}

bool passes(const AbstractBoard& board, Cell cell, const Filters& filters) {
    return std::ranges::all_of(filters, [&](const GameObjectFilter& filter) {
        const GameObject* judged = board.getObject(cell, filter.layer());
        return judged && filter.apply(*judged);
    });
}

void highlight(const AbstractBoard& board, const GameObject* piece, Highlight how) {
    if (BoardStage* stage = board.context().stage; stage && piece) stage->highlight(piece->id(), how);
}

}  // namespace

ObjectList findGameObjects(const AbstractBoard& board, std::span<const int> blockerLayers,
                           const Filters& filters, int targetLayer) {
    std::uint32_t blockers = 0;
    for (const int layer : blockerLayers)
        if (layer >= 0 && layer < GameObjectType::NUM_OF_LAYER) blockers |= 1u << layer;

    ObjectList found;
    for (GameObject* object : board.objectsByColumn(targetLayer < 0 ? Layer::PIECES : targetLayer)) {
        if (!isTargetable(*object) || (board.layersAt(object->key()) & blockers)) continue;
        if (passes(board, object->cell(), filters)) found.push_back(object);
    }
    return found;
}

ObjectList findBareFruit(const AbstractBoard& board, int count) {
    constexpr int BUSHES[]{GameObjectType::getLayerIdFromType(GameObjectType::BUSH_BLOCKER)};
    ObjectList fruit = findGameObjects(board, BUSHES,
                                       {GameObjectMatchableFilter(), !HasModifierFilter(),
                                        GameObjectTypeFilter(GameObjectType::MATCH_OBJECT)});
    board.random().shuffle(fruit);
    fruit.truncate(count);
    return fruit;
}

void highlightCustomerOrder(AbstractBoard& board, const LevelRequirementDef& goal) {
    for (const GameObject* piece : board.objects())
        if (GameObjectUtil::matchesObject(goal, piece) && GameObjectUtil::canMeetObjective(*piece))
            highlight(board, piece, Highlight::CustomerOrder);
}

void highlightTutorialMatch(AbstractBoard& board, Cell cell) {
    highlight(board, board.getObject(cell), Highlight::Tutorial);
}

void stopHighlightTutorialMatch(AbstractBoard& board, Cell cell) {
    highlight(board, board.getObject(cell), Highlight::TutorialEnd);
}

}  // namespace BoardUtils
}  // namespace game
