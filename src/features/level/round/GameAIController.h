#pragma once

#include "features/level/round/AIResults.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

// Lets the AI player play a batch of games of one level, and then of each level in the run's `aiManyRange`.
// Each game is played at once and unseen, followed by a pause in which the window can redraw. It sends
// "board_aiFinishedOneGame" after each game, and when it is cancelled.
class GameAIController : public rt::EventDispatcher {
public:
    static constexpr int NEXT_PLAY_DELAY = 100, NEXT_LEVEL_DELAY = 200;  // milliseconds

    explicit GameAIController(LevelDef level) : _level(std::move(level)) {}

    void start(int delayMs = 500);
    void cancelAI();

    // Numbers about the level that is being played.
    const LevelDef& level() const { return _level; }
    int getAINumWon() const { return _wins; }
    int getNumGames() const { return _games; }
    int getGameIndex() const { return int(_results.size()); }
    const AIResults::Games& getPlayResult() const { return _results; }
    std::string getAIResultsString() const;

    void outputResults();  // asks for a folder, and writes all tables that have not been written yet
    void saveStarScores() const;
    void exitGameSoon();

private:
    void playFrom(int delayMs);
    void playOneGame();
    void onGameFinished(const rt::Value& record);
    void finishLevel();
    void goOnTo(const LevelDef&);

    LevelDef _level;
    int _games = 100, _wins = 0;
    AIResults::Games _results;
    // Result tables by name; shared with the folder dialog, which outlasts the level screen.
    std::shared_ptr<std::map<std::string, std::string>> _tables =
        std::make_shared<std::map<std::string, std::string>>();
    std::int64_t _startTime = 0;
    rt::Handle _listening;
    rt::Scope _playing{*this};
};

}  // namespace game
