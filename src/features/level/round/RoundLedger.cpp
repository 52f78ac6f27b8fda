// When a round's costs and gains are saved
//
// A heart is spent at the first move, and a loss counts when the player has declined the offers of more
// moves. A win is saved as soon as its goals are met, in a single save. So what players own depends only on
// their wins, not on when the window was closed, the event ended or the day changed.
//
// The celebration may only add to that. The goals are met in the middle of a move: the piece that met them
// has not been counted yet, and many others may follow before the fanfare. They still count for quests and
// events. Then the bonus turns the remaining moves into points, and may release more of the season's tokens;
// these are saved at its end. Until then `OwedBonus` keeps what the bonus may still add, in case the player
// closes the game first.
//
// Everything that shows a win to the player (the new place on the map, the balances, the events' news) waits
// until the round is over.
#include "features/level/round/RoundLedger.h"

#include "board/model/GameObjectUtil.h"
#include "features/events/EventManager.h"
#include "features/events/contests/GSLeaderboardsManager.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/level/keepplaying/DBAdditionPersistence.h"
#include "features/level/popups/events/EventParts.h"
#include "features/level/popups/wheels/BonusMultSpinner.h"
#include "features/level/popups/wheels/HardLevelWheel.h"
#include "features/level/round/BoardService.h"
#include "features/level/round/ClosedLevel.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr int LEVELS_IN_A_WORLD = 20;

bool offersGrowWithFails() {
    return BootstrapConfig::getFeaturesConfig()->keepPlayingExtraMovesMode == "dbAddition";
}

template <class Change> void changeWinStreak(Change change) {
    LocalData data = Singleton::localPersist().localData();
    data.winStreak = change(data.winStreak);
    Singleton::localPersist().setLocalData(data);
}

void shareEventProgress() {
    Singleton::service<GSLeaderboardsManager>().fetchMultipleTopUsers();
    Singleton::gs().saveSoon();
}

}  // namespace

RoundLedger::RoundLedger(Board& board, LevelDef level)
    : _board(board), _level(std::move(level)), _lives(Singleton::lifeManager()) {}

void RoundLedger::build() {
    Object::build();
    if (!isTryOut()) listenTo(_board.bus());
    Singleton::user().checkLevelAttempt(_level.numericId, _level.sourceType);
    // If the player closed the game during the previous round, this tells them what it cost: after the banner
    // that opens the level, and before the board appears.
    once(bus(), NotificationType::START_GAME_SLIDER_END,
         [word = ClosedLevel::word()] { ClosedLevel::tell(word); });
    Singleton::sessionFlags().hasBegunARound = true;
    _round = RoundRecord::begin(_level, EventParts::levelNumberOf(_level.numericId));
    // Progress that is restored from another device lacks this round, so the round is saved again.
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { _round.save(); });
    if (offersGrowWithFails()) DBAdditionPersistence::getInstance().resetBuyTier();
}

void RoundLedger::ending() {
    _lives.with([](LifeManager& lives) { lives.setInPlay(false); });
    Object::ending();
}

bool RoundLedger::isTryOut() {
    return Singleton::sessionFlags().levelFastTest;
}

bool RoundLedger::isAbortedTest() const {
    return _board.matchManager().wasCutShort() && (Singleton::sessionFlags().aiMode || isTryOut());
}

void RoundLedger::end(RoundRecord::Outcome outcome) {
    _round.outcome = outcome;
    _round.save();
}

void RoundLedger::onRoundStart() {
    _earnedBefore.clear();
    // Home does this too, but a player may start level after level without going there.
    Singleton::popupFlowManager().renewExpiredQuests();
    Singleton::questManager().resetCounters();
    Singleton::user().incrementLevelPlays(_round.mapLevel());

    // Only now is the number of this attempt certain, as a repeating event may have reset the level's count.
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    if (_board.options().fixedStars)
        _board.fixStars(
            firstTry.getStarsByWinAttempt(firstTry.getLevelAttemptFinalValue(_level.numericId, 0)));
}

