// Maps the names in the definitions to the classes that implement them. A new component, modifier, piece
// class or manager gets its line here.
#include "board/pieces/classes/Blocker2x2Object.h"
#include "board/pieces/classes/CherryBombObject.h"
#include "board/pieces/classes/ColorPieObject.h"
#include "board/pieces/classes/FloorTiles.h"
#include "board/pieces/classes/PumpkinObject.h"
#include "board/pieces/classes/SnailObject.h"
#include "board/pieces/classes/SnailShellObject.h"
#include "board/pieces/classes/SpinachCannonObject.h"
#include "board/pieces/classes/SplasherObject.h"
#include "board/pieces/classes/SurpriseBoxObject.h"
#include "board/pieces/classes/TransMachineObject.h"
#include "board/pieces/components/BreakerComponent.h"
#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/pieces/components/MoleculeComponent.h"
#include "board/pieces/components/MorphComponent.h"
#include "board/pieces/components/RuleComponents.h"
#include "board/pieces/components/SpawnOnExplodeComponent.h"
#include "board/pieces/managers/ColorChangerManager.h"
#include "board/pieces/managers/ConveyorBeltManager.h"
#include "board/pieces/managers/CreepManager.h"
#include "board/pieces/managers/ObjectSpinnerManager.h"
#include "board/pieces/managers/PathChaseManager.h"
#include "board/pieces/managers/PumpkinManager.h"
#include "board/pieces/managers/SnailMatchManager.h"
#include "board/pieces/modifiers/Modifiers.h"

namespace game {
namespace {

template <class Behavior> constexpr Behavior THE{};

struct ClassOfType {
    rt::Name type;
    const PieceClass* pieceClass;
};
constexpr ClassOfType PIECE_CLASSES[]{
    {GameObjectType::DONUT, &THE<DonutObject>},
    {GameObjectType::BROWNIE_PLATE, &THE<BrowniePlateObject>},
    {GameObjectType::COLOR_PIE, &THE<ColorPieObject>},
    {GameObjectType::COLOR_PIE_5, &THE<ColorPieObject>},
    {GameObjectType::PUMPKIN, &THE<PumpkinObject>},
    {GameObjectType::SNAIL_HEAD, &THE<SnailHeadObject>},
    {GameObjectType::SNAIL_BODY, &THE<SnailBodyObject>},
    {GameObjectType::SNAIL_TAIL, &THE<SnailTailObject>},
    {GameObjectType::SNAIL_SHELL, &THE<SnailShellObject>},
    {GameObjectType::SNAIL_SHELL_SPAWNER, &THE<SnailShellObjectSpawn>},
    {GameObjectType::DISCO_SQUARE, &THE<DiscoSquareObject>},
    {GameObjectType::PIECE_SWAPPER, &THE<PieceSwapperObject>},
    {GameObjectType::ROCKET_POP, &THE<RocketPopObject>},
    {GameObjectType::ROCKET_POP_OTHER, &THE<RocketPopObject>},
    {GameObjectType::TRANS_MACHINE, &THE<TransMachineObject>},
    {GameObjectType::TRANS_MACHINE_MOLECULE, &THE<MoleculeSpawnObject>},
    {GameObjectType::SPINACH_CANNON, &THE<SpinachCannonObject>},
    {GameObjectType::CHERRY_BOMB, &THE<CherryBombObject>},
    {GameObjectType::SURPRISE_BOX, &THE<SurpriseBoxObject>},
    {GameObjectType::SPLASHER, &THE<SplasherObject>},
};

template <class Manager> std::unique_ptr<SpecialObjectManager> create(Board& board) {
    return std::make_unique<Manager>(board);
}

struct ManagerOfKind {
    rt::Name kind;
    std::unique_ptr<SpecialObjectManager> (*create)(Board&);
};
constexpr ManagerOfKind MANAGERS[]{
    {SpecialObjectManager::PUMPKIN, create<PumpkinManager>},
    {SpecialObjectManager::CONVEYOR_BELT, create<ConveyorBeltManager>},
    {SpecialObjectManager::PATH_CHASE, create<PathChaseManager>},
    {SpecialObjectManager::OBJECT_SPINNER, create<ObjectSpinnerManager>},
    {SpecialObjectManager::CREEP, create<CreepManager>},
    {SpecialObjectManager::COLOR_CHANGER, create<ColorChangerManager>},
    {SpecialObjectManager::SNAIL, create<SnailMatchManager>},
};

}  // namespace

const AbstractGameObjectComponent* componentOfType(ComponentType type) {
    switch (type) {
    case ComponentType::BREAKER: return &THE<BreakerComponent>;
    case ComponentType::MORPH: return &THE<MorphComponent>;
    case ComponentType::GOAL_THRESHOLD: return &THE<GoalThresholdComponent>;
    case ComponentType::PROXIMITY_EXPLODE: return &THE<ProximityExplodeComponent>;
    case ComponentType::OBSTRUCTION: return &THE<ObstructionComponent>;
    case ComponentType::COLLECTION_TARGET: return &THE<CollectionTargetComponent>;
    case ComponentType::CONTROLLABLE: return &THE<ControllableComponent>;
    case ComponentType::COUNTDOWN: return &THE<CountdownComponent>;
    case ComponentType::CREEP: return &THE<CreepComponent>;
    case ComponentType::MOLECULE: return &THE<MoleculeComponent>;
    case ComponentType::SPAWN_ON_EXPLODE: return &THE<SpawnOnExplodeComponent>;
    case ComponentType::CLEARABLE: return &THE<ClearableComponent>;
    case ComponentType::LAYERED: return &THE<LayeredComponent>;
    default: return nullptr;
    }
}

const AbstractGameObjectModifier& modifierOfType(ModifierType type) {
    switch (type) {
    case ModifierType::CAGE: return THE<CageModifier>;
    case ModifierType::SPINACH: return THE<SpinachModifier>;
    case ModifierType::CHOCOLATE: return THE<ChocolateModifier>;
    case ModifierType::CRYO_CHAMBER: return THE<CryoChamberModifier>;
    default: return THE<AbstractGameObjectModifier>;
    }
}

const PieceClass* pieceClassOfType(rt::Name type) {
    const auto found = std::ranges::find(PIECE_CLASSES, type, &ClassOfType::type);
    return found == std::end(PIECE_CLASSES) ? nullptr : found->pieceClass;
}

std::unique_ptr<SpecialObjectManager> createSpecialObjectManager(rt::Name kind, Board& board) {
    const auto found = std::ranges::find(MANAGERS, kind, &ManagerOfKind::kind);
    return found == std::end(MANAGERS) ? nullptr : found->create(board);
}

}  // namespace game
