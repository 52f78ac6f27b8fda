#include "board/boosters/TapBoosters.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/pieces/classes/Blocker2x2Object.h"
#include "board/pieces/classes/ColorPieObject.h"
#include "board/pieces/components/MoleculeComponent.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr int BOMB_RADIUS = 3;
constexpr int HONEY_LAYER = GameObjectType::getLayerIdFromType(GameObjectType::HONEY);
constexpr int CLEARABLE_LAYER = GameObjectType::getLayerIdFromType(GameObjectType::CLEARABLE);

GameObject* firstPieceAlong(const Board& board, Cell from, Cell step) {
    for (Cell cell = from; board.contains(cell); cell = cell + step)
        if (GameObject* piece = board.getObject(cell); piece && !piece->isHole()) return piece;
    return nullptr;
}

// Stops when the piece has left the board, so that it does not count towards a goal twice.
void hitRepeatedly(GameObject& piece, int times, rt::Name source = {}) {
    for (; times > 0 && piece.isOnBoard(); --times) {
        piece.exploded = false;
        piece.explode(0, nullptr, source);
    }
}

int hitsToClear(const GameObject& piece) {
    // An iced muffin has one layer more than its explodeNum, because its explodeCount starts at -1.
    int spare = std::max(piece.explodeNum, piece.layerCount());
    if (piece.is(GameObjectType::COW))
        spare = 1;
    else if (piece.hasComponentOfType(ComponentType::SPAWN_ON_EXPLODE) ||
             piece.is(GameObjectType::SURPRISE_BOX))
        spare = piece.layerCount();
    else if (piece.is(GameObjectType::CHERRY_BOMB))
        spare = piece.layerCount() - 1;

    // A cage or a chamber absorbs some hits before the piece itself is hit.
    if (piece.hasModifier(ModifierType::CAGE))
        spare += std::max(piece.modifier.explodeNum - piece.modifier.explodeCount, 1);
    if (piece.hasModifier(ModifierType::CRYO_CHAMBER)) ++spare;
    return std::max(spare, 0) + 1;
}

}  // namespace

bool TapBooster::checkSprite(const GameObject* piece) {
    return piece && (piece->breakable() || ColorPieObject::isPie(*piece) ||
                     piece->hasModifier(ModifierType::CRYO_CHAMBER));
}

void TapBooster::onTap(Cell cell) {
    GameObject* piece = _board.getObject(cell);
    if (!_board.interactable() || !checkSprite(piece)) return;
    _stage.onBoosterStart();
    onGameObjectTap(*piece);
}

void TapBooster::onGameObjectTap(GameObject& piece) {
    const GameObject* origin = originFor(piece);
    if (!origin) return;
    _origin = origin->id();
    beginEffect();
    _stage.onBoosterTap();
    _stage.playEffect(*this, *origin);
}

void TapBooster::playBurst() {
    GameObject* origin = _board.find(std::exchange(_origin, {}));
    if (!origin || !origin->isOnBoard() || !boardIsAsItWasLeft()) return;
    _struck = true;
    strike(*origin);
    resettle();
}

void TapBooster::onEffectComplete() {
    report(_struck ? Outcome::Used : Outcome::Cancelled);
}

void TapBooster::testActivateBooster(double fraction) {
    const ObjectList pieces = _board.objects();
    if (pieces.empty()) return;
    int last = 0;
    while (last + 1 < pieces.size() && pieces[last + 1]->key() == pieces[last]->key() + 1) ++last;
    onGameObjectTap(*pieces[std::min(int(last * fraction), last)]);
}

// ---- the mallet ----

