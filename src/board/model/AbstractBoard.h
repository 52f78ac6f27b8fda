#pragma once
#include "board/definitions/LevelPlan.h"
#include "board/model/GameObject.h"
#include "board/model/GameObjectPool.h"
#include "board/stage/BoardContext.h"

#include <bit>
#include <memory>
#include <vector>

namespace game {

struct Portal {
    int id;
    Cell inlet;
    Cell outlet;
};

// The grid: twenty layers of cells and the pieces in them. Board adds the round that is played on it.
class AbstractBoard {
public:
    using Keys = std::array<GameObject*, KEY_COUNT>;
    using MatchColors = std::array<std::uint8_t, KEY_COUNT>;

    explicit AbstractBoard(BoardContext&);
    AbstractBoard(const AbstractBoard&) = delete;

    BoardContext& context() const { return _context; }
    rt::Random& random() const { return _context.random; }
    ModelClock& clock() const { return _context.clock; }
    BoardBus& bus() const { return _context.bus; }
    template <class What> void show(double time, const What& what) const { _context.show(time, what); }

    void reportFault(const char* text) const { bus().send(&BoardListener::onFault, text); }

    bool hasLevel() const { return _level != nullptr; }
    const LevelPlan& level() const { return *_level; }
    const BoardConfig& config() const { return *_level->config; }
    int width() const { return _width; }
    int height() const { return _height; }
    bool contains(Cell cell) const {
        return cell.x >= 0 && cell.y >= 0 && cell.x < _width && cell.y < _height;
    }

    // ---- looking; a cell outside the board holds nothing ----
    static constexpr int getKey(int x, int y) { return Cell{x, y}.key(); }
    GameObject* getObject(Cell cell, int layer = Layer::PIECES) const {
        return hasKey(cell) ? getObjectByKey(cell.key(), layer) : nullptr;
    }
    GameObject* getObjectByKey(int key, int layer = Layer::PIECES) const { return _layers[layer][key]; }
    GameObject* getObjectByType(rt::Name type) const;
    GameObject* find(ObjectId id) const { return _pool.find(id); }
    ObjectList objects(int layer = Layer::PIECES) const;          // row by row from the bottom
    ObjectList objectsByColumn(int layer = Layer::PIECES) const;  // column by column from the left
    bool isHole(Cell) const;
    bool isFull() const { return _pieceCount == _width * _height; }
    bool usesLayer(int layer) const { return _usedLayers >> layer & 1; }  // false: the layer is empty
    bool mayHave(ComponentType type) const { return (_usedComponents & bitOf(type)) != 0; }
    std::uint32_t layersAt(int key) const { return _layersAt[key]; }  // bit n: layer n holds something
    const MatchColors& matchColors() const { return _matchColors; }   // 0 where nothing can be matched

    // Layer by layer in key order. `visit` may change the board; objects that have left by then are skipped.
    template <class Visit> void forEachObject(Visit visit) const {
        for (std::uint32_t layers = _usedLayers; layers; layers &= layers - 1)
            for (GameObject* object : objects(std::countr_zero(layers)))
                if (object->isOnBoard()) visit(*object);
    }

    // ---- changing, and telling the stage ----
    void addObject(GameObject&, const Arrival& = {}, double time = 0);  // replaces the object in its cell
    void removeObject(GameObject&, double time = 0);
    void morphObject(GameObject& oldObject, GameObject& newObject, MorphEffect = MorphEffect::None);

    // ---- changing, for callers that tell the stage themselves ----
    void place(GameObject&);             // writes the piece into its cell
    void welcome(GameObject&);           // tells a new piece that it is on the board; call place() first
    void moveObject(GameObject&, Cell);  // replaces the object there, which stays usable until the pass ends
    void dropObject(GameObject&, Cell);  // like moveObject, but does not notify the piece's components
    void exchange(GameObject&, GameObject&);  // afterwards, the second piece is the one that moved last
    void clear(std::span<const rt::Name> typesToExclude = {});

    // ---- the heads and tails of snails; numericId 0: of any snail ----
    bool specialObjectExists(rt::Name type, int numericId = 0) const;
    GameObject* getAnySpecialObject(rt::Name type) const;
    int specialObjectsInBoard(rt::Name type) const;
    void removeSpecialObject(const GameObject&);
    int newNumericId() { return ++_lastNumericId; }

    const std::vector<Portal>& portals() const { return _portals; }
    const std::vector<Cell>& spawners() const { return _spawners; }
    void initPortals();
    void initSpawners();

    std::vector<LevelRequirementDef> goals;
    std::vector<LevelRequirementDef> limit;
    std::vector<ObjectId> explodeQueue;  // each reduce step takes the last one and sets it off
    bool paused = false;

protected:
    ~AbstractBoard() = default;

    void setLevel(std::shared_ptr<const LevelPlan>);  // empties the grid; null: no level
    void tidyUpAfterPass();  // clears the marks of hits, and releases the pieces that have left
    bool needsTidying() const { return _untidy; }
    bool hasListeningPieces() const { return _hasListeningPieces; }

private:
    friend class GameObject;
    friend class GameObjectFactory;
    friend class UndoStep;

    static bool hasKey(Cell cell) { return unsigned(cell.x) < MAX_COLUMNS && unsigned(cell.y) < KEY_ROWS; }
    void store(int layer, int key, GameObject*);
    void refreshMatchColor(const GameObject&);
    void stamp(GameObject&, Cell);
    void lift(const GameObject&);
    void enter(GameObject&, double time);
    void noteBehavior(const PieceBehavior*);
    ObjectList specialObjects(rt::Name type) const;

    BoardContext& _context;
    std::shared_ptr<const LevelPlan> _level;
    int _width = 0;
    int _height = 0;
    int _pieceCount = 0;
    MatchColors _matchColors{};
    std::array<std::uint32_t, KEY_COUNT> _layersAt{};
    std::array<Keys, GameObjectType::NUM_OF_LAYER> _layers{};
    std::uint32_t _usedLayers = 0;
    ComponentMask _usedComponents = 0;
    bool _hasListeningPieces = false;
    bool _untidy = false;
    GameObjectPool _pool;
    std::uint64_t _lastMoveId = 0;
    int _lastNumericId = 0;
    std::vector<ObjectId> _specialObjects;
    std::vector<Portal> _portals;
    std::vector<Cell> _spawners;
};

}  // namespace game