// Opening a level is free; the first move costs a heart or keys.
void RoundLedger::onFirstMove() {
    User& user = Singleton::user();
    user.increment("features.PregameOffer.levelsPlayed");
    user.setLevelPlayedTimes(_level);

    LifeManager& lives = Singleton::lifeManager();
    const bool wereFull = lives.isLifeAtMax();
    Singleton::eventManager().setLastLevelWon(_level, _round.flow(), false);
    payForAttempt();
    Singleton::eventManager().setLevelIdPlayed(_level.numericId, _round.flow());
    if (wereFull) lives.stopTimer();
}

void RoundLedger::payForAttempt() {
    _paid = true;
    if (const std::optional<int> keys = Singleton::eventManager().keysForALevel(_round.event)) {
        _round.keys = *keys;
        _round.save();
        return Singleton::user().changeKeyTotalAmount(_round.event, -*keys);
    }
    if (Singleton::sessionFlags().aiMode) return;
    _round.costAHeart = !Singleton::lifeManager().infiniteActive();
    _round.save();
    Singleton::lifeManager().spendALife();
    Singleton::lifeManager().setInPlay(_round.costAHeart);
    Singleton::lifeManager().setUserLostALife(true);
}

void RoundLedger::onExplode(const GameObject& piece) {
    Singleton::questManager().onExplode(piece);
}

// Remembers what each move earned, because a piece that "undo" brings back must not count twice.
void RoundLedger::onUndoStepsChanged(int steps) {
    while (steps < std::ssize(_earnedBefore)) _earnedBefore.pop_back();
    if (steps == std::ssize(_earnedBefore)) return;
    const int tokens = Singleton::seasonalNarrativeManager().getTemporalTokens();
    _earnedBefore.emplace_back([tokens, quests = Singleton::questManager().rememberTheLevel()] {
        quests();
        const int since = Singleton::seasonalNarrativeManager().getTemporalTokens() - tokens;
        bus().send(NotificationType::MATCH_TOKEN, -since);
    });
}

void RoundLedger::onUndoMove() {
    if (!_earnedBefore.empty()) _earnedBefore.back()();
}

void RoundLedger::onGameStateChanged(GameState state) {
    Singleton::lifeManager().setInPlay(state == GameState::GAME_PLAYING && _round.costAHeart);
    if (state != GameState::GAME_COMPLETE && state != GameState::GAME_OVER) return;
    if (!std::exchange(_countedAsPlayed, true)) ++Singleton::user().levelsPlayedInSession;
}

// ---- a win ----

void RoundLedger::onGoalsMet() {
    Singleton::gs().saveSoon();
    if (_paid) giveLifeBack();
    Singleton::eventManager().clearLevelIdPlayed();
    if (isAbortedTest()) return;
    Singleton::eventManager().setLastLevelWon(_level, _round.flow(), true);
    end(RoundRecord::Outcome::Won);
    if (_round.isNewest) Singleton::user().setSavedUnlockedLevelId(_round.place + 1);
    setScoreOnWin();
    if (_round.isMainLevel) RaceEventSetup().onLevelWin();
    HardLevelWheel::owe(_level.numericId);
    Singleton::questManager().onCompleteGame(_level.numericId);
    payForWin(_level, _round.flow());
    _celebration = Celebration::LastMove;
    noteOwedBonus();
}

void RoundLedger::giveLifeBack() {
    changeWinStreak([](int streak) { return streak + 1; });
    Singleton::lifeManager().startTimer();
    Singleton::lifeManager().addALifeFromBoard();
    Singleton::user().showWinAnimation = true;
}

void RoundLedger::setScoreOnWin() {
    User& user = Singleton::user();
    user.newLevelScore(_round.mapLevel(), _board.score());
    if (!std::exchange(_countedAsWon, true)) user.setWonLastLevel(true);
    if (_level.numericId == Singleton::gameConfig().maxEpisodes() * LEVELS_IN_A_WORLD)
        user.recordPopupShownTime("EndOfContent", 0);
    BonusMultSpinner::getResetMultiplier();  // drops an earlier level's multiplier that no popup has shown
}

