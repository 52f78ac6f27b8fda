// How a move runs
//
// A swipe only leaves a message for the board's state machine (BoardFSMBuilder has the order of its steps);
// advanceTime does the rest. It lets the machine run until a step has to be seen, such as a swap, a fall or a
// round of explosions. All that has happened by then is one *pass*:
//
//   1. the model's clock runs through the delayed hits of the pass, in the order of their times;
//   2. the stage gets the list of happenings, and the board waits until the stage reports that it was seen;
//   3. the marks of hits are cleared, the pieces that have left go back to the pool, and the machine goes on.
//
// No rule depends on how long the second step takes, or on whether there is a stage. Without one, a single
// call of advanceTime carries a move to its end, and the same seed gives the same game as on screen.
//
// Code that changes the board from outside (a booster, the bonus after a win) needs no machinery of its own:
// its happenings make the next pass, and `resettle` lets the pieces fall afterwards.
#include "board/session/Board.h"

#include "board/gravity/BoardSpawner.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/BoardBuilder.h"
#include "board/session/BoardFSMBuilder.h"
#include "board/session/GameController.h"
#include "board/session/UndoStep.h"
#include "data/Log.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Board");

// A level of one colour would cascade for ever. The longest bonus after a win takes about a third of this.
constexpr int MOST_STEPS_IN_A_MOVE = 1000;
constexpr double LONGEST_PASS_SECONDS = 60;
constexpr double RAINBOW_NUDGE_SECONDS = 0.3;

bool isFedBy(const GameObject& piece, const GameObject& rainbow) {
    return GameObjectUtil::takesWholeColor(rainbow) &&
           piece.hasComponentOfType(ComponentType::SPAWN_ON_EXPLODE);
}

class Raised {
public:
    explicit Raised(bool& flag) : _flag(flag) { _flag = true; }
    ~Raised() { _flag = false; }

private:
    bool& _flag;
};

}  // namespace

Board::Board(GameController& controller, BoardContext& context)
    : AbstractBoard(context), _controller(controller), _colors(context.random), _factory(*this),
      _matchManager(*this), _scoreManager(*this), _spawnManager(*this), _matcher(*this), _moveMaker(*this),
      _reducer(*this), _swapper(*this), _spawner(std::make_unique<BoardSpawner>(*this)),
      _machine(BoardFSMBuilder::buildFSM(*this)) {
    _afterThisPass.reserve(16);
    _afterShownPass.reserve(16);
}

Board::~Board() = default;

IObjectiveManager& Board::objectiveManager() const {
    return *_controller.objectiveManager();
}

std::string Board::getCurrentState() const {
    return _machine->getCurrentState();
}

void Board::send(rt::Name message) {
    _machine->handleMessage(message);
}

// ---- the round ----

void Board::loadLevel(std::shared_ptr<const LevelPlan> plan, const RoundOptions& options) {
    setLevel(std::move(plan));
    _options = options;
    random() = rt::Random(options.seed);
    tally = {};
    spawning = level().spawning;
    spawnerRules.resize(level().namedSpawners.size());
    std::ranges::transform(level().namedSpawners, spawnerRules.begin(), &LevelPlan::NamedSpawner::rules);
    const rt::Name firstCharacter = level().goals.empty() ? rt::Name() : level().goals.front().armature;
    modeSkin = level().config->targetSkin(level().mode, firstCharacter);

    if (!level().randomChain.given())
        _colors.resetRandomColor(level().randomColors);
    else if (!_colors.getChainedRandoms(level().randomChain))
        reportFault("INFINITE LOOP IN Chained RANDOM GEN");
    BoardBuilder::build(*this);
    initPortals();
    initSpawners();
    _spawner->reset();
    _scoreManager.reset();
    _matchManager.reset();
    _stars = 0;
    updateThreshold();
    if (!options.editor) makePlayable();
}

void Board::makePlayable() {
    _moveMaker.removeMatchesByChangeColor();
    if (!_options.shuffles || _moveMaker.hasValidMove()) return;
    bus().send(_moveMaker.shuffle() ? &BoardListener::onShuffleComplete : &BoardListener::onShuffleFail);
}

void Board::start() {
    rt::require(hasLevel(), "a board is started without a level");
    if (std::exchange(_started, true)) return;
    bus().send(&BoardListener::onRoundStart);
    _machine->start();
    resettle();
}

