#include "app/editor/model/EditorBoard.h"

#include "board/pieces/components/CollectionTargetComponent.h"
#include "data/Log.h"
#include "data/ObjectUtil.h"
#include "services/Singleton.h"
#include "services/bus/BoardNotifications.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Editor");
// The cells that a brownie plate or a donut covers, as offsets from its top left cell.
constexpr Cell BLOCK[]{{0, 0}, {1, 0}, {0, -1}, {1, -1}};

bool isA(const Value& record, std::string_view type) {
    return record["type"].text() == type;
}

bool isHoleType(std::string_view type) {
    return type == "empty" || type == "invisible_brick";
}

bool isBlockType(std::string_view type) {
    return type == "brownie_plate" || type == "donut";
}

bool isModifierType(std::string_view type) {
    return std::ranges::count(GameObjectType::MODIFIERS, rt::Name::of(type)) > 0;
}

bool isRemoval(std::string_view type) {
    using namespace MapEditType;
    constexpr std::string_view REMOVALS[]{REMOVE_OBJECT, REMOVE_MODIFIER, REMOVE_ALL_LAYERS_AT_OBJECT,
                                          REMOVE_ALL_OBJECTS_ON_LAYER, REMOVE_ALL_MODIFIERS};
    return std::ranges::count(REMOVALS, type) > 0;
}

Value withoutModifier(Value record) {
    record.remove("modifierType");
    record.remove("modifierData");
    return record;
}

// Removes differences without a meaning: a file may omit defaults that a painted record contains, and write 2
// for "2".
Value meaningOf(Value record) {
    record.remove("id");
    if (record["color"] == "any" || record["color"] == "") record.remove("color");
    if (record["data"].isNull() || record["data"] == Value::object()) record.remove("data");
    for (const char* key : {"data", "modifierData"})
        if (record[key].isNumber()) record.set(key, record[key].toString());
    return record;
}

// The size of a buried target, in columns and rows.
Cell sizeOfTarget(const Value& record) {
    PieceDataStore store;
    return CollectionTargetComponent::sizeOf(store.keep(record["data"]));
}

}  // namespace

void EditorBoard::build() {
    EventDispatcher::build();
    on(bus(), NotificationType::EDITOR_UPDATE_ALL_TRANS_MACHINES,
       [this](const Value& settings) { updateMachines(settings); });
}

void EditorBoard::ending() {
    _preview.reset();
    EventDispatcher::ending();
}

// ---- the level ----

void EditorBoard::reset() {
    restoreGoals();
    _level = nullptr;
    _slots.clear();
    _undo.clear();
    _redo.clear();
    markSaved();
    send(rt::CHANGE);
}

void EditorBoard::loadLevel(LevelDef& level) {
    restoreGoals();
    _level = &level;
    _slots.clear();
    _undo.clear();
    _redo.clear();
    readLayer(level.objects, Layer::PIECES);
    for (const auto& [id, cells] : level.layers)
        if (id != Layer::PIECES) readLayer(cells, id);
    _lastLoadedSerial = _lastSerial;
    markSaved();
    send(rt::CHANGE);
}

void EditorBoard::restart() {
    if (_level) loadLevel(*_level);
}

// As in play, the type of an object decides its layer, whichever layer the file names.
void EditorBoard::readLayer(const LevelLayer& cells, int layerInFile) {
    for (const LevelCell& cell : cells) {
        const Value& record = _level->objectOf(cell);
        const GameObjectDef* definition = definitionOf(record["type"].text());
        if (!contains({cell.column, cell.row})) continue;
        _slots[{definition ? definition->boardLayer : layerInFile, cell.row, cell.column}] = {record,
                                                                                              ++_lastSerial};
    }
}

