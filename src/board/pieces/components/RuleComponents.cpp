#include "board/pieces/components/RuleComponents.h"

#include "board/model/GameObjectUtil.h"
#include "board/pieces/components/CollectibleComponent.h"
#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/pieces/managers/CreepManager.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr int MAX_LAYERS = 1000;

void setLayersLeft(GameObject& piece, PieceData data) {
    piece.explodeCount = piece.explodeNum - std::clamp(data.asInt(), 0, MAX_LAYERS);
}

bool isUsedUp(const GameObject& piece) {
    return piece.explodeCount > piece.explodeNum;
}

Controller controllerNamed(rt::Name name) {
    if (name == rt::Name("user")) return Controller::User;
    return name == rt::Name("boss") ? Controller::Boss : Controller::Nobody;
}

}  // namespace

// ---- clearable, obstruction, layered ----

void ClearableComponent::onExplode(GameObject& tile, GameObject& source) const {
    if (&source == &tile || source.cell() != tile.cell() || tile.exploded) return;
    if (source.matchable() || GameObjectUtil::isPowerup(source))
        tile.explode(source.animationOffset(), &source);
}

void ObstructionComponent::explode(GameObject& cover, GameObject*) const {
    if (!isUsedUp(cover)) return;
    CollectionTargetComponent::onIceRemoved(cover);
    cover.board().bus().send(&BoardListener::onObstructionRemoved, cover);
}

void LayeredComponent::initializeFromData(GameObject& piece, const CreateData&) const {
    piece.explodeNum = piece.settings().layered.explodeNum;
    piece.explodeCount = piece.settings().layered.explodeCount;
}

void LayeredComponent::setData(GameObject& piece, PieceData data) const {
    setLayersLeft(piece, data);
}

void LayeredComponent::explode(GameObject& piece, GameObject*) const {
    if (piece.settings().layered.repeatable && isUsedUp(piece)) piece.explodeCount = 0;
}

// ---- proximity ----

void ProximityExplodeComponent::onExplode(GameObject& piece, GameObject& source) const {
    if (&source == &piece || !piece.isNearbyExplosion(source)) return;
    if (piece.settings().proximityExplode.force)
        piece.forceExplode(source.animationOffset(), &source, ExplodeSource::PROXIMITY_EXPLODE);
    else
        piece.explode(source.animationOffset(), &source, ExplodeSource::PROXIMITY_EXPLODE);
}

// With `force`, a hit by a special piece breaks all layers at once.
void ProximityExplodeComponent::explode(GameObject& piece, GameObject*) const {
    if (piece.settings().proximityExplode.force && !piece.explodeFromPowerup.empty())
        piece.explodeCount = std::max(piece.explodeCount, piece.explodeNum + 1);
}

// ---- countdown ----

void CountdownComponent::initializeFromData(GameObject& piece, const CreateData&) const {
    const ComponentSettings::Countdown& settings = piece.settings().countdown;
    piece.explodeNum = settings.explodeNum;
    if (settings.activates) piece.setActive(*settings.activates, false);
}

void CountdownComponent::setData(GameObject& piece, PieceData data) const {
    setLayersLeft(piece, data);
}

// A fruit that goes bad has layers only to count down. If it is matched in time, it breaks at the first hit.
void CountdownComponent::explode(GameObject& piece, GameObject*) const {
    if (piece.matchable()) piece.explodeCount = std::max(piece.explodeCount, piece.explodeNum + 1);
}

void CountdownComponent::postMoveFX(GameObject& piece) const {
    if (piece.spawned() || piece.hasModifier(ModifierType::CAGE)) return;
    const ComponentSettings::Countdown& settings = piece.settings().countdown;
    Board& board = piece.board();

    const int step = piece.explodeCount++;
    if (step >= 0 && step < std::ssize(settings.explodeParticle))
        board.show(0, happened::Effect{settings.explodeParticle[step], piece.cell()});
    piece.showChange();
    if (!isUsedUp(piece)) return;

    if (settings.activates && piece.hasComponentOfType(*settings.activates))
        piece.setActive(*settings.activates, true);
    CollectibleComponent::markCollected(piece);
    board.boardReducer().explodeOnNextReduce.push_back(piece.id());
}

// ---- goal threshold ----

void GoalThresholdComponent::hear(GameObject& piece, Moment moment) const {
    const ComponentSettings::GoalThreshold& settings = piece.settings().goalThreshold;
    const auto isNearlyReached = [&](const LevelRequirementDef& goal) {
        return goal.object_type == settings.objectType && goal.left() <= settings.limit;
    };
    if (moment != Moment::FinalizeMove || std::ranges::none_of(piece.board().goals, isNearlyReached)) return;

    for (const auto& [type, data] : settings.actions) {
        if (piece.hasComponentOfType(type)) continue;
        piece.addComponent(type);
        if (const AbstractGameObjectComponent* component = componentOfType(type))
            component->initializeFromData(piece,
                                          {.type = piece.type(), .cell = piece.cell(), .record = data});
    }
    piece.setActive(ComponentType::GOAL_THRESHOLD, false);
    piece.showChange();
}

// ---- controllable ----

Controller ControllableComponent::initialData(const GameObject& tile) {
    return controllerNamed(tile.data().asName());
}

Controller ControllableComponent::controlledBy(const GameObject& tile) {
    return tile.hasComponentOfType(ComponentType::CONTROLLABLE) ? Controller(tile.state.variant)
                                                                : Controller::Nobody;
}

void ControllableComponent::update(GameObject& tile, Controller controller, double time) {
    tile.state.variant = std::uint8_t(controller);
    tile.showChange(time);
}

void ControllableComponent::setData(GameObject& tile, PieceData data) const {
    tile.state.variant = std::uint8_t(controllerNamed(data.asName()));
}

void ControllableComponent::explode(GameObject& tile, GameObject*) const {
    tile.explodeCount = 0;
    tile.exploded = false;
}

// ---- creep ----

void CreepComponent::explode(GameObject& piece, GameObject*) const {
    CreepManager::of(piece.board()).setBroken(piece);
}

}  // namespace game