void RoundLedger::payForWin(const LevelDef& level, const std::string& flow) {
    if (Singleton::avatarsManager().enabled()) Singleton::avatarsManager().onLevelWin(level);
    if (Singleton::piggyBankManager().enabled()) Singleton::piggyBankManager().onLevelWin(level);
    if (Singleton::narrativeManager().shouldClaimPearls()) Singleton::narrativeManager().onLevelWin(level);
    payTokens(level);
    if (flow.empty()) Singleton::tutorialManager().payLevelRewards(level.numericId);
    if (Singleton::eventManager().onLevelWin(level.numericId, flow)) shareEventProgress();
}

void RoundLedger::payTokens(const LevelDef& level) {
    Singleton::seasonalNarrativeManager().payForTheWin(
        Singleton::firstTryWinManager().getRewardMultiplier(level.numericId));
}

void RoundLedger::onReduced(bool) {
    if (_celebration == Celebration::None) return;
    Singleton::gs().saveSoon();
    if (_celebration == Celebration::LastMove) bookTheRest();
    noteOwedBonus();
}

void RoundLedger::onPlayFanfare() {
    if (_celebration == Celebration::None) return;
    bookTheRest();
    noteOwedBonus();
    _celebration = Celebration::Bonus;
}

void RoundLedger::bookTheRest() {
    setScoreOnWin();
    if (Singleton::piggyBankManager().enabled()) Singleton::piggyBankManager().onWinGrown(_level);
    Singleton::questManager().onCompleteGame(_level.numericId);
    if (Singleton::eventManager().onWinGrown(_level.numericId, _round.flow())) shareEventProgress();
}

// The tokens that the bonus will release are estimated: one for each special piece on the board, and one for
// each remaining move, which becomes a special piece. The estimate never exceeds the tokens on the board.
void RoundLedger::noteOwedBonus() {
    const SeasonalNarrativeManager& season = Singleton::seasonalNarrativeManager();
    const int moves = std::max(_board.matchManager().moveLeft(), 0);
    OwedBonus bonus = _bonus;
    if (_celebration == Celebration::LastMove) {
        bonus = {.level = _level.numericId,
                 .mapLevel = _round.mapLevel(),
                 .score = _board.score(),
                 .moves = moves};
        if (_board.options().tokens) bonus.tokenName = season.seasonalTokenNameId();
    }
    const auto carriers = std::ranges::count(_board.objects(), true, &GameObject::hasToken);
    const auto specials = std::ranges::count_if(
        _board.objects(), [](const GameObject* piece) { return GameObjectUtil::isPowerup(*piece); });
    bonus.tokens = (season.getUnpaidTokens() + std::min(int(carriers), int(specials) + moves)) *
                   Singleton::firstTryWinManager().getRewardMultiplier(_level.numericId);
    _bonus.change(bonus);
}

void RoundLedger::onLevelCompleted() {
    if (isAbortedTest()) return;
    const rt::Ref<RoundLedger> keep(this);
    _celebration = Celebration::None;
    bookTheRest();
    payTokens(_level);
    _bonus.change({});
    if (_round.isNewest) Singleton::user().advanceToNextLevel(_round.place);
    BoardService::instance().lastResortShown = false;
}

// ---- a loss ----

void RoundLedger::onBeforeFailGame() {
    if (offersGrowWithFails())
        DBAdditionPersistence::getInstance().addThreshold(_level.numericId, _level.sourceType);
}

// Called when the player has declined more moves. Players who close the game instead of answering lose the
// level too, but then this is not called.
void RoundLedger::onLevelFailed() {
    end(RoundRecord::Outcome::Lost);
    Singleton::eventManager().clearLevelIdPlayed();
    changeWinStreak([](int) { return 0; });
    Singleton::lifeManager().startTimer();
    if (Singleton::eventManager().onLevelFail(_level.numericId, _round.flow())) shareEventProgress();
    BoardService::instance().lastResortShown = false;
}

}  // namespace game
