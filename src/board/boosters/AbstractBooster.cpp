#include "board/boosters/AbstractBooster.h"

#include "board/boosters/InstantBoosters.h"
#include "board/boosters/TapBoosters.h"
#include "board/session/Board.h"

namespace game {
namespace {

template <class Booster> std::unique_ptr<AbstractBooster> make(Board& board, BoosterStage& stage) {
    return std::make_unique<Booster>(board, stage);
}

constexpr std::pair<rt::Name, std::unique_ptr<AbstractBooster> (*)(Board&, BoosterStage&)> KINDS[] = {
    {BoosterType::SINGLE_BLOCK_BREAKER, make<SingleBlockBreakerBooster>},
    {BoosterType::ROW_BREAKER, make<RowBreakerBooster>},
    {BoosterType::COLUMN_BREAKER, make<ColumnBreakerBooster>},
    {BoosterType::SWAP_ANYWHERE, make<SwapAnywhereBooster>},
    {BoosterType::PLUS_EXTRA_MOVES, make<PlusExtraMovesBooster>},
    {BoosterType::BONUS_DETONATOR, make<BonusDetonator>},
    {BoosterType::UNDO_MOVE_SPAM, make<UndoMoveBoosterSpammable>},
    {BoosterType::SHUFFLE_BOOSTER, make<ShuffleBooster>},
    {BoosterType::BOMB_BREAKER, make<BombBreakerBooster>},
};

void playUnseen(AbstractBooster& booster) {
    booster.playBurst();
    booster.onEffectComplete();
}

}  // namespace

void BoosterStage::playEffect(AbstractBooster& booster, const GameObject&) {
    playUnseen(booster);
}

void BoosterStage::playDetonation(AbstractBooster& booster) {
    playUnseen(booster);
}

void BoosterStage::playSwap(AbstractBooster& booster, const GameObject&, const GameObject&) {
    playUnseen(booster);
}

std::unique_ptr<AbstractBooster> AbstractBooster::create(rt::Name type, Board& board, BoosterStage& stage) {
    for (const auto& [name, makeOne] : KINDS) {
        if (name != type) continue;
        std::unique_ptr<AbstractBooster> booster = makeOne(board, stage);
        booster->type = type;
        return booster;
    }
    return nullptr;
}

AbstractBooster::AbstractBooster(Board& board, BoosterStage& stage) : _board(board), _stage(stage) {
    board.boosterSelected = true;
}

void AbstractBooster::dispose() {
    _over = true;
    activated = _board.boosterSelected = _board.boosterPlaying = false;
}

void AbstractBooster::beginEffect() {
    activated = _board.boosterPlaying = true;
}

void AbstractBooster::resettle() {
    if (!std::exchange(_resettled, true)) _board.resettle();
}

bool AbstractBooster::boardIsAsItWasLeft() const {
    return !_over && _board.settled() && !_board.isShowingPass() && _board.matchManager().playing();
}

void AbstractBooster::report(Outcome outcome) {
    if (std::exchange(_over, true)) return;
    _board.boosterPlaying = false;
    if (outcome == Outcome::Cancelled) return _stage.onCancel();
    resettle();
    _stage.onComplete();
}

}  // namespace game