void Board::stopFSM() {
    _machine->stop();
    clock().reset();
    _afterThisPass.clear();
    _afterShownPass.clear();
}

void Board::resetRound() {
    stopFSM();
    clear();
    context().happenings.clear();
    _spawnManager.reset();
    _reducer.reset();
    _undoSteps.clear();
    molotovTargets.reset();
    _first = _second = {};
    _movesInProgress = 1;
    _swapCount = _matchTier = _stepsOfMove = 0;
    _started = _setupComplete = _needsSettling = _shuffling = _showing = _passOpen = false;
    boosterPlaying = boosterSelected = false;
    ++_pass;
}

// Empties the board after a round. The level, the score and the stars stay, for the popups with the result.
void Board::resetForSkip() {
    resetRound();
    for (LevelRequirementDef& goal : goals) goal.reset();
    bus().send(&BoardListener::onBoardReset);
    bus().send(&BoardListener::onRoundPutAway);
    if (context().stage) context().stage->showBoard(*this);
}

void Board::reset() {
    resetRound();
    bus().send(&BoardListener::onBoardReset);
    goals.clear();
    limit.clear();
    setLevel(nullptr);
}

void Board::fixStars(int stars) {
    _options.fixedStars = stars;
    updateThreshold();
}

void Board::updateThreshold() {
    if (!hasLevel() || level().scores.empty()) return;
    int stars = 0;
    for (std::size_t i = 0; i < level().scores.size(); ++i)
        if (score() >= level().scores[i]) stars = int(i) + 1;
    stars = _options.fixedStars.value_or(stars);
    if (std::exchange(_stars, stars) != stars) bus().send(&BoardListener::onThresholdChange, stars);
}

// ---- passes ----

void Board::advanceTime(double seconds) {
    if (_advancing || !hasLevel()) return;
    if (seconds > 0) {
        watchStage(seconds);
        bus().send(&BoardListener::onTimePassed, seconds);
    }
    const Raised advancing(_advancing);
    while (!_showing) {
        if (_passOpen)
            finishPass();
        else if (!hasUnshownWork() && isMachineReady())
            runMachine();
        else if (hasUnshownWork() || (_machine->running() && !_machine->isInStartState()))
            showPass();
        else
            return;
    }
}

bool Board::hasUnshownWork() const {
    return needsTidying() || !clock().idle() || !_afterThisPass.empty() || !context().happenings.empty();
}

bool Board::isMachineReady() const {
    return _machine->running() && _machine->isReady();
}

void Board::runMachine() {
    do _machine->advanceTime(0);
    while (isMachineReady() && !_machine->isInStartState());
}

void Board::showPass() {
    if (!clock().idle()) clock().runOut();
    std::swap(_afterShownPass, _afterThisPass);
    _passOpen = true;
    if (context().happenings.empty()) return;

    std::swap(_shown, context().happenings);
    context().happenings.clear();
    _showing = true;
    _secondsOnStage = 0;
    context().stage->show(_shown, PassShown(*this, ++_pass));
}

void PassShown::operator()() const {
    if (_board && _board->_pass == _pass) _board->_showing = false;
}

void Board::watchStage(double seconds) {
    if (!_showing || (_secondsOnStage += seconds) < LONGEST_PASS_SECONDS) return;
    LOG.error("the stage never finished a pass of %zu happenings in \"%s\"", _shown.size(),
              getCurrentState().c_str());
    _showing = false;
}

void Board::finishPass() {
    _passOpen = false;
    if (needsTidying() && clock().idle()) tidyUpAfterPass();
    for (std::size_t i = 0; i < _afterShownPass.size(); ++i) {
        const ModelCall call = _afterShownPass[i];  // it may reset the board, and with it this list
        call();
    }
    _afterShownPass.clear();
    send(BoardMessage::FSM_ANIMS_DONE);
}

void Board::afterPass(ModelCall call) {
    _afterThisPass.push_back(call);
}

// ---- busy and idle ----

bool Board::settled() const {
    return _movesInProgress == 0 && !_shuffling && !isMachineReady();
}

bool Board::interactable() const {
    return settled() && !_showing && !boosterPlaying && _matchManager.playing() &&
           _matchManager.moveLeft() > 0;
}

bool Board::canHint() const {
    return interactable() && !boosterSelected && objectiveManager().canHint();
}

void Board::startMove() {
    ++_movesInProgress;
}