// The old entries of `object_db` keep their order, so that the file changes little. Entries that no slot uses
// any more are removed, but those for fruit ("match_object") and holes ("empty") always stay.
void EditorBoard::writeTo(LevelDef& level) const {
    std::vector<Value> table, meanings;
    const auto indexOf = [&](const Value& record) {
        const Value meaning = meaningOf(record);
        const auto index = std::ranges::find(meanings, meaning) - meanings.begin();
        if (index < std::ssize(meanings)) return int(index);
        table.push_back(record);
        meanings.push_back(meaning);
        return int(index);
    };
    for (const Value& old : level.object_db) {
        const auto usesIt = [meaning = meaningOf(old)](const auto& slot) {
            return meaningOf(slot.second.record) == meaning;
        };
        if (isA(old, "empty") || isA(old, "match_object") || std::ranges::any_of(_slots, usesIt))
            indexOf(old);
    }

    level.objects.clear();
    level.layers.clear();
    for (const auto& [slot, placed] : _slots) {
        LevelLayer& cells = slot.layer == Layer::PIECES ? level.objects : level.layers[slot.layer];
        cells.push_back({slot.x, slot.y, indexOf(placed.record)});
    }
    level.object_db = std::move(table);
}

void EditorBoard::saveToLevel() {
    if (!_level) return;
    writeTo(*_level);
    _countedGoals.clear();
    markSaved();
}

LevelDef EditorBoard::edited() const {
    LevelDef level = _level->clone();
    writeTo(level);
    return level;
}

void EditorBoard::markSaved() {
    _isGeneratorDirty = false;
    setFlag(_isDirty, false);
    setFlag(_isGeneratorDirty, false);
}

void EditorBoard::setFlag(bool& flag, bool dirty) {
    flag = dirty;
    sendDirtyEvent(dirty);
}

void EditorBoard::sendDirtyEvent(bool dirty) {
    bus().send(dirty ? EditorBoardEventType::DIRTY : EditorBoardEventType::CLEAN);
}

// ---- queries ----

const Value& EditorBoard::getObject(Cell cell, int layer) const {
    static const Value NOTHING{};
    const auto found = _slots.find(slotOf(cell, layer));
    return found == _slots.end() ? NOTHING : found->second.record;
}

const Value& EditorBoard::getObjectByType(std::string_view type) const {
    for (const auto& [slot, placed] : _slots)
        if (slot.layer == Layer::PIECES && isA(placed.record, type)) return placed.record;
    return getObject({-1, -1});
}

int EditorBoard::countObjects(int layer) const {
    return int(std::ranges::count(_slots, layer, [](const auto& entry) { return entry.first.layer; }));
}

int EditorBoard::serialOf(Cell cell, int layer) const {
    const auto found = _slots.find(slotOf(cell, layer));
    return found == _slots.end() ? 0 : found->second.serial;
}

const GameObjectDef* EditorBoard::definitionOf(std::string_view type) const {
    return _config->anyDefinitionOf(rt::Name::of(type));
}

int EditorBoard::layerOf(std::string_view type) const {
    return definitionOf(type)->boardLayer;
}

// The preview has no goals and no spawn rules, and skips the checks that a level must pass to be played.
void EditorBoard::preview() {
    _preview.reset();
    if (!_level) return;
    const auto plan = std::make_shared<LevelPlan>();
    plan->config = _config;
    plan->numericId = _level->numericId;
    plan->width = width();
    plan->height = height();
    plan->mode = ObjectiveType::ORDER_FULFILLMENT;
    plan->data = plan->store.keep(rt::writeRecord(_level->data));
    for (const bool piecesFirst : {true, false}) {
        for (const auto& [slot, placed] : _slots) {
            if ((slot.layer == Layer::PIECES) != piecesFirst) continue;
            try {
                CreateData piece = CreateData::read(plan->store.keep(placed.record));
                piece.cell = slot.cell();
                const GameObjectDef* ofType = _config->anyDefinitionOf(piece.type);
                if (!ofType) throw rt::LoadError(std::string("there is no piece ").append(piece.type));
                if (!ofType->inColor[std::size_t(piece.color)]) piece.color = Color::NONE;
                plan->placed.push_back(piece);
            } catch (const rt::LoadError& error) {
                LOG.warn("Level %d, cell %s: %s", _level->numericId, slot.cell().position().c_str(),
                         error.what());
            }
        }
    }
    _preview.loadLevel(plan, {.editor = true});
    _preview.board().modeSkin =
        _config->targetSkin(rt::Name::of(_level->mode), rt::Name::of(_level->firstArmature()));
}

