#include "board/breaks/MolotovTargetFinder.h"
#include "board/breaks/ObjectBreakerUtil.h"
#include "board/match/MatchType.h"
#include "board/model/BoardUtils.h"
#include "board/model/GameObjectUtil.h"
#include "board/pieces/classes/Blocker2x2Object.h"
#include "board/pieces/components/BreakerComponent.h"
#include "board/session/Board.h"

namespace game::ObjectBreakerUtil {
namespace {

constexpr double ROCKET_CELLS_PER_SECOND = 5;
constexpr int TARGETS_OF_TWO_ROCKETS = 3;
constexpr double TRUCK_SHOOTS_AFTER = 0.6;
constexpr double TRUCK_DELIVERS_AFTER = 1.8;

// ---- rockets ----

struct Cargo {
    MatchType combination;
    BreakType shape;
    double extraDelay = 0;
};
constexpr Cargo CARGOES[]{
    {MatchType::MATCH_ROCKET_COLUMNBREAKER, BreakType::COLUMN},
    {MatchType::MATCH_ROCKET_ROWBREAKER, BreakType::ROW},
    {MatchType::MATCH_ROCKET_XBREAKER, BreakType::X, 0.2},
    {MatchType::MATCH_ROCKET_BOMBBREAKER, BreakType::BOMB},
};

bool objectHasMorphType(const GameObject& piece, MatchType combination) {
    return piece.hasComponentOfType(ComponentType::MORPH) && piece.state.morphType == nameOf(combination);
}

const Cargo* cargoOf(const GameObject& rocket) {
    for (const Cargo& cargo : CARGOES)
        if (objectHasMorphType(rocket, cargo.combination)) return &cargo;
    return nullptr;
}

bool isWorthARocket(const GameObject& piece) {
    return piece.breakable() && !piece.isHole() && !isSpokenFor(piece) &&
           !piece.board().molotovTargets[piece.key()];
}

void flyTo(GameObject& rocket, GameObject& target) {
    Board& board = rocket.board();
    const double start = hitTime(rocket);
    const double flight = rocket.cell().distanceTo(target.cell()) / ROCKET_CELLS_PER_SECOND;
    board.show(start, happened::Flight{happened::Flight::Rocket, rocket.id(), rocket.cell(), target.id(),
                                       target.cell(), rocket.color(), flight});
    board.molotovTargets.set(target.key());

    double impact = start + flight;
    if (const Cargo* cargo = cargoOf(rocket)) {
        impact += cargo->extraDelay;
        board.show(impact, happened::Blast{cargo->shape, target.cell(), rocket.color()});
        BreakerComponent::applyBreakerToObject(cargo->shape, target, impact, rocket.color());
    }
    if (target.isOnBoard()) target.explode(impact, &rocket, GameObjectType::BUTTERFLY);
}

// ---- attacks ----

// A random line may consist of holes only, so there are several tries.
template <class Find> GameObject* pickLine(Board& board, int lineCount, int attackSize, Find pieceOfLine) {
    const int margin = attackSize / 2;
    for (int tries = lineCount - 2 * margin; tries > 0; --tries)
        if (GameObject* piece = pieceOfLine(board, margin + board.random().below(lineCount - margin)))
            return piece;
    return nullptr;
}

constexpr Cell SQUARE[]{{1, 0}, {0, 1}, {1, 1}, {0, 0}};

GameObject* pickSquare(Board& board) {
    ObjectList corners;
    for (GameObject* piece : board.objectsByColumn()) {
        const auto isOffField = [&](Cell offset) {
            return !board.contains(piece->cell() + offset) || board.isHole(piece->cell() + offset);
        };
        if (std::ranges::none_of(SQUARE, isOffField)) corners.push_back(piece);
    }
    return corners.empty() ? nullptr : board.random().pick(corners);
}

GameObject* pickAttackTarget(Board& board, AttackStyle style, int attackSize) {
    switch (style) {
    case AttackStyle::Column:
        return pickLine(board, board.width() - 1, attackSize, GameObjectUtil::getLastBreakableElementColumn);
    case AttackStyle::Row:
        return pickLine(board, board.height(), attackSize, GameObjectUtil::getFirstBreakableElementRow);
    case AttackStyle::Square: return pickSquare(board);
    case AttackStyle::None: break;
    }
    return nullptr;
}

}  // namespace

void butterflyEffectThenMorph(GameObject& rocket) {
    if (!rocket.hasLocation()) return;
    Board& board = rocket.board();
    int flights = objectHasMorphType(rocket, MatchType::MATCH_ROCKET_ROCKET) ? TARGETS_OF_TWO_ROCKETS : 1;

    ObjectList candidates;
    for (GameObject* piece : board.objectsByColumn())
        if (piece != &rocket && isWorthARocket(*piece)) candidates.push_back(piece);
    board.random().shuffle(candidates);
    MolotovTargetFinder(board, candidates).findMolotovTarget(flights);

    for (GameObject* candidate : candidates) {
        if (!candidate->isOnBoard() || board.molotovTargets[candidate->key()]) continue;
        GameObject* target =
            Blocker2x2Object::isBlocker(*candidate) ? Blocker2x2Object::findMaster(*candidate) : candidate;
        if (target) flyTo(rocket, *target);
        if (--flights == 0) return;
    }
}

bool morphWithBooster(Board& board, rt::Name type, BoosterFrom from) {
    const ObjectList fruit =
        BoardUtils::findGameObjects(board, {},
                                    {GameObjectMatchableFilter(), !HasModifierFilter(),
                                     GameObjectTypeFilter(GameObjectType::MATCH_OBJECT)});
    if (fruit.empty() || fruit.size() <= board.config().features().minTargetForMorph) return false;

    GameObject& target = *board.random().pick(fruit);
    const auto morph = [&target, type] {
        morphObjectTo(target, {&type, 1}, Color::NONE, MorphEffect::Spark);
    };
    if (from == BoosterFrom::Player) {
        morph();
        return true;
    }
    target.setModifier(ModifierType::MORPH);
    board.clock().after(TRUCK_SHOOTS_AFTER, [&target] {
        target.board().bus().send(&BoardListener::onTruckRainbow, target.cell());
    });
    board.clock().after(TRUCK_DELIVERS_AFTER, morph);
    return true;
}

GameObject* morphObjectTo(GameObject& piece, Types types, Color color, MorphEffect effect) {
    if (!piece.isOnBoard() || types.empty()) return nullptr;
    Board& board = piece.board();
    GameObject& morphed = board.factory().createModel({.type = board.random().pick(types),
                                                       .color = color == Color::NONE ? piece.color() : color,
                                                       .cell = piece.cell()});
    board.morphObject(piece, morphed, effect);
    return &morphed;
}

ObjectList morphRandomOfTheSameColor(GameObject& origin, Types types, int count) {
    const auto checkObjectMatchColor = [&](const GameObject& piece) {
        return (origin.color() == Color::ANY || origin.color() == piece.color()) &&
               piece.is(GameObjectType::MATCH_OBJECT) && !piece.hasComponentOfType(ComponentType::MORPH);
    };
    ObjectList chosen;
    for (GameObject* piece : origin.board().objectsByColumn())
        if (piece != &origin && checkObjectMatchColor(*piece)) chosen.push_back(piece);
    origin.board().random().shuffle(chosen);
    chosen.truncate(count);
    if (!types.empty())
        for (GameObject*& piece : chosen) piece = morphObjectTo(*piece, types);
    return chosen;
}

AttackStyle attackStyleNamed(rt::Name name) {
    if (name == rt::Name("column")) return AttackStyle::Column;
    if (name == rt::Name("row")) return AttackStyle::Row;
    return name == rt::Name("2x2") ? AttackStyle::Square : AttackStyle::None;
}

double runAttackLogic(Board& board, AttackStyle style, int attackSize, Types effects) {
    GameObject* target = pickAttackTarget(board, style, attackSize);
    if (!target) return 0;
    for (const rt::Name preset : effects) board.show(0, happened::Effect{preset, target->cell()});

    const Wave wave{board.clock().now(), EXPLODE_DELAY_DURATION};
    if (style == AttackStyle::Column) {
        breakColumn(*target, attackSize, wave);
        return board.height() * wave.step;
    }
    if (style == AttackStyle::Row) {
        breakRow(*target, attackSize, wave);
        return board.width() * wave.step;
    }
    for (const Cell offset : SQUARE)
        if (GameObject* piece = board.getObject(target->cell() + offset)) piece->explode();
    return wave.step;
}

}  // namespace game::ObjectBreakerUtil
