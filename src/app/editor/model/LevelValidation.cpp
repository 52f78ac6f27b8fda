#include "app/editor/model/LevelValidation.h"

#include "board/definitions/GameObjectType.h"
#include "board/model/Cell.h"
#include "board/pieces/classes/TransMachineObject.h"
#include "data/ObjectUtil.h"
#include "data/StringUtil.h"

namespace game {
namespace {

using rt::Value;
using namespace GameObjectType;

constexpr int FIRST_LEVEL_WITH_BOOSTERS = 7, FIRST_LEVEL_WITH_PREGAME_BOOSTERS = 21;
constexpr int DEFAULT_SCORES[]{5000, 7000, 9000};

struct ModePiece {
    std::string_view id, mode, complaint;
};
constexpr ModePiece MODE_PIECES[]{
    {"cracker", "clear_tiles", " crackers in a non-cracker level"},
    {"popsicle", "collect_target", " popsicles in a non-popsicle level"},
    {"popsicle_other", "collect_target", " popsicles in a non-popsicle level"},
    {"controllable_tile", "boss_battle", " boss tiles in a non-boss level"},
};

// An entry that was written by hand may lack the id. Its type is then used.
std::string idOf(const Value& entry) {
    return entry[entry.has("id") ? "id" : "type"].toString();
}

std::string keyOf(const LevelCell& cell) {
    return Cell{cell.column, cell.row}.position();
}

class Validation {
public:
    explicit Validation(const LevelDef& level) : _level(level) {}

    std::string run() {
        for (const Value& entry : _level.object_db) checkEntry(entry);
        checkPortalColumns();
        checkTargetsOnBelts();
        checkHoles();
        checkPairs("portal_inlet", "portal_outlet", "Inlet %v0 missing corresponding outlet");
        checkPairs("spring", "spring_target", "Spring %v0 missing corresponding spring target");
        checkSwappers();
        checkSettings();
        return _lines;
    }

private:
    template <class... Arguments> void report(std::string_view text, const Arguments&... arguments) {
        _lines.append("Level ").append(std::to_string(_level.numericId)).append(": ");
        _lines.append(rt::StringUtil::replace(text, arguments...)).append("\n");
    }

    const LevelLayer& layerOf(rt::Name type) const {
        static const LevelLayer NONE;
        const auto found = _level.layers.find(getLayerIdFromType(type));
        return found == _level.layers.end() ? NONE : found->second;
    }

    Value entryAt(const LevelLayer& layer, int column, int row) const {
        for (const LevelCell& cell : layer)
            if (cell.column == column && cell.row == row) return _level.objectOf(cell);
        return {};
    }

    void checkEntry(const Value& entry) {
        const std::string id = idOf(entry);
        if (id == "color_pie_5" && _level.colors.get("purple") != 0)
            report(" spawns purple with a 5 color pie");
        for (const ModePiece& piece : MODE_PIECES)
            if (id == piece.id && _level.mode != piece.mode) report(piece.complaint);
        if (id == "trans_machine") checkMachine(entry["data"]);
        if (id == "trans_machine_molecule" && !std::ranges::count(_level.object_db, "trans_machine", idOf))
            report(" Can't be a Molecule without a Trans Machine");
    }

    void checkMachine(const Value& machine) {
        const int offset = machine["startTransMachineAt"].toInt(),
                  start = machine["startMoleculeAt"].toInt(1);
        const int explodeAt = machine["moleculeExplodeAt"].toInt(4);
        const int countdown = machine["fireMolecule"].toInt(TransMachineObject::FIRE_MOLECULES_EVERY_TURN) -
                              std::max(offset, 0);
        if (machine["gameObjectData"].empty())
            report(" Trans Machine must have at least one object in the Pool Object");
        if (countdown <= 0 || countdown > 4)
            report(" Trans Machine must have between 1 and 4 on the 'Fire molecule every # turn' option");
        if (start <= 0 || start >= explodeAt)
            report(" Trans Machine must have between 1 and %v0 on the 'Start Molecule at' option", explodeAt);
        if (offset < 0 || offset > 3)
            report(" Trans Machine must have between 0 and 3 on the 'Start Trans Machine at' option");
        if (offset > countdown)
            report(" Trans Machine mustn't have 'Start Trans Machine at' option greater than 'Fire Molecule "
                   "every # "
                   "turn' option");
    }

