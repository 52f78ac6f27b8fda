#include "board/session/PregameBoosters.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr double TRUCK_THROWS_AFTER = 0.6;
constexpr double TRUCK_DELIVERS_AFTER = 1.8;

constexpr std::array BOOSTER_PIECES{
    GameObjectType::RAINBOW,     GameObjectType::DOUBLE_RAINBOW, GameObjectType::MAGNET,
    GameObjectType::ROW_BREAKER, GameObjectType::COLUMN_BREAKER, GameObjectType::BOMB_BREAKER,
    GameObjectType::BUTTERFLY,   GameObjectType::X_BREAKER,
};

}  // namespace

PregameBoosters::PregameBoosters(Board& board) : _board(board) {
    listenTo(board.bus());
}

void PregameBoosters::addWinStreakRewards(std::span<const StreakGoal> goals, int wins) {
    const auto reached = std::find_if(goals.rbegin(), goals.rend(),
                                      [&](const StreakGoal& goal) { return goal.amount <= wins; });
    if (reached == goals.rend()) return;
    for (const PregameBooster& reward : reached->rewards) add({reward.type, reward.amount, true});
}

void PregameBoosters::onTutorialComplete() {
    _waitsForTutorial = false;
    applyWhenDue();
}

void PregameBoosters::onBoardReset() {
    _boosters.clear();
    _waitsForTutorial = false;
}

void PregameBoosters::applyWhenDue() {
    if (_boosters.empty() || _waitsForTutorial || !_board.setupComplete() || !_board.interactable()) return;
    const std::vector<PregameBooster> boosters = std::exchange(_boosters, {});
    if (std::ranges::any_of(boosters, &PregameBooster::event))
        _board.bus().send(&BoardListener::onTruckStart);

    for (const PregameBooster& booster : boosters) {
        const bool applied =
            booster.type == PregameBooster::PLUS_EXTRA_MOVES ? addMoves(booster) : placePieces(booster);
        if (applied && !booster.event) _board.bus().send(&BoardListener::onPregameBoosterUsed, booster.type);
    }
}

bool PregameBoosters::addMoves(const PregameBooster& booster) {
    MatchManager& match = _board.matchManager();
    const bool raised = booster.amount > 0
                            ? match.plusExtraMoves(booster.amount, MatchManager::Announce::Quiet)
                            : match.plusExtraMoves();
    if (!raised) return false;

    BoardBus& bus = _board.bus();
    if (!booster.event) {
        bus.send(&BoardListener::onShowPlusExtraMovesEffect, false);
        return true;
    }
    _board.clock().after(TRUCK_THROWS_AFTER,
                         [&bus] { bus.send(&BoardListener::onShowPlusExtraMovesEffect, true); });
    _board.clock().after(TRUCK_DELIVERS_AFTER,
                         [&bus, &match] { bus.send(&BoardListener::onMove, match.moveLeft()); });
    return true;
}

bool PregameBoosters::placePieces(const PregameBooster& booster) {
    using ObjectBreakerUtil::BoosterFrom;
    if (std::ranges::count(BOOSTER_PIECES, booster.type) == 0) return false;
    bool placed = false;
    for (int i = 0; i < std::clamp(booster.amount, 1, MAX_CELLS); ++i)
        placed = ObjectBreakerUtil::morphWithBooster(
            _board, booster.type, booster.event ? BoosterFrom::Event : BoosterFrom::Player);
    return placed;
}

}  // namespace game
