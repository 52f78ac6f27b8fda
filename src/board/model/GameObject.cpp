// The explode chain
//
// A piece is hit at most once in a pass. The hit goes to a cage or a chamber if there is one; otherwise it is
// counted, the piece's components act (this is where a bomb hits further pieces, so the chain is recursive),
// the goals count the piece, and the board lets its neighbours and the other layers of its cell feel the
// explosion. Only then does a piece that has no hits left leave its cell.
//
// All of that happens at once. The animation offset is only the time at which the player sees it. The
// exceptions are hits on cages, chambers and molecules, which really wait on the model's clock, so that a
// cage that is broken by one wave still shields its piece from that same wave.
#include "board/model/GameObject.h"

#include "board/match/MatchCombo.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"
#include "board/stage/Retiming.h"

#include <bit>

namespace game {
namespace {

constexpr ComponentMask ALWAYS_THERE =
    bitOf(ComponentType::LOCATION) | bitOf(ComponentType::ANIMATION) | bitOf(ComponentType::COLLECTIBLE);
constexpr ComponentMask WITH_HOOKS = (bitOf(ComponentType::SPRITE_CLASS) - 1) & ~ALWAYS_THERE;

std::uint8_t walledSidesOf(PieceData data) {
    const PieceData sides = data.isRecord() ? data["direction"] : data;
    unsigned walled = bitOf(directionNamed(sides.asName()));
    for (const PieceData& side : sides.items()) walled |= bitOf(directionNamed(side.asName()));
    return std::uint8_t(walled);
}

}  // namespace

GameObject::GameObject(Board& board, const GameObjectDef& definition, ObjectId id)
    : _board(&board), _definition(&definition), _id(id), _flags(definition.flags), _components(ALWAYS_THERE),
      _active(ALWAYS_THERE), _bornAfterSwap(board.swapCount()), _color(definition.color) {}

// `among` is read again for each component, as an earlier one may switch a later one on or off.
template <class Visit> void GameObject::forEachComponent(const ComponentMask& among, Visit visit) {
    for (ComponentMask ahead = WITH_HOOKS; among & ahead;) {
        const int next = std::countr_zero(among & ahead);
        ahead &= ~((ComponentMask(2) << next) - 1);
        if (const AbstractGameObjectComponent* component = componentOfType(ComponentType(next)))
            visit(*component);
    }
}

bool GameObject::spawned() const {
    return _bornAfterSwap == _board->swapCount();
}

void GameObject::initFromDef(const GameObjectDef& definition) {
    _definition = &definition;
    _color = definition.color;
    explodeNum = 0;
    setFlags(hasModifier() ? _flags : definition.flags);
}

void GameObject::setColor(Color color) {
    if (const GameObjectDef* inColor = _definition->inColor[std::size_t(color)]) _definition = inColor;
    _color = color;
    _board->refreshMatchColor(*this);
}

void GameObject::setData(PieceData data) {
    _data = data;
    if (boardLayer() == Layer::WALLS) walledSides = walledSidesOf(data);
    forEachComponent(_components, [&](const auto& component) { component.setData(*this, data); });
    if (_definition->pieceClass) _definition->pieceClass->setData(*this, data);
}

void GameObject::setFlags(unsigned flags) {
    _flags = flags;
    _board->refreshMatchColor(*this);
}

bool GameObject::canKillBreaker(BreakBy cause) const {
    if (!hasComponentOfType(ComponentType::KILL_BREAKER)) return false;
    return cause == BreakBy::Booster ? settings().killBreaker.booster : settings().killBreaker.standard;
}

// ---- where it is ----

bool GameObject::isAdjacentTo(const GameObject& other) const {
    return &other != this && cell().stepsTo(other.cell()) <= 1;
}

void GameObject::setPosition(Cell to) {
    const Cell from = cell();
    _board->lift(*this);
    _board->stamp(*this, to);
    forEachComponent(_components, [&](const auto& component) { component.onMoved(*this, from); });
}

void GameObject::removeReference() {
    _board->lift(*this);
    _board->_untidy = true;
}

void GameObject::dispose() {
    if (_disposed) return;
    removeReference();
    _disposed = true;
    if (_definition->pieceClass) _definition->pieceClass->dispose(*this);
}

// ---- components ----

void GameObject::addComponent(ComponentType type) {
    if (hasComponentOfType(type)) rt::broken("Game object already has a component of type ", nameOf(type));
    _components |= bitOf(type);
    _active |= bitOf(type);
    _board->_usedComponents |= bitOf(type);
    if (bitOf(type) & WITH_HOOKS) _board->noteBehavior(componentOfType(type));
}

void GameObject::removeComponentByType(ComponentType type) {
    _components &= ~bitOf(type);
    _active &= ~bitOf(type);
}

void GameObject::setActive(ComponentType type, bool active) {
    _active = active ? _active | (_components & bitOf(type)) : _active & ~bitOf(type);
}

void GameObject::initializeComponentsFromData(const CreateData& data) {
    forEachComponent(_components, [&](const auto& component) { component.initializeFromData(*this, data); });
}

void GameObject::explodeComponents() {
    forEachComponent(_active, [this](const auto& component) { component.explode(*this, _explodeSource); });
}

void GameObject::runPostMoveFX() {
    forEachComponent(_active, [this](const auto& component) { component.postMoveFX(*this); });
    if (_board->context().stage && settings().showsAfterMove)
        _board->show(0, happened::Acted{_id, happened::Acted::SeesMoveEnd});
}

void GameObject::hear(Moment moment) {
    const auto tell = [&](const PieceBehavior& behavior) {
        if (behavior.listens() && !_disposed) behavior.hear(*this, moment);
    };
    if (hasModifier()) tell(modifierOfType(modifier.type));
    forEachComponent(_active, tell);
    if (_definition->pieceClass) tell(*_definition->pieceClass);
}

// ---- modifier ----

void GameObject::setModifier(ModifierType type, PieceData data) {
    if (type == ModifierType::NONE) return removeModifier();
    const GameObjectDef* definition = _board->config().definition(nameOf(type));
    if (!definition)
        throw rt::LoadError(std::string("GameObjectConfig lacks the modifier ") + nameOf(type).text());
    modifier = {.type = type, .data = data};
    setFlags(definition->flags);
    _board->noteBehavior(&modifierOfType(type));
    modifierOfType(type).attach(*this);
}

void GameObject::removeModifier() {
    modifier = {};
    setFlags(_definition->flags);
}

void GameObject::setModifierFlags(unsigned flags) {
    if (hasModifier()) setFlags(flags);
}

void GameObject::explodeModifier() {
    if (!hasModifier() || _disposed) return;
    const ModifierType type = modifier.type;
    modifierOfType(type).explode(*this);
    _board->show(_animationOffset, happened::ModifierHit{look(), type});
}

int GameObject::getModifierLayer() const {
    return hasModifier(ModifierType::CAGE) ? modifier.explodeNum - modifier.explodeCount : 0;
}

int GameObject::getMatchMultiplier() const {
    return hasModifier() ? modifierOfType(modifier.type).getMatchMultiplier() : 1;
}

double GameObject::getModifiedScoreIncentive() const {
    return hasModifier() ? modifierOfType(modifier.type).getScoreIncentive() : 0;
}

double GameObject::getAdjacentScoreIncentive(const LevelRequirementDef& goal) const {
    return hasModifier() ? modifierOfType(modifier.type).getAdjacentScoreIncentive(goal) : 0;
}

// ---- the explode chain ----

void GameObject::explode(double animationOffset, GameObject* explodeSource, rt::Name source) {
    if (_disposed) return;
    const Hit hit{animationOffset, explodeSource, source};
    if (_definition->pieceClass) return _definition->pieceClass->explode(*this, hit);
    takeHit(hit);
}

void GameObject::takeHit(const Hit& hit) {
    setAnimationOffset(hit.animationOffset);
    if (hasComponentOfType(ComponentType::MOLECULE)) {
        return runAtTimeOf(hit, [this] {
            if (hasComponentOfType(ComponentType::MOLECULE)) doExplode();
        });
    }
    if (exploded) return bringHitsForward(_board->context(), cell(), hit.animationOffset);
    if (passHitToModifier(hit)) return;

    setExplodeSource(hit.explodeSource);
    exploded = true;
    ++explodeCount;
    carryOutHit(switchDirection(hit.source));
}

void GameObject::forceExplode(double animationOffset, GameObject* explodeSource, rt::Name source) {
    if (_disposed) return;
    setExplodeSource(explodeSource);
    setAnimationOffset(animationOffset);
    explodeCount = explodeNum + 1;
    if (!std::exchange(exploded, true)) carryOutHit(source);
}

void GameObject::carryOutHit(rt::Name source) {
    doExplode(source);
    doViewExplode();
    _board->bus().send(&BoardListener::onCountExplosion, *this);
}

template <class Call> void GameObject::runAtTimeOf(const Hit& hit, Call call) {
    if (hit.animationOffset <= _board->clock().now()) return call();
    _board->clock().at(hit.animationOffset, [this, call] {
        if (!_disposed) call();
    });
}

bool GameObject::passHitToModifier(const Hit& hit) {
    if (!hasModifier(ModifierType::CAGE) && !hasModifier(ModifierType::CRYO_CHAMBER)) return false;
    if (ignoresHit(hit.source)) return true;
    exploded = true;
    runAtTimeOf(hit, [this] { explodeModifier(); });
    return true;
}

bool GameObject::ignoresHit(rt::Name source) const {
    if (!hasModifier(ModifierType::CRYO_CHAMBER) || breakable()) return false;
    return source != ExplodeSource::SINGLE_BLOCK_BREAKER && source != GameObjectType::PATH_CHARACTER;
}

// A line breaker that is hit along its own line would have nothing left to break, so it turns.
rt::Name GameObject::switchDirection(rt::Name source) {
    using GameObjectType::COLUMN_BREAKER, GameObjectType::ROW_BREAKER;
    if (!is(source) || (source != ROW_BREAKER && source != COLUMN_BREAKER)) return source;
    if (!_board->config().features().powerup_direction_change) return source;

    const rt::Name turned = source == ROW_BREAKER ? COLUMN_BREAKER : ROW_BREAKER;
    const GameObjectDef* definition = _board->config().definitionForTypeAndColor(turned, _color);
    if (!definition) return source;
    initFromDef(*definition);
    initializeComponentsFromData({.type = turned, .color = _color, .cell = cell()});
    showChange(_animationOffset);
    return turned;
}

void GameObject::doExplode(rt::Name source) {
    if (_definition->pieceClass) return _definition->pieceClass->doExplode(*this, source);
    applyHit(source);
}

void GameObject::applyHit(rt::Name source) {
    if (hasComponentOfType(ComponentType::MOLECULE)) {
        return componentOfType(ComponentType::MOLECULE)->explode(*this, _explodeSource);
    }
    if (hasModifier() && checkFlag(GameObjectFlags::EXPLODABLE)) {
        explodeModifier();
        if (!explodeCreatedPowerup) return;
    }
    explodeComponents();
    if (!doubleEffect && GameObjectUtil::standsOnDoubler(*this)) {
        doubleEffect = true;
        multiplier *= 2;
    }
    _board->objectiveManager().updateGoal(*this);
    if (!_disposed) _board->applyExplosion(*this, source);
}

void GameObject::doViewExplode() {
    if (_definition->pieceClass) return _definition->pieceClass->doViewExplode(*this);
    finishHit();
}

void GameObject::finishHit() {
    const bool gone = explodeCount > explodeNum;
    if (gone) removeReference();
    if (!_board->context().stage) return;

    const bool fires = isActive(ComponentType::BREAKER) && !state.breaker.shapes.empty();
    const GameObject* special = matchCombo ? matchCombo->created : nullptr;
    _board->show(_animationOffset,
                 happened::Hit{
                     .piece = look(),
                     .gone = gone,
                     .playEffect = playExplodeEffect,
                     .fromMatch = explodeFromDirectMatch,
                     .multiplier = multiplier,
                     .doubled = doubleEffect,
                     .shape = fires ? state.breaker.shapes.front() : BreakType::DEFAULT,
                     .morphType = hasComponentOfType(ComponentType::MORPH) ? state.morphType : rt::Name(),
                     .mergesInto = special ? special->id() : ObjectId(),
                     .mergeCell = special ? special->cell() : Cell(),
                 });
}

void GameObject::onExplode(GameObject& source) {
    if (_disposed) return;
    if (_definition->pieceClass) return _definition->pieceClass->onExplode(*this, source);
    feelExplosion(source);
}

void GameObject::feelExplosion(GameObject& source) {
    const bool hasMolecule = hasComponentOfType(ComponentType::MOLECULE);
    if (hasModifier() && !hasMolecule && !letsExplosionThrough(source)) return;

    const ComponentMask molecule = bitOf(ComponentType::MOLECULE);
    setExplodeSource(&source);
    forEachComponent(hasMolecule ? molecule : _active,
                     [&](const auto& component) { component.onExplode(*this, source); });
    _explodeSource = nullptr;
    if (isActive(ComponentType::BULGE_EFFECT) && !hasMolecule && !source.is(GameObjectType::SUGAR))
        _board->show(source.animationOffset(), happened::Acted{_id, happened::Acted::FeelsBlast});
}

bool GameObject::letsExplosionThrough(GameObject& source) {
    const ModifierType type = modifier.type;
    if (checkFlag(GameObjectFlags::EXPLODABLE)) {
        modifierOfType(type).onExplode(*this, source);
        return explodeCreatedPowerup;
    }
    if (type != ModifierType::CAGE || !isNearbyExplosion(source) || source.explodeFromSpecialCombo)
        return true;
    explodeModifier();
    return false;
}

void GameObject::onNeighborExploded(GameObject& source, rt::Name sourceId) {
    if (_definition->pieceClass) return _definition->pieceClass->onNeighborExploded(*this, source, sourceId);
    feelNeighbor(source, sourceId);
}

// A piece in a cryo chamber feels nothing from other layers, and ignores most special pieces.
void GameObject::feelNeighbor(GameObject& source, rt::Name sourceId) {
    using namespace GameObjectType;
    static constexpr std::array BREAKERS{COLUMN_BREAKER,         ROW_BREAKER, BOMB_BREAKER, X_BREAKER,
                                         ExplodeSource::SCATTER, BUTTERFLY};
    if (hasModifier(ModifierType::CRYO_CHAMBER) &&
        (std::ranges::count(BREAKERS, sourceId) || source.boardLayer() != boardLayer()))
        return;
    onExplode(source);
}

bool GameObject::isNearbyExplosion(const GameObject& other) const {
    return other.explodeFromDirectMatch && other.matchable() && isAdjacentTo(other);
}

void GameObject::onAnimationComplete() {
    exploded = explodeFromDirectMatch = explodeFromSpecialCombo = explodeCreatedPowerup = false;
    playExplodeEffect = true;
    explodeFromPowerup = {};
    matchCombo = nullptr;
    _explodeSource = nullptr;
    _animationOffset = 0;
    if (_definition->pieceClass) _definition->pieceClass->onAnimationComplete(*this);
}

void GameObject::setAnimationOffset(double offset) {
    offset = std::max(offset, _board->clock().now());
    if (_animationOffset == 0 || (offset > 0 && offset < _animationOffset)) _animationOffset = offset;
    _board->_untidy = true;
}

void GameObject::setExplodeSource(GameObject* source) {
    if (!_explodeSource) _explodeSource = source;
}

// ---- for the stage and the editor ----

PieceLook GameObject::look() const {
    return {
        .id = _id,
        .definition = _definition,
        .cell = cell(),
        .color = _color,
        .modifier = modifier.type,
        .modifierOpen = modifier.open,
        .hasToken = hasToken,
        .variant = state.variant,
        .layerCount = layerCount(),
        .modifierLayer = getModifierLayer(),
        .explodeCount = explodeCount,
        .moleculeState = hasComponentOfType(ComponentType::MOLECULE) ? state.molecule.moleculeState : 0,
        .facing = state.snail.facing,
        .ignoreFirstAnimation = state.ignoreFirstAnimation,
        .convertedPiece = state.molecule.convertedPiece,
        .components = _components,
        .activeComponents = _active,
        .data = _data,
    };
}

void GameObject::showChange(double time) const {
    _board->show(time, happened::Changed{look()});
}

rt::Name GameObject::textureName(int forcedLayer) const {
    return _definition->textureName(forcedLayer >= 0 ? forcedLayer : layerCount());
}

rt::Name GameObject::getCollectGoalTarget() const {
    const rt::Name ofModifier =
        hasModifier() ? modifierOfType(modifier.type).getCollectGoalTarget() : rt::Name();
    return ofModifier.empty() ? textureName(0) : ofModifier;
}

CreateData GameObject::getCreateData() const {
    return {.type = type(),
            .color = _color,
            .cell = cell(),
            .data = _data,
            .modifierType = modifier.type,
            .modifierData = modifier.data};
}

// ---- what the hooks do unless they are overridden ----

void AbstractGameObjectModifier::explode(GameObject& piece) const {
    piece.removeModifier();
}

void PieceClass::explode(GameObject& piece, const Hit& hit) const {
    piece.takeHit(hit);
}

void PieceClass::doExplode(GameObject& piece, rt::Name source) const {
    piece.applyHit(source);
}

void PieceClass::doViewExplode(GameObject& piece) const {
    piece.finishHit();
}

void PieceClass::onExplode(GameObject& piece, GameObject& source) const {
    piece.feelExplosion(source);
}

void PieceClass::onNeighborExploded(GameObject& piece, GameObject& source, rt::Name sourceId) const {
    piece.feelNeighbor(source, sourceId);
}

}  // namespace game
