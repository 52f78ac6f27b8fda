#include "board/model/GameObjectPool.h"

#include <new>

namespace game {

static_assert(std::is_trivially_destructible_v<GameObject>,
              "the pool forgets pieces without destroying them");

GameObjectPool::GameObjectPool() {
    grow();
    grow();
}

void GameObjectPool::grow() {
    const auto first = std::uint32_t(_generations.size());
    _chunks.push_back(std::make_unique_for_overwrite<Slot[]>(CHUNK_SIZE));
    _generations.resize(first + CHUNK_SIZE);
    _used.reserve(_generations.size());
    _free.reserve(_generations.size());
    for (std::uint32_t index = first; index < first + CHUNK_SIZE; ++index) _free.push_back(index);
}

GameObject& GameObjectPool::create(Board& board, const GameObjectDef& definition) {
    if (_free.empty()) grow();
    if (++_lastGeneration == 0) ++_lastGeneration;
    const ObjectId id{_free.back(), _lastGeneration};
    _free.pop_back();
    _generations[id.index] = id.generation;
    return *_used.emplace_back(::new (slot(id.index).bytes) GameObject(board, definition, id));
}

void GameObjectPool::release(const GameObject& object) {
    _generations[object.id().index] = 0;
    _free.push_back(object.id().index);
}

void GameObjectPool::releaseAll() {
    sweep([](const GameObject&) { return false; });
}

void GameObjectPool::restore(std::span<const GameObject> objects) {
    releaseAll();
    for (const GameObject& object : objects) {
        _generations[object.id().index] = object.id().generation;
        _used.push_back(::new (slot(object.id().index).bytes) GameObject(object));
    }
    std::erase_if(_free, [this](std::uint32_t index) { return _generations[index] != 0; });
}

GameObject* GameObjectPool::find(ObjectId id) const {
    if (!id || id.index >= _generations.size() || _generations[id.index] != id.generation) return nullptr;
    GameObject* object = std::launder(reinterpret_cast<GameObject*>(slot(id.index).bytes));
    return object->hasLocation() ? object : nullptr;
}

}  // namespace game
