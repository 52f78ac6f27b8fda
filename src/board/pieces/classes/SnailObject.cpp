#include "board/pieces/classes/SnailObject.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/pieces/managers/SnailMatchManager.h"
#include "board/session/Board.h"

namespace game {
namespace {

using GameObjectType::SNAIL_BODY;
using GameObjectType::SNAIL_HEAD;
using GameObjectType::SNAIL_TAIL;

constexpr double CHAIN_INTERVAL = 0.1;
constexpr double HEALS_AFTER = 0.2;
constexpr int TRACKS = GameObjectType::getLayerIdFromType(GameObjectType::CONVEYOR_BELT);
constexpr int SNAIL_BLOCKERS = GameObjectType::getLayerIdFromType(GameObjectType::SNAIL_BLOCKER);
constexpr rt::Name SPLAT[]{"snailsplat_glow", "snailsplat_set", "snailsplat_splat", "snailsplat_layer",
                           "snailsplat_layer2"};
constexpr rt::Name SLIME[]{"SlimeSnailWalking", "Bubble"};

// ---- the chain ----

template <class Fits> GameObject* findPartOfSnail(const GameObject& part, Fits fits) {
    for (GameObject* other : part.board().objects())
        if (other->numericId == part.numericId && SnailObject::isSnail(*other) && fits(*other)) return other;
    return nullptr;
}

GameObject* partAt(const GameObject& part, int place) {
    return findPartOfSnail(part, [&](const GameObject& other) { return other.state.snail.place == place; });
}

GameObject* nextBodyPart(const GameObject& part) {  // towards the head
    return partAt(part, part.state.snail.place + 1);
}

GameObject* lastBodyPart(const GameObject& part) {  // towards the tail
    return partAt(part, part.state.snail.place - 1);
}

GameObject* headOf(const GameObject& part) {
    return findPartOfSnail(part, [](const GameObject& other) { return other.is(SNAIL_HEAD); });
}

ObjectList partsBehind(const GameObject& part) {
    ObjectList parts;
    for (GameObject* behind = lastBodyPart(part); behind && !parts.full(); behind = lastBodyPart(*behind))
        parts.push_back(behind);
    return parts;
}

// The picture of a part depends on the sides on which the snail continues.
void showJoints(GameObject& part) {
    part.state.variant = 0;
    for (const GameObject* neighbor : {nextBodyPart(part), lastBodyPart(part)})
        if (neighbor) part.state.variant |= bitOf(getDirectionFromAdjacent(part.cell(), neighbor->cell()));
    if (const GameObject* behind = lastBodyPart(part); behind && part.is(SNAIL_HEAD))
        part.state.snail.facing = getDirectionFromAdjacent(behind->cell(), part.cell());
    part.showChange();
}

GameObject& createPartLike(const GameObject& model, rt::Name type) {
    GameObject& part =
        model.board().factory().createModel({.type = type, .color = Color::ANY, .cell = model.cell()});
    if (type != SNAIL_HEAD) part.numericId = model.numericId;
    part.state.snail.place = model.state.snail.place;
    return part;
}

// ---- crawling ----

bool isFood(const GameObject* piece) {
    return piece && (piece->is(GameObjectType::MATCH_OBJECT) || piece->is(GameObjectType::PATH_GEMS));
}

bool canBeEaten(const Board& board, Cell cell) {
    const GameObject* track = board.getObject(cell, TRACKS);
    if (track && (track->is(GameObjectType::CONVEYOR_BELT) || track->is(GameObjectType::SPRING)))
        return false;
    const GameObject* blocker = board.getObject(cell, SNAIL_BLOCKERS);
    if (board.getObject(cell, Layer::WALLS) || (blocker && blocker->is(GameObjectType::SNAIL_BLOCKER)))
        return false;

    const GameObject* piece = board.getObject(cell);
    return isFood(piece) && !piece->hasComponentOfType(ComponentType::MOLECULE) &&
           !piece->hasModifier(ModifierType::CRYO_CHAMBER);
}

void moveSnailHead(GameObject& head, Cell to) {
    Board& board = head.board();
    GameObject& segment = createPartLike(head, lastBodyPart(head) ? SNAIL_BODY : SNAIL_TAIL);
    board.removeObject(*board.getObject(to));
    head.state.variant = bitOf(getDirectionFromAdjacent(to, head.cell()));  // it turns before it crawls
    head.state.snail.facing = getDirectionFromAdjacent(head.cell(), to);
    head.state.snail.initialDirectionPicked = false;
    head.showChange();
    ObjectBreakerUtil::moveObjectTo(head, to);
    ++head.state.snail.place;
    board.addObject(segment);
    showJoints(segment);
    for (const rt::Name preset : SLIME) board.show(0, happened::Effect{preset, to});
    board.show(0, happened::Sound{"hm_snail_grow"});
}

Direction setNewPosition(const GameObject& head) {
    FixedList<Direction, SIDES.size()> possibleDirections;
    for (const Direction side : SIDES)
        if (canBeEaten(head.board(), head.cell().towards(side))) possibleDirections.push_back(side);
    return possibleDirections.empty() ? Direction::NONE : head.board().random().pick(possibleDirections);
}

void moveToPosition(GameObject& head) {
    if (head.board().options().editor) return;
    const ComponentState::Snail& snail = head.state.snail;
    const Cell to = head.cell().towards(snail.initialDirectionPicked ? snail.facing : setNewPosition(head));
    if (isFood(head.board().getObject(to))) moveSnailHead(head, to);
}

// ---- being cut ----

void replacePart(GameObject& old, rt::Name type) {
    GameObject& part = createPartLike(old, type);
    if (type == SNAIL_HEAD) {
        part.state.snail.stunned = true;
        for (GameObject* behind : partsBehind(old)) behind->numericId = part.numericId;
    }
    old.state.snail.falling = true;
    old.forceExplode(0, nullptr, SNAIL_HEAD);
    if (old.isOnBoard()) old.board().removeObject(old);
    old.board().addObject(part);
    showJoints(part);
}

// A neighbour in the chain is gone: the part becomes a head or a tail, as needed.
void changePart(GameObject& part) {
    if (!part.isOnBoard() || part.state.snail.falling) return;
    if (part.is(SNAIL_HEAD))
        showJoints(part);
    else if (!nextBodyPart(part))
        replacePart(part, SNAIL_HEAD);
    else if (part.is(SNAIL_BODY) && !lastBodyPart(part))
        replacePart(part, SNAIL_TAIL);
}

}  // namespace

bool SnailObject::isSnail(const GameObject& piece) {
    return piece.definition().pieceClass &&
           (piece.is(SNAIL_HEAD) || piece.is(SNAIL_BODY) || piece.is(SNAIL_TAIL));
}

bool SnailObject::isLong(const GameObject& piece) {
    return isSnail(piece) && (nextBodyPart(piece) || lastBodyPart(piece));
}

// The data is the number of a record in the level's data, which may set the snail's layers.
void SnailObject::setData(GameObject& part, PieceData data) const {
    if (data.asInt() < 0) return;
    const PieceData layer = part.board().level().extraData(SNAIL_HEAD, data.asInt(), "layer")["layer"];
    if (layer.given()) part.explodeCount = std::max(0, part.explodeNum - std::max(0, layer.asInt()));
}

void SnailObject::doExplode(GameObject& part, rt::Name source) const {
    if (!part.board().options().editor) PieceClass::doExplode(part, source);
}

void SnailObject::doViewExplode(GameObject& part) const {
    PieceClass::doViewExplode(part);
    for (const rt::Name preset : SPLAT)
        part.board().show(part.animationOffset(), happened::Effect{preset, part.cell()});
    part.board().show(part.animationOffset(), happened::Sound{"hm_snail_death"});
}

void SnailObject::onNeighborExploded(GameObject& part, GameObject& source, rt::Name sourceId) const {
    if (sourceId == GameObjectType::ROW_BREAKER || sourceId == GameObjectType::COLUMN_BREAKER) return;
    SnailMatchManager::of(part.board()).addSnailObject(part, source);
}

// With nothing to eat, the head faces a random side, and waits for food there.
void SnailHeadObject::pickInitialDirection(GameObject& head) {
    const Direction side = setNewPosition(head);
    head.state.snail.facing = side != Direction::NONE ? side : head.board().random().pick(SIDES);
    head.state.snail.initialDirectionPicked = true;
}

void SnailHeadObject::create(GameObject& head, const CreateData&) const {
    head.numericId = head.board().newNumericId();
}

void SnailHeadObject::explode(GameObject& head, const Hit& hit) const {
    if (!head.isOnBoard()) return;
    PieceClass::explode(head, hit);
    if (head.isOnBoard()) return;

    head.board().removeSpecialObject(head);
    double time = ObjectBreakerUtil::hitTime(head);
    for (GameObject* part : partsBehind(head)) {
        part->state.snail.falling = true;
        time += CHAIN_INTERVAL;
        head.board().clock().at(time, [part, time] { part->forceExplode(time, nullptr, SNAIL_HEAD); });
    }
}

void SnailHeadObject::hear(GameObject& head, Moment moment) const {
    ComponentState::Snail& snail = head.state.snail;
    if (moment == Moment::Swap) snail.swapSeen = true;
    if (moment != Moment::ReduceComplete) return;
    const bool hasTurn = std::exchange(snail.swapSeen, false);
    const bool stunned = std::exchange(snail.stunned, false);
    if (hasTurn && !stunned) moveToPosition(head);
}

void SnailBodyObject::explode(GameObject& part, const Hit& hit) const {
    const bool falling = part.state.snail.falling;
    if (!part.isOnBoard() || (falling && hit.source != SNAIL_HEAD)) return;
    PieceClass::explode(part, hit);
    if (falling || part.isOnBoard()) return;

    if (GameObject* head = headOf(part)) head->state.snail.stunned = true;
    for (GameObject* neighbor : {nextBodyPart(part), lastBodyPart(part)})
        if (neighbor)
            part.board().clock().at(ObjectBreakerUtil::hitTime(part) + HEALS_AFTER,
                                    [neighbor] { changePart(*neighbor); });
}

// If the snail has no head any more, this part breaks too.
void SnailBodyObject::hear(GameObject& part, Moment moment) const {
    if (moment != Moment::ReduceComplete || headOf(part)) return;
    part.state.snail.falling = true;
    part.forceExplode(0, nullptr, SNAIL_HEAD);
    part.board().resettle();
}

}  // namespace game
