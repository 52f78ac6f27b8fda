// The duel
//
// When a piece breaks on a tile, the tile goes to the side whose turn it is. The player wins a round by
// holding enough tiles when a move ends; the tiles then go back to their first owners, and the fruit stays.
// Every few moves the boss announces an attack, and carries it out after the next move, unless a match of
// more than three pieces stuns him first. A booster can win tiles and rounds, but it does not count as a
// move and sets off no attack.
//
// An attack and the change of rounds are interludes, which wait for the boss on screen if there is one.
#include "board/objectives/boss/BossBattleManager.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/model/BoardUtils.h"
#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr double AGGRESSION = 1.5, POWER_UP_FACTOR = 1.5;
constexpr double OPENING_SECONDS = 2.6, LONGEST_FAREWELL = 15;
constexpr int SHIELD_LAYER = GameObjectType::getLayerIdFromType(GameObjectType::BOSS_OBSTACLE);

constexpr std::array<rt::Name, 7> SCATTER_PARTICLES{
    "reaper_blackHole_01", "bossAttack_static_02", "reaper_static_01", "reaper_swirl_01",
    "reaper_swirl_02",     "reaper_swirl_03",      "reaper_swirl_04"};

// Indexed by AttackStyle.
constexpr std::array<rt::Name, 4> ATTACK_PARTICLES{"", "bossAttack_column", "bossAttack_row",
                                                   "bossAttack_2x2"};

}  // namespace

BossBattleManager::BossBattleManager(Board& board)
    : _board(board), _playerMatchCalculator(board, *this, AGGRESSION, POWER_UP_FACTOR, POWER_UP_FACTOR),
      _interlude(board) {}

void BossBattleManager::init() {
    reset();
    _duel = {};
    countTiles();
    listenTo(_board.bus());
}

void BossBattleManager::reset() {
    stopListening();
    _interlude.forget();
    if (_view) std::exchange(_view, nullptr)->dismiss();
}

Recollection BossBattleManager::remember() {
    return [this, before = _duel] {
        _duel = before;
        if (_view) _view->showTiles(userControlledTiles());
    };
}

int BossBattleManager::rounds() const {
    return int(_board.goals.size());
}

const LevelRequirementDef& BossBattleManager::goalOfRound(int round) const {
    return _board.goals[std::size_t(std::clamp(round, 0, rounds() - 1))];
}

// ---- the boss on screen ----

void BossBattleManager::setView(IBossView* view) {
    _view = view;
    tell(IBossView::ENTER);
}

Interlude::Audience BossBattleManager::audience() const {
    return _view ? Interlude::Audience::Watching : Interlude::Audience::None;
}

void BossBattleManager::tell(rt::Name message) const {
    if (_view) _view->triggerMessage(message);
}

void BossBattleManager::attack() {
    if (!_duel.roundOver) _interlude.finishActing();
}

void BossBattleManager::resetRoundState() {
    _interlude.carryOutDeed();
}

void BossBattleManager::allowTouchInput() {
    _interlude.finishActing();
}

void BossBattleManager::onViewCleared() {
    if (!std::exchange(_duel.viewCleared, true)) _board.matchManager().setObjectiveViewCleared();
}

void BossBattleManager::onBoardSetupComplete() {
    _duel.turnEnded = true;  // the opening cascade may have stunned the boss; this ends the stun
    if (_view) _view->showOpening();
}

bool BossBattleManager::settingsEnabled() const {
    return _secondsSinceSetup >= OPENING_SECONDS;
}

void BossBattleManager::onTimePassed(double seconds) {
    if (_board.setupComplete()) _secondsSinceSetup += seconds;
    _interlude.onTimePassed(seconds);
    if (_board.matchManager().complete() && (_duel.secondsSinceWin += seconds) > LONGEST_FAREWELL)
        onViewCleared();
}

// ---- tiles ----

void BossBattleManager::countTiles() {
    const auto isPlayers = [](const GameObject* tile) {
        return ControllableComponent::controlledBy(*tile) == Controller::User;
    };
    _duel.userControlledTiles = int(std::ranges::count_if(_board.objects(TILE_LAYER), isPlayers));
}

void BossBattleManager::updateGoal(GameObject& source) {
    if (_duel.roundOver || (!source.matchable() && !GameObjectUtil::isPowerup(source))) return;
    GameObject* tile = _board.getObject(source.cell(), TILE_LAYER);
    if (tile && tile->hasComponentOfType(ComponentType::CONTROLLABLE)) {
        const GameObject* cover = _board.getObject(source.cell(), SHIELD_LAYER);
        if (cover && cover->is(GameObjectType::SHIELD)) return;
        handOver(*tile, source.animationOffset());
    }
    tell(IBossView::HIT);
}

void BossBattleManager::handOver(GameObject& tile, double time) {
    const Controller owner = ControllableComponent::controlledBy(tile);
    if (owner == _duel.turn) return;
    _duel.userControlledTiles += int(isPlayersTurn()) - int(owner == Controller::User);
    ControllableComponent::update(tile, _duel.turn, time);
    if (!isPlayersTurn()) return _board.show(time, happened::Effect{"bossAttack_mark", tile.cell()});

    tile.setAnimationOffset(time);
    if (!isBeaten()) _board.bus().send(&BoardListener::onCollectGoal, tile, goalOfRound(knockouts()));
    _board.show(time, happened::Sound{"hm_sfx_boss_tile_lightup"});
}

