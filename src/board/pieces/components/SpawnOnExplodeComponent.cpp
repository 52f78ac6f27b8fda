#include "board/pieces/components/SpawnOnExplodeComponent.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/BoardUtils.h"
#include "board/session/Board.h"

namespace game {
namespace {

using Settings = ComponentSettings::SpawnOnExplode;
using Cells = FixedList<Cell, MAX_CELLS>;

constexpr double CHARGE_DELAY = 1.5;
constexpr double CHARGE_FLIGHT = 1;

bool spawnsAtThisHit(const GameObject& piece, const Settings& settings) {
    const bool isLastHit = piece.explodeCount > piece.explodeNum;
    const bool spawnsAtEveryHit = settings.ignoreExplodeCount && piece.explodeNum > 0;
    return (isLastHit || spawnsAtEveryHit) && piece.explodeCount <= settings.explodeThreshold;
}

ObjectList findSpawnTargets(const Board& board, const Settings& settings) {
    BoardUtils::Filters filters{settings.onlyWithoutModifier ? !HasModifierFilter() : HasModifierFilter()};
    if (settings.filterColor != Color::NONE) filters.push_back(ColorFilter(settings.filterColor));
    if (!settings.filterTypes.empty()) filters.push_back(GameObjectTypeFilter(settings.filterTypes));

    ObjectList targets;
    for (GameObject* piece : BoardUtils::findGameObjects(board, settings.blockedLayers, filters))
        if (!piece->isHole()) targets.push_back(piece);
    return targets;
}

// If there are too few targets, some are chosen more than once.
Cells chooseRandomCells(Board& board, const Settings& settings, int count) {
    ObjectList targets = findSpawnTargets(board, settings);
    Cells cells;
    for (int i = 0; i < count && !targets.empty(); ++i) {
        if (i % targets.size() == 0) board.random().shuffle(targets);
        cells.push_back(targets[i % targets.size()]->cell());
    }
    return cells;
}

Cells chooseCellsByGoals(Board& board, const Settings& settings, int count) {
    ObjectList targets = findSpawnTargets(board, settings);
    board.random().shuffle(targets);
    ObjectBreakerUtil::goalBasedSort(targets, board);
    targets.truncate(count);
    Cells cells;
    for (const GameObject* target : targets) cells.push_back(target->cell());
    return cells;
}

Cells chooseCells(const GameObject& piece, const Settings& settings) {
    const int count = std::clamp(settings.count, 0, MAX_CELLS);
    Cells cells;
    switch (settings.strategy) {
    case Settings::Strategy::Random: return chooseRandomCells(piece.board(), settings, count);
    case Settings::Strategy::GoalBased: return chooseCellsByGoals(piece.board(), settings, count);
    case Settings::Strategy::ObjectLocation:
        while (cells.size() < count) cells.push_back(piece.cell());
        break;
    case Settings::Strategy::Nowhere: break;
    }
    return cells;
}

// A level may have its own list of what the pieces of a type leave behind.
std::span<const PieceData> spawnTableOfLevel(const GameObject& piece) {
    for (const PieceData entry : piece.board().level().data.items())
        if (entry["type"].asName() == nameOf(ComponentType::SPAWN_ON_EXPLODE) &&
            entry["object_type"].asName() == piece.type() && entry["spawn_table"].isList())
            return entry["spawn_table"].items();
    return {};
}

void takeOver(CreateData& spawn, PieceData row) {
    if (row["type"].truthy()) spawn.type = row["type"].asName();
    if (row["color"].truthy()) spawn.color = colorNamed(row["color"].asName());
    if (row["data"].truthy()) spawn.data = row["data"];
}

std::optional<CreateData> chooseSpawn(const GameObject& piece, const Settings& settings, Cell cell) {
    Board& board = piece.board();
    CreateData spawn{.color = settings.color, .cell = cell, .data = settings.data};
    if (!settings.types.empty()) spawn.type = board.random().pick(settings.types);
    if (!settings.modifierTypes.empty()) spawn.modifierType = board.random().pick(settings.modifierTypes);

    const GameObject* target = board.getObject(cell);
    if (!target && (spawn.type == Settings::TARGET || settings.colorOfTarget)) return std::nullopt;
    if (spawn.type == Settings::TARGET) spawn.type = target->type();
    if (settings.colorOfTarget) spawn.color = target->color();

    if (const auto table = spawnTableOfLevel(piece); !table.empty())
        takeOver(spawn, board.random().pick(table));
    if (!board.config().anyDefinitionOf(spawn.type)) return std::nullopt;
    return spawn;
}

void coatWithChocolate(GameObject& target) {
    if (!target.isOnBoard() || target.hasModifier()) return;
    target.board().show(0, happened::Effect{"cloningMachineCurrent", target.cell()});
    target.setModifier(ModifierType::CHOCOLATE);
    target.showChange();
}

void sendCharge(const GameObject& machine, GameObject& target) {
    machine.board().clock().after(CHARGE_DELAY, [&machine, &target] {
        if (!target.isOnBoard()) return;
        Board& board = machine.board();
        board.show(0, happened::Flight{happened::Flight::CloningCharge, machine.id(), machine.cell(),
                                       target.id(), target.cell(), target.color(), CHARGE_FLIGHT});
        board.clock().after(CHARGE_FLIGHT, [&target] { coatWithChocolate(target); });
    });
}

}  // namespace

void SpawnOnExplodeComponent::explode(GameObject& piece, GameObject*) const {
    const Settings& settings = piece.settings().spawnOnExplode;
    if (!piece.hasLocation() || !spawnsAtThisHit(piece, settings)) return;

    Board& board = piece.board();
    for (const Cell cell : chooseCells(piece, settings)) {
        if (settings.tween == Settings::Tween::CloningMachine) {
            if (GameObject* target = board.getObject(cell)) sendCharge(piece, *target);
        } else if (const std::optional<CreateData> spawn = chooseSpawn(piece, settings, cell)) {
            const bool flies = settings.tween == Settings::Tween::Launch;
            board.queueObjectSpawn(
                *spawn, {flies ? Arrival::Launched : Arrival::Placed, piece.cell(), settings.tweenInfo});
        }
    }
}

}  // namespace game
