#include "features/level/round/GameAIController.h"

#include "features/level/round/BoardService.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/files/UserFiles.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/Logging.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/NotificationType.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/developer/BaseLoader.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("AI");

}  // namespace

void GameAIController::start(int delayMs) {
    _startTime = rt::sinceStart();
    const SessionFlagsVO& flags = Singleton::sessionFlags();
    if (!flags.aiMode || !flags.aiManyMode) return;
    _games = std::max(flags.aiManyAmount, 1);
    _listening.cancel();
    _listening = on(bus(), BoardEventType::AI_FINISHED_ONE_GAME,
                    [this](const rt::Value& record) { onGameFinished(record); });
    playFrom(delayMs);
}

// Uses a repeating timer, so that the time that one game takes does not delay the next.
void GameAIController::playFrom(int delayMs) {
    _playing.end();
    _playing.afterMs(delayMs, [this] {
        _playing.everyMs(NEXT_PLAY_DELAY, [this] { playOneGame(); });
        playOneGame();
    });
}

void GameAIController::playOneGame() {
    try {
        BoardService::instance().aiPlayOneGame(_level);
    } catch (const rt::LoadError& error) {
        LOG.error("The batch ends: %s", error.what());
        cancelAI();
    }
}

void GameAIController::onGameFinished(const rt::Value& record) {
    _wins += record["state"].toBool();
    _results.push_back(record);
    Logging::trace(record["level"], record["movesLeft"], _wins, getGameIndex());
    if (getGameIndex() >= _games) finishLevel();
    send(BoardEventType::AI_FINISHED_ONE_GAME);
}

void GameAIController::finishLevel() {
    _playing.end();
    (*_tables)[std::string("Level_").append(std::to_string(_level.numericId))] =
        AIResults::levelTable(_level, _results);
    std::string& summary = (*_tables)["Summary"];
    if (summary.empty()) summary = AIResults::summaryHeader(_level);
    summary.append("\n").append(AIResults::summaryRow(_level, _results));

    for (std::vector<int>& range = Singleton::sessionFlags().aiManyRange; !range.empty();) {
        const LevelDef* next = BootstrapConfig::getLevelDictionary().find(range.front());
        range.erase(range.begin());
        if (next) return goOnTo(*next);
    }
    _listening.cancel();
}

void GameAIController::goOnTo(const LevelDef& level) {
    _level = level;
    _wins = 0;
    _results.clear();
    UserUtil::standBefore(level.numericId);
    Singleton::sessionFlags().testLevel = level.numericId;
    playFrom(NEXT_LEVEL_DELAY);
}

void GameAIController::cancelAI() {
    _listening.cancel();
    _playing.end();
    _games = getGameIndex();
    send(BoardEventType::AI_FINISHED_ONE_GAME);
}

std::string GameAIController::getAIResultsString() const {
    return AIResults::summaryText(_level, _results, double(rt::sinceStart() - _startTime) / 1000);
}

void GameAIController::outputResults() {
    const auto write = [tables = _tables](const FileDialog::Paths& folder) {
        if (folder.empty()) return;
        for (const auto& [name, table] : *tables)
            if (!FileLoader::write(folder.front() + "/" + name + ".csv", table)) return;
        tables->clear();
    };
    if (!FileDialog::show({FileDialog::Kind::Folder, "Choose Directory", rt::documentsFolder()}, write))
        Logging::trace("Failed to choose Directory: ", "another dialog is open");
}

void GameAIController::saveStarScores() const {
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    const std::optional<std::vector<int>> scores = AIResults::starThresholds(_results);
    LevelDef* level = levels.find(_level.numericId);
    if (!scores || !level) return;
    level->scores = *scores;
    levels.markEdited();
}

void GameAIController::exitGameSoon() {
    after(1, [] { bus().send(NotificationType::EXIT_GAME); });
}

}  // namespace game