void Board::reduceActiveMoves() {
    if (--_movesInProgress < 0) {
        reportFault("_movesInProgress went negative, figure out why");
        _movesInProgress = 0;
    }
    if (_movesInProgress > 0) return;
    molotovTargets.reset();
    announceReady();
}

void Board::announceReady() {
    const bool wasCutShort = std::exchange(_needsSettling, false);
    tellPieces(Moment::BoardReady);
    // If a piece has just turned into another, the board has to settle first: the new piece may still win a
    // level that has no moves left. This function is called again after that.
    if (_needsSettling) return;
    _needsSettling = wasCutShort;
    tellPieces(Moment::Rest);
    bus().send(&BoardListener::onBoardReady);
}

// If the end of the move has changed the board, for example by opening a cage, the pieces settle once more.
// The next move waits for that, and so does the check whether the level is lost.
void Board::becomeIdle() {
    if (!_needsSettling || !countStep()) return reduceActiveMoves();
    --_movesInProgress;
    send(BoardMessage::FSM_NEED_MERGE);
}

void Board::resettle() {
    if (!_started) return;
    if (!_advancing && settled()) _stepsOfMove = 0;
    _needsSettling = true;
    send(BoardMessage::FSM_NEED_MERGE);
}

bool Board::countStep() {
    if (++_stepsOfMove == MOST_STEPS_IN_A_MOVE)
        LOG.info("level %d: a cascade is cut short", level().numericId);
    return _stepsOfMove < MOST_STEPS_IN_A_MOVE;
}

void Board::tellPieces(Moment moment) {
    if (hasListeningPieces()) forEachObject([moment](GameObject& object) { object.hear(moment); });
}

// ---- the swap ----

bool Board::swipe(Move move) {
    GameObject* moved = getObject(move.from);
    GameObject* other = getObject(move.to());
    return moved && other && moved != other && swipeObject(*moved, *other, move.direction);
}

bool Board::swipeObject(GameObject& moved, GameObject& other, Direction direction) {
    if (!interactable() || !(_swapper.canSwap(moved, other) || isFedBy(other, moved))) return false;
    _first = moved.id();
    _second = other.id();
    _swipeDirection = direction;
    _stepsOfMove = 0;
    send(BoardMessage::FSM_TRY_SWAP);
    bus().send(&BoardListener::onChange);
    return true;
}

bool Board::canSwap() const {
    const GameObject* moved = find(_first);
    const GameObject* other = find(_second);
    if (!moved || !other) return false;
    return freeMove || (_matchManager.playing() && _swapper.testSwap(*moved, *other, _swipeDirection));
}

void Board::doSwap() {
    GameObject& moved = *find(_first);
    GameObject& other = *find(_second);
    recordUndoStep();
    if (isFedBy(other, moved) && other.settings().spawnOnExplode.triggerByRainbow)
        return feedRainbowTo(moved, other);

    ++_swapCount;
    bus().send(&BoardListener::onSwap);
    tellPieces(Moment::Swap);
    _swapper.swap(moved, other);
    send(FSMMessage::STATE_DONE);
}

void Board::feedRainbowTo(GameObject& rainbow, GameObject& other) {
    show(0, happened::SwapFailed{rainbow.id(), other.cell()});
    clock().at(RAINBOW_NUDGE_SECONDS, [this, &rainbow, &other] {
        componentOfType(ComponentType::SPAWN_ON_EXPLODE)->explode(other, &rainbow);
        removeObject(rainbow);
    });
    send(BoardMessage::FSM_MAG_BUSH);
}

void Board::fsmSwapBack() {
    bus().send(&BoardListener::onSwapBack);
    const GameObject* moved = find(_first);
    const GameObject* other = find(_second);
    if (moved && other) _swapper.swapFailed(*moved, *other);
}

bool Board::countsMoves() const {
    return !freeMove && !objectiveManager().skipMoveIncrement();
}

void Board::incrementMoves() {
    if (!countsMoves()) return;
    _matchManager.setMove(_matchManager.move() + 1);
    bus().send(&BoardListener::onMoveCounted);
}

void Board::tryCombo() {
    GameObject* moved = find(std::exchange(_first, {}));
    GameObject* other = find(std::exchange(_second, {}));
    if (!moved || !other || !_reducer.comboBreak(*moved, *other)) send(FSMMessage::STATE_DONE);
}

