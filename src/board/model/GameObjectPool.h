#pragma once
#include "board/model/GameObject.h"

#include <memory>
#include <vector>

namespace game {

// The memory of a board's pieces. It only grows, and pieces never move in it.
class GameObjectPool {
public:
    GameObjectPool();

    GameObject& create(Board&, const GameObjectDef&);
    void releaseAll();
    void restore(std::span<const GameObject>);  // replaces all pieces; the restored ones keep their ids
    GameObject* find(ObjectId) const;           // null once the piece is disposed

    // Visits the pieces, oldest first, and releases those for which `keep` returns false.
    template <class Keep> void sweep(Keep keep) {
        std::size_t kept = 0;
        for (std::size_t i = 0; i < _used.size(); ++i) {
            GameObject* object = _used[i];
            if (keep(*object))
                _used[kept++] = object;
            else
                release(*object);
        }
        _used.resize(kept);
    }

private:
    static constexpr std::uint32_t CHUNK_SIZE = 256;
    struct Slot {
        alignas(GameObject) std::byte bytes[sizeof(GameObject)];
    };

    void grow();
    void release(const GameObject&);
    Slot& slot(std::uint32_t index) const { return _chunks[index / CHUNK_SIZE][index % CHUNK_SIZE]; }

    std::vector<std::unique_ptr<Slot[]>> _chunks;
    std::vector<std::uint32_t> _generations;  // 0 for a free slot
    std::vector<std::uint32_t> _free;
    std::vector<GameObject*> _used;
    std::uint32_t _lastGeneration = 0;
};

}  // namespace game
