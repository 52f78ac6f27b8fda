// Hide and seek
//
// The runner lies under grease, with only his head showing. Freeing his last cell catches him, which counts
// for the first goal that is still open; a player who takes too long sees him run away. Either way he comes
// back once the board has settled, and hides where the grease is thick. If his catch completed a goal, new
// grease floods the board first.
//
// His return is an interlude, which waits for the runner on screen if there is one. So is his first
// appearance, in the place that the level gave him.
#include "board/objectives/runner/KRZDManager.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/BoardUtils.h"
#include "board/model/GameObjectUtil.h"
#include "board/pieces/classes/SnailObject.h"
#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/session/Board.h"

namespace game {
namespace {

using namespace GameObjectType;

constexpr std::array LAYERS_TO_CLEAR{4, 6, 8, 10, 12, 14};
constexpr int HITS_PER_CELL = 3;
constexpr int MOST_SWARMS = 10;
constexpr int MOVES_SAFE_FROM_ESCAPE = 5;

std::optional<Cell> sizeNamed(std::string_view key) {
    const auto isLength = [](char digit) { return digit >= '1' && digit <= '9'; };
    if (key.size() != 3 || !isLength(key[0]) || key[1] != 'x' || !isLength(key[2])) return std::nullopt;
    return Cell{key[0] - '0', key[2] - '0'};
}

bool isTrue(const PieceData& entry) {
    return entry.truthy() && !entry.isNumber() && !entry.isText() && !entry.isList() && !entry.isRecord();
}

void grease(Board& board, Cell cell, int extraLayers) {
    if (board.getObject(cell, getLayerIdFromType(BUSH_BLOCKER))) return;
    if (GameObject* cover = board.getObject(cell, Layer::OBSTRUCTIONS)) {
        cover->explodeCount =
            std::min(cover->explodeCount, std::max(cover->explodeCount - extraLayers - 1, 0));
        return cover->showChange();
    }
    board.addObject(board.factory().createModel(
        {.type = GREASE, .color = Color::ANY, .cell = cell, .data = PieceData(extraLayers)}));
}

// Removes the piece from the cell that the runner's head takes. If it is a special piece, a fruit elsewhere
// turns into one like it.
void makeRoomForHead(GameObject& piece) {
    Board& board = piece.board();
    if (GameObjectUtil::isPowerup(piece)) ObjectBreakerUtil::morphWithBooster(board, piece.type());
    if (SnailObject::isSnail(piece)) piece.explode();
    if (piece.isOnBoard()) board.removeObject(piece);
}

}  // namespace

KRZDManager::KRZDManager(Board& board)
    : OrderFulfillmentManager(board, ObjectiveType::KRZD), _interlude(board) {}

void KRZDManager::init() {
    OrderFulfillmentManager::init();
    if (const GameObject* runner = getSkidderRef()) _placed = Hideout::of(*runner);
    _returnDue = _placed.has_value();
    readSizes();
}

void KRZDManager::reset() {
    OrderFulfillmentManager::reset();
    _interlude.forget();
    _sizes.clear();
    _placed = _previous = std::nullopt;
    _goalToFlood = nullptr;
    _swaps = 0;
    if (_view) std::exchange(_view, nullptr)->dismiss();
}

Recollection KRZDManager::remember() {
    return [this, others = OrderFulfillmentManager::remember(), swaps = _swaps, previous = _previous,
            covered = _maxGoalsRemaining] {
        others();
        _swaps = swaps;
        _previous = previous;
        _maxGoalsRemaining = covered;
    };
}

void KRZDManager::readSizes() {
    bool listed = false;
    for (const PieceData& record : board().level().data.items()) {
        if (record["type"].asName() != rt::Name("skidders")) continue;
        listed = true;
        for (const PieceData& entry : record.items())
            if (const auto size = sizeNamed(entry.key()); size && isTrue(entry) && !_sizes.full())
                _sizes.push_back(*size);
    }
    if (!listed && _placed) _sizes.push_back(_placed->size);
}

int KRZDManager::getCustomerLimit() const {
    return std::max(int(board().goals.size()), 1);
}

// The runner's first arrival, after the opening cascade, must not count as one of the player's moves.
bool KRZDManager::countsMoves() const {
    return board().swapCount() > 0;
}

GameObject* KRZDManager::getSkidderRef() const {
    const ObjectList found = BoardUtils::findGameObjects(board(), {}, {}, Layer::TARGETS);
    return !found.empty() && found.front()->is(SKIDDER) ? found.front() : nullptr;
}

double KRZDManager::calculateGoalsRemainingRatio() {
    if (isBeaten()) return 1;
    const int goals = int(board().goals.size());
    const double uncovered =
        _maxGoalsRemaining > 0 ? std::max(1 - double(countObstructions()) / _maxGoalsRemaining, 0.0) : 0;
    return (goals - customersLeft() + uncovered) / goals;
}

IObjectiveManager::Counts KRZDManager::goalDetails() const {
    int left = 0;
    for (const LevelRequirementDef& goal : board().goals) left += goal.left();
    return {{"krzdLeft", left}};
}

// ---- leaving ----

void KRZDManager::updateGoalValues(Customer& customer, GameObject& piece) {
    OrderFulfillmentManager::updateGoalValues(customer, piece);
    if (!piece.is(SKIDDER)) return;
    explodeHead(piece.animationOffset());
    if (_view) _view->setEnterBoardReady(false);
    _swaps = 0;
    _returnDue = !isBeaten();
    board().forgetUndoSteps();
    if (customer.goal().isComplete()) _goalToFlood = &customer.goal();
}

void KRZDManager::explodeHead(double time) {
    for (const rt::Name type : {SKIDDER_HEAD, SKIDDER_HEAD_SIDEWAYS})
        if (GameObject* head = board().getObjectByType(type)) head->explode(time);
}

void KRZDManager::onFinalizeMove() {
    OrderFulfillmentManager::onFinalizeMove();
    _interlude.onFinalizeMove();
    if (isBeaten() || _returnDue || !getSkidderRef()) return;

    const auto current = std::ranges::find(board().goals, false, &LevelRequirementDef::isComplete);
    const int patience = current->data.moves_till_run.asInt();
    if (_view) _view->setBucketTelegraph(patience - _swaps);
    if (patience > 0 && _swaps >= patience && board().matchManager().moveLeft() > MOVES_SAFE_FROM_ESCAPE)
        runAway();
}

void KRZDManager::runAway() {
    _swaps = 0;
    _returnDue = true;
    board().removeObject(*getSkidderRef());
    explodeHead();
    board().resettle();
    if (_view) _view->triggerMessage(IKRZDView::RUN_WITH);
}

// ---- coming back ----

void KRZDManager::callRunnerBack() {
    if (!_returnDue || !board().settled() || !board().matchManager().playing()) return;
    _returnDue = false;
    _interlude.begin([this] { comeBack(); },
                     _view ? Interlude::Audience::Watching : Interlude::Audience::None);
    if (_view) _view->setEnterBoardReady();
}

void KRZDManager::comeBack() {
    if (_goalToFlood) floodBoard(*std::exchange(_goalToFlood, nullptr));
    if (!getSkidderRef()) addNewSkidder();
    revealSkidder();
}

void KRZDManager::floodBoard(const LevelRequirementDef& goal) {
    FixedList<const GameObject*, MAX_CELLS> slots;  // one for each cell; null for a hole
    for (const GameObject* piece : board().objects()) {
        if (piece->isHole() || !board().contains(piece->cell())) continue;
        while (slots.size() < piece->cell().y * board().width() + piece->cell().x) slots.push_back(nullptr);
        slots.push_back(piece);
    }
    board().random().shuffle(slots);
    slots.truncate(slots.size() * std::clamp(goal.data.percent_to_flood.asInt(), 0, 100) / 100);
    for (const GameObject* piece : slots)
        if (piece) grease(board(), piece->cell(), std::max(goal.data.layer_to_flood.asInt(), 0));
    if (!slots.empty()) board().show(0, happened::Sound{"hm_sfx_krzd_grease_splat"});
}

void KRZDManager::addNewSkidder() {
    const std::optional<Hideout> hideout = chooseHideout();
    if (!hideout) return;
    _previous = hideout;
    _maxGoalsRemaining = hideout->size.x * hideout->size.y * HITS_PER_CELL;
    createNewSkidder(*hideout);
}

// Chooses one of the greased hideouts. Without grease, the runner hides where he was last time, else in any
// place that fits, else where the level put him at first.
std::optional<Hideout> KRZDManager::chooseHideout() {
    const int swarms = board().config().features().krzdGreaseSwarm ? MOST_SWARMS : 0;
    FixedList<Hideout, 16> greased;
    std::optional<Hideout> bare;
    for (int swarm = 0; swarm <= swarms; ++swarm) {
        if (swarm > 0) floodBoard(board().goals.front());
        greased.clear();
        bare.reset();
        for (const Cell size : _sizes) {
            const std::optional<Hideout> best = findBestHideout(board(), size);
            if (best && hasGreaseOverKRZD(board(), *best))
                greased.push_back(*best);
            else if (best)
                bare = best;
        }
        if (!bare) break;
    }
    if (!greased.empty()) return board().random().pick(greased);
    return _previous ? _previous : bare ? bare : _placed;
}

void KRZDManager::createNewSkidder(const Hideout& hideout) {
    if (GameObject* other = board().getObject(hideout.origin, Layer::TARGETS)) board().removeObject(*other);
    board().addObject(board().factory().createModel(
        {.type = SKIDDER, .color = Color::ANY, .cell = hideout.origin, .data = hideout.sizeKey()}));
}

void KRZDManager::revealSkidder() {
    if (_view) _view->showReveal();
    board().resettle();
    if (const GameObject* runner = getSkidderRef()) revealHead(Hideout::of(*runner));
}

void KRZDManager::revealHead(const Hideout& hideout) {
    const Cell cell = hideout.headCell();
    explodeHead();
    if (!board().contains(cell) || board().isHole(cell)) return;
    for (const int layer : LAYERS_TO_CLEAR)
        if (GameObject* piece = board().getObject(cell, layer); piece && layer != Layer::TARGETS)
            makeRoomForHead(*piece);

    GameObject& head =
        board().factory().createModel({.type = hideout.headType(), .color = Color::ANY, .cell = cell});
    board().addObject(head);
    CollectionTargetComponent::onIceRemoved(head);
}

// ---- the rest of the game ----

void KRZDManager::makeAllActiveCustomersReact(rt::Name reaction) const {
    if (reaction == REACT_KEEP_PLAYING) reaction = IKRZDView::IDLE;
    if (reaction == REACT_FAILED_LEVEL) reaction = IKRZDView::LOSE;
    if (_view) _view->triggerMessage(reaction);
}

void KRZDManager::onKeepPlaying(int extraMoves) {
    if (_returnDue) return callRunnerBack();
    OrderFulfillmentManager::onKeepPlaying(extraMoves);
}

void KRZDManager::onTimePassed(double seconds) {
    OrderFulfillmentManager::onTimePassed(seconds);
    _interlude.onTimePassed(seconds);
}

}  // namespace game
