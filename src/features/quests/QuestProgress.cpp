// Which progress is reported to the quests, and when.
#include "features/quests/GenericQuestManager.h"

#include "board/match/MatchCombo.h"
#include "board/session/GameController.h"
#include "features/heist/HeistManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/RoundRecord.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "services/player/WinMultiplier.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"

#include <algorithm>

namespace game {
namespace {

using namespace RequirementType;
using rt::Value;

constexpr Word TRIES[] = {OBJ_TYPE_FIRST, OBJ_TYPE_SECOND, OBJ_TYPE_THIRD};

constexpr std::pair<Word, Word> FEATURE_STEPS[] = {
    {QST_TYPE_HEIST, OBJ_TYPE_VAULT},          {QST_TYPE_HEIST, OBJ_TYPE_PLAYS},
    {QST_TYPE_NARRATIVE, OBJ_TYPE_SEASON},     {QST_TYPE_NARRATIVE, OBJ_TYPE_EPISODE},
    {QST_TYPE_DIORAMA, OBJ_TYPE_STICKER_PACK}, {QST_TYPE_ALBUM, OBJ_TYPE_STICKER_PACK},
    {QST_TYPE_BOXES, OBJ_TYPE_MYSTERY_PACK}};

User& user() {
    return Singleton::user();
}

QuestTracker& tallyOf(QuestTrackers& tallies, Word objectType, Word questType) {
    const auto found = std::ranges::find_if(tallies, [&](const QuestTracker& tally) {
        return tally.objectType == objectType && tally.questType == questType;
    });
    return found != tallies.end() ? *found
                                  : tallies.emplace_back(RoundRecord::current().level, objectType, questType);
}

}  // namespace

void GenericQuestManager::listenForProgress() {
    using namespace NotificationType;
    on(bus(), PLAY_FANFARE, [this] { _canCountExplosions = false; });
    on(bus(), FAIL_GAME, [this] { onFailGame(); });
    on(bus(), DEACTIVATE, [this] { onDeactivate(); });
    on(bus(), CREATE_MATCH_BONUS_FROM_MOVE, [this](const Value& made) {
        if (_canCountExplosions)
            ++tallyOf(_matchBonusesCreated, made["gameObjectData"]["type"].text(), QST_TYPE_CREATE).count;
    });
    on(bus(), CURRENCY_UPDATED, [this](const CurrencyChange& balance) {
        const int change = balance.newValue - balance.oldValue;
        report({{user().unlockedLevelId(), balance.type, QST_TYPE_CURRENCY, change}}, Events::Told);
    });
    on(bus(), QUEST_STEP, [this](const QuestStep& taken) { updateSpecialQuests(taken.quest, taken.step); });
    const auto reportFromAlbum = [this](Word what) {
        report({{user().unlockedLevelId(), what, what, 1}}, Events::NotTold);
    };
    on(bus(), STICKER_PLACED, [=] { reportFromAlbum(QST_TYPE_STICKERS); });
    on(bus(), STICKER_PACK_BOUGHT, [=] { reportFromAlbum(QST_TYPE_STICKERS_PACK); });
}

void GenericQuestManager::onDeactivate() {
    const rt::Milliseconds now = rt::now();
    _questLog->setLastOnlineTime(now);
    if (Singleton::serverTimeManager().isTimeValid()) _offlineDate = now;
}

// ---- a level ----

void GenericQuestManager::resetCounters() {
    _canCountExplosions = true;
    _explodeCollectData.clear();
    _matchBonusesCreated.clear();
    _toldOfTheWin.clear();
}

void GenericQuestManager::onExplode(const GameObject& piece) {
    if (!_canCountExplosions) return;
    const Word key =
        piece.is(GameObjectType::MATCH_OBJECT) ? nameOf(piece.color()) : Word(piece.type().text());
    QuestTracker& collected = tallyOf(_explodeCollectData, key, QST_TYPE_DRINK_COLLECTION);
    if (piece.settings().layered.repeatable || piece.explodeCount > piece.explodeNum)
        collected.count += piece.multiplier;

    if (!piece.matchCombo || !piece.matchCombo->isPowerUpCombination()) return;
    QuestTracker& combos = tallyOf(_explodeCollectData, OBJ_TYPE_POWER_UP_COMBO, QST_TYPE_POWER_UPS_COMBO);
    const int combination = piece.board().tally.combinations;
    if (std::exchange(combos.source, combination) != combination) ++combos.count;
}

std::function<void()> GenericQuestManager::rememberTheLevel() {
    return [this, collected = _explodeCollectData, created = _matchBonusesCreated] {
        _explodeCollectData = collected;
        _matchBonusesCreated = created;
    };
}

void GenericQuestManager::onCompleteGame(int levelId, AdWatched adWatched) {
    if (adWatched == AdWatched::Yes) return report(getUpdates(levelId, adWatched), Events::NotTold);
    QuestTrackers made = getUpdates(levelId);
    if (made.empty()) return;

    QuestTrackers news = made;
    for (const QuestTracker& told : std::exchange(_toldOfTheWin, std::move(made))) {
        QuestTracker& tally = tallyOf(news, told.objectType, told.questType);
        tally.before = told.count;
        tally.count -= told.count;
    }
    std::erase_if(news, [](const QuestTracker& tracker) { return tracker.count <= 0; });
    if (!news.empty()) report(std::move(news), Events::NotTold);
}

void GenericQuestManager::countLate(QuestTrackers made) {
    report(std::move(made), Events::NotTold);
}

QuestTrackers GenericQuestManager::getUpdates(int levelId, AdWatched adWatched) const {
    const bool clockWasSetBack = _offlineDate > rt::now() && !Singleton::serverTimeManager().isTimeValid();
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId);
    if (clockWasSetBack || !level) return {};
    if (adWatched == AdWatched::Yes) return {{levelId, "ad", QST_TYPE_AD, 1}};

