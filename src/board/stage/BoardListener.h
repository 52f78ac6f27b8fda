#pragma once
#include "data/Name.h"

#include <cstdint>
#include <vector>

namespace game {

class BoardBus;
class Customer;
class GameObject;
struct Cell;
struct LevelRequirementDef;
struct MatchCombo;

enum class GameState : std::uint8_t {
    GAME_PLAYING,
    GAME_OVER,  // out of moves, or lost
    GAME_COMPLETE,
    SHUFFLE_FAIL,
};
rt::Name nameOf(GameState);  // "match_mgr_gamePlaying"

// The events of one game: override those that you need, and call listenTo. Listening ends with the listener
// or with the bus, whichever goes first.
//
// The rules run ahead of the picture. An event comes up to one pass before the player sees it; the model
// clock, or the animation offset of the piece concerned, says by how much.
class BoardListener {
public:
    BoardListener() = default;
    BoardListener(const BoardListener&) = delete;
    virtual ~BoardListener() { stopListening(); }

    void listenTo(BoardBus&);
    void stopListening();
    bool isListening() const { return _bus != nullptr; }

    // ---- the round ----
    virtual void onLevelLoaded() {}  // the managers are ready too
    virtual void onBoardReset() {}   // the pieces have gone
    virtual void onRoundStart() {}
    virtual void onRoundPutAway() {}                  // the level is being left; a move may have been cut off
    virtual void onBoardSetupComplete() {}            // the opening cascade is over
    virtual void onTimePassed(double /*seconds*/) {}  // for hints and the like, never for rules

    // ---- a move, roughly in this order ----
    virtual void onChange() {}  // a swipe was accepted
    virtual void onSwapBack() {}
    virtual void onSwap() {}
    virtual void onMoveCounted() {}             // after a swap, not in the end-game bonus
    virtual void onMatch(const MatchCombo&) {}  // before its pieces explode
    virtual void onCreateMatchBonusFromMove(const GameObject& /*special*/, const MatchCombo&) {}
    virtual void onExplode(const GameObject&) {}  // after the piece has been counted and scored
    virtual void onCountExplosion(const GameObject&) {}
    virtual void onModifierExplode(const GameObject&) {}  // the piece's spinach bursts
    virtual void onObstructionRemoved(const GameObject&) {}
    virtual void onDiscoSquareTriggered() {}
    virtual void onReduced(bool /*exploded*/) {}
    virtual void onBlocksMatch(int /*matchTier*/) {}
    virtual void onReduceComplete() {}
    virtual void onReduceCompleteLowerPriority() {}
    virtual void onFinalizeMove() {}
    virtual void onBoardReady() {}

    // ---- counters ----
    virtual void onFirstMove() {}  // once in an attempt: this is what costs a life
    virtual void onMovesAdded() {}
    virtual void onMove(int /*movesLeft*/) {}
    virtual void onLemur(int /*movesLeft*/) {}  // like onMove, but also when moves are added quietly
    virtual void onScoreChange(int /*score*/) {}
    virtual void onThresholdChange(int /*stars*/) {}
    virtual void onAddedExtraMovePoints(int /*points*/) {}

    // ---- customers ----
    virtual void onCustomerActivated(const Customer&) {}
    // A piece counts for a goal. If the piece counts double, this event may come more than once.
    virtual void onCollectGoal(const GameObject&, const LevelRequirementDef&) {}
    virtual void onCustomerCompleted(int /*movesToComplete*/, const LevelRequirementDef&) {}
    virtual void onCustomerReaction(const Customer&, rt::Name /*trigger*/) {}

    // ---- the boosters that a round begins with; the truck brings those of a win streak ----
    virtual void onPregameBoosterUsed(rt::Name /*type*/) {}
    virtual void onShowPlusExtraMovesEffect(bool /*fromTruck*/) {}
    virtual void onTruckStart() {}
    virtual void onTruckRainbow(const Cell& /*target*/) {}

    // ---- shuffles and undo ----
    virtual void onShuffling(bool /*noMoves*/) {}
    virtual void onShuffleComplete() {}
    virtual void onShuffleFail() {}
    virtual void onUndoMove() {}
    virtual void onUndoStepsChanged(int /*steps*/) {}

    // ---- the end ----
    virtual void onGameStateChanged(GameState) {}
    virtual void onGoalsMet() {}    // before the bonus
    virtual void onWinCallout() {}  // the goals are met, and the characters are still busy
    virtual void onPlayFanfare() {}
    virtual void onEndGameBonusComplete() {}
    virtual void onBeforeFailGame() {}  // out of moves
    virtual void onKeepPlaying(int /*extraMoves*/) {}
    virtual void onEndLevel() {}  // once in an attempt, won or lost
    virtual void onLevelCompleted() {}
    virtual void onDirectFail() {}
    virtual void onLevelFailed() {}

    // ---- for developers ----
    virtual void onCollectTargetAdded(const GameObject&) {}  // in the editor
    virtual void onFault(const char* /*text*/) {}            // something went wrong, but the game goes on

private:
    friend class BoardBus;
    BoardBus* _bus = nullptr;
};

// `bus.send(&BoardListener::onMatch, match)`. Delivery is synchronous, in the order of registration, to the
// listeners that were registered when it began and still are.
class BoardBus {
public:
    BoardBus() { _listeners.reserve(16); }
    BoardBus(const BoardBus&) = delete;
    ~BoardBus();

    template <class... Parameters, class... Arguments>
    void send(void (BoardListener::*event)(Parameters...), const Arguments&... arguments) {
        const Delivery delivery(*this);
        for (std::size_t i = 0, count = _listeners.size(); i < count; ++i)
            if (BoardListener* listener = _listeners[i]) (listener->*event)(arguments...);
    }

private:
    friend class BoardListener;
    struct Delivery {
        explicit Delivery(BoardBus& bus) : bus(bus) { ++bus._deliveries; }
        ~Delivery() { --bus._deliveries; }
        BoardBus& bus;
    };

    std::vector<BoardListener*> _listeners;  // null where a listener has left during a delivery
    int _deliveries = 0;
};

}  // namespace game