// ---- editing ----

// If a coloured type does not exist in the brush's colour, the record gets "any", and chance decides the
// colour in play. For a rocket, the brush may hold a direction instead of a colour, and that gives "any" too.
Value EditorBoard::recordOf(const Brush& brush) const {
    const GameObjectDef& ofType = *definitionOf(brush.type);
    Color color = colorNamed(brush.color);
    if (color == Color::NONE || color == Color::ANY || !ofType.inColor[std::size_t(color)])
        color = ofType.isColored ? Color::ANY : Color::NONE;
    const GameObjectDef* definition = ofType.inColor[std::size_t(color)];
    Value record =
        Value::object({{"id", (definition ? definition : &ofType)->id.text()}, {"type", brush.type}});
    if (color != Color::NONE) record.set("color", nameOf(color));
    if (!brush.data.isNothing()) record.set("data", brush.data);
    return record;
}

void EditorBoard::put(Edit& edit, Slot slot, Value record) {
    edit.try_emplace(slot, _slots[slot]);
    if (record.isAbsent())
        _slots.erase(slot);
    else
        _slots[slot] = {std::move(record), ++_lastSerial};
}

template <class Test> void EditorBoard::removeWhere(Edit& edit, Test isUnwanted) {
    for (const auto& [slot, placed] : Edit(_slots))
        if (isUnwanted(slot, placed.record)) put(edit, slot, {});
}

void EditorBoard::setObject(const Brush& brush, Cell cell) {
    if (!contains(cell) || (!isRemoval(brush.type) && !definitionOf(brush.type))) return;
    Edit edit;
    if (isRemoval(brush.type)) {
        remove(edit, brush, cell);
    } else if (isBlockType(brush.type)) {
        if (!paintBlock(edit, brush, cell)) return;
    } else if (wouldChange(brush, cell)) {
        insertModifierOrReplaceObject(edit, brush, cell);
    }
    commit(std::move(edit));
}

// False only if an earlier stroke has already painted the same thing here.
bool EditorBoard::wouldChange(const Brush& brush, Cell cell) const {
    const int layer = layerOf(brush.type);
    return isModifierType(brush.type) || isHoleType(brush.type) || brush.data.isArray() ||
           brush.data.isObject() || serialOf(cell, layer) <= _lastLoadedSerial ||
           getObject(cell, layer) != recordOf(brush);
}

void EditorBoard::remove(Edit& edit, const Brush& brush, Cell cell) {
    using namespace MapEditType;
    if (brush.type == REMOVE_MODIFIER || brush.type == REMOVE_ALL_MODIFIERS) {
        for (const auto& [slot, placed] : Edit(_slots))
            if (placed.record.has("modifierType") &&
                (brush.type == REMOVE_ALL_MODIFIERS || slot.cell() == cell))
                put(edit, slot, withoutModifier(placed.record));
        return;
    }
    if (brush.type == REMOVE_ALL_LAYERS_AT_OBJECT) return removeLayers(edit, cell);
    const bool inEveryCell = brush.type == REMOVE_ALL_OBJECTS_ON_LAYER;
    removeWhere(edit, [&](Slot slot, const Value&) {
        return (inEveryCell || slot.cell() == cell) && slot.layer == brush.layer;
    });
}