void SingleBlockBreakerBooster::strike(GameObject& piece) {
    for (const int layer : {HONEY_LAYER, CLEARABLE_LAYER, Layer::OBSTRUCTIONS})
        if (GameObject* below = _board.getObject(piece.cell(), layer))
            hitRepeatedly(*below, (layer == CLEARABLE_LAYER ? below->layerCount() : below->explodeNum) + 1);

    MoleculeComponent::removeMolecule(piece);
    if (ColorPieObject::isPie(piece) && piece.hasModifier())
        while (piece.hasModifier()) piece.explodeModifier();
    else if (ColorPieObject::isPie(piece))
        ColorPieObject::explodeWithColor(piece, Color::RANDOM);
    else if (Blocker2x2Object::isBlocker(piece))
        hitRepeatedly(piece, 1);
    else
        hitRepeatedly(piece, hitsToClear(piece), ExplodeSource::SINGLE_BLOCK_BREAKER);
    _board.shakeBoard();
}

// ---- the tug and the lighthouse ----

GameObject* RowBreakerBooster::originFor(GameObject& tapped) const {
    return firstPieceAlong(_board, {_board.width() - 1, tapped.cell().y}, {-1, 0});
}

void RowBreakerBooster::strike(GameObject& origin) {
    ObjectList hit;
    ObjectBreakerUtil::breakRow(origin, 1,
                                {LINE_BOOSTER_RUN_UP, SWEEP_SECONDS / MAX_COLUMNS, BreakBy::Booster, &hit});
    _board.clock().at(LINE_BOOSTER_RUN_UP, [board = &_board] { board->shakeBoard(); });
}

GameObject* ColumnBreakerBooster::originFor(GameObject& tapped) const {
    return firstPieceAlong(_board, {tapped.cell().x, 0}, {0, 1});
}

void ColumnBreakerBooster::strike(GameObject& origin) {
    ObjectList hit;
    ObjectBreakerUtil::breakColumn(origin, 1,
                                   {LINE_BOOSTER_RUN_UP, SWEEP_SECONDS / MAX_ROWS, BreakBy::Booster, &hit});
    _board.clock().at(LINE_BOOSTER_RUN_UP, [board = &_board] { board->shakeBoard(); });
}

// ---- the bomb ----

void BombBreakerBooster::onTap(Cell cell) {
    if (!_board.interactable()) return;
    _stage.onBoosterStart();
    if (GameObject* piece = _board.getObject(cell); piece && piece->breakable()) onGameObjectTap(*piece);
}

void BombBreakerBooster::onGameObjectTap(GameObject& piece) {
    _board.show(0, happened::Blast{BreakType::BOMB, piece.cell(), piece.color()});
    ObjectBreakerUtil::breakDiamond(piece, BOMB_RADIUS);
    report(Outcome::Used);
}

// ---- the hand ----

void SwapAnywhereBooster::onGameObjectTap(GameObject& piece) {
    if (!piece.interactable()) return;
    activated = true;
    _stage.onBoosterTap();
    const GameObject* first = _board.find(_first);
    if (!first) return choose(&piece);
    if (first == &piece) return choose(nullptr);
    if (!_board.boardSwapper().canSwap(*first, piece)) return;

    _second = piece.id();
    beginEffect();
    _stage.mark(nullptr);
    _stage.playSwap(*this, *first, piece);
}

void SwapAnywhereBooster::choose(const GameObject* first) {
    _first = first ? first->id() : ObjectId();
    activated = false;
    _stage.mark(first);
}

void SwapAnywhereBooster::onEffectComplete() {
    GameObject* first = _board.find(std::exchange(_first, {}));
    GameObject* second = _board.find(std::exchange(_second, {}));
    if (!first || !second || !boardIsAsItWasLeft() || !_board.boardSwapper().canSwap(*first, *second)) {
        activated = _board.boosterPlaying = false;
        return;
    }
    // The stage has already shown how the two pieces change places.
    for (const auto& [piece, other] : {std::pair(first, second), std::pair(second, first)})
        _board.show(
            0, happened::Moved{piece->id(), piece->cell(), {PathPoint::at(other->cell())}, Motion::Jump});
    _board.exchange(*first, *second);
    report(Outcome::Used);
}

}  // namespace game
