#include "features/level/round/RoundLedger.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/contests/GSLeaderboardsManager.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/level/keepplaying/DBAdditionPersistence.h"
#include "features/level/popups/events/EventParts.h"
#include "features/level/popups/wheels/BonusMultSpinner.h"
#include "features/level/popups/wheels/HardLevelWheel.h"
#include "features/level/round/BoardService.h"
#include "features/level/round/ClosedLevel.h"
#include "features/level/round/OwedWin.h"
#include "features/quests/GenericQuestManager.h"
#include "features/quests/RequirementType.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"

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

// Nobody has seen the bonus, so any that the level may bring will do.
void countOwedDeeds(const LevelDef& level, const OwedWin& owed) {
    const int id = level.numericId;
    QuestTrackers made;
    for (const OwedWin::Deed& deed : owed.quests)
        made.emplace_back(id, deed.objectType, deed.questType, deed.count);
    if (owed.movesForTheBonus > 0) {
        const int points = BoardService::instance().drawEndGameBonus(level, owed.movesForTheBonus);
        Singleton::user().setLevelScore(id, Singleton::user().getLevelScore(id) + points);
        made.emplace_back(id, RequirementType::OBJ_TYPE_SCORE, RequirementType::QST_TYPE_SCORE, points);
    }
    Singleton::questManager().countOwedWin(std::move(made));
}

// Some of the bonus may have been seen. The rest is taken to bring a token a move, as far as the board had
// any.
void findOwedTokens(const OwedWin& owed) {
    const int found = std::max(owed.tokens + owed.tokensOfTheBonus, owed.tokensSeen.value_or(0));
    const int more = found - Singleton::seasonalNarrativeManager().getTemporalTokens();
    bus().send(NotificationType::MATCH_TOKEN, std::max(more, 0));
}

// A win that an older game has saved stands alone.
void noteTheRoundOf(const OwedWin& owed) {
    RoundRecord::edit([&owed](RoundRecord& round) {
        if (round.level == owed.level) return;
        round = {.level = owed.level,
                 .event = owed.map,
                 .source = owed.source,
                 .sourceType = owed.sourceType,
                 .isMainLevel = owed.countsForTheRace.value_or(false),
                 .outcome = RoundRecord::Outcome::Won};
        if (round.event.empty()) round.place = round.level;
        round.isNewest = round.flow().empty() && Singleton::user().savedUnlockedLevelId() == round.place + 1;
    });
}

}  // namespace

RoundLedger::RoundLedger(Board& board, LevelDef level)
    : _board(board), _level(std::move(level)), _lives(Singleton::lifeManager()) {}

void RoundLedger::build() {
    Object::build();
    listenTo(_board.bus());
    Singleton::user().checkLevelAttempt(_level.numericId, _level.sourceType);
    if (ClosedLevel::costAHeart()) ClosedLevel::tellOfTheHeart();
    _round = RoundRecord::begin(_level, EventParts::levelNumberOf(_level.numericId));
    // The player's copy from another device knows nothing of this round.
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { _round.save(); });
    on(bus(), NotificationType::SEASONAL_TEMPORAL_TOKENS_UPDATED, [] { noteSeenTokens(); });
    if (offersGrowWithFails()) DBAdditionPersistence::getInstance().resetBuyTier();
}

void RoundLedger::ending() {
    _lives.with([](LifeManager& lives) { lives.setInPlay(false); });
    Object::ending();
}

bool RoundLedger::isAbortedTest() const {
    const SessionFlagsVO& session = Singleton::sessionFlags();
    return _board.matchManager().wasCutShort() && (session.aiMode || session.levelFastTest);
}

void RoundLedger::end(RoundRecord::Outcome outcome) {
    _round.outcome = outcome;
    _round.save();
}

void RoundLedger::onRoundStart() {
    _earnedBefore.clear();
    Singleton::user().incrementLevelPlays(_round.mapLevel());

    // Only now is it certain which attempt this is: a level of a repeating event has begun its count anew.
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    if (_board.options().fixedStars)
        _board.fixStars(
            firstTry.getStarsByWinAttempt(firstTry.getLevelAttemptFinalValue(_level.numericId, 0)));
}

// Looking at a level is free; the first move is what costs.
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

// A piece that comes back can be broken again, and must not pay twice.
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

// The win is put away before the celebration begins, so that closing the game during it loses nothing.
void RoundLedger::onGoalsMet() {
    Singleton::gs().saveSoon();
    if (_paid) giveLifeBack();
    Singleton::eventManager().clearLevelIdPlayed();
    if (isAbortedTest()) return;
    Singleton::eventManager().setLastLevelWon(_level, _round.flow(), true);
    end(RoundRecord::Outcome::Won);
    if (_round.isNewest) {
        Singleton::user().setSavedUnlockedLevelId(_round.place + 1);
        setScoreOnWin();
    }
    noteOwedWin(_round.isNewest ? _board.matchManager().moveLeft() : 0);
    if (_round.isMainLevel) RaceEventSetup().onLevelWin();  // others may finish during the celebration
    HardLevelWheel::owe(_level.numericId);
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
    BonusMultSpinner::getResetMultiplier();  // an earlier level's, if no popup has shown it
}

