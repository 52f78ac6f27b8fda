#include "board/model/GameObjectFactory.h"

#include "board/session/Board.h"

namespace game {
namespace {

[[noreturn]] void lacksDefinition(rt::Name type, Color color) {
    throw rt::LoadError("GameObjectConfig has no piece \"" + std::string(type) + "\" in the colour \"" +
                        std::string(nameOf(color)) + '"');
}

void addComponentIfAbsent(GameObject& piece, ComponentType type) {
    if (!piece.hasComponentOfType(type)) piece.addComponent(type);
}

}  // namespace

GameObject& GameObjectFactory::createModel(const CreateData& data) {
    const GameObjectDef* ofType = _board.config().anyDefinitionOf(data.type);
    if (!ofType) lacksDefinition(data.type, data.color);
    const Color color = chooseColor(*ofType, data.color);
    const GameObjectDef* definition = ofType->inColor[std::size_t(color)];
    if (!definition) lacksDefinition(data.type, color);
    if (data.type == GameObjectType::ROCKET && !_board.options().editor) ++_board.tally.totalMolotovs;

    GameObject& piece = _board._pool.create(_board, *definition);
    _board.stamp(piece, data.cell);
    piece.hasToken = checkSeasonalNarrativeToken(data.type);
    if (color != Color::NONE && color != Color::ANY && color != piece.color()) piece.setColor(color);
    for (ComponentMask mask = definition->componentMask; mask; mask &= mask - 1)
        addComponentIfAbsent(piece, ComponentType(std::countr_zero(mask)));
    piece.initializeComponentsFromData(data);
    if (const PieceClass* pieceClass = definition->pieceClass) {
        _board.noteBehavior(pieceClass);
        pieceClass->create(piece, data);
    }
    if (data.modifierType != ModifierType::NONE) piece.setModifier(data.modifierType, data.modifierData);
    if (data.data.given()) piece.setData(data.data);
    return piece;
}

GameObject& GameObjectFactory::clone(const GameObject& original) {
    GameObject& copy = createModel(original.getCreateData());
    for (int type = 0; type < COMPONENT_TYPE_COUNT; ++type) {
        if (original.hasComponentOfType(ComponentType(type))) addComponentIfAbsent(copy, ComponentType(type));
        copy.setActive(ComponentType(type), original.isActive(ComponentType(type)));
    }
    copy.state = original.state;
    return copy;
}

const GameObjectDef* GameObjectFactory::definitionForTypeAndColor(rt::Name type, Color color) const {
    return _board.config().definitionForTypeAndColor(type, color);
}

Color GameObjectFactory::chooseColor(const GameObjectDef& ofType, Color asked) {
    if (_board.options().editor) return asked == Color::NONE && ofType.isColored ? Color::ANY : asked;
    if (isRandom(asked)) return _board.colors().getRandomColor(asked);
    if (!ofType.isColored || (asked != Color::NONE && asked != Color::ANY)) return asked;
    if (asked == Color::ANY && ofType.type == GameObjectType::SNAIL_SHELL) return asked;
    return _board.colors().selectColor(_board.spawning.colors);
}

bool GameObjectFactory::checkSeasonalNarrativeToken(rt::Name type) const {
    TokenSource* tokens = _board.options().tokens;
    if (!tokens) return false;
    int carriers = 0;
    int withToken = 0;
    for (const GameObject* piece : _board.objects()) {
        if (!tokens->carriesTokens(piece->type())) continue;
        ++carriers;
        withToken += piece->hasToken;
    }
    return tokens->validateIfCanSpawnToken(type, carriers ? double(withToken) / carriers : 0);
}

namespace GameObjectComponentFactory {

void addMorphToObject(GameObject& piece, rt::Name morphType) {
    piece.removeComponentByType(ComponentType::MORPH);
    piece.addComponent(ComponentType::MORPH);
    piece.state.morphType = morphType;
}

void addBreakerToObject(GameObject& piece, BreakType shape, Color color, std::span<const rt::Name> morphTypes,
                        OldBreaker old) {
    ComponentState::Breaker& breaker = piece.state.breaker;
    if (old == OldBreaker::Replace || !piece.hasComponentOfType(ComponentType::BREAKER)) {
        piece.removeComponentByType(ComponentType::BREAKER);
        piece.addComponent(ComponentType::BREAKER);
        breaker.shapes.clear();
        breaker.morphTypes.clear();
        breaker.color = color;
    }
    breaker.shapes.push_back(shape);
    for (const rt::Name type : morphTypes) breaker.morphTypes.push_back(type);
}

}  // namespace GameObjectComponentFactory
}  // namespace game