// ---- the cascade ----

// Straight falls and refills come first; pieces slide round corners only when neither has anything to do.
bool Board::merge() {
    _needsSettling = false;
    if (isFull() || !countStep()) return false;
    BoardMerger gravity(*this);
    bool moved = gravity.merge(GravityPass::Straight);
    const bool spawned = _spawner->spawn(GravityPass::Straight);
    if (!moved && !spawned) moved = gravity.merge(GravityPass::Diagonal);
    return spawned || _spawner->spawn(GravityPass::Diagonal) || moved;
}

bool Board::reduce() {
    if (!countStep()) return false;
    const bool exploded = _reducer.reduce();
    const ComboCount made = _reducer.comboDelta();
    tally.comboTrack.match_4 += made.match_4;
    tally.comboTrack.match_5 += made.match_5;
    if (!exploded && _spawnManager.empty()) return false;

    ++tally.totalMatches;
    ++_matchTier;
    const bool spawned = _spawnManager.spawnObjects();
    bus().send(&BoardListener::onBlocksMatch, _matchTier);
    return exploded || spawned;
}

void Board::applyExplosion(GameObject& source, rt::Name sourceId) {
    const int key = source.key();
    if (source.explodeFromPowerup.empty())
        for (const int step : {-1, 1, KEY_STRIDE, -KEY_STRIDE})
            if (GameObject* neighbor = getObjectByKey(key + step))
                neighbor->onNeighborExploded(source, sourceId);

    for (std::uint32_t layers = layersAt(key); layers; layers &= layers - 1)
        if (GameObject* object = getObjectByKey(key, std::countr_zero(layers))) object->onExplode(source);
    _scoreManager.scoreExplosion(source);
    bus().send(&BoardListener::onExplode, source);
}

bool Board::chasePath() {
    return countStep() && _controller.doPostMoveEffect(SpecialObjectManager::PATH_CHASE);
}

void Board::fsmReduceComplete() {
    _matchTier = 0;
    bus().send(&BoardListener::onReduceComplete);
    tellPieces(Moment::ReduceComplete);
    bus().send(&BoardListener::onReduceCompleteLowerPriority);
    tellPieces(Moment::ReduceCompleteLowerPriority);
}

void Board::finalizeMove() {
    bus().send(&BoardListener::onFinalizeMove);
    tellPieces(Moment::FinalizeMove);
    if (!std::exchange(_setupComplete, true)) bus().send(&BoardListener::onBoardSetupComplete);
}

// ---- shuffling, shaking and undoing ----

void Board::noMoves() {
    if (std::exchange(_shuffling, true)) return;
    ++tally.shuffles;
    bus().send(&BoardListener::onShuffling, true);
    show(0, happened::Shuffling{.noMoves = true});
    afterPass([this, succeeded = _moveMaker.shuffle()] { endShuffle(succeeded); });
}

void Board::endShuffle(bool succeeded) {
    _shuffling = false;
    bus().send(&BoardListener::onShuffleComplete);
    if (!succeeded) return bus().send(&BoardListener::onShuffleFail);
    if (_movesInProgress == 0) announceReady();
}

void Board::shakeBoard() {
    if (config().features().shakeBoard) show(0, happened::Shaken{});
}

void Board::recordUndoStep() {
    if (!_options.undo || !countsMoves()) return;
    _undoSteps.push_back(UndoStep::buildUndoStep(*this));
    bus().send(&BoardListener::onUndoStepsChanged, int(_undoSteps.size()));
}

std::vector<Recollection> Board::remember() {
    std::vector<Recollection> all = _controller.remember();
    all.push_back([this, before = tally] { tally = before; });
    all.push_back(_spawner->remember());
    all.push_back(_scoreManager.remember());
    return all;
}

void Board::forgetUndoSteps() {
    if (_undoSteps.empty()) return;
    _undoSteps.clear();
    bus().send(&BoardListener::onUndoStepsChanged, 0);
}

bool Board::undoMove() {
    if (_undoSteps.empty() || !settled() || _showing || !_matchManager.playing()) return false;
    _matchManager.setMove(_matchManager.move() - 1);
    _undoSteps.back().doUndo(*this);
    _undoSteps.pop_back();
    bus().send(&BoardListener::onUndoMove);
    bus().send(&BoardListener::onUndoStepsChanged, int(_undoSteps.size()));
    return true;
}

}  // namespace game
