#include "board/model/AbstractBoard.h"

namespace game {
namespace {

bool isSpecialType(const GameObject& object) {
    return object.is(GameObjectType::SNAIL_HEAD) || object.is(GameObjectType::SNAIL_TAIL);
}

}  // namespace

AbstractBoard::AbstractBoard(BoardContext& context) : _context(context) {
    explodeQueue.reserve(16 * MAX_CELLS);
    _specialObjects.reserve(MAX_CELLS);
}

void AbstractBoard::setLevel(std::shared_ptr<const LevelPlan> level) {
    clear();
    _level = std::move(level);
    _width = _level ? _level->width : 0;
    _height = _level ? _level->height : 0;
    _lastMoveId = 0;
    _lastNumericId = 0;
    paused = false;
}

// ---- looking ----

GameObject* AbstractBoard::getObjectByType(rt::Name type) const {
    for (GameObject* piece : objects())
        if (piece->is(type)) return piece;
    return nullptr;
}

ObjectList AbstractBoard::objects(int layer) const {
    ObjectList found;
    if (!usesLayer(layer)) return found;
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
            if (GameObject* object = getObjectByKey(getKey(x, y), layer)) found.push_back(object);
    return found;
}

ObjectList AbstractBoard::objectsByColumn(int layer) const {
    ObjectList found;
    if (!usesLayer(layer)) return found;
    for (int x = 0; x < _width; ++x)
        for (int y = 0; y < _height; ++y)
            if (GameObject* object = getObjectByKey(getKey(x, y), layer)) found.push_back(object);
    return found;
}

bool AbstractBoard::isHole(Cell cell) const {
    const GameObject* piece = getObject(cell);
    return !contains(cell) || (piece && piece->isHole());
}

// ---- the one place where a cell is written ----

void AbstractBoard::store(int layer, int key, GameObject* object) {
    GameObject*& entry = _layers[layer][key];
    if (entry && object && entry != object) _untidy = true;
    if (layer == Layer::PIECES) {
        _pieceCount += (object != nullptr) - (entry != nullptr);
        _matchColors[key] = object && object->matchable() ? std::uint8_t(object->color()) + 1 : 0;
    }
    if (entry) entry->_onBoard = false;
    if (object) object->_onBoard = true;
    entry = object;
    const std::uint32_t bit = 1u << layer;
    _layersAt[key] = object ? _layersAt[key] | bit : _layersAt[key] & ~bit;
    _usedLayers |= bit;
}

void AbstractBoard::refreshMatchColor(const GameObject& object) {
    if (object.isOnBoard()) place(*getObjectByKey(object.key(), object.boardLayer()));
}

void AbstractBoard::stamp(GameObject& object, Cell cell) {
    object._location = {cell, ++_lastMoveId};
}

void AbstractBoard::lift(const GameObject& object) {
    if (object.isOnBoard()) store(object.boardLayer(), object.key(), nullptr);
}

void AbstractBoard::noteBehavior(const PieceBehavior* behavior) {
    if (behavior && behavior->listens()) _hasListeningPieces = true;
}

// ---- changing ----

void AbstractBoard::place(GameObject& object) {
    rt::require(contains(object.cell()) && object.hasLocation(),
                "a piece is placed off the board, or too late");
    store(object.boardLayer(), object.key(), &object);
}

void AbstractBoard::enter(GameObject& object, double time) {
    const GameObject* occupant = getObject(object.cell(), object.boardLayer());
    if (occupant && occupant != &object) show(time, happened::Removed{occupant->id()});
    place(object);
    welcome(object);
}

void AbstractBoard::welcome(GameObject& object) {
    if (const PieceClass* pieceClass = object.definition().pieceClass) pieceClass->onAddedToBoard(object);
    if (isSpecialType(object) && !std::ranges::count(_specialObjects, object.id()))
        _specialObjects.push_back(object.id());
}

void AbstractBoard::addObject(GameObject& object, const Arrival& arrival, double time) {
    enter(object, time);
    if (_context.stage) show(time, happened::Added{object.look(), arrival});
}

void AbstractBoard::removeObject(GameObject& object, double time) {
    if (!object.hasLocation()) return;
    show(time, happened::Removed{object.id()});
    object.dispose();
}

void AbstractBoard::morphObject(GameObject& oldObject, GameObject& newObject, MorphEffect effect) {
    if (!oldObject.hasLocation()) return reportFault("oldObject doesn't exist in morphObject, morph failed");
    if (!newObject.hasLocation()) return reportFault("newObject doesn't exist in morphObject, morph failed");
    newObject.setPosition(oldObject.cell());
    oldObject.removeReference();
    enter(newObject, 0);
    if (_context.stage) show(0, happened::Morphed{oldObject.id(), newObject.look(), effect});
}

void AbstractBoard::moveObject(GameObject& object, Cell to) {
    object.setPosition(to);
    place(object);
}

void AbstractBoard::dropObject(GameObject& object, Cell to) {
    lift(object);
    stamp(object, to);
    place(object);
}

void AbstractBoard::exchange(GameObject& first, GameObject& second) {
    const Cell wasFirst = first.cell();
    lift(second);
    dropObject(first, second.cell());
    dropObject(second, wasFirst);
}

void AbstractBoard::clear(std::span<const rt::Name> typesToExclude) {
    bool anyKept = false;
    _pool.sweep([&](GameObject& object) {
        const bool kept = object.isOnBoard() && std::ranges::count(typesToExclude, object.type());
        if (!kept) lift(object);
        anyKept = anyKept || kept;
        return kept;
    });
    explodeQueue.clear();
    _untidy = false;
    initPortals();
    initSpawners();
    if (anyKept) return;
    _specialObjects.clear();
    _usedLayers = 0;
    _usedComponents = 0;
    _hasListeningPieces = false;
}

void AbstractBoard::tidyUpAfterPass() {
    _pool.sweep([](GameObject& object) {
        if (!object.isOnBoard()) {
            object.dispose();
            return false;
        }
        object.onAnimationComplete();
        return true;
    });
    std::erase_if(_specialObjects, [this](ObjectId id) { return !find(id); });
    _untidy = false;
}

// ---- snails ----

ObjectList AbstractBoard::specialObjects(rt::Name type) const {
    ObjectList found;
    for (const ObjectId id : _specialObjects)
        if (GameObject* object = find(id); object && object->is(type) && object->isOnBoard())
            found.push_back(object);
    return found;
}

bool AbstractBoard::specialObjectExists(rt::Name type, int numericId) const {
    return std::ranges::any_of(specialObjects(type), [numericId](const GameObject* object) {
        return numericId == 0 || object->numericId == numericId;
    });
}

GameObject* AbstractBoard::getAnySpecialObject(rt::Name type) const {
    const ObjectList candidates = specialObjects(type);
    return candidates.empty() ? nullptr : random().pick(candidates);
}

int AbstractBoard::specialObjectsInBoard(rt::Name type) const {
    return specialObjects(type).size();
}

void AbstractBoard::removeSpecialObject(const GameObject& object) {
    std::erase(_specialObjects, object.id());
}

// ---- portals and spawners ----

// An inlet without an outlet is no portal.
void AbstractBoard::initPortals() {
    _portals.clear();
    const ObjectList ends = objects(Layer::PORTALS);
    for (const GameObject* inlet : ends) {
        if (!inlet->is(GameObjectType::PORTAL_INLET)) continue;
        const int id = inlet->data().asInt();
        for (const GameObject* outlet : ends) {
            if (!outlet->is(GameObjectType::PORTAL_OUTLET) || outlet->data().asInt() != id) continue;
            std::erase_if(_portals, [id](const Portal& portal) { return portal.id == id; });
            _portals.push_back({id, inlet->cell(), outlet->cell()});
        }
    }
}

void AbstractBoard::initSpawners() {
    _spawners.clear();
    for (const GameObject* object : objects(Layer::SPAWNERS))
        if (object->is(GameObjectType::SPAWNER)) _spawners.push_back(object->cell());
}

}  // namespace game