void EditorBoard::insertModifierOrReplaceObject(Edit& edit, const Brush& brush, Cell cell) {
    if (isHoleType(brush.type)) return paintHole(brush, cell);
    if (!isModifierType(brush.type))
        return insertObject(edit, slotOf(cell, layerOf(brush.type)), recordOf(brush));

    Value piece = withoutModifier(getObject(cell));
    if (piece.isAbsent() || isHoleType(piece["type"].text())) return;
    piece.set("modifierType", brush.type);
    if (!brush.data.isNothing()) piece.set("modifierData", brush.data);
    put(edit, slotOf(cell, Layer::PIECES), std::move(piece));
}

bool EditorBoard::paintBlock(Edit& edit, const Brush& brush, Cell topLeft) {
    if (!contains(topLeft + BLOCK[3])) return false;
    for (const Cell offset : BLOCK) removePlateAt(edit, topLeft + offset);
    for (const Cell offset : BLOCK)
        put(edit, slotOf(topLeft + offset, layerOf(brush.type)),
            recordOf({brush.type, brush.color, offset == BLOCK[0] ? brush.data : Value()}));
    return true;
}

// Each hole can be undone alone, even if it was painted by a fill.
void EditorBoard::paintHole(const Brush& brush, Cell cell) {
    Edit edit;
    removePlateAt(edit, cell);
    removeLayers(edit, cell);
    put(edit, slotOf(cell, layerOf(brush.type)), recordOf(brush));
    countGoals(edit);
    _undo.push_back(std::move(edit));
}

void EditorBoard::insertObject(Edit& edit, Slot slot, Value record) {
    if (slot.layer == Layer::PIECES) removePlateAt(edit, slot.cell());
    put(edit, slot, std::move(record));
    if (slot.layer == Layer::TARGETS) removeOverlappedTargets(edit, slot);
}

void EditorBoard::removeLayers(Edit& edit, Cell cell) {
    removeWhere(edit, [cell](Slot slot, const Value&) { return slot.cell() == cell; });
}

void EditorBoard::removePlateAt(Edit& edit, Cell cell) {
    const auto isPlate = [this](Cell at) { return isA(getObject(at), GameObjectType::BROWNIE_PLATE); };
    if (!isPlate(cell)) return;
    for (const Cell offset : BLOCK) {
        const Cell master = cell - offset;
        if (!isPlate(master) || getObject(master)["data"].toInt() <= 0) continue;
        for (const Cell part : BLOCK)
            if (isPlate(master + part)) put(edit, slotOf(master + part, Layer::PIECES), {});
        return;
    }
}

void EditorBoard::removeOverlappedTargets(Edit& edit, Slot placed) {
    const Cell size = sizeOfTarget(getObject(placed.cell(), placed.layer));
    removeWhere(edit, [&](Slot other, const Value& record) {
        if (other.layer != placed.layer || other == placed) return false;
        const Cell otherSize = sizeOfTarget(record);
        return other.x < placed.x + size.x && placed.x < other.x + otherSize.x &&
               other.y > placed.y - size.y && placed.y > other.y - otherSize.y;
    });
}

bool EditorBoard::fillBoardWithObjectOrModifier(const Brush& brush, Pattern pattern) {
    if (!_level || !definitionOf(brush.type)) return false;
    Edit edit;
    for (int x = 0; x < width(); ++x) {
        for (int y = 0; y < height(); ++y) {
            const Cell cell{x, y};
            if ((pattern == Pattern::Checkerboard && (x + y) % 2 != 0) || isA(getObject(cell), "empty"))
                continue;
            if (isHoleType(brush.type)) put(edit, slotOf(cell, Layer::PIECES), getObject(cell));
            insertModifierOrReplaceObject(edit, brush, cell);
        }
    }
    commit(std::move(edit));
    return true;
}

void EditorBoard::clearLayers() {
    if (!_level) return;
    Edit edit;
    removeWhere(edit, [](Slot, const Value& record) { return !isA(record, "empty"); });
    commit(std::move(edit));
}

