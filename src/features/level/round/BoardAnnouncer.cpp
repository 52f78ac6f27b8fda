#include "features/level/round/BoardAnnouncer.h"

#include "board/session/GameController.h"
#include "services/Singleton.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"

namespace game {

using rt::Value;

BoardAnnouncer::BoardAnnouncer(GameController& game) : _game(game), _app(bus()) {}

void BoardAnnouncer::build() {
    Object::build();
    listenTo(_game.bus());
    listenToApp();
    everyFrame([this](double seconds) {
        _now += seconds;
        sendDueCounters();
    });
}

void BoardAnnouncer::listenToApp() {
    on(_app, NotificationType::KEEP_PLAYING, [this](const MovesOffer& offer) {
        std::vector<rt::Name> boosters;
        for (const std::string& booster : offer.boosters) boosters.push_back(rt::Name::of(booster));
        _game.matchManager().keepPlaying(offer.extraMoves, boosters);
    });
    on(_app, NotificationType::FAIL_GAME, [this] { _game.matchManager().failGame(); });
    on(_app, NotificationType::END_GAME_ANIMATION_COMPLETE,
       [this] { _game.matchManager().endGameAnimationComplete(); });
    on(_app, NotificationType::BOOSTER_START, [this] { _game.clickSelector().reset(); });
    on(_app, NotificationType::ADD_FORCED_HINT, [this](const Value& hint) {
        _game.hints().addForcedHint(Cell::parse(hint["object1"].text()), Cell::parse(hint["object2"].text()));
    });
    on(_app, NotificationType::REMOVE_FORCED_HINT, [this] { _game.hints().removeForcedHint(); });
    on(_app, GameLoopEvent::GAME_OVER, [this] { _game.matchManager().onGameOver(); });
    on(_app, BoardEventType::CHECK_MOVES, [this] {
        if (_game.board().settled()) _game.matchManager().checkAvailableMoves();
    });
}

// The board calculates the whole bonus after a win at once, and the player then watches it for some seconds.
// This sends each message when the player sees what it reports.
template <class T>
void BoardAnnouncer::sendWhenSeen(const rt::Message<T>& message, const std::type_identity_t<T>& payload) {
    _counters.push_back(
        {_now + _game.board().clock().now(), [this, message, payload] { _app.send(message, payload); }});
    sendDueCounters();
}

void BoardAnnouncer::sendDueCounters() {
    const rt::Ref<BoardAnnouncer> keep(this);
    while (!_counters.empty() && _counters.front().due <= _now) {
        const Counter counter = std::move(_counters.front());
        _counters.pop_front();
        counter.send();
    }
}

void BoardAnnouncer::onBoardReset() {
    _counters.clear();
}

void BoardAnnouncer::onBoardSetupComplete() {
    _app.send(BoardEventType::BOARD_SETUP_COMPLETE);
}

void BoardAnnouncer::onChange() {
    _app.send(BoardEventType::CHANGE);
}

void BoardAnnouncer::onSwapBack() {
    _app.send(NotificationType::SWAP_BACK);
}

void BoardAnnouncer::onSwap() {
    _app.send(NotificationType::SWAP);
}

void BoardAnnouncer::onMatch(const MatchCombo& match) {
    _app.send(BoardEventType::MATCH, match.type);
}

void BoardAnnouncer::onCreateMatchBonusFromMove(const GameObject& special, const MatchCombo& match) {
    const Value piece = Value::object({{"type", special.type().text()}, {"color", nameOf(special.color())}});
    _app.send(NotificationType::CREATE_MATCH_BONUS_FROM_MOVE,
              Value::object({{"gameObjectData", piece}, {"matchCombo", nameOf(match.type).text()}}));
}

void BoardAnnouncer::onCountExplosion(const GameObject& piece) {
    _app.send(NotificationType::COUNT_EXPLOTION, Value::object({{"move", _game.matchManager().move() - 1}}));
    if (piece.hasToken) _app.send(NotificationType::MATCH_TOKEN, piece.multiplier);
    if (piece.hasComponentOfType(ComponentType::COLLECTION_TARGET) && !piece.isOnBoard())
        _app.send(BoardEventType::COLLECT_TARGET_REVEALED, piece.look());
}

void BoardAnnouncer::onCollectTargetAdded(const GameObject& target) {
    _app.send(BoardEventType::COLLECT_TARGET_ADDED, target.look());
}

void BoardAnnouncer::onModifierExplode(const GameObject& piece) {
    _app.send(BoardEventType::MODIFIER_EXPLODE, piece.look());
}

void BoardAnnouncer::onDiscoSquareTriggered() {
    _app.send(BoardEventType::DISCO_SQUARE_TRIGGERED);
}

void BoardAnnouncer::onObstructionRemoved(const GameObject& cover) {
    _app.send(BoardEventType::OBSTRUCTION_REMOVED, cover.look());
}

void BoardAnnouncer::onReduced(bool exploded) {
    _app.send(BoardEventType::REDUCED, exploded);
}

void BoardAnnouncer::onBlocksMatch(int matchTier) {
    _app.send(NotificationType::BLOCKS_MATCH, matchTier);
}

void BoardAnnouncer::onReduceComplete() {
    _app.send(GameLoopEvent::REDUCE_COMPLETE);
}

void BoardAnnouncer::onReduceCompleteLowerPriority() {
    _app.send(GameLoopEvent::REDUCE_COMPLETE_LOWER_PRIORITY);
}

void BoardAnnouncer::onFinalizeMove() {
    _app.send(GameLoopEvent::FINALIZE_MOVE);
}

void BoardAnnouncer::onBoardReady() {
    _app.send(GameLoopEvent::BOARD_READY);
}

void BoardAnnouncer::onMovesAdded() {
    _app.send(BoardEventType::MOVES_ADDED);
}

void BoardAnnouncer::onMove(int movesLeft) {
    sendWhenSeen(BoardEventType::MOVE, movesLeft);
}

void BoardAnnouncer::onLemur(int movesLeft) {
    sendWhenSeen(NotificationType::LEMUR, Value::object({{"movesLeft", movesLeft}}));
}

void BoardAnnouncer::onScoreChange(int score) {
    sendWhenSeen(BoardEventType::SCORE_CHANGE, score);
}

void BoardAnnouncer::onThresholdChange(int stars) {
    sendWhenSeen(BoardEventType::THRESHOLD_CHANGE, stars);
}

void BoardAnnouncer::onAddedExtraMovePoints(int points) {
    sendWhenSeen(BoardEventType::ADDED_EXTRA_MOVE_POINTS, points);
}

void BoardAnnouncer::onCollectGoal(const GameObject& piece, const LevelRequirementDef& goal) {
    _app.send(BoardEventType::COLLECT_GOAL, {piece.look(), goal});
}

void BoardAnnouncer::onCustomerCompleted(int movesToComplete, const LevelRequirementDef& goal) {
    const Value order = Value::object({{"type", goal.type.text()},
                                       {"object_type", goal.object_type.text()},
                                       {"color", nameOf(goal.color)},
                                       {"value", goal.value},
                                       {"current", goal.current}});
    _app.send(NotificationType::CUSTOMER_COMPLETED,
              Value::object({{"movesToComplete", movesToComplete}, {"goals", Value::array({order})}}));
}

void BoardAnnouncer::onShowPlusExtraMovesEffect(bool fromTruck) {
    sendWhenSeen(NotificationType::SHOW_PLUS_EXTRA_MOVES_EFFECT, Value::object({{"event", fromTruck}}));
}

void BoardAnnouncer::onShuffling(bool noMoves) {
    _app.send(BoardEventType::SHUFFLING, noMoves);
}

void BoardAnnouncer::onShuffleComplete() {
    _app.send(BoardEventType::SHUFFLE_COMPLETE);
}

void BoardAnnouncer::onShuffleFail() {
    _app.send(BoardEventType::SHUFFLE_FAIL);
}

void BoardAnnouncer::onUndoMove() {
    _app.send(BoardEventType::UNDO_MOVE);
}

void BoardAnnouncer::onUndoStepsChanged(int steps) {
    _app.send(BoardEventType::UNDO_STEPS_CHANGED, steps);
}

void BoardAnnouncer::onGameStateChanged(GameState state) {
    _app.send(NotificationType::GAME_STATE_CHANGED, nameOf(state).text());
}

void BoardAnnouncer::onPlayFanfare() {
    _app.send(NotificationType::PLAY_FANFARE);
}

void BoardAnnouncer::onEndGameBonusComplete() {
    _app.send(NotificationType::END_GAME_BONUS_COMPLETE);
}

void BoardAnnouncer::onBeforeFailGame() {
    _app.send(NotificationType::BEFORE_FAIL_GAME);
}

void BoardAnnouncer::onEndLevel() {
    _app.send(NotificationType::END_LEVEL);
}

}  // namespace game
