#include "board/pieces/components/MoleculeComponent.h"

#include "board/pieces/classes/TransMachineObject.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr int MOST_DRAWS = 1000;
constexpr int HIGHEST_CHARGE = 1000;
constexpr rt::Name CONVERSION[]{"batteryRandomCurrent", "batteryRandomSparks", "batteryRandomGlow"};

bool hasMolecule(const GameObject& piece) {
    return piece.hasComponentOfType(ComponentType::MOLECULE);
}

void charge(GameObject& piece, int moleculeState, int moleculeExplodesAt) {
    piece.state.molecule = {
        .moleculeState = std::int16_t(std::clamp(moleculeState, 0, HIGHEST_CHARGE)),
        .moleculeExplodesAt = std::int16_t(std::clamp(moleculeExplodesAt, 0, HIGHEST_CHARGE)),
    };
}

// Chooses what the piece will become: something other than it is now, if the machine's pool has that.
void preSelectTransformedPiece(GameObject& piece) {
    const GameObject* machine = TransMachineObject::find(piece.board());
    const GameObjectDef*& convertedPiece = piece.state.molecule.convertedPiece;
    if (!machine || convertedPiece) return;
    for (int draws = 0; draws < MOST_DRAWS; ++draws) {
        convertedPiece = TransMachineObject::setConvertedPiece(*machine);
        if (convertedPiece != &piece.definition()) return;
    }
}

void loseCharge(GameObject& piece) {
    piece.state.molecule.moleculeMatched = true;
    if (--piece.state.molecule.moleculeState <= 0) return MoleculeComponent::removeMolecule(piece);
    piece.showChange(piece.animationOffset());
    piece.board().show(piece.animationOffset(), happened::Sound{"hm_sfx_trans_machine_break"});
}

void changePiece(GameObject& piece) {
    Board& board = piece.board();
    const GameObjectDef* result = piece.state.molecule.convertedPiece;
    const GameObject* machine = TransMachineObject::find(board);
    for (const rt::Name preset : CONVERSION) board.show(0, happened::Effect{preset, piece.cell()});
    MoleculeComponent::removeMolecule(piece);
    if (!result || !machine) return;

    CreateData data{.type = result->type, .color = result->color, .cell = piece.cell()};
    const bool isMuffin = result->type == GameObjectType::MUFFIN;
    if (isMuffin) data.data = PieceData(TransMachineObject::muffinLayer(machine->data()));
    GameObject& converted = board.factory().createModel(data);
    converted.state.ignoreFirstAnimation = isMuffin;
    if (converted.boardLayer() == piece.boardLayer()) board.removeObject(piece);
    board.addObject(converted);
    board.resettle();
    board.show(0, happened::Sound{"hm_sfx_trans_machine_transform"});
}

}  // namespace

void MoleculeComponent::putOn(GameObject& piece, int moleculeState, int moleculeExplodesAt) {
    if (!hasMolecule(piece)) piece.addComponent(ComponentType::MOLECULE);
    charge(piece, moleculeState, moleculeExplodesAt);
    preSelectTransformedPiece(piece);
}

void MoleculeComponent::removeMolecule(GameObject& piece) {
    if (!hasMolecule(piece)) return;
    piece.removeComponentByType(ComponentType::MOLECULE);
    piece.state.molecule = {};
    piece.showChange(piece.animationOffset());
    piece.board().show(piece.animationOffset(), happened::Sound{"hm_sfx_trans_machine_destroy"});
}

// The molecule loses a charge when it moves to the new special piece. It never moves to a rainbow.
void MoleculeComponent::handOver(GameObject& matchPiece, GameObject& made) {
    if (!hasMolecule(matchPiece)) return;
    const ComponentState::Molecule old = matchPiece.state.molecule;
    removeMolecule(matchPiece);
    if (old.moleculeState <= 1 || made.is(GameObjectType::RAINBOW) || made.is(GameObjectType::DOUBLE_RAINBOW))
        return;
    made.addComponent(ComponentType::MOLECULE);
    made.state.molecule = {old.convertedPiece, std::int16_t(old.moleculeState - 1)};
    preSelectTransformedPiece(made);
}

void MoleculeComponent::initializeFromData(GameObject& piece, const CreateData&) const {
    const ComponentSettings::Molecule& settings = piece.settings().molecule;
    charge(piece, settings.moleculeState, settings.moleculeExplodesAt);
}

void MoleculeComponent::explode(GameObject& piece, GameObject*) const {
    loseCharge(piece);
}

void MoleculeComponent::onExplode(GameObject& piece, GameObject& source) const {
    const bool inSameMatch = piece.matchCombo && piece.matchCombo == source.matchCombo;
    if (piece.isNearbyExplosion(source) && source.explodeFromPowerup.empty() && !inSameMatch)
        loseCharge(piece);
}

void MoleculeComponent::hear(GameObject& piece, Moment moment) const {
    ComponentState::Molecule& molecule = piece.state.molecule;
    if (moment == Moment::Swap) molecule.validSwap = true;
    if (moment != Moment::BoardReady || !std::exchange(molecule.validSwap, false)) return;
    if (std::exchange(molecule.moleculeMatched, false)) return;
    if (++molecule.moleculeState >= molecule.moleculeExplodesAt) return changePiece(piece);
    piece.showChange();
}

}  // namespace game