void EditorBoard::setObjects(const Value& layout) {
    Edit edit;
    for (const auto& [key, entry] : layout.members()) {
        const std::optional<Cell> cell = Cell::parse(key);
        const Brush brush{entry["type"].toString(), entry["color"].toString(), entry["data"]};
        if (!cell || cell->position() != key || !contains(*cell) || !definitionOf(brush.type)) continue;
        insertObject(edit, slotOf(*cell, layerOf(brush.type)), recordOf(brush));
    }
    countGoals(edit);
    setFlag(_isGeneratorDirty, true);
    send(rt::CHANGE);
}

void EditorBoard::updateSpawners() {
    for (auto& [slot, placed] : _slots) {
        const SpawnerDef* spawner = _level->spawners.find(placed.record["data"]["name"].text());
        if (!spawner || !isA(placed.record, GameObjectType::SPAWNER)) continue;
        const Value settings = rt::writeRecord(*spawner);
        for (const char* key : {"colors", "forced_spawn_queue", "spawn_table"})
            placed.record.set({"data", key}, settings[key]);
    }
    send(rt::CHANGE);
}

// Copies the settings to every transformation machine. Values that they omit stay as they are.
void EditorBoard::updateMachines(const Value& settings) {
    Edit edit;
    for (auto [slot, placed] : Edit(_slots)) {
        if (!isA(placed.record, GameObjectType::TRANS_MACHINE)) continue;
        for (const auto& [key, value] : settings.members()) placed.record.set({"data", key}, value);
        put(edit, slot, placed.record);
    }
    if (!edit.empty()) commit(std::move(edit));
}

// ---- undo ----

void EditorBoard::commit(Edit edit) {
    countGoals(edit);
    if (!edit.empty()) _undo.push_back(std::move(edit));
    setFlag(_isDirty, true);
    send(rt::CHANGE);
}

void EditorBoard::performUndoOrRedo(std::vector<Edit>& from, std::vector<Edit>& to) {
    if (from.empty()) return;
    Edit edit = std::move(from.back()), reverse;
    from.pop_back();
    for (const auto& [slot, placed] : edit) put(reverse, slot, placed.record);
    countGoals(reverse);
    to.push_back(std::move(reverse));
    setFlag(_isDirty, true);
    send(rt::CHANGE);
}

// ---- goals that follow the board ----

void EditorBoard::countGoals(const Edit& edit) {
    for (std::size_t index = 0; !edit.empty() && index < _level->goals.size(); ++index) {
        Value& goal = _level->goals[index];
        const std::string type = goal["object_type"].toString();
        const bool follows =
            type != "match_object" &&  // new fruit keeps coming, so it cannot be counted
            (_level->mode != "order_fulfillment" || type == "biscuit" || type == "biscuit_dirt");
        const bool isTouched = std::ranges::any_of(edit, [&](const auto& entry) {
            return isA(entry.second.record, type) ||
                   isA(getObject(entry.first.cell(), entry.first.layer), type);
        });
        if (!isA(goal, "customer") || !follows || !isTouched) continue;
        CountedGoal& counted = _countedGoals[index];
        if (counted.counted != goal) counted.before = goal;
        counted.counted = goal.set("value", countCollectible(type));
    }
}

int EditorBoard::countCollectible(std::string_view type) const {
    const GameObjectDef* definition = definitionOf(type);
    const bool repeats = definition && definition->components["collectible"]["repeatable"].asBool();
    int count = 0;
    for (const auto& [slot, placed] : _slots)
        if (isA(placed.record, type)) count += 1 + (repeats ? placed.record["data"].toInt() : 0);
    return count;
}

// Undoes what countGoals has changed, except in goals that the designer has edited since.
void EditorBoard::restoreGoals() {
    for (const auto& [index, goal] : std::exchange(_countedGoals, {}))
        if (index < _level->goals.size() && _level->goals[index] == goal.counted)
            _level->goals[index] = goal.before;
}

}  // namespace game
