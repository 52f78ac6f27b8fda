#include "board/pieces/classes/TransMachineObject.h"

#include "board/pieces/components/MoleculeComponent.h"
#include "board/session/Board.h"

namespace game {
namespace {

using namespace GameObjectType;

constexpr int BUSHES = getLayerIdFromType(BUSH_BLOCKER);
constexpr int MOST_LAMPS = 4;
constexpr std::array TARGET_TYPES{MATCH_OBJECT, ROW_BREAKER, COLUMN_BREAKER, BOMB_BREAKER, X_BREAKER, MUFFIN};

// ---- the pool, as the editor's dialog writes it ----

std::span<const PieceData> gameObjectPool(PieceData machine) {
    return machine["gameObjectData"].items();
}

rt::Name typeOf(PieceData entry) {
    return entry["gameObject"]["selectedItem"].asName();
}

double weightOf(PieceData entry) {
    return std::max(0, entry["itemScore"]["text"].asInt());
}

PieceData drawEntry(std::span<const PieceData> pool, rt::Random& random) {
    double total = 0;
    for (const PieceData entry : pool) total += weightOf(entry);
    double draw = random.uniform() * total;
    for (const PieceData entry : pool)
        if ((draw -= weightOf(entry)) < 0) return entry;
    return pool.front();
}

// ---- throwing ----

bool canBeTarget(const GameObject& piece) {
    const GameObject* cover = piece.board().getObject(piece.cell(), BUSHES);
    return std::ranges::count(TARGET_TYPES, piece.type()) && !(cover && cover->is(BUSH_BLOCKER)) &&
           !piece.hasComponentOfType(ComponentType::MOLECULE) &&
           !piece.hasModifier(ModifierType::CRYO_CHAMBER);
}

GameObject* setTarget(const Board& board) {
    ObjectList candidates;
    for (GameObject* piece : board.objects())
        if (canBeTarget(*piece)) candidates.push_back(piece);
    return candidates.empty() ? nullptr : board.random().pick(candidates);
}

void startFireMolecule(GameObject& machine, GameObject& target) {
    constexpr double BLINK = TransMachineObject::BLINK_SECONDS, FLIGHT = TransMachineObject::FLIGHT_SECONDS;
    MoleculeComponent::putOn(target, machine.data()["startMoleculeAt"].asInt(1),
                             TransMachineObject::moleculeExplodeAt(machine.data()));
    machine.state.molecule.convertedPiece = target.state.molecule.convertedPiece;
    machine.board().show(BLINK, happened::Flight{happened::Flight::Molecule, machine.id(), machine.cell(),
                                                 target.id(), target.cell(), target.color(), FLIGHT});
    target.showChange(BLINK + FLIGHT);
}

// Returns the piece that the last molecule flies to.
GameObject* fire(GameObject& machine, int molecules) {
    Board& board = machine.board();
    machine.state.turnCount = TransMachineObject::fireInterval(board);
    GameObject* targetPiece = nullptr;
    for (GameObject* target; molecules-- > 0 && (target = setTarget(board)); targetPiece = target)
        startFireMolecule(machine, *target);
    if (!targetPiece) return nullptr;
    board.show(0, happened::Acted{machine.id(), happened::Acted::Blinks});
    board.show(0, happened::Sound{"hm_sfx_trans_machine_throw"});
    return targetPiece;
}

void lightLamps(GameObject& machine, int movesCounted) {
    machine.state.variant = std::uint8_t(std::clamp(movesCounted, 0, MOST_LAMPS));
}

void showCount(GameObject& machine) {
    lightLamps(machine, TransMachineObject::fireInterval(machine.board()) - machine.state.turnCount);
    machine.showChange();
}

}  // namespace

GameObject* TransMachineObject::find(const AbstractBoard& board) {
    return board.getObjectByType(TRANS_MACHINE);
}

int TransMachineObject::fireInterval(const AbstractBoard& board) {
    int interval = FIRE_MOLECULES_EVERY_TURN;
    for (const GameObject* piece : board.objectsByColumn())
        if (piece->is(TRANS_MACHINE)) interval = piece->data()["fireMolecule"].asInt(interval);
    return interval;
}

int TransMachineObject::muffinLayer(PieceData machine) {
    int layer = 0;
    for (const PieceData entry : gameObjectPool(machine))
        if (typeOf(entry) == MUFFIN) layer = entry["muffinLayer"]["selectedIndex"].asInt();
    return std::clamp(layer, 0, 2);
}

const GameObjectDef* TransMachineObject::setConvertedPiece(const GameObject& machine) {
    const std::span<const PieceData> pool = gameObjectPool(machine.data());
    if (pool.empty()) return nullptr;
    Board& board = machine.board();
    const PieceData entry = drawEntry(pool, board.random());
    if (!std::ranges::count(TRANS_MACHINE_OBJECTS_WITH_COLOR, typeOf(entry)))
        return board.config().definition(typeOf(entry));

    const Color color = colorNamed(entry["gameObjectColor"]["selectedItem"].asName());
    return board.config().definitionForTypeAndColor(
        typeOf(entry), isMatchColor(color) ? color : board.random().pick(ColorConfig::MATCH_COLORS));
}

std::optional<Cell> TransMachineObject::fireMoleculeFTUE(GameObject& machine) {
    if (machine.state.marked) return std::nullopt;
    machine.state.marked = --machine.state.turnCount <= 0;
    const GameObject* target = machine.state.marked ? fire(machine, 1) : nullptr;
    showCount(machine);
    return target ? std::optional(target->cell()) : std::nullopt;
}

void TransMachineObject::create(GameObject& machine, const CreateData&) const {
    machine.state.turnCount = fireInterval(machine.board());
}

void TransMachineObject::setData(GameObject& machine, PieceData data) const {
    const int startTransMachineAt = std::max(0, data["startTransMachineAt"].asInt());
    machine.state.turnCount = data["fireMolecule"].asInt(machine.state.turnCount) - startTransMachineAt;
    lightLamps(machine, startTransMachineAt);
}

void TransMachineObject::hear(GameObject& machine, Moment moment) const {
    if (moment == Moment::Swap) machine.state.validSwap = true;
    if (moment != Moment::BoardReady || !std::exchange(machine.state.validSwap, false)) return;
    if (--machine.state.turnCount <= 0) fire(machine, machine.data()["moleculesToSpawn"].asInt(1));
    showCount(machine);
}

// Pieces that have a PieceClass, such as pies, and pieces that cannot be broken never get a molecule.
void MoleculeSpawnObject::setData(GameObject& marker, PieceData data) const {
    GameObject* piece = marker.board().getObject(marker.cell());
    if (!piece || piece->hasComponentOfType(ComponentType::MOLECULE)) return;
    if (piece->definition().pieceClass || !(piece->definition().flags & GameObjectFlags::BREAKABLE)) return;

    GameObject* machine = TransMachineObject::find(marker.board());
    MoleculeComponent::putOn(*piece, data.asInt(),
                             TransMachineObject::moleculeExplodeAt(machine ? machine->data() : PieceData()));
    piece->showChange();
    if (!machine || machine->state.molecule.convertedPiece) return;
    machine->state.molecule.convertedPiece = piece->state.molecule.convertedPiece;
    machine->showChange();
}

}  // namespace game
