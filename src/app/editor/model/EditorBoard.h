// The board that a designer paints on
//
// It holds a level's objects as the level's own records, one in each slot (a layer of a cell), and not as
// live pieces. So saving loses nothing that a record contains, even what no tool here can paint, and the
// designer can look at a level that cannot be played yet. `preview` lays the records out on a board of the
// game, in its editing mode, for the view to draw.
//
// An edit stores the earlier records of the slots that it changed. Undo swaps them with the present records,
// so the same edit can then redo the change. The level itself changes only when the board is saved into it,
// with one exception: if a goal asks for all pieces of a type, its number changes as soon as such a piece is
// painted or removed, and changes back if the edits are dropped.
#pragma once

#include "board/definitions/LevelDef.h"
#include "board/session/GameController.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

namespace MapEditType {
constexpr std::string_view REMOVE = "REMOVE", REMOVE_ALL = "REMOVE_ALL";  // picker entries, never in a brush
constexpr std::string_view REMOVE_OBJECT = "removeObjects";
constexpr std::string_view REMOVE_MODIFIER = "removeModifiers";
constexpr std::string_view REMOVE_ALL_LAYERS_AT_OBJECT = "removeAllObjects";
constexpr std::string_view REMOVE_ALL_OBJECTS_ON_LAYER = "removeAllObjectsLayer";
constexpr std::string_view REMOVE_ALL_MODIFIERS = "removeAllModifiers";
}  // namespace MapEditType

namespace EditorBoardEventType {
constexpr rt::Message<> DIRTY{"dirty"}, CLEAN{"clean"};  // on the bus
constexpr rt::Message<> REORDER{"reorder"};              // bubbles from a row of the level list
}  // namespace EditorBoardEventType

// What a touch paints.
struct Brush {
    static constexpr int OWN_LAYER = -1;

    std::string type;  // of a piece or a modifier, or a MapEditType
    std::string color;
    rt::Value data;
    int layer = OWN_LAYER;  // the layer to remove from
};

// Sends CHANGE whenever the board must be drawn again.
class EditorBoard : public rt::EventDispatcher {
public:
    enum class Pattern { EveryCell, Checkerboard };

    explicit EditorBoard(std::shared_ptr<const BoardConfig> config) : _config(std::move(config)) {}

    void loadLevel(LevelDef&);  // the level must outlive the next load or reset
    void restart();
    void reset();
    void saveToLevel();
    LevelDef edited() const;  // the open level, as it would be saved
    LevelDef* level() const { return _level; }
    int width() const { return _level ? _level->width : 0; }
    int height() const { return _level ? _level->height : 0; }
    bool contains(Cell cell) const {
        return cell.x >= 0 && cell.y >= 0 && cell.x < width() && cell.y < height();
    }

    // ---- queries; a record {type, color, data, modifierType, modifierData} is absent for an empty slot ----
    const rt::Value& getObject(Cell, int layer = Layer::PIECES) const;
    const rt::Value& getObjectByType(std::string_view type) const;  // the first such piece
    int countObjects(int layer) const;
    int countCollectible(std::string_view type) const;  // a goal's number if it asks for all such pieces
    int serialOf(Cell, int layer) const;                // a new number for every placed object; 0: empty
    const GameObjectDef* definitionOf(std::string_view type) const;
    const Board& board() const { return _preview.board(); }
    void preview();  // brings `board` up to date

    // ---- editing ----
    void setObject(const Brush&, Cell);
    bool fillBoardWithObjectOrModifier(const Brush&, Pattern = Pattern::EveryCell);  // false: not possible
    void clearLayers();
    void setObjects(const rt::Value& layout);  // cell key -> {type, color, data}; it cannot be undone
    void updateSpawners();                     // copies each named spawner's settings to its pieces
    void undo() { performUndoOrRedo(_undo, _redo); }
    void redo() { performUndoOrRedo(_redo, _undo); }

    bool isDirty() const { return _isDirty; }
    bool isGeneratorDirty() const { return _isGeneratorDirty; }

private:
    struct Slot {
        int layer, y, x;

        Cell cell() const { return {x, y}; }
        auto operator<=>(const Slot&) const = default;
    };
    struct Placed {
        rt::Value record;
        int serial = 0;
    };
    using Edit = std::map<Slot, Placed>;
    struct CountedGoal {
        rt::Value before, counted;
    };

    static Slot slotOf(Cell cell, int layer) { return {layer, cell.y, cell.x}; }

    void build() override;
    void ending() override;
    void readLayer(const LevelLayer&, int layerInFile);
    void writeTo(LevelDef&) const;
    rt::Value recordOf(const Brush&) const;
    int layerOf(std::string_view type) const;

    void put(Edit&, Slot, rt::Value record);
    template <class Test> void removeWhere(Edit&, Test);
    void remove(Edit&, const Brush&, Cell);
    void insertModifierOrReplaceObject(Edit&, const Brush&, Cell);
    bool paintBlock(Edit&, const Brush&, Cell topLeft);
    void paintHole(const Brush&, Cell);
    void insertObject(Edit&, Slot, rt::Value record);
    void removeLayers(Edit&, Cell);
    void removePlateAt(Edit&, Cell);
    void removeOverlappedTargets(Edit&, Slot);
    bool wouldChange(const Brush&, Cell) const;
    void updateMachines(const rt::Value& settings);

    void commit(Edit);
    void performUndoOrRedo(std::vector<Edit>& from, std::vector<Edit>& to);
    void countGoals(const Edit&);
    void restoreGoals();
    void markSaved();
    void setFlag(bool& flag, bool dirty);
    static void sendDirtyEvent(bool dirty);

    std::shared_ptr<const BoardConfig> _config;
    LevelDef* _level = nullptr;
    std::map<Slot, Placed> _slots;
    std::vector<Edit> _undo, _redo;
    std::map<std::size_t, CountedGoal> _countedGoals;
    int _lastSerial = 0, _lastLoadedSerial = 0;
    bool _isDirty = false, _isGeneratorDirty = false;
    GameController _preview;
};

}  // namespace game