// ---- turns ----

void BossBattleManager::onMatch(const MatchCombo& match) {
    if (!isPlayersTurn() || match.isPowerUpCombination() || match.type == MatchType::MATCH_3) return;
    _duel.moveCounter = 0;
    _duel.opponentStunned = true;
    _duel.attackNextTurn = false;
    tell(IBossView::STUN);
}

void BossBattleManager::onFinalizeMove() {
    _interlude.onFinalizeMove();
    if (std::exchange(_duel.validSwap, false)) {
        ++_duel.moveCounter;
        _duel.turnEnded = true;
    }
    if (isBeaten() || _duel.roundOver || std::exchange(_duel.roundBegins, false)) return;
    if (_view) _view->showTiles(userControlledTiles());

    const bool playerHasActed = isPlayersTurn() && _board.setupComplete();
    if (playerHasActed && userControlledTiles() >= goalOfRound(knockouts()).value) knockOut();
}

void BossBattleManager::onBoardReady() {
    _duel.turn = Controller::User;
    if (!_board.settled() || _board.matchManager().complete() || _board.matchManager().ended()) return;
    if (_duel.roundOver) {
        _interlude.begin([this] { beginNextRound(); }, audience());
        tell(IBossView::KNOCKOUT);
    } else if (std::exchange(_duel.turnEnded, false)) {
        answerTheMove();
    }
}

void BossBattleManager::answerTheMove() {
    const bool wasStunned = std::exchange(_duel.opponentStunned, false);
    if (_duel.attackNextTurn) {
        _interlude.begin([this] { strike(); }, audience());
        return tell(IBossView::ATTACK);
    }
    if (wasStunned || !_board.matchManager().playing()) return;
    const int movesToTrigger = _board.level().record["movesToTrigger"].asInt(3);
    _duel.attackNextTurn =
        _duel.moveCounter > 0 && movesToTrigger > 0 && _duel.moveCounter % movesToTrigger == 0;
    tell(_duel.attackNextTurn ? IBossView::TELEGRAPH : IBossView::IDLE);
}

void BossBattleManager::onKeepPlaying(int) {
    _duel.opponentStunned = _duel.attackNextTurn = false;
    if (_view) _view->showPlayersTurn();
}

// ---- attacks ----

void BossBattleManager::strike() {
    using namespace ObjectBreakerUtil;
    _duel.attackNextTurn = false;
    _duel.turn = Controller::Boss;
    _duel.turnEnded = true;

    const rt::Name kind = _board.level().record["breakerToApply"].asName();
    const int size = std::max(_board.level().record["numberOfBreakers"].asInt(1), 0);
    const AttackStyle style = attackStyleNamed(kind);
    if (kind == BOSS_SCATTER_ATTACK)
        scatter(size);
    else
        runAttackLogic(_board, style, size, std::span(&ATTACK_PARTICLES[std::size_t(style)], 1));
    if (_view) _view->showAttack();
}

void BossBattleManager::scatter(int count) {
    ObjectList targets =
        BoardUtils::findGameObjects(_board, {}, {GameObjectBreakableFilter(), !CryoChamberFilter()});
    _board.random().shuffle(targets);
    targets.truncate(count);
    for (GameObject* piece : targets) {
        for (const rt::Name preset : SCATTER_PARTICLES)
            _board.show(0, happened::Effect{preset, piece->cell()});
        piece->explode(0, nullptr, ExplodeSource::SCATTER);
    }
}

// ---- rounds ----

void BossBattleManager::knockOut() {
    const int award = goalOfRound(_duel.knockouts++).data.moves_to_award.asInt();
    _duel.attackNextTurn = false;
    _duel.userControlledTiles = 0;
    _duel.roundOver = !isBeaten();
    _board.forgetUndoSteps();
    if (award > 0) _board.matchManager().plusExtraMoves(award, MatchManager::Announce::Quiet);
    if (isBeaten()) tell(IBossView::KNOCKOUT);
}

void BossBattleManager::beginNextRound() {
    _duel = {.knockouts = knockouts(), .roundBegins = true};
    for (GameObject* tile : _board.objects(TILE_LAYER))
        if (tile->hasComponentOfType(ComponentType::CONTROLLABLE)) ControllableComponent::reset(*tile);
    countTiles();
}

// ---- progress ----

double BossBattleManager::calculateGoalsRemainingRatio() {
    if (isBeaten()) return 1;
    const double ofTheRound = double(userControlledTiles()) / std::max(goalOfRound(knockouts()).value, 1);
    return std::floor((knockouts() + ofTheRound) * 1000 / rounds()) / 1000;
}

IObjectiveManager::Counts BossBattleManager::goalDetails() const {
    const int tilesLeft = isBeaten() ? 0 : goalOfRound(knockouts()).value - userControlledTiles();
    return {{"roundsLeft", rounds() - knockouts()}, {"tilesLeft", tilesLeft}};
}

int BossBattleManager::goalProgress(const LevelRequirementDef& goal) const {
    const auto round = &goal - _board.goals.data();
    return round < knockouts() ? goal.value : round == knockouts() ? userControlledTiles() : 0;
}

}  // namespace game