    void checkPortalColumns() {
        const LevelLayer& portals = layerOf(PORTAL_INLET);
        for (const LevelCell& cell : portals) {
            const Value& inlet = _level.objectOf(cell);
            if (inlet["type"] != "portal_inlet") continue;
            for (int row = cell.row + 1; row < MAX_ROWS; ++row) {
                if (entryAt(_level.objects, cell.column, row)["type"] == "invisible_brick") break;
                const Value above = entryAt(portals, cell.column, row);
                if (above["type"] == "portal_outlet" &&
                    rt::ObjectUtil::looselyEqual(above["data"], inlet["data"]))
                    report(" portal inlet and outlet %v0 in the same column", keyOf(cell));
            }
        }
    }

    void checkTargetsOnBelts() {
        for (const LevelCell& cell : layerOf(COLLECT_TARGET)) {
            const Value& target = _level.objectOf(cell);
            const bool isRocket = target["type"] == "rocket_pop" || target["type"] == "rocket_pop_other";
            const bool isPopsicle = target["type"] == "popsicle" || target["type"] == "popsicle_other";
            const Value& size = isRocket ? target["data"]["index"] : target["data"];
            const bool onABelt = !entryAt(layerOf(CONVEYOR_BELT), cell.column, cell.row).isAbsent();
            if (onABelt && (isRocket || isPopsicle) && size != "1x1")
                report(" invalid sized popsicle on a conveyor belt at %v0", keyOf(cell));
        }
    }

    void checkHoles() {
        for (const rt::Name type : {OBSTRUCTION, CLEARABLE})
            for (const LevelCell& cell : layerOf(type))
                if (idOf(entryAt(_level.objects, cell.column, cell.row)) == "empty")
                    report("Invalid piece on empty space at %v0", keyOf(cell));
    }

    void checkPairs(std::string_view id, std::string_view partnerId, std::string_view complaint) {
        for (const Value& entry : _level.object_db) {
            const auto isPartner = [&](const Value& other) {
                return idOf(other) == partnerId && rt::ObjectUtil::looselyEqual(other["data"], entry["data"]);
            };
            if (idOf(entry) == id && std::ranges::none_of(_level.object_db, isPartner))
                report(complaint, entry["data"].toString("null"));
        }
    }

    void checkSwappers() {
        for (int index = 0; index < std::ssize(_level.object_db); ++index) {
            if (idOf(_level.object_db[std::size_t(index)]) != "piece_swapper") continue;
            const auto count = std::ranges::count(layerOf(PIECE_SWAPPER), index, &LevelCell::object);
            if (count <= 1) report("Swapper %v0,%v1 missing corresponding other swapper", index, count);
        }
    }

    void checkSettings() {
        if (_level.numericId >= FIRST_LEVEL_WITH_BOOSTERS && _level.boosters.empty())
            report(" missing in-game boosters");
        if (_level.numericId >= FIRST_LEVEL_WITH_PREGAME_BOOSTERS && _level.pregame_boosters.empty())
            report(" missing pre-game boosters");
        if (std::ranges::mismatch(DEFAULT_SCORES, _level.scores).in1 == std::end(DEFAULT_SCORES))
            report(" has default scores");
        for (std::size_t index = 0; index < _level.goals.size(); ++index)
            if (_level.goals[index]["value"].toInt() == 0) report("Goal %v0 has no order value", index);
    }

    const LevelDef& _level;
    std::string _lines;
};

}  // namespace

std::string validateLevel(const LevelDef& level) {
    return Validation(level).run();
}

}  // namespace game