void RoundLedger::onLevelCompleted() {
    if (isAbortedTest()) return;
    const rt::Ref<RoundLedger> keep(this);
    setScoreOnWin();
    OwedWin::forget();
    Singleton::questManager().onCompleteGame(_level.numericId);
    payForWin(_level, _round.flow());
    if (_round.isNewest) Singleton::user().advanceToNextLevel(_round.place);
    BoardService::instance().lastResortShown = false;
}

void RoundLedger::payForWin(const LevelDef& level, const std::string& flow) {
    if (Singleton::avatarsManager().enabled()) Singleton::avatarsManager().onLevelWin(level);
    if (Singleton::piggyBankManager().enabled()) Singleton::piggyBankManager().onLevelWin(level);
    if (Singleton::narrativeManager().shouldClaimPearls()) Singleton::narrativeManager().onLevelWin(level);
    Singleton::seasonalNarrativeManager().payForTheWin(
        Singleton::firstTryWinManager().getRewardMultiplier(level.numericId));
    if (flow.empty()) Singleton::tutorialManager().payLevelRewards(level.numericId);
    if (Singleton::eventManager().onLevelWin(level.numericId, flow)) shareEventProgress();
}

void RoundLedger::noteOwedWin(int movesForTheBonus) const {
    const SeasonalNarrativeManager& season = Singleton::seasonalNarrativeManager();
    const auto carriers = std::ranges::count(_board.objects(), true, &GameObject::hasToken);
    OwedWin owed{.level = _level.numericId,
                 .source = _level.source,
                 .sourceType = _level.sourceType,
                 .time = EventClock::now(),
                 .map = _round.event,
                 .event = EventManager::writtenEntry(_round.flow()),
                 .movesForTheBonus = movesForTheBonus,
                 .tokens = season.getTemporalTokens(),
                 .tokensOfTheBonus = std::min(int(carriers), _board.matchManager().moveLeft()),
                 .tokenName = _board.options().tokens ? season.seasonalTokenNameId() : ""};
    for (const QuestTracker& made : Singleton::questManager().getUpdates(_level.numericId))
        owed.quests.push_back({made.objectType, made.questType, made.count});
    owed.save();
}

// Those of the bonus, which the player sees fly to the counter.
void RoundLedger::noteSeenTokens() {
    std::optional<OwedWin> owed = OwedWin::saved();
    if (!owed) return;
    Singleton::gs().saveSoon();
    owed->tokensSeen = Singleton::seasonalNarrativeManager().getTemporalTokens();
    owed->save();
}

void RoundLedger::payOwedWin() {
    const std::optional<OwedWin> owed = OwedWin::saved();
    if (!owed) return;
    Singleton::gs().saveSoon();
    OwedWin::forget();
    noteTheRoundOf(*owed);
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    levels.loadLevelFilesToLevelDict(levels.getLevelFiles(UserUtil::getEpisodeNum(owed->level)));
    std::string& map = Singleton::sessionFlags().minimapCurrentFlow;
    map = owed->map;
    const EventClock::AsOf theWin(owed->time.value_or(EventClock::now()));
    Singleton::eventManager().recall(owed->flow(), owed->event);
    Singleton::eventManager().init(EventManager::Scenes::OnlyQueue);  // it counts for those that ran then
    LevelDef* level = levels.find(owed->level);
    if (!level) return map.clear();
    level->source = owed->source;  // whoever sends a player into a level notes it there
    level->sourceType = owed->sourceType;

    countOwedDeeds(*level, *owed);
    findOwedTokens(*owed);
    payForWin(*level, owed->flow());
    if (owed->countsForTheRace.value_or(false)) RaceEventSetup().onLevelWin();
    Singleton::seasonalNarrativeManager().payTokensOfAPastSeason(
        owed->tokenName, Singleton::firstTryWinManager().getRewardMultiplier(owed->level));
    map.clear();
    level->source.clear();
    level->sourceType = {};
    if (const EventDef* event = Singleton::eventManager().getActiveEventById(owed->map))
        event->settleWonStop();
}

// ---- a loss ----

void RoundLedger::onBeforeFailGame() {
    if (offersGrowWithFails())
        DBAdditionPersistence::getInstance().addThreshold(_level.numericId, _level.sourceType);
}

// Only now: whoever closes the game before the offer of more moves has lost the level, too.
void RoundLedger::onLevelFailed() {
    end(RoundRecord::Outcome::Lost);
    Singleton::eventManager().clearLevelIdPlayed();
    changeWinStreak([](int) { return 0; });
    Singleton::lifeManager().startTimer();
    if (Singleton::eventManager().onLevelFail(_level.numericId, _round.flow())) shareEventProgress();
    BoardService::instance().lastResortShown = false;
}

}  // namespace game