    QuestTrackers trackers;
    const auto add = [&](Word objectType, Word questType, int count = 1) {
        if (count > 0) trackers.emplace_back(level->numericId, objectType, questType, count);
    };
    add(level->mode, QST_TYPE_COMPLETE_LEVEL_TYPE);
    add(std::string("world_").append(std::to_string(UserUtil::getEpisodeNum(levelId))), QST_TYPE_WORLD);
    add(OBJ_TYPE_WIN_STREAK, QST_TYPE_WIN_STREAK);
    add(QST_TYPE_ANY, QST_TYPE_FIRST_NEW_LEVELS);
    const int attempt = Singleton::firstTryWinManager().getLevelAttemptFinalValue(levelId);
    if (attempt >= 1 && attempt <= std::ssize(TRIES)) add(TRIES[attempt - 1], QST_TYPE_TRIES);

    const auto [inLevel, beforeLevel] = boostersUsed();
    add(OBJ_TYPE_IN_GAME_BOOSTERS, QST_TYPE_ITEM_USAGE, inLevel);
    add(OBJ_TYPE_PRE_GAME_BOOSTERS, QST_TYPE_ITEM_USAGE, beforeLevel);

    // Does not count again what the player had reached in this level before.
    const RoundRecord round = RoundRecord::current();
    const int stars = starsOf(*level);
    add(OBJ_TYPE_STARS, QST_TYPE_STAR_COLLECTION, stars - round.stars);
    if (stars == 3 && stars > round.stars) add(OBJ_TYPE_STARS, QST_TYPE_3_STAR_FINISH);
    add(OBJ_TYPE_SCORE, QST_TYPE_SCORE, user().getLevelScore(round.mapLevel()) - round.bestScore);
    std::ranges::copy(_explodeCollectData, std::back_inserter(trackers));
    std::ranges::copy(_matchBonusesCreated, std::back_inserter(trackers));
    return trackers;
}

int GenericQuestManager::starsOf(const LevelDef& level) const {
    if (const auto multiplier = winMultiplier(level)) return *multiplier;
    const Board& board = Singleton::gameController().board();
    return board.hasLevel() ? board.getStars() : 0;
}

void GenericQuestManager::onFailGame() {
    bool changed = false;
    for (const rt::Ref<Quest>& quest : _activeQuests) changed |= quest->failLevel();
    if (changed) user().updateQuests();
    updateOtherQuests(&Quest::failLevel);
    resetCounters();
}

// ---- the features ----

void GenericQuestManager::onSpecialFlowComplete(int levelId, int ctaCost) {
    if (ctaCost != 0) return report({{levelId, OBJ_TYPE_CTA, QST_TYPE_NARRATIVE, 1}}, Events::Told);
    report({{levelId, OBJ_TYPE_VAULT, QST_TYPE_HEIST, Singleton::heistManager().getCurrentFloorLevel()}},
           Events::Told);
}

void GenericQuestManager::updateSpecialQuests(Text questType, Text target) {
    if (!std::ranges::count(FEATURE_STEPS, std::pair(questType, target))) return;
    const int count = target == OBJ_TYPE_VAULT ? Singleton::heistManager().getCurrentFloorLevel() : 1;
    report({{user().unlockedLevelId(), target, questType, count}}, Events::Told);
}

// ---- processing a batch ----

void GenericQuestManager::report(QuestTrackers trackers, Events events) {
    _batches.push_back({std::move(trackers), events});
    if (_batches.size() > 1) return;
    for (; !_batches.empty(); _batches.pop_front()) {
        const Batch& batch = _batches.front();
        try {
            updateTimedQuests(batch.trackers);
            updateOtherQuests([&](Quest& quest) {
                return std::ranges::count_if(batch.trackers, [&](const auto& t) { return quest.update(t); }) >
                       0;
            });
            if (batch.events == Events::Told) matchLiveEvents(batch.trackers);
        } catch (const std::exception& error) {  // otherwise no later batch would be processed
            rt::reportUncaught(error);
        }
    }
}

void GenericQuestManager::updateTimedQuests(const QuestTrackers& trackers) {
    if (_questLog->isLogExpired()) return;
    bool changed = false;
    for (const rt::Ref<Quest>& quest : _activeQuests) {
        const bool wasComplete = quest->isComplete();
        for (const QuestTracker& tracker : trackers) {
            if (!quest->update(tracker)) continue;
            changed = true;
            Singleton::trackingManager().questProgress(_questLog->tracked(*quest));
        }
        if (_questsOrdered && !wasComplete) break;
    }
    if (changed) user().updateQuests();
}

void GenericQuestManager::updateOtherQuests(const std::function<bool(Quest&)>& change) {
    const auto changesAny = [&](const QuestTable& quests) {
        return std::ranges::count_if(quests, [&](const auto& entry) { return change(*entry.second); }) > 0;
    };
    if (changesAny(_eventQuests)) user().updateEventQuests(saveDataOf(_eventQuests));
    if (changesAny(_externalQuests)) user().saveExternalQuests(saveDataOf(_externalQuests));
}

}  // namespace game
